/*
 * Declares the manager that chooses replacement clips for a character. Each of the four mode
 * methods takes one request, fills the private fields with what the tables say about it and calls
 * run(), which collects pairs from the rules of each state. Rules are const members called through
 * a pointer, so they pass nothing to each other except the pairs. Because results depend on the
 * fields, run() and getPairList() make sense only after a mode method has set them.
 */
#pragma once
#include "avatar/AnimationRule.h"
#include <map>

namespace Common::Avatar {

// The rules behind AnimationRule. A state's category chooses its rule, and some states have one of their own that is
// asked first. One request at a time: what it is about lies in the fields.
class AnimationRuleManager {
public:
    using Ids = AnimationRule::Ids;
    using Param = AnimationRule::Param;
    using Clips = AnimationRule::Clips;
    using States = std::vector<std::string>;
    using Pairs = std::vector<std::pair<std::string, std::string>>;
    // Adds a state's pairs. False: the next rule is asked.
    using Handler = bool (AnimationRuleManager::*)(const std::string& state, Pairs& pairs) const;
    // The order matters: each value is the position of its bit in the equipment's motion mask.
    enum class UniqueAnimIndex { InLoopOut, OneShot, Add };

    // Reads the state table once, so its rows have to be there before the manager is first made.
    AnimationRuleManager();

    Clips getBattleMode(const States& states, const Ids& ids, const Param* param);
    Clips getOptimaizeMode(const States& states, const Ids& ids, const Param* param);
    Clips getHomeMode(const States& states, const Ids& ids, const Param* param);
    Clips getCustomHomeMode(const States& states, const Ids& ids, const Param* param);

    // Rules of higher priority are asked earlier; among equals, the one added first.
    void addHandle(const std::string& state, Handler rule, int priority = BasePriority);
    Clips run(const States& states) const;
    Pairs getPairList(const States& states) const;

    static std::string generateOriginalClipName(const std::string& state, const std::string& tag);
    static std::string generateBaseOverrideCripName(const std::string& state, int number, const std::string& tag,
                                                    const std::string& boneId);
    static std::string generateExOverrideCripName(const std::string& state, int number, int second,
                                                  const std::string& tag, const std::string& boneId);
    // Shifts the wanted bit to the lowest place and cuts off the rest. Mask 5 is 101 in binary, so
    // InLoopOut and Add are set and OneShot isn't.
    static bool hasUniqueAnimation(uint8_t mask, UniqueAnimIndex index) { return mask >> int(index) & 1; }

private:
    // Below 0, so a rule added with 0 or more is asked before a category's rule.
    static constexpr int BasePriority = -1;

    // Has to come first in every request, as it clears what the read methods fill.
    void begin(const Ids& ids, const Param* param);
    void readHome();
    void readGear();
    void readSpCombo();

    // By the weapon in her hand, by the special attack, …
    bool RuleDependLongWeapon(const std::string& state, Pairs& pairs) const;
    bool RuleDependShortWeapon(const std::string& state, Pairs& pairs) const;
    bool RuleCustomHomeLongWeapon(const std::string& state, Pairs& pairs) const;
    bool RuleCustomHomeShortWeapon(const std::string& state, Pairs& pairs) const;
    bool RuleSpAttack(const std::string& state, Pairs& pairs) const;
    bool RuleSpComboMelee(const std::string& state, Pairs& pairs) const;
    bool RuleSpComboShot(const std::string& state, Pairs& pairs) const;
    bool RuleInterlockMelee(const std::string& state, Pairs& pairs) const;
    bool RuleHanger(const std::string& state, Pairs& pairs) const;
    bool RuleArmOneShot(const std::string& state, Pairs& pairs) const;
    bool RuleLegOneShot(const std::string& state, Pairs& pairs) const;
    bool RuleArmLoop(const std::string& state, Pairs& pairs) const;
    bool RuleLegLoop(const std::string& state, Pairs& pairs) const;
    bool RuleArmAdd(const std::string& state, Pairs& pairs) const;
    bool RuleLegAdd(const std::string& state, Pairs& pairs) const;
    bool RuleHomeMotion(const std::string& state, Pairs& pairs) const;
    bool RuleCustomHomeMotion(const std::string& state, Pairs& pairs) const;
    bool RuleStartDemo(const std::string& state, Pairs& pairs) const;
    bool RuleHomeMove(const std::string& state, Pairs& pairs) const;

    // What a request knows of one arm or leg piece. isLoop implies isUnique, while isAdd stands
    // apart from both.
    struct Gear {
        std::string skillAnimId;
        int number = 0;
        bool isUnique = false, isLoop = false, isAdd = false;
    };
    static Gear gearOf(const std::string& partId);
    bool addBase(const std::string& state, const std::string& clipState, int number, Pairs& pairs) const;
    // `otherwise` is the number used without a weapon; a null `tag` stands for the three battle
    // tags.
    bool addWeapon(const std::string& state, const std::string& weapon, int otherwise, const char* tag,
                   Pairs& pairs) const;
    bool addCombo(const std::string& state, int number, int second, Pairs& pairs) const;
    // `unique` names the motion for a piece that has its own; other pieces use the one of their
    // skill.
    bool addOneShot(const std::string& state, const Gear& gear, const char* unique, Pairs& pairs) const;
    bool addMotions(const std::string& state, const char* tag, Pairs& pairs) const;

    std::map<std::string, std::vector<std::pair<int, Handler>>> stateRules_; // the highest priority first
    // Of the request at hand
    Ids ids_;
    // Borrowed from the caller and not cleared after the request.
    const Param* param_ = nullptr;
    // Set for the two home modes only; begin() empties it for the others.
    base::Hash chrStateSettingIdHash_;
    int chrNumber_ = 0;
    std::string boneId_;
    Gear arm_, leg_;
    // Values of 0 and below mean that there is no interlock motion.
    int interlockMeleeId_ = -1;
    // These stay from the last battle's request.
    int spComboMeleeId_ = -1, spComboMeleeId2_ = -1, spComboShotId_ = -1, spComboShotId2_ = -1;
};

}
