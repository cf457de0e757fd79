// The rounds of the fisherman's quiz: a story put together from fragments at random, and the answers to choose from.
#pragma once

#include "host/common/random.h"
#include "resources/scene_text_store.h"
#include "scene/speech/cue_player.h"

namespace Kestravel {

class QuizRound {
public:
  static constexpr uint8 kAnswers = 8;                // the endings of so many lines of the story
  static constexpr uint8 kStoryLines = kAnswers + 1;  // one more closes it

  // The question, below kAnswers, orders the answers and is the number of the right one.
  QuizRound(const SceneTextStore &texts, Common::RandomSource &random, uint8 question, bool secondWording);

  ComposedLine storyLine(uint8 line) const;  // as the fisherman tells it
  Common::Array<Common::String> answers() const;
  ComposedLine spokenAnswer(uint8 answer) const;  // as Duz says it

private:
  struct Fragment {
    uint8 text = 0, variant = 0;
  };
  struct Line {
    Fragment opening, subject, endingStart, endingClose;
  };

  const Line &lineOf(uint8 answer) const;
  Common::String ending(const Line &line) const;
  Common::String words(Fragment fragment) const { return _texts.dialogueMenuText(fragment.text, fragment.variant); }
  uint16 voice(Fragment fragment) const { return _texts.stageCue(fragment.text, fragment.variant).voiceSample; }

  const SceneTextStore &_texts;
  uint8 _question;
  std::array<Line, kStoryLines> _lines;
};

// `count` numbers from `first` on, in a random order.
Common::Array<uint8> shuffled(Common::RandomSource &random, uint8 first, uint8 count);

}  // namespace Kestravel
