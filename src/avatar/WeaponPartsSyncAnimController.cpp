/*
 * Translates the avatar's animation states into a weapon's own, by the table column of its
 * category, and plays them on the weapon. Guns follow the requested state but hold its clip back
 * while they charge; swords keep the receivers found on their targets and call their weapons home
 * through them on triggerAnimChange.
 */
#include "avatar/WeaponPartsSyncAnimController.h"
#include "avatar/AttachmentParts.h"
#include "avatar/WeaponAnimEventReceiver.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "tables/avatar/Avatar_Weapon_Sync_AnimationTableAccessor.h"

namespace Common::Avatar {

using Weapon = WeaponPartsSyncAnimController;

Weapon::WeaponPartsSyncAnimController(Targets targets, Category category)
    : PartsSyncAnimController(std::move(targets)), category_(category) {
    // The category, which getSyncDataCore switches on, is set by now. From this constructor no
    // override of a derived class would be reached.
    Weapon::setupSyncData();
}

Weapon::SyncData Weapon::getSyncDataCore() const {
    const auto table = Singleton<Avatar_Weapon_Sync_AnimationTableAccessor>::Instance();
    StateNames names;
    for (const std::string& state : table->Keys()) switch (category_) {
        case Category::Long: names[state] = table->getShotWeapon(state); break;
        case Category::Short: names[state] = table->getMeleeWeapon(state); break;
        case Category::SPLong: names[state] = table->getSpShotWeapon(state); break;
        case Category::SPShort: names[state] = table->getSpMeleeWeapon(state); break;
        // Without a category no names are gathered, and an empty map is converted.
        case Category::None: break;
        }
    return convertHashMap(names);
}

// --- guns

LongWeaponPartsSyncAnimController::LongWeaponPartsSyncAnimController(const AttachmentParts& part, Category category)
    : LongWeaponPartsSyncAnimController(part.ChildrenTemplate(), category) {}

void LongWeaponPartsSyncAnimController::request(const std::string& avatarState, float transDuration, float fixedTime) {
    // The request goes on even while charging, so that setCharging(false) plays the state that is
    // current by then.
    requestSync(avatarState);
    if (!isCharging_) playAnimation(CurrentStateHash(), transDuration, fixedTime);
}
void LongWeaponPartsSyncAnimController::setCharging(bool flag) {
    // An unchanged flag ends here, so repeated calls don't start the clip again.
    if (std::exchange(isCharging_, flag) == flag) return;
    const engine::NameId charge = category_ == Category::Long ? engine::NameId("f02") : engine::NameId();
    playAnimation(flag ? charge : CurrentStateHash(), 0.2f, 0);
}

// --- swords

ShortWeaponPartsSyncAnimController::ShortWeaponPartsSyncAnimController(Targets targets, Category category)
    : WeaponPartsSyncAnimController(std::move(targets), category) {
    for (engine::Transform* target : targetTranses_)
        if (auto* receiver = target ? target->get<WeaponAnimEventReceiver>() : nullptr) {
            receiver->setup();
            receivers_.emplace_back(receiver);
        }
}
ShortWeaponPartsSyncAnimController::ShortWeaponPartsSyncAnimController(const AttachmentParts& part, Category category)
    : ShortWeaponPartsSyncAnimController(part.ChildrenTemplate(), category) {}

void ShortWeaponPartsSyncAnimController::triggerAnimChange() {
    // A weapon that is at home stays untouched, since its receiver has no stored parent.
    for (WeaponAnimEventReceiver* receiver : receivers_)
        if (receiver) receiver->event_parentReturn();
}

}
