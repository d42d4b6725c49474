#pragma once
#include "base/Hash.h"
#include "battle/hud/UIStatusIconCtrl.h"
#include <memory>
#include <optional>

class UnitBase;

namespace UnitCtrl::Skill {

class PassiveSkill;
class SkillBuffParams;
class SkillRegularIntervalExecutor;
enum class SkillDetailType : int;

// Whom a skill reaches, seen from its owner.
struct SkillTargetFlags {
    enum : uint8_t { None = 0, Self = 1, Reserve = 2, Supporter = 4, Enemy = 8, OutsideSelf = 14, All = 15 };
};

// One line of what a passive skill does: a type, a number and sometimes a text.
class SkillDetail {
public:
    using TargetFlags = SkillTargetFlags;

    struct EffectCacheValue { // what the text says
        int intVal = 0, intVal2 = 0;
        std::string strVal;
    };
    struct ParamEffect {
        using Type = SkillDetailType;
        // Whether it could be applied.
        using ApplyFunc = bool (*)(PassiveSkill* selfPsv, UnitBase* selfUnit, SkillBuffParams& buff,
                                   ParamEffect& effect);

        void setup(Type type, float value, const std::string& valueStr);
        static ApplyFunc getEffectFunc(Type type); // null: such a detail changes nothing
        static std::optional<EffectCacheValue> parseValueStr(Type type, const std::string& valueStr);
        static bool isOneTimeExecuteType(Type type);

        Type type{};
        float value = 0;
        std::string valueStr;
        std::optional<EffectCacheValue> cacheValue;
        ApplyFunc applyFunc = nullptr;
        std::shared_ptr<SkillRegularIntervalExecutor> intervalExecutor; // of what recovers over time
    };
    // Of two details with one tag, that with the lower priority doesn't count. Tag 0 never competes.
    struct EffectTag {
        int TagNumber = 0, Priority = 0;
        bool tagEqual(const EffectTag& other) const { return TagNumber == other.TagNumber; }
        bool isLargerPriorityThan(const EffectTag& other) const { return Priority > other.Priority; }
    };
    struct Setting {
        SkillDetailType type{};
        float value = 0;
        std::string valueStr;
        EffectTag tag = {};
        uint8_t allowTargetFlags = TargetFlags::Self;
        uint8_t effectTarget = TargetFlags::Self; // the role of the unit that it acts on here
        bool isTrgSync = false;
    };

    static std::unique_ptr<SkillDetail> create(PassiveSkill* ownerPsv, base::Hash id, uint8_t effectTarget,
                                               bool isTrgSync);
    void setup(PassiveSkill* ownerPsv, const Setting& setting);

    bool isApplicable() const;
    void apply(UnitBase* unit);
    void resetExecuteParam() { isExecuted_ = false; }
    bool isExecuted() const { return isExecuted_; }
    void onRemovePriority(); // another detail of its tag counts
    bool IsOverlapRemove() const { return !effect_.intervalExecutor; }

    void setHudIcon(BattleUI::UIStatusIconCtrl* iconCtrl, bool isVisible);
    void setParentPassiveIconFlag();

    const std::string& SheetId() const { return sheetId_; }
    const EffectTag& Tag() const { return tag_; }
    const ParamEffect& Effect() const { return effect_; }
    uint8_t TargetFlag() const { return target_; }
    bool IsSyncTarget() const { return isSyncRangeTarget(target_); }
    bool IsTriggerSync = true;
    bool IsOneTimeExecute = false; // once for each time that its skill comes on

    // How buffs are reckoned everywhere. In single precision at each step, as all devices do.
    static float calcPercentAdding(float baseVal, float percentVal, float addVal) {
        return baseVal * percentVal + addVal;
    }
    static float calcTotalPercentAdding(float baseVal, float percentVal, float addVal) {
        return baseVal * percentVal + addVal + baseVal;
    }
    static float percentRatio(float value) { return float5DigitsCeil(value * 0.01f); }
    static float float5DigitsCeil(float value); // away from zero

    static uint8_t convToRangeTargetValue(const auto& targets) {
        uint8_t flags = 0;
        for (int i = 0; i < std::min(targets.Count(), 8); ++i)
            if (targets[i] != 0) flags = uint8_t(flags | 1 << i);
        return flags;
    }
    static bool isSyncRangeTarget(uint8_t flags) { return flags & TargetFlags::OutsideSelf; }

private:
    PassiveSkill* ownerPsv_ = nullptr; // it owns this
    ParamEffect effect_;
    std::string sheetId_;
    EffectTag tag_;
    uint8_t target_ = 0, effectTarget_ = 0;
    bool isExecuted_ = false;
    std::shared_ptr<BattleUI::UIStatusIconCtrl::Handle> iconHandle_;
};

}
