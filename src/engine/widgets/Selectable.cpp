/*
 * Turns pointer, selection and key events into the look of a widget and into the values of
 * toggles, sliders and scroll bars. Events set flags in the base; `refreshState` derives a `State`
 * from them and hands it to `transition`, which tints the target graphic at once or by a short
 * fade. The bars turn a pointer position into a share with `shareAt`, pass it to `setValue`, and
 * lay out their parts with `placeAnchors`. Setters store and show a new value before they call the
 * listeners, so a listener reads the new state.
 */
#include "engine/widgets/Selectable.h"
#include "engine/Time.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Image.h"
#include <cmath>

namespace engine {

COMPONENT(Selectable)
COMPONENT(Button)
COMPONENT(Toggle)
COMPONENT(Slider)
COMPONENT(Scrollbar)

void Selectable::setInteractable(bool on) {
    if (on == interactable_) return;
    interactable_ = on;
    refreshState();
}

bool Selectable::groupsAllow() const { return CanvasGroup::above(*this).interactable; }

// The order of the tests is the order of precedence: a held widget that is disabled shows
// Disabled, and a press hides the highlight. When the pointer is dragged off a held widget, it
// falls back to Highlighted if it is selected, else to Normal.
Selectable::State Selectable::state() const {
    if (!isInteractable()) return State::Disabled;
    if (isPressed()) return State::Pressed;
    return isHighlighted() ? State::Highlighted : State::Normal;
}

Graphic* Selectable::targetGraphic() const { return targetGraphic_ ? targetGraphic_.get() : get<Graphic>(); }

void Selectable::setLook(Look look) {
    look_ = look;
    refreshState(true);
}
void Selectable::setColours(const Colours& colours) {
    colours_ = colours;
    refreshState(true);
}

void Selectable::refreshState(bool instant) {
    if (isActiveAndEnabled()) transition(state(), instant);
}

Routine Selectable::fadeTint(Ref<CanvasRenderer> of, Colour to) {
    constexpr float Seconds = 0.1f;
    const Colour from = of->colour();
    for (float passed = 0; passed < Seconds;) {
        co_await nextFrame();
        // The renderer may have gone while the routine waited for the frame, so the reference is
        // tested again after each wait.
        if (!of) co_return;
        passed += Time::unscaledDelta();
        of->setColour(lerp(from, to, passed / Seconds));
    }
}

void Selectable::transition(State state, bool instant) {
    if (look_ != Look::ColourTint) return;
    Graphic* graphic = targetGraphic();
    CanvasRenderer* renderer = graphic ? graphic->canvasRenderer() : nullptr;
    if (!renderer) return;
    // Indexed by `State`, so the order here must stay that of the enum.
    const Colour* tints[] = {&colours_.normal, &colours_.highlighted, &colours_.pressed, &colours_.disabled};
    // A fade still under way would write its own colour again in the next frame, over an instant
    // tint as well as over a new fade.
    fading_.stop();
    if (instant)
        renderer->setColour(*tints[int(state)]);
    else
        fading_ = start(fadeTint(renderer, *tints[int(state)]));
}

void Selectable::pointerEnter(PointerEvent&) {
    isInside_ = true;
    refreshState();
}
void Selectable::pointerExit(PointerEvent&) {
    isInside_ = false;
    refreshState();
}
void Selectable::pointerDown(PointerEvent& event) {
    if (event.button != PointerButton::Left) return;
    if (isInteractable()) select();
    // The press is noted even when the widget isn't interactable; `state` puts Disabled first, so
    // it doesn't show.
    isDown_ = true;
    // A press counts as inside even if no enter came before it, else `isPressed` would stay false.
    isInside_ = true;
    refreshState();
}
void Selectable::pointerUp(PointerEvent& event) {
    if (event.button != PointerButton::Left) return;
    // `isInside_` is left alone, so a release over the widget goes back to Highlighted.
    isDown_ = false;
    refreshState();
}
void Selectable::select(PointerEvent&) {
    isSelected_ = true;
    refreshState();
}
void Selectable::deselect(PointerEvent&) {
    isSelected_ = false;
    refreshState();
}
void Selectable::select() {
    if (EventSystem* system = EventSystem::current()) system->setSelected(object());
}

// To the nearest widget that lies in the direction of the key.
void Selectable::move(MoveEvent& event) {
    Vector3 from = transform()->position();
    Selectable* best = nullptr;
    float bestScore = 0;
    for (Selectable* other : Object::findAll<Selectable>()) {
        if (other == this || !other->isActiveAndEnabled() || !other->isInteractable()) continue;
        Vector2 way = (other->transform()->position() - from).xy();
        float ahead = dot(way, event.direction);
        // Skips what lies behind or exactly sideways. It also keeps out a widget at the same
        // position, whose zero distance would be a divisor below.
        if (ahead <= 0) continue;
        // This is the cosine of the angle divided by the distance, so near and straight ahead both
        // count. For a key to the right, a widget at (60, 30) scores 60 / 4500 = 0.013 and beats
        // one at (100, 0) with 0.01.
        float score = ahead / way.lengthSquared();
        if (score > bestScore) best = other, bestScore = score;
    }
    if (!best) return;
    event.use();
    best->select();
}

void Selectable::dropPress() {
    // Selection is kept, so a selected widget stays highlighted after its press is dropped.
    isDown_ = isInside_ = false;
    refreshState(true);
}

void Selectable::enabled() {
    isDown_ = isInside_ = isSelected_ = false;
    transition(state(), true);
}
void Selectable::disabled() {
    if (EventSystem* system = EventSystem::current()) system->dropPress(*object());
    isDown_ = isInside_ = isSelected_ = false;
    // Goes to `transition` directly, because `refreshState` does nothing for a widget that isn't
    // active and enabled.
    transition(State::Normal, true);
}
void Selectable::parentChanged() { refreshState(true); }
void Selectable::animationApplied() { refreshState(true); }
// The consent of the groups isn't stored but asked for in `isInteractable`, so a refresh is enough
// to take up the change.
void Selectable::groupsChanged() { refreshState(); }

void Selectable::Colours::fields(Fields& f) {
    f("normal", normal);
    f("highlighted", highlighted);
    f("pressed", pressed);
    f("disabled", disabled);
}

void Selectable::fields(Fields& f) {
    f("interactable", interactable_);
    f("targetGraphic", targetGraphic_);
    f("look", look_);
    f("colors", colours_);
}

// --- button

void Button::press() {
    if (isActiveAndEnabled() && isInteractable()) onClick();
}
void Button::pointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left) press();
}
void Button::submit(PointerEvent&) { press(); }

// --- toggle

void Toggle::show() {
    if (!graphic_) return;
    if (CanvasRenderer* renderer = graphic_->canvasRenderer()) renderer->setAlpha(isOn_ ? 1 : 0);
}
void Toggle::setOn(bool on) {
    // Ends the recursion when a listener sets the same value again.
    if (on == isOn_) return;
    isOn_ = on;
    show();
    onChanged(on);
}
void Toggle::started() { show(); }
void Toggle::pointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left && isActiveAndEnabled() && isInteractable()) setOn(!isOn_);
}
void Toggle::submit(PointerEvent&) {
    if (isActiveAndEnabled() && isInteractable()) setOn(!isOn_);
}
void Toggle::fields(Fields& f) {
    Selectable::fields(f);
    f("isOn", isOn_);
    f("graphic", graphic_);
}

// --- slider

namespace {

bool isAcross(BarDirection d) { return d == BarDirection::LeftToRight || d == BarDirection::RightToLeft; }
bool isReversed(BarDirection d) { return d == BarDirection::RightToLeft || d == BarDirection::TopToBottom; }

void placeAnchors(RectTransform* rect, BarDirection direction, float from, float to) {
    if (!rect) return;
    // Anchors count from the left and from below, so a reversed bar is mirrored: a fill from 0 to
    // 0.3 becomes 0.7 to 1. The pair is built from the old values before either is assigned.
    if (isReversed(direction)) std::tie(from, to) = std::pair(1 - to, 1 - from);
    if (isAcross(direction))
        rect->setAnchors({from, 0}, {to, 1});
    else
        rect->setAnchors({0, from}, {1, to});
}

// Where the pointer stands in a rectangle, 0 to 1 in the bar's direction.
float shareAt(const RectTransform* room, PointerEvent& event, Vector2 grip, BarDirection direction, float taken = 0) {
    Vector2 local;
    if (!room || !screenToLocal(*room, event.position, event.pressCamera(), local)) return 0;
    Vector2 at = local - grip - room->rect().min(), size = room->size();
    // `taken` is the share of the room that the handle itself fills; its edge can travel only over
    // the rest. With a room of 200 and a handle of 0.2, an edge at 40 gives 40 / 160 = 0.25.
    float length = (isAcross(direction) ? size.x : size.y) * (1 - taken);
    float share = length > 0 ? clamp01((isAcross(direction) ? at.x : at.y) / length) : 0;
    return isReversed(direction) ? 1 - share : share;
}

}

float Slider::normalizedValue() const {
    // An empty range has no share to compute and gives 0 instead of dividing by zero. A range that
    // runs downwards works: 4 between 10 and 0 gives 0.6.
    return maxValue_ == minValue_ ? 0 : clamp01((value_ - minValue_) / (maxValue_ - minValue_));
}
void Slider::setNormalizedValue(float share) { setValue(minValue_ + (maxValue_ - minValue_) * clamp01(share)); }

void Slider::setValue(float value) {
    if (wholeNumbers_) value = std::round(value);
    // The limits are sorted first, since `std::clamp` needs the lower one before the higher.
    value = std::clamp(value, std::min(minValue_, maxValue_), std::max(minValue_, maxValue_));
    if (value == value_) return;
    value_ = value;
    place();
    onChanged(value);
}
void Slider::setRange(float minimum, float maximum) {
    minValue_ = minimum;
    maxValue_ = maximum;
    setValue(value_);
    // `setValue` returns early when the value still fits, yet its share may differ: 5 moves from
    // 0.5 to 0.25 when the maximum goes from 10 to 20.
    place();
}
void Slider::setWholeNumbers(bool on) {
    wholeNumbers_ = on;
    setValue(value_);
}

void Slider::setParts(RectTransform* fill, RectTransform* handle) {
    fillRect_ = fill;
    handleRect_ = handle;
    place();
}

void Slider::place() {
    float share = normalizedValue();
    // A filled image is cut by its fill amount and keeps its anchors; another kind of fill is
    // stretched by them.
    if (auto* image = fillRect_ ? fillRect_->get<Image>() : nullptr; image && image->type() == ImageType::Filled)
        image->setFillAmount(share);
    else
        placeAnchors(fillRect_, direction_, 0, share);
    // Both anchors at the same share make a point along the bar, while the handle still spans the
    // room across it.
    placeAnchors(handleRect_, direction_, share, share);
}

void Slider::follow(PointerEvent& event) {
    // The handle's parent is the room to move in, else the fill's parent, else the slider's own
    // rectangle.
    RectTransform* part = handleRect_ ? handleRect_.get() : fillRect_.get();
    Transform* room = part ? part->parent() : nullptr;
    setNormalizedValue(shareAt(room && room->asRect() ? room->asRect() : object()->rect(), event, grip_, direction_));
}

void Slider::pointerDown(PointerEvent& event) {
    Selectable::pointerDown(event);
    if (!isActiveAndEnabled() || !isInteractable() || event.button != PointerButton::Left) return;
    // A press beside the handle keeps this zero grip, so the handle's pivot jumps to the pointer.
    grip_ = {};
    Vector2 local;
    if (handleRect_ && isOnScreenIn(*handleRect_, event.position, event.pressCamera()) &&
        screenToLocal(*handleRect_, event.position, event.pressCamera(), local)) {
        grip_ = local; // the handle stays under the finger where it was taken
        return;
    }
    follow(event);
}
void Slider::potentialDrag(PointerEvent& event) { event.usesDragThreshold = false; }
void Slider::drag(PointerEvent& event) {
    if (isActiveAndEnabled() && isInteractable() && event.button == PointerButton::Left) follow(event);
}
void Slider::enabled() {
    Selectable::enabled();
    place();
}
void Slider::animationApplied() {
    Selectable::animationApplied();
    // Places the parts again without `setValue`, so listeners aren't called here.
    place();
}
void Slider::fields(Fields& f) {
    Selectable::fields(f);
    f("fillRect", fillRect_);
    f("handleRect", handleRect_);
    f("direction", direction_);
    f("minValue", minValue_);
    f("maxValue", maxValue_);
    f("wholeNumbers", wholeNumbers_);
    f("value", value_);
}

// --- scroll bar

void Scrollbar::setValue(float value) {
    value = clamp01(value);
    if (value == value_) return;
    value_ = value;
    place();
    onChanged(value);
}
void Scrollbar::setSize(float size) {
    size_ = clamp01(size);
    place();
}
void Scrollbar::place() { placeAnchors(handleRect_, direction_, value_ * (1 - size_), value_ * (1 - size_) + size_); }
void Scrollbar::follow(PointerEvent& event) {
    Transform* room = handleRect_ ? handleRect_->parent() : nullptr;
    Vector2 grip = grip_;
    // The grip counts from the handle's pivot, but `shareAt` must get the handle's lower left
    // corner, from which `place` measures. For a handle 40 wide with its pivot in the middle, a
    // grip of 0 becomes 20.
    if (handleRect_) grip += handleRect_->size() * handleRect_->pivot();
    if (room && room->asRect()) setValue(shareAt(room->asRect(), event, grip, direction_, size_));
}
void Scrollbar::pointerDown(PointerEvent& event) {
    Selectable::pointerDown(event);
    if (!isActiveAndEnabled() || !isInteractable() || !handleRect_) return;
    Vector2 local;
    bool onHandle =
        screenToLocal(*handleRect_, event.position, event.pressCamera(), local) && handleRect_->rect().contains(local);
    // A press beside the handle takes it by its centre and moves it there at once; one on the
    // handle moves nothing until a drag.
    grip_ = onHandle ? local : handleRect_->rect().centre();
    if (!onHandle) follow(event);
}
void Scrollbar::potentialDrag(PointerEvent& event) { event.usesDragThreshold = false; }
void Scrollbar::drag(PointerEvent& event) {
    if (isActiveAndEnabled() && isInteractable()) follow(event);
}
void Scrollbar::enabled() {
    Selectable::enabled();
    place();
}
void Scrollbar::fields(Fields& f) {
    Selectable::fields(f);
    f("handleRect", handleRect_);
    f("direction", direction_);
    f("value", value_);
    f("size", size_);
}

}
