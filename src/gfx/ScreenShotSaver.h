#pragma once
#include "engine/Stream.h"

namespace Fx {

// Writes what the screen shows as PNG into the folder "pictures" of the player's data. Of a name with folders only the
// last part counts.
class ScreenShotSaver {
public:
    static engine::Stream<engine::Unit> saveAsObservable(const std::string& filename, bool isAlpha);
    static void capture(const std::string& name); // at once, with its alpha
    static std::string pathOf(const std::string& name);
};

}
