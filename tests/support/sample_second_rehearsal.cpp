#include "tests/support/sample_second_rehearsal.h"

#include <algorithm>
#include <bit>
#include <cstdio>
#include <numeric>
#include <set>

#include "host/common/text.h"
#include "host/system/osystem.h"
#include "tests/support/record_fields.h"
#include "tests/support/sample_second_game.h"
#include "tests/support/sample_second_rooms.h"
#include "tests/support/velmora_formats.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

struct Field {
  uint8 *value;
  uint8 highest;
};
using Common::String;
using Fields = Common::Array<Field>;

// clang-format off
#define FIELD(name, highest) {&record.name, highest},
Fields fieldsOf(VelmoraSaveState::RoomState &record) { return {VELMORA_ROOM_STATE(FIELD)}; }
Fields fieldsOf(VelmoraSaveState::Hospital &record) { return {VELMORA_HOSPITAL(FIELD)}; }
Fields fieldsOf(VelmoraSaveState::Museum &record) { return {VELMORA_MUSEUM(FIELD)}; }
Fields fieldsOf(VelmoraSaveState::Desert &record) { return {VELMORA_DESERT(FIELD)}; }
Fields fieldsOf(VelmoraSaveState::Town &record) { return {VELMORA_TOWN(FIELD)}; }
Fields fieldsOf(VelmoraSaveState::Hopi &record) { return {VELMORA_HOPI(FIELD)}; }
Fields fieldsOf(VelmoraSaveState::Finale &record) { return {VELMORA_FINALE(FIELD)}; }
#undef FIELD
// clang-format on

Fields fieldsOf(VelmoraSaveState &story, uint8 chapter) {
  switch (chapter) {
  case Chapter::kHospital: return fieldsOf(story.hospital);
  case Chapter::kMuseum: {
    Fields fields = fieldsOf(story.museum), more = fieldsOf(story.roomState);
    fields.insert(fields.end(), more.begin(), more.end());
    return fields;
  }
  case Chapter::kDesert: return fieldsOf(story.desert);
  case Chapter::kTown: return fieldsOf(story.town);
  case Chapter::kHopi: return fieldsOf(story.hopi);
  default: return fieldsOf(story.finale);
  }
}

// A value for a field of the story.
struct Setting {
  uint8 *field;
  uint8 value;

  void apply() const { *field = value; }
};

// How a room is at one time in the story.
struct Moment {
  Spots spots;
  std::map<uint16, uint16> pictures;  // by chunk: the frame that is to be seen
};

// In the rehearsed archive each patch and each animation is one pixel in the room's top row. Its colour is the frame.
int pixelOf(int chunk) { return 2 * chunk; }

constexpr uint16 kFirstFrame = 1, kEndOfFrames = 1000;

Bytes markedArchive(const VelmoraRoom &rehearsed) {
  SampleGame::Chunks chunks;
  const auto pixel = [](int frame) {
    Graphics::ManagedSurface picture(1, 1, kVelmoraPixelFormat);
    picture.fillRect(picture.bounds(), uint16(kFirstFrame + frame));
    return picture;
  };
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    const VelmoraRoom &room = entry->room;
    if (room.archiveName() != rehearsed.archiveName()) continue;
    addSampleRoom(chunks, room, SampleGame::Look::kPlain);
    for (const Common::Array<Clip> *clips : {&room.loops, &room.clips})
      for (const Clip &clip : *clips) {
        Frames pictures;
        Common::Array<int> order;
        for (int frame = 0; frame < clip.frames; ++frame) {
          pictures.push_back(pixel(frame));
          order.push_back(frame);
        }
        chunks.emplace(clip.chunk, spanAnimation(pictures, order, {pixelOf(clip.chunk), 0}));
      }
  }
  for (int chunk = 0; chunk < rehearsed.chunkCount(); ++chunk)
    chunks.emplace(chunk, blockList(pixel(0), {pixelOf(chunk), 0}));
  return chunkArchive(chunks, {}, rehearsed.chunkCount());
}

// Lays plain data over those of the running system.
class PlainData {
public:
  explicit PlainData(const VelmoraRoom &room) {
    static const std::shared_ptr<SampleGame> kGame = SampleGame::second();
    kGame->set(room.archiveName(), markedArchive(room));
    OSystem::current().files().add(kName, kGame, kFirst);
  }
  ~PlainData() { OSystem::current().files().remove(kName); }
  PlainData(const PlainData &) = delete;

private:
  static constexpr const char *kName = "rehearsal";
  static constexpr int kFirst = 1000;
};

class Stage {
public:
  explicit Stage(const VelmoraRoom &room) : _room(room), _data(room), _boxes(hotspotBoxes(room)) {
    _strings.load(Common::Language::kEnglish);
    forEachField(_state, [this](const String &, uint8 &field, uint8) { _fields.push_back(&field); });
    startItems();
    open(_room.number, false);
  }

  void open(uint16 number, bool entering) {
    _state.room = number;
    _state.actorX = _room.entry.x;
    _state.actorY = _room.entry.y;
    _scene = findVelmoraEntry(number)->create(_audio, _inventory, _strings, _state);
    if (!_scene->load(number) || !_scene->restoreState(_now, entering))
      throw std::runtime_error(Common::format("Cannot rehearse room %u", number));
    _scene->resume();
  }

  void watch(Rehearsal &rehearsal);
  void findChanges(Rehearsal &rehearsal);
  void tryEverything(Rehearsal &rehearsal);
  void tryLater(Rehearsal &rehearsal);

private:
  VelmoraRoomScene &scene() { return static_cast<VelmoraRoomScene &>(*_scene); }
  bool left() const { return _scene->transition().room || _scene->escaped(); }
  void startItems();  // as the chapter begins with them; the story goes on
  Spots spots();
  std::map<uint16, uint16> pictures();
  Common::Array<Setting> findSettings();
  Common::Array<Moment> findMoments();
  bool act(const VelmoraHotspot &spot, VelmoraVerb verb, uint8 item, Rehearsal &rehearsal);
  Common::Array<uint8> story() const;
  Common::Array<uint16> entrances() const;
  void playOn(Rehearsal &rehearsal);
  void note(Rehearsal &rehearsal);

  const VelmoraRoom &_room;
  PlainData _data;
  Boxes _boxes;
  Audio::Mixer _mixer;
  VelmoraStrings _strings;
  VelmoraAudio _audio{_mixer, VelmoraGameType::kFull};
  VelmoraSaveState _state;
  Common::Array<const uint8 *> _fields;  // of this state
  VelmoraInventory _inventory{_strings, _state};
  std::unique_ptr<VelmoraScene> _scene;
  std::set<uint16> _figures;  // their animations
  uint32 _now = 0;
  uint8 _hotspot = 0;  // that is tried
  VelmoraVerb _verb = VelmoraVerb::kLook;
  uint8 _item = 0;
  bool _filmSeen = false;
};

void Stage::startItems() {
  _state.hospitalItems = {};
  _state.museumItems = {};
  _state.desertItems = {};
  _state.townItems = {};
  _state.hopiItems = {};
  _state.finaleItems = {};
  _inventory.startChapter(velmoraChapterOf(_room.number));
}

Spots Stage::spots() {
  scene().updateMaps();
  Spots spots;
  for (const auto &[value, box] : _boxes) {
    const uint8 hotspot = scene().map().hotspotAt(box.center());
    spots[value] = _room.findHotspot(hotspot) ? hotspot : 0;
  }
  for (auto &[value, hotspot] : spots)  // one box for each
    if (hotspot && value != hotspot && spots[hotspot] == hotspot) hotspot = 0;
  return spots;
}

std::map<uint16, uint16> Stage::pictures() {
  const Graphics::ManagedSurface screen = scene().picture();
  std::map<uint16, uint16> seen;
  for (uint16 chunk = 0; chunk < _room.chunkCount(); ++chunk) {
    const uint16 colour = screen.row565(kVelmoraViewport.top)[pixelOf(chunk)];
    if (colour >= kFirstFrame && colour < kEndOfFrames)
      seen[chunk] = _figures.contains(chunk) ? 0 : colour - kFirstFrame;
  }
  return seen;
}

// What changes by itself in a while is a figure.
void Stage::watch(Rehearsal &rehearsal) {
  constexpr int kPictures = 20;
  constexpr uint32 kPause = 500;
  scene().setActorShown(false);
  scene().setCamera({});
  rehearsal.atRest = pictures();
  for (int picture = 0; picture < kPictures; ++picture) {
    scene().update(_now += kPause, 0, false);
    const std::map<uint16, uint16> seen = pictures();
    for (const auto &[chunk, frame] : seen)
      if (const auto before = rehearsal.atRest.find(chunk); before == rehearsal.atRest.end() || before->second != frame)
        _figures.insert(chunk);
  }
}

// Those that change where hotspots answer, at once or after another of them.
Common::Array<Setting> Stage::findSettings() {
  const VelmoraSaveState begun = _state;
  Common::Array<Setting> settings;
  std::set<uint8 *> known;
  for (size_t i = 0; i <= settings.size(); ++i) {
    if (i) settings[i - 1].apply();
    const Spots before = spots();
    for (const Field &field : fieldsOf(_state, velmoraChapterOf(_room.number))) {
      if (known.contains(field.value)) continue;
      const uint8 kept = *field.value;
      for (int value = 0; value <= field.highest; ++value) {
        const Setting setting{field.value, uint8(value)};
        setting.apply();
        if (spots() == before) continue;
        settings.push_back(setting);
        known.insert(field.value);
      }
      *field.value = kept;
    }
    _state = begun;
  }
  return settings;
}

// The room as new, and after every choice of a few settings.
Common::Array<Moment> Stage::findMoments() {
  constexpr int kMostSettings = 3;
  const VelmoraSaveState begun = _state;
  const Common::Array<Setting> settings = findSettings();
  Common::Array<Moment> moments;
  for (unsigned choice = 0; choice < 1u << settings.size(); ++choice) {
    if (std::popcount(choice) > kMostSettings) continue;
    for (size_t i = 0; i < settings.size(); ++i)
      if (choice >> i & 1) settings[i].apply();
    scene().rebuild();
    moments.push_back({spots(), pictures()});
    _state = begun;
  }
  return moments;
}

void keepCommon(Spots &spots, const Spots &others) {
  std::erase_if(spots, [&](const auto &spot) { return others.at(spot.first) != spot.second; });
}

// A picture tells what is always so while it is to be seen. What no picture tells is there from the beginning.
void Stage::findChanges(Rehearsal &rehearsal) {
  scene().setActorShown(false);
  scene().setCamera({});
  auto &background = rehearsal.background;
  auto &pictures = rehearsal.pictures;
  const Common::Array<Moment> moments = findMoments();
  background = moments[0].spots;
  for (const Moment &moment : moments) {
    keepCommon(background, moment.spots);
    for (const auto &[chunk, frame] : moment.pictures)
      keepCommon(pictures[chunk].try_emplace(frame, moment.spots).first->second, moment.spots);
  }
  for (const auto &[value, box] : _boxes) {
    std::set<uint8> untold;
    for (const Moment &moment : moments) {
      const auto tells = [&](const auto &picture) { return pictures[picture.first][picture.second].contains(value); };
      if (std::ranges::none_of(moment.pictures, tells)) untold.insert(moment.spots.at(value));
    }
    background.emplace(value, untold.contains(value) ? value : untold.size() == 1 ? *untold.begin() : 0);
  }

  std::set<uint8> seen;
  for (const auto &[value, hotspot] : background) seen.insert(hotspot);
  for (auto &[chunk, frames] : pictures)
    for (auto &[frame, spots] : frames) {
      std::erase_if(spots, [&](const auto &spot) { return background.at(spot.first) == spot.second; });
      for (const auto &[value, hotspot] : spots) seen.insert(hotspot);
    }
  std::erase_if(pictures, [](const auto &picture) {
    return std::ranges::all_of(picture.second, [](const auto &frame) { return frame.second.empty(); });
  });
  for (auto &[value, hotspot] : background)
    if (_room.findHotspot(value) && !seen.contains(value)) hotspot = value;
}

// Comes in by every way, and tries each hotspot.
void Stage::tryEverything(Rehearsal &rehearsal) {
  const uint8 chapter = velmoraChapterOf(_room.number);
  for (const uint16 entrance : entrances()) {
    open(entrance, true);
    playOn(rehearsal);
  }

  for (const VelmoraHotspot &spot : _room.hotspots) {
    act(spot, VelmoraVerb::kLook, 0, rehearsal);
    startItems();
    act(spot, VelmoraVerb::kUse, 0, rehearsal);
    for (uint8 item = 1; item <= kVelmoraChapters[chapter].items; ++item) _inventory.add(item);
    for (const ItemUse &use : _room.itemUses)
      if (use.on == spot.id) act(spot, VelmoraVerb::kUse, std::max<uint8>(use.items.front(), 1), rehearsal);
  }
}

Common::Array<uint16> Stage::entrances() const {
  Common::Array<uint16> numbers{_room.number};
  for (const uint16 variant : findVelmoraEntry(_room.number)->variants)
    if (variant) numbers.push_back(variant);
  return numbers;
}

// Much changes something only at its time in the story, so this tries everything at several. What has done nothing,
// items and people are tried at many more, half of them with full pockets.
void Stage::tryLater(Rehearsal &rehearsal) {
  constexpr int kTimes = 6, kManyTimes = 30;
  const uint8 chapter = velmoraChapterOf(_room.number);
  Common::Array<uint8> allItems(kVelmoraChapters[chapter].items);
  std::iota(allItems.begin(), allItems.end(), uint8(1));
  Common::RandomSource random("rehearsal");
  random.setSeed(_room.number);
  for (int time = 0; time < kManyTimes; ++time) {
    VelmoraSaveState story = _state;
    forEachField(story,
                 [&](const String &, uint8 &field, uint8 highest) { field = uint8(random.getRandomNumber(highest)); });
    story.items = time < kTimes || time % 2 ? kChapterRules[chapter].startItems : allItems;
    const bool talks = !rehearsal.questions.empty();
    for (const uint16 entrance : time < kTimes || talks ? entrances() : Common::Array<uint16>()) {
      _state = story;
      _hotspot = _item = 0;
      open(entrance, true);
      playOn(rehearsal);
    }
    const auto begin = [&] {
      _state = story;
      open(_room.number, false);
      playOn(rehearsal);
      return !left();
    };
    if (!begin()) continue;
    const auto tryThen = [&](const VelmoraHotspot &spot, VelmoraVerb verb, uint8 item) {
      _state.items = item ? allItems : story.items;
      if (act(spot, verb, item, rehearsal)) begin();
    };
    for (const VelmoraHotspot &spot : _room.hotspots) {
      for (const VelmoraVerb verb : {VelmoraVerb::kLook, VelmoraVerb::kUse})
        if (time < kTimes || spot.cursor == kTalkCursor || !rehearsal.busy.contains(spot.id)) tryThen(spot, verb, 0);
      for (const ItemUse &use : _room.itemUses) {
        const uint8 item = use.items.front();
        const bool isKnown = time >= kTimes && rehearsal.tools.contains({spot.id, item});
        if (use.on == spot.id && item && !isKnown) tryThen(spot, VelmoraVerb::kUse, item);
      }
    }
  }
}

// True: it has changed something.
bool Stage::act(const VelmoraHotspot &spot, VelmoraVerb verb, uint8 item, Rehearsal &rehearsal) {
  if (left() || scene().busy()) open(_room.number, false);
  _hotspot = spot.id;
  _verb = verb;
  _item = item;
  _filmSeen = false;
  const Common::Array<uint8> before = story();
  scene().actOn(spot.id, verb, item);
  playOn(rehearsal);

  const uint8 found = _inventory.takeNewItem();
  const bool changes = left() || _filmSeen || story() != before;
  if (changes) item ? void(rehearsal.tools.emplace(spot.id, item)) : void(rehearsal.busy.insert(spot.id));
  if (!item && verb == VelmoraVerb::kUse) {
    if (left()) rehearsal.waysOut.insert(spot.id);
    if (found) rehearsal.finds.try_emplace(spot.id, found);
  }
  return changes;
}

Common::Array<uint8> Stage::story() const {
  Common::Array<uint8> values = _state.items;
  for (const uint8 *field : _fields) values.push_back(*field);
  return values;
}

void Stage::playOn(Rehearsal &rehearsal) {
  constexpr uint32 kFrame = 100;
  constexpr int kPatience = 3000;
  Inquiry talk(rehearsal.questions);
  Common::Array<uint8> before;
  for (int frame = 0; frame < kPatience && !talk.tooLong(); ++frame) {
    _now += kFrame;
    _mixer.mix(nullptr, Audio::Mixer::kRate * kFrame / 1000);
    scene().update(_now, 0, false);
    note(rehearsal);
    scene().playingVideo() ? scene().skipVideo() : scene().skipSpeech();
    if (left()) break;
    if (const Common::Array<DialogueChoice> choices = scene().offeredChoices(); !choices.empty()) {
      if (std::exchange(before, story()) != before) talk.noteChange();
      scene().chooseDialogue(talk.choose(choices));
    } else if (scene().idle()) {
      break;
    }
  }
  if (story() != before) talk.noteChange();
  scene().captureState();
}

void Stage::note(Rehearsal &rehearsal) {
  const bool inFilm = scene().playingVideo();
  _filmSeen |= inFilm;
  int cue, line;
  const Speaker speaker = scene().speaking() ? scene().speaker() : kSecondPartner;  // who taunts or mutters
  if (!inFilm && std::sscanf(Common::toUtf8(scene().subtitle()).c_str(), "Line %d/%d", &cue, &line) == 2)
    rehearsal.lines.try_emplace({cue, line}, speaker, _hotspot, _verb, _item);

  if (!scene().actorReplaced()) return;
  for (const Clip &clip : _room.clips)
    if (scene().playing(clip) && !_figures.contains(clip.chunk))
      rehearsal.poses.try_emplace(clip.chunk, scene().actor(), scene().actorFacing());
}

}  // namespace

const Rehearsal &rehearse(const VelmoraRoom &room) try {
  static std::map<uint16, Rehearsal> rehearsals;
  const auto [found, isNew] = rehearsals.try_emplace(room.number);
  if (!isNew) return found->second;
  Stage stage(room);
  stage.watch(found->second);
  stage.findChanges(found->second);
  stage.tryEverything(found->second);
  stage.tryLater(found->second);
  return found->second;
} catch (const std::exception &failure) {
  throw std::runtime_error(Common::format("Room %u: %s", room.number, failure.what()));
}

}  // namespace Kestravel::Velmora
