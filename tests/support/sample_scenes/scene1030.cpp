// The banquet hall's table, on which one thing hides the next.
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

const Registered<SampleScene> kBanquetHall({.scene = 1030,
                                            .handlers = {{5, kTake, 309}, {6, kTake, 311}, {8, kTake, 315}}});

}  // namespace
}  // namespace Kestravel
