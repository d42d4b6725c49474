#pragma once
#include "engine/Routine.h"
#include "script/ConstValue.h"
#include <memory>

namespace FunctionUtil {
class FunctionBinder;
}

namespace Common::FennicScript {

// Plays one script, a step each frame.
class MirelFennicPlayerWrapper {
public:
    MirelFennicPlayerWrapper();
    ~MirelFennicPlayerWrapper();

    // Loads it. With `useCache` a script that is loaded already stays.
    engine::Routine setup(std::string scriptName, bool useCache, Fennic::ConstValues constValues);
    void addFunction(const std::string& subBinderName, const FunctionUtil::FunctionBinder& binder);
    void removeFunction(const std::string& subBinderName);
    bool update(); // false: it has ended, or failed, or there is none
    void stop();

private:
    struct Player;
    std::unique_ptr<Player> player_;
};

}
