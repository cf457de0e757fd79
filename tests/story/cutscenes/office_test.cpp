// What the offices of 9100 and 9101 share.
#include "tests/story/cutscenes/marked_office.h"

namespace Kestravel {
namespace {

using namespace MarkedOffice;

TEST_P(OfficeScript, PlaysToItsEnd) {
  office.transcribe();
  const uint32 millis = millisToEndIn(script.nextState);
  EXPECT_EQ(office.transcript, script.transcript);
  // The blinking is the one part whose length may vary, so the time has a lower bound and a margin
  // of that size above it.
  EXPECT_GE(millis, script.leastMillis);
  EXPECT_LE(millis, script.leastMillis + script.blinkingMillis);
  // On average more than four changes of mouth are asked for each line, so a speaker with a still
  // face fails.
  EXPECT_GT(office.talkingFrames, 4 * std::ssize(script.transcript));
  // The clock stands still in the parts counted as without clock. For 9101 that leaves 7450 - 4950
  // = 2500 ms, two whole seconds, so the hand goes from 8 to 8 + 1 + 2 = 11.
  EXPECT_EQ(office.secondHand, (script.firstSecond + 1 + (millis - script.millisWithoutClock) / 1000) % 60);
}

TEST_P(OfficeScript, EnterLosesNoLineAndLeavesNobodyHalfWay) {
  office.script().skipping(true);
  office.transcribe();
  // The haste may shorten the scene to under 2000, but each line must still begin on the same
  // picture as in the unhurried run.
  EXPECT_LT(millisToEndIn(script.nextState), 2000u);
  EXPECT_EQ(office.transcript, script.transcript);
}

TEST_P(OfficeScript, EscapeEndsItInSilence) {
  office.data().set("RESOURCE.S09", soundBankOf(1000, {{11, Bytes(2)}, {17, Bytes(100, 100)}}));
  const auto isSilent = [this] {
    // 257 frames are one more than the fade needs, so the last sample lies just behind it.
    std::array<int16, 2 * 257> stereo;  // a stopped sound takes 256 frames to fade
    office.system().getMixer().mix(stereo.data(), stereo.size() / 2);
    return stereo.back() == 0;
  };
  // Sound is first shown to be playing, as the silence after Escape would otherwise prove nothing.
  office.script().wait(1500).call([&] { EXPECT_FALSE(isSilent()); }).key(Common::kKeyEscape);
  EXPECT_LT(millisToEndIn(script.nextState), 1550u);
  EXPECT_TRUE(isSilent());
}

TEST_P(OfficeScript, QuitChangesNothing) {
  office.script().wait(3000).quit();
  // The scene's own number is expected as the state, which also makes millisToEndIn() ask for the
  // items not to have been given.
  EXPECT_LT(millisToEndIn(script.scene), 3050u);
}

TEST(Office, ShowsNothingWithBadData) {
  // Each case spoils one chunk, by emptying it or by giving it a wrong size. 9101 is warned about
  // under the number 9100, since the two scenes share their data.
  const struct {
    uint16 scene;
    int chunk;
    size_t size;
    const char *warning;
  } cases[] = {
      {9100, 4, 0, "is missing intro scene 9100 chunk 4"},
      {9100, 26, 0, "is missing intro scene 9100 chunk 26"},
      {9101, 17, 0, "is missing intro scene 9100 chunk 17"},
      {9100, 3, 1535, "chunk 3 is shorter than the scene footstep map"},
      {9100, 23, 160'001, "actor run chunk 23 is too large"},
      {9100, 24, 29, "actor descriptor chunk 24 has an invalid size"},
      {9100, 26, 14 * 28, "actor descriptor chunk 26 has too many descriptors"},
  };
  for (const auto &c : cases) {
    SCOPED_TRACE(c.warning);
    Office office(c.scene);
    office.setChunk(c.chunk, Bytes(c.size));
    // A refusal must leave no trace but the one warning: the state stays as it was and no frame
    // reaches the screen.
    EXPECT_FALSE(office.play());
    EXPECT_EQ(office.takeWarnings(), Transcript{Common::String("RESOURCE.I10 ") + c.warning});
    EXPECT_EQ(office.state().mainFlowState, c.scene);
    EXPECT_EQ(office.system().framesShown, 0u);
  }
}

TEST(OfficeClock, CarriesFromHandToHand) {
  using Hands = std::array<uint8, 3>;
  // All three hands count from 0 to 59. The hour hand stays at 44 when the minute goes from 48 to
  // 49, and moves to 45 when it goes from 49 to 50.
  const std::pair<Hands, Hands> cases[] = {{{44, 45, 32}, {44, 45, 33}},
                                           {{44, 48, 59}, {44, 49, 0}},
                                           {{44, 49, 59}, {45, 50, 0}},
                                           {{59, 59, 59}, {0, 0, 0}}};
  for (const auto &[before, after] : cases) {
    OfficeClock clock = {before[0], before[1], before[2]};
    clock.tick();
    EXPECT_EQ((Hands{clock.hour, clock.minute, clock.second}), after);
  }
}

}  // namespace
}  // namespace Kestravel
