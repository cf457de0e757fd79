// The short film that ends scene 9010. Each of its frames has a palette; the first edition has one still picture.
#pragma once

#include "graphics/indexed_surface.h"
#include "scene/picture/scene_resources.h"

namespace Kestravel {

// Every failure is a warning and false.
class OpeningFilm {
public:
  static constexpr char kSceneArchive[] = "RESOURCE.I01";

  bool loadFirstPicture(SceneResources &scene);
  bool openFrames();
  bool hasNextFrame() const { return _framesRead < _frameCount; }
  bool readNextFrame();

  // Of the picture that was read last. It may be a patch for the one before.
  void draw(Graphics::Surface &target) const;
  std::span<const byte> palette() const;

private:
  enum Format : uint8 { kUnknown, kBlockList, kScreenRows, kSceneRows };

  bool loadStill();
  unsigned countChunks();
  bool fits(Format format) const;
  Format detectFormat() const;

  Common::Array<byte> _picture, _palettes;
  Format _format = kUnknown;
  bool _still = false;

  ChunkArchive _chunks;                                 // the frames are in this,
  std::unique_ptr<Common::SeekableReadStream> _stream;  // or back to back in this
  unsigned _frameCount = 0, _framesRead = 0;
};

}  // namespace Kestravel
