// The writing half of the second game's own readers. Patches are block lists and masks fill runs (formats.h).
#pragma once

#include "tests/support/formats.h"
#include "velmora/media/pictures.h"

inline const Bytes kVelmoraFiller{0, 0};  // an empty patch, an empty foreground and an animation of empty frames

// Frame i shows pictures[order[i]]; each picture is stored once.
Bytes spanAnimation(const Frames &pictures, const Common::Array<int> &order, Common::Point at);
Bytes foregroundRuns(const Common::Array<Kestravel::Velmora::VelmoraRun> &runs);  // the form without pixels
Bytes portraitChunk(const Frames &pictures);
Bytes velmoraResidentArchive(const std::map<int, Bytes> &entries, int prefix = 10);  // equal entries are stored once
Bytes filmWithBlankedHeader(Bytes film);
