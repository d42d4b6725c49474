#pragma once
#include "engine/Component.h"
#include <functional>
#include <map>

namespace Anim {

// Takes the events that animation data puts into clips: calls of code that was registered under a handle, and sounds.
class AnimationGameEvent : public engine::Component {
public:
    bool regist(int handle, std::function<void()> callback, bool isOnce); // false where the handle is taken
    bool isRegisted(int handle) const { return callbacks_.contains(handle); }
    void remove(int handle) { callbacks_.erase(handle); }

    void event_callback(int handle);
    void event_playSe(const std::string& seId);
    void fields(engine::Fields& f) override;

private:
    struct CallbackInfo {
        std::function<void()> callback;
        bool isOnce;
    };
    std::map<int, std::shared_ptr<CallbackInfo>> callbacks_;
};

}
