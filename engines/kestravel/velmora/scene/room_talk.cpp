// Spoken lines and conversations of a room.
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint8 kPlayer = 0, kPartner = 1;
constexpr uint16 kAnswerCueOffset = 10;

}  // namespace

void VelmoraRoomScene::speak(SpokenLines &lines, SceneSpeechCue cue, bool shared, uint8 speaker) {
  stopAmbientSpeech();
  if (museumDemo()) cue.voiceSample = 0;
  lines.add(_texts, cue, shared, _now, speaker);
}

void VelmoraRoomScene::say(uint16 cue, uint8 line, uint8 speaker) {
  speak(_lines, _texts.stageCue(cue, line), false, speaker);
}

void VelmoraRoomScene::sayStatic(uint16 cue, uint8 line) {
  speak(_lines, _texts.staticSpeechCue(cue, line), true, kPlayer);
}

void VelmoraRoomScene::talk(uint16 cue, uint8 first, uint8 last, uint8 speaker) {
  const uint8 other = speaker == kPlayer ? kPartner : kPlayer;
  for (int line = first; line <= last; ++line) say(cue, line, (line - first) % 2 ? other : speaker);
}

void VelmoraRoomScene::exchange(uint16 cue, uint8 first, uint8 last) {
  for (int line = first; line <= last; ++line) {
    say(cue, line);
    say(cue + kAnswerCueOffset, line, kPartner);
  }
}

void VelmoraRoomScene::look(uint16 cue, uint8 &seen) {
  say(cue, seen ? 1 : 0);
  if (!seen) seen = 1;
}

bool VelmoraRoomScene::startAmbientSpeech(uint16 cue, uint8 line) {
  if (_lines.speaking() || _film.active() || _departure.room) return false;
  speak(_ambientLines, _texts.stageCue(cue, line), false, kPartner);
  return _ambientLines.speaking();
}

void VelmoraRoomScene::stopAmbientSpeech() {
  if (_ambientLines.speaking()) _ambientLines.clear();
}

bool VelmoraRoomScene::speaking() const { return _film.active() ? !_film.subtitle().empty() : _lines.speaking(); }

uint8 VelmoraRoomScene::speechFrame() const { return _film.active() ? _film.speechFrame() : _lines.mouth(_now); }

uint8 VelmoraRoomScene::mouthOf(uint8 speaker) const { return speaker == _lines.speaker() ? _lines.mouth(_now) : 0; }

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

void VelmoraRoomScene::startConversation(std::span<const DialogueChoice> choices, uint16 playerCue, uint16 answerCue) {
  _conversation.start(choices, playerCue, answerCue);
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
  _conversation.take(row);
  handleCustomDialogueChoice(row.id);
  _conversation.followChoice();
}

void VelmoraRoomScene::updateConversation() {
  if (!inConversation() || !awaitsPlayer() || _conversation.settle()) return;
  _animation.release();
  if (const Step step = std::exchange(_afterConversation, nullptr)) step();
}

}  // namespace Kestravel::Velmora
