// The dial of the safe, seen close. A button turns it while it is held; the slider sends it to a number by itself.
#include <algorithm>

#include "host/system/osystem.h"
#include "velmora/chapter4/dial.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using Dial::Turn;

enum Control : uint8 { kDownButton = 1, kUpButton = 2, kSlider = 3, kSliderToo = 4 };
enum Caption : uint8 { kGoalCaption = 5, kNoGoalCaption = 8 };
using enum Dial::Cue;
enum Sound : uint16 { kFaintClickSound = 48, kLoudClickSound = 49, kFoundSound = 50 };
constexpr uint16 kAidPatch = 7;
// The frame drawn from kNumbers is town.dialPosition itself, so its 100 frames stand for positions
// 0 to 99.
constexpr Clip kNumbers{3, 100}, kKnob{4, 18}, kSliderBar{5, 2}, kHandle{6, 241};  // chunk, frames
constexpr uint32 kFirstRepeatTime = 350, kRepeatTime = 80;                         // ms

struct Scene6390 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static VelmoraRoom describe() {
    return {
        .number = 6390,
        .entry = {462, 312},
        .hotspots = {{kDownButton}, {kUpButton}, {kSlider}, {kSliderToo}},
        .actor = ActorKind::kNone,
        .saves = false,
        .clips = {kNumbers, kKnob, kSliderBar, kHandle},
        .texts = 625,
    };
  }

  void runCustomEntrySequence() override {
    // The flag is set on each entry, even when listening or with the safe open, because the
    // exchange stands before the returns. Only a visit by hand to an unopened safe gets as far as
    // item7Findable.
    const bool visited = std::exchange(town.dialVisited, 1);
    if (listening()) return say(kListening, 1);
    if (town.safeOpened) return say(kByHand, 2);
    say(kByHand, visited ? 1 : 0);
    town.item7Findable = 1;
  }

  void click(Common::Point point, VelmoraVerb, uint8) override {
    // The room's own busy() is also true while a goal is set, so a click can't disturb a turn that
    // the slider began. _handleX is tested for being set, not for its value, so a drag at x 0
    // still counts.
    if (busy() || _handleX) return;
    switch (hotspotAt(point)) {
    case kNoHotspot: return stepBack();
    case kDownButton: return press(Turn::kDown);
    case kUpButton: return press(Turn::kUp);
    default: _handleX = point.x;
    }
  }

  void advanceCustomGameplayLoop(uint32) override {
    const Common::EventManager &mouse = OSystem::current().getEventManager();
    const bool held = mouse.getButtonState() & 1;
    if (_handleX) return drag(mouse.getMousePos().x, held);
    // The base class is asked by name here: the room's own busy() is true for any goal and would
    // end an automatic turn at once.
    if (VelmoraRoomScene::busy()) return stopTurning();
    // A turn by button ends with the release of the mouse; one with a goal goes on without it.
    if (!_goal && !held) stopTurning();
    if (Dial::complete(town)) return stepBack();
    if (_turn != Turn::kNone && now() >= _nextStepTime) turnOneStep(kRepeatTime);
  }

  void press(Turn turn) {
    // The first step comes with the click itself, the next after 350 ms, and later ones at least
    // 80 ms apart. A short click therefore moves the dial by a single step.
    _turn = turn;
    turnOneStep(kFirstRepeatTime);
  }

  void drag(int x, bool held) {
    _handleX = x;
    if (held) return;
    _handleX.reset();
    const std::optional<Dial::Goal> goal = Dial::goalOnSlider(x);
    // turnOneStep() compares the goal only after a step, so a goal equal to the present number
    // would first be turned away from.
    if (!goal || goal->number == town.dialPosition) return stopTurning();
    _goal = goal->number;
    _turn = goal->turn;
    _nextStepTime = now();
  }

  void turnOneStep(uint32 pause) {
    _nextStepTime = now() + pause;
    switch (Dial::step(town, _turn, listening())) {
    case Dial::Result::kNothing: return;
    case Dial::Result::kRefused: return refuseToSpoil();
    // A found number ends the turn through noteNumber(), even on the way to a goal, so the slider
    // must be used again to go on.
    case Dial::Result::kNumberFound: turnKnob(); return noteNumber();
    case Dial::Result::kTurned: turnKnob();
    }
    // An empty goal equals no number, so a turn by button doesn't stop here.
    if (_goal == town.dialPosition) stopTurning();
  }

  void turnKnob() {
    // The knob cycles through frames 6 to 14: down goes 13, 14, 6, 7 and up goes 7, 6, 14, 13.
    // From the starting frame 0, down enters the cycle at 6 and up at 14.
    constexpr uint8 kFirst = 6, kLast = 14;
    if (_turn == Turn::kDown)
      _knobFrame = _knobFrame < kFirst || _knobFrame == kLast ? kFirst : _knobFrame + 1;
    else
      _knobFrame = _knobFrame <= kFirst ? kLast : _knobFrame - 1;
    listening() ? playSound(kLoudClickSound) : playSound(kFaintClickSound, 77);
  }

  void refuseToSpoil() {
    stopTurning();
    say(kListening, town.dialProgress == 1 ? 5 : 6);
  }

  void noteNumber() {
    stopTurning();
    if (!listening()) return;
    playSound(kFoundSound);
    say(kListening, 1 + town.dialProgress);
  }

  void stopTurning() {
    _turn = Turn::kNone;
    _goal.reset();
  }

  void stepBack() {
    stopTurning();
    leaveRoom(listening() ? Place::kBasementFromListening : Place::kBasementFromDial);
  }

  bool listening() const { return enteredAs() == Place::kDialForListening; }

  Common::U32String caption(uint8 number, std::string_view variant = {}) const {
    return _strings.sceneActionCaption(descriptor().number, number, 0, false, variant);
  }

  Common::U32String sliderCaption() const {
    // Needs a drag in progress, since it reads the handle's place; hotspotName() tests _handleX
    // before it calls.
    const std::optional<Dial::Goal> goal = Dial::goalOnSlider(*_handleX);
    if (!goal) return caption(kNoGoalCaption);
    const Common::U32String text = caption(kGoalCaption, goal->turn == Turn::kDown ? "right" : "left");
    return VelmoraStrings::formatActionCaption(text, Common::fromUtf8(std::to_string(goal->number)), {});
  }

  // Not during a drag: a busy room shows no caption.
  bool busy() const override { return _goal || VelmoraRoomScene::busy(); }
  Common::U32String hotspotName(uint8 control) const override { return _handleX ? sliderCaption() : caption(control); }
  Common::U32String actionCaption(uint8 control, VelmoraVerb, uint8) const override { return hotspotName(control); }
  void applyCustomBackgroundPatches() override {
    if (listening()) applyPatch(kAidPatch);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front) return;
    drawClip(surface, kNumbers, town.dialPosition);
    drawClip(surface, kKnob, _knobFrame);
    drawClip(surface, kSliderBar, _handleX ? 1 : 0);
    // The handle moves one frame for each four pixels: x 32 gives frame 1 and x 432 gives frame
    // 101. The clamp holds frame 0 below x 29 and the last frame, 240, from x 988 on.
    if (_handleX) drawClip(surface, kHandle, std::clamp((*_handleX - 32) / 4 + 1, 0, kHandle.frames - 1));
  }

  Turn _turn = Turn::kNone;
  uint32 _nextStepTime = 0;
  uint8 _knobFrame = 0;
  std::optional<int> _handleX;  // while the slider is dragged
  std::optional<uint8> _goal;   // while the dial turns by itself
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6390{
    Scene6390::describe(), &createVelmoraRoom<Scene6390>, {Place::kDialForListening}};

}  // namespace Kestravel::Velmora
