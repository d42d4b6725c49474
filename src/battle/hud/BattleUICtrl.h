#pragma once
#include "battle/hud/BossStatus.h"
#include "battle/hud/UIButtonCtrl.h"
#include "battle/hud/UICombo.h"
#include "battle/hud/UIDamageCtrl.h"
#include "battle/hud/UIDropItems.h"
#include "battle/hud/UIHPBar.h"
#include "battle/hud/UILockCtrl.h"
#include "battle/hud/UIScore.h"
#include "battle/hud/UISkillButton.h"
#include "battle/hud/UIStaminaBar.h"
#include "battle/hud/UIStatusIconCtrl.h"
#include "battle/hud/UITargetArrows.h"
#include "battle/hud/UITextures.h"
#include "battle/hud/UIUnitIcons.h"
#include "engine/Component.h"
#include "engine/Math.h"
#include <array>

namespace engine {
class RectTransform;
}

namespace BattleUI {

enum class ResistType : int;

// The display over a battle. Stand-in: nothing is to be seen.
class BattleUICtrl : public engine::Component {
public:
    static constexpr int UpdateOrder = 20;
    using Callback = std::function<void()>;

    static BattleUICtrl* Instance() { return instance_g; } // null outside of battles
    static engine::Stream<engine::Unit> createBattleUI();
    static void removeBattleUI();
    void setup(Callback onFinish) { onFinish(); }
    void reset() {}   // before each area
    void restart() {} // when the battle begins anew

    // --- its parts

    UILockCtrl* LockCtrl() { return &lockCtrl_; }
    BattleUI::BossStatus* BossStatus() { return &bossStatus_; }
    UICombo* Combo() { return &combo_; }
    UIScore* Score() { return &score_; }
    UIHPBar* HpBar() { return &hpBar_; }
    UIStaminaBar* StaminaBar() { return &staminaBar_; }
    UIButtonCtrl* ButtonCtrl() { return &buttonCtrl_; }
    UIUnitIcons* UnitIcons() { return &unitIcons_; }
    UIStatusIconCtrl* StatusCtrl() { return &statusCtrl_; }
    UITextures* Textures() { return &textures_; }
    UIDropItems* DropItems() { return &dropItems_; }
    std::array<UISkillButton, 3>& getSkillButtonList() { return skillButtons_; }
    engine::Object* UICutInCtrl() const { return object(); }
    engine::RectTransform* getBgBottomRoot() const { return nullptr; }
    engine::RectTransform* getImportantMessageRoot() const { return nullptr; }

    // --- what it shows

    void setTime(float) {}
    void setTimeWarningActive(bool) {}
    void setHeaderAlpha(float) {}
    void setViewMode(bool) {}
    void setEnablePauseButton(bool, bool) {}
    void showInvActWarn() {}
    void hideInvActWarn() {}
    void showBossStatus() {}
    void setDispBGMInfo(const std::string&, float) {}
    void playVMediumStatusDamage() {}
    void playDanger(engine::Vector3) {} // somebody shoots from out of sight
    void playDamageGlitchFx(float) {}
    struct DamageNumber {
        engine::Transform* node = nullptr;
        float value = 0;
        UIDamageType type{};
        ResistType resist{};
        uint32_t seed = 0;
        std::optional<uint8_t> attribute = {};
    };
    void emitDamageValue(const DamageNumber&) {}

    // --- the player's characters and targets

    void onPlayerChange(int, int) {}
    void setSwitchTarget(Callback) {}
    bool lookSideTarget(UITargetArrows::Zone zone) { // aims at somebody out of sight
        arrows_.updateTarget();
        return arrows_.onClick(zone);
    }
    void changePlayerTarget(UnitBase*, TargetBase*) {}
    void resetPlayerTarget() {}
    void setEnableSkillButtons(bool) {}
    bool isPressButton() const { return buttonCtrl_.isHoldedAnyButton(); }
    bool enableChangePlayer = true, enableTapToSearch = true;

    void created() override { instance_g = this; }

private:
    static inline engine::Ref<BattleUICtrl> instance_g;
    UILockCtrl lockCtrl_;
    BattleUI::BossStatus bossStatus_;
    UICombo combo_;
    UIScore score_;
    UIHPBar hpBar_;
    UIStaminaBar staminaBar_;
    UIButtonCtrl buttonCtrl_;
    UIUnitIcons unitIcons_;
    UIStatusIconCtrl statusCtrl_;
    UITextures textures_;
    UIDropItems dropItems_;
    UITargetArrows arrows_;
    std::array<UISkillButton, 3> skillButtons_;
};

}
