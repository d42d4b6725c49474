#pragma once
#include "engine/Component.h"
#include "engine/Gui.h"
#include "engine/Subscription.h"
#include <functional>

namespace UI {

// Lets anything draw in the immediate GUI without being a component.
class ImmediateGUIProxy {
public:
    // A callback that answers is called at every pass, the lowest priority first and so hindmost, until it says true.
    // One that doesn't is called until the subscription is disposed, and then once more.
    template <class F>
    static auto regist(F callback, int priority) {
        if constexpr (std::is_void_v<std::invoke_result_t<F>>)
            return registAction(std::move(callback), priority);
        else
            registCallback(std::move(callback), priority);
    }
    static void removeAll();

private:
    static void registCallback(std::function<bool()> callback, int priority);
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
