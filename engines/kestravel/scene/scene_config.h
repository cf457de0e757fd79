// Everything constant about a playable scene: where its data lie and the tables it is made of.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

enum class Character : uint8 { kDuz, kZuz };
enum class ActorBank : uint8 { kDuz = 0, kDuzSmall = 14, kDuzSmallest = 28, kZuz = 52 };  // entry of RESOURCE.000

struct SceneResourceLayout {
  uint32 requiredChunks, firstArenaChunk, lastArenaChunk;
};

struct SceneViewport {
  uint16 x, minX, maxX;
  constexpr SceneViewport(uint16 fixed) : SceneViewport(fixed, fixed, fixed) {}
  constexpr SceneViewport(uint16 start, uint16 min, uint16 max) : x(start), minX(min), maxX(max) {}
};

struct PlayableSceneConfig {
  uint16 sceneId;
  SceneResourceLayout layout;
  SceneViewport viewport;
  SceneActorPose startPose;  // for states without an entry row

  Character character = sceneId / 1000 == 7 ? Character::kZuz : Character::kDuz;
  ActorBank actorBank = character == Character::kZuz ? ActorBank::kZuz : ActorBank::kDuz;
  const StepTable *steps = character == Character::kZuz ? kZuzsSteps : kLongSteps;
  uint16 textStage = sceneId / 10;
  bool checksVoices = false;  // a line is left out when its voice is not numbered in step with its text
  RegionSet walkableRegions = regionsUpTo(3);
  bool drawsActiveActor = true;
  bool presentsPreview = true;  // false where the entry starts from black
  bool usesActorDepthTest = false;
  bool loadsActorDepthTables = true;
  bool loadsInventoryActionTables = true;
  bool appliesPanelPalette = true;
  bool convertsMask255 = false;  // mask value 255 counts as 250
  bool walksOnClicks = true;
  uint8 backgroundChunk = 0, paletteChunk = 1, fillRunsChunk = 2, maskTableChunk = 3;

  std::span<const SceneLayerSpec> layers = {};
  std::span<const SceneEntry> entries = {};
  std::span<const SceneAction> actions = {};
  std::span<const Speaker> speakers = {};
  std::span<const IdleFigure> idles = {};
  std::span<const ForegroundPiece> foreground = {};
  std::span<const RouteRule> routeRules = {};
  std::span<const DepthRule> depthRules = {};
  WalkArea walkArea = {.maxX = 783};
  AmbientAudioProfile ambience =
      character == Character::kZuz ? createLoopingAmbientAudioProfile(100) : AmbientAudioProfile{};
  std::span<const AmbientSound> ambientSounds = {};
  PaletteCycle paletteCycle = {};
  ExitEffects exit = {};
};

}  // namespace Kestravel
