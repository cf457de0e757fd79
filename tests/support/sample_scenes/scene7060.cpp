// Bruno's room: the key's spot is there only for a moment, and the door that opens is the one Zuz stands at.
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

const Registered<SampleScene> kBrunosRoom({.scene = 7060, .handlers = {{8, kTake, 312}, {5, kOpen, 307}}});

}  // namespace
}  // namespace Kestravel
