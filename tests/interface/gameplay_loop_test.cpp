#include "interface/gameplay_loop.h"

#include "interface/slice_clock.h"
#include "tests/interface/interface_rig.h"

namespace Kestravel {
namespace {

constexpr Common::Point kFoot = {320, 478};
constexpr Common::Point place(int index) { return Layout::itemPlace(index).center(); }
constexpr Common::Point cell(Verb verb) { return Layout::verbCell(verb).center(); }

// Duz holds the items 70 and 71. Use and Give ask for a partner; looking runs handler 230.
struct LoopRig : InterfaceRig {
  LoopRig() {
    hold({70, 71});
    for (const uint8 item : {70, 71}) {
      state.setFixedInventoryVerbHandler(item, kUse, 1);
      state.setFixedInventoryVerbHandler(item, kGive, 1);
      state.setFixedInventoryVerbHandler(item, kLook, 230);
    }
    state.useRelationHandlers[70 * GameplayState::kItemIds + 71] = 305;
  }

  void openPanel() { move(kFoot); }
  void pick(Common::Point point) {
    openPanel();
    click(point);
  }
  void noteCaption() {
    script.wait(20).call(
        [this] { scene.log.push_back(scene.panel.visible() ? scene.panel.caption : scene.caption.text()); });
  }
  void notePanel() {
    script.wait(20).call([this] { scene.log.push_back(std::array{"closed", "verbs", "items"}[scene.panel.open]); });
  }
  void run() {
    script.wait(20).call([this] { scene.leaving = true; });
    EXPECT_TRUE(GameplayLoop(engine, scene).run());
  }
};

// clang-format off
const struct {
  const char *name;
  void (*play)(LoopRig &);
  Log expected;
} kPlays[] = {
    {"walks", [](LoopRig &r) { r.click(FakeScene::kFloor); r.click(FakeScene::kLamp); },
     {"room verb 1 item 0", "room verb 1 item 1"}},
    {"right button takes the default verb", [](LoopRig &r) { r.rightClick(FakeScene::kLamp); r.rightClick(FakeScene::kWall); },
     {"room verb 4 item 1", "right"}},
    {"a key chooses the verb for one click",
     [](LoopRig &r) { r.move(FakeScene::kWall).key('6'); r.noteCaption(); r.click(FakeScene::kWall); r.noteCaption(); },
     {"Open wall", "room verb 6 item 2", "Walk to wall"}},
    {"right button and Escape drop the verb",
     [](LoopRig &r) { r.script.key('3'); r.rightClick(FakeScene::kLamp).key('9'); r.noteCaption();
                      r.script.key('3').key(Common::kKeyEscape); r.noteCaption(); },
     {"Walk to lamp", "Walk to lamp"}},
    {"the caption follows the view under a resting cursor",
     [](LoopRig &r) { r.move(FakeScene::kLamp).call([&r] { r.scene.viewX = 200; }); r.noteCaption(); },
     {"Walk to wall"}},
    {"a verb from the panel", [](LoopRig &r) { r.pick(cell(kTalk)); r.noteCaption(); r.click(FakeScene::kLamp); },
     {"Talk with", "room verb 2 item 1"}},
    {"the panel opens at the foot and closes above",
     [](LoopRig &r) { r.move({9, 475}); r.notePanel(); r.openPanel(); r.noteCaption(); r.move({9, 269}); r.notePanel();
                      r.move({9, 268}); r.notePanel(); },
     {"closed", "Inventory", "items", "closed"}},
    {"the panel opens over a mouse that rests at the foot as the room begins",
     [](LoopRig &r) { r.system.warpMouse(kFoot.x, kFoot.y); r.notePanel(); }, {"items"}},
    {"without an inventory the verbs open alone",
     [](LoopRig &r) { r.scene.hasInventory = false; r.openPanel(); r.move({9, 415}); r.notePanel(); r.move({9, 414}); r.notePanel(); },
     {"verbs", "closed"}},
    {"Escape and the right button close the panel, also while the mouse stays at the foot",
     [](LoopRig &r) { r.openPanel(); r.script.key(Common::kKeyEscape); r.move({9, 479}); r.notePanel();
                      r.move(FakeScene::kWall); r.openPanel(); r.rightClick(place(5)); r.notePanel(); },
     {"closed", "closed"}},
    {"uses an item in the room",
     [](LoopRig &r) { r.openPanel(); r.move(place(0)); r.noteCaption(); r.click(place(0)); r.move(FakeScene::kLamp);
                      r.noteCaption(); r.click(FakeScene::kLamp); r.click(FakeScene::kLamp); },
     {"Use thing70", "Use thing70 with lamp", "room verb 5 item 1 mode 1 first 70", "room verb 1 item 1"}},
    {"gives an item",
     [](LoopRig &r) { r.pick(cell(kGive)); r.click(place(1)); r.noteCaption(); r.click(FakeScene::kWall); },
     {"Give thing71 to", "room verb 8 item 2 mode 2 first 71"}},
    {"combines two items", [](LoopRig &r) { r.pick(place(0)); r.click(place(1)); r.notePanel(); },
     {"inventory verb 5 item 71 mode 1 first 70 handler 305", "closed"}},
    {"a pair without a number waits on", [](LoopRig &r) { r.pick(place(1)); r.click(place(0)); r.noteCaption(); },
     {"Use thing71 with thing70"}},
    {"the same item or a verb drops the relation",
     [](LoopRig &r) { r.pick(place(0)); r.click(place(0)); r.click(FakeScene::kWall);
                      r.pick(place(0)); r.click(cell(kUse)); r.click(FakeScene::kWall); },
     {"room verb 1 item 2", "room verb 5 item 2"}},
    {"an item that is used up meanwhile ends its relation",
     [](LoopRig &r) { r.pick(place(0)); r.script.call([&r] { r.state.removeInventoryItem(kOwnerDuz, 70); });
                      r.click(FakeScene::kWall); },
     {"room verb 1 item 2"}},
    {"right button looks at an item", [](LoopRig &r) { r.pick(place(0)); r.rightClick(place(1)); },
     {"inventory verb 4 item 71 handler 230"}},
    {"a blocked scene keeps the panel", [](LoopRig &r) { r.scene.blocked = true; r.openPanel(); r.rightClick(place(0)); r.notePanel(); },
     {"items"}},
    {"Escape opens the options", [](LoopRig &r) { r.script.key(Common::kKeyEscape).key(Common::kKeyEscape); },
     {"options", "palette"}},
    {"a double click that closes them does nothing else",
     [](LoopRig &r) { r.script.key(Common::kKeyEscape); r.click({500, 65}); r.clickWithoutReading(FakeScene::kWall); },
     {"options", "palette"}},
    {"a held Escape does not", [](LoopRig &r) { r.script.send({Common::EventType::kKeyDown, Common::kKeyEscape, true}); },
     {}},
    {"the host's menu", [](LoopRig &r) { r.script.send({Common::EventType::kMainMenu}); }, {"palette"}},
};
// clang-format on

TEST(GameplayLoop, TurnsInputIntoCallsOfTheScene) {
  for (const auto &row : kPlays) {
    LoopRig rig;
    row.play(rig);
    rig.run();
    EXPECT_EQ(rig.scene.log, row.expected) << row.name;
  }
}

TEST(GameplayLoop, TellsWhereInTheSceneAClickFell) {
  LoopRig rig;
  rig.click({50, 40});
  rig.run();
  EXPECT_EQ(rig.scene.lastClick.screenX, 50);
  EXPECT_EQ(rig.scene.lastClick.sceneX, 150);
  EXPECT_EQ(rig.scene.lastClick.sceneY, 40);
  EXPECT_EQ(rig.scene.lastClick.requestedStrip, kLook);
}

TEST(GameplayLoop, ScrollsAFullInventoryByColumns) {
  LoopRig rig;
  for (uint8 item = 1; item <= kLastInventoryItem; ++item) rig.hold({item});
  rig.state.setWord(kMoney, 35);
  const auto expectList = [&](const char *first, const char *last, bool up, bool down) {
    rig.script.wait(20).call([=, &panel = rig.scene.panel] {
      EXPECT_EQ(panel.itemNames.front(), first);
      EXPECT_EQ(panel.itemNames.back(), last);
      EXPECT_EQ(panel.canScrollUp, up);
      EXPECT_EQ(panel.canScrollDown, down);
    });
  };

  rig.pick(Layout::kArrowDown.center());
  expectList("thing105", "thing120", true, false);
  for (int clicks = 0; clicks < 14; ++clicks) rig.click(Layout::kArrowUp.center());
  expectList("thing70", "thing14", false, true);
  for (int clicks = 0; clicks < 5; ++clicks) rig.click(Layout::kArrowDown.center());
  expectList("thing39", "thing54", true, true);
  rig.script.call([&] { EXPECT_EQ(rig.scene.panel.itemNames[2], "thing41 (35)"); });
  rig.script.call([&] { rig.state.removeInventoryItem(kOwnerDuz, 120); });
  expectList("thing105", "", true, false);
  rig.run();
}

TEST(GameplayLoop, AsksForNoNamesWhileTheCursorRests) {
  LoopRig rig;
  uint32 asked = 0;
  rig.pick(place(0));
  rig.script.wait(20).call([&] { asked = rig.scene.namesAsked; }).wait(1000);
  rig.run();
  EXPECT_EQ(rig.scene.namesAsked, asked);
  EXPECT_NEAR(rig.scene.millis, 10 * rig.scene.frames, 10);
}

TEST(GameplayLoop, TimeOfActionsAndMenusIsNotPlayedTwice) {
  const struct {
    const char *name;
    void (*play)(LoopRig &);
  } kCases[] = {
      {"a click's action",
       [](LoopRig &r) {
         r.scene.clickTakes = 1000;
         r.click(FakeScene::kLamp);
       }},
      {"the action at the end of a walk", [](LoopRig &r) { r.scene.arrivalTakes = 1000; }},
      {"the options", [](LoopRig &r) { r.script.key(Common::kKeyEscape).wait(1000).key(Common::kKeyEscape); }},
  };
  for (const auto &c : kCases) {
    LoopRig rig;
    c.play(rig);
    rig.script.wait(1500);
    rig.run();
    EXPECT_GT(rig.scene.frames, 50u) << c.name;
    EXPECT_NEAR(rig.scene.millis, 10 * rig.scene.frames, 10) << c.name;
  }
}

TEST(SliceClock, StandsStillWhileADialogIsOpen) {
  InterfaceRig rig;
  SliceClock clock;
  {
    const PauseToken dialog = rig.engine.pauseEngine();
    rig.system.delay(1000);
  }
  EXPECT_EQ(clock.lap(), 0u);
  EXPECT_EQ(clock.elapsed(), 0u);
}

TEST(GameplayLoop, ShowsNothingOfASceneThatIsLeftAlready) {
  LoopRig rig;
  rig.scene.leaving = true;
  EXPECT_TRUE(GameplayLoop(rig.engine, rig.scene).run());
  EXPECT_EQ(rig.scene.frames, 0u);
}

TEST(GameplayLoop, EndsWithAQuitOrALoad) {
  for (const Ending ending : kEndings) {
    LoopRig rig;
    rig.openPanel();
    rig.script.call([&] { EXPECT_TRUE(rig.system.isMouseVisible()); });
    rig.end(ending);
    EXPECT_TRUE(GameplayLoop(rig.engine, rig.scene).run());
    EXPECT_EQ(rig.engine.isSceneRestartRequested(), ending == Ending::kLoad);
    EXPECT_FALSE(rig.engine.canSave());
    EXPECT_FALSE(rig.system.isMouseVisible());
  }
}

}  // namespace
}  // namespace Kestravel
