#include "tests/support/test_room.h"

namespace Kestravel::Velmora {

const VelmoraRoomEntry TestRoom::kEntry{{.number = 0}, &createVelmoraRoom<TestRoom>, {}};

bool TestRoom::load(uint16 room) {
  _screen.create(kVelmoraScreenWidth, kVelmoraScreenHeight, Graphics::PixelFormat::createFormatRGB565());
  return !Common::File::exists(obstacle(room));
}

bool TestRoom::restoreState(const VelmoraSaveState &records, uint32, bool entering) {
  state = records;
  history += entering ? "enter " : "restore ";
  return true;
}

void TestRoom::draw() {
  if (_screen.getPixel(kVelmoraViewport.left, kVelmoraViewport.top) != kColour)
    _screen.fillRect(kVelmoraViewport, kColour);
}

}  // namespace Kestravel::Velmora
