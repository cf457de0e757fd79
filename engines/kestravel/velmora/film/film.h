// A film as a list of rows; each row holds both cuts of the film.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

enum class FilmOp : uint8 {
  kLoad,
  kPlay,
  kStill,
  kPicture,
  kSpeak,
  kLines,
  kWaitLines,
  kWaitSkip,
  kMusic,
  kMusicVolume,
  kEffect,
  kWaitEffect,
  kStopEffect,
  kWait,
  kFootstep,
};

enum class Run : uint8 {
  kOnce,
  kWhileSpeaking,  // loops until the lines end
  kTwitch,         // once, then now and again while the lines go on
  kUntilSpoken,    // once, cut short when the lines end
};

// Made by the functions of namespace film, which also name the operands a to d.
struct FilmRow {
  static constexpr uint8 kFirstCut = 1, kSecondCut = 2, kSamePortrait = 255;

  FilmOp op;
  uint16 a = 0, b = 0;
  uint8 c = 0, d = 0;
  uint8 cuts = kFirstCut | kSecondCut;

  // What differs in the second cut; -1: nothing.
  int16 first = -1, last = -1;
  uint8 part = 0;    // the file that holds the row's frames; 0: the one its load row names
  int16 still = -1;  // shown before a spoken line
  bool stillFile = false;
  uint8 portrait = kSamePortrait;

  constexpr FilmRow cut2(int16 from, int16 to = -1, uint8 filmPart = 0) const {
    FilmRow row = *this;
    row.first = from;
    row.last = to;
    row.part = filmPart;
    return row;
  }
  constexpr FilmRow still2(int16 frame) const { return with(&FilmRow::still, frame); }
  constexpr FilmRow stillFile2(int16 frame) const { return still2(frame).with(&FilmRow::stillFile, true); }
  constexpr FilmRow portrait2(uint8 number) const { return with(&FilmRow::portrait, number); }
  constexpr FilmRow firstOnly() const { return with(&FilmRow::cuts, kFirstCut); }
  constexpr FilmRow secondOnly() const { return with(&FilmRow::cuts, kSecondCut); }

  bool operator==(const FilmRow &) const = default;

private:
  template <class T>
  constexpr FilmRow with(T FilmRow::*field, T value) const {
    FilmRow row = *this;
    row.*field = value;
    return row;
  }
};

// A portrait number n shows portrait (n - 1) / 2 of the film; 0 shows none.
inline constexpr uint8 kFirstPortrait = 1, kSecondPortrait = 3, kThirdPortrait = 5, kFourthPortrait = 7,
                       kFifthPortrait = 9;
inline constexpr bool kMouthClosed = true;  // the portrait listens to the line

namespace film {

constexpr uint16 kEnd = 0xFFFF;  // the film's last frame

// clang-format off
constexpr FilmRow load(uint16 film, uint16 part = 0) { return {FilmOp::kLoad, film, part}; }
constexpr FilmRow play(uint16 first = 0, uint16 last = kEnd, Run run = Run::kOnce) {
  return {FilmOp::kPlay, first, last, uint8(run)};
}
constexpr FilmRow still(uint16 frame, bool stillsFile = false) { return {FilmOp::kStill, frame, stillsFile}; }
constexpr FilmRow picture(uint16 resident) { return {FilmOp::kPicture, resident}; }
constexpr FilmRow speak(uint16 cue, uint8 line, uint8 portrait = 0, bool closed = false) {  // and wait for it
  return {FilmOp::kSpeak, cue, line, portrait, closed};
}
// The second cut keeps the picture behind this portrait in the film's stills.
constexpr FilmRow speakOnStill(uint16 cue, uint8 line, uint8 portrait, bool closed = false) {
  return speak(cue, line, portrait, closed).stillFile2((portrait - 1) / 2);
}
constexpr FilmRow lines(uint16 cue, uint8 first, uint8 last = 0, bool fixed = false) {  // fixed: a static cue
  return {FilmOp::kLines, cue, first, last, fixed};
}
constexpr FilmRow waitLines(uint8 portrait = 0, bool closed = false) {
  return {FilmOp::kWaitLines, 0, 0, portrait, closed};
}
constexpr FilmRow waitSkip() { return {FilmOp::kWaitSkip}; }
constexpr FilmRow music(uint16 cue, uint8 volume = 255) { return {FilmOp::kMusic, cue, volume}; }
constexpr FilmRow loopMusic(uint16 cue, uint8 volume = 255) { return {FilmOp::kMusic, cue, volume, true}; }
constexpr FilmRow musicVolume(uint8 volume) { return {FilmOp::kMusicVolume, volume}; }
constexpr FilmRow effect(uint16 cue, uint8 volume = 255, uint8 channel = 0) {
  return {FilmOp::kEffect, cue, volume, channel};
}
constexpr FilmRow loopEffect(uint16 cue, uint8 volume = 255, uint8 channel = 0) {
  return {FilmOp::kEffect, cue, volume, channel, true};
}
constexpr FilmRow waitEffect(uint16 ms) { return {FilmOp::kWaitEffect, ms}; }              // channel 0, at most `ms`
constexpr FilmRow stopEffect(uint16 number = 0) { return {FilmOp::kStopEffect, number}; }  // channel + 1; 0: all
constexpr FilmRow wait(uint16 ms) { return {FilmOp::kWait, ms}; }
constexpr FilmRow footstep(uint16 surface, uint16 volume) { return {FilmOp::kFootstep, surface, volume}; }
// clang-format on

}  // namespace film

inline constexpr const char *kSecondCutFile = "DATAVC00.000";

struct Film {
  char letter;
  Common::Array<FilmRow> rows;
  bool keepEffects = false;
  const char *secondCut = kSecondCutFile;  // the second cut is played when this file exists
  uint8 frameRate = 0;                     // per second; 0: the file's own
};

// The rows of one cut, with the loads and stills that it needs written out.
Common::Array<FilmRow> cutFilm(const Film &film, bool second);

Film museumFilm(unsigned number);  // 0 to 9

}  // namespace Kestravel::Velmora
