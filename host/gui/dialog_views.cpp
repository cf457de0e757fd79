#include "host/gui/dialog_views.h"

#include <imgui.h>

#include "host/engine/engine.h"
#include "host/engine/saved_games.h"

namespace GUI {
namespace {

// Sizes are counted in lines of text, so that they grow with the window.
float lines(float count) { return count * ImGui::GetFontSize(); }

bool pressed(ImGuiKey key, bool repeat = false) { return ImGui::IsKeyPressed(ImGui::GetKeyIndex(key), repeat); }

bool enterPressed() { return pressed(ImGuiKey_Enter) || pressed(ImGuiKey_KeyPadEnter); }

// A centred window over the dimmed game, for a scope.
struct Window {
  Window(const char *title, float widthInLines) {
    const ImVec2 display = ImGui::GetIO().DisplaySize;
    ImGui::GetBackgroundDrawList()->AddRectFilled({0, 0}, display, IM_COL32(0, 0, 0, 140));
    ImGui::SetNextWindowPos({display.x / 2, display.y / 2}, ImGuiCond_Always, {0.5f, 0.5f});
    ImGui::SetNextWindowSize({lines(widthInLines), 0});
    ImGui::Begin(title, nullptr, ImGuiWindowFlags_NoResize | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoCollapse);
  }
  ~Window() { ImGui::End(); }
};

bool button(const char *label, float width, bool enabled = true) {
  ImGui::BeginDisabled(!enabled);
  const bool clicked = ImGui::Button(label, {width, lines(2)});
  ImGui::EndDisabled();
  return clicked;
}

// True when the player presses Enter in it.
bool textField(const char *hint, Common::String &text, size_t longest) {
  Common::Array<char> buffer(longest + 1);
  text.copy(buffer.data(), longest);
  ImGui::SetNextItemWidth(-FLT_MIN);
  const bool entered =
      ImGui::InputTextWithHint("##text", hint, buffer.data(), buffer.size(),
                               ImGuiInputTextFlags_EnterReturnsTrue | ImGuiInputTextFlags_AutoSelectAll);
  text = buffer.data();
  return entered;
}

void drawOption(Common::ConfigManager &config, const ExtraGuiOption &option) {
  bool on = config.getBool(option.configKey);
  if (ImGui::Checkbox(option.label, &on)) {
    config.setBool(option.configKey, on);
    config.flushToDisk();
  }
  if (ImGui::IsItemHovered()) ImGui::SetTooltip("%s", option.tooltip);
}

}  // namespace

std::optional<Answer> drawMainMenu(Engine &engine, const Common::Array<SaveInfo> &saves) {
  const Window window("Kestravel", 22);
  const float width = ImGui::GetContentRegionAvail().x;
  std::optional<Answer> answer;
  if (button("Resume", width) || pressed(ImGuiKey_Escape)) answer = {Answer::kResume};
  if (button("Save", width, engine.canSaveGameStateCurrently())) answer = {Answer::kSave};
  if (button("Load", width, engine.canLoadGameStateCurrently() && !saves.empty())) answer = {Answer::kLoad};
  if (button("Quit", width)) answer = {Answer::kQuit};
  ImGui::Separator();
  for (const ExtraGuiOption &option : engine.getExtraGuiOptions()) drawOption(engine.system().config(), option);
  ImGui::Separator();
  ImGui::TextDisabled("F5 this menu   F6 hotspots\nF12 console    Alt+Enter full screen");
  return answer;
}

std::optional<Answer> drawMessage(const Common::String &text) {
  const Window window("Kestravel##message", 30);
  ImGui::TextWrapped("%s", text.c_str());
  if (button("OK", ImGui::GetContentRegionAvail().x) || enterPressed() || pressed(ImGuiKey_Escape)) return Answer{};
  return std::nullopt;
}

SlotChooser::SlotChooser(bool saving, const Common::Array<SaveInfo> &saves) : _saving(saving), _saves(saves) {
  for (int slot = 0; slot < SavedGames::kSlots; ++slot)
    if (saving || saveIn(slot)) _slots.push_back(slot);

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
    if (save)
      ImGui::Text("%2d  %s", slot, save->description.empty() ? "Saved game" : save->description.c_str());
    else
      ImGui::TextDisabled("%2d  empty", slot);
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
  ImGui::Image(const_cast<Graphics::Surface *>(static_cast<const Graphics::Surface *>(&save->thumbnail)),
               {lines(12.3f), lines(7.7f)});
  ImGui::Text("%s\nPlayed %u:%02u h", save->date.c_str(), minutes / 60, minutes % 60);
  ImGui::EndGroup();
}

std::optional<Answer> SlotChooser::draw() {
  const Window window(_saving ? "Save game" : "Load game", 39);
  const bool focusesText = _selectionIsNew;
  const int selectedBefore = _selected;
  bool chosen = drawList() || enterPressed();
  drawDetails();
  if (_saving) {
    if (focusesText) ImGui::SetKeyboardFocusHere();
    ImGui::PushID(_selected);
    chosen |= textField("Description", _description, SavedGames::kLongestDescription);
    ImGui::PopID();
  }
  _selectionIsNew = _selected != selectedBefore;
  selectWithArrowKeys();

  chosen |= button(!_saving ? "Load" : saveIn(_selected) ? "Overwrite" : "Save", lines(8), _selected >= 0);
  ImGui::SameLine();
  if (button("Cancel", lines(8)) || pressed(ImGuiKey_Escape)) return Answer{};
  if (!chosen || _selected < 0) return std::nullopt;
  return Answer{_saving ? Answer::kSave : Answer::kLoad, _selected, _description};
}

std::optional<Answer> ConsoleWindow::draw() {
  constexpr size_t kLongestLine = 200;
  const Window window("Console", 44);
  ImGui::BeginChild("log", {0, lines(20)}, true);
  ImGui::TextDisabled("'help' lists the commands, Escape closes the console.");
  ImGui::TextWrapped("%s", _log.c_str());
  if (ImGui::GetScrollY() >= ImGui::GetScrollMaxY()) ImGui::SetScrollHereY(1);
  ImGui::EndChild();

  if (!ImGui::IsAnyItemActive()) ImGui::SetKeyboardFocusHere();
  bool open = !pressed(ImGuiKey_Escape);
  if (textField("", _line, kLongestLine)) {
    open = _debugger.execute(_line);
    _log += "> " + _line + '\n' + _debugger.takeOutput();
    _line.clear();
  }
  return open ? std::nullopt : std::optional(Answer{});
}

}  // namespace GUI
