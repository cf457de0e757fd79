// The grate room's two levers share a handler, which asks for the spot that was clicked.
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

const Registered<SampleScene> kGrateRoom({.scene = 1020,
                                          .handlers = {{7, kUse, 313}, {8, kUse, 313}},
                                          .movingSpots = {16, 15, 14, 13, 12, 9, 6, 5, 3, 2}});

}  // namespace
}  // namespace Kestravel
