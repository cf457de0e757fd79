/*
 * Reads the picture track of a film into memory: packets with their frame numbers, and an opened
 * codec for them, but no decoded picture. readTrack() opens the container over the stream, picks
 * the best video track, opens its codec, settles the rate and then collects the packets. The rate
 * must come before the packets, as their numbers are reckoned from it. Container and input are
 * released on return, so a Track no longer needs the stream.
 */
#include "host/video/ffmpeg/track.h"

namespace Video {
namespace {

constexpr int kReadBufferSize = 32768;
// At 25 frames a second this is about 11.6 hours.
constexpr int64 kMostFrames = 1 << 20;

int readBytes(void *stream, uint8 *target, int size) {
  const uint32 got = static_cast<Common::SeekableReadStream *>(stream)->read(target, uint32(size));
  // FFmpeg wants the end of the data told as an error code, not as 0 bytes.
  return got ? int(got) : AVERROR_EOF;
}

int64 seekBytes(void *opaque, int64 offset, int whence) {
  auto &stream = *static_cast<Common::SeekableReadStream *>(opaque);
  // This asks for the size alone, so the position must stay where it is.
  if (whence & AVSEEK_SIZE) return stream.size();
  return stream.seek(offset, whence & ~AVSEEK_FORCE) ? stream.pos() : -1;
}

Owned<AVFormatContext> openContainer(AVIOContext &input) {
  AVFormatContext *container = avformat_alloc_context();
  container->pb = &input;
  container->protocol_whitelist = av_strdup("none");  // a play list in disguise opens no other file
  // On failure FFmpeg frees the container itself, so there is nothing left to release; the input
  // stays with the caller.
  if (avformat_open_input(&container, "", nullptr, nullptr) < 0) return nullptr;
  return Owned<AVFormatContext>(container);
}

Owned<AVCodecContext> openCodec(const AVCodecParameters &parameters) {
  const AVCodec *decoder = avcodec_find_decoder(parameters.codec_id);
  if (!decoder || parameters.width > kLargestSide || parameters.height > kLargestSide) return nullptr;
  Owned<AVCodecContext> codec(avcodec_alloc_context3(decoder));
  codec->max_pixels = int64(kLargestSide) * kLargestSide;
  if (avcodec_parameters_to_context(codec.get(), &parameters) < 0) return nullptr;
  return avcodec_open2(codec.get(), decoder, nullptr) == 0 ? std::move(codec) : nullptr;
}

// Only a forged index, which names the same bytes again and again, gives more than twice the file's size.
void readPackets(AVFormatContext &container, const AVStream &stream, int64 fileSize, Track &track) {
  for (int64 bytesLeft = 2 * fileSize; bytesLeft > 0;) {
    Owned<AVPacket> packet(av_packet_alloc());
    if (av_read_frame(&container, packet.get()) != 0) return;
    // Packets of other tracks count too, and an empty one counts as a byte, so the loop ends in
    // any case.
    bytesLeft -= std::max(packet->size, 1);
    if (packet->stream_index != stream.index || packet->size == 0) continue;

    // The time of the packet in frames: with a time base of 1/1000 and 25 frames a second, 120
    // becomes frame 3. A packet that is not later than the one before gets the next free number,
    // so the numbers always rise.
    const int64 frame =
        std::max<int64>(track.frameCount, av_rescale_q(packet->dts, stream.time_base, av_inv_q(track.rate)));
    if (frame >= kMostFrames) return;
    track.packets.push_back({std::move(packet), uint32(frame)});
    track.frameCount = uint32(frame + 1);
  }
}

}  // namespace

std::optional<Track> readTrack(Common::SeekableReadStream &film) {
  av_log_set_level(AV_LOG_QUIET);
  // Declared before the container and so destroyed after it, since the container reads through it.
  const Owned<AVIOContext> input(avio_alloc_context(static_cast<byte *>(av_malloc(kReadBufferSize)), kReadBufferSize, 0,
                                                    &film, readBytes, nullptr, seekBytes));
  const auto container = openContainer(*input);
  const int index = container ? av_find_best_stream(container.get(), AVMEDIA_TYPE_VIDEO, -1, -1, nullptr, 0) : -1;
  if (index < 0) return std::nullopt;
  const AVStream &stream = *container->streams[index];

  Track track = {openCodec(*stream.codecpar)};
  if (!track.codec) return std::nullopt;
  // The last valid rate wins: the average, else the guessed one, else the inverse time base. If
  // none is valid, 25 stays.
  for (const AVRational known : {av_inv_q(stream.time_base), stream.r_frame_rate, stream.avg_frame_rate})
    if (known.num > 0 && known.den > 0) track.rate = known;
  readPackets(*container, stream, film.size(), track);
  if (track.packets.empty()) return std::nullopt;

  // Only the header tells of frames that are left out at the end.
  if (stream.nb_frames > track.frameCount && stream.nb_frames <= kMostFrames)
    track.frameCount = uint32(stream.nb_frames);
  return track;
}

}  // namespace Video
