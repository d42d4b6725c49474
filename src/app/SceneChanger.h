#pragma once
#include <string>

// Goes from one scene to another, at once or behind a fade. Refuses a second change while one runs.
class SceneChanger {
public:
    static bool process(const std::string& sceneName, float fadeTime); // false: refused
    static bool IsRunning();                                           // a faded change
    static void reset();                                               // cancels it; the fader stays as it is
    static inline std::string LastSceneName;                           // the one that the last faded change has left
};
