// The entrance hall's floor leads to other places at its edge, which the scene adds to the spot for that.
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

const Registered<SampleScene> kEntranceHall({.scene = 1010, .handlers = {{4, kWalk, 306}}});

}  // namespace
}  // namespace Kestravel
