/*
 * Defines the entry that creates the test room, and logs how its state is restored.
 */
#include "tests/support/test_room.h"

namespace Kestravel::Velmora {

const VelmoraRoomEntry TestRoom::kEntry{{.number = 0}, &createVelmoraRoom<TestRoom>, {}};

bool TestRoom::restoreState(uint32, bool entering) {
  history += entering ? "enter " : "restore ";
  return true;
}

}  // namespace Kestravel::Velmora
