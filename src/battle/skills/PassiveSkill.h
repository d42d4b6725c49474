#pragma once
#include "battle/skills/SkillDetail.h"
#include "battle/skills/SkillTrigger.h"
#include "engine/Math.h"
#include "engine/Ref.h"
#include "net/realtime/ObjId.h"
#include <array>
#include <span>

namespace Common {
class EffectBody;
}

namespace UnitCtrl::Skill {

// Where a passive skill comes from.
enum class SkillAttachPlace : int {
    None,
    Chara,
    Arm,
    Leg,
    LongWep,
    ShortWep,
    UnitAction,
    Special,
    Active,
    System,
    FrontierBuff,
    StageBuff,
    Memoca,
    Memoca_Arm = Memoca,
    Memoca_Leg,
    Memoca_LongWep,
    Memoca_ShortWep
};
// When it may come on: as the battle begins, in any frame, as she attacks, as she is hit.
enum class SkillCheckTiming : uint32_t { Battle = 1, Always = 2, Attack = 4, Defense = 8, NonCheck = 0xFFFFFFFF };

// Details that come on together, and go together: when their time is over, when conditions say so, or from outside.
class PassiveSkill : public std::enable_shared_from_this<PassiveSkill> {
public:
    using AttachPlaceType = SkillAttachPlace;
    using CheckTiming = SkillCheckTiming;
    using IconCtrl = BattleUI::UIStatusIconCtrl;

    struct Source {
        base::Hash id;
        UnitBase* unit = nullptr;
        AttachPlaceType place{};
        float effectTime = -1; // -1: that of its row
        IconCtrl* iconCtrl = nullptr;
        uint8_t effectTarget = SkillTargetFlags::Self;
    };
    static std::shared_ptr<PassiveSkill> create(const Source& source);
    static std::shared_ptr<PassiveSkill> createForDetail(std::span<const base::Hash> detailIds, UnitBase* unit,
                                                         AttachPlaceType place, IconCtrl* iconCtrl);
    static void loadEffect(base::Hash passiveSkillId);
    static void loadEffect(const std::string& passiveSkillId) { loadEffect(base::hashName(passiveSkillId)); }

    PassiveSkill();
    ~PassiveSkill();

    // --- on and off

    void update(UnitBase* unit, CheckTiming timing);
    void updateDeactivate(UnitBase* unit); // of an active skill, which alone lets it come on
    void checkActivateCondition(UnitBase* unit, CheckTiming timing);
    void checkActivate(CheckTiming callTiming, UnitBase* unit);
    void checkDeactivate(UnitBase* unit);
    void breakEffect();
    void onRetryReset(CheckTiming spared); // NonCheck: none is spared
    void designateTimingBreakEffectTiming(CheckTiming spared);
    void resetUsageConditions() { activateCount_ = prevActivateCount_ = 0; }
    void setActiveSkillTime(float seconds);
    void presetTriggers();

    bool isActive() const { return isActive_; }
    CheckTiming Timing() const { return timing_; }
    int ActivateCount() const { return activateCount_; }
    int PrevActiveCount() const { return prevActivateCount_; }
    float ActiveTime() const { return activeTime_; }
    uint8_t UnusualCheckFlag() const { return activateTrigger_.UnusualCheckFlag | deactivateTrigger_.UnusualCheckFlag; }

    // --- its details

    using Details = std::vector<std::shared_ptr<SkillDetail>>; // each keeps its skill
    void registardActiveDitaile(Details& details);
    void registerIntervalExecutor(std::shared_ptr<SkillRegularIntervalExecutor> executor);
    bool isAnyExecutedDetails() const;
    uint8_t targetFlag() const;
    bool IsAllRange() const; // some reach other units
    const std::vector<std::unique_ptr<SkillDetail>>& DetailList() const { return detailList_; }

    // --- seen and heard

    void setIconCtrl(IconCtrl* iconCtrl);
    void setHudIcon(bool isVisible);
    bool IsIconVisible() const { return isIconVisible_; }
    void IsIconVisible(bool isVisible) {
        if (IsValidIconVisible) isIconVisible_ = isVisible;
    }
    const std::string& EffectPrefabName() const { return loopEffectId_; }
    void playEffect();
    void stopEffect();

    // --- other players

    bool IsSync() const; // this device tells them
    void setSync(bool isSync) { isSync_ = isSync; }
    void resetupTriggerSync(UnitBase* unit); // received: keeps what holds here

    const std::string& SheetId() const { return sheetId_; }
    base::Hash HashSheetId() const { return hashSheetId_; }
    uint32_t UniqueSkillNumber() const { return uniqueSkillNumber_; }
    AttachPlaceType AttachPlace() const { return attachPlace_; }
    bool isNotActivateMySelf() const;

    uint8_t ProcessType = 0; // SkillInfoTypes
    float TargetRange = -1;  // of the players who get it; -1: all
    bool IsOverWriteEffectTime = false;
    bool IsValidIconVisible = true;
    bool IsChangeState = false; // the last check has switched it

private:
    void setupSheetData(const Source& source);
    void addDetail(base::Hash id, uint8_t effectTarget, bool isTrgSync);
    bool isCheckTimingNextTimingDeactivate() const;
    void preloadEffects();
    bool checkActiveTimeLimit() const;
    void updateChangeStateFlag();
    void updateIntervalExecutor(UnitBase* unit);
    void updateEffectPosition();
    engine::Vector3 getEffectOffsetPosition() const;
    void playSwitchOn();
    void playOneShotEffect();
    void playOneShotNodeEffect();
    void syncSkillDetails();
    std::array<ObjId, 4> getInnerRangeObjIds();

    static inline uint32_t uniquePassiveSkillNumber_g = 0;
    uint32_t uniqueSkillNumber_ = ++uniquePassiveSkillNumber_g;
    base::Hash hashSheetId_; // 0: made of single details
    std::string sheetId_;
    engine::Ref<UnitBase> ownerUnit_;
    AttachPlaceType attachPlace_{};
    CheckTiming timing_ = CheckTiming::Battle;
    int activateLimit_ = -1; // -1: none
    int activateCount_ = 0, prevActivateCount_ = 0;
    float activeTime_ = -1, transitTime_ = 0; // -1: without an end
    bool isActive_ = false, prevActive_ = false;
    SkillTrigger activateTrigger_{this}, deactivateTrigger_{this, false};
    std::vector<std::unique_ptr<SkillDetail>> detailList_;
    bool hasTriggerSyncFlags_ = false; // the row says which details follow the conditions elsewhere, too
    std::vector<std::shared_ptr<SkillRegularIntervalExecutor>> intervalExecutor_;
    bool isSync_ = false;

    std::string loopEffectId_, oneShotEffectId_;
    std::vector<std::string> effectNodes_, oneShotNodeEffects_;
    engine::Ref<Common::EffectBody> loopEffectBody_;
    base::Hash oneShotSeId_;
    engine::Vector3 effOffset_, effScale_ = engine::Vector3::one();
    IconCtrl* iconCtrl_ = nullptr;
    bool isIconVisible_ = false;
};

}
