// What the host asks of the module that decodes films.
#pragma once

#include "host/common/stream.h"
#include "host/graphics/surface.h"

namespace Video {

class Film {
public:
  virtual ~Film() = default;
  virtual uint32 frameCount() const = 0;
  virtual uint32 frameAtTime(uint32 ms) const = 0;
  virtual std::optional<Graphics::Surface> decode(uint32 frame) = 0;  // RGB565, valid until the next call
};

// The module's one function. The caller owns the film; null: the stream holds none.
extern "C" Film *FILMS_open(Common::SeekableReadStream &stream);

}  // namespace Video
