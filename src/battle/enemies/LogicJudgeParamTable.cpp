/*
 * Describes the conditions that decision logic can ask: for each kind a sentence on when it holds,
 * and its parameters with a label, a kind of value and, for enumerations, the names allowed. The
 * table is built at the first call of infos_g and shared from then on; written looks a kind up in
 * it and turns its parameters into a line of text that shows how the condition is filled in.
 * Nothing is judged here. LogicCtrl does that and reads parameters by their place, so the order in
 * a row has to agree with it.
 */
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
// Value and place differ here: Attack has the value 20 but stands at index 3, so a value can't be
// used as an index.
constexpr base::EnumName SkillCategories[] = {{"None", 0},    {"Shot", 10},          {"ShotSupport", 11},
                                              {"Attack", 20}, {"AttackSupport", 21}, {"Buff", 30}};
// Single bits, so that one int can hold several: Slash and Beam make 10.
constexpr base::EnumName FirstAttributes[] = {{"None", 0}, {"Blow", 1}, {"Slash", 2}, {"Bullet", 4}, {"Beam", 8}};

}

// clang-format off
const std::vector<LogicJudgeParamTable::Info>& LogicJudgeParamTable::infos_g() {
    using enum Kind;
    constexpr Kind Enum = Enumeration;
    static const std::span Operants = base::enumNames<LogicJudgeOperant>();
    static const std::span Methods = base::enumNames<LogicJudgeMethod>();
    static const std::span Conscious = base::enumNames<LogicJudgeConscious>();
    // Parameters that several rows use are written once, so a label changed here changes in all
    // the rows that name it.
    static const DecisionParam Operant{"値の比較方法", Enum, Operants}, Method{"値の種類", Enum, Methods};
    static const DecisionParam Distance{"距離(m)", Float}, Angle{"角度", Float};
    // A row doesn't say its type, so its place alone ties it to a LogicJudgeType, and the names in
    // front of the rows are there for the reader only. A new kind has to go to the same place in
    // the enum and here. The order of parameters counts too: LogicCtrl takes the second one of
    // WaitTime as its first count. With 10 and 8 it lacks only 2 seconds at first; once it has
    // held, the count goes back to 0 and the full 10 are needed.
    static const std::vector<Info> infos{
        /* Random */ {"it is drawn, in so many percent of the cases; for enemies that are no bosses it always holds",
            {{"%", Int}}},
        /* Repeat */ {"it has been asked so often since it last held",
            {{"回", Int}}},
        /* RepeatOrUnder */ {"it has been asked no more often",
            {{"回以下", Int}}},
        /* RepeatOrOver */ {"it has been asked so often, or more",
            {{"回以上", Int}}},
        /* LifeRate */ {"life that is left, in percent (Persent) or points (Value)",
            {{"HP", Int}, Operant, Method}},
        /* LifePast */ {"the life that is left has just fallen to this",
            {{"x ≦", Int}, Method}},
        /* WaitTime */ {"so many seconds since it last held; the first time it counts on from the second number",
            {{"待機秒数", Float}, {"初期値", Float}}},
        /* WaitTime2 */ {"so many seconds since its section began",
            {{"待機秒数", Float}, {"初期値", Float}}},
        /* OffenceDist */ {"metres to its target",
            {Distance, Operant}},
        /* DefenceDist */ {"metres to one of those who aim at it",
            {Distance, Operant}},
        /* AnybodyDist */ {"metres to one of those who fight it",
            {Distance, Operant}},
        /* OffenceAngle */ {"degrees, 0 to 180, from where it looks to its target",
            {Angle, Operant}},
        /* DefenceAngle */ {"degrees to one of those who aim at it",
            {Angle, Operant}},
        /* AnybodyAngle */ {"degrees to one of those who fight it",
            {Angle, Operant}},
        /* WeaponRange */ {"of a supporter: metres to her target beyond the reach of this command of her gun",
            {{"ショット", Enum, Commands}, Distance, Operant}},
        /* WeaponRange2 */ {"the same for the last one of her special shots",
            {{"種類", Enum, base::enumNames<UnitActionWeaponRangeType>()}, Distance, Operant}},
        /* AttackRange */ {"the same for her blade",
            {{"アタック", Enum, Attacks}, Distance, Operant}},
        /* PartLifeRate */ {"life that is left of a part, counted from 0",
            {{"パーツ番号", Int}, {"HP", Int}, Operant, Method}},
        /* PartLifePast */ {"the life of a part has just fallen to this",
            {{"パーツ番号", Int}, {"x ≦", Int}, Method}},
        /* WeaponType */ {"never",
            {{"武器タイプ", Text}}},
        /* BulletType */ {"never",
            {{"銃弾タイプ", Text}}},
        /* SkillReady */ {"of a supporter: this skill of hers is ready, and of that kind; None for any",
            {{"スキルタイプ", Enum, SkillSlots}, {"スキルカテゴリ", Enum, SkillCategories}}},
        /* SpecialEnd */ {"of a supporter: her special attack is over, and not ready again",
            {}},
        /* IsLockOn */ {"it aims at somebody",
            {{"している？", Bool}}},
        /* OnShot */ {"a bullet flies at it: of its target, or of anybody",
            {{"対象", Enum, Conscious}}},
        /* BulletDistance */ {"a bullet is so near, in metres: whose, and of which kind; None for any",
            {{"m以下", Float}, {"対象", Enum, Conscious}, {"一次属性", Enum, FirstAttributes}}},
        /* OnHit */ {"a bullet has just hit it",
            {{"対象", Enum, Conscious}, {"一次属性", Enum, FirstAttributes}}},
        /* BadStatus */ {"it has this ailment, a `statusId` of `badStatus`",
            {{"badStatus.id", Text}}},
        /* CrueAliveCount */ {"how many live of whom a row of its `childIds` names, counted from 0",
            {{"部位番号", Int}, {"体数", Int}, Operant}},
        /* DemoState */ {"the boss's warning or fall is to be shown, or has been (FinishBossDemo)",
            {{"確認内容", Enum, base::enumNames<LogicJudgeDemo>()}}},
        /* IsInfighter */ {"of a supporter: her skills are for fighting near",
            {}},
        /* RingOut */ {"it has left the field; true: also if it is too high or too low",
            {{"上下確認", Bool}}},
        /* Round */ {"the battle's round, from the first on and below the second; 0 is no bound",
            {{"以上(0で下限なし)", Int}, {"未満(0で上限なし)", Int}}},
        /* StopLimit */ {"its great attack has been broken",
            {}},
        /* SupportRestTime */ {"seconds for which a supporter still stays",
            {{"秒", Float}, Operant}},
        /* SpAltShotRestTime */ {"seconds for which her special shots still last",
            {{"秒", Float}, Operant}},
        /* AnyFlag */ {"a core hangs above the field (VcolonyStage), or how often a supporter has come",
            {{"フラグ", Enum, base::enumNames<UnitActionAnyFlagType>()}}},
    };
    // Built once and kept until the program ends, so callers may hold on to references into it.
    return infos;
}
// clang-format on

std::string LogicJudgeParamTable::written(LogicJudgeType type) {
    // The type is used as an index without a check, so it has to be a real member, and the list of
    // names has to run from 0 without gaps.
    std::string text = std::string("[") + base::enumNames<LogicJudgeType>()[size_t(type)].name;
    // Each parameter brings its own comma, so a kind without any gives just its name in brackets.
    // WaitTime, which has two Float ones, gives [WaitTime, number, number]. The labels are left
    // out.
    for (const DecisionParam& param : get(type)) {
        text += ", ";
        switch (param.kind) {
        case Kind::Int: text += "whole number"; break;
        case Kind::Float: text += "number"; break;
        case Kind::Bool: text += "true or false"; break;
        case Kind::Text: text += "name"; break;
        case Kind::Enumeration:
            // The names are joined with bars, as in Normal|Ex|Sp|SpCombo. Comparing addresses
            // finds the first member, which gets no bar before it.
            for (const base::EnumName& member : param.members)
                text += (&member == param.members.data() ? "" : "|") + std::string(member.name);
            break;
        }
    }
    return text + "]";
}
