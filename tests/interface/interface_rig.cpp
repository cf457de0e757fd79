#include "tests/interface/interface_rig.h"

namespace Kestravel {

FakeScene::FakeScene() : mask(1024, 60, Graphics::PixelFormat::createFormatCLUT8()) {
  table.load(Bytes(512), Bytes(14678), {});
  table.addOverrideRectHotspot(1, {100, 0, 200, 60});
  table.setItemName(1, " lamp");
  table.setItemDefaultStrip(1, kLook);
  table.addOverrideRectHotspot(2, {200, 0, 300, 60});
  table.setItemName(2, "wall");
}

void FakeScene::advanceGameplayLoop(uint32 ms) {
  millis += ms;
  OSystem::current().delay(std::exchange(arrivalTakes, 0));
}

void FakeScene::presentGameplayFrame(const SceneHoverCaption &shownCaption, const GameplayPanelState &shownPanel) {
  caption = shownCaption;
  panel = shownPanel;
  ++frames;
}

Common::String FakeScene::inventoryItemName(uint8, uint8 item) const {
  ++namesAsked;
  return Common::format(" thing%u", item);
}

void FakeScene::beginSharedInventorySpeechLine(uint16 text, uint8 variant) {
  log.push_back(Common::format("say %u/%u", text, variant));
}

bool FakeScene::show(const Common::String &what) {
  if (hasMedia) log.push_back(what);
  return hasMedia;
}

void FakeScene::note(const char *where, const GameplayLoopCursorState &click) {
  lastClick = click;
  OSystem::current().delay(clickTakes);
  Common::String line = Common::format("%s verb %u item %u", where, click.strip, click.item);
  if (click.relationActive()) line += Common::format(" mode %u first %u", click.relationMode, click.relationItem);
  if (click.fromInventory) line += Common::format(" handler %u", click.handler);
  log.push_back(line);
}

void InterfaceRig::hold(std::initializer_list<uint8> items) {
  for (const uint8 item : items) state.addInventoryItem(state.inventoryOwner(), item);
}

void InterfaceRig::end(Ending ending) {
  if (ending == Ending::kQuit) script.quit();
  if (ending == Ending::kReturnToLauncher) script.send({Common::EventType::kReturnToLauncher});
  if (ending != Ending::kLoad) return;
  engine.setCanSave(true);
  EXPECT_EQ(engine.saveGameState(1, "").code, Common::Error::kNoError);
  engine.setCanSave(false);
  script.answer({GUI::Answer::kLoad, 1}).send({Common::EventType::kMainMenu});
}

}  // namespace Kestravel
