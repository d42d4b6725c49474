#pragma once
#include "base/Log.h"

// The game's own front to the log. One switch decides whether development builds say what they do.
class Debug {
public:
    static bool isDebugBuild() { return isEnableDebug_g; }
    static void isDebugBuild(bool on) { isEnableDebug_g = on; }

    static void Log(std::string_view text) {
        if (isEnableDebug_g) base::log(text);
    }

private:
    static inline bool isEnableDebug_g =
#ifdef CORVANTHE_DEVELOPER_PANEL
        true;
#else
        false;
#endif
};

using DebugLogOverwrap = Debug; // as the configuration calls it
