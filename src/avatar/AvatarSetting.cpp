/*
 * Turns a model mode into a full set of build options. setup picks one row of its switch, and a
 * single lambda writes all the fields from it, so nothing of an earlier mode remains.
 * setLoadTarget then replaces the choice of parts, and has to come after setup, which would
 * overwrite it.
 */
#include "avatar/AvatarSetting.h"

namespace Common::Avatar {

AvatarSetting AvatarSetting::create(AvatarModelMode mode) {
    AvatarSetting setting;
    setting.setup(mode);
    return setting;
}

void AvatarSetting::setup(AvatarModelMode mode) {
    // All ten load flags together: 1 + 2 + 4 up to 512.
    constexpr int All = 1023, Weapons = LongWep | ShortWep;
    const auto set = [this](int meshes, int parts, AnimationMode animations, AccessoryMode accessories,
                            const char* shaders) {
        meshMode_ = meshes;
        loadPartsMode_ = parts;
        animMode_ = animations;
        acsMode_ = accessories;
        // These four go together and hang on the accessory mode alone, so the Custom_Home modes
        // have them as well.
        isHumanoid_ = enablePhysics_ = enableShadow_ = enableAutoWink_ = accessories == AccessoryMode::Home;
        shaderPrefix_ = shaders;
        isDisableMeshUnload_ = accessories == AccessoryMode::Battle;
    };
    using Anim = AnimationMode;
    using Acs = AccessoryMode;
    switch (mode) {
    case AvatarModelMode::Battle: return set(0, All, Anim::Battle, Acs::Battle, "Battle");
    case AvatarModelMode::Home: return set(7, Accessory, Anim::Home, Acs::Home, "Home");
    case AvatarModelMode::Organization:
        // Everything but the verniers: 1023 - 16 - 32 = 975.
        return set(0, All & ~(ArmVer | LegVer), Anim::Organization, Acs::Organization, "Organization");
    case AvatarModelMode::NoAlpha_Home: return set(7, Accessory, Anim::Home, Acs::Home, "NoAlpha_Home");
    case AvatarModelMode::Custom_Home1:
        return set(IsHairHome | IsFaceHome, All & ~Sp, Anim::Custom_Home, Acs::Home, "Home");
    case AvatarModelMode::Custom_Home2: return set(7, Weapons | Accessory, Anim::Custom_Home, Acs::Home, "Home");
    case AvatarModelMode::Custom_Home3: return set(IsFaceHome, All & ~Sp, Anim::Custom_Home, Acs::Home, "Home");
    case AvatarModelMode::Custom_Home4:
        return set(IsBodyHome | IsFaceHome, Weapons | Accessory, Anim::Custom_Home, Acs::Home, "Home");
    default: return;
    }
}

void AvatarSetting::setLoadTarget(const LoadTarget& t) {
    // Each bool multiplies its flag, so arm and longWeapon alone give 1 + 64 = 65. Flags set
    // before are lost.
    loadPartsMode_ = t.arm * Arm | t.leg * Leg | t.armOption * ArmOpt | t.legOption * LegOpt | t.armVernier * ArmVer |
                     t.legVernier * LegVer | t.longWeapon * LongWep | t.shortWeapon * ShortWep | t.spAttack * Sp |
                     t.accessory * Accessory;
    // Only the body's bit changes: 7 becomes 6 with an arm or a leg, while hair and face stay as
    // they were.
    meshMode_ = t.arm || t.leg ? meshMode_ & ~IsBodyHome : meshMode_ | IsBodyHome; // gear goes with the battle's body
}

}
