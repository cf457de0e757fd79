#include "velmora/chapter4/keyboard.h"

#include <algorithm>

namespace Kestravel::Velmora {
namespace {

enum Spot : uint8 { kFirstKey = 20, kLastKey = 26, kWayBack = 27, kPlayedKey = 29 };
enum Cue : uint16 { kPlaying = 30 };
constexpr uint16 kKeyboardMask = 22, kFirstNoteSound = 31, kFarewellMusic = 23;
constexpr unsigned kFloor = 2;  // surface of the footsteps
constexpr Footstep kStepsAway[] = {{24, 200, 102}, {30, 150, 204}, {37, 100, 102}};
constexpr Footstep kStepsBack[] = {{3, 50, 102}, {9, 100, 204}, {17, 150, 102}, {22, 200, 204}};
constexpr Clip kKeys{6, 43}, kView{9, 2}, kHand{20, 109}, kStrike{21, 29}, kJoshuaReturning{26, 38};  // chunk, frames

// The steps of playing one key.
constexpr uint32 kStepTime = 80;
constexpr unsigned kHandOverKeys = 10, kStriking = 15, kSounding = 18, kKeyBack = 24, kHandBack = 27;

const Film kFarewell{.letter = 'F', .rows = {film::load(3, 1), film::play(0, 265)}};

struct KeyFrames {
  unsigned key = 0, hand = 0, strike = 0;
};

KeyFrames framesOf(unsigned note, unsigned step) {
  KeyFrames frames{.hand = step};
  if (note > 0 && step >= kSounding)
    frames.hand = 14 * note + 20 + std::min(6u, step - kSounding);
  else if (note > 0 && step >= kHandOverKeys)
    frames.hand = 14 * note + 13 + std::min(6u, step - kHandOverKeys);
  if (step >= kStriking && step < kSounding) frames.strike = 4 * note + 1 + step - kStriking;
  if (step >= kSounding && step < kKeyBack) frames.key = 6 * note + 1 + step - kSounding;
  return frames;
}

}  // namespace

void KeyboardRoom::addKeyboard(VelmoraRoom &room) {
  for (uint8 id = kFirstKey; id <= kWayBack; ++id) room.hotspots.push_back({.id = id});
  room.hotspots.push_back({.id = kPlayedKey});
  room.clips.insert(room.clips.end(), {kKeys, kView, kHand, kStrike, kJoshuaMakingRoom, kJoshuaReturning});
  room.otherMasks = {{kKeyboardMask, kFirstKey, kPlayedKey}};
}

void KeyboardRoom::makeRoomAtKeyboard() {
  play(kJoshuaMakingRoom).showActor().footsteps(kStepsAway, kFloor);
  then([this] {
    _joshua.whereabouts = Joshua::kAway;
    walkTo({419, 527}, kUpRight, Walk::kStraight);
    say(kPlaying, 0, kJoshua);
  });
  then([this] {
    _notesPlayed = 0;
    putItemAway();
    setAtKeyboard(true);
  });
}

void KeyboardRoom::setAtKeyboard(bool there) {
  _atKeyboard = there;
  setActorShown(!there);
  updateMaps();
}

void KeyboardRoom::click(Common::Point point, VelmoraVerb verb, uint8 item) {
  if (!_atKeyboard) return VelmoraRoomScene::click(point, verb, item);
  if (busy()) return;
  const uint8 id = hotspotAt(point);
  if (id == kWayBack) giveUp();
  if (id >= kFirstKey && id <= kLastKey) pressKey(id - kFirstKey);
}

void KeyboardRoom::pressKey(uint8 note) {
  _melody[_notesPlayed++] = note;
  _pressedAt = now();
  updateMaps();
  waitUntil([this] { return now() - *_pressedAt >= kSounding * kStepTime; });
  then([this, note] { _audio.playMusicEffect(kFirstNoteSound + note, 255, 0); });
  waitUntil([this] { return now() - *_pressedAt >= kHandBack * kStepTime; });
  then([this] {
    _pressedAt.reset();
    if (_notesPlayed == _melody.size()) finishMelody();
  });
}

void KeyboardRoom::finishMelody() {
  setAtKeyboard(false);
  if (_melody == kAcceptedMelody) return seeJoshuaOff();
  if (!town.melodyReviewed) say(kPlaying, 1);
  letJoshuaReturn();
  then([this] { appraiseMelody(); });
}

void KeyboardRoom::giveUp() {
  setAtKeyboard(false);
  letJoshuaReturn();
  then([this] {
    say(kPlaying, 16);
    say(kPlaying, 18, kJoshua);
  });
  then([this] { _joshua.turnAway(); });
}

void KeyboardRoom::letJoshuaReturn() {
  play(kJoshuaReturning).showActor().footsteps(kStepsBack, kFloor);
  then([this] {
    _joshua.takePlace(Joshua::kResting);
    _joshua.turnToPlayer();
    placeActor(kBeforeJoshua, kUpLeft);
  });
}

void KeyboardRoom::appraiseMelody() {
  town.melodyReviewed = 1;
  for (const uint8 line : appraiseWrongMelody(_melody)) say(kPlaying, line, kJoshua);
  // clang-format off
  startConversation(kPlaying, kPlaying, {
    {.line = 15, .answer = 17, .once = true, .move = Move::kEnd,
     .effect = [this] { afterConversation([this] { makeRoomAtKeyboard(); }); }},
    {.line = 16, .answer = 18, .once = true, .move = Move::kEnd},
  });
  // clang-format on
  afterConversation([this] { _joshua.turnAway(); });
}

void KeyboardRoom::seeJoshuaOff() {
  say(kPlaying, 20);
  then([this] {
    _audio.playMusic(kFarewellMusic, false);
    walkTo({212, 471}, kUp, Walk::kStraight);
  });
  then([this] { talk(kPlaying, {21, 23}, kPlayer); });
  then([this] {
    town.melodyAccepted = 1;  // before the film, whose end would start the device's hum again
    playFilm(kFarewell);
  });
  then([this] {
    _audio.playMusic(kMusicAfterMelody, true);
    say(kPlaying, 24);
    leaveRoom(Place::kBehindKeyboard);
  });
}

Common::U32String KeyboardRoom::hotspotName(uint8 id) const {
  return _atKeyboard ? actionCaption(id, VelmoraVerb::kUse, 0) : VelmoraRoomScene::hotspotName(id);
}

Common::U32String KeyboardRoom::actionCaption(uint8 hotspot, VelmoraVerb verb, uint8 item) const {
  if (!_atKeyboard) return VelmoraRoomScene::actionCaption(hotspot, verb, item);
  return _strings.sceneActionCaption(descriptor().number, hotspot, 0, false, {});
}

uint16 KeyboardRoom::maskChunk() const { return _atKeyboard ? kKeyboardMask : descriptor().mask; }

void KeyboardRoom::mapKeys(RoomMap &map) const {
  map.keepHotspots(kFirstKey, kPlayedKey);
  for (const uint8 note : std::span(_melody).first(_notesPlayed)) map.hotspot(kFirstKey + note, kPlayedKey);
}

void KeyboardRoom::drawKeyboard(DrawTarget surface) const {
  KeyFrames frames;
  if (_pressedAt)
    frames = framesOf(_melody[_notesPlayed - 1], std::min(kHandBack - 1, (now() - *_pressedAt) / kStepTime));
  drawClip(surface, kView, 1);
  drawClip(surface, kKeys, frames.key);
  if (frames.hand < kHand.frames) drawClip(surface, kHand, frames.hand);  // the highest note lacks its last two
  drawClip(surface, kStrike, frames.strike);
}

}  // namespace Kestravel::Velmora
