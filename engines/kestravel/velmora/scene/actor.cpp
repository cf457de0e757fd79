#include "velmora/scene/actor.h"

#include <algorithm>
#include <cmath>

namespace Kestravel::Velmora {
namespace {

constexpr int kCanvas = 512;
constexpr Common::Point kFeet{256, 479};
constexpr unsigned kDirections = 8, kCels = 19, kHeads = 40;
constexpr unsigned kFirstHead = kDirections * kCels, kModelFrames = kFirstHead + kDirections * kHeads;

// A texel is a colour spread over 32 bits, with one more bit where the figure is. So the sum of four texels holds
// both their colour and how many of them are covered.
constexpr uint32 kColourBits = 0x07E0F81F;
constexpr int kCoverageShift = 7;
constexpr uint32 kSamples = 4;

constexpr uint32 spread(uint16 colour) { return (colour | uint32(colour) << 16) & kColourBits; }

constexpr uint16 average(uint32 sum) {
  const uint32 mean = sum / kSamples & kColourBits;
  return uint16(mean | mean >> 16);
}

class Tint {
public:
  explicit Tint(Light light) {
    for (uint32 i = 0; i < _green.size(); ++i) _green[i] = std::min(63u, i * light.green / 100) << 21;
    for (uint32 i = 0; i < _red.size(); ++i) {
      _red[i] = std::min(31u, i * light.red / 100) << 11;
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
    const float centre = feet + 0.5f + fromFeet / scale, reach = antialias ? 0.25f / scale : 0;
    first = std::clamp(int(centre - reach), 0, kCanvas - 1);
    second = std::clamp(int(centre + reach), 0, kCanvas - 1);
  }
};

std::array<bool, 256> hidingValues(const VelmoraActor::RenderParams &params, const VelmoraMask &mask) {
  std::array<bool, 256> hides;
  for (size_t value = 0; value < hides.size(); ++value) {
    const uint8 zone = mask.table[VelmoraMask::kDepth * VelmoraMask::kColumnSize + value];
    hides[value] = zone > params.depth.size() || (zone > 0 && params.depth[zone - 1] >= params.feet.y);
  }
  return hides;
}

}  // namespace

bool VelmoraActor::load(VelmoraResidentArchive &archive, uint16 model) {
  Common::Array<uint8> data;
  _canvas.pose.reset();
  return archive.read(resident::kActorModels + model, data) && _model.load(std::move(data), kModelFrames);
}

bool VelmoraActor::loadAction(VelmoraResidentArchive &archive, uint16 action, uint16 frames) {
  Common::Array<uint8> data;
  _canvas.pose.reset();
  return archive.read(resident::kActorActions + action, data) && _action.load(std::move(data), frames);
}

void VelmoraActor::setFrame(uint8 direction, uint8 cel, int head) {
  _pose = {.body = direction * kCels + cel};
  if (head != kNoHead) _pose.head = kFirstHead + direction * kHeads + head;
}

void VelmoraActor::setActionFrame(unsigned frame) { _pose = {.action = true, .body = frame}; }

void VelmoraActor::Canvas::clear() {
  texels.resize(kCanvas * kCanvas);
  rows.resize(kCanvas);
  for (int y = 0; y < kCanvas; ++y) {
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
    rows[y] = {std::min(rows[y].left, x), std::max(rows[y].right, x + length)};
  });
}

const VelmoraActor::Canvas &VelmoraActor::canvas(Light light) const {
  if (_canvas.pose == _pose && _canvas.light == light) return _canvas;
  _canvas.pose = _pose;
  _canvas.light = light;
  _canvas.clear();
  _canvas.paint(_pose.action ? _action : _model, _pose.body);
  if (_pose.head) _canvas.paint(_model, *_pose.head);
  return _canvas;
}

void VelmoraActor::draw(Graphics::Surface &surface, const RenderParams &params, const VelmoraMask &mask) const {
  const Canvas &figure = canvas(params.light);
  const std::array<bool, 256> hides = hidingValues(params, mask);
  const float scale = params.height / kFullHeight;
  const Common::Point feet = params.feet - params.view;
  const auto screenX = [&](int x) { return std::clamp(int(feet.x + (x - kFeet.x) * scale), 0, surface.w); };
  const auto screenY = [&](int y) { return std::clamp(int(feet.y + (y - kFeet.y) * scale), 0, surface.h); };

  const int left = screenX(0), right = screenX(kCanvas);
  Common::Array<Samples> columns;
  columns.reserve(right - left);
  for (int x = left; x < right; ++x) columns.emplace_back(x - feet.x, kFeet.x, scale, params.antialias);

  for (int y = screenY(0); y < screenY(kCanvas); ++y) {
    const Samples row(y - feet.y, kFeet.y, scale, params.antialias);
    const Canvas::Extent &a = figure.rows[row.first], &b = figure.rows[row.second];
    const int from = std::max(left, screenX(std::min(a.left, b.left)) - 1);
    const int to = std::min(right, screenX(std::max(a.right, b.right)) + 1);
    if (from >= to) continue;

    const Common::Point first = params.view + Common::Point(from, y);
    const bool masked = mask.contains(first) && first.x + to - from <= mask.width;
    const uint8 *values = masked ? &mask.pixels[first.y * mask.width + first.x] : nullptr;
    const uint32 *upper = &figure.texels[row.first * kCanvas], *lower = &figure.texels[row.second * kCanvas];
    const Samples *column = &columns[from - left];
    uint16 *pixels = surface.row565(y) + from;
    for (int i = 0; i < to - from; ++i) {
      uint32 sum = upper[column[i].first] + upper[column[i].second] + lower[column[i].first] + lower[column[i].second];
      if (!sum || (values && hides[values[i]])) continue;
      const uint32 covered = sum >> kCoverageShift & 7;
      if (covered < kSamples) [[unlikely]]
        sum += spread(pixels[i]) * (kSamples - covered);
      pixels[i] = average(sum);
    }
  }
}

}  // namespace Kestravel::Velmora
