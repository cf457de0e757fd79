#include <cstring>

#include "host/common/log.h"
#include "tests/support/host_formats.h"
#include "tests/support/sample_art.h"

extern "C" {
#include <libavcodec/avcodec.h>
}

namespace {

constexpr uint32 kFramesPerSecond = 25, kHasIndex = 0x10, kKeyFrame = 0x10;

uint32 fourCc(const char *name) { return Common::ByteReader(textBytes(name)).u32(); }

Bytes words(std::initializer_list<uint32> values) {
  Common::WriteStream out;
  for (const uint32 value : values) out.writeUint32LE(value);
  return out.bytes();
}

Bytes riffChunk(const char *name, std::initializer_list<Bytes> parts) {
  Common::WriteStream content, chunk;
  for (const Bytes &part : parts) content.write(part);
  chunk.write(words({fourCc(name), uint32(content.bytes().size())}));
  chunk.write(content.bytes());
  if (content.bytes().size() % 2) chunk.writeByte(0);
  return chunk.bytes();
}

// With a lossless codec that stores RGB565 as it is, and has key frames and differences.
class FilmWriter {
public:
  FilmWriter(int width, int height, int keyFrameEvery) {
    av_log_set_level(AV_LOG_QUIET);
    const AVCodec *encoder = avcodec_find_encoder(AV_CODEC_ID_ZMBV);
    _codec = avcodec_alloc_context3(encoder);
    _codec->width = _frame->width = width;
    _codec->height = _frame->height = height;
    _frame->format = _codec->pix_fmt = AV_PIX_FMT_RGB565LE;
    _codec->time_base = {1, kFramesPerSecond};
    _codec->keyint_min = keyFrameEvery;
    _codec->compression_level = 1;
    _codec->me_range = 1;
    check(avcodec_open2(_codec, encoder, nullptr));
    check(av_frame_get_buffer(_frame, 0));
  }

  ~FilmWriter() {
    avcodec_free_context(&_codec);
    av_frame_free(&_frame);
    av_packet_free(&_packet);
  }

  void add(const Graphics::Surface &picture) {
    check(av_frame_make_writable(_frame));
    for (int y = 0; y < picture.h; ++y)
      std::memcpy(_frame->data[0] + y * _frame->linesize[0], picture.row565(y), picture.w * 2);
    _frame->pts = _frames++;
    check(avcodec_send_frame(_codec, _frame));
    check(avcodec_receive_packet(_codec, _packet));

    const uint32 flags = _packet->flags & AV_PKT_FLAG_KEY ? kKeyFrame : 0;
    _index.write(words({fourCc("00dc"), flags, uint32(_pictures.bytes().size() + 4), uint32(_packet->size)}));
    _pictures.write(riffChunk("00dc", {Bytes(_packet->data, _packet->data + _packet->size)}));
    av_packet_unref(_packet);
  }

  Bytes finish() const {
    const uint32 width = _codec->width, height = _codec->height, codec = fourCc("ZMBV");
    const Bytes header = words({1'000'000 / kFramesPerSecond, 0, 0, kHasIndex, _frames, 0, 1, 0, width, height, 0, 0, 0, 0});
    const Bytes track = words({fourCc("vids"), codec, 0, 0, 0, 1, kFramesPerSecond, 0, _frames, 0, 0, 0, 0, 0});
    const Bytes format = words({40, width, height, 1 | 16 << 16, codec, 0, 0, 0, 0, 0});
    const Bytes tracks = riffChunk("LIST", {textBytes("strl"), riffChunk("strh", {track}), riffChunk("strf", {format})});
    return riffChunk("RIFF", {textBytes("AVI "), riffChunk("LIST", {textBytes("hdrl"), riffChunk("avih", {header}), tracks}),
                              riffChunk("LIST", {textBytes("movi"), _pictures.bytes()}), riffChunk("idx1", {_index.bytes()})});
  }

private:
  static void check(int result) {
    if (result < 0) error("Cannot write a film: FFmpeg answers %d", result);
  }

  AVCodecContext *_codec = nullptr;
  AVFrame *_frame = av_frame_alloc();
  AVPacket *_packet = av_packet_alloc();
  uint32 _frames = 0;
  Common::WriteStream _pictures, _index;
};

}  // namespace

Bytes film(const Frames &rgb565, int keyFrameEvery) {
  FilmWriter writer(rgb565.at(0).w, rgb565.at(0).h, keyFrameEvery);
  for (const Graphics::Surface &picture : rgb565) writer.add(picture);
  return writer.finish();
}

Bytes film(uint32 frames) {
  Graphics::ManagedSurface picture(64, 38, Graphics::PixelFormat::createFormatRGB565());
  SampleArt::Canvas canvas(picture);
  canvas.fill(picture.bounds(), SampleArt::kWall);
  canvas.centredText("FILM", {picture.w / 2, 4}, SampleArt::kGrey);

  FilmWriter writer(picture.w, picture.h, 1);
  for (uint32 frame = 0; frame < frames; ++frame) {
    canvas.fill({0, 18, picture.w, picture.h}, SampleArt::kWall);
    canvas.centredText(std::to_string(frame), {picture.w / 2, 18}, SampleArt::kGold);
    writer.add(picture);
  }
  return writer.finish();
}
