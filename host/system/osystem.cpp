#include "host/system/osystem.h"

#include <cassert>
#include <utility>

namespace {

OSystem *currentSystem = nullptr;

constexpr int kDataFolderPriority = -10;
constexpr size_t kMostCauses = 4;

constexpr struct {
  const char *key, *value;
} kDefaults[] = {
    {"music_volume", "256"}, {"sfx_volume", "256"},   {"speech_volume", "256"}, {"talkspeed", "255"},
    {"mute", "false"},       {"music_mute", "false"}, {"sfx_mute", "false"},    {"speech_mute", "false"},
    {"hotspots", "true"},    {"stretch_mode", "fit"}, {"fullscreen", "false"},  {"debug_level", "0"},
};

}  // namespace

OSystem &OSystem::current() {
  assert(currentSystem);
  return *currentSystem;
}

bool OSystem::exists() { return currentSystem != nullptr; }

Common::FSNode OSystem::dataFolder() {
  std::error_code ignored;
  return std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
}

OSystem::OSystem() {
  assert(!currentSystem);
  currentSystem = this;
  for (const auto &[key, value] : kDefaults) _config.registerDefault(key, value);
  _files.add("data", Common::openFolder(dataFolder()), kDataFolderPriority);
}

OSystem::~OSystem() { currentSystem = nullptr; }

Common::Error OSystem::initGraphics(int width, int height, Graphics::PixelFormat format) {
  if (format != Graphics::PixelFormat::createFormatCLUT8() && format != Graphics::PixelFormat::createFormatRGB565())
    return {Common::Error::kWrongScreenFormat, "The screen does not take this pixel format"};
  _screen.create(width, height, format);
  ++_pictureVersion;
  return {};
}

Graphics::ScreenLayout OSystem::getScreenLayout() const {
  const Common::Point size = overlaySize();
  return {_config.get("stretch_mode"), size, {0, 0, size.x, size.y}};
}

void OSystem::setPalette(const byte *rgb, uint32 first, uint32 count) {
  assert(Common::fitsWithin(first, count, _palette.rgb.size() / 3));
  std::copy_n(rgb, count * 3, _palette.rgb.begin() + first * 3);
  ++_pictureVersion;
}

void OSystem::copyRectToScreen(const void *pixels, int pitch, int x, int y, int w, int h) {
  const Graphics::Surface source = {w, h, pitch, _screen.format, static_cast<byte *>(const_cast<void *>(pixels))};
  changeScreen().copyFrom(source, x, y, source.bounds());
}

Graphics::Surface OSystem::changeScreen() {
  ++_pictureVersion;
  return _screen;
}

void OSystem::updateScreen() {
  _recentWarnings.clear();
  showFrame();
}

void OSystem::setCursor(const Graphics::CursorImage &image) { _cursor = image; }

bool OSystem::showMouse(bool visible) { return std::exchange(_mouseVisible, visible); }

void OSystem::warpMouse(int x, int y) {
  _events._mouse = {x, y};
  movePointer({x, y});
}

void OSystem::warn(const Common::String &warning) {
  std::erase(_recentWarnings, warning);
  if (_recentWarnings.size() == kMostCauses) _recentWarnings.erase(_recentWarnings.begin());
  _recentWarnings.push_back(warning);
  report(warning);
}

Common::String OSystem::withCause(Common::String failure) {
  for (const Common::String &warning : std::exchange(_recentWarnings, {})) failure += '\n' + warning;
  return failure;
}

void OSystem::report(const Common::String &warning) { std::fprintf(stderr, "Warning: %s\n", warning.c_str()); }
