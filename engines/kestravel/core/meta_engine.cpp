/*
 * Recognises the two games by their resource files and creates the engine that plays the one
 * found. A detection rule yields a game description, and its id and flags then steer
 * createInstance and getEdition; calls that get only a target compare it with the second game's
 * id. Whatever is not the second game is treated as the first. The option table feeds both the
 * registered defaults and the list of options for the host's dialog, so the two agree.
 */
#include "core/meta_engine.h"

#include "core/engine.h"
#include "velmora/engine/engine.h"

namespace Kestravel {
namespace {

using Velmora::VelmoraEngine;
using Velmora::VelmoraGameType;

constexpr char kFirstGameId[] = "kestravel", kSecondGameId[] = "velmora";
// Belongs to the second game only, next to the host's kDemoFlag.
constexpr uint32 kMuseumDemoFlag = 1;

constexpr GUI::ExtraGuiOption kExtraOptions[] = {
    {"Enable restored content", "Play optional content present in the game data but unused by the original release",
     "restored_content", true},
    {"Enable positional audio", "Pan voices and footsteps according to their positions on screen", "positional_audio",
     true},
};

constexpr ADGameDescription firstGame(uint32 flags, const char *extra = "") {
  return {kFirstGameId, extra, Common::Language::kSpanish, Common::Platform::kWindows, flags};
}

constexpr ADGameDescription secondGame(uint32 flags) {
  return {kSecondGameId, "", Common::Language::kEnglish, Common::Platform::kWindows, flags};
}

// The museum flag is tested first and wins if both flags are set; with neither, it is the full
// game.
VelmoraGameType secondGameType(uint32 flags) {
  if (flags & kMuseumDemoFlag) return VelmoraGameType::kMuseumDemo;
  return flags & kDemoFlag ? VelmoraGameType::kShackDemo : VelmoraGameType::kFull;
}

}  // namespace

// RESOURCE.D00 separates the games: the first game's rules ask for it, and the second game's demo
// rules demand its absence. RESOURCE.A01 then tells the first game's full editions from its demo.
// The two full editions ask for the same files, and only the size of RESOURCE.I02 singles out the
// one with the extra text.
std::span<const DetectionRule> KestravelMetaEngine::getDetectionRules() const {
  constexpr char kProgram[] = "QUORVELS.EXE";
  static const DetectionRule kRules[] = {
      {.game = secondGame(0), .present = {"RESOURCE.F35"}},
      {.game = secondGame(kMuseumDemoFlag), .present = {"RESOURCE.D05"}, .absent = {"RESOURCE.D00"}},
      {.game = secondGame(kDemoFlag), .present = {"RESOURCE.E03"}, .absent = {"RESOURCE.D00"}},
      {.game = firstGame(0, kFirstEditionExtra),
       .present = {"RESOURCE.D00", "RESOURCE.A01"},
       .sized = "RESOURCE.I02",
       .sizes = {0x78300, 0x4B300},
       .program = kProgram},
      {.game = firstGame(0), .present = {"RESOURCE.D00", "RESOURCE.A01"}, .program = kProgram},
      {.game = firstGame(kDemoFlag), .present = {"RESOURCE.D00"}, .absent = {"RESOURCE.A01"}, .program = kProgram},
  };
  return kRules;
}

// The id is wrapped in a Common::String so that its text is compared and not its address.
std::unique_ptr<Engine> KestravelMetaEngine::createInstance(OSystem &system, const ADGameDescription &game) const {
  if (Common::String(game.gameId) != kSecondGameId) return std::make_unique<KestravelEngine>(system, game);
  return std::make_unique<VelmoraEngine>(system, game.language, secondGameType(game.flags));
}

// The first edition tells the whole story too, and its saved games go on in the later one.
Common::String KestravelMetaEngine::getEdition(const ADGameDescription &game) const {
  // The extra text is left out on purpose, so both full editions of the first game answer
  // "kestravel". Its demo gives "kestravel-demo", and the museum demo gives "velmora-museum-demo".
  const Common::String id = game.gameId;
  if (game.flags & kMuseumDemoFlag) return id + "-museum-demo";
  return game.flags & kDemoFlag ? id + "-demo" : id;
}

const char *KestravelMetaEngine::getTitle(const Common::String &target) const {
  return target == kSecondGameId ? "Velmora" : "Kestravel Quorvels";
}

// Ignores the target and registers the defaults of both games. The values go in as text, hence
// "true" and "false".
void KestravelMetaEngine::registerDefaultSettings(const Common::String &) const {
  Common::ConfigManager &config = OSystem::current().config();
  config.registerDefault("subtitles", "true");
  for (const GUI::ExtraGuiOption &option : kExtraOptions) {
    config.registerDefault(option.configKey, option.byDefault ? "true" : "false");
  }
  VelmoraEngine::registerDefaultSettings();
}

Common::KeymapArray KestravelMetaEngine::initKeymaps(const Common::String &target) const {
  return target == kSecondGameId ? VelmoraEngine::initKeymaps() : Common::KeymapArray();
}

std::span<const GUI::ExtraGuiOption> KestravelMetaEngine::getAdvancedExtraGuiOptions() const { return kExtraOptions; }

// Prefers the picture kept by the running engine. Both casts give null when no engine runs or when
// it is the other game's; then, or when the engine has no picture to copy, the host makes the
// thumbnail.
bool KestravelMetaEngine::getSavegameThumbnail(Graphics::Surface &thumb) const {
  const Engine *engine = OSystem::current().getEngine();
  const auto *first = dynamic_cast<const KestravelEngine *>(engine);
  if (first && first->copyLastGameplayThumbnail(thumb)) return true;
  const auto *second = dynamic_cast<const VelmoraEngine *>(engine);
  if (second && second->copySaveThumbnail(thumb)) return true;
  return Graphics::createThumbnail(thumb);
}

}  // namespace Kestravel
