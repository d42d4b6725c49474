#pragma once
#include "engine/Routine.h"
#include "script/ConstValue.h"
#include <functional>
#include <memory>

namespace FunctionUtil {
class FunctionBinder;
}

namespace Common::FennicScript {

class MirelFennicPlayer;

// What plays a script for a battle's area, a scene or the home screen. Step `setup` to its end, add functions, then
// update it once a frame.
class MirelFennicPlayerWrapper {
public:
    using MessageCallback = std::function<engine::Routine(std::string message)>; // the script waits until it is over

    MirelFennicPlayerWrapper();
    ~MirelFennicPlayerWrapper();

    // Loads it. With `useCache` a script that is loaded already stays, and with it the constants of its first load.
    engine::Routine setup(std::string scriptName, bool useCache, Fennic::ConstValues constValues);
    void addFunction(const std::string& subBinderName, const FunctionUtil::FunctionBinder& binder);
    void removeFunction(const std::string& subBinderName);
    void setRenderMessageCallback(MessageCallback callback);
    bool update(); // false: it has ended, or failed, or there is none
    void stop();

private:
    bool isLocalLoad_;
    std::shared_ptr<MirelFennicPlayer> player_;
};

}
