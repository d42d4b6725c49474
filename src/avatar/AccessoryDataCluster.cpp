/*
 * Switches an accessory's animators and home-only nodes by the mode in AvatarSetting: animators
 * run outside Organization, home-only nodes show in Home alone. loaded() fills the two lists that
 * setMode() goes through.
 */
#include "avatar/AccessoryDataCluster.h"
#include "avatar/AvatarSetting.h"
#include "engine/animation/Animator.h"

COMPONENT(Common::Avatar::AccessoryDataCluster)

namespace Common::Avatar {

void AccessoryDataCluster::fields(engine::Fields& f) {
    f("homeOnlyObjs_", homeOnlyObjs_);
    f("anims_", anims_);
}
void AccessoryDataCluster::loaded() {
    // A list that already has entries is kept; only an empty one is collected from the object's
    // tree.
    if (anims_.empty())
        for (engine::Animator* animator : object()->getAllInChildren<engine::Animator>(true))
            anims_.emplace_back(animator);
    if (homeOnlyObjs_.empty())
        object()->visit(true, [this](engine::Object& node) {
            if (node.name().ends_with("_only_hom")) homeOnlyObjs_.emplace_back(&node);
            return false;
        });
}

void AccessoryDataCluster::setMode(const AvatarSetting& setting) {
    using Mode = AvatarSetting::AccessoryMode;
    for (engine::Animator* animator : anims_)
        if (animator) animator->setEnabled(setting.AcsMode() != Mode::Organization);
    for (engine::Object* object : homeOnlyObjs_)
        if (object) object->setActive(setting.AcsMode() == Mode::Home);
}

}
