/*
 * Draws the figure in two stages. A pose names a body frame and perhaps a head frame; the canvas
 * unpacks them at full size, tinted by the light, and keeps the result until pose or light
 * changes. Each draw then scales that canvas about the feet onto the target, mixing four texels
 * per pixel and leaving out pixels that the room's mask puts in front. Frames must be loaded
 * before a pose is set, because the pose takes its animation from the loaded model or action.
 */
#include "velmora/scene/actor.h"

#include <algorithm>
#include <cmath>

namespace Kestravel::Velmora {
namespace {

constexpr int kCanvas = 512;
constexpr Common::Point kFeet{256, 479};
constexpr unsigned kDirections = 8, kCels = 19, kHeads = 40;
// Bodies come first, 8 * 19 = 152 frames, then 8 * 40 = 320 heads, so a model is loaded with 472.
constexpr unsigned kFirstHead = kDirections * kCels, kModelFrames = kFirstHead + kDirections * kHeads;

// A texel is a colour spread over 32 bits, with one more bit where the figure is. So the sum of four texels holds
// both their colour and how many of them are covered.
constexpr uint32 kColourBits = 0x07E0F81F;
// Blue sums to at most 4 * 31 = 124 and so stays below bit 7; a count up to 4 needs bits 7 to 9,
// which end short of red's first bit, 11.
constexpr int kCoverageShift = 7;
constexpr uint32 kSamples = 4;

constexpr uint32 spread(uint16 colour) { return (colour | uint32(colour) << 16) & kColourBits; }

constexpr uint16 average(uint32 sum) {
  // The division moves the count and the colours' remainders out of the masked bits; the shift by
  // 16 then brings green back to its place between red and blue.
  const uint32 mean = sum / kSamples & kColourBits;
  return uint16(mean | mean >> 16);
}

class Tint {
public:
  explicit Tint(Light light) {
    for (uint32 i = 0; i < _green.size(); ++i) _green[i] = std::min(63u, i * light.green / 100) << 21;
    for (uint32 i = 0; i < _red.size(); ++i) {
      _red[i] = std::min(31u, i * light.red / 100) << 11;
      // The coverage bit travels with blue, which each texel looks up, so a black pixel of the
      // figure still differs from an empty texel.
      _blue[i] = std::min(31u, i * light.blue / 100) | 1 << kCoverageShift;
    }
  }

  uint32 texel(uint16 colour) const { return _red[colour >> 11] | _green[colour >> 5 & 63] | _blue[colour & 31]; }

private:
  std::array<uint32, 32> _red, _blue;
  std::array<uint32, 64> _green;
};

// Along one axis: the two places of the canvas that a pixel of the room is mixed from.
struct Samples {
  int first, second;

  Samples(int fromFeet, int feet, float scale, bool antialias) {
    // At scale 0.5, 10 pixels right of the feet give the centre 276.5 and the reach 0.5, so
    // columns 276 and 277 are mixed; without antialiasing both are 276.
    const float centre = feet + 0.5f + fromFeet / scale, reach = antialias ? 0.25f / scale : 0;
    first = std::clamp(int(centre - reach), 0, kCanvas - 1);
    second = std::clamp(int(centre + reach), 0, kCanvas - 1);
  }
};

// From the canvas to the view.
struct Projection {
  explicit Projection(const VelmoraActor::RenderParams &params)
      : feet(params.feet - params.view), scale(params.height / VelmoraActor::kFullHeight) {}

  int x(int column) const { return int(feet.x + (column - kFeet.x) * scale); }
  int y(int row) const { return int(feet.y + (row - kFeet.y) * scale); }

  Common::Point feet;
  float scale;
};

std::array<bool, 256> hidingValues(const VelmoraActor::RenderParams &params, const VelmoraMask &mask) {
  std::array<bool, 256> hides;
  for (size_t value = 0; value < hides.size(); ++value) {
    // Zone 0 never hides and one above 9 always does. Otherwise a zone hides while its depth is
    // not less than the y of the feet: depth 300 hides feet at 280, but not at 320.
    const uint8 zone = mask.table[VelmoraMask::kDepth * VelmoraMask::kColumnSize + value];
    hides[value] = zone > params.depth.size() || (zone > 0 && params.depth[zone - 1] >= params.feet.y);
  }
  return hides;
}

}  // namespace

bool VelmoraActor::load(VelmoraResidentArchive &archive, uint16 model) {
  Common::Array<uint8> data;
  return archive.read(resident::kActorModels + model, data) && _model.load(std::move(data), kModelFrames);
}

bool VelmoraActor::loadAction(VelmoraResidentArchive &archive, uint16 action, uint16 frames) {
  Common::Array<uint8> data;
  return archive.read(resident::kActorActions + action, data) && _action.load(std::move(data), frames);
}

// Direction 2, cel 5 and head 7 give body frame 43 and head frame 239.
void VelmoraActor::setFrame(uint8 direction, uint8 cel, int head) {
  _pose = {.body = _model, .bodyFrame = direction * kCels + cel};
  if (head == kNoHead) return;
  _pose.head = _model;
  _pose.headFrame = kFirstHead + direction * kHeads + head;
}

void VelmoraActor::setActionFrame(unsigned frame) { _pose = {.body = _action, .bodyFrame = frame}; }

void VelmoraActor::Canvas::clear() {
  texels.resize(kCanvas * kCanvas);
  rows.resize(kCanvas);
  for (int y = 0; y < kCanvas; ++y) {
    // Only the painted span is wiped; an untouched row has its left beyond its right and is passed
    // over.
    if (rows[y].left < rows[y].right) std::fill_n(&texels[y * kCanvas + rows[y].left], rows[y].right - rows[y].left, 0);
    rows[y] = {};
  }
}

void VelmoraActor::Canvas::paint(const VelmoraAnimation &animation, unsigned frame) {
  const Tint tint(light);
  animation.forEachRun(frame, [&](int x, int y, std::span<const uint8> pixels) {
    const int length = std::min(int(pixels.size() / 2), kCanvas - x);
    if (x < 0 || y < 0 || y >= kCanvas || length <= 0) return;
    const uint8 *source = pixels.data();
    uint32 *target = &texels[y * kCanvas + x];
    for (int i = 0; i < length; ++i) target[i] = tint.texel(source[2 * i] | source[2 * i + 1] << 8);
    // The span also takes in gaps between runs, whose texels stay zero.
    rows[y] = {std::min(rows[y].left, x), std::max(rows[y].right, x + length)};
  });
}

void VelmoraActor::Canvas::show(const Pose &newPose, Light newLight) {
  if (pose == newPose && light == newLight) return;
  pose = newPose;
  light = newLight;
  clear();
  // The head goes on second and overwrites the body where they overlap.
  paint(pose.body, pose.bodyFrame);
  paint(pose.head, pose.headFrame);
}

void VelmoraActor::draw(DrawTarget surface, const RenderParams &params,
                        const std::shared_ptr<const VelmoraMask> &mask) const {
  Common::Rect figure = _pose.body.bounds(_pose.bodyFrame);
  figure.extend(_pose.head.bounds(_pose.headFrame));
  if (figure.isEmpty()) return;
  figure.clip({0, 0, kCanvas, kCanvas});
  const Projection view(params);
  const Common::Rect box{view.x(figure.left) - 1, view.y(figure.top - 1) - 1, view.x(figure.right) + 1,
                         view.y(figure.bottom) + 2};

  const auto paint = [](Graphics::Surface &part, Common::Point by, Canvas *canvas, const Pose &pose,
                        const RenderParams &how, const auto &zones) {
    canvas->show(pose, how.light);
    canvas->scaleOnto(part, by, how, *zones);
  };
  surface.draw(box, paint, &_canvas, _pose, params, mask);
}

void VelmoraActor::Canvas::scaleOnto(Graphics::Surface &part, Common::Point offset, const RenderParams &params,
                                     const VelmoraMask &mask) const {
  const std::array<bool, 256> hides = hidingValues(params, mask);
  const Projection view(params);
  Common::Rect area{view.x(0), view.y(0), view.x(kCanvas), view.y(kCanvas)};
  area.clip(part.bounds().movedBy(-offset.x, -offset.y));

  // Columns are sampled alike in every row, so their places are worked out once.
  Common::Array<Samples> columns;
  columns.reserve(area.width());
  for (int x = area.left; x < area.right; ++x)
    columns.emplace_back(x - view.feet.x, kFeet.x, view.scale, params.antialias);

  for (int y = area.top; y < area.bottom; ++y) {
    const Samples row(y - view.feet.y, kFeet.y, view.scale, params.antialias);
    const Extent &a = rows[row.first], &b = rows[row.second];
    const int from = std::max<int>(area.left, view.x(std::min(a.left, b.left)) - 1);
    const int to = std::min<int>(area.right, view.x(std::max(a.right, b.right)) + 1);
    if (from >= to) continue;

    const Common::Point first = params.view + Common::Point(from, y);
    // The mask is used only if the whole span lies within its row; otherwise this row is drawn
    // with nothing before it.
    const bool masked = mask.contains(first) && first.x + to - from <= mask.width;
    const uint8 *values = masked ? &mask.pixels[first.y * mask.width + first.x] : nullptr;
    const uint32 *upper = &texels[row.first * kCanvas], *lower = &texels[row.second * kCanvas];
    const Samples *column = &columns[from - area.left];
    uint16 *pixels = part.row565(y + offset.y) + (from + offset.x);
    for (int i = 0; i < to - from; ++i) {
      uint32 sum = upper[column[i].first] + upper[column[i].second] + lower[column[i].first] + lower[column[i].second];
      if (!sum || (values && hides[values[i]])) continue;
      // With 3 of 4 texels covered the background is added once, so the edge becomes three parts
      // figure and one part room.
      const uint32 covered = sum >> kCoverageShift & 7;
      if (covered < kSamples) [[unlikely]]
        sum += spread(pixels[i]) * (kSamples - covered);
      pixels[i] = average(sum);
    }
  }
}

}  // namespace Kestravel::Velmora
