// mix 11 12 14: in the drink mixer, as it is entered, turn to each of these drinks and pour it.
// mixer 1 1 3: click these of its actions: 1 changes the drink, 2 opens the tap, 3 stops.
#include "chapter5/cocktail.h"
#include "graphics/fill_runs.h"
#include "scene/presentation/presentation_scene.h"
#include "tests/support/story_player.h"

namespace Kestravel {
namespace {

constexpr uint16 kChangeDrink = 1, kOpenTap = 2;

Common::Point pointOf(PresentationScene &mixer, uint16 action) {
  Common::Array<byte> mask(kSceneBytes);
  expandFillRuns(mixer.resources().chunk(2), mask);
  const std::span<const byte> actions = mixer.resources().chunk(3).subspan(256);
  const int pixel = std::ranges::find(mask, action, [&](byte value) { return actions[value]; }) - mask.begin();
  return {pixel % kSceneWidth, pixel / kSceneWidth};
}

// A click during a line would only end that line.
void clickActions(StoryPlayer &player, const Common::Array<uint16> &actions) {
  constexpr uint32 kLongestLineMillis = 2000;
  FirstGame &game = player.game();
  for (const uint16 action : actions) {
    player.await([&game] { return game.engine().cursor().isInteractiveMode(); }, "the mixer does not listen");
    game.script().call([&game, action] {
      const Common::Point point = pointOf(game.scene<PresentationScene>(), action);
      game.script().click(point.x, point.y).wait(action == kOpenTap ? kLongestLineMillis : 50);
    });
  }
}

void mix(StoryPlayer &player, const Common::Array<uint16> &drinks) {
  Common::Array<uint16> actions;
  uint16 shown = 1;
  for (const uint16 drink : drinks) {
    actions.insert(actions.end(), (drink + Cocktail::kDrinks - shown) % Cocktail::kDrinks, kChangeDrink);
    actions.push_back(kOpenTap);
    shown = drink;
  }
  clickActions(player, actions);
}

const Registered<PuzzleStep> kMixer({"mixer", clickActions}), kMix({"mix", mix});

}  // namespace
}  // namespace Kestravel
