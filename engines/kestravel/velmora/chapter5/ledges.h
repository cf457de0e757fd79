// The village's four ledges, and the routes by which the player climbs between them.
#pragma once

#include <optional>
#include <span>

#include "velmora/state/types.h"

namespace Kestravel::Velmora::Ledges {

// The ground counts as level 0, so the four ledges are 1 to 4.
enum Level : uint8 { kGround, kFirstLedge, kSecondLedge, kThirdLedge, kTopLedge };

// With a level the player comes out there at once; without one he walks straight.
struct RouteStep {
  Common::Point point;
  Facing facing;
  // Empty by default, so a plain walking step needs only its point and facing.
  std::optional<Level> level = {};
};

using Route = std::span<const RouteStep>;

// clang-format off
inline constexpr RouteStep kOutOnGround{{128, 501}, kDownLeft, kGround}, kAwayFromFoot{{85, 523}, kDownLeft};

// The player comes out on the first ledge at {160, 428} and then walks clear of the edge to {188,
// 436}. The way down uses the same two points in reverse.
inline constexpr RouteStep kGroundToFirst[] = {{{160, 428}, kDownRight, kFirstLedge}, {{188, 436}, kDownRight}};
inline constexpr RouteStep kFirstToGround[] = {
    {{188, 436}, kDownLeft}, {{160, 428}, kUpLeft}, kOutOnGround, kAwayFromFoot};
inline constexpr RouteStep kFirstToSecond[] = {
    {{233, 440}, kDownRight}, {{206, 438}, kUpLeft}, {{311, 318}, kDownRight, kSecondLedge}, {{325, 319}, kDownRight}};
// After coming out at {394, 300} he walks left to x 352, then turns and walks back to x 391.
inline constexpr RouteStep kSecondToThird[] = {
    {{275, 315}, kDownLeft}, {{262, 313}, kUpLeft}, {{394, 300}, kDownLeft, kThirdLedge}, {{352, 308}, kDownLeft},
    {{391, 302}, kDownRight}};
// Goes past the first ledge: the player leaves the second one at {288, 315} and comes out on the
// ground at once.
inline constexpr RouteStep kSecondToGround[] = {
    {{302, 317}, kDownLeft}, {{288, 315}, kUpLeft}, kOutOnGround, kAwayFromFoot};
inline constexpr RouteStep kSecondToFirst[] = {
    {{325, 319}, kDownRight}, {{311, 318}, kUpLeft}, {{206, 438}, kDownRight, kFirstLedge}, {{233, 440}, kDownRight}};
inline constexpr RouteStep kThirdToSecond[] = {
    {{352, 308}, kDownLeft}, {{394, 300}, kDownRight}, {{262, 313}, kDownRight, kSecondLedge},
    {{275, 315}, kDownRight}};
inline constexpr RouteStep kThirdToTop[] = {
    {{448, 294}, kDownRight}, {{609, 291}, kDownRight, kTopLedge}, {{817, 334}, kDown}};
// The top ledge has this one way down, straight to the ground; no route leads from it to the
// third.
inline constexpr RouteStep kTopToGround[] = {{{609, 291}, kLeft}, kOutOnGround, kAwayFromFoot};
// clang-format on

}  // namespace Kestravel::Velmora::Ledges
