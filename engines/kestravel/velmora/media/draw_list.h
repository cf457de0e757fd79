// A frame as the list of what is drawn in it, so that only what differs from the last frame is painted.
#pragma once

#include <memory>
#include <optional>
#include <tuple>

#include "host/graphics/surface.h"

namespace Kestravel::Velmora {

inline constexpr Graphics::PixelFormat kVelmoraPixelFormat = Graphics::PixelFormat::createFormatRGB565();

class DrawList;

// One thing that is drawn. Equal marks paint equal pixels, and none outside their box.
struct Mark {
  struct Place {
    Common::Rect box;
    Common::Point origin;  // of the target that it was drawn on
    bool opaque;

    bool operator==(const Place &) const = default;
  };

  virtual ~Mark() = default;
  virtual bool hasValuesOf(const Mark &other) const = 0;
  virtual void paint(Graphics::Surface &part, Common::Point offset) const = 0;

  Place place;
};

// Where things are drawn: a part of a list's frame, or of a surface, which is painted at once.
class DrawTarget {
public:
  DrawTarget(Graphics::Surface &surface) : _surface(&surface), _area(surface.bounds()) {}
  DrawTarget(DrawList &list, const Common::Rect &area) : _list(&list), _area(area) {}

  Common::Rect bounds() const { return {0, 0, _area.width(), _area.height()}; }
  DrawTarget getSubArea(Common::Rect area) const;
  void fillRect(const Common::Rect &area, uint16 colour) const;

  // Paint(part, offset, values...) is called for parts of the box, and adds `offset` to its positions.
  // It may depend on nothing but the values, so data are handed over as shared constants: other data, other pointer.
  template <class Paint, class... Values>
  void draw(const Common::Rect &box, Paint, Values... values) const {
    put(std::make_unique<MarkOf<Paint, Values...>>(std::move(values)...), box, false);
  }
  // The same for what hides all beneath it.
  template <class Paint, class... Values>
  void cover(const Common::Rect &box, Paint, Values... values) const {
    put(std::make_unique<MarkOf<Paint, Values...>>(std::move(values)...), box, true);
  }

private:
  template <class Paint, class... Values>
  struct MarkOf final : Mark {
    static_assert(std::is_empty_v<Paint>, "what is captured would not be compared");

    explicit MarkOf(Values... given) : values(std::move(given)...) {}
    bool hasValuesOf(const Mark &other) const override {
      const auto *alike = dynamic_cast<const MarkOf *>(&other);
      return alike && alike->values == values;
    }
    void paint(Graphics::Surface &part, Common::Point offset) const override {
      std::apply([&](const Values &...each) { Paint()(part, offset, each...); }, values);
    }

    std::tuple<Values...> values;
  };

  Common::Rect placed(Common::Rect area) const;
  void put(std::unique_ptr<Mark> mark, const Common::Rect &box, bool opaque) const;

  Graphics::Surface *_surface = nullptr;
  DrawList *_list = nullptr;
  Common::Rect _area;
};

class DrawList {
public:
  DrawTarget begin();  // a new frame, black
  // Brings the host's screen up to date: all of it if someone else has painted on it, and none if nothing has changed.
  void paintScreen();

private:
  friend DrawTarget;

  void add(std::unique_ptr<Mark> mark);
  void noteStale(Common::Rect area);
  void repaint(Graphics::Surface &screen, const Common::Rect &area) const;

  Common::Array<std::unique_ptr<Mark>> _marks;  // from _drawn on, those of the last frame
  size_t _drawn = 0;
  Common::Array<Common::Rect> _stale;  // no two overlap
  std::optional<uint32> _screenVersion;
};

}  // namespace Kestravel::Velmora
