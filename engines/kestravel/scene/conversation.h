// A conversation as a table of choices: menu after menu, the actor's line and the reply.
#pragma once

#include <functional>
#include <span>

#include "core/story_flags.h"
#include "host/common/types.h"

namespace Kestravel {

class PlayableScene;

enum class Move : uint8 { kEnd, kDeeper, kBack, kStay, kBackTwo, kBackFour };
constexpr uint8 kNoReply = 255;
constexpr uint16 kChoiceText = 98, kReplyText = 99;  // in most rooms: what the actor says, and what he is told

struct DialogueRow {
  uint8 level = 0, menu = 0, choice = 0;
  uint8 line = 0, reply = 0;  // variants of the conversation's two texts
  Move move = Move::kStay;
  uint8 nextMenu = 0;  // for every move but kEnd and kStay
  bool once = false;   // gone for the rest of this conversation
  uint8 effect = 0;    // not 0: handed to onEffect
  bool open = true;    // listed from the start
};

class Conversation {
public:
  enum End : uint8 { kFinished, kCancelled, kStopped };  // kStopped: quit or a loaded game

  Conversation(PlayableScene &scene, std::span<const DialogueRow> rows, uint8 speaker = 0,
               uint16 menuText = kChoiceText, uint16 replyText = kReplyText);

  void open(uint8 level, uint8 menu, uint8 choice, bool listed = true);
  void exchange(uint8 line, uint8 reply);  // outside the menu: greetings and farewells
  void greet(StoryFlag met);               // exchange 0/0 the first time, 1/1 later; sets the flag
  End run();                               // a cancelled menu says the farewell, the last row of level 0 that ends it
  const DialogueRow &lastRow() const { return _lastRow; }

  std::function<void(uint8 reply, const DialogueRow *row)>
      onReply;                                           // in place of the speaker's line; no row in exchange()
  std::function<bool(const DialogueRow &row)> onEffect;  // after the reply; false ends the conversation

private:
  void sayFarewell();
  DialogueRow *find(uint8 level, uint8 menu, uint8 choice);
  DialogueRow *choose(uint8 level, uint8 menu);
  void speak(uint8 line, uint8 reply, const DialogueRow *row);

  PlayableScene &_scene;
  Common::Array<DialogueRow> _rows;
  uint8 _speaker;
  uint16 _menuText, _replyText;
  DialogueRow _lastRow;
};

}  // namespace Kestravel
