// A click's way through a room: the walk to the item, the scene's action, or else the answer that all rooms share.
#include "host/common/log.h"
#include "interface/controls.h"
#include "interface/inventory_handlers.h"
#include "resources/cursor.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint16 kLastPlainAnswer = 69;  // up to here, a handler says the static cue before its own number
// Both numbers lie between 2 and 69, so the switch in dispatchGenericSceneAction() has to take
// them before the table's last, broad entry does.
constexpr uint16 kMixedAnswer = 5, kJoinedFindsAnswer = 37;

// Handler 7 with 2 variants answers with static cue 6, as the broad entry would, but varied.
constexpr SceneAction variedAnswer(uint16 handler, uint8 variants) {
  return says(handler, staticCue(handler - 1, 0, variants));
}

// clang-format off
constexpr SceneAction kGenericAnswers[] = {
    ignores(0), ignores(1), ignores(35), ignores(41), ignores(45), ignores(49),
    variedAnswer(2, 2), variedAnswer(4, 2), variedAnswer(7, 2), variedAnswer(10, 2), variedAnswer(13, 2),
    variedAnswer(14, 2), variedAnswer(18, 2), variedAnswer(23, 2), variedAnswer(24, 2), variedAnswer(25, 2),
    variedAnswer(16, 3), variedAnswer(19, 3),
    says(200, staticCue(187)),
    says(224, staticCue(211)),
    says(227, staticCue(214, 0, 2)),
    says(230, staticCue(217)),
    says(InventoryHandler::kRefuse, kRefusal),
    says(238, staticCue(230)),
    {2, kLastPlainAnswer, SceneAction::kSays, staticCue(1)},
};
// clang-format on

void runAction(PlayableScene &scene, const SceneAction &action, uint16 handler) {
  // An entry for a range of handlers holds the text of its first one. For 2 to 69, starting with
  // cue 1, handler 40 gives 1 + 38 = 39. The remark is a copy, so the shared table stays as it is.
  Remark remark = action.remark;
  remark.text += handler - action.first;
  // A condition that holds moves the remark on to its next variant, for each kind of action that
  // speaks.
  if (action.when.flag != kNoFlag && scene.holds(action.when)) ++remark.variant;

  switch (action.kind) {
  case SceneAction::kSays: return scene.say(remark);
  case SceneAction::kLeaves: return scene.leaveTo(action.state);
  case SceneAction::kPicksUp: return scene.runPickup(*action.pickup);
  case SceneAction::kRuns: return action.script(scene);
  case SceneAction::kIgnores: return;
  // Hotspots and patches are brought up to date just on the path where the flag was not yet set;
  // later calls only speak.
  case SceneAction::kSaysFirst:
    if (scene.flag(action.when.flag)) return scene.say(remark);
    scene.sayOnce(action.when.flag, remark);
    return scene.applySceneStateToHotspotsAndPatches();
  }
}

// The first entry whose range holds the handler wins, so narrow entries must stand before broad
// ones. In the generic table 35 is ignored, while 36 falls through to the range from 2 to 69. An
// ignored handler still counts as found, which keeps the caller from warning.
bool runActionOf(PlayableScene &scene, std::span<const SceneAction> actions, uint16 handler) {
  for (const SceneAction &action : actions) {
    if (handler < action.first || handler > action.last) continue;
    debugC(2, kDebugScene, "Action %u %s", handler, Common::String(action.names[0]).c_str());
    runAction(scene, action, handler);
    return true;
  }
  return false;
}

void remarkOnJoinedFinds(PlayableScene &scene) {
  scene.sequence().say(staticCue(67, 1)).say(staticCue(36)).say(staticCue(67, 2));
}

void joinFinds(PlayableScene &scene) {
  scene.say(staticCue(67));
  scene.sequence().takeItem(ZuzItem::kCorridorFind).takeItem(ZuzItem::kHallFind).giveItem(ZuzItem::kJoinedFinds);
  remarkOnJoinedFinds(scene);
}

// Having the find is the sign that the briefcase was opened before, so it is not given again while
// he holds it.
void openBriefcase(PlayableScene &scene) {
  if (scene.hasInventoryItem(ZuzItem::kBriefcaseFind)) return scene.say(staticCue(65, 1));
  scene.sequence().giveItem(ZuzItem::kBriefcaseFind).say(staticCue(65));
}

// On the item's own walk point he takes the facing set for it; elsewhere he turns toward its look
// point. A look point of (0, 0) stands for none and leaves his facing alone.
uint8 facingOnTheSpot(SceneActorPose actor, const SceneActionTarget &target) {
  if (Common::Point(actor.x, actor.y) == target.walk) return target.facing;
  if (target.look == Common::Point()) return kKeepFacing;
  return calculateFacingTowardPoint(actor.x, actor.y, target.look.x, target.look.y);
}

// Turning alone uses his present place as the target, so there is no way to go. Of the walking
// modes, just kWalksAndTurns sets a facing at the end.
SceneActorPose poseFor(uint16 movement, SceneActorPose actor, const SceneActionTarget &target) {
  if (movement == kTurnsOnly) return {actor.x, actor.y, facingOnTheSpot(actor, target)};
  return {target.walk.x, target.walk.y, movement == kWalksAndTurns ? target.facing : uint8(kKeepFacing)};
}

}  // namespace

// A walk that the player began does not block, so another click can replace it; a walk begun
// otherwise does.
bool PlayableScene::gameplayActionInputBlocked() const {
  return _speech.secondary.active() || _overlay.isVisible() || _actor.hidden ||
         (_actor.walking() && !_actor.playerDirected());
}

void PlayableScene::handleLeftClick(const GameplayLoopCursorState &cursor) {
  // Keys are dropped even when the click itself is then refused.
  _keys.clear();
  if (gameplayActionInputBlocked()) return;

  // The hotspots may have moved since the caption last looked.
  const uint8 item = _hotspots.resolveItemAt(_surfaces.mask(), cursor.screenX, cursor.screenY, _view.x(), 0);
  // An item goes before the floor. A floor click counts with the plain walk cursor, with no item
  // being used on another, and in rooms that walk on clicks.
  if (item)
    clickItem(item, cursor);
  else if (cursor.strip == kWalk && !cursor.relationActive() && _config.walksOnClicks)
    clickFloor(cursor);
}

void PlayableScene::clickItem(uint8 item, const GameplayLoopCursorState &cursor) {
  const bool relation = cursor.relationActive();
  const auto [handler, mode] = relation ? _hotspots.relationActionRecord(cursor.relationItem, item, cursor.relationMode)
                                        : _hotspots.verbActionRecord(item, cursor.strip);
  // Handler 0 means that nothing is set for this pair, and the click does not even start a walk.
  // The item fields below keep their former values then.
  if (!handler) return;

  _clickedItem = item;
  _usedItem = relation ? cursor.relationItem : 0;
  if (!_config.walksOnClicks) return runGameplayAction(handler);

  // Using one item on another always ends with the actor turned to his target, unless he is to
  // turn on the spot: a mode of kWalksOn becomes kWalksAndTurns here, so the cel is not kept
  // either.
  const uint16 movement = relation && mode != kTurnsOnly ? uint16(kWalksAndTurns) : mode;
  SceneActorPose pose = poseFor(movement, actorPose(), _hotspots.actionTarget(item));
  // The scene has the last word on the facing, after the general rule has chosen one.
  pose.facing = customizeSceneActionFacing(handler, pose.facing);
  // The handler is passed along with the walk; in rooms without walking it was run at once above.
  startPlayerDirectedActorPath(pose, movement == kWalksOn ? kKeepCel : 0, handler);
}

void PlayableScene::clickFloor(const GameplayLoopCursorState &cursor) {
  int x = cursor.sceneX, y = cursor.sceneY;
  const char *name = _debugName.c_str();
  debugC(1, kDebugPath,
         "%s path click: cursor=(%u,%u) viewport=(%u,%u) rawTarget=(%d,%d) rawRegion=%u rawWalk=%u actor=(%d,%d) "
         "actorRegion=%u actorDrawOrder=%u",
         name, cursor.screenX, cursor.screenY, _view.x(), 0, x, y, paletteRegionAt(x, y), _surfaces.isWalkable(x, y),
         _actor.pose.x, _actor.pose.y, paletteRegionAt(_actor.pose.x, _actor.pose.y), actorRegion());
  // A target that cannot be brought onto the floor drops the click before anything has changed, so
  // a walk already under way goes on.
  if (!adjustCustomWalkTargetToFloorMask(x, y))
    return debugC(1, kDebugPath, "%s path target rejected: raw=(%u,%u)", name, cursor.sceneX, cursor.sceneY);

  debugC(1, kDebugPath, "%s path target adjusted: raw=(%u,%u) adjusted=(%d,%d) adjustedRegion=%u adjustedWalk=%u", name,
         cursor.sceneX, cursor.sceneY, x, y, paletteRegionAt(x, y), _surfaces.isWalkable(x, y));
  _clickedItem = 0;
  startPlayerDirectedActorPath({int16(x), int16(y), kKeepFacing});
}

void PlayableScene::beginSharedInventorySpeechLine(uint16 text, uint8 variant) { say(staticCue(text, variant)); }

uint8 PlayableScene::randomSharedInventorySpeechFrame(uint8 last) { return random(last); }

void PlayableScene::playSharedInventorySound(uint16 sample) { playSound(sample); }

// True means that input is open and the player's own walk has been stopped; on false nothing but
// the keys has changed.
bool PlayableScene::beginInventoryAction() {
  _keys.clear();
  if (gameplayActionInputBlocked()) return false;
  cancelPlayerDirectedWalk();
  return true;
}

// No hotspot takes part, so the clicked item is 0. The used item is the one being applied to
// another, if there is one, else the one under the cursor. The action runs directly, without the
// redraw and cursor steps of runGameplayAction().
void PlayableScene::handleInventoryItemClick(const GameplayLoopCursorState &cursor) {
  _clickedItem = 0;
  _usedItem = cursor.relationActive() ? cursor.relationItem : cursor.item;
  dispatchSceneAction(cursor.handler);
}

// Walks that the player did not direct go on. The cel is set to 0 so that he is not left in the
// middle of a stride.
void PlayableScene::cancelPlayerDirectedWalk() {
  if (!_actor.playerDirected()) return;
  _actor.stopWalk();
  _actor.pose.cel = 0;
}

void PlayableScene::runGameplayAction(uint16 handler) {
  if (!handler) return;
  // The walk must end before the composite is drawn, or the picture would show him still walking.
  cancelPlayerDirectedWalk();
  _engine.cursor().leaveInteractiveMode();
  drawPlayableComposite();  // where he now stands; an action that leaves the room shows no other picture
  dispatchSceneAction(handler);
  // When the action ends the room or the game, keys and cursor are left to what comes next.
  // Otherwise keys pressed during the action are dropped.
  if (_engine.shouldQuit() || shouldExitGameplayLoop()) return;

  _keys.clear();
  showCursorAtMouse(_engine);
}

// The room's own actions are asked first, so a room can replace a shared answer by using its
// number. The warning comes when neither list knows the handler.
void PlayableScene::dispatchSceneAction(uint16 handler) {
  if (!dispatchCustomSceneAction(handler) && !dispatchGenericSceneAction(handler))
    warning("Unhandled %s action handler %u", _debugName.c_str(), handler);
}

bool PlayableScene::dispatchCustomSceneAction(uint16 handler) { return runActionOf(*this, _config.actions, handler); }

bool PlayableScene::dispatchGenericSceneAction(uint16 handler) {
  switch (handler) {
  // One time in three it is cue 3, otherwise a variant of cue 4.
  case kMixedAnswer: say(oneIn(3) ? staticCue(3, 1) : staticCue(4, 0, 2)); return true;
  case kJoinedFindsAnswer: remarkOnJoinedFinds(*this); return true;
  case InventoryHandler::kOpenBriefcase: openBriefcase(*this); return true;
  case InventoryHandler::kJoinForGarden: joinFinds(*this); return true;
  default: return runActionOf(*this, kGenericAnswers, handler);
  }
}

}  // namespace Kestravel
