// Warnings, traces and fatal errors. Text from outside is never the format.
#pragma once

[[gnu::format(printf, 1, 2)]] void warning(const char *format, ...);

// Printed up to the level of the setting "debug_level". Levels 1 to 3, channels 1 to 4.
[[gnu::format(printf, 3, 4)]] void debugC(int level, int channel, const char *format, ...);

enum DebugChannel { kDebugGeneral = 1, kDebugResources = 2, kDebugScene = 3, kDebugPath = 4 };

// Throws Common::FatalError, which ends the game with its message.
[[noreturn, gnu::format(printf, 1, 2)]] void error(const char *format, ...);
