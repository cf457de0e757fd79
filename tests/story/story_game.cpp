#include "tests/story/story_game.h"

#include "core/boot.h"
#include "interface/dialogue_menu.h"
#include "interface/style.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_room.h"

namespace Kestravel {
namespace {

constexpr uint16 kFirstCutscene = 9000;
constexpr uint16 kDoesNothing = 1;  // a handler of every room

constexpr ADGameDescription kEditions[] = {
    FirstGame::kEnglish,
    {"kestravel", kFirstEditionExtra, Common::Language::kEnglish, Common::Platform::kWindows, 0},
    FirstGame::kDemo,
    FirstGame::kSpanishDosDemo,
    FirstGame::kItalianDemo,
};

SceneFactory factoryOf(uint16 stateWord) {
  for (const OpeningScene &scene : openingScenes())
    if (scene.number == stateWord) return scene.create;
  if (const SceneDefinition *scene = findSceneDefinition(stateWord)) return scene->create;
  throw std::runtime_error(Common::format("No scene has state %u", stateWord));
}

// The sample texts read "Line 3/1" and "Remark 45/0".
Common::String shortForm(const Common::String &text) {
  return (text.starts_with("Line") ? "" : "s") + text.substr(text.find(' ') + 1);
}

int variantOf(const DialogueMenuLine &line) { return std::stoi(line.text.substr(line.text.find('/') + 1)); }

}  // namespace

StoryGame::StoryGame(uint16 stateWord, Edition edition) : FirstGame(kEditions[int(edition)]), _stateWord(stateWord) {
  initializeNewGameState(state(), engine().isDemo());
  if (stateWord >= kFirstCutscene) return;
  beginAs(stateWord / 1000 == 7 ? kOwnerZuz : kOwnerDuz);
  if (engine().isDemo()) state().addInventoryItem(kOwnerDuz, DuzItem::kSuitcase);
}

void StoryGame::given(const Common::Array<Fact> &facts) {
  establish(facts, state());
  for (const Fact &fact : facts)
    if (fact.kind == Fact::kRestored) config().setBool("restored_content", fact.value);
}

void StoryGame::putSpotInRegion(uint8 spot, uint8 region) {
  const PlayableSceneConfig config = FirstSample::playableConfig(_stateWord).value();
  Bytes table = SampleRoom(config).maskTable();
  table[1 + spot] = region;
  data().setChunk(sceneArchiveName(config.sceneId), config.maskTableChunk, table);
}

// ---- Playing

bool StoryGame::play() {
  state().mainFlowState = _stateWord;
  _scene = factoryOf(_stateWord)(prepare());
  _startedAt = system().millis();
  return FirstGame::play(*_scene);
}

void StoryGame::visit() {
  stop();
  EXPECT_TRUE(play());
  EXPECT_TRUE(script().finished());
}

uint32 StoryGame::millisToPlay() {
  EXPECT_TRUE(play());
  return system().millis() - _startedAt;
}

void StoryGame::boot() {
  config().setForThisRun("boot_param", std::to_string(_stateWord));
  script().quit();
  _startedAt = system().millis();
  EXPECT_EQ(run().code, Common::Error::kNoError);
  EXPECT_TRUE(script().finished());
}

// ---- Acting

HostScript &StoryGame::arrive() {
  script().skipping(true);
  return untilIdle().skipping(false).call([this] {
    if (!menu()) return;
    script().key(Common::kKeyEscape);
    arrive();
  });
}

HostScript &StoryGame::act(uint16 handler, uint8 clicked, uint8 used) {
  return untilIdle().call([=, this] {
    const SceneActorPose pose = room().actorPose();
    pointAt(clicked, used);
    room().startPlayerDirectedActorPath(pose, 0, handler);
  });
}

// A room learns of the two items only from a click, so it gets one that does nothing.
void StoryGame::pointAt(uint8 clicked, uint8 used) {
  if (!clicked && !used) return;
  if (!clicked) return room().PlayableScene::handleInventoryItemClick({.item = used, .handler = kDoesNothing});

  SceneHotspotTable &spots = room().hotspots();
  const SceneHotspotTable real = spots;
  spots.addOverrideRectHotspot(clicked, {0, 0, kSceneWidth, kSceneHeight});
  spots.setVerbActionHandlerByGlobalRecordIndex(clicked * kVerbCount + kUse, kDoesNothing);
  spots.setRelationActionHandler(used, clicked, kUseWith, kDoesNothing);
  room().PlayableScene::handleLeftClick({.strip = kUse, .relationMode = kUseWith, .relationItem = used});
  spots = real;
}

// ---- Watching

HostScript &StoryGame::at(uint32 ms, std::function<void()> check) {
  return script().until([=, this] { return system().millis() >= _startedAt + ms; }).call([=] {
    SCOPED_TRACE(ms);
    check();
  });
}

HostScript &StoryGame::watch(Common::Array<uint8> picks) {
  script().until([this] {
    listen();
    if (escapes && !engine().cursor().isInteractiveMode()) pressEscape();
    return hasTurn();
  });
  return script().call([picks, this]() mutable {
    if (!menu()) return;
    choose(picks);
    watch(picks);
  });
}

bool StoryGame::hasTurn() {
  if (!engine().cursor().isInteractiveMode()) return false;
  return !currentRoom() || !(room().actor().playerDirected() || room().speech().secondary.active());
}

void StoryGame::listen() {
  if (currentRoom()) {
    hear(_actorsLine, room().speech().secondary.overlay());
    hear(_othersLine, room().speech().primary.overlay());
  }
  if (auto *watched = dynamic_cast<PresentationScene *>(currentScene())) hear(_othersLine, watched->voice().subtitle());
}

void StoryGame::hear(Common::String &last, const SpeechOverlay &subtitle) {
  const Common::String text = subtitle.shown() ? subtitle.lines[0] : "";
  if (std::exchange(last, text) != text && !text.empty()) note(shortForm(text));
}

void StoryGame::pressEscape() {
  if (!system().getEventManager().isCalm()) return;
  if (std::exchange(_escapedAt, system().millis()) == system().millis()) return;
  system().getEventManager().pushEvent({Common::EventType::kKeyDown, Common::kKeyEscape});
}

void StoryGame::choose(Common::Array<uint8> &picks) {
  const auto &lines = menu()->lines;
  Common::String choices;
  for (const DialogueMenuLine &line : lines) choices += Common::format(" %d", variantOf(line));
  note('[' + choices.substr(1) + ']');

  const auto line = picks.empty() ? lines.end() : std::ranges::find(lines, picks.front(), variantOf);
  if (line == lines.end()) return void(script().key(Common::kKeyEscape));
  picks.erase(picks.begin());
  ++picked;
  const Common::Point point = Layout::dialogueLine(line - lines.begin(), lines.size()).center();
  script().click(point.x, point.y);
}

// ---- Saving

HostScript &StoryGame::save() {
  player.untilTurn().call([this] {  // what a load assumes indoors, and once the seal is found
    room().setFlag(kJosephGreetingDone);
    if (room().flag(kSealState)) state().arrangeSolvedMural();
  });
  return script().key(Common::kKeyF5).answer({GUI::Answer::kSave, kSaveSlot}).call([this] {
    _saved = std::make_unique<GameplayState>(state());
    _savedPose = room().actorPose();
    _savedView = room().viewportXOffset();
  });
}

HostScript &StoryGame::loadAndCompare() {
  script().key(Common::kKeyF5).answer({GUI::Answer::kLoad, kSaveSlot});
  script().until([this] { return !engine().isSceneRestartRequested(); });
  return untilIdle().call([this] {
    EXPECT_EQ(room().actorPose(), _savedPose);
    EXPECT_EQ(room().viewportXOffset(), _savedView);
    EXPECT_EQ(menu(), nullptr);
    for (StoryFlag unsaved : {kInventoryTablesLoaded, kInventoryChanged}) _saved->flag(unsaved) = state().flag(unsaved);
    expectStory(*_saved, {}, state());
    EXPECT_TRUE(state() == *_saved);
  });
}

// ---- The sample room

Common::Point StoryGame::pointOn(uint8 spot) { return SampleRoom(room().config()).box(spot).center(); }

int StoryGame::itemOn(uint8 spot) {
  const Common::Point point = pointOn(spot);
  return room().hotspots().resolveItemAt(room().savedFramebuffer(), point.x, point.y, 0, 0);
}

bool StoryGame::isFloor(uint8 spot) {
  const Common::Point point = pointOn(spot);
  return room().surfaces().isWalkable(point.x, point.y);
}

}  // namespace Kestravel
