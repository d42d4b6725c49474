#pragma once
#include "base/Hash.h"
#include <string>
#include <vector>

class UnitBase;

namespace UnitCtrl::Skill {

class PassiveSkill;
enum class SkillTriggerType : int;

// Conditions that have to hold together. Skills come on and go by them, special attacks lead on, combos change.
class SkillTrigger {
public:
    using TriggerType = SkillTriggerType;
    struct UnusualCheckType { // further moments at which to ask
        enum : uint8_t { None = 0, ActiveExec = 1 };
    };
    struct WeaponCategory {
        WeaponCategory(int category, int type) : WepType((category + 1) * 100 + type) {}
        int WepType; // 100 + type for short weapons, 200 + type for long ones
    };

    struct TriggerData;
    using CheckFunc = bool (*)(const PassiveSkill* ownerPsv, TriggerData& condition, UnitBase& unit);
    using PresetFunc = void (*)(SkillTrigger& trigger, TriggerData& condition, UnitBase& ownerUnit);
    struct TriggerData {
        CheckFunc checkFunc = nullptr;
        TriggerType type{};
        float value = 0, share = 0; // as it stands in the table, and where that is in percent
        uint32_t convUint = 0;      // what the text says, once somebody has read it
        std::string valueStr;
    };

    explicit SkillTrigger(const PassiveSkill* ownerPsv = nullptr, bool emptyCondition = true)
        : emptyCondition_(emptyCondition), ownerPsv_(ownerPsv) {}

    void addCondition(base::Hash id, UnitBase* ownerUnit); // a row of the table
    void addCondition(TriggerType type, float value, const std::string& valueStr, UnitBase* ownerUnit);
    // Sets the steps of counters again: a skill that a condition watches may not have been there before.
    void presetTriggers(UnitBase* ownerUnit);
    bool check(UnitBase* unit); // in their order, up to the first that fails: later ones draw no number
    int Count() const { return int(triggers_.size()); }
    void clearTriggers() { triggers_.clear(); }

    static bool convStrNumber(TriggerData& condition);

    uint8_t UnusualCheckFlag = UnusualCheckType::None;

private:
    std::vector<TriggerData> triggers_;
    bool emptyCondition_; // what no condition at all means
    const PassiveSkill* ownerPsv_;
};

}
