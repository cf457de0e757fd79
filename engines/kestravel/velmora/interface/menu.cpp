/*
 * Runs the game menu, its options and the chapter menu, each as a loop around a page that returns
 * the picked line. run() takes the game's picture as a darkened backdrop and returns a command for
 * the caller to carry out, while options are edited on the spot. After the answer kChapters the
 * backdrop is kept for chooseChapter(), which frees it at the end. An empty backdrop tells the
 * chapter menu that no game is running, which changes its lines and how it can be left.
 */
#include "velmora/interface/menu.h"

#include <algorithm>

#include "host/common/config.h"
#include "host/engine/engine.h"
#include "host/system/osystem.h"
#include "velmora/interface/layout.h"
#include "velmora/interface/menu_page.h"
#include "velmora/interface/paint.h"
#include "velmora/media/strings.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

using Answer = VelmoraMenu::Answer;

struct Command {
  const char *name;
  std::optional<Answer> answer;  // none: opens the options
};

constexpr Command kCommands[] = {
    {"continue", Answer::kContinue}, {"save", Answer::kSave},   {"load", Answer::kLoad},
    {"chapters", Answer::kChapters}, {"options", std::nullopt}, {"quit", Answer::kQuit},
};

struct Option {
  const char *name, *key;
  bool isVolume = false;
};

constexpr Option kOptions[] = {
    {"music", "music_volume", true},    {"effects", "sfx_volume", true}, {"speech", "speech_volume", true},
    {"subtitles", "subtitles"},         {"antialias", kAntialiasKey},    {"fastScrolling", kFastScrollingKey},
    {"pointerSound", kPointerSoundKey},
};

constexpr int kFullVolume = 256, kVolumeStep = kFullVolume / 4;

int volumeOf(const Option &option) {
  // Configured values outside 0 to 256 are pulled into range, so the percentage and the step can
  // rely on it.
  return std::clamp(OSystem::current().config().getInt(option.key), 0, kFullVolume);
}

Common::U32String valueText(const Option &option, const VelmoraStrings &strings) {
  if (option.isVolume) return Common::fromUtf8(Common::format("%d%%", volumeOf(option) * 100 / kFullVolume));
  return strings.text(OSystem::current().config().getBool(option.key) ? "on" : "off");
}

// A volume goes down to the quarter below it, and from silent to full.
void step(const Option &option) {
  Common::ConfigManager &config = OSystem::current().config();
  if (!option.isVolume) return config.setBool(option.key, !config.getBool(option.key));
  const int volume = volumeOf(option);
  // Taking one off first makes an exact quarter move down as well: 200 gives 192, 192 gives 128,
  // 64 gives 0, and 0 gives 256.
  config.setInt(option.key, volume ? (volume - 1) / kVolumeStep * kVolumeStep : kFullVolume);
  if (Engine *engine = OSystem::current().getEngine()) engine->syncSoundSettings();
}

}  // namespace

Answer VelmoraMenu::run(Graphics::ManagedSurface behind, bool canSave) {
  _backdrop = std::move(behind);
  darken(_backdrop, layout::kScreen);
  const Answer answer = chooseCommand(canSave);
  // The chapter menu is drawn over the same backdrop and reads it as the sign of a running game,
  // so it must outlive this answer.
  if (answer != Answer::kChapters) _backdrop.free();
  return answer;
}

Answer VelmoraMenu::chooseCommand(bool canSave) {
  Common::Array<Command> commands;
  Common::Array<MenuLine> lines;
  for (const Command &command : kCommands) {
    if (command.answer == Answer::kChapters && _type != VelmoraGameType::kFull) continue;
    // Both arrays grow together, so a picked line finds its command even when the chapters line is
    // left out.
    commands.push_back(command);
    lines.push_back({_strings.text(command.name), canSave || command.answer != Answer::kSave});
  }
  MenuPage page(_backdrop, _strings.text("menu"));
  while (const std::optional<size_t> line = page.pick(lines)) {
    const std::optional<Answer> answer = commands[*line].answer;
    // Options and a refused quit stay in the loop and show the page again; closing the page counts
    // as continuing.
    if (!answer)
      editOptions();
    else if (answer != Answer::kQuit || confirm(lines[*line].label))
      return *answer;
  }
  return Answer::kContinue;
}

bool VelmoraMenu::confirm(Common::U32String action) {
  constexpr size_t kActionLine = 0, kBackLine = 1;
  MenuPage page(_backdrop, _strings.text("sure"), kBackLine);
  // Closing the page gives no line, which differs from kActionLine and so counts as a refusal.
  return page.pick({{std::move(action)}, {_strings.text("back")}}) == kActionLine;
}

void VelmoraMenu::editOptions() {
  MenuPage page(_backdrop, _strings.text("options"));
  for (;;) {
    // Built anew in each round, because step() has just changed one of the values shown.
    Common::Array<MenuLine> lines;
    for (const Option &option : kOptions)
      lines.push_back({_strings.text(option.name), true, valueText(option, _strings)});
    lines.push_back({_strings.text("back")});
    const std::optional<size_t> line = page.pick(lines);
    if (!line || *line == std::size(kOptions)) break;
    step(kOptions[*line]);
  }
  // Steps change only the configuration in memory; it is written once, on leaving the page.
  OSystem::current().config().flushToDisk();
}

uint8 VelmoraMenu::chooseChapter(uint8 reached) {
  const uint8 chapter = pickChapter(reached);
  _backdrop.free();
  return chapter;
}

uint8 VelmoraMenu::pickChapter(uint8 reached) {
  Common::Array<MenuLine> lines;
  for (unsigned chapter = 1; chapter <= kVelmoraLastChapter; ++chapter)
    lines.push_back({_strings.text(Common::format("chapter%u", chapter)), chapter == 1 || chapter <= reached});
  const bool gameRuns = !_backdrop.empty();
  if (!gameRuns) lines.push_back({_strings.text("load")});
  lines.push_back({_strings.text(gameRuns ? "back" : "quit")});

  MenuPage page(_backdrop, _strings.text("chapters"));
  // Without a game, closing the page does not leave this loop, so the host's wish to quit has to
  // be tested here.
  while (!Engine::shouldQuit()) {
    const std::optional<size_t> line = page.pick(lines);
    // An Escape too many, meant for the narration before, must not end the program.
    if (!line && !gameRuns) continue;
    // Must come before the test for the load line: with a game running there is no such line, and
    // the back line has that same index.
    if (!line || *line == lines.size() - 1) break;
    if (*line == kVelmoraLastChapter) {
      if (OSystem::current().getEngine()->loadGameDialog()) break;
    } else if (!gameRuns || confirm(lines[*line].label)) {
      // Lines count from 0 and chapters from 1. With a game running, the choice must be confirmed
      // first.
      return *line + 1;
    }
  }
  return 0;
}

}  // namespace Kestravel::Velmora
