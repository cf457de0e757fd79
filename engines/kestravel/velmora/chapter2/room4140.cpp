// The keypad beside the lab's door, seen close. It accepts its code only once the player has a way of knowing it.
#include "velmora/chapter2/museum.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// The keys 1 to 9 are their digits.
enum Key : uint8 { kClearKey = 10, kZeroKey = 11, kEnterKey = 12, kCasing = 16 };
enum Cue : uint16 { kNoUseYet = 1, kVarnishing = 2, kTyping = 3, kTooManyDigits = 4 };
// clang-format off
enum Patch : uint16 {
    // While pressed, key k shows patch 3 + k - 1, so keys 1 to 12 take 3 to 14, right below the
    // panels. The digit marks start at 21 and take 21 to 24.
    kNoLight = 0, kFirstKeyDown = 3, kCleanPanel = 15, kVarnishedPanel = 16, kReadablePanel = 17, kWrongLight = 19,
    kAcceptedLight = 20, kFirstDigitMark = 21,
};
// Digit sounds run on from their zero sound: 18 to 27 normally, 11 to 20 in the demo. The ranges
// overlap, so each mode must use its own base.
enum Sound : uint16 {
    kDemoClearSound = 10, kDemoZeroSound = 11, kZeroSound = 18, kWrongSound = 28, kClearSound = 30, kAcceptedSound = 31,
};
// clang-format on
constexpr uint16 kCode = 9416, kNumbers = 10'000;
constexpr uint8 kDigits = 4;
constexpr uint32 kKeyTime = 180, kLightTime = 500;  // ms

struct Scene4140 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static VelmoraRoom describe() {
    return {
        .number = 4140,
        .entry = {382, 529},
        .hotspots = {{1}, {2}, {3}, {4}, {5}, {6}, {7}, {8}, {9}, {kClearKey}, {kZeroKey}, {kEnterKey}, {kCasing}},
        .actor = ActorKind::kNone,
    };
  }

  void runCustomEntrySequence() override {
    // Drops a number left half typed on an earlier visit.
    clearEntry();
    if (enteredAs() == Place::kKeypadForFirstTry) return remarkAndStepBack(kVarnishing);
    if (enteredAs() == Place::kKeypadForTyping) return monologue(kTyping, {0, 1});
    // An untouched keypad stays open to clicks, but even the right code is refused until
    // codeKnown() holds.
    if (museum.keypadState == kKeypadUntouched) return;
    if (!codeKnown()) return remarkAndStepBack(kNoUseYet);
    say(kTyping, museum.keypadState == kKeypadAccepted ? 4 : 2);
  }

  void click(Common::Point point, VelmoraVerb, uint8) override {
    const uint8 key = hotspotAt(point);
    if (busy() || key == kCasing) return;
    _key = key;
    _light = kNoLight;
    // The key shows for 180 ms; for the enter key, pressEnter() then overwrites both the light and
    // the end time with its 500 ms.
    _flashEnd = now() + kKeyTime;
    switch (key) {
    case kNoHotspot: return stepBack();
    case kClearKey: return pressClear();
    case kEnterKey: return pressEnter();
    default: return pressDigit(key == kZeroKey ? 0 : key);
    }
  }

  void pressDigit(uint8 digit) {
    playSound((demo() ? kDemoZeroSound : kZeroSound) + digit);
    // A fifth digit still sounds but leaves the number alone, so 9416 stays 9416 until cleared or
    // entered.
    if (roomState.digitsTyped >= kDigits) return say(kTooManyDigits, 0);
    ++roomState.digitsTyped;
    // Typing 9, 4, 1, 6 builds 9, 94, 941, 9416.
    museum.keypadNumber = (museum.keypadNumber * 10 + digit) % kNumbers;
  }

  void pressClear() {
    playSound(demo() ? kDemoClearSound : kClearSound);
    clearEntry();
  }

  void pressEnter() {
    // Decided before clearEntry(), which zeroes both values tested here. The right digits alone
    // still give the wrong light while codeKnown() is false.
    const bool right = roomState.digitsTyped == kDigits && museum.keypadNumber == kCode && codeKnown();
    clearEntry();
    _light = right ? kAcceptedLight : kWrongLight;
    _flashEnd = now() + kLightTime;
    if (right) return unlockLab();
    if (!demo()) playSound(kWrongSound);
  }

  void unlockLab() {
    museum.keypadState = kKeypadAccepted;
    playSound(kAcceptedSound);
    say(kTyping, 3);
    stepBack();
  }

  void remarkAndStepBack(Cue cue) {
    say(cue, 0);
    stepBack();
  }

  void stepBack() { leaveRoom(Place::kHallFromKeypad, {1153, 297}, kUpLeft); }

  void clearEntry() { museum.keypadNumber = roomState.digitsTyped = 0; }

  // Compares by order, so the keypad states must keep ascending with progress.
  bool codeKnown() const { return museum.keypadState >= kKeypadReadable; }
  bool flashing() const { return _key && now() < _flashEnd; }

  // The pressed key and its light live in this scene's fields, not in museum or roomState, so
  // saving waits for the flash to end.
  bool canSave() const override { return VelmoraRoomScene::canSave() && !flashing(); }
  bool hasVerbControls() const override { return false; }
  Common::U32String hotspotName(uint8 key) const override {
    return _strings.sceneActionCaption(descriptor().number, key, 0, false, {});
  }
  Common::U32String actionCaption(uint8 key, VelmoraVerb, uint8) const override { return hotspotName(key); }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front) return;
    drawPatch(surface, codeKnown() ? kReadablePanel : museum.keypadState ? kVarnishedPanel : kCleanPanel);
    // The marks show how many digits were typed, not which: two digits draw patches 21 and 22.
    for (int digit = 0; digit < roomState.digitsTyped && digit < kDigits; ++digit)
      drawPatch(surface, kFirstDigitMark + digit);
    if (!flashing()) return;
    drawPatch(surface, kFirstKeyDown + _key - 1);
    if (_light != kNoLight) drawPatch(surface, _light);
  }

  uint8 _key = kNoHotspot;
  Patch _light = kNoLight;
  uint32 _flashEnd = 0;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom4140{
    Scene4140::describe(), &createVelmoraRoom<Scene4140>, {Place::kKeypadForFirstTry, Place::kKeypadForTyping}};

}  // namespace Kestravel::Velmora
