/*
 * Tells what an enemy can do, and which common effects it uses, from its type alone. Both come
 * from one constant table: a yes/no question finds the row of the type and tests one bit in it,
 * and getCmnEffects hands out the names in the same row. A number without a row gets false from
 * the questions but an exception from getCmnEffects.
 */
#include "battle/enemies/EnemyTypeHelper.h"
#include <stdexcept>
#include <string>

namespace {

using Type = EnemyParams::Type;

// One bit each, joined with | in a row; a new one takes the next free power of two, 64.
enum Trait { Unlock = 1, Shake = 2, Stagger = 4, Body = 8, Part = 16, AutoMotion = 32 };

struct Row {
    Type type;
    int traits;
    std::array<const char*, 4> effects;
};

constexpr std::array SmallOnes{"cmn_zako_s_appear_", "cmn_zako_s_fatal", "cmn_zako_s_destroy", "cmn_zako_s_escape"};
constexpr std::array LargeBoss{"cmn_boss_l_appear_", "", "cmn_boss_l_destroy", "cmn_boss_l_escape"};
constexpr std::array Bonus{"", "", "cmn_zako_s_destroy", ""};

// Humanoid carries Body as well, so it passes for a boss body. The two bonus types have a row
// without bits: false for every trait, yet getCmnEffects works for them.
constexpr Row Rows[] = {
    {Type::SZako, Unlock | Shake | Stagger, SmallOnes},
    {Type::LZako,
     Unlock | Shake | Stagger,
     {"cmn_zako_l_appear_", "cmn_zako_l_fatal", "cmn_zako_l_destroy", "cmn_zako_l_escape"}},
    {Type::SZakoMulti, Unlock | Shake, SmallOnes},
    {Type::Humanoid,
     Unlock | Stagger | Body | AutoMotion,
     {"cmn_zako_m_appear_", "cmn_zako_m_fatal", "cmn_zako_m_destroy", "cmn_zako_m_escape"}},
    {Type::MBossBody,
     Unlock | Body | AutoMotion,
     {"cmn_boss_m_appear_", "", "cmn_boss_m_destroy", "cmn_boss_m_escape"}},
    {Type::MBossPart, Unlock | Part | AutoMotion, {"", "", "cmn_part_m_destroy", ""}},
    {Type::MBossBroken, Unlock | Part, {"", "", "cmn_part_m_destroy", ""}},
    {Type::LBossBody, Unlock | Body | AutoMotion, LargeBoss},
    {Type::LBossPart, Unlock | Part | AutoMotion, {"", "", "cmn_part_l_destroy", ""}},
    {Type::LBossBroken, Unlock | Part, {"", "", "cmn_part_l_destroy", ""}},
    {Type::LBossTransform, Unlock | Body | AutoMotion, LargeBoss},
    {Type::BonusContainer, 0, Bonus},
    {Type::BonusItem, 0, Bonus},
};

const Row* find(Type type) {
    for (const Row& row : Rows)
        if (row.type == type) return &row;
    return nullptr;
}

bool has(Type type, Trait trait) {
    const Row* row = find(type);
    // MBossBroken has Unlock | Part, which is 17: 17 & 32 gives 0, so no AutoMotion, while
    // MBossPart with 49 has it.
    return row && row->traits & trait;
}

}

bool EnemyTypeHelper::isEnableAutoMotion(Type type) { return has(type, AutoMotion); }
bool EnemyTypeHelper::isEnableStagger(Type type) { return has(type, Stagger); }
bool EnemyTypeHelper::isEnableUnlockEffect(Type type) { return has(type, Unlock); }
bool EnemyTypeHelper::isEnableDamageShake(Type type) { return has(type, Shake); }
bool EnemyTypeHelper::isBossBodyType(Type type) { return has(type, Body); }
bool EnemyTypeHelper::isBossPartsType(Type type) { return has(type, Part); }

const std::array<const char*, 4>& EnemyTypeHelper::getCmnEffects(Type type) {
    if (const Row* row = find(type)) return row->effects;
    throw std::out_of_range("no enemy is of type " + std::to_string(int(type)));
}
