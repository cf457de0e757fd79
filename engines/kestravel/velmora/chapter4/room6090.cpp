// Didir's place. He greets the player, answers questions and takes a gift.
#include "velmora/inventory/town_items.h"
#include "velmora/scene/props.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// clang-format off
enum Action : uint16 {
    kToStreet = 302, kUseDoor = 304, kLookAtDidir = 307, kTalk = 308, kGiveGift = 311,
    kLookAtFitting = 312, kTakeFitting = 313, kShowHalfOfGift = 314, kToMap = 316,
};
enum Choice : uint8 { kFollowUp = 3, kComeAlong = 5 };
enum Gift : uint8 { kGiftWanted = 1, kGiftGiven };
constexpr Clip kDidir{6, 113}, kHandOver{7, 29}, kHandOverFront{8, 24};

const VelmoraRoom kRoom{
    .number = 6090,
    .entry = {838, 551},
    .hotspots = {
        {1, {910, 599}, 3, 301, kToStreet, 0, 3, {1023, 599}, 6},
        {2, {686, 510}, 0, 303, kUseDoor, 0, -1, {668, 390}, 4},
        {3, {846, 509}, 0, 305, 15, 0, 0, {837, 455}},
        {4, {676, 510}, 7, kLookAtDidir, kTalk, 0, 1, {517, 463}, 3},
        {5, {244, 416}, 7, 309, 15, 0, 0, {216, 394}},
        {6, {180, 446}, 0, kLookAtFitting, kTakeFitting, 0, 1, {180, 425}},
        {7, {50, 599}, 5, 315, kToMap, 0, 3, {0, 599}, 7},
    },
    .lines = {{301, 13, 0}, {303, 2, 0}, {305, 4, 0}, {306, 5, 0}, {309, 7, 0}, {310, 8, 0}, {315, 1, 0}},
    .itemUses = {{TownItem::kHalfOfDidirsGift, 4, kShowHalfOfGift, 1}, {TownItem::kGiftForDidir, 4, kGiveGift, 1}},
    .lights = {{100, 100, 100}, {100, 95, 90}, {80, 75, 70}},
    .heights = {{0.840708f, -38.7611f, {.maxY = 509}}, {0.730337f, 17.5281f}},
    .foregrounds = {{4}},
    .clips = {kDidir, kHandOver, kHandOverFront},
};

constexpr DialogueChoice kQuestions[] = {
    {0, 0, 0, Move::kStay, 1, 1, 1},
    {0, 1, 0, Move::kStay, 2, 2, 1},
    {0, 2, 0, Move::kStay, 3, 3, 1},
    {0, 3, 0, Move::kDeeper, 5, 5, 2},
    {0, 4, 0, Move::kEnd, 4, 4, 1},
    {10, 0, 0, Move::kBack, 6, 6, kFollowUp},
};
// clang-format on

struct Scene6090 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  void runCustomEntrySequence() override {
    walkTo(town.didirGreeted ? Common::Point(837, 550) : Common::Point(676, 510), 7);
    if (!town.didirGreeted) then([this] { talkToDidir(0, 0, 14, 1); });
    town.didirGreeted = 1;
  }

  void advanceCustomGameplayLoop(uint32) override { _didir.update(now(), _random, _audio); }

  void applyCustomBackgroundPatches() override {
    if (town.item31State == kTaken) applyPatch(5);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (town.item31State == kTaken) map.hotspot(6, 0);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id == 4 && town.didirItemState) spot.name = 8;
    if (item || town.didirItemState != kGiftWanted) return;
    if (spot.id == 3) spot.use = 306;
    if (spot.id == 5) spot.use = 310;
  }

  void drawCustomComposite(Graphics::Surface &surface, bool front) override {
    if (front != (actor().y < 460) || drawingRoomAnimation()) return;
    drawClip(surface, kDidir, _didir.frame(speaker() != 0, speechFrame()));
  }

  bool dispatchCustomSceneAction(uint16 action) override {
    const bool familiar = town.didirItemState == kGiftWanted;
    switch (action) {
    case kToStreet: leaveRoom(6131); break;
    case kToMap: leaveRoom(6350); break;
    case kTalk: startDidirConversation(); break;
    case kGiveGift: giveGift(); break;
    case kUseDoor:
      face(kFacingPlayer);
      familiar ? say(3, random(1)) : sayStatic(11, 0);
      break;
    case kLookAtDidir: {
      const unsigned line = random(2);
      if (line == 2) face(kFacingPlayer);
      say(6, line);
      break;
    }
    case kShowHalfOfGift:
      talkToDidir(12, 0, 1, 0);
      town.item27ShownToDidir = 1;
      break;
    case kLookAtFitting:
      say(10, 0);
      town.item31State = kExamined;
      break;
    case kTakeFitting:
      if (!town.item31State) execute(kLookAtFitting);
      familiar ? say(11, 0) : sayStatic(18, 0);
      then([this] {
        take(TownItem::kStrapFitting, town.item31State, kTaken);
        say(11, 1);
      });
      break;
    default: return false;
    }
    return true;
  }

  void handleCustomDialogueChoice(uint8 id) override {
    if (id == kFollowUp) {
      town.didirFollowUpHeard = 1;
      if (!town.didirItemState) town.didirItemState = kGiftWanted;
    } else if (id == kComeAlong) {
      say(81, 7);
      afterConversation([this] { leaveRoom(6082); });
    }
  }

  void talkToDidir(uint16 cue, uint8 first, uint8 last, uint8 speaker) {
    _didir.setTalking(true);
    talk(cue, first, last, speaker);
    then([this] { _didir.startIdle(); });
  }

  void giveGift() {
    _didir.setTalking(true);
    talk(9, 0, 2, 0);
    then([this] { play(kHandOver, {{0, 0, 6}, {1, 28}, {0}}).over(kHandOverFront, {{0}, {0, 23}}); });
    then([this] {
      _inventory.remove(TownItem::kGiftForDidir);
      town.didirItemState = kGiftGiven;
      talk(9, 3, 5, 1);
    });
    then([this] {
      _didir.setTalking(false);
      walkTo({718, 543}, kFacingPlayer);
      say(9, 6);
    });
  }

  void startDidirConversation() {
    _didir.setTalking(true);
    say(81, town.didirItemState == kGiftWanted ? 0 : 8);
    say(91, 0, 1);
    startConversation(kQuestions, 81, 91);
    offer(0, 1, town.didirItemState != kGiftGiven);
    offer(0, 3, town.kevinTipHeard && !town.scene6082Seen);
    if (town.didirFollowUpHeard) choice(10, 0).answer = 7;
    if (town.didirItemState == kGiftGiven) choice(10, 0) = {10, 0, 0, Move::kEnd, 6, 8, kComeAlong};
    afterConversation([this] { _didir.startIdle(); });
  }

  DidirAnimation _didir{true, Chapter::kTown};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6090{kRoom, &createVelmoraRoom<Scene6090>, {}};

}  // namespace Kestravel::Velmora
