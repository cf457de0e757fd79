// Kevin's figure: he works at his bench in three ways, and talks in the pose that his last animation left him in.
#pragma once

#include "velmora/media/audio.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

inline constexpr Speaker kKevin = kPartner;

// Switches between a working figure and a fixed talking pose. While a pose is set, update()
// returns early: the work stands still and no work sound starts, until resumeWork() lets it go on
// from the same frame. rest() puts him back to frame 0 instead.
class Kevin {
public:
  static constexpr Clip kClip{13, 112};               // chunk, frames
  static constexpr uint16 kAsks = 80, kAnswers = 90;  // cues of what the player asks him

  void update(uint32 now, Common::RandomSource &random, VelmoraAudio &audio) {
    if (_pose) return;
    _figure.update(now, random, [&](unsigned frame) {
      // Each of the three tasks has one start and one stop of the sound inside its frames: 9 and
      // 25, 41 and 52, 65 and 79.
      if (frame == 9 || frame == 41 || frame == 65) audio.playEffect(kWorkSound, 204, kChannel);
      if (frame == 25 || frame == 52 || frame == 79) audio.stopEffect(kChannel);
    });
  }

  // Mouths count up from firstMouth: 106 in a clip of 112 frames leaves room for six.
  void talk(Clip clip = kClip, unsigned firstMouth = 106) { _pose = {clip, firstMouth}; }
  void resumeWork() { _pose.reset(); }
  void rest() {
    resumeWork();
    _figure.pose(0);
  }

  // To be drawn together with frame(), whose number belongs to this clip.
  Clip clip() const { return _pose ? _pose->clip : kClip; }
  unsigned frame(uint8 mouth) const { return _pose ? _pose->firstMouth + mouth % kMouths : _figure.frame(); }

private:
  struct Pose {
    Clip clip;
    unsigned firstMouth;
  };

  enum State : uint8 { kResting, kBeginning, kFirstTask, kSecondTask, kThirdTask, kStopping };
  // Rows are indexed by State and must keep its order. After the first task the weights 2, 3 and 1
  // mean stopping in 2 of 6 cases, the second task in 3, the third in 1.
  static constexpr FigureState kIdle[] = {
      {0, 0, {{kResting, 59}, {kBeginning, 1}}},
      {1, 2, {{kFirstTask, 1}, {kSecondTask, 1}, {kThirdTask, 1}}},
      {3, 28, {{kStopping, 2}, {kSecondTask, 3}, {kThirdTask, 1}}},
      {33, 59, {{kStopping, 2}, {kFirstTask, 3}, {kThirdTask, 1}}},
      {61, 86, {{kStopping, 1}, {kFirstTask, 1}, {kSecondTask, 1}}},
      {87, 90, {{kResting, 1}}},
  };
  static constexpr unsigned kWorkSound = 16, kChannel = VelmoraAudio::kFigureChannel;

  Figure _figure{kIdle};
  std::optional<Pose> _pose;
};

}  // namespace Kestravel::Velmora
