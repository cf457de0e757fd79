/*
 * Runs one character through tables and a flag. kDarirorod chooses which of her two layers shows
 * and how she can be dealt with; the idle tables animate her on their own, and chew adds sound by
 * looking at the sprite on show. talk and refuse break into the eating: both call stopEating, play
 * their speech, and put the idle figure back to kEating at the end. stake moves the flag on in the
 * middle of its animation and hides her sleeping layer at the same moment.
 */
#include "chapter4/darirorod.h"

#include "chapter4/needed_chunks.h"
#include "scene/conversation.h"

namespace Kestravel {
namespace {

// Maps animation positions to the 18 sprites of the chunk. Idle states and kTalkingFrame count
// positions, the two sprite limits below count sprites: position 25 shows sprite 13, and
// swallowing, 19 to 24, shows 0, 10, 11, 12, 11, 10.
constexpr uint8 kAwakeFrames[] = {0, 0, 1, 2, 3,  2,  1,  0,  1,  4,  5,  6,  7,  8,  9, 2,
                                  3, 2, 1, 0, 10, 11, 12, 11, 10, 13, 14, 15, 16, 17, 0, 0};
// Just 13 values are given and the language fills the rest with zeros, so positions 13 to 24 of
// the idle loop rest on sprite 0, a pause of 12 * 75 = 900 ms.
constexpr std::array<uint8, 32> kAsleepFrames = {0, 0, 1, 2, 3, 4, 4, 4, 4, 3, 2, 1, 0};
constexpr uint8 kTalkingFrame = 25, kLastRestingSprite = 3, kLastChewingSprite = 9;
constexpr uint8 kHerChannel = 1, kHerVoice = 0;

enum : uint8 { kEating, kSwallowing, kListening, kBlinking };
// Rows are indexed by the enum above, so both must keep the same order. Eating and swallowing lead
// to each other, listening and blinking likewise, and no row crosses over: stopEating and resume
// do that.
constexpr IdleState kAwakeIdle[] = {
    /* kEating */ {.first = 1, .last = 18, .next = kEating, .chances = {{{3, kSwallowing}}}},
    /* kSwallowing */ {.first = 19, .last = 24, .next = kEating, .sound = 34, .channel = kHerChannel, .soundAt = 20},
    /* kListening */
    {.first = kTalkingFrame, .last = kTalkingFrame, .next = kListening, .chances = {{{15, kBlinking}}}, .millis = 125},
    /* kBlinking */ {.first = 29, .last = 29, .next = kListening, .millis = 125},
};
constexpr IdleState kAsleepIdle[] = {{.first = 1, .last = 24, .next = 0}};

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 5, .frames = 18, .map = kAwakeFrames, .frame = 1},
    {.chunk = 6, .frames = 5, .map = kAsleepFrames, .frame = 1},
};
constexpr IdleFigure kIdles[] = {
    {.layer = Darirorod::kAwakeLayer, .millis = 75, .states = kAwakeIdle},
    {.layer = Darirorod::kAsleepLayer, .millis = 75, .states = kAsleepIdle},
};
constexpr Speaker kSpeakers[] = {
    {.anchor = {530, 110},
     .colour = {32, 63, 0},
     .layer = Darirorod::kAwakeLayer,
     .restFrame = kTalkingFrame,
     .idleAfter = kListening},
};

constexpr uint16 kStakeText = 18, kRefusalText = 20, kFastAsleepText = 23;
constexpr uint8 kStakeChunk = 23;

constexpr uint8 kSpecialTopic = 1;
// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 3, .reply = 3, .once = true},
    {.choice = 1, .line = 4, .reply = 4, .move = Move::kDeeper, .once = true},
    {.choice = 2, .line = 5, .reply = 5, .move = Move::kDeeper, .nextMenu = 1, .once = true},
    {.choice = 3, .line = 6, .reply = 6, .once = true},
    {.choice = 4, .line = 7, .reply = 7, .move = Move::kEnd},

    {.level = 1, .choice = 0, .line = 8, .reply = 8, .move = Move::kDeeper, .once = true},
    {.level = 1, .choice = 1, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 2, .line = 10, .reply = 10, .move = Move::kBack},

    {.level = 1, .menu = 1, .choice = 0, .line = 11, .reply = 11, .once = true},
    {.level = 1, .menu = 1, .choice = 1, .line = 12, .reply = 12, .once = true},
    {.level = 1, .menu = 1, .choice = 2, .line = 13, .reply = 13, .once = true},
    {.level = 1, .menu = 1, .choice = 3, .line = 10, .reply = 10, .move = Move::kBack},

    {.level = 2, .choice = 0, .line = 14, .reply = 14, .effect = kSpecialTopic},
    {.level = 2, .choice = 1, .line = 15, .reply = 14, .effect = kSpecialTopic},
    {.level = 2, .choice = 2, .line = 16, .reply = 15, .once = true},
    {.level = 2, .choice = 3, .line = 17, .reply = 16, .once = true},
    {.level = 2, .choice = 4, .line = 10, .reply = 10, .move = Move::kBackTwo},
};
// clang-format on

}  // namespace

std::span<const SceneLayerSpec> Darirorod::layers() { return kLayers; }
std::span<const Speaker> Darirorod::speakers() { return kSpeakers; }
std::span<const IdleFigure> Darirorod::idles() { return kIdles; }

void Darirorod::showAsSheIs() {
  _scene.layers().setLayerVisible(kAwakeLayer, awake());
  // Asleep is tested by itself, not as the opposite of awake, because once she is staked neither
  // layer may show.
  _scene.layers().setLayerVisible(kAsleepLayer, _scene.flag(kDarirorod) == kAsleep);
}

void Darirorod::draw() { _scene.drawSceneLayers({kAwakeLayer, kAsleepLayer}); }

void Darirorod::chew() {
  // Swallowing reaches sprites 10 to 12 and listening shows 13 or 17; past the limit of 9 no new
  // chewing sound starts.
  if (!awake() || _scene.layers().layer(kAwakeLayer).descriptorIndex() > kLastChewingSprite) return;
  SceneAmbience &ambience = _scene.ambience();
  if (!ambience.channel(kHerChannel).isPlaying())
    ambience.ensureAmbientSoundCuePlaying(kHerChannel, 30 + _scene.random(3));
}

bool Darirorod::fillsTheRoom() const {
  const ResourceSpriteLayer &overlay = _scene.overlay().layer;
  // In stake's table sprite 20 comes at position 30, one after the hit, so this holds from there
  // to the last sprite, 26.
  return overlay.chunk == kStakeChunk && overlay.descriptorIndex() >= 20;
}

// ---- Awake

void Darirorod::stopEating() {
  // Waits for a sprite from 0 to 3, so that she does not jump to the talking pose in mid-bite.
  // Call it while she eats: the listening states show 13 or 17, on which the wait would not end.
  _scene.waitWhile([this] { return _scene.layers().layer(kAwakeLayer).descriptorIndex() > kLastRestingSprite; });
  figure().enter(kListening);
  _scene.layers().setLayerFrame(kAwakeLayer, kTalkingFrame);
  _scene.ambience().channel(kHerChannel).stop();
}

void Darirorod::talk() {
  if (!awake()) return _scene.say(kFastAsleepText);

  Conversation talk(_scene, kChoices, kHerVoice);
  talk.onEffect = [&](const DialogueRow &) {
    talk.open(2, 0, 0, false);
    talk.open(2, 0, 1, false);
    _scene.sequence().commitAndShow(kDarirorodTalk, kSpecialTopicHeard);
    return true;
  };

  const uint8 greeting = _scene.flag(kDarirorodTalk) ? 2 : 0;
  _scene.say(kChoiceText, greeting);
  stopEating();
  _scene.sayAs(kHerVoice, kReplyText, greeting);
  // The flag goes to kTalkedToDarirorod before the menus run, since onEffect may raise it to
  // kSpecialTopicHeard there and a later commit would set it back from 2 to 1.
  if (!_scene.flag(kDarirorodTalk)) {
    talk.exchange(1, 1);
    _scene.sequence().commitAndShow(kDarirorodTalk, kTalkedToDarirorod);
  }
  talk.run();
  figure().resume(kEating);
}

void Darirorod::refuse(uint16 offer) {
  static constexpr uint8 kHoldingOut[] = {0, 0, 1, 2, 3, 4, 5, 5, 5, 5, 5, 5, 5, 5, 5, 5, 5, 5, 5, 5, 4, 3, 2, 1, 0};

  if (!awake()) return _scene.say(kFastAsleepText);
  _scene.say(offer);
  stopEating();
  figure().hold();
  _scene.runActorReplacement(ActionOverlaySpec(22, 6, kHoldingOut, 75).unskippable().noFinalFrameDelay());
  _scene.sayAs(kHerVoice, kRefusalText, 1);
  figure().resume(kEating);
}

// ---- Asleep

void Darirorod::stake() {
  static constexpr uint8 kFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 13, 13, 13, 13, 13,
                                      13, 13, 13, 13, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26};
  constexpr uint8 kBlowBegins = 24, kHit = 29, kAfterHit = 32;

  if (awake()) return _scene.say(kStakeText, 3);
  if (!_scene.hasInventoryItem(DuzItem::kMace)) return _scene.say(kStakeText);
  _scene.say(kStakeText, 1);
  if (!hasNeededChunks(_scene, "stake sequence", {kStakeChunk})) return;

  // Both overlays use kFrames: the approach up to position 24 runs at 60 ms a step, the blow from
  // there at 40 ms. Position 24 is sprite 14, the first after the long hold on 13, and the hit at
  // 29 is sprite 19.
  ActionOverlaySpec blow(kStakeChunk, 27, kFrames, 40);
  blow.startAt(kBlowBegins).unskippable().noFinalFrameDelay();
  blow.commitAt(kHit, kDarirorod, kStaked).soundAt(kHit, 24).layerVisibleAt(kHit, kAsleepLayer, false);
  blow.soundAt(kAfterHit, 25, 100, 1).soundAt(kAfterHit, 26, 100, 2);
  _scene.sequence()
      .actorReplacement(ActionOverlaySpec(kStakeChunk, 27, kFrames, 60).endAt(kBlowBegins).unskippable())
      .actorReplacement(blow)
      .sound(27)
      .commitAndShow(kGumDropPresent)
      .say(kStakeText, 2);
}

}  // namespace Kestravel
