/*
 * Passes one turn to chat between two laboratory figures and Duz, and animates both figures to
 * match. advance() does the stepping from elapsed time: it keeps the murmur of whoever has the
 * turn going, rolls for a change of turn, then steps mouths, appearing, vanishing and dripping on
 * separate clocks. _turn, _sight and the scene flag kSlimeDripping together decide who may move.
 * turnToDuz() ends the chat and chatOn() starts it again; showing and hiding wait until _sight has
 * settled.
 */
#include "chapter1/mosca_and_invisible_man.h"

namespace Kestravel {
namespace {

// The Invisible Man's positions.
constexpr uint8 kFirstOfSight[] = {0, 4, 10, 14};  // by Sight
// With four mouth frames, the unseen mouth uses 0 to 3 and the seen one 10 to 13, which fit around
// appearing (4 to 9) and vanishing (14 to 19).
constexpr uint8 kLastOfAppearing = 9, kLastOfVanishing = 19;

// Dr. Mosca's positions.
constexpr uint8 kTwitchingMouth = 2, kFirstOfDrip = 3, kLastOfDrip = 36;
constexpr uint8 kFirstOfDripLoop = 8, kLastOfDripLoop = 32, kLastWithTicket = 30;

}  // namespace

void MoscaAndInvisibleMan::advance(uint32 ms) {
  if (_turn == kMoscasTurn) _moscasMurmur.keepUp(_scene);
  if (_turn == kInvisibleMansTurn) _invisibleMansMurmur.keepUp(_scene);

  if (!_scene.speech().talksOn(kInvisibleManLayer)) {
    if (!_keepsDripping)
      for (unsigned ticks = _turnClock.consumeFrames(ms); ticks > 0; --ticks) rollForTurn();
    advanceInvisibleMan(ms);
  }
  if (!_scene.speech().talksOn(kMoscaLayer)) advanceMosca(ms);
  // Comes last so that it sees the frame this call has just set.
  twitchWithMouth();
}

void MoscaAndInvisibleMan::moveMouth(uint8 layer, uint8 restFrame) {
  _layers.setLayerFrame(layer, pickOther(_scene.randomSource(), restFrame, kMouthFrames, _layers.layerFrame(layer)));
}

// ---- Whose turn it is

void MoscaAndInvisibleMan::rollForTurn() {
  if (_turn == kMoscasTurn && _scene.oneIn(10)) {
    passTurnTo(kInvisibleMansTurn);
    _layers.setLayerFrame(kMoscaLayer, 0);
    if (_scene.oneIn(2)) become(kAppearing);
  } else if (_turn == kInvisibleMansTurn && _sight != kAppearing && !_scene.flag(kSlimeDripping) && _scene.oneIn(10)) {
    // The slime must have stopped before Dr. Mosca gets the turn, as his mouth and the drip share
    // one layer.
    passTurnTo(kMoscasTurn);
    become(_sight == kSeen ? kVanishing : kUnseen);
  }
}

void MoscaAndInvisibleMan::passTurnTo(Turn turn) {
  // Both murmurs share a channel, and keepUp() does nothing while it plays, so the old voice has
  // to stop first.
  Murmur::hush(_scene);
  _turn = turn;
}

void MoscaAndInvisibleMan::turnToDuz() {
  if (_turn == kDuzsTurn) return;
  passTurnTo(kDuzsTurn);
  // By now the turn is Duz's, so no roll or murmur can interfere during this wait.
  if (_sight != kUnseen) hideInvisibleMan();
  _layers.setLayerFrame(kMoscaLayer, 0);
  _scene.idle(kTwitchLayer).enter(kBeforeTwitch);
}

void MoscaAndInvisibleMan::chatOn() {
  passTurnTo(_scene.flag(kSlimeDripping) || _scene.oneIn(2) ? kInvisibleMansTurn : kMoscasTurn);
}

// ---- The Invisible Man

void MoscaAndInvisibleMan::advanceInvisibleMan(uint32 ms) {
  const bool chats = (_sight == kSeen && _turn != kMoscasTurn) || (_sight == kUnseen && _turn == kInvisibleMansTurn);
  // The clock is drained even when he is silent, so no ticks pile up for later.
  for (unsigned ticks = _invisibleMouthClock.consumeFrames(ms); ticks > 0 && chats; --ticks)
    moveMouth(kInvisibleManLayer, invisibleMansRestFrame());

  for (unsigned ticks = _sightClock.consumeFrames(ms); ticks > 0; --ticks) {
    if (_sight == kAppearing && !_layers.advanceLayerFrame(kInvisibleManLayer, kLastOfAppearing)) become(kSeen);
    if (_sight == kVanishing && !_layers.advanceLayerFrame(kInvisibleManLayer, kLastOfVanishing)) become(kUnseen);
  }
}

uint8 MoscaAndInvisibleMan::invisibleMansRestFrame() const { return kFirstOfSight[_sight == kSeen ? kSeen : kUnseen]; }

void MoscaAndInvisibleMan::become(Sight sight) {
  _sight = sight;
  _layers.setLayerFrame(kInvisibleManLayer, kFirstOfSight[sight]);
}

void MoscaAndInvisibleMan::showInvisibleMan() { waitToBecome(kAppearing, kSeen); }

void MoscaAndInvisibleMan::hideInvisibleMan() { waitToBecome(kVanishing, kUnseen); }

void MoscaAndInvisibleMan::waitToBecome(Sight passing, Sight lasting) {
  become(passing);
  _sightClock.accumulated = 0;
  // A wait that returns true is taken as cut short; setting the lasting state here makes both
  // outcomes end alike.
  if (_scene.waitWhile([&] { return _sight == passing; })) become(lasting);
}

// ---- Dr. Mosca

void MoscaAndInvisibleMan::advanceMosca(uint32 ms) {
  if (_keepsDripping) {
    for (unsigned ticks = _dripClock.consumeFrames(ms); ticks > 0; --ticks)
      if (!_layers.advanceLayerFrame(kMoscaLayer, kLastOfDripLoop))
        _layers.setLayerFrame(kMoscaLayer, kFirstOfDripLoop);
  } else if (_turn == kMoscasTurn) {
    for (unsigned ticks = _moscaMouthClock.consumeFrames(ms); ticks > 0; --ticks) moveMouth(kMoscaLayer, 0);
  } else if (_scene.flag(kTicketStage) != kTicketTaken) {
    for (unsigned ticks = _dripClock.consumeFrames(ms); ticks > 0; --ticks) stepDrip();
  } else if (_layers.layerFrame(kMoscaLayer) >= kMouthFrames) {
    // Taking the ticket can cut a drip short; without this its frame would stay on screen.
    _layers.setLayerFrame(kMoscaLayer, 0);
  }
}

void MoscaAndInvisibleMan::stepDrip() {
  if (!_scene.flag(kSlimeDripping)) {
    if (_scene.oneIn(50)) setDripping(true);
  } else if (!_layers.advanceLayerFrame(kMoscaLayer, kLastOfDrip)) {
    setDripping(false);
  }
}

void MoscaAndInvisibleMan::setDripping(bool dripping) {
  _layers.setLayerFrame(kMoscaLayer, dripping ? kFirstOfDrip : 0);
  _scene.setFlag(kSlimeDripping, dripping);
  _scene.applySceneStateToHotspotsAndPatches();
}

bool MoscaAndInvisibleMan::ticketInReach() const {
  return _scene.flag(kSlimeDripping) && _layers.layerFrame(kMoscaLayer) <= kLastWithTicket;
}

void MoscaAndInvisibleMan::twitchWithMouth() {
  const bool talks = _turn == kMoscasTurn || _scene.speech().talksOn(kMoscaLayer);
  const bool twitches = talks && _layers.layerFrame(kMoscaLayer) == kTwitchingMouth;
  // Fires only when the mouth arrives at the shape; otherwise the twitch would restart on each
  // call while the shape is held.
  if (twitches && !_mouthTwitches) _scene.idle(kTwitchLayer).enter(kTwitching);
  _mouthTwitches = twitches;
}

}  // namespace Kestravel
