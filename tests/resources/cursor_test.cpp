/*
 * Checks the animated cursor: which frame shows after a given time, where its pictures come from,
 * and how its position is limited. The tests write an executable with cursor groups, enter
 * interactive mode and then advance the clock by hand. Frames are recognised by the hotspot that
 * the system cursor reports.
 */
#include "resources/cursor.h"

#include <set>

#include "resources/executable.h"
#include "tests/support/game_files.h"

namespace Kestravel {
namespace {

struct GameCursor : GameFilesTest {
  // The hotspot tells the frame.
  void provideGroups(std::initializer_list<uint16> ids) {
    std::map<uint16, Graphics::CursorImage> groups;
    for (int frame = 0; const uint16 id : ids) groups[id] = {32, 32, {frame++, 0}, Common::Array<uint32>(32 * 32)};
    files->set(kGameExecutable, windowsProgram(0x401000, {0}, groups));
  }

  int frameAfter(uint32 millis) {
    cursor.advance(millis);
    return system.getCursor().hotspot.x;
  }

  KestravelCursor cursor;
};

TEST_F(GameCursor, SwingsThroughTheExecutablesFramesWhileItIsShown) {
  provideGroups({108, 109, 111, 112, 113, 114});
  cursor.enterInteractiveMode();
  EXPECT_TRUE(system.isMouseVisible());
  // A frame lasts 75 ms and the swing 0 to 5 and back takes ten steps, or 750 ms. After 74 + 1 +
  // 300 + 160 = 535 ms step 7 is due, which is frame 3. Left-over time carries over: 10 ms of it
  // plus 140 make two steps.
  for (const auto &[millis, frame] : {std::pair(74, 0), {1, 1}, {300, 5}, {160, 3}, {140, 1}, {75, 0}, {900, 2}})
    EXPECT_EQ(frameAfter(millis), frame) << millis;

  cursor.leaveInteractiveMode();
  EXPECT_FALSE(system.isMouseVisible());
  EXPECT_EQ(frameAfter(140), 2);
  cursor.enterInteractiveMode();
  // Entering again restarts both the frame and its 75 ms.
  EXPECT_EQ(frameAfter(74), 0);
}

TEST_F(GameCursor, DrawsAllSixFramesItselfWhenOneIsMissing) {
  // Group 111 is left out, and then the five groups present are not used either: the hotspot is 16
  // throughout.
  provideGroups({108, 109, 112, 113, 114});
  cursor.enterInteractiveMode();
  std::set<Common::Array<uint32>> pictures;
  for (int step = 0; step < 10; ++step) {
    EXPECT_EQ(frameAfter(75), 16);
    const auto &argb = system.getCursor().argb;
    EXPECT_EQ(std::set(argb.begin(), argb.end()), (std::set<uint32>{0, 0xFF000000, 0xFFFFFFFF}));
    pictures.insert(argb);
  }
  EXPECT_EQ(pictures.size(), 6u);
}

TEST_F(GameCursor, StaysOnTheScreen) {
  cursor.updatePosition({-5, 600});
  EXPECT_EQ(cursor.position(), Common::Point(0, 479));
}

}  // namespace
}  // namespace Kestravel
