/*
 * Puts the fisherman's stories together from text fragments and offers their endings as answers.
 * The constructor draws all fragments at once; storyLine, answers and spokenAnswer just read them,
 * so what is told, listed and spoken agrees. The question does not choose the story's words: it
 * picks the row of kAnswerOrder by which the endings are listed. Each line carries its voices
 * beside its text, in the order of its fragments.
 */
#include "chapter8/story_quiz.h"

#include <numeric>

namespace Kestravel {
namespace {

// The texts that fragments are variants of.
constexpr uint8 kFirstOpening = 84, kLastOpening = 85, kEndingStart = 86, kEndingClose = 87;
constexpr uint8 kDuzEndingStart = 70, kDuzEndingClose = 71;  // the same words in his voice
constexpr uint8 kOuterOpenings = 6, kOpenings = 12, kSubjects = 12, kEndingStarts = 8, kEndingCloses = 16;

// The closing line takes its subject and the start of its ending from the other wording.
constexpr struct { uint8 opening, subject, firstEndingStart; } kWordings[] = {{83, 80, 8}, {81, 82, 0}};

// By question: the line of the story whose ending each answer shows. In each row just one answer stands where its line
// stood in the story, and that is the right one: answer n of question n.
constexpr uint8 kAnswerOrder[QuizRound::kAnswers][QuizRound::kAnswers] = {
    {0, 4, 7, 1, 3, 2, 5, 6}, {6, 1, 0, 7, 2, 4, 3, 5}, {3, 5, 2, 6, 0, 7, 1, 4}, {5, 7, 1, 3, 6, 0, 4, 2},
    {2, 3, 0, 6, 4, 1, 7, 5}, {4, 2, 7, 0, 6, 5, 1, 3}, {5, 3, 4, 2, 7, 0, 6, 1}, {6, 5, 1, 4, 3, 2, 0, 7},
};

constexpr size_t kLongestHead = 50;  // letters of opening and subject that share a row
constexpr uint16 kSilentAnswerMillis = 900;

// With one part empty the separator is left out too, so no stray space or line break remains.
Common::String joined(const Common::String &first, char separator, const Common::String &second) {
  return first.empty() || second.empty() ? first + second : first + separator + second;
}

}  // namespace

Common::Array<uint8> shuffled(Common::RandomSource &random, uint8 first, uint8 count) {
  Common::Array<uint8> numbers(count);
  std::iota(numbers.begin(), numbers.end(), first);
  // getRandomNumber includes its upper limit, hence left - 1. Each pass fixes the last open place,
  // which may swap with itself; a count of 0 or 1 needs no pass.
  for (unsigned left = count; left > 1; --left) std::swap(numbers[left - 1], numbers[random.getRandomNumber(left - 1)]);
  return numbers;
}

QuizRound::QuizRound(const SceneTextStore &texts, Common::RandomSource &random, uint8 question, bool secondWording)
    : _texts(texts), _question(question) {
  const auto &wording = kWordings[secondWording], &other = kWordings[!secondWording];
  const auto any = [&](uint8 text, uint8 first, uint8 count) {
    return Fragment{text, uint8(first + random.getRandomNumber(count - 1))};
  };
  // Each list is at least as long as the eight lines that draw on it, so no fragment repeats among
  // them. The closes need a ninth entry for the closing line.
  const Common::Array<uint8> openings = shuffled(random, 0, kOpenings), subjects = shuffled(random, 0, kSubjects),
                             starts = shuffled(random, wording.firstEndingStart, kEndingStarts),
                             closes = shuffled(random, 0, kEndingCloses);

  for (uint8 line = 0; line < kAnswers; ++line) {
    _lines[line] = {line == 0 ? any(kFirstOpening, 0, kOuterOpenings) : Fragment{wording.opening, openings[line]},
                    {wording.subject, subjects[line]},
                    {kEndingStart, starts[line]},
                    {kEndingClose, closes[line]}};
  }
  _lines.back() = {any(kLastOpening, 0, kOuterOpenings),
                   any(other.subject, 0, kSubjects),
                   any(kEndingStart, other.firstEndingStart, kEndingStarts),
                   {kEndingClose, closes[kAnswers]}};
}

ComposedLine QuizRound::storyLine(uint8 number) const {
  const Line &line = _lines[number];
  const bool continues = number > 0 && number < kAnswers, goesOn = number + 1 < kAnswers;

  const Common::String opening = words(line.opening), subject = words(line.subject);
  // The leading dots are not counted: 30 and 20 letters share a row, 30 and 21 are broken in two.
  const char separator = opening.size() + subject.size() <= kLongestHead ? ' ' : '\n';
  const Common::String head = joined((continues ? "..." : "") + opening, separator, subject);
  Common::String tail = ending(line);
  if (!tail.empty()) tail += goesOn ? "..." : ".";

  return {joined(head, '\n', tail),
          {voice(line.opening), voice(line.subject), voice(line.endingStart), voice(line.endingClose)}};
}

Common::Array<Common::String> QuizRound::answers() const {
  Common::Array<Common::String> endings;
  for (uint8 answer = 0; answer < kAnswers; ++answer) endings.push_back(ending(lineOf(answer)));
  return endings;
}

ComposedLine QuizRound::spokenAnswer(uint8 answer) const {
  const Line &line = lineOf(answer);
  // An empty ending stays empty here, since a lone full stop would be shown as if it were text.
  const Common::String text = ending(line);
  return {.text = text.empty() ? text : text + '.',
          .voices = {voice({kDuzEndingStart, line.endingStart.variant}),
                     voice({kDuzEndingClose, line.endingClose.variant})},
          .silentMillis = kSilentAnswerMillis,
          .perLineMillis = kSilentAnswerMillis};
}

const QuizRound::Line &QuizRound::lineOf(uint8 answer) const { return _lines[kAnswerOrder[_question][answer]]; }

Common::String QuizRound::ending(const Line &line) const {
  return joined(words(line.endingStart), ' ', words(line.endingClose));
}

}  // namespace Kestravel
