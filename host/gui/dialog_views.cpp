#include "host/gui/dialog_views.h"

#include "host/engine/engine.h"
#include "host/engine/saved_games.h"
#include "host/gui/imgui.h"

namespace GUI {
namespace {

const ImVec4 kWarningColour = {1, 0.45f, 0.4f, 1};

Common::String gameTitle() { return OSystem::current().config().get("title"); }

const char *nameOf(const SaveInfo &save) {
  if (!save.fault.empty()) return save.fault.c_str();
  return save.description.empty() ? "Saved game" : save.description.c_str();
}

}  // namespace

bool MainMenu::drawCommand(const char *label, bool enabled) {
  const bool clicked = button(label, ImGui::GetContentRegionAvail().x, enabled);
  return (enabled && _mark.picksLastItem()) || clicked;
}

void MainMenu::drawOption(const ExtraGuiOption &option) {
  Common::ConfigManager &config = _engine.system().config();
  const bool on = config.getBool(option.configKey);
  bool shown = on;
  const bool clicked = ImGui::Checkbox(option.label, &shown);
  if (_mark.picksLastItem() || clicked) {
    config.setBool(option.configKey, !on);
    config.flushToDisk();
  }
  if (!ImGui::IsItemHovered()) return;
  ImGui::BeginTooltip();
  ImGui::PushTextWrapPos(lines(20));
  ImGui::TextUnformatted(option.tooltip);
  ImGui::PopTextWrapPos();
  ImGui::EndTooltip();
}

std::optional<Answer> MainMenu::draw() {
  if (_quitting) {
    const std::optional<bool> yes = _quitting->draw();
    if (yes) _quitting.reset();
    return yes == true ? std::optional(Answer{Answer::kQuit}) : std::nullopt;
  }

  const Window window(gameTitle() + "##menu", 22);
  std::optional<Answer> answer;
  if (drawCommand("Resume") || pressed(ImGuiKey_Escape)) answer = {Answer::kResume};
  if (drawCommand("Save", _engine.canSaveGameStateCurrently())) answer = {Answer::kSave};
  if (drawCommand("Load", _engine.canLoadGameStateCurrently() && !_saves.empty())) answer = {Answer::kLoad};
  if (drawCommand("Quit")) _quitting.emplace("Quit", kQuitWarning);
  ImGui::Separator();
  for (const ExtraGuiOption &option : _engine.getExtraGuiOptions()) drawOption(option);
  ImGui::Separator();
  ImGui::TextDisabled("F5: this menu    F6: hotspots\nF12: console    Alt+Enter: full screen");
  _mark.move();
  return answer;
}

std::optional<Answer> drawMessage(const Common::String &text) {
  const Window window(gameTitle() + "##message", 30);
  ImGui::TextWrapped("%s", text.c_str());
  ImGui::Spacing();
  if (button("OK", ImGui::GetContentRegionAvail().x) || enterPressed() || pressed(ImGuiKey_Escape)) return Answer{};
  return std::nullopt;
}

SlotChooser::SlotChooser(bool saving, const Common::Array<SaveInfo> &saves) : _saving(saving), _saves(saves) {
  for (int slot = 0; slot < SavedGames::kAllSlots; ++slot)
    if (saving ? slot < SavedGames::kSlots : saveIn(slot) != nullptr) _slots.push_back(slot);

  // Enter at once overwrites nothing, and loads the latest game.
  if (saving) {
    const auto free = std::ranges::find_if(_slots, [&](int slot) { return !saveIn(slot); });
    if (free != _slots.end()) select(*free);
  } else if (!saves.empty()) {
    select(std::ranges::max_element(saves, {}, &SaveInfo::date)->slot);
  }
}

const SaveInfo *SlotChooser::saveIn(int slot) const {
  const auto save = std::ranges::find(_saves, slot, &SaveInfo::slot);
  return save == _saves.end() ? nullptr : &*save;
}

void SlotChooser::select(int slot) {
  _selected = slot;
  _description = saveIn(slot) ? saveIn(slot)->description : "";
  _selectionIsNew = true;
}

void SlotChooser::selectWithArrowKeys() {
  const auto current = std::ranges::find(_slots, _selected);
  if (current == _slots.end()) return;
  if (pressed(ImGuiKey_UpArrow, true) && current != _slots.begin()) select(current[-1]);
  if (pressed(ImGuiKey_DownArrow, true) && current + 1 != _slots.end()) select(current[1]);
}

// True on a double click.
bool SlotChooser::drawList() {
  bool chosen = false;
  ImGui::BeginChild("slots", {lines(24), lines(20)}, true);
  for (const int slot : _slots) {
    const SaveInfo *save = saveIn(slot);
    ImGui::PushID(slot);
    if (ImGui::Selectable("##slot", slot == _selected, ImGuiSelectableFlags_AllowDoubleClick)) {
      select(slot);
      chosen = ImGui::IsMouseDoubleClicked(ImGuiMouseButton_Left);
    }
    ImGui::PopID();
    if (slot == _selected && _selectionIsNew) ImGui::SetScrollHereY();
    ImGui::SameLine();
    if (!save)
      ImGui::TextDisabled("%02d  empty", slot);
    else if (!save->fault.empty())
      ImGui::TextColored(kWarningColour, "%02d  %s", slot, nameOf(*save));
    else
      ImGui::Text("%02d  %s", slot, nameOf(*save));
  }
  if (_slots.empty()) ImGui::TextDisabled("There are no saved games yet.");
  ImGui::EndChild();
  return chosen;
}

void SlotChooser::drawDetails() const {
  const SaveInfo *save = saveIn(_selected);
  if (!save || save->thumbnail.empty()) return;
  const uint32 minutes = save->playTime / 60'000;
  ImGui::SameLine();
  ImGui::BeginGroup();
  const Graphics::Surface &picture = save->thumbnail;
  ImGui::Image(ImTextureID(&picture), {lines(12.3f), lines(7.7f)});
  ImGui::Text("%s\nPlayed %u:%02u h", save->date.c_str(), minutes / 60, minutes % 60);
  ImGui::EndGroup();
}

void SlotChooser::ask(Answer::Kind kind, const char *action) {
  _question.emplace(action, Common::format("%s slot %d, \"%s\"?", action, _selected, nameOf(*saveIn(_selected))));
  _asksFor = kind;
}

std::optional<Answer> SlotChooser::drawQuestion() {
  const std::optional<bool> yes = _question->draw();
  if (yes) _question.reset();
  _selectionIsNew = true;
  return yes == true ? std::optional(Answer{_asksFor, _selected, _description}) : std::nullopt;
}

std::optional<Answer> SlotChooser::draw() {
  if (_question) return drawQuestion();

  const Window window(_saving ? "Save game" : "Load game", 39);
  const bool focusesText = _selectionIsNew || !ImGui::IsAnyItemActive();
  const int selectedBefore = _selected;
  bool chosen = drawList() || enterPressed();
  drawDetails();
  if (_saving) {
    if (focusesText) focusNextItem();
    ImGui::PushID(_selected);
    chosen |= textField("Description", _description, SavedGames::kLongestDescription);
    ImGui::PopID();
  }
  _selectionIsNew = _selected != selectedBefore;
  selectWithArrowKeys();

  const bool used = saveIn(_selected) != nullptr;
  chosen |= button(!_saving ? "Load" : used ? "Overwrite" : "Save", lines(8), _selected >= 0);
  ImGui::SameLine();
  if (button("Cancel", lines(8)) || pressed(ImGuiKey_Escape)) return Answer{};
  ImGui::SameLine(ImGui::GetContentRegionMax().x - lines(8));
  // While saving, the key belongs to the description.
  if (button("Delete", lines(8), used) || (used && !_saving && pressed(ImGuiKey_Delete)))
    ask(Answer::kDelete, "Delete");

  if (!chosen || _selected < 0) return std::nullopt;
  if (!_saving || !used) return Answer{_saving ? Answer::kSave : Answer::kLoad, _selected, _description};
  ask(Answer::kSave, "Overwrite");
  return std::nullopt;
}

std::optional<Answer> ConsoleWindow::draw() {
  constexpr size_t kLongestLine = 200;
  const Window window("Console", 42);
  ImGui::BeginChild("log", {0, lines(20)}, true);
  ImGui::TextDisabled("'help' lists the commands, Escape closes the console.");
  ImGui::TextWrapped("%s", _log.c_str());
  if (ImGui::GetScrollY() >= ImGui::GetScrollMaxY()) ImGui::SetScrollHereY(1);
  ImGui::EndChild();

  if (!ImGui::IsAnyItemActive()) focusNextItem();
  bool open = !pressed(ImGuiKey_Escape);
  if (textField("", _line, kLongestLine)) {
    open = _debugger.execute(_line);
    _log += "> " + _line + '\n' + _debugger.takeOutput();
    _line.clear();
  }
  return open ? std::nullopt : std::optional(Answer{});
}

}  // namespace GUI
