// Serves copies of the game's chunk archives with the translation pack's pictures laid over them.
#pragma once

#include <map>

#include "host/common/archive.h"
#include "resources/image_overlay.h"

namespace Kestravel {

class ImageTranslationArchive : public Common::Archive {
public:
  explicit ImageTranslationArchive(std::shared_ptr<Common::Archive> pack) : _pack(std::move(pack)) {}

  bool load(const Common::Path &textResource);

  bool hasFile(const Common::Path &path) const override;
  // Nothing for a file that cannot be patched: then the search path goes on to the game's own.
  std::unique_ptr<Common::SeekableReadStream> open(const Common::Path &path) const override;

private:
  struct PatchedFile {
    Common::String md5;
    Common::Array<ImageOverlay> overlays;
  };

  bool readFileRecord(Common::ByteReader &index);
  bool hasImages(const ImageOverlay &overlay) const;
  std::unique_ptr<Common::SeekableReadStream> rebuild(const Common::Path &name, const PatchedFile &file) const;

  std::shared_ptr<Common::Archive> _pack;
  std::map<Common::Path, PatchedFile> _files;                                          // by name in capitals
  mutable std::map<Common::Path, std::unique_ptr<Common::SeekableReadStream>> _built;  // null: tried in vain
};

}  // namespace Kestravel
