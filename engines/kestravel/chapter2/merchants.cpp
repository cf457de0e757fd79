#include "chapter2/merchants.h"

#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kRightFrames[] = {0,  29, 29, 1,  2,  3,  3,  2,  1,  29, 29, 8,  9,  10, 11, 12, 13,
                                  13, 12, 11, 10, 9,  8,  29, 3,  4,  5,  6,  7,  13, 14, 15, 16, 17,
                                  18, 19, 20, 21, 22, 23, 22, 21, 20, 24, 25, 26, 27, 28, 13};
constexpr uint8 kLeftFrames[] = {0,  27, 27, 1,  2,  3,  3,  2,  1,  27, 27, 8,  9,  10, 11,
                                 11, 10, 9,  8,  27, 3,  4,  5,  6,  7,  11, 12, 13, 14, 15,
                                 16, 17, 18, 19, 20, 21, 20, 19, 18, 22, 23, 24, 25, 26, 11};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 6, .frames = 30, .map = kRightFrames, .frame = 1},
    {.chunk = 5, .frames = 28, .map = kLeftFrames, .frame = 1},
};

// What differs between the two.
struct Manner {
  Common::Point anchor;
  Rgb6 colour;
  uint16 cryText;
  uint8 cries;
  uint8 turned, turnedBack, crying, attending, trading, traded;  // positions
};
constexpr Manner kManners[] = {
    {{396, 148}, {54, 18, 63}, 7, 7, 16, 23, 24, 29, 34, 48},
    {{283, 123}, {3, 63, 32}, 6, 9, 14, 19, 20, 25, 30, 44},
};

enum : uint8 {
  kResting,
  kBlinking,
  kDrawingBreath,
  kReadyToCry,
  kEndingCry,
  kTurningToDuz,
  kAttending,
  kBlinkingAtDuz,
  kTurningBack,
};

constexpr auto idleOf(const Manner &his) {
  const uint8 blink = his.attending + 4, turningBack = his.turned + 1;
  return std::to_array<IdleState>({
      /* kResting */ {.first = 1, .last = 1, .next = kResting, .chances = {{{15, kBlinking}}}},
      /* kBlinking */ {.first = 0, .last = 0, .next = kResting},
      /* kDrawingBreath */ {.first = 2, .last = 5, .next = kReadyToCry},
      /* kReadyToCry */ {.first = 5, .last = 5, .next = kReadyToCry},
      /* kEndingCry */ {.first = 6, .last = 8, .next = kResting},
      /* kTurningToDuz */ {.first = 10, .last = his.turned, .next = kAttending},
      /* kAttending */
      {.first = his.attending, .last = his.attending, .next = kAttending, .chances = {{{15, kBlinkingAtDuz}}}},
      /* kBlinkingAtDuz */ {.first = blink, .last = blink, .next = kAttending},
      /* kTurningBack */ {.first = turningBack, .last = his.turnedBack, .next = kResting},
  });
}
constexpr auto kRightIdle = idleOf(kManners[kRightMerchant]), kLeftIdle = idleOf(kManners[kLeftMerchant]);
constexpr IdleFigure kIdles[] = {{kRightMerchant, 75, kRightIdle}, {kLeftMerchant, 75, kLeftIdle}};

constexpr Speaker voiceOf(Merchant who, bool cries) {
  const Manner &his = kManners[who];
  return {.anchor = his.anchor,
          .colour = his.colour,
          .layer = who,
          .restFrame = cries ? his.crying : his.attending,
          .millis = 125,
          .volume = uint8(cries ? 25 : 100),
          .idleAfter = cries ? kEndingCry : kAttending};
}
constexpr uint8 kFirstCrier = 0, kFirstTalker = 2;
constexpr Speaker kSpeakers[] = {voiceOf(kRightMerchant, true), voiceOf(kLeftMerchant, true),
                                 voiceOf(kRightMerchant, false), voiceOf(kLeftMerchant, false)};

constexpr Merchant kBoth[] = {kRightMerchant, kLeftMerchant};

}  // namespace

std::span<const SceneLayerSpec> Merchants::layers() { return kLayers; }
std::span<const Speaker> Merchants::speakers() { return kSpeakers; }
std::span<const IdleFigure> Merchants::idles() { return kIdles; }

RandomIdleAnimation &Merchants::figure(Merchant who) { return _scene.idle(who); }

// ---- Crying their wares

void Merchants::advance(uint32 ms) {
  if (_quiet || _scene.isAnybodySpeaking()) return;
  if (_cryClock.consumeFrames(ms) == 0) return;

  for (Merchant who : kBoth) {
    if (figure(who).state() == kReadyToCry) return cry(who);
    if (hasTurnToCry(who)) return;
  }
  if (!_scene.actor().walking() && _scene.oneIn(5)) figure(kBoth[_scene.random(1)]).enter(kDrawingBreath);
}

bool Merchants::hasTurnToCry(Merchant who) {
  return figure(who).state() >= kDrawingBreath && figure(who).state() <= kEndingCry;
}

void Merchants::cry(Merchant who) {
  const Manner &his = kManners[who];
  if (!_scene.startRealtimeSpeakerLine(kFirstCrier + who, his.cryText, _scene.random(his.cries - 1), kCryId))
    figure(who).enter(kEndingCry);
}

void Merchants::stopCrying() {
  if (_scene.speech().primary.realtime()) _scene.stopRealtimeSpeech();
  calmDown();
}

void Merchants::calmDown() {
  _cryClock.accumulated = 0;
  for (Merchant who : kBoth)
    if (hasTurnToCry(who)) figure(who).enter(kResting);
}

// ---- Dealing with Duz

void Merchants::attend(Merchant who) {
  stopCrying();
  keepQuiet(true);
  play(who, kTurningToDuz);
}

void Merchants::address(Merchant who, uint16 text, uint8 variant) {
  stopCrying();
  if (_scene.text().playableStageCue(text, variant).lines() > 1)
    _scene.say(text, variant);
  else
    _scene.startRealtimeSecondarySpeechLine(text, variant);
  attend(who);
  _scene.waitForRealtimeSpeech();
}

void Merchants::say(Merchant who, uint16 text, uint8 variant) { _scene.sayAs(kFirstTalker + who, text, variant); }

void Merchants::handOver(Merchant who, ActionOverlaySpec duz) {
  const Manner &his = kManners[who];
  const auto follow = [&](unsigned step) {
    _scene.layers().setLayerFrame(who, std::min<unsigned>(his.trading + step, his.traded));
  };
  figure(who).hold();
  _scene.runActorReplacement(duz.callEveryFrame(follow));
  figure(who).resume(kAttending);
}

void Merchants::dismiss(Merchant who) {
  play(who, kTurningBack);
  keepQuiet(false);
}

// After a key he goes on by himself.
void Merchants::play(Merchant who, uint8 state) {
  figure(who).enter(state);
  _scene.waitWhile([&] { return figure(who).state() == state; });
}

}  // namespace Kestravel
