// Spoken lines and conversations of a room.
#include "velmora/scene/room_scene.h"
#include "velmora/state/chapters.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint16 kAnswerCueOffset = 10;

}  // namespace

void VelmoraRoomScene::speak(SpokenLines &lines, SceneSpeechCue cue, bool shared, Speaker speaker) {
  stopAmbientSpeech();
  if (museumDemo()) cue.voiceSample = 0;
  lines.add(_texts, cue, shared, _now, speaker);
}

void VelmoraRoomScene::say(uint16 cue, uint8 line, Speaker speaker) {
  speak(_lines, _texts.stageCue(cue, line), false, speaker);
}

void VelmoraRoomScene::sayOnce(uint16 cue, uint8 line, uint8 &said) {
  if (!std::exchange(said, 1)) say(cue, line);
}

void VelmoraRoomScene::tellViewer(uint16 cue, uint8 line) {
  face(kDown);
  say(cue, line);
}

void VelmoraRoomScene::sayStatic(uint16 cue, uint8 line) {
  speak(_lines, _texts.staticSpeechCue(cue, line), true, kPlayer);
}

void VelmoraRoomScene::describeItem(uint8 item) {
  sayStatic(kChapterRules[velmoraChapterOf(_room)].examineCue + item, 0);
}

void VelmoraRoomScene::monologue(uint16 cue, Lines lines, Speaker speaker) {
  for (int line = lines.first; line <= lines.last; ++line) say(cue, line, speaker);
}

void VelmoraRoomScene::talk(uint16 cue, Lines lines, Speaker first) {
  const Speaker other = first == kPlayer ? kPartner : kPlayer;
  for (int line = lines.first; line <= lines.last; ++line) say(cue, line, (line - lines.first) % 2 ? other : first);
}

void VelmoraRoomScene::exchange(uint16 cue, Lines lines) {
  for (int line = lines.first; line <= lines.last; ++line) {
    say(cue, line);
    say(cue + kAnswerCueOffset, line, kPartner);
  }
}

void VelmoraRoomScene::look(uint16 cue, uint8 &seen) {
  say(cue, seen ? 1 : 0);
  if (!seen) seen = 1;
}

void VelmoraRoomScene::examine(uint16 cue, uint8 &state) {
  say(cue, state);
  if (state == kUntouched) state = kExamined;
}

bool VelmoraRoomScene::startAmbientSpeech(uint16 cue, uint8 line, Speaker speaker) {
  if (_lines.speaking() || _film.active() || _departure.room) return false;
  speak(_ambientLines, _texts.stageCue(cue, line), false, speaker);
  return _ambientLines.speaking();
}

void VelmoraRoomScene::stopAmbientSpeech() {
  if (_ambientLines.speaking()) _ambientLines.clear();
}

bool VelmoraRoomScene::speaking() const { return _film.active() ? !_film.subtitle().empty() : _lines.speaking(); }

uint8 VelmoraRoomScene::speechFrame() const { return _film.active() ? _film.speechFrame() : _lines.mouth(_now); }

uint8 VelmoraRoomScene::mouthOf(Speaker speaker) const {
  const SpokenLines &lines = _lines.speaking() ? _lines : _ambientLines;
  return speaker == lines.speaker() ? lines.mouth(_now) : 0;
}

Common::U32String VelmoraRoomScene::subtitle() const {
  if (_film.active()) return _film.subtitle();
  return _lines.speaking() ? _lines.subtitle() : _ambientLines.subtitle();
}

void VelmoraRoomScene::skipSpeech() {
  if (_film.active())
    _film.skipSpeech();
  else if (_lines.speaking())
    _lines.skipRow(_now);
}

void VelmoraRoomScene::startConversation(uint16 playerCue, uint16 answerCue, Common::Array<DialogueChoice> choices) {
  _conversation.start(playerCue, answerCue, std::move(choices));
}

Common::Array<DialogueChoice> VelmoraRoomScene::offeredChoices() const {
  return awaitsPlayer() ? _conversation.offered() : Common::Array<DialogueChoice>();
}

Common::Array<Common::U32String> VelmoraRoomScene::dialogueChoices() const {
  Common::Array<Common::U32String> texts;
  for (const DialogueChoice &row : offeredChoices())
    texts.push_back(velmoraText(_texts.largeTextRecord(_texts.stageCue(row.playerCue, row.line).textRecord)));
  return texts;
}

void VelmoraRoomScene::chooseDialogue(unsigned index) {
  const Common::Array<DialogueChoice> offered = offeredChoices();
  if (index >= offered.size()) return;
  const DialogueChoice &row = offered[index];
  say(row.playerCue, row.line);
  if (row.answer != kNoAnswer) say(row.answerCue, row.answer, kPartner);
  _conversation.take(index);
  if (row.effect) row.effect();
  _conversation.followChoice();
}

void VelmoraRoomScene::updateConversation() {
  if (!inConversation() || !awaitsPlayer() || _conversation.settle()) return;
  _animation.release();
  if (const Step step = std::exchange(_afterConversation, nullptr)) step();
}

}  // namespace Kestravel::Velmora
