// Films packet by packet, for the tests that need more than film() gives.
#pragma once

#include "tests/support/host_formats.h"

struct FilmTrack {
  struct Packet {
    Bytes data;  // empty: the picture stays
    bool key = false;
  };

  Common::String codec;  // four characters; none: plain rows from the bottom up
  uint32 width, height, bits;
  Common::Array<Packet> packets = {};
  Common::Array<uint32> palette = {};
  uint32 framesPerSecond = 25;
};

Bytes aviFile(const FilmTrack &track);

// One plain grey a picture, stored out of order and with pictures that build on both sides of a key frame.
FilmTrack reorderedTrack(const Bytes &brightnesses);

// The same, but a picture that is stored early shares its packet with the next, and a filler stands in its own place.
FilmTrack packedTrack(const Bytes &brightnesses);
