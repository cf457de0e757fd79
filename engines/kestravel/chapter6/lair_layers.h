// The sprites of the lair, scene 6090, and the order of their frames: a row for each Lair::Layer.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel::Lair {

// The index is a position, the value a picture in the chunk. Captors moves over 0 to 4 and back
// over 9 to 13, or out over 13 to 17 and back over 22 to 26. Positions 0, 13 and 26 all show
// picture 0, so a move can end on one and the next start from another unseen.
constexpr uint8 kVavizuzuFrames[] = {0,  1,  2,  3,  4,  4,  5,  6,  7, 4, 3, 2, 1, 0, 8, 9,
                                     10, 11, 11, 12, 13, 14, 11, 10, 9, 8, 0, 0, 0, 0, 0, 0};
// Positions 54 and 55 are never shown.
constexpr uint8 kAccompliceFrames[] = {0,  1,  2,  3,  4,  5,  6, 6, 7,  8,  9,  18, 5,  4,  3,  2,
                                       1,  0,  1,  2,  3,  4,  5, 6, 10, 11, 12, 13, 13, 14, 15, 16,
                                       29, 12, 11, 10, 6,  5,  4, 3, 2,  1,  0,  19, 20, 21, 22, 23,
                                       24, 25, 24, 23, 24, 25, 0, 0, 24, 23, 22, 21, 20, 19, 0,  17};
constexpr uint8 kTiedZuzFrames[] = {0, 1, 0, 2, 3, 4, 3, 2};
// The five maps of the struggle have 48 positions each, so one position drives all five layers.
// Those who are not yet moving repeat picture 0: Duz starts at position 1, the accomplice and the
// prop at 21, Vavizuzu at 26 and the wrecking at 33. A change of length or timing in one map has
// to be matched in the others.
constexpr uint8 kStrugglingDuzFrames[] = {0,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17, 18, 19,
                                          20, 21, 22, 23, 24, 25, 26, 27, 28, 28, 28, 28, 28, 28, 28, 29,
                                          30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 41, 41, 41, 0};
constexpr uint8 kStrugglingVavizuzuFrames[] = {0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,
                                               0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  15, 16, 17, 18, 19, 20,
                                               21, 22, 23, 24, 25, 25, 25, 25, 25, 25, 25, 25, 25, 25, 25, 0};
// He starts at the same position as the falling prop, 21, with picture 30; the pictures before
// that belong to his other map.
constexpr uint8 kStrugglingAccompliceFrames[] = {0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,
                                                 0,  0,  0,  0,  0,  30, 31, 32, 33, 34, 34, 34, 34, 34, 34, 35,
                                                 36, 37, 38, 39, 40, 41, 42, 43, 44, 45, 46, 47, 48, 48, 48, 0};
constexpr uint8 kFallingPropFrames[] = {0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,  0,
                                        0,  0,  0,  0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11,
                                        12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 22, 22, 22, 22, 0};
// Picture 14 comes at position 46, and it is the one the wreck layer then holds.
constexpr uint8 kWreckingFrames[] = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,  0,  0,  0,  0,  0,
                                     0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 0};
// The middle part repeats a few pictures in changing order, so 39 pictures fill 88 positions.
constexpr uint8 kFreedZuzFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17,
                                     18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 26, 30, 28, 30, 27, 26, 30,
                                     27, 26, 28, 28, 30, 27, 26, 30, 27, 26, 28, 27, 28, 26, 30, 26, 36, 35,
                                     34, 35, 36, 26, 36, 35, 34, 35, 36, 26, 36, 35, 34, 35, 36, 26, 36, 35,
                                     34, 35, 36, 26, 37, 38, 30, 30, 31, 32, 33, 30, 0,  0,  0,  0};
constexpr uint8 kUntyingFrames[] = {0, 1, 2, 3, 4, 4, 3, 2, 1, 0};

// The rows are found by their Layer number, so their order has to follow the enum, 15 of each.
// Several chunks serve two layers, one for the quiet scene and one for the struggle, with
// different maps. The highest picture in a map must stay below the row's frame count, as 48 does
// below 49 for the accomplice.
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 5, .frames = 26},
    {.chunk = 6, .frames = 26},
    {.chunk = 7, .frames = 42},
    {.chunk = 8, .frames = 26, .map = kVavizuzuFrames},
    {.chunk = 9, .frames = 49, .map = kAccompliceFrames},
    {.chunk = 10, .frames = 5, .map = kTiedZuzFrames},
    {.chunk = 15, .frames = 23},
    {.chunk = 7, .frames = 42, .map = kStrugglingDuzFrames},
    {.chunk = 8, .frames = 26, .map = kStrugglingVavizuzuFrames},
    {.chunk = 9, .frames = 49, .map = kStrugglingAccompliceFrames},
    {.chunk = 15, .frames = 23, .map = kFallingPropFrames},
    {.chunk = 14, .frames = 15, .map = kWreckingFrames},
    {.chunk = 14, .frames = 15, .frame = 14},
    {.chunk = 18, .frames = 39, .map = kFreedZuzFrames, .visible = false},
    {.chunk = 16, .frames = 5, .map = kUntyingFrames},
};

}  // namespace Kestravel::Lair
