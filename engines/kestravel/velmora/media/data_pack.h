// The engine's own data file, kestravel.dat, which the build makes.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

// Empty when the file or the member is missing.
Common::Array<byte> readDataPackMember(const Common::Path &member);

}  // namespace Kestravel::Velmora
