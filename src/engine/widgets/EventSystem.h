#pragma once
#include "engine/Object.h"
#include "engine/machine/Input.h"
#include "engine/widgets/PointerEvent.h"

namespace engine {

class BaseInputModule;

// Sends events to a component's object. Disabled components take none.
struct Events {
    // To all handlers of this one object; false when it has none.
    template <class H, class E, class A>
    static bool send(Object* target, void (H::*call)(E&), A& event) {
        return target && run(
                             target, [](Component& c) { return dynamic_cast<H*>(&c) != nullptr; },
                             [&](Component& c) { (dynamic_cast<H&>(c).*call)(event); });
    }
    // Up the hierarchy to the first object that takes it, which is returned.
    template <class H, class E, class A>
    static Object* sendUp(Object* from, void (H::*call)(E&), A& event) {
        for (Ref<Object> o = from; o; o = o->parent())
            if (send(o.get(), call, event)) return o;
        return nullptr;
    }
    // The nearest at or above that would take it.
    template <class H>
    static Object* handlerAt(Object* from) {
        for (Object* o = from; o; o = o->parent())
            if (has(o, [](Component& c) { return dynamic_cast<H*>(&c) != nullptr; })) return o;
        return nullptr;
    }

private:
    static bool run(Object* target, bool (*takes)(Component&), const std::function<void(Component&)>& call);
    static bool has(Object* target, bool (*takes)(Component&));
};

// Turns input into events for the widgets. There is one current event system, or none.
class EventSystem : public Component {
public:
    static constexpr int UpdateOrder = -1000;
    static EventSystem* current(); // found while blocked, too

    // While one lives, this event system hits nothing and reads no input. A caller holds one at most.
    class Block {
    public:
        Block() = default;
        explicit Block(EventSystem* system);
        Block(Block&& other) noexcept : system_(std::exchange(other.system_, nullptr)) {}
        Block& operator=(Block&& other) noexcept {
            std::swap(system_, other.system_);
            return *this;
        }
        ~Block() { release(); }
        void release();
        explicit operator bool() const { return system_ != nullptr; }

    private:
        Ref<EventSystem> system_;
    };
    Block block() { return Block(this); }
    bool isBlocked() const { return blocks_ > 0; }

    // Exits are sent, all pointers and the selection are forgotten. A finger that is down then enters objects but
    // presses nothing.
    virtual void reset();
    void enterAnew(); // exits are sent, and enters in the next frame; what is pressed stays so

    Object* selected() const { return selected_; }
    void setSelected(Object* object); // sends deselect and select
    BaseInputModule* module() const { return module_; }
    void modulesChanged();
    void dropPress(const Object& widget);

    // All hits under a point, topmost first, over all canvases. None while blocked.
    void hitAll(Vector2 screen, std::vector<Hit>& hits) const;
    Hit hitFirst(Vector2 screen) const;
    bool isOverUi(int pointer = -1) const; // that pointer has entered something
    bool navigates = true;                 // move, submit and cancel events
    float dragThreshold = 10;              // pixels

    void enabled() override;
    void disabled() override;
    void fields(Fields& f) override;
    static void processAll(); // once a frame, before the updates

private:
    void process();

    Ref<BaseInputModule> module_;
    Ref<Object> selected_;
    int blocks_ = 0;
    bool selecting_ = false;
};

// Reads one kind of input for the event system on its object. The first in component order that is supported and wants
// to be active runs, already in the frame in which it takes over.
class BaseInputModule : public Component {
public:
    virtual void process() = 0;
    virtual bool isSupported() { return true; }
    virtual bool wantsToBeActive() { return isActiveAndEnabled(); }
    virtual void deactivate() {}
    virtual void dropPress(const Object&) {} // the widget was switched off: its press ends without a click
    virtual void leaveAll() {}
    virtual bool isOverUi(int) const { return false; }
    EventSystem* eventSystem() const { return get<EventSystem>(); }

    void enabled() override;
    void disabled() override;
};

// Pointers in common: their data, presses, drags, enters and exits.
class PointerInputModule : public BaseInputModule {
public:
    // Outlives the step that runs: a handler may reset or destroy the module.
    using Pointer = std::shared_ptr<PointerEvent>;

    bool isOverUi(int id) const override;

protected:
    Pointer pointer(int id);
    void forget(int id) { pointers_.erase(id); }
    // Whether the pointer has moved, was pressed or released in this frame; hits what lies below.
    struct ButtonState {
        Pointer pointer;
        bool pressed = false, released = false;
        bool isHeld = false;
    };
    ButtonState touchState(const Touch& touch);
    ButtonState mouseState(int button);

    virtual void processPress(const Pointer& p, bool pressed, bool released);
    virtual void processMove(const Pointer& p);
    virtual void processDrag(const Pointer& p);
    void enterAndExit(const Pointer& p, Object* now); // leaves and enters whole chains of objects
    void clearSelection();                            // leaves everything, forgets all pointers
    bool sendUpdateToSelected();
    bool sendMoveToSelected();
    bool sendSubmitToSelected();
    void deselectIfChanged(Object* pressed);

    std::map<int, Pointer> pointers_;
    std::map<int, std::vector<Ref<Object>>> entered_;
    struct Click {
        Ref<Object> object;
        float time = 0;
        int count = 0;
    };
    std::map<int, Click> clicks_; // outlive the pointers: a second one soon after counts on

public:
    void deactivate() override { clearSelection(); }
    void dropPress(const Object& widget) override;
    void leaveAll() override;
    void disabled() override;

private:
    double moveAgain_ = 0;
};

// Mouse and keys. The mouse behaves like a finger: without a button held or the wheel turning it enters nothing, and
// each release leaves everything.
class MouseInputModule : public PointerInputModule {
public:
    bool forcedActive = false;
    bool isSupported() override { return forcedActive || Input::mousePresent(); }
    bool wantsToBeActive() override;
    void process() override;
    void fields(Fields& f) override;

protected:
    virtual void processMouse();
    void processMove(const Pointer& p) override;

private:
    bool wasScrolling_ = false;
};

class TouchInputModule : public PointerInputModule {
public:
    bool forcedActive = false;
    bool isSupported() override { return forcedActive || Input::touchSupported(); }
    bool wantsToBeActive() override;
    void process() override;
    void fields(Fields& f) override;

protected:
    void processPress(const Pointer& p, bool pressed, bool released) override;
};

}
