#include "host/video/film_decoder.h"


#include "host/common/stream.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

namespace Video {
namespace {

constexpr int kLargestSide = 4096, kReadBufferSize = 32768;
constexpr AVRational kFallbackRate = {25, 1};

struct Release {
  void operator()(AVPacket *packet) const { av_packet_free(&packet); }
  void operator()(AVFrame *frame) const { av_frame_free(&frame); }
  void operator()(AVCodecContext *codec) const { avcodec_free_context(&codec); }
  void operator()(AVFormatContext *container) const { avformat_close_input(&container); }
  void operator()(SwsContext *converter) const { sws_freeContext(converter); }
  void operator()(AVIOContext *input) const {
    av_freep(&input->buffer);
    avio_context_free(&input);
  }
};
template <class T>
using Owned = std::unique_ptr<T, Release>;

int readBytes(void *stream, uint8 *target, int size) {
  const uint32 got = static_cast<Common::SeekableReadStream *>(stream)->read(target, uint32(size));
  return got ? int(got) : AVERROR_EOF;
}

int64 seekBytes(void *opaque, int64 offset, int whence) {
  auto &stream = *static_cast<Common::SeekableReadStream *>(opaque);
  if (whence & AVSEEK_SIZE) return stream.size();
  return stream.seek(offset, whence & ~AVSEEK_FORCE) ? stream.pos() : -1;
}

Owned<AVFormatContext> openContainer(AVIOContext &input) {
  AVFormatContext *container = avformat_alloc_context();
  container->pb = &input;
  container->protocol_whitelist = av_strdup("none");  // a play list in disguise opens no other file
  if (avformat_open_input(&container, "", nullptr, nullptr) < 0) return nullptr;
  return Owned<AVFormatContext>(container);
}

bool hasUsableSize(int width, int height) {
  return width > 0 && height > 0 && width <= kLargestSide && height <= kLargestSide;
}

}  // namespace

struct FilmDecoder::State {
  bool openTrack(const AVStream &track);
  bool decode(uint32 frame);
  bool convert();

  Common::Array<Owned<AVPacket>> packets;  // one a frame
  AVRational rate = kFallbackRate;
  Owned<AVCodecContext> codec;
  Owned<AVFrame> decoded{av_frame_alloc()};
  Owned<SwsContext> converter;
  Graphics::ManagedSurface padded;  // the converter may write a little beyond a row
  Graphics::Surface picture;
  std::optional<uint32> current;
  bool currentIsWhole = false;
};

bool FilmDecoder::State::openTrack(const AVStream &track) {
  const AVCodec *decoder = avcodec_find_decoder(track.codecpar->codec_id);
  if (!decoder || track.codecpar->width > kLargestSide || track.codecpar->height > kLargestSide) return false;
  codec.reset(avcodec_alloc_context3(decoder));
  if (avcodec_parameters_to_context(codec.get(), track.codecpar) < 0) return false;
  codec->max_pixels = int64(kLargestSide) * kLargestSide;
  codec->flags |= AV_CODEC_FLAG_LOW_DELAY;
  for (const AVRational known : {av_inv_q(track.time_base), track.r_frame_rate, track.avg_frame_rate})
    if (known.num > 0 && known.den > 0) rate = known;
  return avcodec_open2(codec.get(), decoder, nullptr) == 0;
}

bool FilmDecoder::State::decode(uint32 frame) {
  if (packets[frame]->size == 0) return decoded->data[0] != nullptr;  // repeats the picture before it
  return avcodec_send_packet(codec.get(), packets[frame].get()) == 0 &&
         avcodec_receive_frame(codec.get(), decoded.get()) == 0;
}

bool FilmDecoder::State::convert() {
  constexpr int kPadding = 32;
  const int width = decoded->width, height = decoded->height;
  if (!hasUsableSize(width, height)) return false;
  converter.reset(sws_getCachedContext(converter.release(), width, height, AVPixelFormat(decoded->format), width,
                                       height, AV_PIX_FMT_RGB565, SWS_POINT, nullptr, nullptr, nullptr));
  if (!converter) return false;
  if (picture.w != width || picture.h != height) {
    padded.create((width / kPadding + 2) * kPadding, height + 1, Graphics::PixelFormat::createFormatRGB565());
    picture = padded.getSubArea({0, 0, width, height});
  }
  byte *const planes[4] = {picture.pixels};
  const int pitches[4] = {picture.pitch};
  return sws_scale(converter.get(), decoded->data, decoded->linesize, 0, height, planes, pitches) == height;
}

FilmDecoder::FilmDecoder() : _state(std::make_unique<State>()) { av_log_set_level(AV_LOG_QUIET); }

FilmDecoder::~FilmDecoder() = default;

bool FilmDecoder::load(Common::Array<byte> film) {
  _state = std::make_unique<State>();
  Common::SeekableReadStream stream(std::move(film));
  const Owned<AVIOContext> input(avio_alloc_context(static_cast<byte *>(av_malloc(kReadBufferSize)), kReadBufferSize, 0,
                                                    &stream, readBytes, nullptr, seekBytes));
  const auto container = openContainer(*input);
  if (!container) return false;
  const int track = av_find_best_stream(container.get(), AVMEDIA_TYPE_VIDEO, -1, -1, nullptr, 0);
  if (track < 0 || !_state->openTrack(*container->streams[track])) return false;

  for (Owned<AVPacket> packet(av_packet_alloc()); av_read_frame(container.get(), packet.get()) == 0;
       packet.reset(av_packet_alloc()))
    if (packet->stream_index == track) _state->packets.push_back(std::move(packet));
  return !_state->packets.empty();
}

uint32 FilmDecoder::getFrameCount() const { return uint32(_state->packets.size()); }

uint32 FilmDecoder::frameAtTime(uint32 ms) const {
  return uint32(std::min<uint64>(uint64(ms) * _state->rate.num / (uint64(_state->rate.den) * 1000), UINT32_MAX));
}

bool FilmDecoder::decodeToFrame(uint32 frame) {
  State &film = *_state;
  if (frame >= film.packets.size()) return false;
  if (film.current == frame) return film.currentIsWhole;

  const auto followsCurrent = [&](uint32 other) { return film.current && *film.current + 1 == other; };
  uint32 first = frame;
  while (first > 0 && !followsCurrent(first) && !(film.packets[first]->flags & AV_PKT_FLAG_KEY)) --first;
  if (!followsCurrent(first)) avcodec_flush_buffers(film.codec.get());

  for (; first < frame; ++first) film.decode(first);
  film.current = frame;
  return film.currentIsWhole = film.decode(frame) && film.convert();
}

const Graphics::Surface &FilmDecoder::getFrame() const { return _state->picture; }

}  // namespace Video
