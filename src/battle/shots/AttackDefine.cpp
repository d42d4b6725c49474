/*
 * Turns stick input, attack types and skills into the keys the melee tables and bullets are looked
 * up by: a direction, a list of motion ids, and an attribute number.
 */
#include "battle/shots/AttackDefine.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"

AttackInputDir AttackDefine::getInputDir(engine::Vector3 direction) {
    if (direction == engine::Vector3()) return InputDir::None;
    // The larger axis wins, and a tie goes to the vertical one: (1, 1) is Up, (-2, 1) is Left.
    if (std::abs(direction.y) < std::abs(direction.x)) return direction.x > 0 ? InputDir::Right : InputDir::Left;
    return direction.y > 0 ? InputDir::Up : InputDir::Down;
}

static std::vector<std::string> motions(char kind, int first, int last) {
    std::vector<std::string> ids;
    // Numbers below 10 get a leading zero, so 9 and 10 with 'd' give d09 and d10.
    for (int i = first; i <= last; ++i) ids.push_back(kind + std::string(i < 10 ? "0" : "") + std::to_string(i));
    return ids;
}

const std::vector<std::string>& AttackDefine::getAttackTypeMotionIdList(AttackType type) {
    static const std::vector<std::string> normal = motions('d', 1, 12), ex = motions('s', 6, 11), sp{"e01_e03"},
                                          spCombo = motions('x', 1, 14);
    switch (type) {
    case AttackType::Normal: return normal;
    case AttackType::Ex: return ex;
    case AttackType::Sp: return sp;
    default: return spCombo;
    }
}

// 0 stands for no attribute, and overrideAttackEventEffectSet() then leaves the event's own effect
// and sounds alone.
int AttackDefine::getShortCommandIdAttribute(UnitBase* unit, AttackType type) {
    if (!unit) return 0;
    if (type == AttackType::Normal) return unit->ShortWepAttribute();
    const bool isSpecial = type == AttackType::Sp || type == AttackType::SpCombo;
    const auto button = isSpecial ? BattleUI::SkillType::Special : BattleUI::SkillType::First;
    return unit->SkillCtrl() ? unit->SkillCtrl()->getActiveSkillAttribute(button) : 0;
}
