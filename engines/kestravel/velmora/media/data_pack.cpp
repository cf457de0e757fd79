#include "velmora/media/data_pack.h"

#include "host/common/archive.h"
#include "host/system/osystem.h"

namespace Kestravel::Velmora {
namespace {

Common::Array<byte> readMember(std::unique_ptr<Common::SeekableReadStream> file, const Common::Path &member) {
  const auto pack = Common::openZip(std::move(file));
  const auto stream = pack ? pack->open(member) : nullptr;
  return stream ? stream->readAll() : Common::Array<byte>();
}

}  // namespace

Common::Array<byte> readDataPackMember(const Common::Path &member) {
  return readMember(OSystem::current().files().open(kDataPack), member);
}

Common::Array<byte> readOwnDataPackMember(const Common::Path &member) {
  return readMember(Common::SeekableReadStream::openOnDisk(OSystem::dataFolder() / kDataPack), member);
}

}  // namespace Kestravel::Velmora
