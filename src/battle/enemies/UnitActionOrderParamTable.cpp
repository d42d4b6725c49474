/*
 * Describes which parameters each order takes, with their defaults, and which numbers each start
 * condition needs. Both tables are built at the first call and don't change afterwards, so
 * pointers into them stay valid. Rows are found by the enumerator's number, so their sequence has
 * to match the enumeration. UnitActionOrderParamCache reads values by these lists, and the text
 * form checks and completes written orders against them.
 */
#include "battle/enemies/UnitActionOrderParamTable.h"
#include "battle/enemies/EnemyBaseTypes.h"
#include "battle/enemies/LockTargetYAdjustType.h"

// K, the names of Player and detail are declared for the rows of the included list, which can use
// them as plain words. The macro drops a row's name and handler and takes all that follows its
// description as the parameters. Nothing here checks a row against its UnitActionType, so a new
// one has to be put at the right place.
const std::vector<UnitActionOrderParamTable::ActionInfo>& UnitActionOrderParamTable::actionInfos_g() {
    using K = UnitActionOrderParamKey;
    using enum Player;
    static constexpr bool detail = true;
    static const std::vector<ActionInfo> infos{
#define ORDER(name, handler, who, label, what, ...) {label, who, what, {__VA_ARGS__}},
#include "battle/enemies/UnitActionOrders.def"
    };
    return infos;
}

// clang-format off
const std::vector<UnitActionOrderParamTable::InvokeInfo>& UnitActionOrderParamTable::invokeInfos_g() {
    // The comments before the rows only name the enumerators; the place alone counts. The numbers
    // are named in the sequence in which they are written, which differs between rows: Close
    // begins with the farthest distance, InSight with `from`. storeInvoke also demands as many
    // numbers as there are names, so Close needs two.
    static const std::vector<InvokeInfo> infos{
        /* Time */ {{}, "its time alone"},
        /* Close */ {{"farthest", "nearest"}, "its target is so many metres away, from the second to the first"},
        /* Leave */ {{"metres"}, "its target is so far away, or farther"},
        /* DefenceDist */ {{"from", "below", "is"}, "1: one of those who aim at it is so far away; 0: none is. `below` 0 is no bound"},
        /* AnybodyDist */ {{"from", "below", "is"}, "the same for all who fight it"},
        /* Defend */ {{}, "it is hit while nothing can hurt it"},
        /* Damage */ {{"kinds"}, "it is hit; by 1 a blow, 2 a slash, 4 a bullet, 8 a beam, or the sum of some", true},
        /* Defeat */ {{}, "it falls"},
        /* InSight */ {{"from", "to"}, "its target is so many degrees, 0 to 180, aside from where its model looks"},
        /* InRootSight */ {{"from", "to"}, "the same from where the enemy itself looks"},
        /* LockAngle */ {{"from", "to"}, "as InSight"},
        /* LockRootAngle */ {{"from", "to"}, "as InRootSight"},
        /* InAngle */ {{"to", "from"}, "seen from above, its target is so many degrees to the right of where its model looks, −180 to 180"},
        /* OutAngle */ {{"from", "to"}, "it isn't"},
        /* InRootAngle */ {{"from", "to"}, "the same from where the enemy itself looks"},
        /* OutRootAngle */ {{"from", "to"}, "it isn't"},
        /* LifeAbove */ {{"life", "percent"}, "it has more life left: 1 for percent, 0 for points"},
        /* LifeUnder */ {{"life", "percent"}, "it has no more left"},
        /* DeadParent */ {{"life"}, "the one who called it is gone, or has no more life left. For parts on a node it holds from the first frame on"},
        /* DeadChild */ {{"part"}, "this part has just fallen, counted from 0; −1 for any"},
        /* LiveChildUnder */ {{"count"}, "no more of its parts are left"},
        /* LiveCruesUnder */ {{"count"}, "no more of its helpers are left"},
        /* InnerCamera */ {{"is"}, "1: the player sees it; 0: she doesn't"},
        /* LockedOn */ {{}, "a player aims at it"},
        /* SkillEnd */ {{}, "a supporter's special attack is over"},
        /* ChildLifeUnder */ {{"part", "life"}, "the part, or with −1 one of them, has no more life left"},
        /* ChildLifeAbove */ {{"part", "life"}, "it has as much, or more"},
        /* RingOut */ {{"height"}, "it has left the field; 1: also if it is too high or too low"},
    };
    return infos;
}
// clang-format on

const UnitActionOrderParamTable::ValueInfo*
UnitActionOrderParamTable::ActionInfo::getValueInfo(UnitActionOrderParamKey key) const {
    // The result has to point into the table itself, because readOrder compares such addresses to
    // tell parameters apart.
    for (const ValueInfo& value : values)
        if (value.key == key) return &value;
    return nullptr;
}

std::span<const base::EnumName> UnitActionOrderParamTable::ValueInfo::members() const {
    using K = UnitActionOrderParamKey;
    // Listed by hand, since a key's name doesn't always show its enumeration: VectorReferType goes
    // with UnitActionReferType. An enum key without a case gets the empty list, which leaves the
    // cache and the text form no names to match its text with.
    switch (key) {
    case K::InterpolateType: return base::enumNames<UnitActionInterpolateType>();
    case K::TargetType: return base::enumNames<UnitActionTargetType>();
    case K::MotionType: return base::enumNames<EnemyMotionCategoryType>();
    case K::VectorReferType: return base::enumNames<UnitActionReferType>();
    case K::ExterminationType: return base::enumNames<UnitActionExterminateType>();
    case K::EnemyDestroyType: return base::enumNames<EnemyDestroyMode>();
    case K::ChildType: return base::enumNames<UnitActionPartType>();
    case K::DemoType: return base::enumNames<UnitActionDemoType>();
    case K::LockOnOwnerType: return base::enumNames<UnitActionLockOnOwnerType>();
    case K::InvincibleEffectType: return base::enumNames<UnitActionInvincibleEffectType>();
    case K::AxisType: return base::enumNames<UnitActionAxisType>();
    case K::NodeType: return base::enumNames<EnemyNodeType>();
    case K::LockYAdjustType: return base::enumNames<LockTargetYAdjustType>();
    case K::AnySignalType: return base::enumNames<UnitActionAnySignalType>();
    default: return {};
    }
}
