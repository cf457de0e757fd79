// How a room moves its actor: while a script waits, beside a script, or where the player has clicked.
#include "host/common/log.h"
#include "scene/playable_scene.h"

namespace Kestravel {

using Walk = SceneActor::Walk;

void PlayableScene::setActiveActorPose(SceneActorPose pose, uint8 cel) {
  // A facing beyond kUpLeft counts as none given, and he keeps the one he has.
  const uint8 facing = pose.facing <= kUpLeft ? pose.facing : _actor.pose.facing;
  _actor.pose = {pose.x, pose.y, facing, cel, paletteRegionAt(pose.x, pose.y)};
  _view.noteActorAt(pose.x);
}

bool PlayableScene::walkActiveActorTo(SceneActorPose target, uint8 cel, bool interruptible) {
  if (animationPlaybackShouldStop()) return false;
  startWalk(Walk::kBlocking, target, cel);
  // takeSteps must stand first: the other way round, a walk that cannot be interrupted would take
  // no steps at all. Such a walk, cut by a key, jumps to its end and counts as arrived.
  const bool arrives = takeSteps() || !interruptible;
  if (arrives)
    _actor.jumpToEnd();
  else
    _keys.clear();
  _actor.stopWalk();
  if (animationPlaybackShouldStop()) return false;
  presentAnimationFrame();
  return arrives;
}

void PlayableScene::runEntryPath(SceneActorPose from, Common::Point to) {
  if (animationPlaybackShouldStop()) return;
  setActiveActorPose(from);
  _view.centerOn(from.x);
  presentAnimationFrame();

  const SceneActorPose target = poseAt(to, kKeepFacing);
  startWalk(Walk::kBlocking, target, 0);
  // A key pressed before the walk skips the steps; the path is still laid out, so that jumpToEnd
  // has an end to go to.
  if (!_keys.skipped()) takeSteps();
  _actor.jumpToEnd();
  _actor.stopWalk();
  setActiveActorPose(target);
  if (!animationPlaybackShouldStop()) presentAnimationFrame();
}

void PlayableScene::startConcurrentActorPath(SceneActorPose target, uint8 cel, uint32 millis) {
  startWalk(Walk::kConcurrent, target, cel, millis);
}

void PlayableScene::startPlayerDirectedActorPath(SceneActorPose target, uint8 cel, uint16 handler) {
  startWalk(Walk::kPlayerDirected, target, cel, SceneActor::kStepMillis, handler);
}

void PlayableScene::finishConcurrentActorPath(bool skippable) {
  // False means that the walk ended by itself and nothing is left to finish.
  if (!waitWhile([this] { return _actor.walking(); }, skippable)) return;
  // Used up here, so the same key does not also skip what follows.
  _keys.consumeStepAdvanceRequest();
  _actor.jumpToEnd();
  _actor.stopWalk();
}

void PlayableScene::startWalk(Walk kind, SceneActorPose target, uint8 cel, uint32 millis, uint16 handler) {
  const ActorPathFrame start = _actor.pose;
  // Before the search, so that a scene can still change the routes for this start.
  prepareCustomActorPathRoute({start.x, start.y});
  debugC(1, kDebugPath,
         "%s queue path: start=(%d,%d) startRegion=%u initialDrawOrder=%u facing=%u cel=%u target=(%d,%d) "
         "targetRegion=%u finalFacing=%u finalCel=%u",
         debugName().c_str(), start.x, start.y, paletteRegionAt(start.x, start.y), start.region, start.facing,
         start.cel, target.x, target.y, paletteRegionAt(target.x, target.y), target.facing, cel);

  Common::Array<ActorPathFrame> path = _paths.findPath(*this, *_actor.steps, start, target, cel);
  // Reads both ends of the path, so findPath must return at least one frame, and this must come
  // before the move below.
  debugC(1, kDebugPath, "%s queued path frames=%zu first=%s last=%s", debugName().c_str(), path.size(),
         describePose(path.front()).c_str(), describePose(path.back()).c_str());

  _actor.startWalk(kind, std::move(path), millis, handler);
  _view.noteActorAt(start.x);
}

// False when a key, a quit or a load stopped him on the way.
bool PlayableScene::takeSteps() {
  while (!_actor.arrived()) {
    if (_actor.step()) playActiveActorFootstep();
    if (!waitSceneMillis(SceneActor::kStepMillis, true)) continue;
    _keys.consumeStepAdvanceRequest();
    return false;
  }
  return true;
}

void PlayableScene::advanceConcurrentActorPath(uint32 ms) {
  // A blocking walk gets its steps from takeSteps, whose waits pass through here too; without this
  // test he would be moved twice.
  if (!_actor.walking() || _actor.walk() == Walk::kBlocking) return;
  // A slow pass may owe several steps: with 3 due and 2 left he takes 2, each with its own
  // footstep check.
  for (unsigned steps = _actor.stepsDue(ms); steps > 0 && !_actor.arrived(); --steps)
    if (_actor.step()) playActiveActorFootstep();
  // stopWalk is evaluated before the action runs, so the action finds the walk ended and may start
  // one of its own.
  if (_actor.arrived()) runGameplayAction(_actor.stopWalk());
}

void PlayableScene::playActiveActorFootstep() {
  const ActorPathFrame &pose = _actor.pose;
  _ambience.effects().playSampleAt(surfaces().lookUp(MaskRow::kFootstep, pose.x, pose.y), pose.x, _view.x());
}

bool PlayableScene::moveToFloor(const WalkArea &area, int &x, int &y) const {
  const auto isFloor = [this](int column, int row) { return _surfaces.isWalkable(column, row); };
  const auto isRegion = [this](int column, int row) { return _surfaces.regionAt(column, row) != 0; };
  // With stopsAtAnyRegion the search accepts a spot in any region but 0, and the target is then
  // refused unless that spot is floor; otherwise the search itself looks for floor.
  return area.stopsAtAnyRegion ? findFloor(area, x, y, isRegion) && isFloor(x, y) : findFloor(area, x, y, isFloor);
}

bool PlayableScene::adjustCustomWalkTargetToFloorMask(int &x, int &y) const {
  return moveToFloor(config().walkArea, x, y);
}

void PlayableScene::setRoute(uint8 from, uint8 to, std::initializer_list<uint8> regions) {
  _paths.setRoute(from, to, regions);
}

uint8 PlayableScene::paletteRegionAt(int x, int y) const { return _surfaces.regionAt(x, y); }

const RouteRule *PlayableScene::routeRule(const RouteStretch &stretch) const {
  return findRouteRule(config().routeRules, stretch);
}

}  // namespace Kestravel
