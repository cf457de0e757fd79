/*
 * Checks pictures, sound and film against values that can be worked out by hand. Surfaces are
 * filled with running numbers, so a misplaced pixel shows. The mixer has no clock of its own here:
 * it moves on by the frames a test asks for, or by the delays of a VirtualSystem. Films are
 * written in memory and then decoded in order, at random and from damaged copies.
 */
#include <gmock/gmock.h>

#include "host/common/random.h"
#include "host/system/virtual_system.h"
#include "host/video/film_decoder.h"
#include "tests/support/damage.h"
#include "tests/support/film_writer.h"

namespace {

using Audio::Mixer;
using Common::Rect;
using Graphics::ManagedSurface;
using testing::ElementsAre;

constexpr auto kIndexed = Graphics::PixelFormat::createFormatCLUT8(),
               kHighColour = Graphics::PixelFormat::createFormatRGB565();

ManagedSurface numbered(int width, int height, Graphics::PixelFormat format = kIndexed, int first = 1) {
  ManagedSurface picture(width, height, format);
  // Counts bytes, not pixels, so a 16-bit pixel takes two numbers; values wrap after 255.
  for (byte &value : picture.bytes) value = byte(first++);
  return picture;
}

std::unique_ptr<Audio::AudioStream> sound(const Bytes &pcm, int rate, byte format, bool loop = false) {
  // This stream ends with the function, so the sound returned must not depend on it.
  Common::SeekableReadStream stream(pcm);
  return Audio::makeRawStream(stream, rate, format, loop);
}

Common::Array<int16> mixed(Mixer &mixer, uint32 frames) {
  // Filled with -1, so that samples left unwritten are not taken for silence.
  Common::Array<int16> stereo(frames * 2, -1);
  mixer.mix(stereo.data(), frames);
  return stereo;
}

// Once a change has taken its time.
Common::Array<int16> settled(Mixer &mixer) {
  mixed(mixer, 256);
  return mixed(mixer, 1);
}

TEST(Surface, CopiesAreClippedOnAllSides) {
  // The source holds 1 to 9 in rows of three. Clipping the area must shift the target too: from
  // {-1, -1, 9, 9} the pixel 1 lands at (1, 1), not at (0, 0). A rectangle with its corners
  // swapped copies nothing.
  const struct {
    int x, y;
    Rect area;
    Bytes expected;
  } cases[] = {
      {0, 0, {1, 1, 3, 3}, {5, 6, 8, 9}}, {-2, -2, {0, 0, 3, 3}, {9, 0, 0, 0}},   {0, 0, {-1, -1, 9, 9}, {0, 0, 0, 1}},
      {1, 0, {2, 2, 9, 9}, {0, 9, 0, 0}}, {70000, 0, {0, 0, 3, 3}, {0, 0, 0, 0}}, {0, 0, {2, 2, 1, 1}, {0, 0, 0, 0}},
  };
  for (const auto &c : cases) {
    ManagedSurface target(2, 2, kIndexed);
    target.copyFrom(numbered(3, 3), c.x, c.y, c.area);
    EXPECT_EQ(target.bytes, c.expected);
  }
}

TEST(Surface, StretchesBlendsAndOwnsItsPixels) {
  ManagedSurface target(3, 1, kIndexed);
  // Two pixels spread over four columns from -1 to 2 give 1, 1, 2, 2, and the first falls outside.
  target.stretchFrom(numbered(2, 1), {-1, 0, 3, 2});
  EXPECT_THAT(target.bytes, ElementsAre(1, 2, 2));

  // Had the copy shared its pixels, filling white would also whiten black, and the blend below
  // would stay white.
  ManagedSurface black(1, 1, kHighColour), white = black;
  white.fillRect({-5, -5, 5, 5}, 0xFFFF);
  black.stretchFrom(white, black.bounds(), 128);
  EXPECT_EQ(black.getPixel(0, 0), Graphics::rgb565(127, 127, 127));
}

TEST(Bitmap, DecodesWhatWasWrittenAndSurvivesDamage) {
  Graphics::Palette colours, palette;
  colours.rgb[3] = 10;
  colours.rgb[767] = 20;
  const Bytes good = bitmapFile(numbered(5, 3), colours);
  ManagedSurface picture;
  const auto decodes = [&](const Bytes &file) {
    Common::SeekableReadStream stream(file);
    return Graphics::decodeBitmap(stream, picture, palette);
  };
  ASSERT_TRUE(decodes(good));
  EXPECT_EQ(picture.bytes, numbered(5, 3).bytes);
  EXPECT_EQ(palette.rgb, colours.rgb);
  for (const Bytes &cut : cutOffCopies(good)) EXPECT_FALSE(decodes(cut));
  // A damaged header may still decode, but must not claim a picture larger than the file could
  // hold.
  for (const Bytes &altered : alteredCopies(good, 1000))
    EXPECT_TRUE(!decodes(altered) || picture.bytes.size() < good.size());
}

TEST(PictureArea, FollowsTheStretchMode) {
  // The picture is 640 by 480. In 400 by 400, center halves it to 320 by 240 instead of filling
  // the width; in 1400 by 1000, pixel-perfect doubles it to 1280 by 960.
  const struct {
    const char *mode;
    Common::Point overlay;
    std::optional<Rect> expected;
  } cases[] = {
      {"fit", {1280, 720}, Rect(160, 0, 1119, 720)},
      {"fit", {640, 800}, Rect(0, 160, 640, 640)},
      {"center", {1400, 1000}, Rect(380, 260, 1020, 740)},
      {"center", {400, 400}, Rect(40, 80, 360, 320)},
      {"pixel-perfect", {1400, 1000}, Rect(60, 20, 1340, 980)},
      {"stretch", {1280, 720}, std::nullopt},
      {"fit", {0, 720}, std::nullopt},
  };
  for (const auto &c : cases)
    EXPECT_EQ(Graphics::pictureArea({c.mode, c.overlay, {0, 0, c.overlay.x, c.overlay.y}}, 640, 480), c.expected)
        << c.mode;
  EXPECT_FALSE(Graphics::pictureArea({"fit", {9, 9}, {0, 0, 9, 9}}, 640, 0));
}

TEST(Mixer, InterpolatesAndEndsInSilence) {
  Mixer mixer;
  // Each sample spans two output frames: 132 becomes (132 - 128) * 256 = 1024, with 512 halfway up
  // to it. The last sample is held for its second frame, then comes silence.
  mixer.playStream(Mixer::kEffects, sound({128, 132}, 22050, Audio::kUnsigned8));
  EXPECT_THAT(mixed(mixer, 5), ElementsAre(0, 0, 512, 512, 1024, 1024, 1024, 1024, 0, 0));
  EXPECT_FALSE(sound({1}, 11025, Audio::kSigned16LE, true));
}

TEST(Mixer, GainIsChannelTimesTypeAndBalanceLowersTheFartherSide) {
  Mixer mixer;
  const Bytes loud = {0x00, 0x60, 0xFF};
  const auto handle = mixer.playStream(Mixer::kMusic, sound(loud, 11025, Audio::kSigned16LE, true), 255, -127);
  EXPECT_THAT(mixed(mixer, 1), ElementsAre(0x6000, 0));
  mixer.setChannelBalance(handle, 0);
  // Full volume is 255 for a channel but 256 for a type, so 0x6000 * 51/255 * 128/256 = 2457.6,
  // cut to 2457.
  mixer.setChannelVolume(handle, 51);
  mixer.setVolumeForSoundType(Mixer::kMusic, 128);
  EXPECT_THAT(settled(mixer), ElementsAre(2457, 2457));
  mixer.muteSoundType(Mixer::kMusic, true);
  EXPECT_THAT(settled(mixer), ElementsAre(0, 0));
  for (int i = 0; i < 2; ++i) mixer.playStream(Mixer::kSpeech, sound(loud, 11025, Audio::kSigned16LE));
  EXPECT_THAT(mixed(mixer, 1), ElementsAre(INT16_MAX, INT16_MAX));
}

TEST(Mixer, NoChangeMakesTheWaveJump) {
  constexpr int kStart = 10'000, kFrames = 300;
  Common::WriteStream wave;  // it rises by one a frame, and so tells how far it has come
  for (int level = kStart; level < 3 * kStart; ++level) wave.writeUint16LE(level);
  Mixer mixer;
  const auto handle = mixer.playStream(Mixer::kMusic, sound(wave.bytes(), Mixer::kRate, Audio::kSigned16LE));
  // Percentages are of the wave's level at that moment. The wave must stand still in a pause: the
  // 3000 frames mixed before resuming would otherwise put it far outside the tolerance of 300.
  const struct {
    std::function<void()> change;
    int left, right;  // percent
  } cases[] = {
      {[] {}, 100, 100},
      {[&] { mixer.setChannelVolume(handle, 51); }, 20, 20},
      {[&] { mixer.setChannelBalance(handle, 127); }, 0, 20},
      {[&] { mixer.setChannelVolume(handle, 255); }, 0, 100},
      {[&] { mixer.setChannelBalance(handle, 0); }, 100, 100},
      {[&] { mixer.muteSoundType(Mixer::kMusic, true); }, 0, 0},
      {[&] { mixer.muteSoundType(Mixer::kMusic, false); }, 100, 100},
      {[&] { mixer.setVolumeForSoundType(Mixer::kMusic, 64); }, 25, 25},
      {[&] { mixer.setVolumeForSoundType(Mixer::kMusic, 256); }, 100, 100},
      {[&] { mixer.pauseAll(true); }, 0, 0},
      {[&] { mixed(mixer, 10 * kFrames), mixer.pauseAll(false); }, 100, 100},
      {[&] { mixer.stopHandle(handle); }, 0, 0},
  };
  int level = kStart;
  std::array<int, 2> last = {level, level};
  for (const auto &c : cases) {
    SCOPED_TRACE(&c - cases);
    c.change();
    int jump = 0;
    const Common::Array<int16> stereo = mixed(mixer, kFrames);
    // Compares each sample with the one before on the same side. last carries over between cases,
    // so a jump at the very moment of a change counts too.
    for (size_t i = 0; i < stereo.size(); ++i)
      jump = std::max(jump, std::abs(stereo[i] - std::exchange(last[i % 2], stereo[i])));
    // The limit is 131 a frame; an instant mute would jump by more than 10,000.
    EXPECT_LE(jump, INT16_MAX / 250);

    level += kFrames;
    EXPECT_NEAR(last[0], level * c.left / 100, kFrames);
    EXPECT_NEAR(last[1], level * c.right / 100, kFrames);
  }
  EXPECT_FALSE(mixer.isSoundHandleActive(handle));
}

TEST(Mixer, ASoundEndsByTheClockEvenWhenMuted) {
  VirtualSystem system;
  Mixer &mixer = system.getMixer();
  mixer.muteSoundType(Mixer::kSpeech, true);
  const auto second = mixer.playStream(Mixer::kSpeech, sound(Bytes(11025), 11025, Audio::kUnsigned8));
  mixer.pauseAll(true);
  system.delay(5000);
  mixer.pauseAll(false);
  // A millisecond is 44.1 frames. Were the fraction dropped at each step, 1000 steps would give
  // 44,000 frames and the sound, 44,100 long, would end late.
  for (int ms = 0; ms < 999; ++ms) system.delay(1);
  EXPECT_TRUE(mixer.isSoundHandleActive(second));
  system.delay(1);
  EXPECT_FALSE(mixer.isSoundHandleActive(second));
}

TEST(FilmDecoder, FramesInAnyOrderAreThoseThatWereWritten) {
  Frames frames;
  for (int i = 0; i < 20; ++i) frames.push_back(numbered(18, 16, kHighColour, i));
  Video::FilmDecoder decoder;
  ASSERT_TRUE(decoder.load(film(frames, 6)));
  EXPECT_EQ(decoder.getFrameCount(), 20u);
  // A time past the end is not held to the film's 20 frames.
  EXPECT_EQ(decoder.frameAtTime(4039), 100u);
  EXPECT_FALSE(decoder.decodeToFrame(20));

  Common::RandomSource random("order");
  for (int i = 0; i < 100; ++i) {
    const uint32 frame = random.getRandomNumber(19);
    ASSERT_TRUE(decoder.decodeToFrame(frame));
    EXPECT_EQ(Graphics::toArgb(decoder.getFrame(), {}), Graphics::toArgb(frames[frame], {})) << frame;
  }
}

TEST(FilmDecoder, ReorderedPicturesComeInTheOrderOfShowing) {
  constexpr int kBlack = 16, kWhite = 235;
  Bytes brightnesses;
  for (int frame = 0; frame < 20; ++frame) brightnesses.push_back(byte(kBlack + 11 * frame));
  Video::FilmDecoder decoder;
  const auto expectFrame = [&](uint32 frame) {
    ASSERT_TRUE(decoder.decodeToFrame(frame)) << frame;
    // Green is the middle six bits. Neighbouring frames differ by 11 * 63 / 219, about 3.2 steps,
    // so a tolerance of 1.5 cannot accept the wrong one.
    const int green = decoder.getFrame().getPixel(8, 8) >> 5 & 63;
    EXPECT_NEAR(green, (brightnesses[frame] - kBlack) * 63.0 / (kWhite - kBlack), 1.5) << frame;
  };

  for (const Bytes &file : {aviFile(reorderedTrack(brightnesses)), aviFile(packedTrack(brightnesses))}) {
    // Loads afresh for each start, so that every frame is once the first to be decoded.
    for (uint32 first = 0; first < 20; ++first) {
      ASSERT_TRUE(decoder.load(file));
      for (uint32 frame = first; frame < 20; ++frame) expectFrame(frame);
    }
    Common::RandomSource random("order");
    for (int i = 0; i < 100; ++i) expectFrame(random.getRandomNumber(19));
  }
}

TEST(FilmDecoder, EmptyPacketsKeepTheirTimeAndAJumpKeepsThePalette) {
  FilmTrack track = {.width = 4, .height = 1, .bits = 8, .palette = {0x000000, 0xFF0000, 0x00FF00, 0x0000FF}};
  track.palette.resize(256);
  // An empty packet shows the picture before it again. Pixel 1 thus has the colours 1, 1, 1, 2, 3,
  // 3, which are red, green and blue.
  track.packets = {{{0, 1, 0, 0}, true}, {}, {}, {{1, 2, 1, 1}, true}, {{2, 3, 2, 2}, true}, {}};
  const uint32 secondPixels[] = {0xF800, 0xF800, 0xF800, 0x07E0, 0x001F, 0x001F};

  Video::FilmDecoder decoder;
  ASSERT_TRUE(decoder.load(aviFile(track)));
  EXPECT_EQ(decoder.getFrameCount(), 6u);
  // Starts at an empty packet, so the decoder has to go back to packet 4 for its picture.
  for (const uint32 frame : {5, 2, 3, 4, 0, 1}) {
    ASSERT_TRUE(decoder.decodeToFrame(frame)) << frame;
    EXPECT_EQ(decoder.getFrame().getPixel(1, 0), secondPixels[frame]) << frame;
  }
}

TEST(FilmDecoder, SurvivesDamageAndOpensNoOtherFile) {
  Video::FilmDecoder decoder;
  EXPECT_FALSE(decoder.load({}));
  // A playlist in text form that names another file must not be followed.
  EXPECT_FALSE(decoder.load(textBytes("ffconcat version 1.0\nfile other.avi\n")));
  const Bytes good = film(3);
  for (const auto &copies : {cutOffCopies(good, 24), alteredCopies(good, 60)}) {
    for (const Bytes &damaged : copies) {
      const bool loaded = decoder.load(damaged);
      // A refused file must also clear the frame count of the film loaded before.
      EXPECT_EQ(loaded, decoder.getFrameCount() > 0);
      for (const uint32 frame : {2, 0, 1}) EXPECT_TRUE(!decoder.decodeToFrame(frame) || !decoder.getFrame().empty());
    }
  }
}

}  // namespace
