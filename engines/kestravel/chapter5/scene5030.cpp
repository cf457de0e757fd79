// The camp of the scouts Vanessa and Gladys, who part with their deck of cards only for a pair of underpants.
#include "chapter5/mine_cart.h"
#include "chapter5/scouts.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

using enum Scouts::Who;

// One scout's side of a conversation. The listener is the other scout, who speaks the lines of
// commentText.
struct Talk {
  Scouts::Who scout, listener;
  uint16 menuText, replyText, commentText;
  std::span<const DialogueRow> choices;
};

// Runs the camp around the deck of cards, whose flag goes from refused to earned to taken. Duz is
// either the walking actor or a figure on the kDuz layer, and the composite picks between them by
// that layer's visibility. So a talk or gesture shows the layer, and a walk needs it hidden. Talks
// begin with address() and finish with endTalk(), which bracket the pause in the music.
struct Scene5030 final : PlayableScene {
  explicit Scene5030(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override { _scouts.advance(ms); }
  void drawCustomComposite() override;
  AmbientAudioProfile ambientAudioProfile() const override;

  void arrive();
  void leave();

  void talkToVanessa();
  void talkToGladys();
  void talk(const Talk &with);
  void address(Scouts::Who scout);
  void endTalk();
  bool startVanessasAside(uint16 line, uint8 variant);

  void reachForDeck();
  void beRefusedDeck();
  void takeDeck();
  void giveUnderpantsToVanessa();
  void showUnderpants();
  void handUnderpantsOver();

  bool deckGone() const;

  Scouts _scouts{*this};
  // Set by address() and cleared by endTalk(). While it is set, ambientAudioProfile() reports
  // silent music, since stopping the current piece alone would not keep the ambience from starting
  // another.
  bool _musicPaused = false;
};

// These go on from the layer numbers of Scouts and index kLayers, so the order of the rows there
// must match.
enum : uint8 { kHandOverLayer = kDuz + 1, kCampLayer, kCartLayer };
// Has the same number as kHandOverLayer but indexes kSpeakers. It is a second row for Duz, on the
// same layer, resting on frame 2.
constexpr uint8 kDuzWithUnderpants = kDuz + 1;  // a speaker
enum : uint8 { kDeckSpot = 6, kFirstScoutSpot, kSecondScoutSpot, kFirstScoutName, kSecondScoutName };
// The first value is 0, so a flag that was never set means refused.
enum : uint8 { kDeckRefused, kDeckEarned, kDeckTaken };  // kDeckOfCards

constexpr uint16 kRefusalText = 5, kDeckText = 6, kUnderpantsText = 9;
constexpr uint8 kDeckChunk = 11, kDeckFrames = 14, kUnderpantsChunk = 15, kUnderpantsFrames = 8;
constexpr Common::Point kCartStop = {97, 411};
constexpr SceneActorPose kBetweenTheScouts = {532, 354, kLeft};

// The poses are positions in these maps, so a frame can serve several of them: frame 9 of Vanessa
// stands at positions 11, 12 and 15.
constexpr uint8 kVanessaFrames[] = {0,  1,  2,  3,  4,  5,  2,  6,  0,  7,  8,  9,  9,  8, 7, 9,
                                    10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 0, 0, 0};
constexpr uint8 kGladysFrames[] = {0, 1, 2, 3, 4, 5, 2, 1, 0, 1, 2, 3, 4, 6, 7, 7, 6, 4, 3, 2, 1, 8, 9, 10, 11, 12};

constexpr SceneLayerSpec kLayers[] = {
    /* kVanessa */ {.chunk = 9, .frames = 23, .map = kVanessaFrames},
    /* kGladys */ {.chunk = 10, .frames = 13, .map = kGladysFrames},
    /* kDuz */ {.visible = false},
    /* kHandOverLayer */ {.chunk = 16, .frames = 14, .visible = false},
    /* kCampLayer */ {.chunk = 8, .frames = 26, .loopMillis = 75},
    /* kCartLayer */ cartLayer(5, 62),
};

constexpr Speaker kSpeakers[] = {
    {.anchor = {441, 292},
     .colour = {0, 32, 63},
     .layer = kVanessa,
     .restFrame = Scouts::kVanessaListens,
     .millis = 125},
    {.anchor = {628, 283}, .colour = {63, 32, 0}, .layer = kGladys, .restFrame = Scouts::kGladysListens, .millis = 125},
    {.anchor = {535, 153}, .colour = kDuzColour, .layer = kDuz, .millis = 150},
    {.anchor = {506, 174}, .colour = kDuzColour, .layer = kDuz, .restFrame = 2, .frames = 4, .millis = 150},
};

// clang-format off
constexpr DialogueRow kVanessaChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 7, .reply = 7, .once = true},
    {.level = 1, .choice = 1, .line = 8, .reply = 8, .once = true},
    {.level = 1, .choice = 2, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 3, .line = 10, .reply = 10, .move = Move::kBack},
};
// Replies 0 and 1 are the greetings, so the choices begin at 2. The rows that end the talk or lead
// back a level lack the once mark, so a way out remains when all the questions have been asked.
constexpr DialogueRow kGladysChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 7, .reply = 7, .once = true},
    {.level = 1, .choice = 1, .line = 8, .reply = 8, .once = true},
    {.level = 1, .choice = 2, .line = 9, .reply = 9, .move = Move::kBack},
};
// clang-format on

constexpr uint8 kCartSlowness[] = {2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2,  2, 2, 2,
                                   2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 3, 3, 3, 3,  4, 4, 4,
                                   4, 5, 5, 5, 5, 6, 6, 6, 6, 7, 7, 7, 7, 8, 8, 9, 9, 10, 11};
// The entry already fades the picture in, so the arrival must not do it a second time. As in the
// tunnel, there is one slowness value fewer than the layer has frames, here 61 to 62.
constexpr CartArrival kRide = {
    .layer = kCartLayer,
    .brakeFrame = 40,
    .millis = 200,
    .slowness = kCartSlowness,
    .rumble = CartArrival::kSilent,
    .fadesIn = false,
};

constexpr SceneEntry kEntries[] = {
    {.from = poseAt(kCartStop, kRight), .fadesIn = true, .then = script<&Scene5030::arrive>()},
};

constexpr AmbientSound kAmbientSounds[] = {{.channel = 1, .firstSample = 25, .volume = 75}};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene5030::leave>(301),
    saysEach(302, 305, 1),
    runs<&Scene5030::reachForDeck>(306),
    says(307, kDeckText),
    runs<&Scene5030::talkToVanessa>(308),
    saysEach(309, 310, 7),
    runs<&Scene5030::giveUnderpantsToVanessa>(311),
    runs<&Scene5030::talkToGladys>(312),
};
// clang-format on

PlayableSceneConfig scene5030Config() {
  return {
      .sceneId = 5030,
      .layout = {5, 5, 16},
      .viewport = {200, 200, 264},
      .startPose = {338, 363, kRight},
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .walkArea = {.maxX = 532},
      .ambience = createMineAmbientAudioProfile(16, 1, 1),
      .ambientSounds = kAmbientSounds,
      .exit = {.fadeToBlack = true, .stopMusic = true},
  };
}

Scene5030::Scene5030(KestravelEngine &engine) : PlayableScene(engine, scene5030Config()) {}

void Scene5030::buildLook(SceneLook &look) {
  if (deckGone()) look.patch(12).removeItem(kDeckSpot);
  if (flag(kScoutsMet)) look.name(kFirstScoutSpot, kFirstScoutName).name(kSecondScoutSpot, kSecondScoutName);
}

// The cases go from the most special to the plainest, and the first visible layer decides. During
// the handing over, kVanessa is left out because kHandOverLayer shows her instead. Only the last
// case draws the walking actor, so Duz would be missing from a walk while kDuz is still visible.
void Scene5030::drawCustomComposite() {
  if (layers().layerVisible(kCartLayer)) return drawSceneLayers({kCartLayer, kGladys, kVanessa, kCampLayer});
  if (layers().layerVisible(kHandOverLayer)) return drawSceneLayers({kDuz, kGladys, kHandOverLayer, kCampLayer});
  if (layers().layerVisible(kDuz)) return drawSceneLayers({kDuz, kGladys, kVanessa, kCampLayer});

  drawActor();
  drawSceneLayers({kVanessa, kGladys, kCampLayer});
  drawBlocks(6);
  drawBlocks(7);
}

AmbientAudioProfile Scene5030::ambientAudioProfile() const {
  AmbientAudioProfile profile = config().ambience;
  if (_musicPaused) profile.music = AmbientAudioProfile::kSilent;
  return profile;
}

void Scene5030::arrive() {
  arriveByCart(*this, kRide);
  runEntryPath(poseAt(kCartStop, kRight), {338, 363});
  turnActor(kRight);
  sayOnce(kScoutsRoomSeen, cue(0));
}

void Scene5030::leave() { leaveByCart(*this, kCartStop); }

// ---- Talking

void Scene5030::talkToVanessa() { talk({kVanessa, kGladys, 90, 99, 95, kVanessaChoices}); }

void Scene5030::talkToGladys() { talk({kGladys, kVanessa, 98, 96, 97, kGladysChoices}); }

// The other scout has a comment on every reply but the two greetings.
void Scene5030::talk(const Talk &with) {
  // Comments are numbered without the greetings: reply 2 brings comment 0, and Vanessa's last
  // reply, 10, brings comment 8. After the comment Duz is turned back to the scout he is talking
  // to, ready for the next choice.
  constexpr uint8 kGreetings = 2;
  Conversation talk(*this, with.choices, with.scout, with.menuText, with.replyText);
  talk.onReply = [&](uint8 reply, const DialogueRow *) {
    _scouts.awaitPose();
    sayAs(with.scout, with.replyText, reply);
    if (reply < kGreetings) return;
    _scouts.sayWhileDuzTurns(with.listener, with.commentText, reply - kGreetings);
    _scouts.turnDuz(with.scout);
  };

  address(with.scout);
  // The greeting works with kScoutsMet, and the look is rebuilt right after it so that the scouts'
  // names appear during this first talk.
  talk.greet(kScoutsMet);
  applySceneStateToHotspotsAndPatches();
  talk.run();
  endTalk();
}

void Scene5030::address(Scouts::Who scout) {
  _musicPaused = true;
  ambience().stopMusic();
  _scouts.showDuz(scout);
  _scouts.lookUp();
}

void Scene5030::endTalk() {
  _scouts.carryOn();
  _musicPaused = false;
}

// Only a line of one record goes beside a walk.
bool Scene5030::startVanessasAside(uint16 line, uint8 variant) {
  // False means that nothing has been started, and the caller must say the line in the ordinary
  // way after the walk. Longer cues are turned down before any speech begins.
  return text().playableStageCue(line, variant).lines() == 1 && startRealtimeSpeakerLine(kVanessa, line, variant);
}

// ---- The deck of cards

AnimationFrameRange gesture(unsigned positions) {
  // The count must be the size of the frame table played with it, which is why callers pass
  // std::size.
  return AnimationFrameRange(positions, 75).unskippable().noFinalFrameDelay();
}

// The flag alone does not settle it: giveUnderpantsToVanessa() puts it back to kDeckEarned before
// asking, and then only the inventory tells that Duz has the deck.
bool Scene5030::deckGone() const { return flag(kDeckOfCards) == kDeckTaken || hasInventoryItem(DuzItem::kDeckOfCards); }

void Scene5030::reachForDeck() {
  if (deckGone()) return say(kDeckText);
  if (flag(kDeckOfCards) == kDeckEarned)
    takeDeck();
  else
    beRefusedDeck();
  // Both branches end with Duz shown on his layer beside the scouts. endTalk() releases them from
  // there.
  _scouts.turnDuz(kVanessa);
  endTalk();
}

void Scene5030::beRefusedDeck() {
  // The hand goes out to frame 5, stays there for eight positions of 75 ms, which is 0.6 seconds,
  // and comes back the same way.
  static constexpr uint8 kFrames[] = {0, 0, 1, 2, 3, 4, 5, 5, 5, 5, 5, 5, 5, 5, 4, 3, 2, 1, 0};

  _scouts.lookUp();
  playResourceLayerSequence(kDuz, kDeckChunk, kDeckFrames, kFrames, gesture(std::size(kFrames)));
  _scouts.awaitPose();
  // Vanessa begins her line before Duz steps back, so that both happen at once. If it could not
  // start, she says it after the walk. Either way it has to be over before Gladys speaks.
  const bool begun = startVanessasAside(kRefusalText, 0);
  walkActiveActorTo(kBetweenTheScouts);
  _scouts.showDuz(kVanessa);
  if (!begun) sayAs(kVanessa, kRefusalText, 0);
  waitForRealtimeSpeech();
  _scouts.sayWhileDuzTurns(kGladys, kRefusalText, 1);
}

void Scene5030::takeDeck() {
  static constexpr uint8 kFrames[] = {0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13};

  // The flag changes at position 7, in the middle of the gesture, so the deck leaves the scene
  // while Duz is reaching for it. The item itself follows only when the gesture is over.
  playResourceLayerSequence(kDuz, kDeckChunk, kDeckFrames, kFrames,
                            gesture(std::size(kFrames)).commitAndShowAt(7, kDeckOfCards, kDeckTaken));
  sequence().giveItem(DuzItem::kDeckOfCards).actorPath(kBetweenTheScouts);
  _scouts.showDuz(kVanessa);
}

// ---- The underpants

void Scene5030::giveUnderpantsToVanessa() {
  if (!flag(kScoutsMet)) return say(staticCue(218));

  address(kVanessa);
  say(kUnderpantsText, 0);
  _scouts.awaitPose();
  sayAs(kVanessa, kUnderpantsText, 1);
  _scouts.turnDuz(kGladys);
  sayAs(kGladys, kUnderpantsText, 2);
  _scouts.turnDuz(kVanessa);
  // The walks that follow need the actor, which the composite draws only when the kDuz layer is
  // hidden.
  _scouts.hideDuz();
  {
    // Lives for this block only, so it is gone again before Duz takes the deck.
    const OpenFloor amongTheScouts(*this);
    showUnderpants();
    handUnderpantsOver();
  }

  // Set only after the underpants are handed over. From here on, reachForDeck() lets Duz take the
  // deck if he has not got it yet.
  setFlag(kDeckOfCards, kDeckEarned);
  if (deckGone()) {
    say(kDeckText);
  } else {
    takeDeck();
    // Vanessa's aside from handUnderpantsOver() can still be running through the whole of
    // takeDeck(), and Gladys must not talk over it.
    waitForRealtimeSpeech();
    _scouts.sayWhileDuzTurns(kGladys, kUnderpantsText, 11);
    _scouts.turnDuz(kVanessa);
    endTalk();
  }
  // If the deck was already gone, this is the only call, and without it the music would stay
  // paused.
  endTalk();  // the scouts go back to their work twice
}

void Scene5030::showUnderpants() {
  // Ends on frame 2, the rest frame of kDuzWithUnderpants, so his first line follows without a
  // jump.
  static constexpr uint8 kFrames[] = {6, 2, 1, 0, 1, 2};
  static constexpr uint8 kSpeakersInTurn[] = {kDuzWithUnderpants, kVanessa, kGladys,           kDuzWithUnderpants,
                                              kVanessa,           kGladys,  kDuzWithUnderpants};

  walkActiveActorTo({506, 376, kUpLeft});
  playResourceLayerSequence(kDuz, kUnderpantsChunk, kUnderpantsFrames, {},
                            AnimationFrameRange(kFrames, 75).unskippable().noFinalFrameDelay(), false);
  // The seven lines take variants 3 to 9 in turn, Duz having the first, the fourth and the last.
  // Variants 0 to 2 were spoken before, and 10 and 11 follow later.
  uint8 variant = 3;
  for (const uint8 speaker : kSpeakersInTurn) sayAs(speaker, kUnderpantsText, variant++);
}

// Vanessa goes on talking while he walks to the deck.
void Scene5030::handUnderpantsOver() {
  // The two tables run side by side, one position at a time, and must stay equally long. At
  // position 5, for example, Duz shows frame 6 while the other layer shows frame 5.
  static constexpr uint8 kGiving[] = {2, 2, 2, 2, 2, 6, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7};
  static constexpr uint8 kTaking[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11,
                                      11, 11, 11, 11, 11, 11, 11, 11, 11, 12, 13, 0};

  // Showing this layer makes the composite drop Vanessa's own. It has to be hidden again after the
  // gesture, or she would not come back and Duz could not be seen walking.
  layers().showLayerAtFrame(kHandOverLayer, 0);
  playResourceLayerSequence(kDuz, kUnderpantsChunk, kUnderpantsFrames, kGiving,
                            gesture(std::size(kGiving)).mappedLayerFrames(kHandOverLayer, kTaking));
  layers().setLayerVisible(kHandOverLayer, false);
  sequence().useUpItem(DuzItem::kUnderpants);

  const bool begun = startVanessasAside(kUnderpantsText, 10);
  walkActiveActorTo({522, 350, kUpRight});
  if (!begun) sayAs(kVanessa, kUnderpantsText, 10);
}

}  // namespace

std::unique_ptr<GameScene> createScene5030(KestravelEngine &engine) { return std::make_unique<Scene5030>(engine); }

}  // namespace Kestravel
