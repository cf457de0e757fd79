// How far the story of Rutger's seeds has come. His room and the saloon tell it in turn.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

enum SeedsStage : uint8 { kSeedsHandedOver = 1, kRutgerVisited = 2, kVisitTalkedOver = 3 };

}  // namespace Kestravel::Velmora
