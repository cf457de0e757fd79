#include "velmora/media/data_pack.h"

#include "host/common/archive.h"
#include "host/system/osystem.h"

namespace Kestravel::Velmora {

Common::Array<byte> readDataPackMember(const Common::Path &member) {
  auto file = OSystem::current().files().open("kestravel.dat");
  const auto pack = file ? Common::openZip(std::move(file)) : nullptr;
  const auto stream = pack ? pack->open(member) : nullptr;
  return stream ? stream->readAll() : Common::Array<byte>();
}

}  // namespace Kestravel::Velmora
