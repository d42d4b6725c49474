#include "engine/widgets/ScrollRect.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include <cmath>

namespace engine {

COMPONENT(ScrollRect)

RectTransform* ScrollRect::viewport() const { return viewport_ ? viewport_.get() : object()->rect(); }

Rect ScrollRect::contentBounds() const {
    if (!content_) return {};
    Matrix4 toView = viewport()->toLocal() * content_->toWorld();
    Rect r = content_->rect();
    Vector3 a = toView.point(r.min()), b = toView.point(r.max());
    return Rect::between({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)});
}

bool ScrollRect::isWiderThanView() const { return contentBounds().width > viewport()->size().x + 0.01f; }
bool ScrollRect::isHigherThanView() const { return contentBounds().height > viewport()->size().y + 0.01f; }

// An axis on which all fits stays at its start: left, and on top.
Vector2 ScrollRect::overrun(Vector2 moved) const {
    if (movementType() == MovementType::Unrestricted || !content_) return {};
    Rect view = viewport()->rect(), c = contentBounds();
    c.x += moved.x;
    c.y += moved.y;
    Vector2 back;
    if (horizontal_) {
        if (c.width <= view.width || c.x > view.x)
            back.x = view.x - c.x;
        else if (c.max().x < view.max().x)
            back.x = view.max().x - c.max().x;
    }
    if (vertical_) {
        if (c.height <= view.height || c.max().y < view.max().y)
            back.y = view.max().y - c.max().y;
        else if (c.y > view.y)
            back.y = view.y - c.y;
    }
    return back;
}

Vector2 ScrollRect::position() const {
    Rect view = viewport()->rect(), c = contentBounds();
    auto share = [](float hidden, float all) { return all > 0.01f ? hidden / all : hidden > 0 ? 1.f : 0.f; };
    return {share(view.x - c.x, c.width - view.width), share(view.y - c.y, c.height - view.height)};
}

void ScrollRect::setPosition(Vector2 position) {
    if (!content_) return;
    Rect view = viewport()->rect(), c = contentBounds();
    Vector2 to{view.x - position.x * (c.width - view.width), view.y - position.y * (c.height - view.height)};
    Vector2 way = to - c.min();
    if (!horizontal_ && c.width <= view.width) way.x = 0;
    if (!vertical_ && c.height <= view.height) way.y = 0;
    velocity_ = {};
    move(content_->anchoredPosition() + way);
}

void ScrollRect::move(Vector2 to) {
    if (!content_) return;
    Vector2 now = content_->anchoredPosition();
    if (!horizontal_) to.x = now.x;
    if (!vertical_) to.y = now.y;
    if (to.x == now.x && to.y == now.y) return;
    content_->setAnchoredPosition(to);
}

void ScrollRect::potentialDrag(PointerEvent& event) {
    if (event.button == PointerButton::Left) velocity_ = {};
}
void ScrollRect::beginDrag(PointerEvent& event) {
    if (event.button != PointerButton::Left || !content_) return;
    if (!screenToLocal(*viewport(), event.position, event.pressCamera(), dragStart_)) return;
    contentStart_ = content_->anchoredPosition();
    dragging_ = true;
}
void ScrollRect::drag(PointerEvent& event) {
    Vector2 local;
    if (!dragging_ || !content_ || !screenToLocal(*viewport(), event.position, event.pressCamera(), local)) return;
    Vector2 to = contentStart_ + local - dragStart_;
    Vector2 back = overrun(to - content_->anchoredPosition());
    to += back;
    if (movementType() == MovementType::Elastic) { // pulled past the end it follows less and less
        auto rubber = [](float over, float size) {
            return size > 0 ? (1 - 1 / (std::abs(over) * 0.55f / size + 1)) * size * (over < 0 ? -1.f : 1.f) : 0;
        };
        Vector2 size = viewport()->size();
        to -= Vector2{rubber(back.x, size.x), rubber(back.y, size.y)};
    }
    move(to);
}
void ScrollRect::endDrag(PointerEvent& event) {
    if (event.button == PointerButton::Left) dragging_ = false;
}
void ScrollRect::scroll(PointerEvent& event) {
    if (!content_) return;
    Vector2 way = event.scroll * scrollSensitivity_;
    way.y = -way.y;
    if (vertical_ && !horizontal_ && std::abs(way.x) > std::abs(way.y)) way.y = way.x;
    if (horizontal_ && !vertical_) way = {-(std::abs(way.y) > std::abs(way.x) ? way.y : way.x), 0};
    move(content_->anchoredPosition() + way + overrun(way)); // only fingers pull it past its end
}

void ScrollRect::eachLateUpdate() {
    if (!content_) return;
    float delta = Time::unscaledDelta();
    Vector2 over = overrun();
    if (!dragging_ && delta > 0 && (over.lengthSquared() > 0 || velocity_.lengthSquared() > 0)) {
        Vector2 to = content_->anchoredPosition();
        for (int axis = 0; axis < 2; ++axis) {
            if (movementType() == MovementType::Elastic && over[axis] != 0) {
                // A critically damped spring, as exact as the frame's length.
                float rate = 2 / std::max(0.0001f, elasticity_), x = rate * delta,
                      decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
                float goal = to[axis] + over[axis], change = -over[axis];
                float pull = (velocity_[axis] + rate * change) * delta;
                velocity_[axis] = (velocity_[axis] - rate * pull) * decay;
                to[axis] = goal + (change + pull) * decay;
                if (std::abs(goal - to[axis]) < 0.1f && std::abs(velocity_[axis]) < 1)
                    to[axis] = goal, velocity_[axis] = 0;
            } else if (inertia_) {
                velocity_[axis] *= std::pow(decelerationRate_, delta);
                if (std::abs(velocity_[axis]) < 1) velocity_[axis] = 0;
                to[axis] += velocity_[axis] * delta;
            } else {
                velocity_[axis] = 0;
            }
        }
        if (movementType() == MovementType::Clamped) to += overrun(to - content_->anchoredPosition());
        move(to);
    }
    Vector2 now = content_->anchoredPosition();
    if (dragging_ && inertia_ && delta > 0) velocity_ = lerp(velocity_, (now - before_) / delta, delta * 10);
    bool moved = now.x != before_.x || now.y != before_.y;
    before_ = now;
    updateBars();
    if (moved) onChanged(position());
}

void ScrollRect::updateBars() {
    Rect view = viewport()->rect(), c = contentBounds();
    Vector2 at = position();
    fromBar_ = true; // what follows is no wish of the player
    auto show = [](Scrollbar* bar, float seen, float whole, float share) {
        if (!bar) return;
        bar->setSize(whole > 0 ? clamp01(seen / whole) : 1);
        bar->setValue(share);
    };
    show(horizontalScrollbar_, view.width, c.width, at.x);
    show(verticalScrollbar_, view.height, c.height, at.y);
    fromBar_ = false;
}

void ScrollRect::enabled() {
    if (content_) before_ = content_->anchoredPosition();
    if (listening_) return;
    listening_ = true;
    auto listen = [this](Scrollbar* bar, int axis) {
        if (!bar) return;
        bar->onChanged.add(whileAlive(*this, [this, axis](float value) {
            if (fromBar_) return;
            Vector2 to = position();
            to[axis] = value;
            setPosition(to);
        }));
    };
    listen(horizontalScrollbar_, 0);
    listen(verticalScrollbar_, 1);
}
void ScrollRect::disabled() {
    dragging_ = false;
    velocity_ = {};
}

void ScrollRect::fields(Fields& f) {
    f("content", content_);
    f("viewport", viewport_);
    f("horizontalScrollbar", horizontalScrollbar_);
    f("verticalScrollbar", verticalScrollbar_);
    f("movementType", movementType_);
    f("horizontal", horizontal_);
    f("vertical", vertical_);
    f("inertia", inertia_);
    f("elasticity", elasticity_);
    f("decelerationRate", decelerationRate_);
    f("scrollSensitivity", scrollSensitivity_);
}

}
