/*
 * Splits the weapons into guns and swords over one base, which picks the table column by a
 * category fixed at construction. The gun class can put a charging clip in place of the requested
 * state; the sword class works with the receivers on its targets.
 */
#pragma once
#include "avatar/PartsSyncAnimController.h"

namespace Common::Avatar {

class AttachmentParts;
class WeaponAnimEventReceiver;

// What the table "avatar_weapon_sync_animation" says of a weapon.
class WeaponPartsSyncAnimController : public PartsSyncAnimController {
public:
    enum class Category { None, Long, Short, SPLong, SPShort };

protected:
    WeaponPartsSyncAnimController(Targets targets, Category category);
    SyncData getSyncDataCore() const override;
    const Category category_;
};

class LongWeaponPartsSyncAnimController : public WeaponPartsSyncAnimController {
public:
    LongWeaponPartsSyncAnimController(Targets targets, Category category)
        : WeaponPartsSyncAnimController(std::move(targets), category) {}
    LongWeaponPartsSyncAnimController(const AttachmentParts& part, Category category);
    void request(const std::string& avatarState, float transDuration, float fixedTime) override;
    void setCharging(bool flag);

private:
    // While this is true, request follows the states without playing them.
    bool isCharging_ = false;
};

class ShortWeaponPartsSyncAnimController : public WeaponPartsSyncAnimController {
public:
    ShortWeaponPartsSyncAnimController(Targets targets, Category category);
    ShortWeaponPartsSyncAnimController(const AttachmentParts& part, Category category);

protected:
    void triggerAnimChange() override; // a weapon that hangs elsewhere comes back

private:
    // Filled once, in the constructor; targets without a receiver have no entry.
    std::vector<engine::Ref<WeaponAnimEventReceiver>> receivers_;
};

}
