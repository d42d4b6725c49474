#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <deque>

namespace UI {

// Works widgets by itself: clicks and scrolls are queued, and sent in the next frame.
class UIEventSender : public ComponentEx {
public:
    using Callback = std::function<void()>;
    UIEventSender& click(engine::Object* target, Callback callback = nullptr);
    UIEventSender& scroll(engine::Object* target, engine::Vector2 delta, Callback callback = nullptr);

    void created() override; // the first one is the service
    void eachUpdate() override;
    void destroyed() override;

private:
    enum class EventType { Click, Scroll };
    struct Param {
        engine::Ref<engine::Object> target;
        EventType eventType;
        Callback callback;
        engine::Vector2 delta;
    };
    std::deque<Param> eventQueue_;
};

}
