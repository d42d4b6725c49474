#include "battle/enemies/LogicJudgeParamTable.h"
#include "battle/enemies/UnitActionTypes.h"

namespace {

// As the shots, the skills and the HUD number them.
constexpr base::EnumName Commands[] = {{"None", 0},           {"Stand1", 1},      {"Stand2", 2},   {"Stand3", 3},
                                       {"Left", 4},           {"Right", 5},       {"Forward", 6},  {"Backward", 7},
                                       {"Charge", 8},         {"Skill1", 9},      {"Skill2", 10},  {"Special", 11},
                                       {"Special2", 12},      {"StandEx", 64},    {"Stand4", 64},  {"Stand5", 65},
                                       {"ExtendCommand", 64}, {"StandExMax", 66}, {"ShotEx", 128}, {"ArmEx", 160},
                                       {"LegEx", 192},        {"SpEx", 224},      {"Max", 9}};
constexpr base::EnumName Attacks[] = {{"Normal", 0}, {"Ex", 1}, {"Sp", 2}, {"SpCombo", 3}};
constexpr base::EnumName SkillSlots[] = {{"Special", 0}, {"First", 1}, {"Second", 2}};
constexpr base::EnumName SkillCategories[] = {{"None", 0},    {"Shot", 10},          {"ShotSupport", 11},
                                              {"Attack", 20}, {"AttackSupport", 21}, {"Buff", 30}};
constexpr base::EnumName FirstAttributes[] = {{"None", 0}, {"Blow", 1}, {"Slash", 2}, {"Bullet", 4}, {"Beam", 8}};

}

// clang-format off
const std::vector<LogicJudgeParamTable::DecisionParam>& LogicJudgeParamTable::get(LogicJudgeType type) {
    using enum Kind;
    constexpr Kind Enum = Enumeration;
    static const std::span Operants = base::enumNames<LogicJudgeOperant>();
    static const std::span Methods = base::enumNames<LogicJudgeMethod>();
    static const std::span Conscious = base::enumNames<LogicJudgeConscious>();
    static const DecisionParam Operant{"値の比較方法", Enum, Operants}, Method{"値の種類", Enum, Methods};
    static const DecisionParam Distance{"距離(m)", Float}, Angle{"角度", Float};
    static const std::vector<DecisionParam> infos[] = {
        /* Random */ {{"%", Int}},
        /* Repeat */ {{"回", Int}},
        /* RepeatOrUnder */ {{"回以下", Int}},
        /* RepeatOrOver */ {{"回以上", Int}},
        /* LifeRate */ {{"HP", Int}, Operant, Method},
        /* LifePast */ {{"x ≦", Int}, Method},
        /* WaitTime */ {{"待機秒数", Float}, {"初期値", Float}},
        /* WaitTime2 */ {{"待機秒数", Float}, {"初期値", Float}},
        /* OffenceDist */ {Distance, Operant},
        /* DefenceDist */ {Distance, Operant},
        /* AnybodyDist */ {Distance, Operant},
        /* OffenceAngle */ {Angle, Operant},
        /* DefenceAngle */ {Angle, Operant},
        /* AnybodyAngle */ {Angle, Operant},
        /* WeaponRange */ {{"ショット", Enum, Commands}, Distance, Operant},
        /* WeaponRange2 */ {{"種類", Enum, base::enumNames<UnitActionWeaponRangeType>()}, Distance, Operant},
        /* AttackRange */ {{"アタック", Enum, Attacks}, Distance, Operant},
        /* PartLifeRate */ {{"パーツ番号", Int}, {"HP", Int}, Operant, Method},
        /* PartLifePast */ {{"パーツ番号", Int}, {"x ≦", Int}, Method},
        /* WeaponType */ {{"武器タイプ", Text}},
        /* BulletType */ {{"銃弾タイプ", Text}},
        /* SkillReady */ {{"スキルタイプ", Enum, SkillSlots}, {"スキルカテゴリ", Enum, SkillCategories}},
        /* SpecialEnd */ {},
        /* IsLockOn */ {{"している？", Bool}},
        /* OnShot */ {{"対象", Enum, Conscious}},
        /* BulletDistance */ {{"m以下", Float}, {"対象", Enum, Conscious}, {"一次属性", Enum, FirstAttributes}},
        /* OnHit */ {{"対象", Enum, Conscious}, {"一次属性", Enum, FirstAttributes}},
        /* BadStatus */ {{"badStatus.id", Text}},
        /* CrueAliveCount */ {{"部位番号", Int}, {"体数", Int}, Operant},
        /* DemoState */ {{"確認内容", Enum, base::enumNames<LogicJudgeDemo>()}},
        /* IsInfighter */ {},
        /* RingOut */ {{"上下確認", Bool}},
        /* Round */ {{"以上(0で下限なし)", Int}, {"未満(0で上限なし)", Int}},
        /* StopLimit */ {},
        /* SupportRestTime */ {{"秒", Float}, Operant},
        /* SpAltShotRestTime */ {{"秒", Float}, Operant},
        /* AnyFlag */ {{"フラグ", Enum, base::enumNames<UnitActionAnyFlagType>()}},
    };
    static_assert(std::size(infos) == size_t(LogicJudgeType::AnyFlag) + 1);
    return infos[size_t(type)];
}
// clang-format on
