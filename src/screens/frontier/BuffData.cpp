/*
 * Turns the buff ids of a hex into effects that can be named, and sums them up for the map.
 * effects() looks the ids up in the tables and merges those of the same kind; enemyLevels() and
 * balance() work on its result, and name() words a single effect. reach() goes back to the ids,
 * because merging drops the reach. Nothing is cached, so each call reads the tables anew.
 */
#include "screens/frontier/BuffData.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "tables/frontier/Frontier_BuffTableAccessor.h"
#include "tables/frontier/Frontier_Buff_CategoryTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/skills/Attack_AttributeTableAccessor.h"
#include "tables/skills/Skill_Active_DcategoryTableAccessor.h"
#include "tables/skills/Skill_Detail_TypeTableAccessor.h"
#include "tables/skills/SkilldetailTableAccessor.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

using base::Hash, base::hashName;

constexpr Hash EnemyLevel = hashName("enemy_level_change"), EnemyParameters = hashName("enemy_parameter_change"),
               PlayerParameters = hashName("player_parameter_change");

static bool isOfReward(Hash category) {
    return category == hashName("clear_reward_rate_change") || category == hashName("clear_reward_amount_change");
}

std::vector<BuffData::Effect> BuffData::effects() const {
    if (hashes.empty()) return {}; // most hexes, at each drawing of the map
    const auto buffs = Singleton<Frontier_BuffTableAccessor>::Instance();
    const auto details = Singleton<SkilldetailTableAccessor>::Instance();
    std::vector<Effect> all;
    for (const Hash id : hashes) {
        Effect effect{
            buffs->getCategoryId(id), {}, buffs->getValue(id), buffs->getTargetId(id), int(buffs->getLength(id))};
        // For changes of parameters, the buff's target is the id of a skill detail, and the value
        // comes from there as well. The target is replaced last, because the lookups before it
        // still need that id.
        if (effect.category == EnemyParameters || effect.category == PlayerParameters) {
            effect.skillType = details->getType(effect.target);
            effect.value = int(std::nearbyint(details->getValue(effect.target)));
            effect.target = StrId::cnv(details->getValueStr(effect.target));
        }
        // Category, skill type and target must all agree; otherwise the effects stay apart.
        const auto same = std::ranges::find_if(all, [&](const Effect& other) {
            return other.category == effect.category && other.skillType == effect.skillType &&
                   other.target == effect.target;
        });
        if (same == all.end()) {
            all.push_back(effect);
            continue;
        }
        // Two buffs of 10 and 15 become one effect of 25. Their reaches may differ, so none is
        // kept. Opposite values leave an effect of 0 in the list rather than removing it.
        same->value += effect.value;
        same->reach = 0;
    }
    return all;
}

// What a skill's effect is about, as far as its kind has that.
static std::string subjectOf(int skillType, Hash target) {
    // Both ranges exclude their upper end: 1399 still has an attribute, 1400 has no subject.
    if (skillType >= 1200 && skillType < 1400)
        return Configs::getMessageStr(Singleton<Attack_AttributeTableAccessor>::Instance()->getName(target));
    if (skillType >= 1500 && skillType < 1600)
        return Configs::getMessageStr(Singleton<Skill_Active_DcategoryTableAccessor>::Instance()->getName(target));
    return "";
}

std::string BuffData::Effect::name() const {
    const auto filled = [this](const auto& table, const auto& row, const std::string& subject) {
        // The text carries the direction and the number is given without its sign: -5 takes the
        // "down" text with 5. Zero takes the "up" text. Without a key the name is empty.
        const std::string key = value < 0 ? table.getNameDown(row) : table.getNameUp(row);
        return key.empty() ? "" : base::format(Configs::getMessageStr(key), std::abs(value), subject);
    };
    const auto categories = Singleton<Frontier_Buff_CategoryTableAccessor>::Instance();
    if (skillType) {
        const std::string inner = filled(*Singleton<Skill_Detail_TypeTableAccessor>::Instance(),
                                         std::to_string(*skillType), subjectOf(*skillType, target));
        // The inner text already tells up from down, so the category's frame is the same for both.
        // A category without a text leaves the inner one bare.
        const std::string key = categories->getNameUp(category);
        return key.empty() ? inner : base::format(Configs::getMessageStr(key), inner);
    }
    return filled(*categories, category, isOfReward(category) ? CatalogTableAccessor::nameOf(target) : "");
}

int BuffData::enemyLevels() const {
    // The first match is already the sum of the level buffs that share its target.
    for (const Effect& effect : effects())
        if (effect.category == EnemyLevel) return effect.value;
    return 0;
}

int BuffData::reach() const {
    if (hashes.empty()) return 0;
    const auto buffs = Singleton<Frontier_BuffTableAccessor>::Instance();
    int most = 0;
    for (const Hash id : hashes) most = std::max(most, int(buffs->getLength(id)));
    return most;
}

// None: it concerns nobody that a map tells of.
static std::optional<BuffData::Group> groupOf(Hash category) {
    if (category == EnemyLevel || category == EnemyParameters) return BuffData::Group::Enemy;
    if (category == PlayerParameters) return BuffData::Group::Player;
    return isOfReward(category) ? std::optional(BuffData::Group::Reward) : std::nullopt;
}

int BuffData::balance(Group group) const {
    int sum = 0;
    for (const Effect& effect : effects()) {
        // A category without a group compares unequal to each group, so it is left out here.
        if (groupOf(effect.category) != group) continue;
        const int sign =
            effect.skillType
                ? Singleton<Skill_Detail_TypeTableAccessor>::Instance()->getBuffSign(std::to_string(*effect.skillType))
                : Singleton<Frontier_Buff_CategoryTableAccessor>::Instance()->getBuffSign(effect.category);
        // The table's sign says whether more of this kind counts as up. With a sign of -1, a value
        // of 20 lowers the sum by 20 and a value of -20 raises it.
        sum += sign * effect.value;
    }
    return sum;
}

}
