/*
 * Plays in place of a person by pushing mouse and key events into the game's queue. The
 * constructor installs tick as the game's script; tick lengthens each sleep, counts the time since
 * begin, and acts once per time step when the queue is calm. begin has to precede every action,
 * since all limits count from it.
 */
#include "tests/core/random_player.h"

#include "interface/dialogue_menu.h"
#include "interface/style.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint32 kStrideMillis = 240;  // every frame of an animation is still drawn
// Counted from begin: Escape after 300,000 ms, a scene restart after 1,200,000 ms, and an
// exception after 1,260,000 ms if even that ends nothing.
constexpr uint32 kWatchesMillis = 5 * 60'000, kGivesUpMillis = 20 * 60'000, kUnwindMillis = 60'000;
constexpr unsigned kEagerChoices = 10;

}  // namespace

RandomPlayer::RandomPlayer(FirstGame &game) : _game(game) {
  // The script answers false each time, so it goes on being called. It holds this, so the player
  // has to stay in place as long as the game runs it.
  game.script().until(
      [this] {
        tick();
        return false;
      },
      UINT32_MAX);
}

void RandomPlayer::begin(uint32 seed, bool escapes) {
  _random.setSeed(seed);
  _escapes = escapes;
  _began = _now = _game.system().millis();
  _choices = 0;
  _acted = _workedAPanel = _gaveUp = false;
  _game.system().getEventManager().dropInput();
  _game.engine().cursor().leaveInteractiveMode();
}

// He is called after each sleep and in each poll. He acts only in a poll, so no input is left for the next loop.
void RandomPlayer::tick() {
  VirtualSystem &system = _game.system();
  if (system.millis() != _now) {
    system.delay(kStrideMillis);
    _now = system.millis();
    _acted = false;
    if (_now - _began > kGivesUpMillis + kUnwindMillis) throw HostTimeout("A loop goes on over a loaded game");
    // The exchange lets the restart be requested once, however many ticks follow.
    if (_now - _began > kGivesUpMillis && !std::exchange(_gaveUp, true)) _game.engine().requestSceneRestart();
    return;
  }
  if (!system.getEventManager().isCalm() || std::exchange(_acted, true)) return;

  if (_game.engine().cursor().isInteractiveMode())
    choose();
  else if (_escapes || _now - _began > kWatchesMillis)
    pressEscape();
}

void RandomPlayer::choose() {
  const DialogueMenuState *menu = _room ? _room->dialogueMenuOnScreen() : nullptr;
  _workedAPanel |= !menu;

  const Common::Point anywhere(_random.getRandomNumber(kScreenWidth - 1), _random.getRandomNumber(kScreenHeight - 1));
  // Ten choices are made eagerly. Then the 11th is Escape, the 12th a right click, the 13th an
  // ordinary choice, and so on in threes.
  if (++_choices > kEagerChoices && _choices % 3 == 0) return click(anywhere, Common::EventType::kRightButtonDown);
  if (_choices > kEagerChoices && _choices % 3 == 2) return pressEscape();
  if (!menu) return click(anywhere);
  click(Layout::dialogueLine(_random.getRandomNumber(menu->lines.size() - 1), menu->lines.size()).center());
}

void RandomPlayer::click(Common::Point place, Common::EventType button) {
  using enum Common::EventType;
  for (Common::EventType type : {kMouseMove, button, button == kLeftButtonDown ? kLeftButtonUp : kRightButtonUp})
    _game.system().getEventManager().pushEvent({.type = type, .mouse = place});
}

void RandomPlayer::pressEscape() {
  _game.system().getEventManager().pushEvent({Common::EventType::kKeyDown, Common::kKeyEscape});
}

}  // namespace Kestravel
