// Kevin gets his gift: he admires it, gives his tip if he has not yet, and leaves the workshop.
#pragma once

#include "velmora/chapter4/catapult.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {

struct KevinsGift : CatapultRoom {
  using CatapultRoom::CatapultRoom;

  static constexpr uint16 kGivingGift = 28, kAsks = 80, kAnswers = 90;
  static constexpr Clip kKevinTakingGift{30, 107}, kKevinWithGift{31, 96}, kKevinLeaving{32, 121};  // chunk, frames
  static constexpr Clip kPlayerGivingGift{34, 47};
  static constexpr Footstep kStepsAway[] = {{50, 560}, {57, 610}, {63, 660},  {70, 710},   {77, 760},  {84, 810},
                                            {91, 860}, {98, 910}, {106, 960}, {113, 1010}, {120, 1060}};

  void callKevin() { say(kGivingGift, 0); }

  void giveGift() {
    _kevin.talk();
    callKevin();
    talk(kGivingGift, {1, 3}, kPlayer);
    then([this] {
      play(kKevinTakingGift, {times(13, {0}), {1, 101}})
          .over(kPlayerGivingGift, {{0}, {0, 32}, times(8, {32}), {33, 46}});
    });
    then([this] { sayAboutGift(4); });
    then([this] { admireGift({0, 95}, 9); });
    then([this] { play(kKevinWithGift, {{95, 79}}).showActor(); });
    then([this] { admireGift({4, 78}, 10); });
    then([this] { play(kKevinWithGift, {{4, 0}}).showActor(); });
    then([this] {
      sayAboutGift(5);
      if (!std::exchange(town.kevinTipHeard, 1)) getTipInTime();
    });
    then([this] { seeKevinOff(); });
  }

  void sayAboutGift(uint8 line) {
    _kevin.talk(kKevinTakingGift, 101);
    say(kGivingGift, line, kKevin);
  }

  void admireGift(FrameRun frames, uint8 line) {
    play(kKevinWithGift, {frames}).showActor().speech(DuringSpeech::kRuns).atFrame(14, [this, line] {
      say(kGivingGift, line, kKevin);
    });
  }

  void getTipInTime() {
    say(kGivingGift, 6);
    say(kGivingGift, 11);
    say(kAnswers, 16, kKevin);
    exchange(kAsks, 15);
    say(kGivingGift, 12);
    say(kAnswers, 7, kKevin);
  }

  void seeKevinOff() {
    play(kKevinLeaving).showActor().soundFrom(38, 33, {607, 200}, 255, 1).footsteps(kStepsAway, 3);
    then([this] {
      town.kevinLeft = 1;
      town.loaderUsed = 0;
      _inventory.remove(TownItem::kGiftForKevin);
      rebuild();
      monologue(kGivingGift, {7, 8});
      _audio.playMusic(anyTownTune(_random), false);
    });
  }
};

}  // namespace Kestravel::Velmora
