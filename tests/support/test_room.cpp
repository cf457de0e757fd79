#include "tests/support/test_room.h"

namespace Kestravel::Velmora {

const VelmoraRoomEntry TestRoom::kEntry{{.number = 0}, &createVelmoraRoom<TestRoom>, {}};

bool TestRoom::restoreState(const VelmoraSaveState &records, uint32, bool entering) {
  state = records;
  history += entering ? "enter " : "restore ";
  return true;
}

}  // namespace Kestravel::Velmora
