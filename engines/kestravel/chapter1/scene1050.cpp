// The cloakroom. Its attendant tells of three places to travel to, and hands out Zuz's package for a ticket.
#include "chapter1/mansion.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs the cloakroom, where an attendant and Jack idle on layers of their own, a suitcase can be
// taken and a ticket is exchanged for a package. The conversation table kChoices drives most of
// the attendant's part: each reply goes through attendantReplies(), and a row's effect unlocks a
// travel destination, sets the mine hint or starts her performance. Methods that animate her
// directly first hold her idle figure and resume it afterwards, so that the two don't compete for
// the same layer. The ticket exchange also waits until her polishing rag is put away.
struct Scene1050 final : PlayableScene {
  explicit Scene1050(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void drawCustomComposite() override;

  void leave();
  void talkToJack();

  void talkToAttendant();
  void attendantReplies(uint8 reply);
  void attendantPerforms();
  void noteDestination(TravelDestination destination);

  void redeemTicket();
  void hurryPolishing();
  void reachOverCounter(std::span<const uint8> duzFrames, std::span<const uint8> attendantFrames);

  RandomIdleAnimation &attendant();
};

enum : uint8 { kAttendantLayer, kJackLayer };
enum : uint8 { kAttendant, kPosedAttendant };  // speakers
// The last value is the number of a name for look.name(), not a spot.
enum : uint8 { kAttendantSpot = 2, kRestoredSpot, kSuitcaseSpot = 6, kKnownAttendantName };
// The order matters: hurryPolishing() takes any state from kFetchingRag upwards to mean that the
// rag is out.
enum : uint8 { kResting, kGlancing, kFetchingRag, kLoweringRag, kPolishing, kPuttingRagAway };
enum : uint8 { kTellsOfEgypt = 1, kTellsOfWindmill, kTellsOfCastle, kHintsAtMine, kPerforms };  // effects

constexpr uint16 kJackText = 8, kTicketText = 6;

// Turns 101 positions into 62 pictures. Idle ranges, the posed speaker's rest frame, and the layer
// frames in the methods below are such positions, which is why they can go beyond 61. Position 64,
// for example, shows picture 0.
constexpr uint8 kAttendantFrames[] = {
    0,  1,  2,  3,  60, 18, 19, 20, 21, 21, 22, 23, 24, 61, 20, 19, 18, 0,  4,  5,  6,  7,  8,  9,  10, 11,
    12, 13, 14, 15, 16, 17, 16, 15, 14, 13, 12, 11, 10, 9,  8,  7,  6,  5,  4,  0,  27, 28, 29, 30, 31, 32,
    33, 34, 35, 36, 37, 38, 39, 40, 0,  25, 26, 25, 0,  41, 42, 43, 44, 45, 44, 45, 44, 45, 44, 45, 46, 45,
    46, 45, 46, 45, 46, 47, 48, 48, 48, 48, 48, 48, 49, 50, 51, 52, 53, 54, 55, 56, 57, 58, 59};
constexpr uint8 kJackFrames[] = {0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 4, 4, 4, 4, 4, 4, 3, 2, 1, 0, 0, 0, 0, 0, 0};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 8, .frames = 62, .map = kAttendantFrames},
    {.chunk = 7, .frames = 5, .map = kJackFrames},
};

// The rag states join up without a jump: polishing ends at position 35 with picture 13, and
// putting the rag away starts at 36 with picture 12.
constexpr IdleState kAttendantIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{15, kGlancing}, {20, kFetchingRag}}}},
    /* kGlancing */ {.first = 4, .last = 4, .next = kResting},
    /* kFetchingRag */ {.first = 17, .last = 26, .next = kLoweringRag},
    /* kLoweringRag */ {.first = 26, .last = 28, .next = kPolishing},
    /* kPolishing */ {.first = 29, .last = 35, .next = kPolishing, .chances = {{{6, kPuttingRagAway}}}},
    /* kPuttingRagAway */ {.first = 36, .last = 45, .next = kResting},
};
// A single state that follows itself. Its sound falls on position 16, the first one after the
// eight steps that hold picture 4.
constexpr IdleState kJackIdle[] = {
    {.first = 0, .last = 24, .next = 0, .sound = 15, .sounds = 3, .volume = 30, .soundAt = 16}};
constexpr IdleFigure kIdles[] = {
    {.layer = kJackLayer, .millis = 125, .states = kJackIdle},
    {.layer = kAttendantLayer, .millis = 75, .states = kAttendantIdle},
};

// Indexed by kAttendant and kPosedAttendant. Both speak on the same layer, but the posed one rests
// at position 9, which shows picture 21, the same as position 8, where attendantReplies() ends her
// opening movement.
constexpr Speaker kSpeakers[] = {
    {.anchor = {470, 149}, .colour = kAttendantColour, .layer = kAttendantLayer},
    {.anchor = {459, 150}, .colour = kAttendantColour, .layer = kAttendantLayer, .restFrame = 9},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .move = Move::kDeeper, .nextMenu = 1, .once = true},
    {.choice = 5, .line = 7, .reply = 7, .move = Move::kEnd},

    {.level = 1, .line = 8, .reply = 8, .move = Move::kDeeper, .effect = kPerforms},
    {.level = 2, .line = 16, .reply = 16, .move = Move::kBackTwo},

    {.level = 1, .menu = 1, .choice = 0, .line = 9, .reply = 9, .once = true, .effect = kTellsOfCastle},
    {.level = 1, .menu = 1, .choice = 1, .line = 10, .reply = 10, .once = true, .effect = kTellsOfWindmill},
    {.level = 1, .menu = 1, .choice = 2, .line = 11, .reply = 11, .once = true, .effect = kHintsAtMine},
    {.level = 1, .menu = 1, .choice = 3, .line = 12, .reply = 12, .once = true, .effect = kTellsOfEgypt},
    {.level = 1, .menu = 1, .choice = 4, .line = 13, .reply = 13, .once = true},
    {.level = 1, .menu = 1, .choice = 5, .line = 14, .reply = 14, .once = true},
    {.level = 1, .menu = 1, .choice = 6, .line = 15, .reply = 15, .move = Move::kBack},
};
// clang-format on

constexpr SceneEntry kEntries[] = {{.sound = kDoorShutsSound, .from = {80, 372, kRight}, .to = {127, 372}}};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .level = ForegroundPiece::kOverAll},
    {.chunk = 6, .level = ForegroundPiece::kOverAll},
};

// The chunk number also tells drawCustomComposite() that this pickup is playing, so it mustn't be
// shared with another overlay of this scene.
constexpr Pickup kSuitcasePickup = {
    .flag = kSuitcaseTaken,
    .gives = DuzItem::kSuitcase,
    .chunk = 12,
    .frames = 11,
    .after = cue(9),
};

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 1),
    runs<&Scene1050::leave>(302),
    runs<&Scene1050::talkToAttendant>(303),
    saysBy(304, 2, {kDuzMetAttendant}),
    saysEach(305, 307, 3),
    runs<&Scene1050::redeemTicket>(308),
    runs<&Scene1050::talkToJack>(309),
    saysFirst(310, kJackText, kJackLookedAt),
    picksUp(311, kSuitcasePickup),
    says(312, 10),
};
// clang-format on

PlayableSceneConfig scene1050Config() {
  return {
      .sceneId = 1050,
      .layout = {14, 5, 13},
      .viewport = {104, 104, 160},
      .startPose = {127, 372, kRight},
      .walkableRegions = regionsUpTo(6),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .ambience = kMansionAmbience,
  };
}

Scene1050::Scene1050(KestravelEngine &engine) : PlayableScene(engine, scene1050Config()) {}

void Scene1050::buildLook(SceneLook &look) {
  if (flag(kSuitcaseTaken)) look.patch(11).removeItem(kSuitcaseSpot);
  if (flag(kDuzMetAttendant)) look.name(kAttendantSpot, kKnownAttendantName);
  if (engine().restoredContentEnabled()) look.fallbackRect(kRestoredSpot, {616, 150, 662, 235});
}

// Duz reaches for the suitcase behind Jack.
void Scene1050::drawCustomComposite() {
  // Only the suitcase overlay needs a special order; the rest go to the base class.
  if (overlay().layer.chunk != kSuitcasePickup.chunk) return PlayableScene::drawCustomComposite();
  drawSceneLayer(kAttendantLayer);
  drawActionOverlayLayer();
  // Jack is drawn after the overlay so that he covers Duz, and the foreground comes last to cover
  // both.
  drawSceneLayer(kJackLayer);
  drawCustomForegroundComposite();
}

void Scene1050::leave() {
  sequence().actorReplacement(ActionOverlaySpec(9, 6, 75)).sound(kDoorOpensSound).leaveTo(kGorillaRoomFromCloakroom);
}

void Scene1050::talkToJack() {
  // Shares its flag and line with action 310, so the remark about Jack comes once, whether he is
  // looked at or spoken to first.
  sayOnce(kJackLookedAt, cue(kJackText));
  say(7);
}

// ---- Talking to the attendant

RandomIdleAnimation &Scene1050::attendant() { return idle(kAttendantLayer); }

// Hooks the replies and effects of kChoices up to this scene and then runs the talk. The handlers
// must be in place before greet() and run().
void Scene1050::talkToAttendant() {
  Conversation talk(*this, kChoices);
  talk.onReply = [this](uint8 reply, const DialogueRow *) { attendantReplies(reply); };
  talk.onEffect = [this](const DialogueRow &row) {
    switch (row.effect) {
    case kTellsOfEgypt: noteDestination(kTravelToEgypt); break;
    case kTellsOfWindmill: noteDestination(kTravelToWindmill); break;
    case kTellsOfCastle: noteDestination(kTravelToCastle); break;
    case kHintsAtMine: setFlag(kMineHintHeard); break;
    case kPerforms: attendantPerforms(); break;
    }
    return true;
  };
  talk.greet(kDuzMetAttendant);
  // Greeting her concerns kDuzMetAttendant, which buildLook() reads, so the look is rebuilt here
  // to let her known name appear before the choices start.
  applySceneStateToHotspotsAndPatches();
  talk.run();
}

// Half of the replies are spoken from her ordinary pose. For the others she goes through positions
// 5 to 8, speaks as kPosedAttendant and returns through 14 to 17, which ends on her resting
// picture 0.
void Scene1050::attendantReplies(uint8 reply) {
  if (oneIn(2)) return sayAs(kAttendant, kReplyText, reply);
  attendant().hold();
  playAnimationFrames(kAttendantLayer, AnimationFrameRange(5, 8, 75));
  sayAs(kPosedAttendant, kReplyText, reply);
  playAnimationFrames(kAttendantLayer, AnimationFrameRange(14, 17, 75));
  attendant().resume();
}

// Plays positions 65 to 100, 36 steps of 75 ms or 2.7 seconds, with a second sound at position 90.
// The extra second comes after resume(), so she is already idling again during it.
void Scene1050::attendantPerforms() {
  attendant().hold();
  sequence().sound(11).layerFrames(kAttendantLayer, AnimationFrameRange(65, 100, 75).soundAt(90, 14));
  attendant().resume();
  waitSceneMillis(1000);
}

void Scene1050::noteDestination(TravelDestination destination) {
  static constexpr uint8 kFrames[] = {0,  0,  1,  2,  3,  4, 5, 6, 7, 8, 9, 10, 11, 12, 12, 13,
                                      14, 15, 16, 11, 10, 9, 8, 7, 6, 5, 4, 3,  2,  1,  0};

  // A destination that is already known needs neither the line nor the animation again.
  if (gameState().hasTravelScreenDestination(destination)) return;
  sequence()
      .say(kNotingDestination)
      .loopingSound(50, 25)
      .actorReplacement(ActionOverlaySpec(13, 17, kFrames, 75))
      .stopSound();
  unlockTravelDestination(destination);
}

// ---- The package

void Scene1050::redeemTicket() {
  static constexpr uint8 kDuzGives[] = {0, 13, 12, 11, 10, 9, 8, 7, 6, 5, 5, 5, 4, 3, 2, 1, 0};
  static constexpr uint8 kSheTakes[] = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 61, 62, 63, 64, 64, 64, 64};
  static constexpr uint8 kDuzTakes[] = {0, 0, 0, 0, 0, 0, 0, 0, 0,  0,  0,  0,  0, 1,
                                        2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 0};
  static constexpr uint8 kSheGives[] = {0,  46, 47, 48, 49, 50, 51, 52, 53, 54, 55, 56, 57, 57,
                                        57, 57, 57, 57, 58, 59, 60, 60, 60, 60, 60, 60, 60};

  // Must come before hold(), so that she is held with the rag put away and not in the middle of
  // polishing.
  hurryPolishing();
  attendant().hold();
  // The two lists advance together: Duz stays on picture 5 at steps 9 to 11 while she starts to
  // move at step 10. His pictures run downwards here and upwards again when he takes the package.
  reachOverCounter(kDuzGives, kSheTakes);
  sequence().sayAs(kAttendant, kTicketText, 0).sayAs(kAttendant, kTicketText, 1);
  reachOverCounter(kDuzTakes, kSheGives);
  attendant().resume();
  // The items change hands after both movements have finished, followed by the closing line.
  sequence().takeItem(DuzItem::kCloakroomTicket).giveItem(DuzItem::kPackage).say(kTicketText, 2);
}

// Both figures go at twice their pace until her rag is put away.
void Scene1050::hurryPolishing() {
  constexpr uint32 kTick = 75;
  while (attendant().state() >= kFetchingRag) {
    idle(kJackLayer).advance(kTick, randomSource());
    // Leaves the polishing at the end of a round and not by chance. With two steps a pass, a check
    // that sees 30, 32 and 34 misses 35 once, but the round has seven positions, so the next one
    // is seen as 29, 31, 33 and 35.
    if (attendant().position() == kAttendantIdle[kPolishing].last)
      attendant().enter(kPuttingRagAway);
    else
      attendant().advance(kTick, randomSource());
    // Gives the scene its normal step as well, which makes up the double pace. A true result ends
    // the hurrying at once.
    if (waitSceneMillis(kTick)) return;
  }
}

// Plays Duz's overlay and the attendant's layer step by step from two lists. They should be
// equally long, as they are for giving, 17 steps each, and for taking, 27 each.
void Scene1050::reachOverCounter(std::span<const uint8> duzFrames, std::span<const uint8> attendantFrames) {
  runActorReplacement(ActionOverlaySpec(10, 14, duzFrames, 75).mappedLayerFrames(kAttendantLayer, attendantFrames));
}

}  // namespace

std::unique_ptr<GameScene> createScene1050(KestravelEngine &engine) { return std::make_unique<Scene1050>(engine); }

}  // namespace Kestravel
