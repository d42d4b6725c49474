/*
 * Links the touchable parts of a character to her place and keeps them in step with her figure.
 * setInfo() marks the parts, switchCollider() picks the group that reacts, and eachUpdate()
 * follows her visibility and size.
 */
#include "screens/home/scene/TouchCollision.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"

namespace Scenario::Home {

COMPONENT(TouchCollision)
COMPONENT(TouchCollisionProvider)

void TouchCollision::fields(engine::Fields& f) { f("eventId_", eventId_); }

void TouchCollisionProvider::fields(engine::Fields& f) {
    f("baseObj_", baseObj_);
    f("homeTap_", homeTap_);
    f("homeSwitch_", homeSwitch_);
    f("dressTap_", dressTap_);
}
void TouchCollisionProvider::Collider::fields(engine::Fields& f) {
    f("objBase", objBase);
    f("collider", collider);
}

// The dresser parts are left out, so they carry no place.
void TouchCollisionProvider::setInfo(TouchCollision::Information info, const std::string& objName) {
    for (const Collider* group : {&homeTap_, &homeSwitch_})
        for (const auto& part : group->collider)
            if (part && (objName.empty() || part->name() == objName)) part->setup(info);
}

// At most one group is on; None matches no group and turns all off.
void TouchCollisionProvider::switchCollider(Type type) {
    const auto set = [type](const Collider& group, Type own) {
        if (group.objBase) group.objBase->setActive(type == own);
    };
    set(homeTap_, Type::HomeTap);
    set(homeSwitch_, Type::HomeSwitch);
    set(dressTap_, Type::DressTap);
}

void TouchCollisionProvider::eachUpdate() {
    // Held weakly, so the parts don't keep her alive; once she is gone, they are switched off.
    const auto builder = targetAvatar_.lock();
    auto* figure = builder ? builder->AvatarProvider() : nullptr;
    const bool isShown = figure && figure->Avatar() && figure->object()->isActiveInHierarchy();
    if (baseObj_ && baseObj_->isActive() != isShown) baseObj_->setActive(isShown);
    if (isShown) transform()->setLocalScale(figure->Avatar()->RootScale());
}

}
