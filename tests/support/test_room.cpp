#include "tests/support/test_room.h"

#include "velmora/scene/room.h"

namespace Kestravel::Velmora {
namespace {

const VelmoraRoom kRoom{.number = 0};

}  // namespace

const VelmoraRoomEntry TestRoom::kEntry{kRoom, &createVelmoraRoom<TestRoom>, {}};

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
