// Tries out how a room of the first sample game looks once things have been taken from it.
#pragma once

#include <set>

#include "tests/support/sample_room.h"
#include "tests/support/sample_things.h"

inline constexpr uint8 kNoPatch = 255;

// By patch: the spots whose things are gone whenever the room's look shows it, or shows none. `data` places the things.
std::map<uint8, std::set<uint8>> spotsGoneWithPatches(const SampleRoom &data, std::span<const SampleThing> things);
