// The first game's own program, read for its character map and its cursors and never run.
#pragma once

namespace Kestravel {

inline constexpr char kGameExecutable[] = "QUORVELS.EXE";

}  // namespace Kestravel
