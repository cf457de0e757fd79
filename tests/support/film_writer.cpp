#include <cstring>

#include "host/common/log.h"
#include "tests/support/host_formats.h"
#include "tests/support/sample_art.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

namespace {

constexpr int kFramesPerSecond = 25;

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

    check(avformat_alloc_output_context2(&_container, nullptr, "avi", nullptr));
    AVStream *track = avformat_new_stream(_container, nullptr);
    track->time_base = _codec->time_base;
    check(avcodec_parameters_from_context(track->codecpar, _codec));
    check(avio_open_dyn_buf(&_container->pb));
    check(avformat_write_header(_container, nullptr));
  }

  ~FilmWriter() {
    avformat_free_context(_container);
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
    check(av_interleaved_write_frame(_container, _packet));
  }

  Bytes finish() {
    check(av_write_trailer(_container));
    uint8 *data;
    const int size = avio_close_dyn_buf(_container->pb, &data);
    Bytes file(data, data + size);
    av_free(data);
    return file;
  }

private:
  static void check(int result) {
    if (result < 0) error("Cannot write a film: FFmpeg answers %d", result);
  }

  AVCodecContext *_codec = nullptr;
  AVFormatContext *_container = nullptr;
  AVFrame *_frame = av_frame_alloc();
  AVPacket *_packet = av_packet_alloc();
  int64 _frames = 0;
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
