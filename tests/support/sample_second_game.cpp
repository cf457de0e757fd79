#include "tests/support/sample_second_game.h"

#include "resources/scene_text_store.h"
#include "sound/pcm_bank.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_second_lines.h"
#include "tests/support/sample_second_resident.h"
#include "tests/support/sample_second_rooms.h"
#include "tests/support/sample_shack.h"
#include "tests/support/sample_sound.h"
#include "tests/support/velmora_formats.h"
#include "velmora/media/film.h"
#include "velmora/presentation/opening.h"
#include "velmora/scene/rooms.h"

namespace Kestravel::Velmora {
namespace {

using Look = SampleGame::Look;

constexpr int kFilmStages[] = {801, 802};  // of the ending
constexpr int kOpeningCue = 0, kEpilogueCue = 10, kDemoEndingCue = 11;
constexpr char kFirstLetter = 'B', kLastLetter = 'I';
constexpr unsigned kLastFilm = 10, kLastPart = 8;

// Two lines for opening, cards and endings; the epilogue asks for its lines one by one.
TextLines::Cues narration(Look look) {
  TextLines::Cues lines;
  for (int cue = kOpeningCue; cue <= kDemoEndingCue; ++cue) {
    for (int line = 0; line < (cue == kEpilogueCue ? 20 : 2); ++line) {
      lines[cue].push_back(Common::format("Line %d/%d", cue, line));
    }
  }
  if (look == Look::kPlain) return lines;
  lines[kOpeningCue] = {
      "This is Velmora on sample data: the rules are the game's, but every picture, line and sound is made up. A click "
      "turns the page, and Escape skips these words.",
      "The left button uses a thing, the right button looks at it. People are talked to. Below the picture stands what "
      "either button does.",
      "Golden boxes lead to other rooms, some of them only later. A wide room scrolls when the pointer is at the edge "
      "of "
      "the screen.",
      "What you carry is at the upper edge. A right click on an item often tells what it goes with. To use it, click "
      "on "
      "it, and then on a box or on another item.",
      "Space skips a line, Escape a film, and F1 opens the menu."};
  for (int chapter = 1; chapter <= kVelmoraLastChapter; ++chapter)
    lines[chapter] = {"Here the narrator sets the scene."};
  lines[kEpilogueCue] = {"Here he begins to tell how it all ended.",
                         "And there he is, on a beach.",
                         "Here he thinks of the town,",
                         "of the museum and the desert,",
                         "and of all whom he met there.",
                         "Here he looks out to sea,",
                         "says his last words,",
                         "and the view goes up to the sky."};
  for (int cue = kVelmoraLastChapter + 1; cue < kEpilogueCue; ++cue)
    lines[cue] = {"Here the narrator tells how it ends."};
  lines[kDemoEndingCue] = {"Here the demo ends. Thank you for playing."};
  return lines;
}

Bytes makeTexts(VelmoraGameType edition, Look look) {
  TextLines lines{
      .stage = [](int text, int variant) { return Common::format("Line %d/%d", text, variant); },
      .fixed = [](int record) { return Common::format("Remark %d", record - 1); },
      .ownStages = {{kNarratorStage, narration(look)}},
  };
  if (look == Look::kLabelled) {
    addShackLines(lines);
    if (edition != VelmoraGameType::kShackDemo) {
      addItemLines(lines);
      addRoomLines(lines);
      for (const int films : kFilmStages) lines.ownStages[films];  // without lines
    }
  }
  return textArchive(lines);
}

void provideResident(SampleGame &game, VelmoraGameType edition, Look look) {
  game.provide(kTextArchive, [edition, look] {
    static const Bytes kPlain = makeTexts(VelmoraGameType::kFull, Look::kPlain);  // nearly every test needs them
    return look == Look::kPlain ? kPlain : makeTexts(edition, look);
  });
  game.provideChunks(
      "RESOURCE.000", [look] { return sampleResidentEntries(look); },
      [](const SampleGame::Chunks &entries) { return velmoraResidentArchive(entries); });
}

void provideSound(SampleGame &game, Look look) {
  game.provide(musicBankName(1), [look] { return soundBank(kMusicBank.entries, softTone(look, 4000, 196, 2)); });
  game.provide(soundBankName(1), [look] { return soundBank(kSoundBank.entries, softTone(look, 100, 440, 1)); });
  for (int chapter = 2; chapter <= kVelmoraLastChapter; ++chapter) {
    game.link(musicBankName(chapter), musicBankName(1));
    game.link(soundBankName(chapter), soundBankName(1));
  }
}

Bytes portrait(Look look) {
  const Common::Point size = look == Look::kPlain ? Common::Point(8, 5) : Common::Point(512, 300);
  Frames pictures;
  for (const int mouth : {0, 100, 50, 20}) {
    SampleArt::Canvas canvas(pictures.emplace_back(size.x, size.y, kVelmoraPixelFormat));
    const int height = size.y * 5 / 2;
    const Common::Point feet{size.x / 2, height + size.y / 6};
    canvas.ground(size.y);
    canvas.body(feet, height, 180);
    canvas.head(feet, height, 180, mouth);
    if (look == Look::kLabelled) canvas.centredText("Escape skips the film", {size.x / 2, 6}, SampleArt::kGrey);
  }
  return portraitChunk(pictures);
}

// One film and one set of portraits stand for all. For people it lasts only seconds.
void provideFilms(SampleGame &game, Look look) {
  constexpr uint32 kFrames = 3100, kFramesPerPicture = 20;
  game.provide("SAMPLE.AVI", [look] {
    if (look == Look::kLabelled) return sampleFilm("A film", kFrames / kFramesPerPicture, kFramesPerPicture);
    static const Bytes kFilm = film(kFrames);
    return kFilm;
  });
  game.provide("SAMPLE.POR", [look] { return chunkArchive({}, portrait(look)); });
  for (char letter = kFirstLetter; letter <= kLastLetter; ++letter) {
    for (unsigned number = 0; number <= kLastFilm; ++number) {
      for (unsigned part = 1; part <= kLastPart; ++part) game.link(velmoraFilmName(letter, number, part), "SAMPLE.AVI");
      game.link(velmoraPortraitName(letter, number), "SAMPLE.POR");
    }
  }
}

const char *archiveThatTells(VelmoraGameType edition) {
  if (edition == VelmoraGameType::kShackDemo) return "RESOURCE.E03";
  return edition == VelmoraGameType::kMuseumDemo ? "RESOURCE.D05" : "RESOURCE.F35";
}

void provideRooms(SampleGame &game, VelmoraGameType edition, Look look) {
  std::map<Common::Path, Common::Array<const VelmoraRoom *>> archives{{archiveThatTells(edition), {}}};
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    if (velmoraEditionHasRoom(edition, entry->room.number)) archives[entry->room.archiveName()].push_back(&entry->room);
  }
  for (const auto &archive : archives) {
    const Common::Array<const VelmoraRoom *> &rooms = archive.second;
    const int count = rooms.empty() ? 40 : rooms[0]->chunkCount();
    const auto build = [rooms, look] {
      SampleGame::Chunks chunks;
      for (const VelmoraRoom *room : rooms) {
        if (room->number == kVelmoraShack && look == Look::kLabelled)
          addLabelledShack(chunks, *room);
        else
          addSampleRoom(chunks, *room, look);
      }
      return chunks;
    };
    game.provideChunks(archive.first, build, [count](const SampleGame::Chunks &chunks) {
      return chunkArchive(chunks, kVelmoraFiller, count);
    });
  }
}

}  // namespace

Bytes sampleFilm(const char *title, int pictures, uint32 framesPerPicture) {
  constexpr int kWidth = 256, kHeight = 150, kKeyFrameEvery = 25;
  Frames frames;
  for (int step = 0; step < pictures; ++step) {
    SampleArt::Canvas canvas(frames.emplace_back(kWidth, kHeight, kVelmoraPixelFormat));
    canvas.ground(110);
    canvas.centredText(title, {kWidth / 2, 6}, SampleArt::kGold);
    canvas.centredText("Escape skips it", {kWidth / 2, 20}, SampleArt::kGrey);
    canvas.body({20 + step * (kWidth - 40) / pictures, 140}, 90, 90, std::abs(step % 20 - 10) * 20 - 100);
  }
  return film(frames, kKeyFrameEvery, framesPerPicture);
}

std::shared_ptr<SampleGame> sampleSecondGame(VelmoraGameType edition, Look look) {
  auto game = std::make_shared<SampleGame>();
  provideResident(*game, edition, look);
  provideSound(*game, look);
  provideFilms(*game, look);
  if (look == Look::kLabelled) {
    provideShackFilms(*game);
    provideShackNames(*game);
  }
  provideRooms(*game, edition, look);
  return game;
}

void provideSecondCut(SampleGame &game) {
  for (char letter = kFirstLetter; letter <= kLastLetter; ++letter)
    for (unsigned number = 0; number <= kLastFilm; ++number)
      game.set(Common::format("DATAV%c%02u.000", letter, number), {0});
}

}  // namespace Kestravel::Velmora

std::shared_ptr<SampleGame> SampleGame::second(Look look) {
  using namespace Kestravel::Velmora;
  return sampleSecondGame(VelmoraGameType::kFull, look);
}
