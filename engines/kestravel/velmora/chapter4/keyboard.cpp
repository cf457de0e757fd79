/*
 * Lets the player enter a melody key by key and then judges it. letPlayerPlay() clears the way and
 * opens the keyboard; clicks become presses, each of which keeps the room busy until its animation
 * is over. The last note leads to finishMelody(), which either starts the farewell or brings
 * Joshua back to comment and offer another try. Joshua's whereabouts and the town's records carry
 * the outcome on to the rest of the room.
 */
#include "velmora/chapter4/keyboard.h"

#include <algorithm>

namespace Kestravel::Velmora {
namespace {

// kPlayedKey lies outside the range of playable keys, so click() ignores a key that has been moved
// to it.
enum Spot : uint8 { kFirstKey = 20, kLastKey = 26, kWayBack = 27, kPlayedKey = 29 };
enum Cue : uint16 { kPlaying = 30 };
constexpr uint16 kFirstNoteSound = 31, kFarewellMusic = 23;
constexpr Common::Point kViewOnKeys{0, 0};
constexpr unsigned kFloor = 2;  // surface of the footsteps
constexpr Footstep kStepsAway[] = {{24, 200, 102}, {30, 150, 204}, {37, 100, 102}};
constexpr Footstep kStepsBack[] = {{3, 50, 102}, {9, 100, 204}, {17, 150, 102}, {22, 200, 204}};
constexpr Clip kKeys{6, 43}, kView{9, 2}, kHand{20, 109}, kStrike{21, 29};  // chunk, frames

// The steps of playing one key.
constexpr uint32 kStepTime = 80;
// With 80 for a step, the note sounds 1440 after the press and the hand is gone after 2160.
constexpr unsigned kHandOverKeys = 10, kStriking = 15, kSounding = 18, kKeyBack = 24, kHandBack = 27;

const Film kFarewell{.letter = 'F', .rows = {film::load(3, 1), film::play(0, 265)}};

struct KeyFrames {
  unsigned key = 0, hand = 0, strike = 0;
};

KeyFrames framesOf(unsigned note, unsigned step) {
  KeyFrames frames{.hand = step};
  // Note 0 uses hand frames 0 to 26 directly. Higher notes share the first ten and then have 14 of
  // their own, seven before the sound and seven after: note 1 has 27 to 40, and note 2 at step 12
  // shows 28 + 13 + 2 = 43.
  if (note > 0 && step >= kSounding)
    frames.hand = 14 * note + 20 + std::min(6u, step - kSounding);
  else if (note > 0 && step >= kHandOverKeys)
    frames.hand = 14 * note + 13 + std::min(6u, step - kHandOverKeys);
  if (step >= kStriking && step < kSounding) frames.strike = 4 * note + 1 + step - kStriking;
  // Frame 0 means no key down, and each key has six more: note 6 ends at 36 + 1 + 5 = 42, the last
  // of the clip's 43.
  if (step >= kSounding && step < kKeyBack) frames.key = 6 * note + 1 + step - kSounding;
  return frames;
}

}  // namespace

void Keyboard::addTo(VelmoraRoom &room) {
  for (uint8 id = kFirstKey; id <= kWayBack; ++id) room.hotspots.push_back({.id = id});
  room.hotspots.push_back({.id = kPlayedKey});
  room.clips.insert(room.clips.end(), {kKeys, kView, kHand, kStrike});
  room.otherMasks = {{kMask, kFirstKey, kPlayedKey}};
}

void Keyboard::letPlayerPlay() {
  _room.panCamera(kViewOnKeys, 8, 16);
  _room.play(Joshua::kMakingRoom).showActor().footsteps(kStepsAway, kFloor);
  _room.then([this] {
    _joshua.whereabouts = Joshua::kAway;
    _room.walkTo({419, 527}, kUpRight, VelmoraRoomScene::Walk::kStraight);
    _room.say(kPlaying, 0, kJoshua);
  });
  _room.then([this] {
    // A second try starts from an empty melody; without this the notes of the first would still
    // count.
    _notesPlayed = 0;
    _room.putItemAway();
    setInUse(true);
  });
}

void Keyboard::setInUse(bool inUse) {
  // Set before the maps are updated, so that a map built with inUse() in mind comes out right.
  _inUse = inUse;
  _room.setActorShown(!inUse);
  _room.updateMaps();
}

void Keyboard::click(Common::Point point) {
  // Presses must not overlap: the melody, the start time and the drawing all deal with one current
  // note.
  if (_room.busy()) return;
  const uint8 id = _room.hotspotAt(point);
  if (id == kWayBack) giveUp();
  if (id >= kFirstKey && id <= kLastKey) pressKey(id - kFirstKey);
}

void Keyboard::pressKey(uint8 note) {
  _melody[_notesPlayed++] = note;
  _pressedAt = _room.now();
  // The new note is already counted here, so the key just pressed drops out of the map at once. A
  // melody therefore has no note twice.
  _room.updateMaps();
  _room.waitUntil([this] { return _room.now() - *_pressedAt >= kSounding * kStepTime; });
  _room.then([this, note] { _room.audio().playMusicEffect(kFirstNoteSound + note, 255, 0); });
  _room.waitUntil([this] { return _room.now() - *_pressedAt >= kHandBack * kStepTime; });
  _room.then([this] {
    _pressedAt.reset();
    // Judged after the hand has gone back, not when the last note is stored.
    if (_notesPlayed == _melody.size()) finishMelody();
  });
}

void Keyboard::finishMelody() {
  setInUse(false);
  if (_melody == kAcceptedMelody) return seeJoshuaOff();
  // Said before the first judgement only, as appraiseMelody() sets this flag in a later step.
  if (!town.melodyReviewed) _room.say(kPlaying, 1);
  letJoshuaReturn();
  _room.then([this] { appraiseMelody(); });
}

void Keyboard::giveUp() {
  setInUse(false);
  letJoshuaReturn();
  _room.then([this] {
    _room.say(kPlaying, 16);
    _room.say(kPlaying, 18, kJoshua);
  });
  _room.then([this] { _joshua.turnAway(); });
}

void Keyboard::letJoshuaReturn() {
  _room.play(Joshua::kReturning).showActor().footsteps(kStepsBack, kFloor);
  _room.then([this] {
    // Placed at rest first, because the turn to the player starts from that frame.
    _joshua.takePlace(Joshua::kResting);
    _joshua.turnToPlayer();
    _room.placeActor(kBeforeJoshua, kUpLeft);
  });
}

void Keyboard::appraiseMelody() {
  town.melodyReviewed = 1;
  for (const uint8 line : appraiseWrongMelody(_melody)) _room.say(kPlaying, line, kJoshua);
  // clang-format off
  _room.startConversation(kPlaying, kPlaying, {
    {.line = 15, .answer = 17, .once = true, .move = Move::kEnd,
     .effect = [this] { _room.afterConversation([this] { letPlayerPlay(); }); }},
    {.line = 16, .answer = 18, .once = true, .move = Move::kEnd},
  });
  // clang-format on
  _room.afterConversation([this] { _joshua.turnAway(); });
}

void Keyboard::seeJoshuaOff() {
  _room.say(kPlaying, 20);
  _room.then([this] {
    _room.audio().playMusic(kFarewellMusic, false);
    _room.walkTo({212, 471}, kUp, VelmoraRoomScene::Walk::kStraight);
  });
  _room.then([this] { _room.talk(kPlaying, {21, 23}, kPlayer); });
  _room.then([this] {
    town.melodyAccepted = 1;  // before the film, whose end would start the device's hum again
    _room.playFilm(kFarewell);
  });
  _room.then([this] {
    _room.audio().playMusic(kMusicAfterMelody, true);
    _room.say(kPlaying, 24);
    _room.leaveRoom(Place::kBehindKeyboard);
  });
}

void Keyboard::mapKeys(RoomMap &map) const {
  map.keepHotspots(kFirstKey, kPlayedKey);
  for (const uint8 note : std::span(_melody).first(_notesPlayed)) map.hotspot(kFirstKey + note, kPlayedKey);
}

void Keyboard::draw(DrawTarget surface) const {
  KeyFrames frames;
  // The step is capped at 26 because a draw may come before the press is cleared. For note 0, step
  // 27 would show the first frame that belongs to note 1.
  if (_pressedAt)
    frames = framesOf(_melody[_notesPlayed - 1], std::min(kHandBack - 1, (_room.now() - *_pressedAt) / kStepTime));
  _room.drawClip(surface, kView, 1);
  _room.drawClip(surface, kKeys, frames.key);
  if (frames.hand < kHand.frames) _room.drawClip(surface, kHand, frames.hand);  // the highest note lacks its last two
  _room.drawClip(surface, kStrike, frames.strike);
}

}  // namespace Kestravel::Velmora
