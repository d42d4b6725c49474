#pragma once
#include "engine/ClassInfo.h"
#include "engine/Fields.h"
#include "engine/Ref.h"

namespace engine {

class Object;
class Transform;
class Routine;
class Run;

// Part of a scene object. Defaults are member initialisers, never set in `created`: methods must work before, on
// templates and on parked copies.
//
// Hooks are public, so that the engine sees which ones a class brings. They run in this order: loaded, created,
// enabled, started (before the first update), updates …, disabled, destroyed.
class Component : public Target {
public:
    Object* object() const { return object_; }
    Transform* transform() const;
    const std::string& name() const; // the object's
    const ClassInfo& classInfo() const { return *class_; }

    bool isEnabled() const { return flags_ & Enabled; } // its own switch
    void setEnabled(bool on);
    bool isActiveAndEnabled() const;
    bool isHidden() const { return flags_ & Hidden; } // exempt from a service pause
    void setHidden(bool hidden) { flags_ = hidden ? flags_ | Hidden : flags_ & ~Hidden; }

    // Fields of the whole branch are filled; runs in a template as in every copy.
    virtual void loaded() {}
    virtual void created() {}
    virtual void enabled() {}
    virtual void started() {}
    virtual void eachFixedUpdate() {}
    virtual void eachUpdate() {}
    virtual void eachLateUpdate() {}
    virtual void immediateGui() {} // at least once a frame, also at time scale 0
    virtual void disabled() {}
    virtual void destroyed() {} // only if `created` has run
    virtual void parentChanged() {}
    virtual void childrenChanged() {}
    virtual void animationApplied() {} // an animator has written this component's fields
    virtual void appPause(bool) {}
    virtual void appFocus(bool) {}
    virtual void appQuit() {}

    virtual void fields(Fields&) {}

    // Runs the routine's first step inside the call. It goes on while the component is disabled, and ends when the
    // object is deactivated or destroyed. None starts on an inactive object: that is reported.
    Run start(Routine routine);
    void stopRoutines();

    // Of this object; see Object.
    template <class T>
    T* get() const;
    template <class T>
    T* getInChildren(bool inactiveToo = false) const;
    template <class T>
    T* getInParent(bool inactiveToo = false) const;

    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);

protected:
    Component();
    ~Component() override;

private:
    friend class Object;
    friend class World;
    friend class Scheduler;
    friend struct Copier;
    friend void destroyNow(Target*);
    friend void destroy(Target*);
    friend class Transform;
    enum Flag : uint32_t {
        Enabled = 1, // own switch
        On = 2,      // `enabled` has run
        Created = 4,
        Started = 8,
        Gone = 16, // destroyed, or in the middle of it
        HasRoutines = 32,
        Dying = 64,   // at the end of this frame
        Hidden = 128, // exempt from the service pause
        WaitsForStart = 256,
    };

    void attach(Object* object, const ClassInfo& type);

    Object* object_ = nullptr;
    const ClassInfo* class_ = nullptr;
    uint32_t flags_ = Enabled;
    int32_t slot_ = -1; // among those of its class on active objects
};
static_assert(sizeof(Component) <= 48);

}
