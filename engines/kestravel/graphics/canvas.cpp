/*
 * Copies or clears one run through a fresh canvas, which cuts off what the target cannot hold.
 */
#include "graphics/canvas.h"

namespace Kestravel {

void copySurfaceRun(const Graphics::Surface &source, Graphics::Surface &target, int row, int column, int length) {
  if (row < 0 || row >= source.h || column < 0 || column >= source.w) return;
  Canvas(target).copy({column, row, std::min(length, source.w - column), source.getBasePtr(column, row)});
}

void clearSurfaceRun(Graphics::Surface &target, int row, int column, int length) {
  // Without this check the canvas would still clear the visible rest of the run.
  if (column >= 0) Canvas(target).fill(column, row, length, 0);
}

}  // namespace Kestravel
