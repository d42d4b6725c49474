#pragma once
#include <string>

namespace Common::Avatar {

// Keeps what bodies are made of. There are no bodies yet, so it holds nothing.
class AvatarAssetsCache {
public:
    static std::string AllStatesAnimationControllerPath(); // the bundle of the controller that all bodies share
    void release2ndCache() {}
    void Dispose() {}
};

}
