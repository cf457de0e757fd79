// The engine's own data file, kestravel.dat, which the build makes.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

inline constexpr char kDataPack[] = "kestravel.dat";

// Both are empty when the file or the member is missing. A pack in the game's folder outranks the program's own, which
// has what is missing there.
Common::Array<byte> readDataPackMember(const Common::Path &member);
Common::Array<byte> readOwnDataPackMember(const Common::Path &member);

}  // namespace Kestravel::Velmora
