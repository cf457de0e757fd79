/*
 * Animates the mouse cursor by running through its frames and back again. enterInteractiveMode()
 * gets the frames on first use, from the game's executable or else from drawFrame(), and restarts
 * the animation. advance() turns elapsed time into steps, and installCurrentFrame() turns the step
 * into a frame. Outside interactive mode advance() does nothing.
 */
#include "resources/cursor.h"

#include <algorithm>
#include <cmath>

#include "graphics/indexed_surface.h"
#include "host/common/executable.h"
#include "host/system/osystem.h"
#include "resources/executable.h"

namespace Kestravel {
namespace {

using Frames = Common::Array<Graphics::CursorImage>;

constexpr uint16 kCursorGroups[] = {108, 109, 111, 112, 113, 114};
constexpr int kFrames = std::size(kCursorGroups);
// Six frames give 2 * 5 = 10 steps, as the two end frames are shown once a round; a round takes
// 750 ms.
constexpr uint32 kSteps = 2 * (kFrames - 1), kStepMillis = 75;  // there and back again

constexpr int kSize = 32, kCentre = 16;
constexpr uint32 kWhite = 0xFFFFFFFF, kBlack = 0xFF000000;

// Empty unless the executable has all of them.
Frames readFrames() {
  Common::WindowsExecutable executable;
  if (!executable.open(kGameExecutable)) return {};
  Frames frames;
  for (const uint16 id : kCursorGroups) {
    Frames group = Graphics::readCursorGroup(executable, id);
    // One missing group discards the rest, so read and drawn frames are not mixed.
    if (group.empty()) return {};
    frames.push_back(std::move(group.front()));
  }
  return frames;
}

// An arrow that points at the centre; `along` and `across` are measured from there.
bool isInArrow(float along, float across, int length) {
  constexpr float kTail = 14.5f, kHeadLength = 3.5f;
  // The tip lies `length` inside the tail: for length 6 it is at 8.5 and the tail at 14.5. The
  // head widens to 2.8 either side, then the shaft keeps to 0.5.
  const float fromTip = along - (kTail - float(length));
  if (fromTip < 0 || along > kTail) return false;
  return across <= (fromTip < kHeadLength ? fromTip * 0.8f : 0.5f);
}

// Eight arrows: from frame to frame the diagonal ones withdraw and the straight ones grow.
bool isInArrows(int x, int y, int frame) {
  const float dx = std::abs(float(x - kCentre)), dy = std::abs(float(y - kCentre));
  // Sorting the absolute distances folds the eight directions into one, so one straight and one
  // diagonal test cover them.
  const float far = std::max(dx, dy), near = std::min(dx, dy), diagonal = std::sqrt(0.5f);
  // Over frames 0 to 5 the straight arrows grow from 6 to 11 while the diagonal ones shrink from
  // 11 to 6.
  return isInArrow(far, near, 6 + frame) || isInArrow((far + near) * diagonal, (far - near) * diagonal, 11 - frame);
}

Graphics::CursorImage drawFrame(int frame) {
  Graphics::CursorImage image = {kSize, kSize, {kCentre, kCentre}, Common::Array<uint32>(kSize * kSize)};
  // The outermost pixels are left out so that the four neighbours stay within the image.
  for (int y = 1; y < kSize - 1; ++y) {
    for (int x = 1; x < kSize - 1; ++x) {
      if (!isInArrows(x, y, frame)) continue;
      uint32 *pixel = &image.argb[y * kSize + x];
      *pixel = kWhite;
      // OR turns an empty neighbour opaque black but leaves a white one white, so the outline
      // cannot eat into an arrow.
      for (const int neighbour : {-kSize, -1, 1, kSize}) pixel[neighbour] |= kBlack;
    }
  }
  return image;
}

Frames loadFrames() {
  Frames frames = readFrames();
  for (int frame = int(frames.size()); frame < kFrames; ++frame) frames.push_back(drawFrame(frame));
  return frames;
}

}  // namespace

void KestravelCursor::enterInteractiveMode() {
  if (_frames.empty()) _frames = loadFrames();
  _elapsed = _step = 0;
  _interactive = true;
  installCurrentFrame();
  OSystem::current().showMouse(true);
}

void KestravelCursor::leaveInteractiveMode() {
  // Hides the mouse only if this object showed it; the destructor comes here too.
  if (_interactive) OSystem::current().showMouse(false);
  _interactive = false;
}

void KestravelCursor::advance(uint32 millis) {
  if (!_interactive) return;
  _elapsed += millis;
  if (_elapsed < kStepMillis) return;
  // After 200 ms this goes on two steps, and the remaining 50 ms count towards the next.
  _step = (_step + _elapsed / kStepMillis) % kSteps;
  _elapsed %= kStepMillis;
  installCurrentFrame();
}

void KestravelCursor::updatePosition(Common::Point position) {
  _position = {std::clamp<int16>(position.x, 0, kScreenWidth - 1), std::clamp<int16>(position.y, 0, kScreenHeight - 1)};
}

void KestravelCursor::installCurrentFrame() const {
  // Steps past the middle count back down: step 7 shows frame min(7, 10 - 7) = 3.
  OSystem::current().setCursor(_frames[std::min(_step, kSteps - _step)]);
}

}  // namespace Kestravel
