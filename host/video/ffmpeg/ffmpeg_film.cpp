// Decodes the packets of a track to the frame that is asked for.
#include "host/video/ffmpeg/track.h"
#include "host/video/film.h"

namespace Video {
namespace {

std::span<const byte> paletteIn(const AVPacket &packet) {
  size_t size = 0;
  const byte *palette = av_packet_get_side_data(&packet, AV_PKT_DATA_PALETTE, &size);
  return {palette, size};
}

// FFmpeg's converter would take the way through YUV, and blur the colours.
void lookUpColours(const AVFrame &indexed, const Graphics::Surface &target) {
  const auto *palette = reinterpret_cast<const uint32 *>(indexed.data[1]);
  for (int y = 0; y < target.h; ++y) {
    const byte *row = indexed.data[0] + y * indexed.linesize[0];
    std::transform(row, row + target.w, target.row565(y), [&](byte index) {
      return Graphics::rgb565(palette[index] >> 16, palette[index] >> 8, palette[index]);
    });
  }
}

// Pictures are numbered in the order in which they are shown. A codec that reorders them gives picture n out when
// packet n + delay() goes in.
class FfmpegFilm final : public Film {
public:
  // How the pictures are packed may be told in the first packet alone.
  explicit FfmpegFilm(Track track) : _track(std::move(track)) { feed(0); }

  uint32 frameCount() const override { return _track.frameCount; }

  uint32 frameAtTime(uint32 ms) const override {
    return uint32(std::min<uint64>(uint64(ms) * _track.rate.num / (uint64(_track.rate.den) * 1000), UINT32_MAX));
  }

  std::optional<Graphics::Surface> decode(uint32 frame) override {
    const size_t picture = pictureAt(frame);
    if (picture == _picture) return _converted;

    const size_t start = startFor(picture);
    if (!_picture || picture < _picture || start > _nextPacket) restartAt(start);
    bool whole = true;
    while (_nextPacket <= picture + delay()) whole = feed(_nextPacket++);
    _picture = picture;
    return _converted = whole ? convert() : std::nullopt;
  }

private:
  AVPacket &packet(size_t index) const { return *_track.packets[index].data; }
  size_t delay() const { return size_t(_track.codec->has_b_frames); }

  size_t pictureAt(uint32 frame) const {
    const auto later = std::ranges::upper_bound(_track.packets, frame, {}, &Track::Packet::firstFrame);
    return std::max<size_t>(later - _track.packets.begin(), 1) - 1;
  }

  // MPEG-4 may pack a key frame into an earlier packet. The filler in its place bears the flag, but holds no picture.
  bool isKey(const AVPacket &candidate) const {
    constexpr int kLargestFiller = 19;
    const bool filler = _track.codec->codec_id == AV_CODEC_ID_MPEG4 && candidate.size <= kLargestFiller;
    return candidate.flags & AV_PKT_FLAG_KEY && !filler;
  }

  size_t keyPacketUpTo(size_t index) const {
    while (index > 0 && !isKey(packet(index))) --index;
    return index;
  }

  // Reordered pictures behind a key frame may build on those before it. Whether there are any shows only in decoding.
  size_t startFor(size_t picture) const {
    const size_t key = keyPacketUpTo(picture);
    const bool mayReorder = delay() > 0 || !_picture;
    return mayReorder && key > 0 ? keyPacketUpTo(key - 1) : key;
  }

  void restartAt(size_t start) {
    avcodec_flush_buffers(_track.codec.get());
    av_frame_unref(_decoded.get());
    handOnPalette(start);
    _nextPacket = start;
  }

  // A palette travels only with the packet at which it changes.
  void handOnPalette(size_t heir) {
    size_t owner = heir;
    while (owner > 0 && paletteIn(packet(owner)).empty()) --owner;
    const auto palette = paletteIn(packet(owner));
    if (owner == heir || palette.empty()) return;
    if (byte *copy = av_packet_new_side_data(&packet(heir), AV_PKT_DATA_PALETTE, palette.size()))
      std::ranges::copy(palette, copy);
  }

  // Past the last packet, fetches a picture that was held back. A packet that gives none leaves the one before it.
  bool feed(size_t index) {
    const bool draining = index >= _track.packets.size();
    if (avcodec_send_packet(_track.codec.get(), draining ? nullptr : &packet(index)) != 0 && !draining) return false;
    Owned<AVFrame> next(av_frame_alloc());
    if (avcodec_receive_frame(_track.codec.get(), next.get()) == 0) _decoded = std::move(next);
    return true;
  }

  std::optional<Graphics::Surface> convert() {
    constexpr int kPadding = 32;  // the converter may write a little beyond a row
    const int width = _decoded->width, height = _decoded->height;
    if (width <= 0 || height <= 0 || width > kLargestSide || height > kLargestSide) return std::nullopt;
    const int paddedWidth = (width / kPadding + 2) * kPadding;
    if (_padded.w != paddedWidth || _padded.h != height + 1)
      _padded.create(paddedWidth, height + 1, Graphics::PixelFormat::createFormatRGB565());

    const Graphics::Surface target = _padded.getSubArea({0, 0, width, height});
    if (_decoded->format == AV_PIX_FMT_PAL8)
      lookUpColours(*_decoded, target);
    else if (!convertColours(target))
      return std::nullopt;
    return target;
  }

  bool convertColours(const Graphics::Surface &target) {
    _converter.reset(sws_getCachedContext(_converter.release(), target.w, target.h, AVPixelFormat(_decoded->format),
                                          target.w, target.h, AV_PIX_FMT_RGB565, SWS_POINT, nullptr, nullptr, nullptr));
    byte *const planes[4] = {target.pixels};
    const int pitches[4] = {target.pitch};
    return _converter &&
           sws_scale(_converter.get(), _decoded->data, _decoded->linesize, 0, target.h, planes, pitches) == target.h;
  }

  Track _track;
  size_t _nextPacket = 0;
  std::optional<size_t> _picture;  // the one last asked for
  Owned<AVFrame> _decoded{av_frame_alloc()};
  Owned<SwsContext> _converter;
  Graphics::ManagedSurface _padded;
  std::optional<Graphics::Surface> _converted;
};

}  // namespace

Film *FILMS_open(Common::SeekableReadStream &stream) {
  auto track = readTrack(stream);
  return track ? new FfmpegFilm(std::move(*track)) : nullptr;
}

}  // namespace Video
