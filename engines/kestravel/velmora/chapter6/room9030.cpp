// The epilogue: the speaker in close view, a white flash, the beach, and a last look up the sky.
#include <algorithm>

#include "resources/chunk_archive.h"
#include "velmora/film/spoken_lines.h"
#include "velmora/media/animation.h"
#include "velmora/media/pictures.h"
#include "velmora/presentation/opening.h"
#include "velmora/presentation/presentation_scene.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/frames.h"

namespace Kestravel::Velmora {
namespace {

// clang-format off
constexpr Clip kCloseView{1, 73}, kSpeaker{2, 22}, kWaves{3, 79};
constexpr uint16 kSwayingChunks[] = {9, 10, 11, 4, 5, 6, 7, 8};  // from back to front

// prepare() loads exactly the clips in this list, so every chunk that is drawn needs an entry
// here, with a number below 12, the size of _clips.
const VelmoraRoom kRoom{
    .number = 9030,
    .size = {1024, 2062},
    .clips = {kCloseView, kSpeaker, kWaves,
              {4, 501}, {5, 501}, {6, 343}, {7, 501}, {8, 501}, {9, 501}, {10, 501}, {11, 501}},
    .mask = 0,
};

// The speaker on the beach
const FrameList kTurningAway{{0}, {6, 16}};
// Both lists must have kTurnFrames entries: 0 and 6 to 16 make 12, and so do 16, 15 down to 6, and
// 0.
const FrameList kTurningBack{{16}, {15, 6}, {0}};
// The turned pose has its own mouth frames from 16 on, while the front pose uses those from 0.
// speakerFrame() adds the mouth to the right base.
constexpr unsigned kTurnFrames = 12, kTurnedFrame = 16;
// clang-format on

constexpr uint16 kEpilogueCue = 10;
constexpr uint32 kSpeakerFrameTime = 60, kFlashTime = 250, kPauseTime = 2000, kLongestMusicWait = 60000;
constexpr unsigned kSeaChannel = 2, kSeaSoundChannel = 1;
// A wave is cut off at 27 or runs on to 77, both in the same clip.
constexpr unsigned kShortWaveEnd = 27, kLongWaveEnd = 77;

// Each step is entered once, updated until stepIsOver(), and followed by nextStep(), which differs
// from plain counting in two places so that the turn is played twice. The spoken lines still come
// out in order, 0 to 7.
struct Scene9030 final : VelmoraPresentationScene {
  using VelmoraPresentationScene::VelmoraPresentationScene;

  // The steps are compared by order in advance(), viewTop() and draw(), so a new one must be put
  // where those ranges stay right.
  enum Step : unsigned {
    kCloseLine,
    kCloseGesture,
    kFlashIn,
    kFlashOut,
    kBeachLine,
    kPause,
    kTurnAway,
    kTurnedLine,
    kTurnBack,
    kFrontLine,  // after it he turns away once more
    kLookUp,
    kMusicEnds,
    kOver,
  };

  Common::U32String subtitle() const override { return _lines.subtitle(); }
  void skipSpeech() override { _lines.skipRow(now()); }
  void skipVideo() override { go(kOver); }
  // Playing to the end and skipping both arrive at kOver, so the scene is left the same way in
  // either case.
  bool escaped() const override { return step() == kOver; }

  bool prepare() override {
    ChunkArchive archive;
    if (!archive.open("RESOURCE.I03")) return false;
    _picture = loadVelmoraPicture(archive, 0, kRoom.size);
    if (!_picture || !_texts.loadStage(kTextArchive, "Velmora epilogue", kNarratorStage)) return false;
    return std::all_of(kRoom.clips.begin(), kRoom.clips.end(),
                       [&](Clip clip) { return _clips[clip.chunk].load(archive, clip.chunk, clip.frames); });
  }

  void enter(unsigned step) override {
    switch (step) {
    case kCloseLine: say(0); break;
    // The swaying clips count from here, so they start at their first frame when the beach
    // appears.
    case kFlashOut: _beachSince = now(); break;
    case kBeachLine:
      _audio.playMusic(23, false);
      _audio.setMusicVolume(255);
      _audio.playMusicEffect(37, 102, kSeaChannel, true);
      say(1);
      break;
    case kTurnAway: say(_secondPass ? 5 : 2); break;
    case kTurnedLine: say(_secondPass ? 6 : 3); break;
    case kFrontLine:
      say(4);
      _secondPass = true;
      break;
    case kLookUp: say(7); break;
    case kMusicEnds: _audio.stopEffect(kSeaChannel); break;
    case kOver:
      _lines.clear();
      _audio.stopAll();
      break;
    }
  }

  void advance() override {
    _lines.update(now());
    // The waves roll as soon as the beach can be seen, but their sounds wait until the flash is
    // over.
    if (step() >= kFlashOut && step() < kOver) rollWaves();
    if (step() >= kBeachLine && step() < kOver) playSeaSounds();
    if (stepIsOver()) go(nextStep());
  }

  bool stepIsOver() const {
    switch (step()) {
    case kCloseGesture: return closeFrame() == kCloseView.frames - 1u;
    case kFlashIn:
    case kFlashOut: return stepTime() >= kFlashTime;
    case kPause: return stepTime() >= kPauseTime;
    case kTurnAway:
    // A turn ends only when its line has been spoken and its last frame, 11, is showing. The
    // frames take 11 * 60 = 660 ms, so a longer line holds the final pose.
    case kTurnBack: return !_lines.speaking() && turnPosition() == kTurnFrames - 1;
    case kLookUp: return !_lines.speaking() && viewTop() == 0;
    case kMusicEnds: return !_audio.musicPlaying() || stepTime() >= kLongestMusicWait;
    case kOver: return false;
    default: return !_lines.speaking();
    }
  }

  unsigned nextStep() const {
    // The first kTurnBack goes on to kFrontLine, which leads back to kTurnAway. On the second pass
    // kTurnBack leaves the loop for kLookUp.
    if (step() == kTurnBack && _secondPass) return kLookUp;
    return step() == kFrontLine ? kTurnAway : step() + 1;
  }

  void say(uint8 line) { _lines.add(_texts, _texts.stageCue(kEpilogueCue, line), true, now()); }

  // One wave in three runs far up the beach.
  void rollWaves() {
    for (unsigned steps = _waveClock.steps(now()); steps; --steps) {
      // At frame 27 the draw gives 0, 1 or 2, and only 0 lets the wave go on to 77.
      const bool ends = _wave == kLongWaveEnd || (_wave == kShortWaveEnd && _random.getRandomNumber(2));
      _wave = ends ? 0 : _wave + 1;
    }
  }

  void playSeaSounds() {
    for (unsigned steps = _seaClock.steps(now()); steps; --steps) {
      // Four times a second there is one chance in ten of a new sound, if the last has ended. The
      // limit of 100 silences new ones near the end of the look up, when the sea is far below.
      if (viewTop() > 100 && !_audio.effectPlaying(kSeaSoundChannel) && _random.getRandomNumber(9) == 0)
        _audio.playEffect(70 + _random.getRandomNumber(2), 153, kSeaSoundChannel);
    }
  }

  int viewTop() const {
    const int beach = kRoom.size.y - kVelmoraViewport.height();
    if (step() < kFlashOut || step() > kLookUp) return 0;
    // The view rises one pixel every 10 ms until it reaches the top of the picture. The close view
    // also uses the top, so the jump down to the beach is hidden by the flash.
    return step() == kLookUp ? beach - ticks(10, beach) : beach;
  }

  unsigned mouth() const { return _lines.mouth(now()) % kMouths; }
  unsigned turnPosition() const { return ticks(kSpeakerFrameTime, kTurnFrames - 1); }

  unsigned closeFrame() const {
    if (step() == kCloseLine) return mouth();
    const unsigned last = kCloseView.frames - 1;
    // The gesture frames follow the mouth frames in the same clip. The last one, 72, stays on
    // during the flash.
    return step() == kCloseGesture ? kMouths + ticks(kSpeakerFrameTime, last - kMouths) : last;
  }

  unsigned speakerFrame() const {
    switch (step()) {
    case kTurnAway: return kTurningAway.frames()[turnPosition()];
    case kTurnedLine: return kTurnedFrame + mouth();
    case kTurnBack: return kTurningBack.frames()[turnPosition()];
    default: return mouth();
    }
  }

  void draw(DrawTarget screen) override {
    const DrawTarget viewport = screen.getSubArea(kVelmoraViewport);
    drawVelmoraPicture(viewport, _picture, {0, -viewTop()});
    // The pictures are swapped between kFlashIn and kFlashOut, when the white is at its strongest.
    if (step() < kFlashOut)
      _clips[kCloseView.chunk].draw(viewport, closeFrame());
    else
      drawBeach(viewport);
    if (step() == kFlashIn) drawFlash(viewport, stepTime());
    if (step() == kFlashOut) drawFlash(viewport, kFlashTime - stepTime());
  }

  void drawBeach(DrawTarget viewport) const {
    const Common::Point offset{0, -viewTop()};
    for (const uint16 chunk : kSwayingChunks) {
      // Each clip swings between its first and last frame at 160 ms a frame. The one with 343
      // frames turns back sooner than those with 501, so the clips drift out of step.
      const unsigned frame = forthAndBack((now() - _beachSince) / 160, _clips[chunk].frameCount() - 1);
      _clips[chunk].draw(viewport, frame, offset);
    }
    _clips[kWaves.chunk].draw(viewport, _wave, offset);
    _clips[kSpeaker.chunk].draw(viewport, speakerFrame(), offset);
  }

  static void drawFlash(DrawTarget viewport, uint32 strength) {
    const auto paint = [](Graphics::Surface &part, Common::Point, uint8 opacity) {
      // One white pixel is stretched over the part, which avoids a surface of the viewport's size.
      Graphics::ManagedSurface white(1, 1, part.format);
      white.fillRect(white.bounds(), 0xFFFF);
      part.stretchFrom(white, part.bounds(), opacity);
    };
    // Scales the time to an opacity: 0 ms gives 0, 125 ms gives 127 and the full 250 ms gives 255.
    viewport.draw(viewport.bounds(), paint, uint8(strength * 255 / kFlashTime));
  }

  VelmoraPicture _picture;
  // Indexed directly by chunk number. Slot 0 stays empty, as chunk 0 holds the picture.
  std::array<VelmoraAnimation, 12> _clips;  // by chunk
  SpokenLines _lines{_audio};
  Common::RandomSource _random{"velmoraEpilogue"};
  StepClock _waveClock{80}, _seaClock{250};
  uint32 _beachSince = 0;
  unsigned _wave = 0;
  bool _secondPass = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom9030{kRoom, &createVelmoraRoom<Scene9030>, {}};

}  // namespace Kestravel::Velmora
