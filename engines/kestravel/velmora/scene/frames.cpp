/*
 * Expands runs of frames into one flat list, so that a position is a plain index.
 */
#include "velmora/scene/frames.h"

#include <algorithm>

namespace Kestravel::Velmora {

FrameList::FrameList(std::initializer_list<FrameRun> runs) {
  for (const FrameRun &run : runs) add(run);
}

FrameList &FrameList::add(FrameRun run) {
  // {3, 1, 2} gives 3, 2, 1, 3, 2, 1; the end mark, last + step, is 0 here and is not shown.
  const int last = run.last < 0 ? run.first : run.last;
  const int step = last < run.first ? -1 : 1;
  for (int pass = 0; pass < run.times; ++pass)
    for (int frame = run.first; frame != last + step; frame += step) _frames.push_back(static_cast<uint16>(frame));
  return *this;
}

unsigned FrameList::frameAt(unsigned position) const {
  return _frames.empty() ? position : _frames[std::min<size_t>(position, _frames.size() - 1)];
}

}  // namespace Kestravel::Velmora
