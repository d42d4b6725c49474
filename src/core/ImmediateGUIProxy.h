#pragma once
#include "engine/Component.h"
#include "engine/Stream.h"
#include "engine/widgets/Gui.h"
#include <functional>

namespace UI {

// Lets anything draw in the immediate GUI without being a component.
class ImmediateGUIProxy {
public:
    // A callback that answers is called at every pass, the lowest priority first and so hindmost, until it says true;
    // the result is its number for `remove`. One that doesn't is called until the subscription is disposed, and then
    // once more.
    template <class F>
    static auto regist(F callback, int priority) {
        if constexpr (std::is_void_v<std::invoke_result_t<F>>)
            return registAction(std::move(callback), priority);
        else
            return registCallback(std::move(callback), priority);
    }
    // Called while the switch is on. Both further arguments have always been without effect.
    static std::shared_ptr<engine::Reactive<bool>> regist(std::function<void()> action, bool isAwakeOnShow,
                                                          int priority);
    static void remove(int number);
    static void removeAll();

private:
    static int registCallback(std::function<bool()> callback, int priority);
    static engine::Subscription registAction(std::function<void()> action, int priority);
};
using OnGUIProxy = ImmediateGUIProxy;

class ImmediateGUIProxyImpl : public engine::Component {
public:
    void immediateGui() override;
    void eachLateUpdate() override; // goes when nobody draws any more
    void destroyed() override;
};

}
