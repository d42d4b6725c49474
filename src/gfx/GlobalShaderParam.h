#pragma once

namespace Common::GlobalShaderParam {

// Tells all shaders the real time, "_UnscaledTime": (t / 20, t, 2 t, 3 t) in seconds. So effects go on in a pause.
struct Updater {
    static void update(); // each frame
};

}
