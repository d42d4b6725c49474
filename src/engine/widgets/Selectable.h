/*
 * Declares the base of pressable widgets, the button, toggle, slider and scroll bar built on it,
 * and the listener list through which they report. `Selectable` keeps the pointer and selection
 * flags and decides the look; the derived widgets add their own events and call its handlers first
 * where they override them. Their changes go out through `Listeners`, which tolerates removal and
 * even its own destruction during a call. State changes reach the screen through the virtual
 * `transition`.
 */
#pragma once
#include "engine/Routine.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/PointerEvent.h"

namespace engine {

// Listeners run in order of adding. One may remove itself or others, or destroy the widget.
template <class... A>
class Listeners {
public:
    using Call = std::function<void(A...)>;
    int add(Call call) {
        // Ids start at 1 and aren't used again after a removal, so an old id can't hit a newer
        // listener. The shared pointer lets a running call outlive its entry.
        calls_.push_back({++last_, std::make_shared<Call>(std::move(call)), false});
        return last_;
    }
    int addKept(Call call) { // set in the template: `removeAll` spares it
        int id = add(std::move(call));
        // `add` has just put the new entry at the end, so `back` is the right one.
        calls_.back().kept = true;
        return id;
    }
    void remove(int id) {
        // An id that isn't there changes nothing.
        std::erase_if(calls_, [&](const Entry& e) { return e.id == id; });
    }
    void removeAll() {
        std::erase_if(calls_, [](const Entry& e) { return !e.kept; });
    }
    // Walks a copy of the list, so listeners may change the real one. If the first of 1, 2 and 3
    // removes 2 and adds 4, then 2 is skipped, 3 runs, and 4 waits for the next call.
    void operator()(A... arguments) {
        // This copy of the pointer outlives the object and can still be read after a listener has
        // destroyed it.
        auto life = life_;
        for (const Entry& entry : std::vector<Entry>(calls_)) {
            if (std::none_of(calls_.begin(), calls_.end(), [&](const Entry& e) { return e.id == entry.id; })) continue;
            (*entry.call)(arguments...);
            // Must come before the next turn of the loop, which reads `calls_` of an object that
            // may be gone.
            if (!*life) return;
        }
    }

    Listeners() = default;
    Listeners(const Listeners&) : Listeners() {} // a copy of a widget starts without any
    // The target keeps the listeners it already has; nothing is taken over.
    Listeners& operator=(const Listeners&) { return *this; }
    ~Listeners() { *life_ = false; }

private:
    struct Entry {
        int id;
        std::shared_ptr<Call> call;
        bool kept;
    };
    std::vector<Entry> calls_;
    // Kept on the heap, so that a running call can see the end of its own list. Each list makes
    // its own flag, copies included.
    std::shared_ptr<bool> life_ = std::make_shared<bool>(true);
    int last_ = 0;
};

// Base of all that is pressed. Pointer events reach it also while it isn't interactable: the widget decides.
class Selectable : public Component,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public SelectHandler,
                   public DeselectHandler,
                   public MoveHandler {
public:
    // `transition` uses these numbers as indexes into its table of tints, so a new state needs a
    // tint at the same place.
    enum class State { Normal, Highlighted, Pressed, Disabled };
    enum class Look { None, ColourTint };

    bool isInteractable() const { return interactable_ && groupsAllow(); } // with the consent of the groups above
    bool interactableFlag() const { return interactable_; }
    void setInteractable(bool on);
    bool isPressed() const { return isDown_ && isInside_; } // down and still inside
    // Selection counts as well as the pointer, so a widget reached by keys is highlighted too.
    bool isHighlighted() const { return isInside_ || isSelected_; }
    State state() const;
    Graphic* targetGraphic() const; // without one of its own, that of its object

    struct Colours {
        Colour normal{1, 1, 1, 1}, highlighted{0.96f, 0.96f, 0.96f, 1}, pressed{0.78f, 0.78f, 0.78f, 1},
            disabled{0.78f, 0.78f, 0.78f, 0.5f};
        void fields(Fields& f);
    };
    void setLook(Look look);
    void setColours(const Colours& colours);

    void pointerEnter(PointerEvent& event) override;
    void pointerExit(PointerEvent& event) override;
    void pointerDown(PointerEvent& event) override;
    void pointerUp(PointerEvent& event) override;
    void select(PointerEvent& event) override;
    void deselect(PointerEvent& event) override;
    void move(MoveEvent& event) override;
    // Asks the event system for the selection; the overload with an event is the handler that sets
    // the flag. Without a current system nothing happens.
    void select(); // makes it the selected one
    // Unlike `pointerUp`, it also forgets that the pointer is inside, and it tints without a fade.
    virtual void dropPress();

    void enabled() override;
    void disabled() override;
    void parentChanged() override;
    void animationApplied() override;
    void fields(Fields& f) override;
    void groupsChanged(); // a canvas group above has changed

protected:
    // `refreshState` calls it for an active, enabled widget only, but `enabled` and `disabled`
    // call it directly. An override must therefore cope with a widget that is just being switched
    // off.
    virtual void transition(State state, bool instant);
    void refreshState(bool instant = false);

private:
    bool groupsAllow() const;
    Routine fadeTint(Ref<CanvasRenderer> of, Colour to);

    Ref<Graphic> targetGraphic_;
    // Holds the one fade that may run; `transition` stops it before it sets or starts another
    // tint.
    Run fading_;
    Colours colours_;
    Look look_ = Look::ColourTint;
    // Only `interactable_` is listed in `fields`. The other three describe the moment and are
    // cleared whenever the widget is enabled or disabled.
    bool interactable_ = true, isDown_ = false, isInside_ = false, isSelected_ = false;
};
ENUM_NAMES(Selectable::Look, {"None", 0}, {"ColourTint", 1})

class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    Listeners<> onClick;

    void pointerClick(PointerEvent& event) override;
    void submit(PointerEvent& event) override;
    // Click and submit both end here, so an override catches either.
    virtual void press(); // as a click does, when it is active and interactable
};

class Toggle : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    Listeners<bool> onChanged; // also for changes by code

    bool isOn() const { return isOn_; }
    void setOn(bool on);
    void pointerClick(PointerEvent& event) override;
    void submit(PointerEvent& event) override;
    void started() override;
    void fields(Fields& f) override;

private:
    void show();
    bool isOn_ = true;
    Ref<Graphic> graphic_;
};

// Left to right and bottom to top follow the anchors; the other two are mirrored when parts are
// placed and when the pointer is read.
enum class BarDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
ENUM_NAMES(BarDirection, {"LeftToRight", 0}, {"RightToLeft", 1}, {"BottomToTop", 2}, {"TopToBottom", 3})

class Slider : public Selectable, public PotentialDragHandler, public DragHandler {
public:
    Listeners<float> onChanged; // also for changes by code; a listener may set the value again

    float value() const { return value_; }
    void setValue(float value); // clamped first
    float normalizedValue() const;
    void setNormalizedValue(float share);
    float minimum() const { return minValue_; }
    float maximum() const { return maxValue_; }
    void setRange(float minimum, float maximum); // may be equal
    void setMinimum(float minimum) { setRange(minimum, maxValue_); }
    void setMaximum(float maximum) { setRange(minValue_, maximum); }
    void setWholeNumbers(bool on);
    RectTransform* fillRect() const { return fillRect_; }
    RectTransform* handleRect() const { return handleRect_; }
    void setParts(RectTransform* fill, RectTransform* handle);

    void pointerDown(PointerEvent& event) override;
    void potentialDrag(PointerEvent& event) override;
    void drag(PointerEvent& event) override;
    void enabled() override;
    void animationApplied() override;
    void fields(Fields& f) override;

private:
    void place();
    void follow(PointerEvent& event);
    Ref<RectTransform> fillRect_, handleRect_;
    BarDirection direction_ = BarDirection::LeftToRight;
    // The minimum may lie above the maximum: the bar then runs downwards, and clamping sorts the
    // two first.
    float minValue_ = 0, maxValue_ = 1, value_ = 0;
    bool wholeNumbers_ = false;
    // Where the handle was taken, counted from its pivot in its own units. A press beside the
    // handle leaves it zero.
    Vector2 grip_;
};

class Scrollbar : public Selectable, public PotentialDragHandler, public DragHandler {
public:
    Listeners<float> onChanged;

    float value() const { return value_; } // 0 to 1
    void setValue(float value);
    float size() const { return size_; } // of the handle, as a share
    void setSize(float size);
    RectTransform* handleRect() const { return handleRect_; }

    void pointerDown(PointerEvent& event) override;
    void potentialDrag(PointerEvent& event) override;
    void drag(PointerEvent& event) override;
    void enabled() override;
    void fields(Fields& f) override;

private:
    void place();
    void follow(PointerEvent& event);
    Ref<RectTransform> handleRect_;
    BarDirection direction_ = BarDirection::LeftToRight;
    // `value_` is a share of the way that the handle leaves free, not of the whole bar: at size
    // 0.2 the handle's edge travels over 0.8.
    float value_ = 0, size_ = 0.2f;
    Vector2 grip_;
};

}
