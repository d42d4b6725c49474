/*
 * Declares the component through which a unit's figure is driven: its motions, weapons, option
 * parts, trails and glow. A requested motion or speed is stored and carried out by update(),
 * whereas calls for weapons and parts go straight to the provider. Provider, glows and blink
 * controls are there once the load has succeeded. Before that, calls for the figure are passed
 * over, but the weapon mode is remembered and shown on arrival.
 */
#pragma once
#include "battle/control/StopDisposable.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "math/SmoothLinedSampler.h"
#include <map>

class ObjId;
class UnitBase;
class UnitGearBlinkCtrl;
class UnitShiningCtrl;
class UnitTransAmCtrl;
enum class CutType : int;
namespace Common::Avatar {
class AvatarBuilder;
class MirelAvatarProvider;
}
namespace UnitCtrl::Skill {
class JustCounts;
}
namespace UserData {
class Unit;
}
namespace engine {
class Animator;
}

// None hides all weapons. SpCombo and SpAltShot show the same models and differ just in the
// remembered mode.
enum class AvatarWeaponMode : int { None, Long, Short, SpCombo, SpAltShot };
enum class AvatarEquipType : int { WeaponL, WeaponR, Arm, Leg };
// The number of each value is part of the node names that collectNodes() looks for, so renumbering
// would lose the trails.
enum class VernierTrailType : int { Normal, ExcludeStageResult };

// A character's figure. Others ask for motions; the last one asked for in a frame is played.
class UnitAvatarCtrl : public ComponentEx {
public:
    using WeaponMode = AvatarWeaponMode;
    using EquipType = AvatarEquipType;
    using VernierTrailType = ::VernierTrailType;
    using Provider = Common::Avatar::MirelAvatarProvider;

    UnitAvatarCtrl();
    ~UnitAvatarCtrl() override;
    // Calls back when the figure is there, or with false when there is none.
    void setup(std::shared_ptr<UserData::Unit> playerSetting, const ObjId& id, std::function<void(bool)> callback);
    // Can be called repeatedly and before setup(); destroyed() calls it too.
    void disposeBuilder();
    Common::Avatar::AvatarBuilder* getBuilder() const { return builder_.get(); }
    Provider* getProvider() const { return provider_; } // null before
    engine::Object* getAvatarObj() const { return avatarObj_; }
    engine::Object* avatarObj() const { return avatarObj_; }
    void setActiveAvatarObj(bool active);
    // Null without a figure, so check the result.
    engine::Transform* getCollectNode(const std::string& nodeName) const;

    // --- motions

    struct AnimRequest {
        std::string id;
        // Wins over fade: with both set, the motion starts without a transition.
        bool force = false; // also where it plays already
        bool fade = false;
        float fadeTime = 0.2f;
        // Stays in effect until a request without it is played or resetSkillAnimSetting() is
        // called.
        bool isSkill = false; // hides the weapons
    };
    // There is no queue: a second request before the next update replaces the first, with all its
    // settings.
    void requestAnim(AnimRequest request) { request_ = std::move(request); }
    void requestAnimDirect(AnimRequest request);
    // Withdraws what has not been played yet; the running motion goes on.
    void resetRequestAnim() { request_ = {}; }
    void resetSkillAnimSetting();
    void setMoveMotion();
    // Lasts until it is changed or reset, and a hit stop covers it for a while without clearing
    // it.
    void requestAnimSpeed(float speed) { requestAnimSpeed_ = speed; }
    void resetAnimSpeed();
    // A new call replaces the running hit stop, even a longer one, and the next motion that is
    // played ends it.
    void requestHitStop(float sec, float speed);
    void abortHitStop();
    // Can end slightly below 0, as 0.01 less a frame of 0.016 gives -0.006. Compare with > 0, not
    // with 0 itself.
    float getHitStopSecond() const { return hitStopSec_; }
    void requestFinishSpComboAnim();
    void abortFinishSpComboAnim();
    void requestFinishSpModeAnim(const std::string& animId, float freezeTime, float invincibleTime);
    void abortFinishModeAnim();
    bool IsExecFinishSpCombo() const { return execFinishSpCombo_; }
    bool IsExecFinishSpMode() const { return execFinishSpMode_; }
    // May also end a little below 0; IsExecFinishSpMode() tells whether the freeze goes on.
    float FinishSpModeTimeRest() const { return finishSpModeFreezeTime_; }
    void enableAltShotMode(bool enable);
    void setVernierAnim(std::string_view state); // of her thrusters
    void resetBlendParams();
    // Starts the full time again if she is already shaking.
    void activeShake() { shakeTime_ = shakeTimeMax_; }
    void resetShake() { shakeTime_ = 0; }

    // Asks about the motion last played or faded to, so it is false until a fade to it is
    // complete.
    bool isAnimEnd(float limit = 1) const { return isAnimEnd(currentMotionId_, limit); }
    bool isAnimEnd(const std::string& motionId, float limit) const;
    bool isAnimEndCurrentState(float limit) const;
    bool isLooping() const; // it has no end
    float getAnimTime() const { return getAnimTime(currentMotionId_); }
    float getAnimTime(const std::string& motionId) const;
    float getAnimTimeCurrentState() const;
    float getAttackAnimScale() const;
    const std::string& getCurrentMotionId() const { return currentMotionId_; }
    // Without the time scale: it stays 1 in a pause. A hit stop does show in it.
    float CurrentAnimSpeed() const { return currentAnimSpeed_; }
    bool IsSkillAnim() const { return isExecSkillAnim_; }

    // --- weapons and parts

    void changeWeaponMode(WeaponMode weaponMode, bool initialize);
    // May be ahead of what is seen, as it can be set before the figure is there.
    WeaponMode getCurrentWeaponMode() const { return weaponMode_; }
    void setActiveLongWeapon(bool active);
    void setActiveShortWeapon(bool active);
    void setActiveSpComboWeapon(bool active);
    void setActiveSpComboParts(bool active);
    void setActiveSpComboAll(bool active);
    void weaponOpenRequest();
    void weaponCloseRequest();
    void playShortWeaponAnim(const std::string&) {}
    void setActiveEquipNode(EquipType type, bool active);
    void setActiveEquipNodes(bool active);
    void setEquipScale(EquipType type, float scale);
    void setEquipScale(float scale);
    void resetEquipScale() { setEquipScale(1); }
    void setCenterScale(float scale);
    void resetCenterScale() { setCenterScale(1); }
    void changeArmOptionParts(int state);
    void changeLegOptionParts(int state);
    void resetOptionPartsState();
    // Made in the constructor, so the reference is good before setup() as well.
    UnitCtrl::Skill::JustCounts& ArmOptionPartsStateChecker() { return *armOptionPartsStateChecker_; }
    UnitCtrl::Skill::JustCounts& LegOptionPartsStateChecker() { return *legOptionPartsStateChecker_; }
    void activateSpSkill(bool active);

    // --- trails and glow

    void setEnableVernierTrail(CutType cutType, bool enable);
    void enableVernierTrail(CutType cutType);
    void disableVernierTrail();
    void setEnableVernierTrail(const std::vector<VernierTrailType>& types, bool enable);
    void resetVernierTrail();
    // The handle ends the glow early; the overload with an interval takes none.
    engine::Stream<engine::Unit> playShining(engine::Colour colour, StopHandle stop);
    engine::Stream<engine::Unit> playShining(engine::Colour colour, float interval);
    engine::Stream<engine::Unit> playShiningSpModel(engine::Colour colour, StopHandle stop);
    engine::Stream<engine::Unit> playShiningSpModel(engine::Colour colour, float interval);
    engine::Stream<engine::Unit> playShiningSpCombo(engine::Colour colour, StopHandle stop);
    // Null until take() has run, and replaced when another figure is taken.
    std::shared_ptr<UnitGearBlinkCtrl> BodyBlinkCtrl, ArmBlinkCtrl, LegBlinkCtrl;

    void update();

    void loaded() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

    bool EnableUpdate = true; // off: only what is asked for
    float offsetHeight = -1;  // of the figure's feet, below the unit
    // Asks for the reset in the next update with running time, which clears the flag again.
    bool IsResetOptionPartsNextUpdate = false;
    int ArmOptionPartsStateNumber = 0, LegOptionPartsStateNumber = 0;
    // Written by update() once the figure is there and the unit has an action control; until then
    // they keep their last value.
    engine::Reactive<bool> IsActiveSpCombo, IsActiveSpAltShot;
    static constexpr engine::Colour DefaultOutLineColor{0.6f, 0.6f, 0.6f, 1};

private:
    void updateAnim();
    void updateAnimChange();
    void updateAnimSpeed();
    void updateBlendParams();
    void updateOffset();
    void updateWeaponAnim();
    void updateOptionParts();
    void play(const std::string& state, bool force);
    void fade(const std::string& state, float time);
    bool beginFinish(const std::string& animId, float freezeTime, float invincibleTime);
    void take(engine::Object* avatar);
    engine::Vector2 calcBlendVector() const;
    void collectNodes();

    engine::Ref<UnitBase> parentUnit_;
    std::shared_ptr<Common::Avatar::AvatarBuilder> builder_;
    engine::Ref<Provider> provider_;
    engine::Ref<engine::Object> avatarObj_;
    engine::Ref<engine::Object> pool_; // of light at her feet
    engine::Ref<engine::Animator> animator_;
    // Set near the end of take(), when animator, provider and glows are in place; the motion code
    // relies on that.
    bool isSetup_ = false;
    float fadeTime_ = 0.2f, outlineWidth_ = 2;
    float shakeTime_ = 0, shakeTimeMax_ = 0.125f, shakeScale_ = 0.025f;
    // Together with currentAnimSpeed_ this is what the provider was last told, so both are updated
    // after each comparison.
    float prevTimeScale_ = 1;
    AnimRequest request_;
    float requestAnimSpeed_ = 1, currentAnimSpeed_ = 1;
    // Set as soon as a motion is asked of the provider, so during a fade it is ahead of the
    // animator's current state.
    std::string currentMotionId_;
    bool isExecSkillAnim_ = false;
    float hitStopSec_ = 0, hitStopSpeed_ = 0;
    bool execFinishSpCombo_ = false, execFinishSpMode_ = false;
    // The default is copied into the running timer at each request, because the countdown uses the
    // timer up.
    float finishSpComboFreezeTime_ = 0, finishSpComboInvTime_ = 0.2f, defaultFinishSpComboFreezeTime_ = 0.2f;
    float finishSpModeFreezeTime_ = 0;
    // Three samples smooth the direction and five the strength, so she turns sooner than she
    // changes pace.
    PMath::SmoothLinedSamplerOf<engine::Vector2> blendVectorSample_{3}; // of the last frames
    PMath::SmoothLinedSamplerOf<float> blendScaleSample_{5};

    // Holds the nodes, not the trails; those are searched below them at each switch.
    std::map<VernierTrailType, std::vector<engine::Ref<engine::Object>>> vernierNodeList_;
    std::map<EquipType, engine::Ref<engine::Transform>> equipList_;
    std::shared_ptr<UnitShiningCtrl> unitShiningCtrl_, spModelShiningCtrl_;
    std::shared_ptr<UnitTransAmCtrl> spComboShiningCtrl_;
    std::shared_ptr<UnitCtrl::Skill::JustCounts> armOptionPartsStateChecker_, legOptionPartsStateChecker_;
    // Counts only while a weapon is open and a close is requested.
    float weaponCloseDelay_ = 0;
    bool weaponOpen_ = false, weaponCloseRequest_ = false;
    WeaponMode weaponMode_ = WeaponMode::None;
};
