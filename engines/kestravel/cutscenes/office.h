// Quill's office, where several cutscenes play: the man at his desk, the wall clock, and who speaks from where.
#pragma once

#include "cutscenes/talking_figure.h"
#include "scene/cast.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {

inline constexpr char kOfficeArchive[] = "RESOURCE.I10";

// Poses are positions of this sprite. He talks with a rest pose and the four that follow it.
inline constexpr uint8 kQuillDeskFrames[] = {0,  31, 1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12,
                                             13, 13, 32, 33, 34, 35, 14, 15, 16, 16, 17, 18, 19, 29,
                                             20, 21, 22, 23, 23, 24, 25, 26, 30, 22, 21, 20, 16};
inline constexpr StripSprite kQuillSprite(5, 36, kQuillDeskFrames);
enum QuillPose : uint8 {
  kQuillAlone = 0,
  kQuillAloneBlinking = 1,
  kQuillAloneTalking = 15,
  kQuillForward = 23,
  kQuillForwardBlinking = 27,
  kQuillTurned = 32,
};

// Through the positions from `first` to `last`, into the pose `rest`.
struct Turning {
  uint8 first, last, rest;
};
inline constexpr Turning kQuillTurns = {27, 31, kQuillTurned}, kQuillTurnsBack = {36, 40, kQuillForward};

namespace OfficeSound {
inline constexpr uint8 kTuneCue = 15;
inline constexpr uint8 kTickChannel = 0, kTickSample = 11;
inline constexpr uint8 kAmbienceChannel = 1, kAmbienceSample = 17;
}  // namespace OfficeSound

// Each hand has sixty positions, and a chunk of its own in this order.
struct OfficeClock {
  uint8 hour, minute, second;

  void tick();
  void draw(PresentationScene &scene, uint8 hourHandChunk) const;
};

struct OfficeSpeaker {
  enum Place : uint8 { kAtDesk, kOutside, kCloseUp };

  Place place;
  Common::Point at;
  Rgb6 colour = {};                            // {}: that of the voices from outside
  uint8 palette = 0, picture = 0, mouths = 0;  // the chunks of a close-up
};

inline constexpr uint8 kOutsideVoiceColour = 253;
inline constexpr Rgb6 kQuillColour = {0, 38, 63};

inline constexpr OfficeSpeaker kQuillAtDesk = {OfficeSpeaker::kAtDesk, {120, 185}, kQuillColour};
inline constexpr OfficeSpeaker kDuzOutside = {OfficeSpeaker::kOutside, {630, 268}};
inline constexpr OfficeSpeaker kZuzOutside = {OfficeSpeaker::kOutside, {630, 247}};
inline constexpr OfficeSpeaker kQuillCloseUp = {OfficeSpeaker::kCloseUp, {320, 80}, kQuillColour, 10, 13, 20};
inline constexpr OfficeSpeaker kDuzCloseUp = {OfficeSpeaker::kCloseUp, {320, 80}, kDuzColour, 11, 14, 21};
inline constexpr OfficeSpeaker kZuzCloseUp = {OfficeSpeaker::kCloseUp, {320, 80}, kZuzColour, 12, 15, 22};

struct OfficeLine {
  const OfficeSpeaker &speaker;
  uint8 text, variant;
  uint8 mouthSet = 0;  // a close-up has two
};

// The office is drawn anew whenever something in it moves; a close-up is a still with a mouth on it.
class OfficeScene : public PresentationScene {
public:
  struct Setting {
    uint8 patch;  // a block list that lies on the office from the curtain to the first close-up
    QuillPose quill;
    OfficeClock clock;
  };
  struct Visitor {
    StripSprite sprite;
    bool atDesk = false;
    uint8 frame = 0;
  };

  OfficeScene(KestravelEngine &engine, const Setting &setting);

  bool load();
  void openCurtain();
  void closeCurtain();

  // The camera goes to whoever speaks.
  void say(const OfficeLine &line);
  void say(std::span<const OfficeLine> lines);
  void cutToOffice();

  void showQuill(uint8 pose);
  void settleQuill(uint8 rest);  // he talks from this pose from now on
  void moveQuill(uint8 first, uint8 last);
  void turnQuill(const Turning &turn);
  void moveVisitor(Visitor &visitor, uint32 frameMillis);  // through all frames

  void playSound(uint8 sample, uint8 volume);
  bool pause(uint32 ms);  // while the clock runs; true when cut short

protected:
  virtual void drawOffice();
  virtual void advanceOffice(uint32 ms);  // during every wait in which the office is seen

  Visitor _duz{{18, 3}}, _zuz{{19, 6}};

private:
  bool waitForAnimationFrame(uint32 ms, bool) override { return pause(ms); }

  void cutToCloseUp(const OfficeSpeaker &speaker);
  void showMouth(const OfficeLine &line, uint8 shape);

  IndexedSurfaceBuffer _emptyOffice;
  uint8 _patch;
  bool _patchShown = false, _closeUpShown = false;
  uint8 _quillPose, _quillRest;
  OfficeClock _clock;
  TimedAnimationChannel _seconds{.period = 1000, .accumulated = 1000};  // the first tick comes at once
};

}  // namespace Kestravel
