// What a descriptor's tables do, on a made-up room that stands in for 6090.
#include <gmock/gmock.h>

#include <set>

#include "tests/support/room_bench.h"
#include "tests/support/sample_second_rooms.h"
#include "tests/support/screen_probe.h"
#include "tests/support/velmora_formats.h"

namespace Kestravel::Velmora {
namespace {

using Common::Point;
using testing::ElementsAre;
using testing::IsEmpty;

// Each picture is a bar in the colour of its chunk's number.
constexpr Clip kLoop{10, 1}, kUnder{11, 1}, kMain{12, 1}, kOver{13, 1};
// These chunk numbers also serve as colours, so a pixel tells which picture it came from. kAction
// is a colour alone, since its picture lies in RESOURCE.000.
constexpr uint16 kForeground = 14, kParallax = 15, kPatch = 16, kCloseUp = 17, kAction = 18, kWallMask = 19;
// 20 is taken by the second chunk of kWallMask.
constexpr uint16 kPatchOnClips = 21;
constexpr uint16 kBackground = 0x5252, kActor = 0xFFFF;
constexpr RoomExit kToStreet{.room = Place::kMainStreet, .point = {10, 20}, .door = true};
// This leads to the made-up room itself, so it changes the floor and not the room.
constexpr RoomExit kUpstairs{.room = Place::kDidirsPlace, .point = {1100, 300}, .upper = true};

// clang-format off
const VelmoraRoom kRoom{
    .number = 6090,
    .size = {1200, 600},
    .entry = {612, 500},
    .hotspots = {
        {.id = 1, .walk = {612, 550}, .facing = kRight,
         .look = {kAtOnce, says(7, 1)}, .use = {kWalk, leavesBy(kToStreet)}},
        {.id = 2, .look = saysOneOf(8, {2, 4}), .use = {kAtOnce, leavesBy(kUpstairs)}},
    },
    .itemUses = {{.items = {4, 5}, .on = 2, .use = says(6)},
                 {.items = {kAnyItem}, .on = 2, .use = {kAtOnce, says(7, 1)}}},
    .itemActions = {{24}, {17}},
    .foregrounds = {{kForeground, {.maxY = 520}}},
    .parallax = {{kParallax, 30, 2}},
    .loops = {kLoop},
    .clips = {kUnder, kMain, kOver},
    .ambience = {.mode = Ambience::kOutdoor, .cue = 12, .cues = 2, .first = 11, .street = 50, .streetChannel = 2},
};
// clang-format on

struct MadeUpRoom : OpenRoom {
  using OpenRoom::applyPatch, OpenRoom::paint, OpenRoom::panCamera, OpenRoom::panning, OpenRoom::playActor,
      OpenRoom::rebuild, OpenRoom::showView, OpenRoom::updateMaps, OpenRoom::View;
  using OpenRoom::OpenRoom;

  bool load(uint16 room) override {
    // The tables come from kRoom whatever number is asked for.
    _room = room;
    return loadFiles(kRoom);
  }
  void runCustomEntrySequence() override { entered = true; }

  bool roomAnimationInForeground() const override { return animationInFront; }
  // Lets a test swap the mask. The change takes effect at the next updateMaps() or rebuild().
  uint16 maskChunk() const override { return mask; }

  bool entered = false, animationInFront = false;
  uint16 mask = kRoom.mask;
};

Graphics::ManagedSurface bar(uint16 colour, int width, int height) {
  Graphics::ManagedSurface picture(width, height, Graphics::PixelFormat::createFormatRGB565());
  picture.fillRect(picture.bounds(), colour);
  return picture;
}

void provideRoom(SampleGame &data) {
  SampleGame::Chunks chunks;
  // Fills in a complete plain room first. The assignments below replace single chunks of it, so
  // they have to come after.
  addSampleRoom(chunks, kRoom, SampleGame::Look::kPlain);
  // From the back to the front they get shorter; all cross the actor.
  for (const Clip &clip : {kLoop, kUnder, kMain, kOver})
    chunks[clip.chunk] = stripSprite({bar(clip.chunk, 20, 60 - 10 * (clip.chunk - kLoop.chunk))}, {600, 100});
  chunks[kForeground] = foregroundRuns({{600, 100, 20}});
  chunks[kParallax] = blockList(bar(kParallax, 1, 1), {500, 50});
  chunks[kPatch] = blockList(bar(kPatch, 1, 1), {5, 5});
  chunks[kPatchOnClips] = blockList(bar(kPatchOnClips, 1, 1), {601, 100});
  chunks[kCloseUp] = bar(kCloseUp, 1024, 600).bytes;
  // Shares the first chunk with the room's own mask and differs in the table after it, so a switch
  // to it hides the actor.
  chunks[kWallMask] = chunks[kRoom.mask];
  chunks[kWallMask + 1] = Bytes(VelmoraMask().table.size(), 10);  // all of it lies before the actor
  data.set(kRoom.archiveName(), chunkArchive(chunks, kVelmoraFiller));
  data.setChunk("RESOURCE.000", resident::kActorActions + 1, stripSprite({bar(kAction, 40, 400)}, {236, 50}));
}

class RoomTables : public testing::Test {
protected:
  RoomTables() {
    provideRoom(*bench.data);
    // The state has to be filled before resume(), which builds the room from it. With the camera
    // at 100 the actor at 612 stands in column 512, the middle of the view.
    bench.state.actorX = kRoom.entry.x;
    bench.state.actorY = kRoom.entry.y;
    bench.state.cameraX = 100;
    bench.resume(6090, &createVelmoraRoom<MadeUpRoom>);
  }
  // Makes a warning fail the test that caused it, without a check in its body.
  ~RoomTables() override { EXPECT_THAT(bench.system.warnings, IsEmpty()); }

  MadeUpRoom &room() { return static_cast<MadeUpRoom &>(bench.scene()); }
  // Takes a point of the viewport, while layers() takes a column of the room and subtracts the
  // camera itself.
  uint32 shown(Point point) { return room().picture().getPixel(point.x, point.y + kVelmoraViewport.top); }
  // Down a column beside the actor, or through him.
  Common::Array<uint32> layers(int x) {
    Common::Array<uint32> colours;
    // The clips start at y 100 and end at 130, 140, 150 and 160 from front to back. So 125, 135,
    // 145 and 155 each meet a different one on top, and 165 lies below them. Row 100 is covered by
    // the foreground.
    for (const int y : {100, 125, 135, 145, 155, 165}) colours.push_back(shown({x - room().cameraX(), y}));
    return colours;
  }

  RoomBench bench;
};

TEST_F(RoomTables, LayersAreDrawnInOrderAndMoveWithTheCamera) {
  EXPECT_THAT(layers(612), ElementsAre(kBackground, kActor, kActor, kActor, kActor, kActor));
  // The layer is shifted by 30 and by half the camera against its motion, then moves with the
  // room: 500 + 30 - 50 - 100 = 380.
  EXPECT_EQ(shown({500 + 30 - 100 / 2 - 100, 50}), kParallax);

  room().play(kMain).over(kOver).under(kUnder);
  // Playing a clip hides the actor, so the row below the clips shows the background until
  // showActor() brings him back.
  EXPECT_THAT(layers(612), ElementsAre(kBackground, kOver.chunk, kMain.chunk, kUnder.chunk, kLoop.chunk, kBackground));
  room().play(kMain).showActor();
  EXPECT_EQ(layers(612)[1], kActor);
  EXPECT_EQ(layers(601)[1], kMain.chunk);
  room().animationInFront = true;
  EXPECT_EQ(layers(612)[1], kMain.chunk);
  room().playActor(1, 1);
  EXPECT_EQ(layers(612)[1], kAction);

  // At y 550 he is past the foreground's maxY of 520. It is no longer drawn, and the loop shows on
  // row 100.
  room().walkTo({612, 550});
  bench.settle();
  EXPECT_EQ(layers(601)[0], kLoop.chunk);
}

TEST_F(RoomTables, PaintStaysInTheBackgroundUntilItIsRebuilt) {
  // Row 100 is read because the foreground there shows the background, with whatever has been
  // painted into it, and covers the loop.
  room().paint(kMain, 0);
  EXPECT_EQ(layers(601)[0], kMain.chunk);
  room().rebuild();
  EXPECT_EQ(layers(601)[0], kBackground);
}

TEST_F(RoomTables, TheSamePatchIsPaintedAgainAfterTheBackgroundHasChanged) {
  // The first round has nothing before it; the others paint over the patch or restore the
  // background. In both cases the patch must be drawn anew, though its number is the same as the
  // last one.
  const std::function<void()> changes[] = {[] {}, [&] { room().paint(kMain, 0); }, [&] { room().rebuild(); }};
  for (const auto &change : changes) {
    change();
    room().applyPatch(kPatchOnClips);
    EXPECT_EQ(layers(601)[0], kPatchOnClips);
  }
}

TEST_F(RoomTables, AnotherViewShowsOnlyItsPictureAndTheAnimation) {
  using View = MadeUpRoom::View;
  // Holding one frame keeps the clip on screen through the three views.
  room().hold(kMain, 0);
  for (const auto &[view, chunk, ground] :
       {std::tuple{View::kBlack, 0, 0}, {View::kPicture, kCloseUp, kCloseUp}, {View::kPatch, kPatch, 0}}) {
    room().showView(view, chunk);
    EXPECT_EQ(shown({5, 5}), uint32(chunk));
    EXPECT_EQ(shown({512, 300}), uint32(ground));
    // The camera stands at 100, yet the clip is found at 600 and not at 500: these views do not
    // scroll.
    EXPECT_EQ(shown({600, 100}), kMain.chunk);
  }
}

TEST_F(RoomTables, AFadedPictureStaysBlackUntilItIsFadedIn) {
  room().fadeOut(200);
  bench.play(100);
  // Half of the 200 ms have passed, so white, 255, has come down to 127.
  EXPECT_EQ(shown({512, 300}), Graphics::rgb565(127, 127, 127));
  bench.play(1000);
  EXPECT_EQ(shown({512, 300}), 0u);
  room().fadeIn(0);
  // Column 512 is where the actor stands, and a fade of 0 ms shows him at once.
  EXPECT_EQ(shown({512, 300}), kActor);
}

TEST_F(RoomTables, TheScreenFollowsEveryKindOfChange) {
  // A second action in another colour lets a change of action be told apart when the frame number
  // stays the same.
  bench.data->setChunk("RESOURCE.000", resident::kActorActions + 2, stripSprite({bar(1, 40, 400)}, {236, 50}));
  bench.data->set("DATAPB01.000", chunkArchive({{0, portraitChunk({bar(1, 2, 2), bar(2, 2, 2)})},
                                                {1, portraitChunk({bar(3, 2, 2), bar(4, 2, 2)})}}));
  const Film film{
      'B',
      {film::load(1), film::play(0, 5), film::speak(1, 0, 1, true), film::speak(1, 1, 3, true), film::speak(1, 2, 3)}};
  // The changes build on one another in this order. An empty one lets time do the work, such as
  // the clip running out or the film going on.
  const std::pair<const char *, std::function<void()>> changes[] = {
      {"paint", [&] { room().paint(kMain, 0); }},
      {"more paint", [&] { room().paint(kOver, 0); }},
      {"rebuild", [&] { room().rebuild(); }},
      {"a mask that hides him", [&] { room().mask = kWallMask, room().updateMaps(); }},
      {"his own mask", [&] { room().mask = kRoom.mask, room().updateMaps(); }},
      {"an action", [&] { room().playActor(1, 1); }},
      {"the same frame of another", [&] { room().playActor(2, 1); }},
      {"a clip", [&] { room().play(kMain).over(kOver); }},
      {"its end", [] {}},
      {"a walk",
       [&] {
         room().walkTo({612, 560});
       }},
      {"a pan",
       [&] {
         room().panCamera({130, 0}, 1, 1);
       }},
      {"a fade", [&] { room().fadeIn(40); }},
      {"a patch on black", [&] { room().showView(MadeUpRoom::View::kPatch, kPatch); }},
      {"a close-up", [&] { room().showView(MadeUpRoom::View::kPicture, kCloseUp); }},
      {"a film", [&] { room().playFilm(film); }},
      {"its next frames", [] {}},
      {"a portrait", [&] { bench.play(300); }},
      {"another", [&] { room().skipSpeech(); }},
      {"its mouth", [&] { room().skipSpeech(); }},
  };
  // Puts a first picture on screen, so that the first change is measured against it.
  bench.show();
  for (const auto &[name, change] : changes) {
    const uint32 version = bench.system.pictureVersion();
    change();
    // Several frames are compared, so a change that shows up late or lasts for a while is covered
    // too.
    for (int frames = 0; frames < 4; ++frames) {
      bench.frame();
      bench.show();
      ASSERT_TRUE(ScreenProbe::screenShows(room().picture())) << name;
    }
    // If nothing had been redrawn, the comparison above would pass without testing the change.
    EXPECT_NE(bench.system.pictureVersion(), version) << name << " has changed nothing";
  }
}

TEST_F(RoomTables, APanKeepsTheViewUntilTheScriptIsOver) {
  room().panCamera({170, 0}, 1, 10);
  room().waitUntil([&] { return !room().panning(); });
  room().then([&] { room().walkTo({560, 500}); });
  bench.play(400);
  // At one pixel every 10 ms, 400 ms bring the camera from 100 to 140.
  EXPECT_NEAR(room().cameraX(), 140, 2);
  bench.play(1000);
  EXPECT_EQ(room().actor(), Point(560, 500));
  // Following the actor to 560 would have put the camera at 48, so the pan still holds it while
  // the script runs.
  EXPECT_EQ(room().cameraX(), 170);

  room().walkTo({512, 500});
  bench.play(1000);
  // The script is over by now, and the camera follows the actor to the left again.
  EXPECT_LT(room().cameraX(), 100);
}

TEST_F(RoomTables, RebuildingTakesTheMaskOfTheMoment) {
  for (const bool masked : {false, true}) {
    room().mask = masked ? kRoom.mask : 0;
    // rebuild() asks maskChunk() again. With mask 0 there is no hotspot left at this point.
    room().rebuild();
    EXPECT_EQ(room().hotspotAt({10, 200}), masked ? 2 : 0);
  }
}

TEST_F(RoomTables, AnExitChangesTheFloorOrTheRoom) {
  bench.act(2, VelmoraVerb::kUse);
  EXPECT_EQ(room().actor(), Point(1100, 300));
  // The room is 1200 wide and the view 1024, so the camera stops at 176.
  EXPECT_EQ(room().cameraX(), 176);
  EXPECT_TRUE(bench.records().upperFloor);

  // This use walks to the hotspot first, so it needs settle() before the exit is taken. The one
  // above acts at once.
  bench.act(1, VelmoraVerb::kUse);
  bench.settle();
  EXPECT_EQ(room().actor(), Point(612, 550));
  EXPECT_EQ(room().transition().room, 6220);
  EXPECT_EQ(room().transition().point, Point(10, 20));
  EXPECT_TRUE(room().transition().doorSound);
  EXPECT_FALSE(bench.records().upperFloor);
}

TEST_F(RoomTables, AScriptsWalkDropsTheClickedAction) {
  bench.act(1, VelmoraVerb::kUse);
  // One frame starts the walk without finishing it, so the new walk meets an action that is still
  // pending.
  bench.frame();
  EXPECT_TRUE(room().busy());
  room().walkTo({612, 450});
  bench.settle();
  EXPECT_FALSE(bench.left());
}

TEST_F(RoomTables, ARemarkIsAnyOneOfItsLines) {
  std::set<Common::String> said;
  // If the three lines are equally likely, 30 looks miss one of them about once in 60,000 runs.
  for (int looks = 0; looks < 30; ++looks) {
    bench.act(2, VelmoraVerb::kLook);
    bench.settle();
    said.insert(bench.takeSpoken().at(0));
  }
  EXPECT_THAT(said, ElementsAre("Line 8/2", "Line 8/3", "Line 8/4"));
}

TEST_F(RoomTables, TheMapChangesRangesOfHotspots) {
  ChunkArchive archive;
  RoomMap map;
  ASSERT_TRUE(archive.open(kRoom.archiveName()) && map.reset(archive, kRoom.mask, kRoom.size));
  // The boxes tried hold hotspots 1 to 6. Keeping 2 to 5 clears the first and the last, and then 3
  // and 4 become 9.
  map.keepHotspots(2, 5);
  map.hotspots(3, 4, 9);
  Common::Array<int> shown;
  // A box is a sixteenth of the room's width, 75 pixels.
  for (int box = 0; box < 6; ++box) shown.push_back(map.hotspotAt({box * kRoom.size.x / 16, 0}));
  EXPECT_THAT(shown, ElementsAre(0, 2, 9, 9, 5, 0));
}

TEST_F(RoomTables, AnItemIsAnsweredByItsRowElseByTheTableElseRefused) {
  const auto answer = [&](uint8 item, uint8 hotspot) {
    bench.act(hotspot, VelmoraVerb::kLook, item);
    bench.settle();
    return bench.takeSpoken();
  };
  EXPECT_THAT(answer(5, 2), ElementsAre("Line 6/0"));
  // Item 5 would match the kAnyItem row as well, so its own row, which stands before it, has to
  // win.
  EXPECT_THAT(answer(9, 2), ElementsAre("Line 7/1"));
  EXPECT_THAT(answer(2, 1), ElementsAre("Remark 1"));
  // Item 3 has neither a row for hotspot 1 nor an entry in itemActions, so just the kind of answer
  // is checked.
  EXPECT_THAT(answer(3, 1), ElementsAre(testing::StartsWith("Remark")));

  bench.act(1, VelmoraVerb::kUse, 1);
  room().skipSpeech();
  EXPECT_EQ(room().subtitle(), U"Remark 20") << "the second of two lines";
}

TEST_F(RoomTables, OutdoorMusicPausesAndNeverRepeatsWhileTheStreetIsHeard) {
  Common::Array<uint16> cues{bench.audio.musicCue()};
  unsigned noises = 0;
  for (uint32 ms = 0; ms < 300'000; ms += 100) {
    // With everything stopped before the frame, whatever plays after it was started in that frame,
    // so each start is counted once.
    bench.audio.stopAll();
    bench.frame(100);
    if (bench.audio.musicPlaying()) cues.push_back(bench.audio.musicCue());
    noises += bench.audio.effectPlaying(2);
  }
  EXPECT_EQ(cues[0], 11);
  // The descriptor's cue 12 with 2 cues gives 12 and 13, while 11 is heard just at the beginning.
  EXPECT_THAT(std::set(cues.begin() + 1, cues.end()), ElementsAre(12, 13));
  EXPECT_EQ(std::ranges::adjacent_find(cues), cues.end());
  // Without pauses a new cue would begin in nearly every one of the 3000 frames.
  EXPECT_THAT(cues.size(), testing::AllOf(testing::Gt(5u), testing::Lt(30u)));
  EXPECT_THAT(noises, testing::AllOf(testing::Gt(5u), testing::Lt(50u)));
}

TEST(MuseumDemoRoom, HasNoEntryScriptAndWalksUpToRefuseAnItem) {
  RoomBench bench(VelmoraGameType::kMuseumDemo);
  provideRoom(*bench.data);
  // enter() is used here, not resume() as in RoomTables, so that the missing entry script is down
  // to the demo.
  bench.enter(6090, &createVelmoraRoom<MadeUpRoom>);
  auto &room = static_cast<MadeUpRoom &>(bench.scene());
  EXPECT_FALSE(room.entered);
  bench.act(1, VelmoraVerb::kUse, 3);
  bench.settle();
  // The walk to the hotspot's own place comes before the refusal.
  EXPECT_EQ(room.actor(), Point(612, 550));
  EXPECT_THAT(bench.takeSpoken(), ElementsAre("Remark 1"));
  EXPECT_TRUE(bench.audio.musicPlaying());
}

}  // namespace
}  // namespace Kestravel::Velmora
