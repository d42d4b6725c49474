/*
 * Moves a weapon to another node of the avatar and back, gliding instead of jumping. The avatar
 * has to be found by setup before event_parentFree can look up a node; the first departure stores
 * the home parent and local place, which event_parentReturn uses up. Both events go through glide,
 * which stops the running process before it starts another.
 */
#include "avatar/WeaponAnimEventReceiver.h"
#include "avatar/MirelAvatar.h"
#include "engine/Time.h"
#include "engine/Transform.h"

COMPONENT(Common::Avatar::WeaponAnimEventReceiver)

namespace Common::Avatar {

using engine::Transform;

void WeaponAnimEventReceiver::fields(engine::Fields& f) {
    f.operation<&WeaponAnimEventReceiver::event_parentFree>("event_parentFree", this);
    f.operation<&WeaponAnimEventReceiver::event_parentReturn>("event_parentReturn", this);
}

void WeaponAnimEventReceiver::setup() { avatar_ = getInParent<MirelAvatar>(true); }

void WeaponAnimEventReceiver::event_parentFree(const std::string& nodeName) {
    Transform* node = avatar_ ? avatar_->getNode(nodeName) : nullptr;
    if (!node) return;
    // Only the first departure counts as home: a second one before the return would otherwise
    // store the foreign node.
    if (!parentCache_) {
        parentCache_ = transform()->parent();
        placeCache_ = {transform()->localPosition(), transform()->localScale(), transform()->localRotation()};
    }
    glide(node, {});
}
void WeaponAnimEventReceiver::event_parentReturn() {
    if (parentCache_) glide(std::exchange(parentCache_, nullptr), placeCache_);
}

void WeaponAnimEventReceiver::glide(Transform* parent, const Place& to) {
    constexpr float Seconds = 0.1f;
    transform()->setParent(parent);
    process_.stop();
    if (object()->isActiveInHierarchy())
        process_ = start(process(transform(), to, Seconds));
    else
        transform()->setLocal(to.position, to.rotation, to.scale);
}

engine::Routine WeaponAnimEventReceiver::process(engine::Ref<Transform> target, Place to, float duration) {
    const Place from{target->localPosition(), target->localScale(), target->localRotation()};
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += engine::Time::delta();
        // The last frame may overshoot, so the rate stops at 1: frames of 0.06 s give 0.6, then 1.
        const float rate = std::min(elapsed / duration, 1.f);
        target->setLocal(engine::lerp(from.position, to.position, rate), engine::lerp(from.rotation, to.rotation, rate),
                         engine::lerp(from.scale, to.scale, rate));
        co_await engine::nextFrame();
    }
}

}
