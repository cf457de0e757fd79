/*
 * Reads a member of the zipped data pack into memory, opening the pack anew for each call. The
 * program's own pack is consulted when the first one opens but lacks the member.
 */
#include "velmora/media/data_pack.h"

#include "host/common/archive.h"
#include "host/system/osystem.h"

namespace Kestravel::Velmora {
namespace {

// A null pack, an absent member and an empty member all give an empty array, so callers cannot
// tell them apart.
Common::Array<byte> readMember(const std::shared_ptr<Common::Archive> &pack, const Common::Path &member) {
  const auto stream = pack ? pack->open(member) : nullptr;
  return stream ? stream->readAll() : Common::Array<byte>();
}

}  // namespace

Common::Array<byte> readDataPackMember(const Common::Path &member) {
  const auto pack = Common::openZip(OSystem::current().files().open(kDataPack));
  return pack && !pack->hasFile(member) ? readOwnDataPackMember(member) : readMember(pack, member);
}

Common::Array<byte> readOwnDataPackMember(const Common::Path &member) {
  return readMember(Common::openZip(Common::SeekableReadStream::openOnDisk(OSystem::dataFolder() / kDataPack)), member);
}

}  // namespace Kestravel::Velmora
