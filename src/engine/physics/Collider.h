#pragma once
#include "engine/Bounds.h"
#include "engine/Component.h"
#include "engine/Stream.h"
#include "engine/physics/ContactWorld.h"
#include "engine/physics/Contacts.h"

namespace engine {

class RigidBody;

// A form in space that others touch and rays find. It scales with its object, and everything about it may change in
// every frame.
class Collider : public Component {
public:
    static constexpr bool Scripted = false;

    bool isTrigger = false;

    RigidBody* attachedBody() const;        // the nearest on its object or above
    Bounds bounds();                        // in the world
    Vector3 nearestOnBounds(Vector3 point); // inside, the point itself
    bool cast(Vector3 from, Vector3 direction, RayHit& hit, float length = __builtin_inff()); // against this one alone

    // The same as TouchListener tells.
    Stream<Collider*> onTriggerBegins() { return streams().triggerBegins.stream(); }
    Stream<Collider*> onTriggerStays() { return streams().triggerStays.stream(); }
    Stream<Contact> onContactBegins() { return streams().contactBegins.stream(); }

    void enabled() override;
    void disabled() override;
    void parentChanged() override { bodyKnown_ = 0; }
    void animationApplied() override { reshape(); }
    void fields(Fields& f) override;

protected:
    Collider();
    ~Collider() override;
    virtual ContactShape shape() const = 0; // in the world
    void reshape() { placeKnown_ = 0; }     // after what the form depends on has changed

private:
    friend struct Contacts;
    struct Streams {
        Subject<Collider*> triggerBegins, triggerStays;
        Subject<Contact> contactBegins;
    };
    Streams& streams();
    void refresh();

    std::unique_ptr<Streams> streams_;
    int handle_ = -1; // in the contact world, while it is on
    uint32_t placeKnown_ = 0;
    mutable uint32_t bodyKnown_ = 0;
    mutable Ref<RigidBody> body_;
};

}
