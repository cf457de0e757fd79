// The workshop in the finale. Saturn works in Kevin's place; after the medium's tests she tells of the trailer.
#include "velmora/chapter4/workshop.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/inventory/finale_items.h"
#include "velmora/scene/figure.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

// Runs the workshop around Saturn, whose figure idles at random until she is addressed. She then
// comes to rest, turns, talks and turns back, each stage waiting for the one before. Her answers
// can set the lead that opens the trailer on the map. How far her work has got is read from the
// séance flags, which select background patch, foreground and clip together.
enum Cue : uint16 { kAboutSaturn = 19, kGreets = 80, kGreetsBack = 90, kAsks = 81, kAnswers = 91 };
constexpr Speaker kSaturn = kPartner;

// Her work goes on as the story does.
struct Progress {
  // Patch 0 stands for no patch. The clips all have 84 frames, so one frame list and one set of
  // states serve every stage.
  uint16 patch, foreground;
  Clip saturn;
};
constexpr Progress kProgress[] = {{0, 8, {11, 84}}, {6, 9, {12, 84}}, {7, 10, {13, 84}}};

// clang-format off
const FrameList kSaturnFrames{
    {0, 36}, times(3, {0}),                                        // 0: rest, and a gesture
    {37, 69}, times(7, {0}),                                       // 40: a second one, with a pause at 59
    {70, 77}, times(3, {77}),                                      // 80: turning to the player
    {78, 81}, {76, 82}, times(8, {77}), {76, 70}, {0},             // 91: mouths; 110: turning back
};
enum SaturnState : uint8 { kResting, kGesturing, kRising, kPausing, kSinking };
// The ranges are positions in the list above. At rest she stays so 38 times in 40. The second
// gesture runs from 40 to 59 and stops there, with a chance of 1 in 60 each time to sink back
// through 60 to 73.
constexpr FigureState kSaturnIdle[] = {
    {0, 0, {{kResting, 38}, {kGesturing, 1}, {kRising, 1}}},
    {1, 36, {{kResting, 1}}},
    {40, 59, {{kPausing, 1}}},
    {59, 59, {{kSinking, 1}, {kPausing, 59}}},
    {60, 73, {{kResting, 1}}},
};
// clang-format on
constexpr uint8 kHeardInGesture = 20, kTalking = 90;

struct Scene8300 final : Workshop {
  using Workshop::Workshop;

  // clang-format off
  static VelmoraRoom describe() {
    constexpr Ways kWays{
      .door = Place::kFinaleSaloonFromWorkshop, .nearWay = Place::kFinaleWorkshopFrontFromNearWay,
      .middleWay = Place::kFinaleWorkshopFrontFromMiddleWay, .farWay = Place::kFinaleWorkshopFront,
    };
    VelmoraRoom room = describePlace(8300, kWays, {
      .useLoader = says(4, 12),
      .catapult = {says(7, 1), says(8, 1)},
      .trigger = {says(9, 1), says(10, 7)},
      .tool = {says(15, 1), says(16)},
      .worker = {runs(&Scene8300::lookAtSaturn), runs(&Scene8300::addressSaturn)},
    });
    // Assigning replaces any item uses the shared description may have set, instead of adding to
    // them.
    room.itemUses = {
      {.items = {8, kGiftForDidir, kGangstersBelonging, kTrailerKey}, .on = kWorkbench, .use = says(27)},
      {.items = {kSeeds}, .on = kToolSpot, .use = {}},
    };
    // The description is built without looking at the story, so the clips of every stage are
    // listed.
    for (const Progress &progress : kProgress) room.clips.push_back(progress.saturn);
    return room;
  }
  // clang-format on

  void lookAtSaturn() {
    if (random(1)) return say(kAboutSaturn, 0);
    tellViewer(kAboutSaturn, 2);
  }

  void addressSaturn() {
    // The flag is read here and set only in the later step, so the player's opening line and her
    // reply agree on whether the two have met.
    say(finale.saturnMet ? kGreets : kAsks, 0);
    // The turn starts from the rest pose, so a gesture under way has to be finished first; without
    // the wait it would be cut off.
    then([this] { _saturn.settle(); });
    waitFor(_saturn);
    then([this] { _saturn.move(80, 87, kTalking); });
    waitFor(_saturn);
    then([this] {
      // The old value decides: 0 leads to the introduction, 1 to a short greeting. The questions
      // follow either way.
      std::exchange(finale.saturnMet, 1) ? say(kGreetsBack, 0, kSaturn) : meetSaturn();
      questionSaturn();
    });
  }

  void meetSaturn() {
    say(kAnswers, 0, kSaturn);
    exchange(kAsks, {1, 3});
  }

  void questionSaturn() {
    constexpr uint8 kFollowUp = 10;
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 4, .answer = 4, .once = true},
      {.line = 5, .answer = 5, .once = true},
      {.line = 6, .answer = 6, .once = true, .move = Move::kDeeper,
       .offered = leadWanted(finale),
       .effect = [this] { finale.trailerLead = kLeadHeard; }},
      {.line = 10, .answer = 10, .once = true, .move = Move::kEnd},
      {.page = kFollowUp, .line = 7, .answer = 7, .once = true, .move = Move::kBack,
       .effect = [this] { exchange(kAsks, {8, 9}); }},
    });
    // clang-format on
    afterConversation([this] { _saturn.move(kTalking, 117, 0); });
  }

  const Progress &progress() const {
    // The later stage is tested first, since a convinced Didir outranks a séance merely seen.
    return kProgress[finale.seanceStage == kDidirConvinced ? 2 : finale.seanceSeen ? 1 : 0];
  }

  void applyCustomBackgroundPatches() override {
    if (progress().patch) applyPatch(progress().patch);
  }
  void advanceCustomGameplayLoop(uint32) override {
    _saturn.update(now(), _random, [this](unsigned position) {
      // Position 20 lies in the first gesture, and the sound is left out while the camera is at x
      // 580 or less.
      if (position == kHeardInGesture && camera().x > 580) playSound(65, 204, VelmoraAudio::kFigureChannel);
    });
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front && actor().y <= 512) drawForeground(surface, progress().foreground);
    // She is drawn in the front pass when behindWorker() holds and in the back pass otherwise, so
    // once per picture.
    if (front == behindWorker()) drawClip(surface, progress().saturn, _saturn.frame(mouthOf(kSaturn)));
  }

  Figure _saturn{kSaturnFrames, kSaturnIdle};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8300{
    Scene8300::describe(),
    &createVelmoraRoom<Scene8300>,
    {Place::kFinaleWorkshopFromNearWay, Place::kFinaleWorkshopFromMiddleWay, Place::kFinaleWorkshopFromFarWay}};

}  // namespace Kestravel::Velmora
