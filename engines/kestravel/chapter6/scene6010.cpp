// The studio's grounds. Early in the story a voice hands out a film; later the ways backstage and to the museum open.
#include "chapter6/studio.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Duz's way between the grounds and the museum.
struct PassageClip {
  // Both ends of a run are played: 0 to 96 makes 97 frames.
  struct Run {
    uint8 pauseBefore, first, last;  // frame times; frames
  };
  uint8 chunk;
  uint16 frames;
  std::array<Run, 2> runs;
  uint8 pauseAfter;
};

struct Scene6010 final : PlayableScene {
  explicit Scene6010(KestravelEngine &engine);

  // Keeps the thresholds as the scene was loaded with them, since prepareCustomComposite changes
  // them in place and needs these to go back to.
  void initializeCustomPreviewState() override { _usualDepths = surfaces().depthThresholds(); }
  void buildLook(SceneLook &look) override;
  void prepareCustomComposite() override;
  bool shouldUseActorDepthTest() const override;

  void resolveToStay();
  void findEnvelope();
  void comeBackFromMuseum();

  void goBackstage();
  void meetVoice();
  void getFilmFromVoice();
  void stepBackFromVoice();
  void goToMuseum();
  void playPassage(const PassageClip &clip);
  void enterOffice();
  void lookAtFlyer() { say(flag(kFlyerTaken) ? cue(80, 1) : cue(8)); }
  void travel();
  bool refusesToTravel() const;

  DepthThresholds _usualDepths{};
};

constexpr uint8 kDoorLayer = 0, kVoice = 0;
constexpr uint16 kVoiceText = 1;
constexpr uint16 kTryMuseumHandler = 310;
constexpr Remark kMuseumIsClosed = cue(4);
enum : uint8 { kBackstageSpot = 1, kMuseumSpot = 2, kEarlySpot = 4, kFilmSpot = 6, kRoadSpot = 7 };
// The stages follow each other in this order. goBackstage moves Duz from one to the next, and
// buildLook reads the third to change how the way backstage answers a click.
enum : uint8 { kVoiceUnknown, kVoiceMet, kFilmHandedOut, kWentBackstage };  // kStudioTalkStage

constexpr SceneLayerSpec kLayers[] = {{.chunk = 16, .frames = 19, .visible = false}};
constexpr Speaker kSpeakers[] = {{.anchor = {950, 150}, .colour = {63, 32, 0}}};

// The times count in frames of 50 ms. This clip waits 16, plays 97 frames, waits 42 and plays 120,
// in all 275 frame times or 13.75 seconds.
constexpr PassageClip kToMuseum = {7, 218, {{{16, 0, 96}, {42, 97, 216}}}, 0};
// It adds up to the same 275 frame times, with the short wait at the end instead of the beginning.
constexpr PassageClip kFromMuseum = {8, 219, {{{0, 0, 119}, {40, 120, 218}}}, 16};

// clang-format off
constexpr SceneEntry kEntries[] = {
    {.state = kGroundsFromRoad, .from = {944, 479, kUpLeft}, .to = {807, 453},
     .then = script<&Scene6010::resolveToStay>()},
    {.state = kGroundsFromZarizsOffice, .sound = kDoorShutsSound, .from = {327, 237, kRight}, .to = {327, 237},
     .then = script<&Scene6010::findEnvelope>()},
    {.state = kGroundsFromBackstage, .from = {944, 385, kLeft}, .to = {738, 442}},
    {.state = kGroundsFromMuseum, .music = 11, .from = {385, 369, kRight}, .to = {385, 369},
     .then = script<&Scene6010::comeBackFromMuseum>()},
};
// clang-format on

constexpr RouteRule kRouteRules[] = {
    {.from = 9, .to = 3, .facing = kLeft, .steps = kShortSteps, .stepsOf = kLeft},
    {.from = 3, .to = 4, .facing = kLeft, .steps = kShortSteps, .stepsOf = kLeft},
    {.from = 6, .to = 5, .facing = kLeft, .steps = kShortSteps, .stepsOf = kLeft},
    {.from = 6, .to = 7, .facing = kUpRight, .steps = kShortSteps, .stepsOf = kUpRight},
    {.from = 3, .to = 9, .facing = kUpRight, .steps = kShortSteps, .stepsOf = kUpRight},
    {.from = 9, .to = 1, .facing = kUpRight, .steps = kShortSteps, .stepsOf = kUpRight},
    {.from = 7, .to = 8, .facing = kUpRight},
    {.stretch = RouteRule::kLast, .from = 8, .to = 8, .facing = kUpLeft, .heading = RouteRule::kLeftward},
};

// The flag says that the film is still lying there, so taking it writes 0. The flyer's flag works
// the other way round and says that it has been taken.
constexpr Pickup kFilmPickup = {
    .flag = kFilmAtDoor,
    .value = 0,
    .gives = DuzItem::kFilm,
    .chunk = 18,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .before = kGotIt,
    .after = staticCue(182),
};

// The map stretches 10 frames over 27 steps by running back and forth near the start before it
// goes on to the end.
constexpr uint8 kFlyerFrames[] = {0, 8, 7, 6, 5, 4, 3, 2, 1, 0, 1, 2, 1, 0, 1, 2, 1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
constexpr Pickup kFlyerPickup = {
    .flag = kFlyerTaken,
    .gives = DuzItem::kFlyer,
    .chunk = 13,
    .frames = 10,
    .map = kFlyerFrames,
    .done = cue(11, 2),
    .before = cue(11, 0),
    .after = cue(11, 1),
};

// The flag is raised by the telephone call in scene 6020 and cleared here, so the envelope can be
// found once.
constexpr Pickup kEnvelopePickup = {
    .flag = kEnvelopeAtDoor,
    .value = 0,
    .changesAt = 7,
    .gives = DuzItem::kEnvelope,
    .chunk = 12,
    .frames = 14,
    .extra = Extra::kHoldFirst,
    .after = cue(12, 0),
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene6010::goBackstage>(301),
    says(302, 2),
    says(303, cue(3, 1)),
    runs<&Scene6010::goToMuseum>(304),
    saysBy(305, 5, {kStudioDoorUsed}),
    runs<&Scene6010::enterOffice>(306),
    saysEach(307, 308, 6),
    runs<&Scene6010::lookAtFlyer>(309),
    says(kTryMuseumHandler, 9),
    picksUp(311, kFilmPickup),
    says(312, 10),
    picksUp(313, kFlyerPickup),
    runs<&Scene6010::travel>(314),
};
// clang-format on

PlayableSceneConfig scene6010Config() {
  return {
      .sceneId = 6010,
      .layout = {19, 5, 18},
      .viewport = {312, 168, 312},
      .startPose = {807, 453, kUpLeft},
      .walkableRegions = regionsBut(2, 3, 4, 5, 6, 7),
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .routeRules = kRouteRules,
      .ambience = kStudioMusic,
      .exit = {.fadeToBlack = true},
  };
}

Scene6010::Scene6010(KestravelEngine &engine) : PlayableScene(engine, scene6010Config()) {}

void Scene6010::buildLook(SceneLook &look) {
  if (flag(kStudioEarly)) {
    // Early on, region 9 is closed and a walk towards the museum only turns Duz. In the later
    // story the region opens and the spot of the early story goes.
    look.turnRegion(9, 0).movement(kMuseumSpot, kWalk, kTurnsOnly);
    if (engine().restoredContentEnabled())
      look.verb(kMuseumSpot, kUse, kTryMuseumHandler, kTurnsOnly)
          .verb(kMuseumSpot, kOpen, kTryMuseumHandler, kTurnsOnly);
  } else {
    look.patch(5).patch(6).turnRegion(9, 1).removeItem(kEarlySpot);
  }

  if (!flag(kFilmAtDoor)) look.removeItem(kFilmSpot);
  // One patch of each pair is laid down whatever the flag says, so the picture is right both
  // before and after a pickup.
  look.patch(flag(kFilmAtDoor) ? 14 : 15).patch(flag(kEnvelopeAtDoor) ? 10 : 11);
  // Once the film is handed out, a click on the way backstage no longer walks Duz there.
  // goBackstage therefore has to walk him itself when the way is open at last.
  if (flag(kStudioTalkStage) == kFilmHandedOut) look.movement(kBackstageSpot, kWalk, kTurnsOnly);
  if (refusesToTravel()) look.movement(kRoadSpot, kWalk, kTurnsOnly);
}

void Scene6010::prepareCustomComposite() {
  DepthThresholds &depths = surfaces().depthThresholds();
  // Starts again from the loaded values each time; otherwise the settings of the region Duz has
  // just left would stay behind.
  depths = _usualDepths;
  // Writes entries 1 to 3 and leaves entry 0 at its loaded value.
  const auto set = [&](const std::array<uint16, 3> &rows) { std::ranges::copy(rows, depths.begin() + 1); };
  if (actorRegion() == 1 && actorPose().x <= 575) set({kAlwaysInFront, kAlwaysInFront, kAlwaysInFront});
  if (hasRegion(regions(3, 8), actorRegion())) set({kAlwaysInFront, 0, kAlwaysInFront});
  if (hasRegion(regions(5, 6, 7), actorRegion())) set({kAlwaysInFront, 0, 0});
}

bool Scene6010::shouldUseActorDepthTest() const {
  // In region 1 the test holds up to x 541, and in region 2 from x 880 on. Everywhere else it is
  // always on.
  if (actorRegion() == 1) return actorPose().x <= 541;
  return actorRegion() != 2 || actorPose().x >= 880;
}

// ---- Arrivals

void Scene6010::resolveToStay() {
  // The flag makes this a single remark, and it is also what refusesToTravel asks. Showing the
  // commit refreshes the look, so the road spot changes at once and not on the next visit.
  if (!flag(kRevivalLateBranchDone) || flag(kStudioTravelRefused)) return;
  sequence().say(0).commitAndShow(kStudioTravelRefused);
}

void Scene6010::findEnvelope() {
  // Most arrivals from the office end here: the envelope lies at the door only between Duz's call
  // and this pickup.
  if (!flag(kEnvelopeAtDoor)) return;
  sequence().say(12, 1).actorPath({349, 237, kUpRight});
  runPickup(kEnvelopePickup);
}

void Scene6010::comeBackFromMuseum() {
  // In the early story neither the clip nor the walk follows, and Duz stays where the entry put
  // him.
  if (flag(kStudioEarly)) return say(kMuseumIsClosed);
  playPassage(kFromMuseum);
  walkActiveActorTo({551, 411, kKeepFacing});
}

// ---- The way backstage, and the voice that keeps Duz out

void Scene6010::goBackstage() {
  // Early in the story the first visit meets the voice, the next one brings the film, and after
  // that there is only a refusal. Later Duz goes through, with an extra line the first time if he
  // got the film.
  const uint8 stage = flag(kStudioTalkStage);
  if (flag(kStudioEarly)) {
    if (stage == kVoiceUnknown) return meetVoice();
    if (stage == kFilmHandedOut) return say(kVoiceText, 6);
    return getFilmFromVoice();
  }
  // The walk is needed because buildLook has cut the click down to a turn at this stage. The new
  // stage lifts that, so later visits walk there in the usual way.
  if (stage == kFilmHandedOut)
    sequence().say(kVoiceText, 7).actorPath({944, 385, kKeepFacing}).commit(kStudioTalkStage, kWentBackstage);
  leaveTo(kBackstage);
}

void Scene6010::meetVoice() {
  sequence().sayAs(kVoice, kVoiceText, 0).say(kVoiceText, 1);
  stepBackFromVoice();
  // The stage is committed after the last line, and the next visit then goes to getFilmFromVoice.
  sequence().say(kVoiceText, 2).commit(kStudioTalkStage, kVoiceMet);
}

void Scene6010::getFilmFromVoice() {
  // Only 12 of the 33 values are written out; the language fills the rest with 0. The length has
  // to match kDoorFrames, since both maps are read at the same position.
  static constexpr uint8 kDuzFrames[33] = {0, 0, 0, 1, 2, 3, 3, 3, 3, 3, 1, 1};
  static constexpr uint8 kDoorFrames[] = {12, 0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 12, 12, 12,
                                          12, 12, 12, 12, 12, 12, 12, 12, 12, 12, 13, 14, 15, 16, 17, 18};

  sayAs(kVoice, kVoiceText, 3);
  stepBackFromVoice();
  sayAs(kVoice, kVoiceText, 4);

  // The door layer starts out hidden and is shown just while the replacement drives its frames.
  layers().setLayerVisible(kDoorLayer, true);
  runActorReplacement(
      ActionOverlaySpec(17, 4, kDuzFrames, 40).mappedLayerFrames(kDoorLayer, kDoorFrames).soundAt(13, 12, 80));
  layers().setLayerVisible(kDoorLayer, false);

  // The film appears first, so that it is already lying there when Duz speaks. The stage comes
  // last, and its refresh turns the way backstage into a turn only.
  sequence().commitAndShow(kFilmAtDoor).say(kVoiceText, 5);
  sequence().commitAndShow(kStudioTalkStage, kFilmHandedOut);
}

// The first path walks to the spot without a change of facing, and the second, to the same point,
// only turns him towards the voice.
void Scene6010::stepBackFromVoice() { sequence().actorPath({738, 442, kKeepFacing}).actorPath({738, 442, kUpRight}); }

// ---- The other ways

void Scene6010::goToMuseum() {
  if (flag(kStudioEarly)) return say(kMuseumIsClosed);
  playPassage(kToMuseum);
  leaveTo(kMuseumFromGrounds);
}

// The frames gather on the picture as it stands, with Duz in it. After a key they take no time.
void Scene6010::playPassage(const PassageClip &clip) {
  constexpr uint32 kFrameMillis = 50;

  // Puts the present picture up with Duz in it before it is held, as the clip's frames are painted
  // over that picture and do not replace it.
  presentAnimationFrame();
  const HeldPicture held(*this);
  const std::span<const byte> frames = resources().fetchChunk(clip.chunk);
  bool hurried = false;
  // Once a wait is interrupted, hurried stays true and no later wait is started. The frames are
  // still painted one by one, since each adds to those before it and skipping some would leave
  // gaps in the final picture.
  const auto wait = [&](unsigned frameTimes) { hurried = hurried || waitSceneMillis(frameTimes * kFrameMillis); };

  for (const PassageClip::Run &run : clip.runs) {
    wait(run.pauseBefore);
    for (uint16 frame = run.first; frame <= run.last && !animationPlaybackShouldStop(); ++frame) {
      surfaces().drawList().paintClipFrame(frames, clip.frames, frame);
      wait(1);
    }
  }
  wait(clip.pauseAfter);
  // Drops the key that hurried the clip, so that it does not also act on what comes next.
  keys().clear();
  presentFrame();
}

void Scene6010::enterOffice() {
  sequence()
      .actorReplacement({9, 6, 75})
      .sound(kDoorOpensSound)
      .commit(kStudioDoorUsed)
      .leaveTo(kZarizsOfficeFromGrounds);
}

void Scene6010::travel() {
  if (refusesToTravel()) return say(0, 1);
  requestTravelScreenSelection();
}

// The story cannot end without the multi-tool, so Duz may still go and fetch it.
bool Scene6010::refusesToTravel() const {
  // Both halves count: with the refusal made but the multi-tool in neither Duz's nor Zuz's hands,
  // the road stays open.
  return flag(kStudioTravelRefused) && duzOrZuzHas(gameState(), DuzItem::kMultiTool);
}

}  // namespace

std::unique_ptr<GameScene> createScene6010(KestravelEngine &engine) { return std::make_unique<Scene6010>(engine); }

}  // namespace Kestravel
