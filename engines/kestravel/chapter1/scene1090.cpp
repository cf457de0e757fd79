// The pantry. It is dark at first; with the light on, Duz finds the brain.
#include <algorithm>

#include "chapter1/mansion.h"
#include "graphics/indexed_surface.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Shows one small room in two lights and lets Duz reveal and take the brain in it. The pictures
// that come with the scene are the lit ones; initializeCustomPreviewState() copies them before
// anything is replaced, and loadPicturesForLight() then chooses between these copies and the dark
// chunks by kPantryDark. useSwitch() flips that flag and refreshes all that depends on it.
// kBrainStage goes from wrapped through revealed to taken, and buildLook() combines it with the
// light to choose a patch.
struct Scene1090 final : PlayableScene {
  explicit Scene1090(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  const RouteRule *routeRule(const RouteStretch &stretch) const override;

  void useSwitch();
  void loadPicturesForLight();
  void setLightOnDuz();

  void lookAtBrain();
  void takeBrain();

  Common::Array<byte> _litBackground, _litPalette, _litMaskTable;
};

enum : uint8 { kBrainWrapped, kBrainRevealed, kBrainTaken };  // kBrainStage
// These are chunk numbers, as are the patches below, which cover the four cases of light or dark,
// with the brain or without.
enum : uint8 { kDarkBackground = 5, kDarkPalette, kDarkMaskTable };
enum : uint8 { kLitBrainPatch = 9, kLitShelfPatch, kDarkBrainPatch, kDarkShelfPatch };
constexpr uint8 kBrainSpot = 4;

constexpr SceneEntry kEntries[] = {{.from = {257, 347, kRight}, .fadesIn = true, .firstVisit = kPantrySeen}};

constexpr RouteRule kRouteRules[] = {
    {.from = 2, .to = 1, .facing = kRight},
    {.from = 2, .facing = kUpLeft},
    {.stretch = RouteRule::kLast, .to = 4, .facing = kUpRight},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kKitchenFromPantry),
    says(302, 1),
    saysBy(303, 2, clear(kPantryDark)),
    runs<&Scene1090::useSwitch>(304),
    leavesTo(305, kSpencersRoomFromKitchen),
    says(306, 3),
    runs<&Scene1090::takeBrain>(307),
    runs<&Scene1090::lookAtBrain>(308),
};
// clang-format on

PlayableSceneConfig scene1090Config() {
  return {
      .sceneId = 1090,
      .layout = {14, 5, 13},
      .viewport = 40,
      .startPose = {257, 347, kRight},
      .walkableRegions = regions(1),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .entries = kEntries,
      .actions = kActions,
      .routeRules = kRouteRules,
      .walkArea = {.minX = 118, .maxX = 428},
      .exit = {.fadeToBlack = true},
  };
}

Scene1090::Scene1090(KestravelEngine &engine) : PlayableScene(engine, scene1090Config()) {}

void Scene1090::initializeCustomPreviewState() {
  // The copies must be made first: loadPicturesForLight() calls setLoaded(), after which the
  // surfaces may hold the dark pictures.
  const byte *pixels = surfaces().background().pixels;
  _litBackground.assign(pixels, pixels + kSceneBytes);
  _litPalette = surfaces().loadedPalette();
  _litMaskTable = surfaces().maskTable();
  loadPicturesForLight();
}

void Scene1090::buildLook(SceneLook &look) {
  const bool taken = flag(kBrainStage) == kBrainTaken;
  if (!flag(kPantryDark)) {
    look.patch(taken ? kLitShelfPatch : kLitBrainPatch);
    if (taken) look.removeItem(kBrainSpot);
    return;
  }
  look.patch(taken ? kDarkShelfPatch : kDarkBrainPatch);

  // Nobody finds the brain in the dark, whatever the dark table means by its mask values.
  constexpr size_t kValues = SceneSurfaceState::kRowBytes;
  // The lit table tells which mask values mean the brain, so it must have been copied before this
  // runs. Each such value is given item 0, whatever number the dark table holds for it.
  for (size_t value = 0; value < kValues; ++value)
    if (_litMaskTable[size_t(MaskRow::kItem) * kValues + value] == kBrainSpot) look.itemOfMaskValue(value, 0);
}

// "Any region" in the rules means those beyond region 2.
const RouteRule *Scene1090::routeRule(const RouteStretch &stretch) const {
  // The second rule names no .to and would otherwise also apply to stretches that end in region 0
  // or 2.
  return stretch.to == 0 || stretch.to == 2 ? nullptr : PlayableScene::routeRule(stretch);
}

// ---- The light

void Scene1090::useSwitch() {
  static constexpr uint8 kFrames[] = {0, 0, 1, 2, 3, 4, 3, 2, 1, 0, 5};

  // The flag comes first because the steps after it read it. The actor's colours follow the
  // pictures, since loadPicturesForLight() also sets the light values they are made from.
  const auto flip = [this] {
    setFlag(kPantryDark, !flag(kPantryDark));
    loadPicturesForLight();
    applySceneStateToHotspotsAndPatches();
    relightActorColours();
    invalidatePresentationPalette();
  };
  runActorReplacement(ActionOverlaySpec(8, 6, kFrames, 75).noFinalFrameDelay().unskippable().callAt(6, flip));
}

void Scene1090::loadPicturesForLight() {
  // An empty dark chunk falls back to its lit counterpart, one by one, so a missing palette does
  // not cost the dark background.
  const auto pick = [this](uint8 darkChunk, std::span<const byte> lit) {
    const std::span<const byte> dark = resources().chunk(darkChunk);
    return flag(kPantryDark) && !dark.empty() ? dark : lit;
  };
  surfaces().setLoaded(pick(kDarkBackground, _litBackground), pick(kDarkPalette, _litPalette),
                       pick(kDarkMaskTable, _litMaskTable));
  setLightOnDuz();
}

void Scene1090::setLightOnDuz() {
  struct Light {
    int8 brightnesses[6];  // 1 to 6
    int8 zones[4];         // mode and step of zones 1 and 2
  };
  static constexpr Light kLit = {{-6, -6, -13, -18, -5, -23}, {1, -12, 2, -12}};
  static constexpr Light kDark = {{-25, -20, -30, -35, -5, -40}, {2, -12, 2, -12}};
  // The values are copied to fixed places in actorLight(): brightnesses to 1 to 6 and zones to 23
  // to 26. In the dark, for example, place 1 gets -25 and place 23 gets 2. The other places stay
  // as they were.
  constexpr size_t kFirstBrightness = 1, kFirstZone = 23;

  const Light &light = flag(kPantryDark) ? kDark : kLit;
  std::ranges::copy(light.brightnesses, &surfaces().actorLight()[kFirstBrightness]);
  std::ranges::copy(light.zones, &surfaces().actorLight()[kFirstZone]);
}

// ---- The brain

void Scene1090::lookAtBrain() {
  say(4);
  // The test keeps a later look from setting a taken brain back to revealed.
  if (flag(kBrainStage) == kBrainWrapped) setFlag(kBrainStage, kBrainRevealed);
}

void Scene1090::takeBrain() {
  if (flag(kBrainStage) == kBrainTaken || hasInventoryItem(DuzItem::kBrain)) return;
  // Whoever reaches for the wrapped brain looks at it first, so its line is not missed and the
  // stage passes through kBrainRevealed.
  if (flag(kBrainStage) == kBrainWrapped) lookAtBrain();

  // The lit patch will do, as buildLook() leaves no brain to pick in the dark. It is also the one
  // buildLook() chooses once the stage is committed.
  ActionOverlaySpec taking(13, 14, 75);
  taking.holdFirstFrame().noFinalFrameDelay().unskippable().resourcePatchAt(4, kLitShelfPatch);
  sequence()
      .actorReplacement(taking)
      .commitAndShow(kBrainStage, kBrainTaken)
      .giveItem(DuzItem::kBrain)
      .say(staticCue(115));
}

}  // namespace

std::unique_ptr<GameScene> createScene1090(KestravelEngine &engine) { return std::make_unique<Scene1090>(engine); }

}  // namespace Kestravel
