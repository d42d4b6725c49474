/*
 * Declares the mark for pieces that stay for a combo, and the controller that groups the pieces by
 * it. The mark's fields must be set before the controller is built, because that is when it reads
 * them.
 */
#pragma once
#include "avatar/OptionPartsSyncAnimController.h"
#include "avatar/WeaponPartsSyncAnimController.h"
#include "core/ComponentEx.h"

namespace engine {
class Material;
class Renderer;
}

namespace Common::Avatar {

// On a piece of a special attack's model that stays for the combo behind it.
class SPComboObject : public ComponentEx {
public:
    // Used as bits, so a further mode needs a free one, such as 4; All already covers the lowest
    // eight.
    enum class TargetMode : int { Melee = 1, Shot = 2, All = 255 };

    TargetMode Mode() const { return mode_; }
    bool IsWeapon() const { return isWeapon_; }
    const std::vector<engine::Ref<engine::Renderer>>& AllRenderers() const { return allRenderers_; }
    // Not const, since the first call fills allMaterials_. The reference points into this object
    // and must not outlive it.
    const std::vector<engine::Ref<engine::Material>>& AllMaterials();
    static std::vector<engine::Ref<engine::Renderer>> getAllRenderer(const AttachmentParts& spParts);
    static std::vector<engine::Ref<engine::Material>> getAllMaterial(const AttachmentParts& spParts);

    void loaded() override;
    void fields(engine::Fields& f) override;

private:
    TargetMode mode_ = TargetMode::Melee;
    bool isWeapon_ = true, isListed_ = false;
    std::vector<engine::Ref<engine::Renderer>> allRenderers_;
    std::vector<engine::Ref<engine::Material>> allMaterials_;
};
ENUM_NAMES(SPComboObject::TargetMode, {"Melee", 1}, {"Shot", 2}, {"All", 255})

// All such pieces of one model: weapons for either combo, and the rest.
class SpPartsSyncAnimController {
public:
    using TargetMode = SPComboObject::TargetMode;

    explicit SpPartsSyncAnimController(const AttachmentParts& part);
    void setActiveAll(bool active);
    void setActive(TargetMode mode, bool isWeapon, bool active);
    void request(const std::string& avatarState, float transDuration, float fixedTime);
    void clearCache();

private:
    // A piece of mode All is a target of both weapon controllers, so the later of two calls
    // decides its state.
    ShortWeaponPartsSyncAnimController meleeWepPartsMng_;
    LongWeaponPartsSyncAnimController shotWepPartsMng_;
    OptionPartsSyncAnimController optPartsMng_;
};

}
