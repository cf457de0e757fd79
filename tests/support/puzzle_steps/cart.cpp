// cart 5070: in the yard, set the levers to this room and ride off. The table must have been dealt by a first ride.
// panel 2 6 7: click these spots of the open switch panel.
#include "chapter5/switch_panel.h"
#include "chapter5/switch_table.h"
#include "tests/support/story_player.h"

namespace Kestravel {
namespace {

void clickPanel(StoryPlayer &player, const Common::Array<uint16> &spots) {
  for (const uint16 spot : spots) {
    player.untilTurn().call([&player, spot] {
      const std::span<const byte> mask = player.room()->resources().chunk(SwitchPanel::kMaskChunk);
      const int pixel = std::ranges::find(mask, spot) - mask.begin();
      player.game().script().click(pixel % kSceneWidth - player.room()->viewportXOffset(), pixel / kSceneWidth);
    });
  }
}

void rideTo(StoryPlayer &player, const Common::Array<uint16> &room) {
  constexpr int kPositions = SwitchTable::kLeverPositions, kLeftSpot = SwitchPanel::kFirstLeverSpot;
  int index = 0;
  while (player.game().state().word(kMineDestinations, index) != room.at(0))
    if (++index == kMineDestinations.count) player.fail("the levers do not lead there");

  player.take("do 309");
  player.take(Common::format("panel %d %d %d", kLeftSpot + index / kPositions,
                             kLeftSpot + kPositions + index % kPositions, SwitchPanel::kExitSpot));
  player.take("do 302");
}

const Registered<PuzzleStep> kPanel({"panel", clickPanel}), kCart({"cart", rideTo});

}  // namespace
}  // namespace Kestravel
