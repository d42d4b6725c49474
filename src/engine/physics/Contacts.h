#pragma once
#include "engine/Math.h"
#include "engine/Object.h"
#include <span>

namespace engine {

class Collider;

struct RayHit {
    Vector3 point;
    float distance = 0;
    Collider* collider = nullptr;
};

// One point of a contact between two solid colliders, as the receiver sees it.
struct Contact {
    Vector3 position, normal; // of length 1, towards the receiver
    Collider* own = nullptr;
    Collider* other = nullptr;
};

// Components that want to know what their collider or body touches. Each touch calls both sides once a frame, begin
// once for each entry, also where a component is disabled. The other one may have been destroyed by its own call.
struct TouchListener {
    virtual void triggerBegins(Collider&) {}
    virtual void triggerStays(Collider&) {}
    virtual void contactBegins(const Contact&) {}
    virtual void contactStays(const Contact&) {}

protected:
    ~TouchListener() = default;
};

// Rays and sweeps. They see every position that was written before, and triggers too. A ray that starts inside of a
// collider misses it; a sweep finds it at distance 0.
struct Contacts {
    // The number of hits, in no order. What doesn't fit is dropped.
    static int cast(Vector3 from, Vector3 direction, float length, LayerMask layers, std::span<RayHit> hits);
    static bool nearest(Vector3 from, Vector3 direction, float length, LayerMask layers, RayHit& hit);
    static std::vector<RayHit> sweep(Vector3 from, float radius, Vector3 direction, float length, LayerMask layers);

    static void pass(); // once a frame, by the frame loop

private:
    static void refresh();
    static void tell(Collider& own, Object* body, Collider& other, bool begins, const struct ContactPoint* point);
};

}
