#pragma once
#include "base/EnumNames.h"
#include <optional>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

struct HexData;

namespace Ground {

// What the cells of a map look like: each kind has a set of its own in VisInfoSetList.
enum class GlidType {
    Hidden,
    LockedBlank,
    LockedGoal,
    LockedEnemy,
    LockedRare,
    LockedPowUpEne,
    LockedPowDwnEne,
    LockedPowUpAct,
    LockedPowDwnAct,
    LockedPowUpRwd,
    LockedPowDwnRwd,
    LockedBoss,
    LockedInfo,
    LockedScena,
    LockedItem,
    LockedEndless,
    LockedGuard,
    LockedTimed,
    Blank,
    Start,
    Goal,
    Enemy,
    Rare,
    PowUpEne,
    PowDwnEne,
    PowUpAct,
    PowDwnAct,
    PowUpRwd,
    PowDwnRwd,
    Boss,
    Info,
    Scena,
    Item,
    Endless,
    Guard,
    Timed,
    ReachedBtl,
    ReachedNml,
    ReachedScena,
    ReachedEndless,
    ReachedHitokoeBtl,
    ReachedHitokoeNml,
    Search // no kind of hex: it lies over hidden ones
};
constexpr int GlidTypes = 43;

std::optional<GlidType> kindOf(const HexData& hex); // nothing: its cell stays empty

}
}
