/*
 * Pictures go through an FFmpeg encoder that turns them into packets, and the packets are wrapped
 * into an AVI file in memory. They are collected in the order of decoding, which differs from the
 * order of showing when a picture builds on a later one. The encoder may keep pictures back, so
 * the track is complete only after finish(), and nothing can be added after that. Between encoding
 * and wrapping, the list of packets may still be rearranged or stretched.
 */
#include "tests/support/film_writer.h"

#include <cstring>
#include <utility>

#include "host/common/log.h"
#include "tests/support/sample_art.h"

extern "C" {
#include <libavcodec/avcodec.h>
}

namespace {

// The first is a flag of the file's main header, the second of an entry in the index; that they
// are equal means nothing.
constexpr uint32 kHasIndex = 0x10, kKeyFrame = 0x10;

uint32 fourCc(const char *name) { return Common::ByteReader(textBytes(name)).u32(); }

Bytes words(const Common::Array<uint32> &values) {
  Common::WriteStream out;
  for (const uint32 value : values) out.writeUint32LE(value);
  return out.bytes();
}

// The size counts neither the eight bytes before the content nor the zero that pads it to an even
// length: five bytes are noted as 5 and take up 14.
Bytes riffChunk(const char *name, std::initializer_list<Bytes> parts) {
  Common::WriteStream content, chunk;
  for (const Bytes &part : parts) content.write(part);
  chunk.write(words({fourCc(name), uint32(content.bytes().size())}));
  chunk.write(content.bytes());
  if (content.bytes().size() % 2) chunk.writeByte(0);
  return chunk.bytes();
}

void check(int result) {
  if (result < 0) error("Cannot write a film: FFmpeg answers %d", result);
}

class Encoder {
public:
  Encoder(const char *name, AVCodecID id, AVPixelFormat format, int width, int height, int keyFrameEvery)
      : _track{name, uint32(width), uint32(height), 16} {
    av_log_set_level(AV_LOG_QUIET);
    const AVCodec *encoder = avcodec_find_encoder(id);
    _codec = avcodec_alloc_context3(encoder);
    _codec->width = _frame->width = width;
    _codec->height = _frame->height = height;
    _frame->format = _codec->pix_fmt = format;
    _codec->time_base = {1, int(_track.framesPerSecond)};
    // Equal upper and lower limits keep the key frames at a fixed distance.
    _codec->gop_size = _codec->keyint_min = keyFrameEvery;
    _codec->max_b_frames = 2;
    _codec->compression_level = 1;
    _codec->me_range = 1;
    // The codec takes its settings when it is opened, and the frame needs its size and format
    // before it can get a buffer, so both calls come last.
    check(avcodec_open2(_codec, encoder, nullptr));
    check(av_frame_get_buffer(_frame, 0));
  }

  ~Encoder() {
    avcodec_free_context(&_codec);
    av_frame_free(&_frame);
    av_packet_free(&_packet);
  }

  void add(const Graphics::Surface &rgb565) {
    // The encoder may still hold the buffer of an earlier picture; the frame then gets a new one
    // instead of changing that picture.
    check(av_frame_make_writable(_frame));
    // Rows are copied one by one because those of the frame may be padded. No picture may be
    // larger than the size given to the constructor, or the copy runs past the frame.
    for (int y = 0; y < rgb565.h; ++y)
      std::memcpy(_frame->data[0] + y * _frame->linesize[0], rgb565.row565(y), rgb565.w * 2);
    send(_frame);
  }

  void addGrey(byte brightness) {
    check(av_frame_make_writable(_frame));
    std::memset(_frame->data[0], brightness, _frame->linesize[0] * _frame->height);
    // 128 is neutral in the two colour planes, which have half as many rows as the brightness
    // plane.
    for (const int plane : {1, 2}) std::memset(_frame->data[plane], 128, _frame->linesize[plane] * _frame->height / 2);
    send(_frame);
  }

  FilmTrack finish() {
    // A null frame tells the encoder to give out the pictures it has kept back.
    send(nullptr);
    return _track;
  }

private:
  void send(AVFrame *frame) {
    if (frame) frame->pts = _frames++;
    check(avcodec_send_frame(_codec, frame));
    // One picture may yield no packet or several, so all that are ready are fetched. Their bytes
    // are copied, as the next call reuses _packet.
    while (avcodec_receive_packet(_codec, _packet) == 0)
      _track.packets.push_back(
          {Bytes(_packet->data, _packet->data + _packet->size), (_packet->flags & AV_PKT_FLAG_KEY) != 0});
  }

  FilmTrack _track;
  AVCodecContext *_codec = nullptr;
  AVFrame *_frame = av_frame_alloc();
  AVPacket *_packet = av_packet_alloc();
  uint32 _frames = 0;
};

// This codec stores RGB565 as it is, and has key frames and differences.
Encoder losslessEncoder(const Graphics::Surface &first, int keyFrameEvery) {
  // The braces build the encoder directly in the caller's variable, so its FFmpeg pointers have a
  // single owner.
  return {"ZMBV", AV_CODEC_ID_ZMBV, AV_PIX_FMT_RGB565LE, first.w, first.h, keyFrameEvery};
}

}  // namespace

Bytes aviFile(const FilmTrack &track) {
  Common::WriteStream pictures, index;
  for (const auto &[data, key] : track.packets) {
    // Offsets count from the word "movi", so the first chunk is at 4, and after a packet of five
    // bytes the next is at 18. The entry has to be written before its chunk, while the size still
    // tells where that will begin.
    index.write(words({fourCc("00dc"), key ? kKeyFrame : 0, uint32(pictures.bytes().size() + 4), uint32(data.size())}));
    pictures.write(riffChunk("00dc", {data}));
  }

  const uint32 frames = uint32(track.packets.size()), codec = fourCc(track.codec.c_str());
  const Bytes header = words(
      {1'000'000 / track.framesPerSecond, 0, 0, kHasIndex, frames, 0, 1, 0, track.width, track.height, 0, 0, 0, 0});
  const Bytes timing = words({fourCc("vids"), codec, 0, 0, 0, 1, track.framesPerSecond, 0, frames, 0, 0, 0, 0, 0});
  const Bytes format = words({40, track.width, track.height, 1 | track.bits << 16, codec, 0, 0, 0, 0, 0});
  const Bytes tracks = riffChunk(
      "LIST", {textBytes("strl"), riffChunk("strh", {timing}), riffChunk("strf", {format, words(track.palette)})});
  return riffChunk("RIFF",
                   {textBytes("AVI "), riffChunk("LIST", {textBytes("hdrl"), riffChunk("avih", {header}), tracks}),
                    riffChunk("LIST", {textBytes("movi"), pictures.bytes()}), riffChunk("idx1", {index.bytes()})});
}

FilmTrack reorderedTrack(const Bytes &brightnesses) {
  // MPEG-4 can put up to two pictures between those they build on: 0 1 2 3 is then stored as 0 3 1
  // 2.
  Encoder encoder("FMP4", AV_CODEC_ID_MPEG4, AV_PIX_FMT_YUV420P, 32, 32, 6);
  for (const byte brightness : brightnesses) encoder.addGrey(brightness);
  return encoder.finish();
}

FilmTrack packedTrack(const Bytes &brightnesses) {
  // The length 4 is needed because the mark begins with zero bytes, where a C string would end.
  const Bytes pictureStart = {0, 0, 1, 0xB6}, packedMark = textBytes(Common::String("\0\0\1\xB2", 4) + "DivX503b1393p");
  const auto headerOf = [&](const Bytes &data) { return std::ranges::search(data, pictureStart).end(); };
  // The two top bits behind the start code give the picture's type, and 2 is one that builds on
  // both sides. A packet without a start code has no such byte, so each must contain one.
  const auto isBetween = [&](const FilmTrack::Packet &packet) { return *headerOf(packet.data) >> 6 == 2; };

  FilmTrack track = reorderedTrack(brightnesses);
  auto &packets = track.packets;
  // headerOf() points behind the start code; four bytes back, the mark lands before the picture
  // and after the stream's own headers.
  packets[0].data.insert(headerOf(packets[0].data) - 4, packedMark.begin(), packedMark.end());
  // Stored pictures 3 1 2 6 become the packets 3+1, 2, filler, 6, so their number stays the same.
  // The filler has the type of the early picture and is therefore not taken for one in between
  // when the loop reaches it.
  for (auto early = packets.begin(); early + 1 != packets.end(); ++early) {
    if (isBetween(*early) || !isBetween(early[1])) continue;
    // The picture's header up to the bit that says whether it is coded; the film is shorter than a second.
    const auto header = headerOf(early->data);
    Bytes filler = pictureStart;
    // At 25 frames a second the time takes five bits, so 0xC0 keeps the last of them and the
    // marker bit. The bit after these is 0 for "not coded"; the rest is stuffing, a zero and then
    // ones.
    filler.insert(filler.end(), {header[0], byte((header[1] & 0xC0) | 0x0F)});
    early->data.insert(early->data.end(), early[1].data.begin(), early[1].data.end());
    const auto end = std::find_if_not(early + 1, packets.end(), isBetween);
    std::rotate(early + 1, early + 2, end);
    end[-1] = {filler, early->key};
  }
  return track;
}

Bytes film(const Frames &rgb565, int keyFrameEvery, uint32 framesPerPicture) {
  Encoder encoder = losslessEncoder(rgb565.at(0), keyFrameEvery);
  for (const Graphics::Surface &picture : rgb565) encoder.add(picture);
  FilmTrack track = encoder.finish();
  // With 3 frames per picture the rate becomes 75 and two empty packets follow each picture, which
  // still lasts 1/25 of a second. The factor must be at least 1, or the resize below removes the
  // picture just added.
  track.framesPerSecond *= framesPerPicture;
  for (auto &packet : std::exchange(track.packets, {})) {
    track.packets.push_back(std::move(packet));
    track.packets.resize(track.packets.size() + framesPerPicture - 1);
  }
  return aviFile(track);
}

Bytes film(uint32 frames) {
  Graphics::ManagedSurface picture(64, 38, Graphics::PixelFormat::createFormatRGB565());
  SampleArt::Canvas canvas(picture);
  canvas.fill(picture.bounds(), SampleArt::kWall);
  canvas.centredText("FILM", {picture.w / 2, 4}, SampleArt::kGrey);

  // At a distance of 1 each frame is a key frame and can be decoded without the others.
  Encoder encoder = losslessEncoder(picture, 1);
  for (uint32 frame = 0; frame < frames; ++frame) {
    // Only the part below the title is wiped, so the title is drawn once and the numbers do not
    // pile up.
    canvas.fill({0, 18, picture.w, picture.h}, SampleArt::kWall);
    canvas.centredText(std::to_string(frame), {picture.w / 2, 18}, SampleArt::kGold);
    encoder.add(picture);
  }
  return aviFile(encoder.finish());
}
