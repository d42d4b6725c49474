#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include <string>
#include <vector>

namespace Common::Avatar {

class AnimationRuleManager;

// Which clips a character plays in place of the controller's own: by her parts, her weapons, and where she is shown.
struct AnimationRule {
    enum class RuleType { Normal, ActressNumber };
    struct Param {
        RuleType startDemoRuleType = RuleType::Normal; // how she appears at a battle's start
        int partyIndex = -1, startCutDemoIndex = -1;
    };
    struct Ids {
        base::Hash charaBase;
        std::string body, arm, leg; // parts
        std::string shortWeapon = {}, longWeapon = {}, spAttack = {};
    };
    using Clips = base::OrderedMap<std::string, std::string>; // by the names of the controller's clips

    static AnimationRuleManager& get();
    static Clips getBattleMode(const std::vector<std::string>& states, const Ids& ids, const Param* param);
    static Clips getOptimaizeMode(const std::vector<std::string>& states, const Ids& ids, const Param* param);
    static Clips getHomeMode(const std::vector<std::string>& states, const Ids& ids, const Param* param);
    static Clips getCustomHomeMode(const std::vector<std::string>& states, const Ids& ids, const Param* param);

    // The motion of her equipment's skill; "": none.
    static std::string getArmSkillState(base::Hash equipmentId);
    static std::string getLegSkillState(base::Hash equipmentId);
    static std::string getArmSkillState(std::string_view id) { return getArmSkillState(base::hashName(id)); }
    static std::string getLegSkillState(std::string_view id) { return getLegSkillState(base::hashName(id)); }

    // "ae01" is "ae" and "01". False, and both empty, where a state has no number.
    static bool parseStateId(std::string_view state, std::string& category, std::string& number);
};

}
