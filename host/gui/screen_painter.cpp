#include "host/gui/screen_painter.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "host/common/text.h"
#include "host/gui/imgui.h"

namespace GUI {
namespace {

constexpr int kSmallestWidth = 640, kSmallestHeight = 480;  // that the dialogs are laid out for
constexpr int kSmallestLetters = 14;
constexpr ImWchar kAlphabets[] = {0x20,   0x24F,  0x370,  0x52F,       // Latin, Greek, Cyrillic
                                  0x1E00, 0x1EFF, 0x2010, 0x2122, 0};  // and the signs of their keyboards
constexpr uint32 kBlack = 0xFF000000, kWhite = 0xFFFFFFFF;

Graphics::CursorImage arrowCursor() {
  constexpr int kWidth = 14, kHeight = 20;
  const auto inside = [](int x, int y) { return x >= 0 && x <= y && y < kHeight && x + 2 * y < 2 * kHeight; };
  Graphics::CursorImage arrow = {kWidth, kHeight};
  for (int y = 0; y < kHeight; ++y) {
    for (int x = 0; x < kWidth; ++x) {
      const bool inner = inside(x - 1, y) && inside(x + 1, y) && inside(x, y + 1);
      arrow.argb.push_back(!inside(x, y) ? 0 : inner ? kWhite : kBlack);
    }
  }
  return arrow;
}

// A faint one lacks every other pixel.
void drawCursor(Common::Array<uint32> &argb, const Common::Rect &screen, const Graphics::CursorImage &cursor,
                Common::Point mouse, bool faint) {
  for (int y = 0; y < cursor.h; ++y) {
    for (int x = 0; x < cursor.w; ++x) {
      const Common::Point at = mouse - cursor.hotspot + Common::Point(x, y);
      const uint32 pixel = cursor.argb[y * cursor.w + x];
      if (faint && (x + y) % 2) continue;
      if (pixel >> 24 && screen.contains(at)) argb[at.y * screen.width() + at.x] = pixel;
    }
  }
}

void drawMarkers(const Graphics::HotspotMarkers &markers) {
  constexpr ImU32 kGold = IM_COL32(255, 210, 70, 255), kShade = IM_COL32(0, 0, 0, 200);
  ImDrawList &canvas = *ImGui::GetBackgroundDrawList();
  const ImVec2 display = ImGui::GetIO().DisplaySize;
  const float radius = float(markers.sizes[0]), line = float(markers.sizes[1]), gap = float(markers.sizes[2]);
  Common::Array<Common::String> captions;
  Common::Array<Common::Rect> places;
  for (const Graphics::HotspotInfo &spot : markers.spots) {
    const ImVec2 centre(spot.position.x, spot.position.y);
    canvas.AddCircle(centre, radius, kShade, 0, line * 2);
    canvas.AddCircle(centre, radius, kGold, 0, line);

    const ImVec2 size = ImGui::CalcTextSize(captions.emplace_back(Common::trim(Common::toUtf8(spot.caption))).c_str());
    const float left = std::max(0.0f, std::min(std::floor(centre.x - size.x / 2), display.x - size.x));
    const float top = std::min(centre.y + radius + gap, display.y - size.y);
    places.emplace_back(left - line, top, left + size.x + line, top + size.y);
  }

  spreadCaptions(places);
  for (size_t i = 0; i < captions.size(); ++i) {
    const Common::Rect &place = places[i];
    canvas.AddRectFilled(ImVec2(place.left, place.top), ImVec2(place.right, place.bottom), kShade);
    canvas.AddText(ImVec2(place.left + line, place.top), IM_COL32_WHITE, captions[i].c_str());
  }
}

void applyStyle(float scale) {
  ImGuiStyle &style = ImGui::GetStyle() = ImGuiStyle();
  style.WindowPadding = {12, 12};
  style.ItemSpacing = {8, 6};
  style.WindowTitleAlign = {0.5f, 0.5f};
  style.Colors[ImGuiCol_WindowBg].w = 1;
  style.Colors[ImGuiCol_TitleBg] = style.Colors[ImGuiCol_TitleBgActive];
  style.Colors[ImGuiCol_TextDisabled] = {0.65f, 0.65f, 0.65f, 1};
  style.Colors[ImGuiCol_HeaderHovered].w = 0.45f;  // grey and red letters stand on it
  style.ScaleAllSizes(scale);
}

}  // namespace

void spreadCaptions(Common::Array<Common::Rect> &captions) {
  for (auto caption = captions.begin(); caption != captions.end(); ++caption) {
    const auto covered = [&] {
      return std::find_if(captions.begin(), caption, [&](const auto &earlier) { return earlier.intersects(*caption); });
    };
    for (auto earlier = covered(); earlier != caption; earlier = covered())
      *caption = caption->movedBy(0, earlier->bottom - caption->top);
  }
}

ScreenPainter::ScreenPainter(OSystem &system, SDL_Renderer &renderer) : _system(system), _renderer(renderer) {
  ImGui::CreateContext();
  ImGuiIO &io = ImGui::GetIO();
  io.IniFilename = nullptr;
  SDL_SetRenderDrawBlendMode(&_renderer, SDL_BLENDMODE_BLEND);
}

ScreenPainter::~ScreenPainter() { ImGui::DestroyContext(); }

SdlOwned<SDL_Texture> ScreenPainter::makeTexture(const uint32 *argb, int width, int height) const {
  SdlOwned<SDL_Texture> texture(
      SDL_CreateTexture(&_renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STREAMING, width, height));
  SDL_UpdateTexture(texture.get(), nullptr, argb, width * int(sizeof *argb));
  return texture;
}

void ScreenPainter::makeLetters(int size) {
  if (std::exchange(_letterSize, size) == size) return;
  ImFontAtlas &atlas = *ImGui::GetIO().Fonts;
  atlas.Clear();
  ImFontConfig font;
  font.SizePixels = float(size);
  font.OversampleH = 1;
  font.PixelSnapH = true;
  font.GlyphRanges = kAlphabets;
  const Common::FSNode file = OSystem::dataFolder() / "kestravel-dialogs.ttf";
  if (Common::SeekableReadStream::openOnDisk(file))
    atlas.AddFontFromFileTTF(file.c_str(), font.SizePixels, &font);
  else
    atlas.AddFontDefault(&font);

  // The letters are white, so the order of red and blue does not matter.
  unsigned char *pixels;
  int width, height;
  atlas.GetTexDataAsRGBA32(&pixels, &width, &height);
  _letters = makeTexture(reinterpret_cast<const uint32 *>(pixels), width, height);
  SDL_SetTextureBlendMode(_letters.get(), SDL_BLENDMODE_BLEND);
  atlas.SetTexID(ImTextureID(_letters.get()));
}

Common::Rect ScreenPainter::pictureInOverlay() const {
  const Graphics::ScreenLayout layout = _system.getScreenLayout();
  return Graphics::pictureArea(layout, _system.getScreen().w, _system.getScreen().h).value_or(layout.safeArea);
}

void ScreenPainter::paint(const std::function<void()> &drawDialog) {
  const Graphics::HotspotMarkers &markers = _system.getHotspotMarkers();
  SDL_SetRenderDrawColor(&_renderer, 0, 0, 0, SDL_ALPHA_OPAQUE);
  SDL_RenderClear(&_renderer);
  paintPicture(_system.isMouseVisible() && !markers.hideCursor && !drawDialog);
  if (!drawDialog && markers.spots.empty()) return;

  int width, height;
  SDL_GetRendererOutputSize(&_renderer, &width, &height);
  ImGui::GetIO().DisplaySize = {float(width), float(height)};
  const float scale = std::max(1.0f, std::min(float(width) / kSmallestWidth, float(height) / kSmallestHeight));
  applyStyle(scale);
  makeLetters(int(kSmallestLetters * scale));
  ImGui::NewFrame();
  if (drawDialog)
    drawDialog();
  else
    drawMarkers(markers);
  ImGui::Render();
  paintInterface(*ImGui::GetDrawData());
}

void ScreenPainter::paintPicture(bool withCursor) {
  const Graphics::Surface &screen = _system.getScreen();
  if (screen.empty()) return;
  Common::Array<uint32> argb = Graphics::toArgb(screen, _system.getPalette());
  if (withCursor) {
    const Graphics::CursorImage &cursor = _system.getCursor();
    const Common::EventManager &events = _system.getEventManager();
    drawCursor(argb, screen.bounds(), cursor.argb.empty() ? arrowCursor() : cursor, events.getMousePos(),
               events.refusesPresses());
  }

  if (_pictureSize == Common::Point(screen.w, screen.h))
    SDL_UpdateTexture(_picture.get(), nullptr, argb.data(), screen.w * int(sizeof argb[0]));
  else
    _picture = makeTexture(argb.data(), screen.w, screen.h);
  _pictureSize = {screen.w, screen.h};

  const Common::Rect area = pictureInOverlay();
  const SDL_Rect target = {area.left, area.top, area.width(), area.height()};
  SDL_SetTextureScaleMode(_picture.get(), target.w % screen.w ? SDL_ScaleModeLinear : SDL_ScaleModeNearest);
  SDL_RenderCopy(&_renderer, _picture.get(), nullptr, &target);
}

void ScreenPainter::paintInterface(const ImDrawData &data) {
  constexpr int kStride = sizeof(ImDrawVert);
  for (int i = 0; i < data.CmdListsCount; ++i) {
    const ImDrawList *list = data.CmdLists[i];
    for (const ImDrawCmd &command : list->CmdBuffer) {
      SdlOwned<SDL_Texture> image;
      if (const ImTextureID texture = command.GetTexID(); texture != ImTextureID(_letters.get())) {
        const auto *surface = reinterpret_cast<const Graphics::Surface *>(texture);
        image = makeTexture(Graphics::toArgb(*surface, {}).data(), surface->w, surface->h);
      }

      const ImVec4 &box = command.ClipRect;
      const SDL_Rect clip = {int(box.x), int(box.y), int(box.z - box.x), int(box.w - box.y)};
      const ImDrawVert *vertex = list->VtxBuffer.Data + command.VtxOffset;
      SDL_RenderSetClipRect(&_renderer, &clip);
      SDL_RenderGeometryRaw(&_renderer, image ? image.get() : _letters.get(), &vertex->pos.x, kStride,
                            reinterpret_cast<const SDL_Color *>(&vertex->col), kStride, &vertex->uv.x, kStride,
                            list->VtxBuffer.Size - int(command.VtxOffset), list->IdxBuffer.Data + command.IdxOffset,
                            int(command.ElemCount), sizeof(ImDrawIdx));
    }
  }
  SDL_RenderSetClipRect(&_renderer, nullptr);
}

bool writeScreenshot(OSystem &system, const std::function<void()> &drawDialog, const Common::FSNode &png) {
  constexpr int kFramesToSettle = 4;  // a dialog finds its size and place over its first frames
  const Common::Point size = system.getScreenLayout().overlay;
  const SdlOwned<SDL_Surface> canvas(SDL_CreateRGBSurfaceWithFormat(0, size.x, size.y, 32, SDL_PIXELFORMAT_ARGB8888));
  const SdlOwned<SDL_Renderer> renderer(SDL_CreateSoftwareRenderer(canvas.get()));
  if (!renderer || system.getScreen().empty()) return false;

  ScreenPainter painter(system, *renderer);
  for (int frame = 0; frame < (drawDialog ? kFramesToSettle : 1); ++frame) painter.paint(drawDialog);
  SDL_RenderFlush(renderer.get());
  return Graphics::writePng(png, static_cast<const uint32 *>(canvas->pixels), size.x, size.y);
}

}  // namespace GUI
