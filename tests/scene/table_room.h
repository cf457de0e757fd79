// A room made of whatever tables a test gives it, on the sample data of the side room. It notes what is said in it.
#pragma once

#include <gtest/gtest.h>

#include "scene/playable_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/game_files.h"
#include "tests/support/sample_room.h"

// A test sets the two function members to join in; left empty, they are skipped.
class TableRoom : public Kestravel::PlayableScene {
public:
  static constexpr uint16 kState = 7080;
  static constexpr char kArchive[] = "RESOURCE.G08";

  static Kestravel::PlayableSceneConfig plain() {
    return {.sceneId = kState, .layout = {9, 5, 8}, .viewport = 104, .startPose = {400, 400, Kestravel::kRight}};
  }
  // The centre comes from a fresh SampleRoom, not from the tables of the room under test.
  static Common::Point pointOn(uint8 item) { return SampleRoom(plain()).box(item).center(); }

  TableRoom(FirstGame &game, const Kestravel::PlayableSceneConfig &config, uint16 state = kState)
      : PlayableScene(enter(game, state), config) {}

  void buildLook(Kestravel::SceneLook &built) override {
    if (look) look(built);
  }

  void advanceCustomGameplayLoop(uint32) override {
    const Kestravel::SpeechOverlay &subtitle = speech().secondary.overlay();
    // Compared with the last note only, and by its first line: a subtitle that stays up for many
    // passes is noted once, and so are the same words said twice in a row.
    if (subtitle.shown() && (said.empty() || said.back() != subtitle.lines[0])) said.push_back(subtitle.lines[0]);
    if (everyPass) everyPass();
  }

  uint8 itemOnSpot(uint8 spot) {
    return hotspots().resolveItemAt(savedFramebuffer(), pointOn(spot).x, pointOn(spot).y, 0, 0);
  }

  std::function<void(Kestravel::SceneLook &)> look;
  std::function<void()> everyPass;
  Texts said;

private:
  // Static because it runs before the base class exists. The state number has to be set before the
  // engine is prepared.
  static Kestravel::KestravelEngine &enter(FirstGame &game, uint16 state) {
    game.state().mainFlowState = state;
    return game.prepare();
  }
};
