#include "engine/physics/Collider.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include <cmath>

namespace engine {

COMPONENT(RigidBody)
COMPONENT(SphereCollider)
COMPONENT(CapsuleCollider)
COMPONENT(BoxCollider)
COMPONENT(MeshCollider)

static World::System contactPass{Phase::Contacts, Contacts::pass};

// --- Bodies

static uint32_t bodyChanges = 1;

uint32_t RigidBody::changes() { return bodyChanges; }
void RigidBody::created() { ++bodyChanges; }
void RigidBody::destroyed() { ++bodyChanges; }
void RigidBody::fields(Fields& f) {
    f("useGravity", useGravity);
    f("isKinematic", isKinematic);
    f("constraints", constraints);
}

// --- The world of contacts

namespace {

struct Side {
    const char* from;
    std::initializer_list<std::string_view> to;
};
const Side meeting[] = {
    {"CommonBullet", {"Default", "CommonGimmick", "Player", "PlayerGimmick", "Enemy", "EnemyGimmick"}},
    {"PlayerBullet", {"Default", "CommonGimmick", "Enemy", "EnemyGimmick"}},
    {"EnemyBullet", {"Default", "CommonGimmick", "Player", "PlayerGimmick"}},
    {"PlayerPushBack", {"PushBack"}},
    {"Default", {"Default"}},
};

ContactWorld& world() {
    static ContactWorld world = [] {
        ContactWorld made;
        for (const Side& side : meeting)
            for (const std::string_view other : side.to)
                made.setMeeting(Layers::named(side.from), Layers::named(other), true);
        return made;
    }();
    return world;
}

std::vector<Collider*> colliders; // by handle

}

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::fields(Fields& f) { f("isTrigger", isTrigger); }

void Collider::enabled() {
    handle_ = world().add({});
    if (size_t(handle_) >= colliders.size()) colliders.resize(handle_ + 1);
    colliders[handle_] = this;
    placeKnown_ = bodyKnown_ = 0;
}

void Collider::disabled() {
    world().remove(handle_);
    colliders[handle_] = nullptr;
    handle_ = -1;
}

Collider::Streams& Collider::streams() {
    if (!streams_) streams_ = std::make_unique<Streams>();
    return *streams_;
}

RigidBody* Collider::attachedBody() const {
    if (bodyKnown_ != RigidBody::changes() || !bodyKnown_) {
        body_ = object()->getInParent<RigidBody>(true);
        bodyKnown_ = RigidBody::changes();
    }
    return body_;
}

void Collider::refresh() {
    ContactWorld::Entry& entry = world()[handle_];
    entry.layer = object()->layer();
    entry.solid = !isTrigger;
    const RigidBody* body = attachedBody();
    entry.body = body ? body->instanceId() : 0;
    if (const uint32_t place = transform()->version(); place != placeKnown_ || !placeKnown_) {
        placeKnown_ = place;
        entry.shape = shape();
    }
}

Bounds Collider::bounds() {
    const Extent extent = shape().bounds();
    return Bounds::between(extent.min, extent.max);
}

Vector3 Collider::nearestOnBounds(Vector3 point) {
    const Extent e = shape().bounds();
    return {std::clamp(point.x, e.min.x, e.max.x), std::clamp(point.y, e.min.y, e.max.y),
            std::clamp(point.z, e.min.z, e.max.z)};
}

bool Collider::cast(Vector3 from, Vector3 direction, RayHit& hit, float length) {
    const float distance = engine::cast(shape(), from, direction, length);
    if (distance < 0) return false;
    hit = {from + direction.normalized() * distance, distance, this};
    return true;
}

// --- Forms

void SphereCollider::fields(Fields& f) {
    Collider::fields(f);
    f("centre", centre_);
    f("radius", radius_);
}

ContactShape SphereCollider::shape() const {
    const Vector3 scale = transform()->scale();
    const float most = std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
    return ContactShape::sphere(transform()->pointToWorld(centre_), std::abs(radius_) * most);
}

void CapsuleCollider::fields(Fields& f) {
    Collider::fields(f);
    f("centre", centre_);
    f("radius", radius_);
    f("height", height_);
    f("axis", axis_);
}

ContactShape CapsuleCollider::shape() const {
    const int along = std::clamp(axis_, 0, 2);
    const Vector3 scale = transform()->scale();
    const float across = std::max(std::abs(scale[(along + 1) % 3]), std::abs(scale[(along + 2) % 3]));
    const float radius = std::abs(radius_) * across;
    const float half = std::max(std::abs(height_ * scale[along]) / 2 - radius, 0.f);
    Vector3 axis;
    axis[along] = half;
    const Vector3 middle = transform()->pointToWorld(centre_), reach = transform()->rotation() * axis;
    return ContactShape::capsule(middle - reach, middle + reach, radius);
}

void BoxCollider::fields(Fields& f) {
    Collider::fields(f);
    f("centre", centre_);
    f("size", size_);
}

ContactShape BoxCollider::shape() const {
    return ContactShape::box(transform()->pointToWorld(centre_), transform()->rotation(), size_ * transform()->scale());
}

void MeshCollider::fields(Fields& f) {
    Collider::fields(f);
    f("mesh", mesh_);
}

ContactShape MeshCollider::shape() const {
    if (mesh_ && (!triangles_ || version_ != mesh_->version())) {
        std::vector<Vector3> corners;
        for (const int index : mesh_->allTriangles()) corners.push_back(mesh_->positions()[size_t(index)]);
        triangles_ = std::make_shared<const std::vector<Vector3>>(std::move(corners));
        version_ = mesh_->version();
    }
    return ContactShape::mesh(mesh_ ? triangles_ : nullptr, transform()->toWorld());
}

// --- Rays

namespace {

std::vector<RayHit> found(Vector3 from, Vector3 direction, float length, LayerMask layers, float radius) {
    std::vector<ContactWorld::Hit> hits;
    world().cast(from, direction, length, uint32_t(layers.bits), hits, radius);
    std::vector<RayHit> out;
    for (const auto& hit : hits) out.push_back({hit.point, hit.distance, colliders[hit.handle]});
    return out;
}

}

void Contacts::refresh() {
    for (Collider* collider : colliders)
        if (collider) collider->refresh();
}

int Contacts::cast(Vector3 from, Vector3 direction, float length, LayerMask layers, std::span<RayHit> hits) {
    refresh();
    const auto all = found(from, direction, length, layers, 0);
    const size_t count = std::min(all.size(), hits.size());
    std::copy_n(all.begin(), count, hits.begin());
    return int(count);
}

bool Contacts::nearest(Vector3 from, Vector3 direction, float length, LayerMask layers, RayHit& hit) {
    refresh();
    const auto all = found(from, direction, length, layers, 0);
    const auto first = std::min_element(all.begin(), all.end(),
                                        [](const RayHit& a, const RayHit& b) { return a.distance < b.distance; });
    if (first == all.end()) return false;
    hit = *first;
    return true;
}

std::vector<RayHit> Contacts::sweep(Vector3 from, float radius, Vector3 direction, float length, LayerMask layers) {
    refresh();
    return found(from, direction, length, layers, std::max(radius, 1e-4f));
}

// --- Calls

namespace {

TouchListener* listener(Component* component) {
    // Most classes don't listen, and asking an object costs more than asking a table.
    static std::unordered_map<const ClassInfo*, bool> listens;
    const auto [known, fresh] = listens.try_emplace(&component->classInfo(), false);
    if (fresh) known->second = dynamic_cast<TouchListener*>(component);
    return known->second ? dynamic_cast<TouchListener*>(component) : nullptr;
}

}

void Contacts::tell(Collider& own, Object* body, Collider& other, bool begins, const ContactPoint* point) {
    const Contact contact = point ? Contact{point->position, point->normal, &own, &other} : Contact();
    const auto each = [&](Object* object) {
        static std::vector<Component*> all; // nobody is told while somebody is
        all = object->components();
        for (Component* component : all) {
            TouchListener* to = component->isDestroyed() ? nullptr : listener(component);
            if (!to) continue;
            guarded(component->classInfo().name, [&] {
                if (point)
                    begins ? to->contactBegins(contact) : to->contactStays(contact);
                else
                    begins ? to->triggerBegins(other) : to->triggerStays(other);
            });
        }
    };
    if (!own.isDestroyed()) each(own.object());
    if (body && body != own.object() && !body->isDestroyed()) each(body);
    if (!own.streams_ || own.isDestroyed()) return;
    Collider::Streams& streams = *own.streams_;
    if (!point)
        (begins ? streams.triggerBegins : streams.triggerStays).next(&other);
    else if (begins)
        streams.contactBegins.next(contact);
}

void Contacts::pass() {
    if (Time::timeScale() < 0.01f) return; // a paused battle must not go on hitting
    refresh();
    // All pairs first: the calls may switch, move and destroy what they like.
    struct Pair {
        Ref<Collider> a, b;
        Collider *memoryA, *memoryB;
        Ref<Object> bodyA, bodyB;
        bool begins, solid;
        ContactPoint point;
    };
    static std::vector<Pair> pairs; // for its memory
    const auto bodyOf = [](Collider* collider) {
        const RigidBody* body = collider->attachedBody();
        return body ? body->object() : nullptr;
    };
    for (const auto& pair : world().pass()) {
        Collider *a = colliders[pair.a], *b = colliders[pair.b];
        pairs.push_back({a, b, a, b, bodyOf(a), bodyOf(b), pair.begins, world()[pair.a].solid && world()[pair.b].solid,
                         pair.point});
    }
    for (const Pair& pair : pairs) {
        const ContactPoint toB = pair.point, toA{pair.point.position, -pair.point.normal};
        if (pair.a) tell(*pair.memoryA, pair.bodyA, *pair.memoryB, pair.begins, pair.solid ? &toA : nullptr);
        if (pair.b) tell(*pair.memoryB, pair.bodyB, *pair.memoryA, pair.begins, pair.solid ? &toB : nullptr);
    }
    pairs.clear();
}

}
