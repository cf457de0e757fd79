// The parts that the host's dialogs are made of.
#pragma once

#include "host/system/events.h"

namespace GUI {

float lines(float count);                    // sizes are counted in lines of text, so that they grow with the window
bool pressed(int key, bool repeat = false);  // an ImGuiKey
bool enterPressed();

bool button(const char *label, float width, bool enabled = true);
void focusNextItem();                                                    // gives it the keyboard
bool textField(const char *hint, Common::String &text, size_t longest);  // true when the player presses Enter in it

// A centred window over the dimmed game, for a scope.
struct Window {
  Window(const Common::String &title, float widthInLines);
  ~Window();
};

// The frame that the arrow keys move from item to item, and whose item Return picks.
class KeyboardMark {
public:
  explicit KeyboardMark(int marked = 0) : _marked(marked) {}
  bool picksLastItem();  // after each item that can be picked
  void move();           // after the last one

private:
  int _marked, _items = 0;
};

// Asked before something is lost. Return alone cancels, unless the action is harmless.
class Question {
public:
  // The action is the title, and the label of the button that says yes.
  Question(const char *action, Common::String text, bool harmless = false)
      : _action(action), _text(std::move(text)), _mark(harmless) {}
  std::optional<bool> draw();

private:
  const char *_action;
  Common::String _text;
  Common::Interlude _interlude;
  KeyboardMark _mark;
};

}  // namespace GUI
