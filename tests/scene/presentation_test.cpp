/*
 * Drives a presentation scene and chapter cards on a simulated clock, with small made-up archives
 * as their data. Tests queue keys and checks in game.script() and then call a blocking step such
 * as delay(), playSprite() or speakCue(), during which the queued entries run; results are read
 * from pixels, palette reds and elapsed time. Enter brings the step in progress to its finished
 * state, while Escape stays in force for the scene, so a test that goes on after it calls
 * newScene().
 */
#include <gtest/gtest.h>

#include "scene/presentation/chapter_card.h"
#include "tests/support/first_game.h"
#include "tests/support/screen_probe.h"

namespace Kestravel {
namespace {

using namespace ScreenProbe;

constexpr uint8 kGround = 100, kSubtitle = 251;
constexpr StripSprite kDot(2, 10);
constexpr SceneSpeechCue kTwoSilentRows = {.textRecord = 5, .lineCount = 2};

// A loaded scene: a picture of one colour, a palette of 40 and a sprite of one pixel at (10, 10).
class Presentation : public testing::Test {
protected:
  struct Scene final : PresentationScene {
    using PresentationScene::PresentationScene;
    bool play() override { return true; }
  };

  void SetUp() override {
    game.data().setChunk("RESOURCE.I15", 0, Bytes(kSceneBytes, kGround));
    game.data().setChunk("RESOURCE.I15", 1, Bytes(kPaletteBytes, 40));
    // Frame n of this strip sets its pixel to n + 1, so a pixel of 10 means that the last of the
    // ten frames is showing.
    game.data().setChunk("RESOURCE.I15", 2, countingStrip(10, {10, 10}));
    game.data().set("RESOURCE.M09", soundBankOf(100, {{11, Bytes(50'000)}, {13, Bytes(50'000)}}));
    newScene();
  }

  void newScene() {
    scene.emplace(game.prepare(), "test scene");
    ASSERT_TRUE(scene->loadArchive({"RESOURCE.I15", 2, 0, 1, 2, 2}));
    ASSERT_TRUE(scene->text().loadStaticSpeech(kTextArchive, "test scene", kDuzStaticRowSet, kDuzStaticCueOffset));
  }

  uint32 timed(const std::function<void()> &run) {
    const uint32 start = game.system().millis();
    run();
    return game.system().millis() - start;
  }

  FirstGame game;
  std::optional<Scene> scene;
};

TEST_F(Presentation, EnterEndsOneWaitAndEscapeAllOfThem) {
  EXPECT_EQ(timed([&] { EXPECT_FALSE(scene->delay(25)); }), 25u);

  // A repeated key-down is ignored, so an Escape still held from before does not end the wait.
  const Common::Event held = {.type = Common::EventType::kKeyDown, .key = Common::kKeyEscape, .kbdRepeat = true};
  game.system().getEventManager().pushEvent(held);
  EXPECT_EQ(timed([&] { EXPECT_FALSE(scene->delay(100)); }), 100u);

  game.script().key(Common::kKeyEscape);
  // With false as second argument the wait runs to its end, and the key is used up: the later wait
  // of 200 ms is not cut short by this Escape.
  EXPECT_EQ(timed([&] { EXPECT_FALSE(scene->delay(100, false)); }), 100u);

  game.script().wait(50).key(Common::kKeyReturn);
  EXPECT_LT(timed([&] { EXPECT_TRUE(scene->delay(1000)); }), 100u);
  EXPECT_EQ(timed([&] { EXPECT_FALSE(scene->delay(200)); }), 200u);

  game.script().key(Common::kKeyEscape);
  EXPECT_TRUE(scene->delay(1000));
  // Once Escape has ended a wait, even one that keys cannot end takes no time.
  EXPECT_EQ(timed([&] { EXPECT_TRUE(scene->delay(1000, false)); }), 0u);
}

TEST_F(Presentation, TheLastSoundHasHalfASecondToEnd) {
  // At 11025 bytes a second these last 300 ms and one second, and the second is waited for no
  // longer than 500 ms.
  game.data().set("RESOURCE.S09", soundBankOf(1000, {{1, Bytes(11025 * 3 / 10)}, {2, Bytes(11025)}}));
  for (const auto &[sample, millis] : {std::pair(1, 300), {2, 500}}) {
    scene->sound().playSample(sample);
    EXPECT_NEAR(timed([&] { EXPECT_TRUE(scene->finishSound()); }), millis, 10);
  }
}

TEST_F(Presentation, OfTheSoundsThatEnterSkipsOnlyLoopsAreHeard) {
  AnimationFrameRange range(10, 30);
  game.script().wait(60).key(Common::kKeyReturn);
  // Enter comes at 60 ms, before these sounds are due. The one-shot at frame 5 takes the channel
  // from the loop at 4 but is not heard itself, so that channel ends silent; the loop at 6 has
  // channel 2 to itself.
  scene->playSprite(kDot, range.loopingSoundAt(4, 2).soundAt(5, 1).loopingSoundAt(6, 2, 100, 2));
  EXPECT_FALSE(scene->sound().isPlaying());
  EXPECT_TRUE(scene->sound(2).isPlaying());
}

TEST_F(Presentation, EnterLeavesNoStepHalfDoneAndAfterEscapeNoneShowsAnything) {
  const struct {
    const char *name;
    std::function<bool()> run;
    uint32 millis;
    std::function<bool()> isDone;
  } steps[] = {
      {"sprite", [&] { return scene->playSprite(kDot, AnimationFrameRange(10, 30)); }, 300,
       [] { return pixel(10, 10) == 10; }},
      {"fade", [&] { return scene->fade(PaletteFade(PaletteFade::kFromBlack, scene->basePalette()), 20); }, 440,
       [] { return red(kGround) == 40; }},
      {"reveal", [&] { return scene->revealPicture(); }, 180, [] { return red(kGround) == 40 && boxOf(0).isEmpty(); }},
      {"hide", [&] { return scene->hidePicture(50); }, 600, [] { return boxOf(kGround).isEmpty(); }},
  };
  for (const auto &step : steps) {
    SCOPED_TRACE(step.name);
    // The timed run leaves its scene finished, so the runs with Enter and Escape need new ones.
    newScene();
    EXPECT_EQ(timed([&] { EXPECT_TRUE(step.run()); }), step.millis);
    EXPECT_TRUE(step.isDone());

    newScene();
    game.script().wait(60).call([&] { EXPECT_FALSE(step.isDone()); }).key(Common::kKeyReturn);
    EXPECT_LT(timed([&] { EXPECT_TRUE(step.run()); }), 100u);
    EXPECT_TRUE(step.isDone());

    newScene();
    game.script().wait(60).key(Common::kKeyEscape);
    EXPECT_FALSE(step.run());
    EXPECT_FALSE(step.isDone());
    const uint32 frames = game.system().framesShown;
    // The scene still counts as ended by Escape, so the same step fails again without presenting a
    // frame.
    EXPECT_FALSE(step.run());
    EXPECT_EQ(game.system().framesShown, frames);
  }
}

TEST_F(Presentation, TheCurtainOpensFromTheMiddleOfTheView) {
  scene->setView({200, 0});
  // The box is 240 by 80 pixels around (320, 240); the view's offset of 200 does not move that
  // middle.
  game.script().wait(75).call([] { EXPECT_EQ(boxOf(kGround), Common::Rect(200, 200, 440, 280)); });
  scene->revealPicture(50);
  EXPECT_TRUE(game.script().finished());
}

TEST_F(Presentation, ARowLastsAsItsVoiceOrItsTextDoes) {
  // A voice of 2 bytes is held for 750 ms, one of 44100 bytes lasts 2000 at 22050 bytes a second,
  // and a cue of two rows plays them in turn: 2750. With silentMillis at 100, a silent row lasts
  // 1100 ms when its text is shown and just 100 when it is not.
  const struct {
    const char *name;
    SceneSpeechCue cue;
    SubtitleStyle style;
    uint32 millis;
  } cases[] = {
      {"missing", {}, {}, 0},
      {"short voice", {5, 0, 5}, {}, 750},
      {"long voice", {5, 1, 6}, {}, 2000},
      {"voices in a row", {5, 2, 5}, {}, 2750},
      {"silent, with a gap", kTwoSilentRows, {.at = {}, .gapMillis = 375}, 2775},
      {"by its lines", {5}, {.at = {}, .silentMillis = 100}, 1100},
      {"not shown", {5}, {.at = {}, .silentMillis = 100, .shown = false}, 100},
  };
  game.data().set(kSpeechArchive, soundBankOf(4000, {{5, Bytes(2)}, {6, Bytes(44100)}}));
  for (const auto &c : cases) {
    uint32 ticked = 0;
    const uint32 millis = timed([&] { scene->speakCue(c.cue, c.style, [&](uint32 ms) { ticked += ms; }); });
    EXPECT_NEAR(millis, c.millis, 10) << c.name;
    EXPECT_EQ(ticked, millis) << c.name;
  }
}

TEST_F(Presentation, SubtitlesStandAtTheirPointAndEnterGoesToTheNextRow) {
  game.script().wait(100).call([&] {
    EXPECT_EQ(scene->voice().subtitle().lines, Common::Array<Common::String>{"Remark 4/0"});
    EXPECT_NEAR(boxOf(kSubtitle).center().x, 200, 5);
    EXPECT_NEAR(boxOf(kSubtitle).bottom, 290, 10);
    EXPECT_EQ(red(kSubtitle), 20);
  });
  game.script().key(Common::kKeySpace).wait(20).call([&] {
    EXPECT_EQ(scene->voice().subtitle().lines, Common::Array<Common::String>{"Remark 5/0"});
  });
  EXPECT_TRUE(scene->speakCue(kTwoSilentRows, {.at = {200, 300}, .colour = {20, 0, 0}}));
  EXPECT_TRUE(game.script().finished());
  EXPECT_TRUE(boxOf(kSubtitle).isEmpty());

  game.script().wait(100).call([] {
    EXPECT_NEAR(boxOf(kSubtitle).top, 305, 5);
    EXPECT_EQ(red(kSubtitle), 20);
  });
  // An empty colour leaves the one set before, so red is still 20; text that is not anchored
  // starts below the point instead of ending above it.
  scene->speakCue({5}, {.at = {200, 300}, .colour = {}, .anchored = false});
}

TEST_F(Presentation, SpeechOnlyLeavesTheSubtitlesOfSilentRows) {
  game.data().set("RESOURCE.004", soundBankOf(4000, {{1, Bytes(22050)}}));
  game.state().flag(kTextMode) = kSpeechOnly;
  game.state().flag(kTextSpeed) = 0;
  for (const bool voiced : {true, false}) {
    game.script().wait(100).call([=] {
      EXPECT_EQ(boxOf(kSubtitle).isEmpty(), voiced);
      EXPECT_EQ(red(kSubtitle), voiced ? 0 : 63);
    });
    // The bool serves as voice number: 1 is the sample of one second, 0 makes the row silent, and
    // its text then shows even in this mode.
    EXPECT_NEAR(timed([&] { scene->speakCue({5, 1, voiced}, {.at = {200, 300}}); }), voiced ? 1000 : 3600, 20);
  }
}

TEST_F(Presentation, LayersAndClipsAreDrawnOverThePictureUntilItIsRestored) {
  Frames clip(2, {30, 30, Graphics::PixelFormat::createFormatCLUT8()});
  clip[1].fillRect({20, 20, 21, 21}, 77);
  game.data().setChunk("RESOURCE.I15", 3, deltaClip(clip));
  ASSERT_TRUE(scene->loadArchive({"RESOURCE.I15", 3, 0, 1, 2, 3}));
  const auto shown = [&] {
    scene->presentFrame();
    return std::pair(pixel(10, 10), pixel(20, 20));
  };

  scene->tracks().addRange(scene->layers().addLayer({.chunk = 2, .frames = 10}), 100, 3, 9);
  // 250 ms hold two whole steps of 100, from frame 3 to frame 5, whose pixel is 6.
  scene->tracks().advance(250, scene->randomSource());
  // The layer is in the background stratum, so this call leaves its pixel out.
  scene->drawLayerStack(SceneAnimationStratum::kForeground);
  scene->drawClipFrameDelta(3, 2, 1);
  EXPECT_EQ(shown(), std::pair(+kGround, 77));
  scene->restorePicture();
  scene->drawLayerStack(SceneAnimationStratum::kBackground);
  EXPECT_EQ(shown(), std::pair(6, +kGround));
}

TEST_F(Presentation, EveryWayOfPaintingIsShownAndRestored) {
  const auto fill = [](IndexedSurfaceBuffer &buffer, byte colour) {
    buffer.surface().fillRect({30, 30, 40, 40}, colour);
  };
  // The steps build on each other. The line of colour 7 painted through paintIn() is clipped to
  // columns 50 and 51 and survives restorePicture(), so with the view at (50, 50) it shows at (1,
  // 0) but not at (2, 0). savePicture() comes before the fill with 8, so that restoring removes
  // that fill. Rows with an empty change look at another point of the same frame.
  const struct {
    std::function<void()> change;
    Common::Point at;
    uint32 colour;
  } steps[] = {
      {[&] { scene->draw(kDot, 1, 100); }, {10, 110}, 2},
      {[&] { scene->draw(kDot, 2); }, {10, 10}, 3},
      {[&] { scene->restorePicture(); }, {10, 110}, kGround},
      {[&] {
         scene->picture().paintIn({50, 50, 52, 51}).fill(0, 50, 640, 7);
       },
       {51, 50},
       7},
      {[&] { scene->savePicture(), fill(scene->framebuffer(), 8); }, {30, 30}, 8},
      {[&] { scene->restorePicture(); }, {30, 30}, kGround},
      {[&] { fill(scene->savedFramebuffer(), 9), scene->restorePicture(); }, {30, 30}, 9},
      {[&] {
         scene->setView({50, 50});
       },
       {1, 0},
       7},
      {[] {}, {2, 0}, kGround},
      {[] {}, {0, 430}, 0},
      {[&] {
         scene->picture().paintIn({60, 60, 61, 61}).fill(60, 60, 1, 5);
       },
       {10, 10},
       5},
  };
  scene->presentFrame();
  for (const auto &step : steps) {
    step.change();
    scene->presentFrame();
    EXPECT_EQ(pixel(step.at.x, step.at.y), step.colour) << &step - steps;
  }
}

TEST_F(Presentation, TheIntroMusicOutlivesTheSceneButNotEscape) {
  for (bool escape : {false, true}) {
    newScene();
    game.engine().introMusic().playIntroMusic();
    scene->music().playMusicCue(11);
    scene->playSprite(kDot, AnimationFrameRange(2, 30).loopingSoundAt(1, 12, 100, 2));
    EXPECT_TRUE(scene->sound(2).isPlaying());

    if (escape) game.script().key(Common::kKeyEscape);
    scene->delay(50);
    EXPECT_NE(scene->sound(2).isPlaying(), escape);
    // Leaving ends the scene's own sound and music; the intro music belongs to the engine and
    // plays on unless Escape was pressed.
    scene->leaveTo(9090);
    EXPECT_FALSE(scene->sound(2).isPlaying() || scene->music().isPlaying());
    EXPECT_NE(game.engine().introMusic().isPlaying(), escape);
  }
}

struct CountingCard final : ChapterIntroScene {
  CountingCard(KestravelEngine &engine, CardPace pace)
      : ChapterIntroScene(engine, "test card", {.sceneId = 4000, .windowX = 104, .nextState = 4010}), pace(pace) {}

  // Palette entries have three bytes, red first. The change must already be on screen when
  // runPresentation() begins.
  void adjustPaletteAfterLoad() override { basePalette()[3 * kGround] = 33; }
  void runPresentation() override {
    EXPECT_EQ(red(kGround), 33);
    runCard(
        pace, [this](uint8 step) { EXPECT_EQ(step, ++steps); }, [this](uint32 ms) { millis += ms; });
    firstPixel = pixel(0, 0);
  }

  CardPace pace;
  unsigned steps = 0, millis = 0, firstPixel = 0;
};

TEST(TitleCard, RunsEveryStepAndEndsWithAWholeSecond) {
  // Five steps of 60 ms have four pauses, 240 ms: a last number of 0 ends the card there, while 2
  // fills it up to 2000. 255 steps of 3 ms take 762, filled up to 1000, and 255 is also the
  // highest number a uint8 step can hold.
  const struct {
    CardPace pace;
    uint32 millis;
  } cases[] = {{{1, 75, 5}, 2000}, {{0, 3, 255}, 1000}, {{0, 60, 5, 2}, 2000}, {{0, 60, 5, 0}, 240}};
  for (const auto &c : cases) {
    FirstGame game;
    // The window starts at column 104, so byte 104 of the picture, its last, is the first pixel on
    // screen.
    Bytes picture(105);
    picture.back() = kGround;
    game.data().setChunk("RESOURCE.D00", 0, picture);
    CountingCard card(game.prepare(), c.pace);
    ASSERT_TRUE(game.play(card));
    EXPECT_EQ(card.steps, c.pace.lastStep);
    EXPECT_EQ(card.millis, c.millis);
    EXPECT_EQ(card.firstPixel, kGround);
  }
}

TEST(TitleCard, HandsTheGameToDuzAndEquipsHimOnce) {
  FirstGame game;
  game.beginAs(kOwnerZuz);
  // Escape ends the card before its first step, yet the change of character and the equipment must
  // still come about.
  const auto visit = [&] {
    game.script().key(Common::kKeyEscape);
    CountingCard card(game.prepare(), {0, 60, 5});
    EXPECT_TRUE(game.play(card));
    EXPECT_EQ(card.steps, 0u);
  };
  visit();
  GameplayState &state = game.state();
  EXPECT_EQ(state.activeCharacter, kOwnerDuz);
  EXPECT_EQ(state.audioChapter, 4);
  EXPECT_EQ(state.musicCue, 11);
  EXPECT_EQ(state.inventories[kOwnerDuz].count, 3);

  state.removeInventoryItem(kOwnerDuz, state.inventories[kOwnerDuz].slots[1]);
  visit();
  EXPECT_EQ(state.inventories[kOwnerDuz].count, 2);
}

}  // namespace
}  // namespace Kestravel
