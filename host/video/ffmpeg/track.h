// The picture track of a film, read into memory and not yet decoded.
#pragma once

#include "host/common/stream.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

namespace Video {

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

inline constexpr int kLargestSide = 4096;

struct Track {
  // A picture stays until the first frame of the next: films leave out the frames that change nothing.
  struct Packet {
    Owned<AVPacket> data;
    uint32 firstFrame;
  };

  Owned<AVCodecContext> codec;
  AVRational rate = {25, 1};
  Common::Array<Packet> packets;  // never empty
  uint32 frameCount = 0;
};

std::optional<Track> readTrack(Common::SeekableReadStream &film);

}  // namespace Video
