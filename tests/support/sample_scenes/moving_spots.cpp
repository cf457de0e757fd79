// The labelled rooms use the spots from 20 down, since the looks of most rooms change only the lower ones.
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

const Registered<SampleScene> kGlobeRoom({.scene = 3060, .movingSpots = {12}});
const Registered<SampleScene> kRevivalLaboratory({.scene = 3070, .movingSpots = {10, 9}});
const Registered<SampleScene> kDarirorodsRoom({.scene = 4080, .movingSpots = {16, 15, 14, 13, 12, 11, 10, 9, 8, 5, 3}});
const Registered<SampleScene> kKarlsGallery({.scene = 5040,
                                             .movingSpots = {18, 17, 16, 15, 14, 13, 12, 11, 6, 5, 4, 3}});
const Registered<SampleScene> kSalon({.scene = 5110, .movingSpots = {17, 16, 15, 14, 13, 12, 9, 8, 7, 6, 5}});
const Registered<SampleScene> kBar({.scene = 5120, .movingSpots = {16, 15, 14, 13, 11, 7, 5}});
const Registered<SampleScene> kCell({.scene = 7100, .movingSpots = {16, 15, 5, 4, 3}});

}  // namespace
}  // namespace Kestravel
