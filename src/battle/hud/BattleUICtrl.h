#pragma once
#include "battle/hud/UICombo.h"
#include "battle/hud/UIDropItems.h"
#include "battle/hud/UIFlipHorizontal.h"
#include "battle/hud/UIOptionParam.h"
#include "battle/hud/UIScore.h"
#include "battle/hud/UIStatusIconCtrl.h"
#include "battle/hud/UITextures.h"
#include "battle/hud/buttons/UIButtonCtrl.h"
#include "battle/hud/buttons/UISkillButton.h"
#include "battle/hud/buttons/UITargetChangeCtrl.h"
#include "battle/hud/party/UIHPBar.h"
#include "battle/hud/party/UIStaminaBar.h"
#include "battle/hud/party/UIUnitIcons.h"
#include "battle/hud/targets/BossStatus.h"
#include "battle/hud/targets/TargetArrowZone.h"
#include "battle/hud/targets/UIDamageCtrl.h"
#include "battle/hud/targets/UILockCtrl.h"
#include "engine/Curve.h"

namespace InputSystem {
class SystemButtonListener;
}

namespace Common::Fx::GlitchMonitor::OneShot {
class Handler;
}

namespace BattleSnapMode {
class Root;
}

namespace BattleUI {

class BGMInfoDisp;
class UICombatButton;
class UIInvActWarn;
class UITargetArrows;
class UITime;
namespace Builder {
class Body;
}
namespace CutIn {
class UICutInCtrl;
}
namespace Fx {
class BattleFxFader;
}
namespace Lock {
class UIVMediumStatus;
}

// The display over a battle. The battle pushes into it what has changed; it shows while the area is in action.
class BattleUICtrl : public ComponentEx {
public:
    static constexpr int UpdateOrder = 20; // after units and cameras, or cursors would trail behind
    static constexpr float SKILL_ICON_POPUP_TIME = 2.5f;
    using Callback = std::function<void()>;

    static BattleUICtrl* Instance() { return instance_g; } // null outside of battles
    static engine::Stream<engine::Unit> createBattleUI();
    static void removeBattleUI();
    void setup(Callback onFinish);
    void reset();   // before each area
    void restart(); // when the battle begins anew

    // --- its parts

    Lock::UILockCtrl* LockCtrl() { return &lockCtrl_; }
    BattleUI::BossStatus* BossStatus() const { return bossStatus_; }
    bool HasPlate() const; // of a boss or a core, below the clock
    Combo::UICombo* Combo() const { return combo_; }
    UIScore* Score() const { return score_; }
    UIHPBar* HpBar() const { return hpBar_; }
    UIStaminaBar* StBar() const { return stBar_; }
    UIButtonCtrl* ButtonCtrl() { return &btnCtrl_; }
    UIUnitIcons* UnitIcons() { return &unitIcons_; }
    UIStatusIconCtrl* StatusCtrl() const { return statusIconCtrl_; }
    UITextures* Textures() { return &textures_; }
    UIDropItems* DropItems() const { return dropItems_; }
    UICombatButton* CombatButton() const { return combatBtn_; }
    CutIn::UICutInCtrl* UICutInCtrl() const { return cutInCtrl_; }
    Fx::BattleFxFader* Fader() const { return fader_; }
    BattleSnapMode::Root* SnapModeRoot() const { return snapModeRoot_; }
    const UIOptionParam& OptionParam() const { return optionParam_; }
    using SkillButtons = std::vector<engine::Ref<UISkillButton>>;
    const SkillButtons& getSkillButtonList() const { return skillButtonList; }
    UISkillButton* getSkillButton(SkillType type) const;
    engine::RectTransform* getBgBottomRoot() const { return bgBottomRoot_; }
    engine::RectTransform* getImportantMessageRoot() const { return importantMessageRoot_; }

    // --- what it shows

    bool IsVisible() const { return isVisibleUI_; }
    void setTime(float seconds);
    void setTimeWarningActive(bool isActive);
    void setHeaderAlpha(float alpha);
    void setViewMode(bool isAssistMode);
    void showInvActWarn();
    void hideInvActWarn();
    void showBossStatus();
    void showVMediumStatus(VMediumCtrl* target);
    void playVMediumStatusDamage();
    void setDispBGMInfo(const std::string& musicId, float delay); // "": the area's own
    void playDanger(engine::Vector3 position);                    // somebody shoots from out of sight
    void playDamageGlitchFx(float strength);
    using DamageNumber = UIDamageCtrl::Emission;
    void emitDamageValue(const DamageNumber& hit) { damageCtrl_.emit(hit); }

    // From the middle of the display, in its units. z is the depth, below 0 behind the camera.
    static engine::Vector3 worldToCanvas(engine::Vector3 position);
    static engine::Vector2 RootSize();
    static float HeaderBottom(); // on the canvas: score, clock and a boss's plate lie above it

    // --- the player's characters, skills and targets

    void onPlayerChange(int nextPlayerId, int prevPlayerId);
    void setSwitchTarget(Callback callback);
    bool lookSideTarget(TargetArrowZone zone);
    bool isActiveArrows() const;
    void changePlayerTarget(UnitBase* player, TargetBase* target);
    void resetPlayerTarget() { lockCtrl_.resetMainLockCursor(); }
    void disableSkillButtons();
    void enableSkillButtons();
    bool enableSkillWindow(SkillType type) const;
    void playSkillWindow(SkillType type, bool isNotDemo);
    void stopSkillWindow();
    std::optional<engine::Colour> getSkillButtonColor(SkillType type) const;
    bool enableChangePlayer = false, enableTapToSearch = true;

    // --- pause

    void setEnablePauseButton(bool enable, bool isVisibleOnDisable);
    bool IsEnablePause() const;
    bool IsEscTapped() const;
    bool IsReturnTapped() const; // where Escape would be heard, too
    void pauseBattle() { requestPause(1); }
    void gotoSnapMode() { requestPause(2); }
    void resetPauseFlag() { hasPauseRequest_ = 0; }
    void resetOptionParam(); // the player may have changed them
    bool IsRunningPause = false;

    void eachUpdate() override;
    void appFocus(bool hasFocus) override { isLeft_ = !hasFocus; }
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void setupBattleUI();
    engine::Routine setupMain(Callback onFinish);
    void setVisible(bool isVisible);
    bool isToBeSeen() const;
    void keepSkillNames();
    void applyViewFlags();
    void applyCurrentSkills();
    bool isToWait() const;
    void requestPause(int request);
    void pause(bool directSnapMode);
    void onRemove();

    static inline engine::Ref<BattleUICtrl> instance_g;

    engine::Ref<engine::RectTransform> battleUIVisShifter_, importantMessageRoot_, bgBottomRoot_, temporaryTrans;
    engine::Ref<engine::Transform> productionTrans_;
    engine::Ref<Fx::BattleFxFader> fader_;
    engine::Ref<engine::CanvasGroup> headerCanvas_;
    engine::Ref<UIScore> score_;
    engine::Ref<UIHPBar> hpBar_;
    engine::Ref<UIStaminaBar> stBar_;
    engine::Ref<UITime> time_;
    engine::Ref<UICombatButton> combatBtn_;
    engine::Ref<UI::UIButtonEx> pauseBtn_, snapModeBtn_;
    SkillButtons skillButtonList; // by type
    UIUnitIcons unitIcons_;
    engine::Ref<UIStatusIconCtrl> statusIconCtrl_;
    engine::Ref<UIDropItems> dropItems_;
    engine::Ref<CutIn::UICutInCtrl> cutInCtrl_;
    engine::Ref<Combo::UICombo> combo_;
    UIDamageCtrl damageCtrl_;
    Lock::UILockCtrl lockCtrl_;
    UITargetChangeCtrl targetChangeCtrl_;
    UIFlipHorizontal leftHand_;
    engine::Ref<BattleUI::BossStatus> bossStatus_;
    engine::Ref<Lock::UIVMediumStatus> vMediumStatus_;
    engine::Ref<UITargetArrows> arrows_;
    engine::Ref<engine::Object> timeBase_, warningTime_;
    engine::Ref<UIInvActWarn> invActWarn_;
    engine::Ref<BGMInfoDisp> bgmInfo_;
    engine::Ref<Common::Fx::GlitchMonitor::OneShot::Handler> damageGlitch_;
    engine::Curve damageGlitchCurve_; // how strong it is for a hit
    engine::Ref<InputSystem::SystemButtonListener> buttonListener_;
    engine::Ref<Builder::Body> builder_;
    engine::Ref<BattleSnapMode::Root> snapModeRoot_;
    std::vector<engine::Ref<engine::Object>> simpleOffObjs_; // aids, one for each bit of the options

    UIButtonCtrl btnCtrl_;
    UITextures textures_;
    UIOptionParam optionParam_;
    std::vector<engine::Ref<UnitBase>> activeUnits_; // who has been the player's character since the beginning
    bool enablePause_ = true, isVisibleUI_ = true, hasSkillWindowRequest_ = false;
    bool isLeft_ = false;     // for another window, and no pause has come yet
    int hasPauseRequest_ = 0; // 1 a pause, 2 photo mode
};

}
