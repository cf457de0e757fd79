// After Zuz's capture: Quill and Duz talk in the office, and the story goes on with Duz.
#include "cutscenes/office.h"

namespace Kestravel {
namespace {

constexpr OfficeScene::Setting kSetting = {.patch = 17, .quill = kQuillForward, .clock = {51, 19, 8}};
constexpr uint16 kFirstChapterCard = 1000;
constexpr uint8 kCutsceneAudio = 9;

// clang-format off
constexpr OfficeLine kTalk[] = {
    {kDuzCloseUp, 3, 1},
    {kQuillCloseUp, 3, 2, 1},
    {kDuzCloseUp, 3, 3},
    {kQuillCloseUp, 3, 4, 1},
    {kDuzCloseUp, 3, 5},
    {kQuillAtDesk, 3, 6},
};
// clang-format on

struct Scene9101 final : OfficeScene {
  // Duz is placed at the desk before the first drawing, so he is already there when the curtain
  // opens.
  explicit Scene9101(KestravelEngine &engine) : OfficeScene(engine, kSetting) { _duz.atDesk = true; }

  bool play() override;
  void handOverToDuz();
};

bool Scene9101::play() {
  if (!load()) return false;
  openCurtain();
  turnQuill(kQuillTurns);
  say({kQuillAtDesk, 3, 0});
  // He has to face forward again before the talk, because its last line is spoken at the desk and
  // takes its mouth poses from the rest pose, 23.
  turnQuill(kQuillTurnsBack);
  say(kTalk);
  closeCurtain();

  // The game state is left alone when the player is quitting, but the scene is left through
  // leaveTo either way.
  if (!engine().shouldQuit()) handOverToDuz();
  return leaveTo(kFirstChapterCard);
}

// Makes Duz the active character, with his item pages and inventory set up first; the demo flag is
// passed on to the choice of items. The flag set at the end marks the inventory as changed.
void Scene9101::handOverToDuz() {
  GameplayState &state = engine().gameState();
  state.initializeDuzItemResourcePages();
  state.initializeDuzInventoryItems(engine().isDemo());
  state.activeCharacter = kOwnerDuz;
  state.audioChapter = kCutsceneAudio;
  state.flag(kInventoryChanged) = 1;
}

}  // namespace

std::unique_ptr<GameScene> createScene9101(KestravelEngine &engine) { return std::make_unique<Scene9101>(engine); }

}  // namespace Kestravel
