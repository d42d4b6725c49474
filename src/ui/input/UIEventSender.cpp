/*
 * Plays queued clicks and scrolls to their targets in the order they were asked for, each followed
 * by its callback. An update empties the whole queue, with whatever handlers and callbacks add
 * meanwhile, so a callback that queues a new event each time would keep the loop from ending.
 */
#include "ui/input/UIEventSender.h"
#include "core/ServiceLocator.h"
#include "engine/widgets/EventSystem.h"

namespace UI {

COMPONENT(UIEventSender)

UIEventSender& UIEventSender::click(engine::Object* target, Callback callback) {
    eventQueue_.push_back({target, EventType::Click, std::move(callback), {}});
    return *this;
}

UIEventSender& UIEventSender::scroll(engine::Object* target, engine::Vector2 delta, Callback callback) {
    eventQueue_.push_back({target, EventType::Scroll, std::move(callback), delta});
    return *this;
}

void UIEventSender::created() {
    if (!ServiceLocator<UIEventSender>::Valid()) ServiceLocator<UIEventSender>::set(this);
}

void UIEventSender::destroyed() { ServiceLocator<UIEventSender>::clear(); }

void UIEventSender::eachUpdate() {
    while (!eventQueue_.empty() && !isDestroyed()) {
        // Taken out before sending, since a handler may queue more or destroy this sender, which
        // ends the loop.
        const Param now = std::move(eventQueue_.front());
        eventQueue_.pop_front();
        engine::PointerEvent event;
        event.selected = now.target;
        event.scroll = now.delta;
        if (now.eventType == EventType::Scroll)
            engine::Events::send(now.target, &engine::ScrollHandler::scroll, event);
        else
            engine::Events::send(now.target, &engine::PointerClickHandler::pointerClick, event);
        if (now.callback) now.callback();
    }
}

}
