/*
 * Keeps the options by which a model is built, as two bit masks, two modes and some switches. They
 * are written by setup and setLoadTarget and only read through the getters, so a builder can ask
 * one object about meshes, parts and animation alike.
 */
#pragma once
#include "avatar/ModelMode.h"
#include <string>

namespace Common::Avatar {

// How a model is built for one place in the game: which meshes show, what is loaded, how she is moved and shaded.
class AvatarSetting {
public:
    // Bits for meshMode_; 7 is all three. A bit that is missing means the mesh of battle.
    enum BodyMeshMode : int { IsBodyHome = 1, IsHairHome = 2, IsFaceHome = 4 };
    // One bit for each kind of part, so that they can be joined in one mask.
    enum LoadPartsMode : int {
        Arm = 1,
        Leg = 2,
        ArmOpt = 4,
        LegOpt = 8,
        ArmVer = 16,
        LegVer = 32,
        LongWep = 64,
        ShortWep = 128,
        Sp = 256,
        Accessory = 512
    };
    enum class AnimationMode { Battle, Organization, Home, Custom_Home };
    enum class AccessoryMode { Battle, Organization, Home };

    static AvatarSetting create(AvatarModelMode mode);
    void setup(AvatarModelMode mode); // an invalid one changes nothing

    // The members have no defaults, so a caller has to fill in each of them.
    struct LoadTarget {
        bool arm, leg, armOption, legOption, armVernier, legVernier, longWeapon, shortWeapon, spAttack, accessory;
    };
    void setLoadTarget(const LoadTarget& target);

    bool isLoad(int parts) const { return loadPartsMode_ & parts; } // any of these flags
    bool isHomeMesh(int meshes) const { return meshMode_ & meshes; }
    AnimationMode AnimMode() const { return animMode_; }
    AccessoryMode AcsMode() const { return acsMode_; }
    bool IsHumanoid() const { return isHumanoid_; }
    bool EnablePhisycs() const { return enablePhysics_; }
    bool EnableShadow() const { return enableShadow_; }
    bool EnableAutoWink() const { return enableAutoWink_; }
    const std::string& ShaderPrefix() const { return shaderPrefix_; } // "Battle", "Home", …
    bool IsDisableMeshUnload() const { return isDisableMeshUnload_; }

private:
    // With zeros no part is loaded and no mesh is home's; this remains if setup is given a mode it
    // has no case for.
    int meshMode_ = 0, loadPartsMode_ = 0;
    AnimationMode animMode_ = AnimationMode::Battle;
    AccessoryMode acsMode_ = AccessoryMode::Battle;
    bool isHumanoid_ = false, enablePhysics_ = false, enableShadow_ = false, enableAutoWink_ = false;
    std::string shaderPrefix_;
    bool isDisableMeshUnload_ = false;
};

}
