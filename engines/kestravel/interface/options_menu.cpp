/*
 * Runs the options screen as a loop over one fixed table of entries, which gives the place, label
 * and meaning of each control. Events change the option flags in the game state or the menu's own
 * state, and the whole picture is then drawn again from both. The hovered and dragged controls are
 * kept as pointers into the table, so entries must be passed by reference and not copied.
 */
#include "interface/options_menu.h"

#include <algorithm>

#include "core/engine.h"
#include "interface/controls.h"
#include "interface/style.h"
#include "resources/cursor.h"
#include "resources/game_strings.h"
#include "resources/text_translation.h"
#include "sound/music_player.h"

namespace Kestravel {

struct OptionsEntry {
  enum Kind : uint8 { kSave, kLoad, kQuit, kPlay, kSwitch, kTest, kBar, kChoice, kLanguage, kYes, kNo } kind;
  Common::Rect box;
  const char *label, *labelWhenOn = nullptr;  // keys of the game's strings
  StoryFlag option = kNoFlag;
  uint8 value = 0;  // of a choice

  // Without speech data this greys out the voice volume and the two text modes that use speech;
  // subtitles alone stay available.
  bool needsSpeech() const { return option == kSpeechVolume || (option == kTextMode && value != kSubtitlesOnly); }
};

namespace {

using Entry = OptionsEntry;

constexpr Common::Rect button(int left, int right, int y) { return Layout::box(left, y, right - left, 30); }
constexpr Common::Rect bar(int y) { return Layout::box(330, y, kMaxOptionLevel + 1, 20); }  // a pixel for each level
constexpr Common::Rect barLabel(const Common::Rect &bar) { return {90, bar.top, 320, bar.bottom}; }

constexpr Common::Rect kWindow = {70, 30, 570, 450};
constexpr Common::Rect kQuitPrompt = button(90, 390, 385);
constexpr uint16 kTestSample = 1;

constexpr Entry kEntries[] = {
    {Entry::kSave, button(90, 200, 50), "optionsSave"},
    {Entry::kLoad, button(210, 320, 50), "optionsLoad"},
    {Entry::kQuit, button(330, 440, 50), "optionsQuit"},
    {Entry::kPlay, button(450, 550, 50), "optionsPlay"},
    {Entry::kSwitch, button(90, 235, 95), "optionsMusicOff", "optionsMusicOn", kMusicOn},
    {Entry::kSwitch, button(247, 392, 95), "optionsSfxOff", "optionsSfxOn", kEffectsOn},
    {Entry::kTest, button(405, 550, 95), "optionsTestOff", "optionsTestOn"},
    {Entry::kBar, bar(140), "optionsMusicVolume", nullptr, kMusicVolume},
    {Entry::kBar, bar(175), "optionsSfxVolume", nullptr, kEffectsVolume},
    {Entry::kBar, bar(210), "optionsVoiceVolume", nullptr, kSpeechVolume},
    {Entry::kBar, bar(245), "optionsTextSpeed", nullptr, kTextSpeed},
    {Entry::kChoice, button(90, 235, 290), "optionsText", nullptr, kTextMode, kSubtitlesOnly},
    {Entry::kChoice, button(247, 392, 290), "optionsVoice", nullptr, kTextMode, kSpeechOnly},
    {Entry::kChoice, button(405, 550, 290), "optionsBoth", nullptr, kTextMode, kSpeechAndSubtitles},
    {Entry::kLanguage, button(90, 550, 335), "optionsChangeLanguage"},
    {Entry::kYes, button(405, 470, 385), "optionsQuitYes"},
    {Entry::kNo, button(480, 550, 385), "optionsQuitNo"},
};

}  // namespace

OptionsMenu::OptionsMenu(KestravelEngine &engine, GameplayLoopDelegate &scene)
    : _engine(engine),
      _scene(scene),
      _screen(engine, MainMenu::kSavesAndLoads),
      _testSpeech(engine.getLanguage(), engine.hasSpeechData()) {}

void OptionsMenu::run() {
  // Taken before the menu draws, for the saves that can be made from here, and dropped again when
  // the loop ends.
  _engine.captureLastGameplayThumbnail();
  _engine.setCanSave(true);
  _scene.suspendAudioForOptionsMenu();
  _testEffect.setArchive(_scene.optionsMenuSoundBank0ArchiveName());

  Common::Array<byte> palette;
  _scene.prepareOptionsMenuPalette(palette);
  _screen.setPalette(std::move(palette));
  // Set before the first drawing, which picks label colours by it.
  _hovered = entryUnderCursor();
  draw();
  while (_open && !_engine.shouldUnwind()) {
    _screen.pass();
    // _open is tested again for each event, so once one closes the menu the rest are not handled
    // here.
    for (Common::Event event; _open && _screen.nextEvent(event);) handle(event);
  }

  _engine.setCanSave(false);
  _engine.dropLastGameplayThumbnail();
  // Leaving with the test running has to stop it, as that also brings the music back.
  if (_testing) stopTest();
  // Put off until the menu closes, so that going through several languages refreshes the scene's
  // text once.
  if (_languageChanged && !_engine.shouldUnwind()) _scene.refreshTranslatedText();
  _scene.invalidatePresentationPalette();
}

// The order matters: closing comes first, even while the quit question is open, then the keys for
// its answers, then the mouse. A move that neither drags a bar nor changes the hovered entry
// returns without drawing.
void OptionsMenu::handle(const Common::Event &event) {
  if (isClose(event)) {
    _open = false;
  } else if (const Entry *answer = answerByKey(event)) {
    press(*answer);
  } else if (event.type == Common::EventType::kLeftButtonDown) {
    // Each press lets go of the last bar; pressing a bar takes hold of it again through drag.
    // Releasing the button does not clear the pointer, so the button state is tested as well.
    _dragged = nullptr;
    if (const Entry *entry = entryUnderCursor()) press(*entry);
  } else if (_dragged && _engine.system().getEventManager().getButtonState() & 1) {
    // The cursor need not stay inside the box: the bar follows it until the button is let go.
    drag(*_dragged);
  } else if (entryUnderCursor() == _hovered) {
    return;
  }
  // Looked up again because a press may have shown or hidden the entry under the cursor.
  _hovered = entryUnderCursor();
  draw();
}

void OptionsMenu::press(const Entry &entry) {
  // Pressing anything but Quit withdraws the question, which is why No needs no action of its own.
  _asksToQuit = entry.kind == Entry::kQuit;
  switch (entry.kind) {
  case Entry::kSave: _engine.saveGameDialog(); break;
  case Entry::kLoad: _engine.loadGameDialog(); break;
  case Entry::kPlay: _open = false; break;
  case Entry::kSwitch: setOption(entry.option, !isOn(entry)); break;
  case Entry::kTest: _testing ? stopTest() : playTestSound(); break;
  case Entry::kBar: drag(entry); break;
  case Entry::kChoice: setOption(entry.option, entry.value); break;
  case Entry::kLanguage:
    _engine.cycleSubtitleLanguage();
    _languageChanged = true;
    break;
  case Entry::kYes: Engine::quitGame(); break;
  case Entry::kQuit: _engine.system().getEventManager().awaitCalm(); break;
  case Entry::kNo: break;
  }
}

void OptionsMenu::drag(const Entry &bar) {
  _dragged = &bar;
  // The level is the distance from the bar's left edge at 330: x = 340 gives 10, and x = 300 gives
  // -30, raised to 0.
  setOption(bar.option, std::clamp<int>(_engine.cursor().position().x - bar.box.left, 0, kMaxOptionLevel));

  const bool speech = bar.option == kSpeechVolume;
  // The test changes its sound only when the drag goes from the voice bar to another kind or back.
  // Without this return, every move along a bar would start it again. The choice is kept while no
  // test runs, for the next one.
  if (speech == _testsSpeech) return;
  _testsSpeech = speech;
  if (_testing) playTestSound();
}

void OptionsMenu::setOption(StoryFlag option, uint8 value) {
  _engine.gameState().flag(option) = value;
  // Passed on at once, so a running test is heard at the new level.
  _engine.syncSoundSettingsFromGameState();
}

void OptionsMenu::playTestSound() {
  _testing = true;
  _engine.gameplayMusic().stop();
  // Both players are stopped, since a running test may be changing from one to the other.
  _testEffect.stop();
  _testSpeech.stop();
  // Speech needs a sample from the scene; if it has none to offer, the looping effect is played
  // instead.
  if (uint16 sample = 0; _testsSpeech && _scene.optionsMenuSpeechPreviewSampleId(sample))
    _testSpeech.playSample(sample, 100, true);
  else
    _testEffect.playSampleLooping(kTestSample);
}

void OptionsMenu::stopTest() {
  _testing = false;
  _testEffect.stop();
  _testSpeech.stop();
  _engine.gameplayMusic().resumeLastCue();
}

bool OptionsMenu::isShown(const Entry &entry) const {
  // With no translations there is nothing to change to, so the button is left out.
  if (entry.kind == Entry::kLanguage) return !_engine.textTranslation().languages().empty();
  return _asksToQuit || (entry.kind != Entry::kYes && entry.kind != Entry::kNo);
}

bool OptionsMenu::isEnabled(const Entry &entry) const { return !entry.needsSpeech() || _engine.hasSpeechData(); }

bool OptionsMenu::isOn(const Entry &entry) const {
  switch (entry.kind) {
  // Quit looks pressed for as long as its question is open.
  case Entry::kQuit: return _asksToQuit;
  case Entry::kSwitch: return _engine.gameState().flag(entry.option) != 0;
  case Entry::kTest: return _testing;
  case Entry::kChoice: return _engine.gameState().flag(entry.option) == entry.value;
  default: return false;
  }
}

// Hidden and disabled entries are passed over, so they can be neither hovered nor pressed.
const Entry *OptionsMenu::entryUnderCursor() const {
  for (const Entry &entry : kEntries)
    if (entry.box.contains(_engine.cursor().position()) && isShown(entry) && isEnabled(entry)) return &entry;
  return nullptr;
}

// Each answer is labelled with its key, and Enter says yes.
const Entry *OptionsMenu::answerByKey(const Common::Event &event) const {
  if (!_asksToQuit) return nullptr;
  for (const Entry &entry : kEntries) {
    if (entry.kind != Entry::kYes && entry.kind != Entry::kNo) continue;
    // The key is the first letter of the label and so changes with the language. The cast to byte
    // matters because tolower is undefined for negative values, which a plain char may hold.
    const int key = std::tolower(byte(_engine.gameStrings().text(entry.label)[0]));
    if (isKeyPress(event, key) || (entry.kind == Entry::kYes && isKeyPress(event, Common::kKeyReturn))) return &entry;
  }
  return nullptr;
}

void OptionsMenu::draw() {
  Graphics::Surface &picture = _screen.paint();
  picture.fillRect(picture.bounds(), kFaceDark);
  picture.frameRect(kWindow, kEdge);
  for (const Entry &entry : kEntries)
    if (isShown(entry)) entry.kind == Entry::kBar ? drawBar(picture, entry) : drawButton(picture, entry);
  if (_asksToQuit)
    drawLabel(picture, _engine.font(), _engine.gameStrings().text("optionsQuitPrompt"), kQuitPrompt, kTextActive,
              false);
}

void OptionsMenu::drawButton(Graphics::Surface &picture, const Entry &entry) const {
  // Only switches and the test button have a second label; the others show their state by the box
  // alone.
  Common::String label = _engine.gameStrings().text(entry.labelWhenOn && isOn(entry) ? entry.labelWhenOn : entry.label);
  // Names the language that a press would bring, not the present one.
  if (entry.kind == Entry::kLanguage) label += ": " + _engine.nextSubtitleLanguageName();
  drawBox(picture, entry.box, isOn(entry));
  drawLabel(picture, _engine.font(), label, entry.box, labelColour(entry));
}

void OptionsMenu::drawBar(Graphics::Surface &picture, const Entry &entry) const {
  Common::Rect filled = Layout::inset(entry.box, 2);
  // Level 50 ends the filling at 330 + 50 = 380, the same column that drag reads as 50. The
  // minimum keeps the highest levels inside the frame.
  filled.right = std::min<int>(filled.right, entry.box.left + _engine.gameState().flag(entry.option));
  drawBox(picture, entry.box, false);
  picture.fillRect(filled, isEnabled(entry) ? kMark : kEdge);
  drawLabel(picture, _engine.font(), _engine.gameStrings().text(entry.label), barLabel(entry.box), labelColour(entry),
            false);
}

byte OptionsMenu::labelColour(const Entry &entry) const {
  // Tested first, so a disabled choice stays grey even when its mode is the one set.
  if (!isEnabled(entry)) return kEdge;
  return &entry == _hovered || isOn(entry) ? kTextActive : kText;
}

}  // namespace Kestravel
