/*
 * Animates the guests of the salon, lets the werewolf speak, and draws them all in layers. Most
 * figures follow idle tables, while two move by their own random steps on a shared clock in
 * advance. The werewolf's idle state also carries his attention: advance keeps him posed while he
 * attends, and werewolfSays turns him to Duz before he speaks. The room calls begin first, then
 * advance on its passes, and draws either everything at once or in two halves around the
 * furniture.
 */
#include "chapter5/salon_figures.h"

#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kWerewolf = 0;
// Up to position 5, position and frame number are the same in kWerewolfFrames; turnWerewolfToDuz
// relies on this.
constexpr uint8 kTurnBegins = 2, kTurnEnds = 5, kTalkRest = 6;  // his positions

// Positions 11 to 15 run the turn backward, through frames 5, 4, 3, 2 and 0.
constexpr uint8 kWerewolfFrames[] = {0, 1, 2, 3, 4, 5, 5, 6, 7, 8, 9, 5, 4, 3, 2, 0};
constexpr uint8 kFiveFramePingPongFrames[] = {0, 1, 2, 3, 4, 3, 2, 1, 0};
constexpr uint8 kLeftGuestFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 7, 6, 5, 4, 3, 2, 1, 0};
constexpr uint8 kLowerDetailFrames[] = {0, 1, 2, 3, 4, 5, 6, 5, 4, 3, 2, 1, 0};

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 7, .frames = 4},
    {.chunk = 8, .frames = 5, .frame = 1},
    {.chunk = 9, .frames = 10, .map = kWerewolfFrames},
    {.chunk = 10, .frames = 5, .map = kFiveFramePingPongFrames},
    {.chunk = 15, .frames = 9, .map = kLeftGuestFrames},
    {.chunk = 16, .frames = 8, .map = kFiveFramePingPongFrames},
    {.chunk = 17, .frames = 7},
    {.chunk = 18, .frames = 7, .map = kLowerDetailFrames},
    {.chunk = 19, .frames = 1},
    {.chunk = 22, .frames = 17, .visible = false},
};

// The states of all figures; each table has the first few.
enum : uint8 { kResting, kMoving, kPosing, kReturning, kGlancing, kPosedGlance, kAttending, kAttentiveGlance };

// kPosing and kAttending rest at the same position, but only kPosing has a chance of turning back.
// Each has its own glance, so that the glance returns to the right one.
constexpr IdleState kWerewolfIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{15, kGlancing}, {40, kMoving}}}},
    /* kMoving */ {.first = kTurnBegins, .last = kTurnEnds, .next = kPosing},
    /* kPosing */
    {.first = kTalkRest, .last = kTalkRest, .next = kPosing, .chances = {{{15, kPosedGlance}, {40, kReturning}}}},
    /* kReturning */ {.first = 11, .last = 15, .next = kResting},
    /* kGlancing */ {.first = 1, .last = 1, .next = kResting},
    /* kPosedGlance */ {.first = 10, .last = 10, .next = kPosing},
    /* kAttending */ {.first = kTalkRest, .last = kTalkRest, .next = kAttending, .chances = {{{15, kAttentiveGlance}}}},
    /* kAttentiveGlance */ {.first = 10, .last = 10, .next = kAttending},
};
constexpr IdleState kUpperGuestIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{15, kGlancing}, {25, kMoving}}}},
    /* kMoving */ {.first = 2, .last = 4, .next = kPosing},
    /* kPosing */ {.first = 4, .last = 4, .next = kPosing, .chances = {{{20, kReturning}}}},
    /* kReturning */ {.first = 5, .last = 8, .next = kResting},
    /* kGlancing */ {.first = 1, .last = 1, .next = kResting},
};
constexpr IdleState kLowerDetailIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{25, kMoving}}}},
    /* kMoving */ {.first = 1, .last = 7, .next = kPosing},
    /* kPosing */ {.first = 7, .last = 7, .next = kPosing, .chances = {{{25, kReturning}}}},
    /* kReturning */ {.first = 8, .last = 12, .next = kResting},
};
constexpr IdleState kLeftGuestIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{50, kMoving}}}},
    /* kMoving */ {.first = 1, .last = 16, .next = kResting, .moreLoops = 4},
};
constexpr IdleState kCentreDetailIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{50, kMoving}}}},
    /* kMoving */ {.first = 0, .last = 7, .next = kResting, .moreLoops = 4},
};

constexpr IdleFigure kIdles[] = {
    {.layer = SalonFigures::kUpperGuestLayer, .millis = 75, .states = kUpperGuestIdle},
    {.layer = SalonFigures::kLeftGuestLayer, .millis = 75, .states = kLeftGuestIdle},
    {.layer = SalonFigures::kLowerDetailLayer, .millis = 75, .states = kLowerDetailIdle},
    {.layer = SalonFigures::kWerewolfLayer, .millis = 75, .states = kWerewolfIdle},
    {.layer = SalonFigures::kCentreDetailLayer, .millis = 75, .states = kCentreDetailIdle},
};

// After a line he goes on in kAttending, so he does not turn away by chance between two lines.
constexpr Speaker kSpeakers[] = {{
    .anchor = {599, 180},
    .colour = {23, 51, 44},
    .layer = SalonFigures::kWerewolfLayer,
    .restFrame = kTalkRest,
    .millis = 125,
    .idleAfter = kAttending,
}};

}  // namespace

std::span<const SceneLayerSpec> SalonFigures::layers() { return kLayers; }
std::span<const IdleFigure> SalonFigures::idles() { return kIdles; }
std::span<const Speaker> SalonFigures::speakers() { return kSpeakers; }

void SalonFigures::begin(bool deserted) {
  _scene.tracks().addRandom(kFlickerLayer, 75, 0, 3);
  // Relies on the layers from the centre pair to the still one being numbered without a gap.
  for (uint8 layer = kCentrePairLayer; layer <= kStillLayer; ++layer) _scene.layers().setLayerVisible(layer, !deserted);
}

void SalonFigures::advance(uint32 ms, bool werewolfAttends) {
  RandomIdleAnimation &werewolf = _scene.idle(kWerewolfLayer);
  // Both switches are between states at position 6, so he does not jump. If he is still turning,
  // the change waits until he is posed.
  if (werewolfAttends && werewolf.state() == kPosing) werewolf.enter(kAttending);
  if (!werewolfAttends && werewolf.state() == kAttending) werewolf.enter(kPosing);

  for (unsigned ticks = _clock.consumeFrames(ms); ticks > 0; --ticks) {
    moveRightDetail();
    moveCentrePair();
  }
}

void SalonFigures::moveRightDetail() {
  const uint8 frame = _scene.layers().layerFrame(kRightDetailLayer);
  // Turns around when the steps run out or an end, 0 or 6, is reached. At frame 6 going forward,
  // it turns and shows 5 in the same tick.
  if (_stepsLeft > 0 && frame != (_forward ? 6 : 0)) {
    --_stepsLeft;
  } else {
    _forward = !_forward;
    // The step made while turning is not counted, so a value of 2 gives three steps in this
    // direction unless an end comes first.
    _stepsLeft = 1 + _scene.random(5);
  }
  _scene.layers().setLayerFrame(kRightDetailLayer, frame + (_forward ? 1 : -1));
}

void SalonFigures::moveCentrePair() {
  static constexpr uint8 kFrames[2][2] = {{1, 0}, {4, 3}};
  // A move lasts one tick, because a figure that has just moved must rest on the next. At rest
  // each has a chance of 1 in 15.
  _firstMoves = !_firstMoves && _scene.oneIn(15);
  _secondMoves = !_secondMoves && _scene.oneIn(15);
  // One layer shows both figures, so each combination has its own frame: 1 for neither, 0 for the
  // second, 4 for the first, 3 for both.
  _scene.layers().setLayerFrame(kCentrePairLayer, kFrames[_firstMoves][_secondMoves]);
}

// ---- The werewolf talks

void SalonFigures::werewolfSays(uint16 text, uint8 variant) {
  // With his layer hidden there is nothing to turn, and only the line is spoken.
  if (_scene.layers().layerVisible(kWerewolfLayer)) turnWerewolfToDuz();
  _scene.sayAs(kWerewolf, text, variant);
}

// From wherever he is in his turn, either way.
void SalonFigures::turnWerewolfToDuz() {
  RandomIdleAnimation &werewolf = _scene.idle(kWerewolfLayer);
  const uint8 position = werewolf.position();
  // From position 6 on he already faces Duz, except while he turns back.
  if (position >= kTalkRest && werewolf.state() != kReturning) return;

  werewolf.hold();
  // Changes a position on the way back into the same frame on the way there: position 13 shows
  // frame 3, so he turns again from 3. Frames 0 and 1 start at 2.
  const uint8 from = std::max(kWerewolfFrames[position], kTurnBegins);
  _scene.playAnimationFrames(kWerewolfLayer, AnimationFrameRange(from, kTurnEnds, 75).unskippable());
  // Ends the hold in the attending state, so he stays turned for the line that follows.
  werewolf.resume(kAttending);
}

// ---- Drawing

void SalonFigures::drawAll() {
  _scene.drawSceneLayers({kFlickerLayer, kUpperGuestLayer, kStillLayer, kCentrePairLayer});
  _scene.drawSceneLayers({kRightDetailLayer, kWerewolfLayer, kCentreDetailLayer});
  drawBeforeFurniture();
}

void SalonFigures::drawBehindFurniture() {
  _scene.drawSceneLayers({kFlickerLayer, kUpperGuestLayer, kStillLayer, kCentrePairLayer});
  const uint8 position = _scene.layers().layerFrame(kWerewolfLayer);
  // Positions 3 to 13 show frames 3 to 9, the turned ones; there the right detail is drawn over
  // him. In frames 0 to 2 he is drawn over it.
  if (position < 3 || position > 13)
    _scene.drawSceneLayers({kRightDetailLayer, kWerewolfLayer, kCentreDetailLayer});
  else
    _scene.drawSceneLayers({kWerewolfLayer, kRightDetailLayer, kCentreDetailLayer});
}

// Kept apart so that a room can draw its furniture between the two halves.
void SalonFigures::drawBeforeFurniture() { _scene.drawSceneLayers({kLeftGuestLayer, kLowerDetailLayer}); }

}  // namespace Kestravel
