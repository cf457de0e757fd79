// The opening's office: Quill waits at his desk, Duz comes in, then Zuz, and the three talk.
#include "cutscenes/office.h"
#include "host/common/log.h"
#include "opening/office_walker.h"
#include "sound/resident_effect_player.h"

namespace Kestravel {
namespace {

constexpr OfficeScene::Setting kSetting = {.patch = 16, .quill = kQuillAlone, .clock = {44, 48, 32}};
constexpr OfficeWalker::Way kDuzsWay = {23, 24, {775, 468}, {192, 401}, 4200};
constexpr OfficeWalker::Way kZuzsWay = {25, 26, {776, 437}, {283, 366}, 3600};

constexpr uint8 kFloorChunk = 2, kFloorTableChunk = 3, kInFrontOfWalkersChunk = 6;
// The row has an entry for each value of a material byte, so after the size check in loadWalks()
// any material can index it.
constexpr size_t kFootstepRow = 1280, kFloorTableBytes = kFootstepRow + 256;
constexpr uint32 kBeatMillis = 100;

// clang-format off
constexpr OfficeLine kDuzGreetsQuill[] = {
    {kDuzCloseUp, 0, 3},
    {kQuillCloseUp, 1, 0, 1},
    {kDuzCloseUp, 1, 1},
};
constexpr OfficeLine kBeforeZuzComes[] = {
    {kDuzCloseUp, 1, 3},
    {kQuillCloseUp, 1, 4, 1},
    {kDuzCloseUp, 1, 5},
};
constexpr OfficeLine kAllThreeTalk[] = {
    {kZuzCloseUp, 1, 16},
    {kDuzCloseUp, 1, 8, 1},
    {kZuzCloseUp, 1, 17, 1},
    {kZuzCloseUp, 1, 9},
    {kQuillCloseUp, 1, 10},
    {kDuzCloseUp, 1, 11},
    {kZuzCloseUp, 1, 12, 1},
    {kDuzCloseUp, 1, 13, 1},
    {kQuillAtDesk, 1, 14},
    {kZuzCloseUp, 1, 15},
};
// clang-format on

struct Scene9100 final : OfficeScene {
  explicit Scene9100(KestravelEngine &engine)
      : OfficeScene(engine, kSetting), _footsteps(engine.isDemo() && engine.getPlatform() == Common::Platform::kDOS) {}

  bool play() override;
  void stopAudio() override;
  void drawOffice() override;
  void advanceOffice(uint32 ms) override;

  void openOffice();
  void quillIdles();
  void quillTalksAlone();
  void quillWaits();
  void duzComesIn();
  void zuzComesIn();

  bool loadWalks();
  void walk(uint32 ms);
  void reachDesk(Visitor &visitor);
  uint8 floorAt(Common::Point feet) const;

  OfficeWalker _duzWalking{kDuzsWay}, _zuzWalking{kZuzsWay};
  // Null when nobody is on the way in. Setting it starts a walk and reachDesk() ends it; the
  // walkers are members, so it owns nothing.
  OfficeWalker *_walker = nullptr;
  Common::Array<byte> _floorRuns, _floorTable, _shadows;
  ResidentSoundEffectPlayer _footsteps;
};

// ---- The script

bool Scene9100::play() {
  // load() goes first: loadWalks() builds the shadow table from the base palette and reads its
  // chunks through the resources.
  if (!load() || !loadWalks()) return false;
  openOffice();
  quillIdles();
  quillIdles();
  quillTalksAlone();
  quillWaits();

  duzComesIn();
  say(kDuzGreetsQuill);
  turnQuill(kQuillTurns);
  say({kQuillAtDesk, 1, 2});
  turnQuill(kQuillTurnsBack);
  say(kBeforeZuzComes);

  zuzComesIn();
  say(kAllThreeTalk);
  closeCurtain();
  return endInBlack();
}

// The colour of Duz's voice is there from the first picture until the first close-up.
void Scene9100::openOffice() {
  // The copy is needed because the colour is changed in place. Just the base palette is put back
  // afterwards; the shown palette is not touched here, so the colour lasts on screen.
  const Common::Array<uint8> loaded(basePalette().begin(), basePalette().end());
  setPaletteColour(basePalette(), kOutsideVoiceColour, kDuzColour);
  openCurtain();
  std::ranges::copy(loaded, basePalette().begin());
}

void Scene9100::quillIdles() {
  // A blink adds a beat of its own: 20 beats take 2 seconds, and each blink 100 ms more.
  for (int beat = 0; beat < 20; ++beat) {
    if (oneIn(TalkingFigure::kBlinkOdds)) {
      showQuill(kQuillAloneBlinking);
      if (pause(kBeatMillis)) break;
      showQuill(kQuillAlone);
    }
    if (pause(kBeatMillis)) break;
  }
  playSound(14, 100);
  moveQuill(2, 10);
  moveQuill(kQuillAlone, kQuillAlone);
}

void Scene9100::quillTalksAlone() {
  moveQuill(11, 14);
  playSound(12, 12);
  settleQuill(kQuillAloneTalking);
  say({kQuillAtDesk, 0, 0});
  moveQuill(20, 20);
  playSound(13, 12);
  moveQuill(21, 22);
}

void Scene9100::quillWaits() {
  // A blink takes up a beat here and adds none, so the wait is 12 seconds. Beats count from 1, so
  // the sound comes after 100 pauses, 10 seconds in.
  for (int beat = 1; beat <= 120; ++beat) {
    showQuill(oneIn(TalkingFigure::kBlinkOdds) ? kQuillForwardBlinking : kQuillForward);
    if (pause(kBeatMillis)) break;
    if (beat == 100) playSound(15, 100);
  }
  settleQuill(kQuillForward);
}

void Scene9100::duzComesIn() {
  say({kDuzOutside, 0, 1});
  // This is enough to set him walking: advanceOffice() moves him while the next line is spoken.
  _walker = &_duzWalking;
  say({kQuillAtDesk, 0, 2});  // however far Duz gets meanwhile
  reachDesk(_duz);
}

void Scene9100::zuzComesIn() {
  cutToOffice();
  // Duz is inside by now, so the outside voice's colour passes to Zuz before Zuz speaks.
  setColour(kOutsideVoiceColour, kZuzColour);
  turnQuill(kQuillTurns);
  playSound(16, 100);
  say({kQuillAtDesk, 1, 6});
  turnQuill(kQuillTurnsBack);
  moveVisitor(_duz, 100);

  say({kZuzOutside, 1, 7});
  _walker = &_zuzWalking;
  animateFor(kZuzsWay.millis, [this](uint32 ms) { walk(ms); });  // even the clock stands still
  reachDesk(_zuz);
  moveVisitor(_zuz, 50);
}

// ---- Walking

bool Scene9100::loadWalks() {
  if (!resources().loadVariableChunk(kFloorChunk, _floorRuns) ||
      !resources().loadVariableChunk(kFloorTableChunk, _floorTable))
    return false;
  // walk() indexes the footstep row without a test, so a short table must be turned down here.
  if (_floorTable.size() < kFloorTableBytes) {
    warning("%s chunk 3 is shorter than the scene footstep map", kOfficeArchive);
    return false;
  }
  buildPresentationPaletteRemapTable(basePalette(), _shadows);
  return _duzWalking.load(kOfficeArchive) && _zuzWalking.load(kOfficeArchive);
}

void Scene9100::advanceOffice(uint32 ms) {
  OfficeScene::advanceOffice(ms);
  if (_walker) walk(ms);
}

void Scene9100::walk(uint32 ms) {
  if (!_walker->advance(ms)) return;
  const Common::Point feet = _walker->position();
  // Material 3 takes its sample number from byte 1283 of the table, and feet.x places the sound.
  if (_walker->putsFootDown()) _footsteps.playSampleAt(_floorTable[kFootstepRow + floorAt(feet)], feet.x, 0);
  drawOffice();
}

void Scene9100::reachDesk(Visitor &visitor) {
  _walker = nullptr;
  visitor.atDesk = true;
}

// The floor is a picture of materials, in runs of {u8 material, u16 length}.
uint8 Scene9100::floorAt(Common::Point feet) const {
  // The rows are laid end to end. With runs {2, 100} and {5, 50}, offset 120 passes the first,
  // becomes 20 and falls into the second: material 5. A zero length or the end of the runs gives
  // 0.
  int offset = feet.y * kSceneWidth + feet.x;
  for (Common::ByteReader runs(_floorRuns); runs.left() >= 3;) {
    const int material = runs.u8(), length = runs.u16();
    if (length == 0) break;
    if (offset < length) return material;
    offset -= length;
  }
  return 0;
}

void Scene9100::drawOffice() {
  OfficeScene::drawOffice();
  if (!_walker) return;
  // Drawn after the office and before the blocks that stand in front, so that those can hide the
  // walker.
  _walker->draw(framebuffer().surface(), _shadows);
  drawBlocks(kInFrontOfWalkersChunk);
}

void Scene9100::stopAudio() {
  OfficeScene::stopAudio();
  // The footsteps have a player of their own, which OfficeScene knows nothing of.
  _footsteps.stop();
}

}  // namespace

std::unique_ptr<GameScene> createScene9100(KestravelEngine &engine) { return std::make_unique<Scene9100>(engine); }

}  // namespace Kestravel
