#include "host/gui/widgets.h"

#include <utility>

#include "host/gui/imgui.h"

namespace GUI {

float lines(float count) { return count * ImGui::GetFontSize(); }

bool pressed(int key, bool repeat) { return ImGui::IsKeyPressed(keyIndex(ImGuiKey(key)), repeat); }

bool enterPressed() { return pressed(ImGuiKey_Enter) || pressed(ImGuiKey_KeypadEnter); }

bool button(const char *label, float width, bool enabled) {
  ImGui::BeginDisabled(!enabled);
  const bool clicked = ImGui::Button(label, {width, lines(2)});
  ImGui::EndDisabled();
  return clicked;
}

// Dear ImGui 1.90, which Debian 13 has, finds the item only in the focused window, not from a list inside it.
void focusNextItem() {
  ImGui::SetWindowFocus();
  ImGui::SetKeyboardFocusHere();
}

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

Window::Window(const Common::String &title, float widthInLines) {
  const ImVec2 display = ImGui::GetIO().DisplaySize;
  ImGui::GetBackgroundDrawList()->AddRectFilled({0, 0}, display, IM_COL32(0, 0, 0, 140));
  ImGui::SetNextWindowPos({display.x / 2, display.y / 2}, ImGuiCond_Always, {0.5f, 0.5f});
  ImGui::SetNextWindowSize({lines(widthInLines), 0});
  ImGui::Begin(title.c_str(), nullptr,
               ImGuiWindowFlags_NoResize | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoCollapse);
}

Window::~Window() { ImGui::End(); }

bool KeyboardMark::picksLastItem() {
  if (_items++ != _marked) return false;
  const float gap = lines(0.12f);
  const ImVec2 from = ImGui::GetItemRectMin(), to = ImGui::GetItemRectMax();
  ImGui::GetWindowDrawList()->AddRect({from.x - gap, from.y - gap}, {to.x + gap, to.y + gap},
                                      IM_COL32(255, 210, 70, 255), 0, 0, gap);
  return enterPressed();
}

void KeyboardMark::move() {
  const int items = std::exchange(_items, 0);
  if (pressed(ImGuiKey_DownArrow, true) || pressed(ImGuiKey_RightArrow, true)) _marked = (_marked + 1) % items;
  if (pressed(ImGuiKey_UpArrow, true) || pressed(ImGuiKey_LeftArrow, true)) _marked = (_marked + items - 1) % items;
}

std::optional<bool> Question::draw() {
  const Window window(Common::format("%s##question", _action), 24);
  ImGui::TextWrapped("%s", _text.c_str());
  ImGui::Spacing();
  const float width = (ImGui::GetContentRegionAvail().x - ImGui::GetStyle().ItemSpacing.x) / 2;

  std::optional<bool> yes;
  if (button("Cancel", width) || pressed(ImGuiKey_Escape)) yes = false;
  if (_mark.picksLastItem()) yes = false;
  ImGui::SameLine();
  if (button(_action, width)) yes = true;
  if (_mark.picksLastItem()) yes = true;
  _mark.move();
  return yes;
}

}  // namespace GUI
