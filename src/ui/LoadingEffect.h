#pragma once
#include <memory>

namespace Common {

// Shows that something loads or connects, and holds input back meanwhile. Stand-in: there is no effect yet, and so no
// handle.
class LoadingEffect {
public:
    enum class Type { Connecting, ConnectingDark, SetupBattle, Loading, Clear, ProgressDot };
    class Handle {
    public:
        void Dispose() {}
    };
    static std::shared_ptr<Handle> play(Type) { return nullptr; }
};

}
