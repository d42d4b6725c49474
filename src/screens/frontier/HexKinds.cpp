/*
 * Chooses the look of a hex from its status, term and type. kindOf settles the special cases
 * first, in an order that decides which one wins, and leaves plain hexes to byType, which searches
 * the table of types. An empty result means that the cell is not drawn.
 */
#include "screens/frontier/HexKinds.h"
#include "core/Diagnostics.h"
#include "screens/frontier/HexData.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground {

using Type = HexData::Type;
using Status = HexData::Status;
using Kind = std::optional<GlidType>;

// One row for each type. An empty reachedWithHint means that the type has no look of its own for a
// cleared hex with a repeated hint.
static const struct {
    Type type;
    const char* name;
    GlidType locked, open;
    Kind reached, reachedWithHint;
} types[] = {
    {Type::Normal, "Normal", GlidType::LockedBlank, GlidType::Blank, GlidType::ReachedNml, GlidType::ReachedHitokoeNml},
    {Type::Enemy, "Enemy", GlidType::LockedEnemy, GlidType::Enemy, GlidType::ReachedBtl, GlidType::ReachedHitokoeBtl},
    {Type::Boss, "Boss", GlidType::LockedBoss, GlidType::Boss, GlidType::ReachedBtl, GlidType::ReachedHitokoeBtl},
    {Type::Rare, "Rare", GlidType::LockedRare, GlidType::Rare, GlidType::ReachedBtl, GlidType::ReachedHitokoeBtl},
    {Type::Scenario, "Scenario", GlidType::LockedScena, GlidType::Scena, GlidType::ReachedScena, {}},
    {Type::Bonus, "Bonus", GlidType::LockedItem, GlidType::Item, GlidType::ReachedNml, GlidType::ReachedHitokoeNml},
    {Type::PowUpEne, "PowUpEne", GlidType::LockedPowUpEne, GlidType::PowUpEne, GlidType::ReachedNml,
     GlidType::ReachedHitokoeNml},
    {Type::PowUpAct, "PowUpAct", GlidType::LockedPowUpAct, GlidType::PowUpAct, GlidType::ReachedNml,
     GlidType::ReachedHitokoeNml},
    {Type::PowUpRwd, "PowUpRwd", GlidType::LockedPowUpRwd, GlidType::PowUpRwd, GlidType::ReachedNml,
     GlidType::ReachedHitokoeNml},
    {Type::PowDwnEne, "PowDwnEne", GlidType::LockedPowDwnEne, GlidType::PowDwnEne, GlidType::ReachedNml,
     GlidType::ReachedHitokoeNml},
    {Type::PowDwnAct, "PowDwnAct", GlidType::LockedPowDwnAct, GlidType::PowDwnAct, GlidType::ReachedNml,
     GlidType::ReachedHitokoeNml},
    {Type::PowDwnRwd, "PowDwnRwd", GlidType::LockedPowDwnRwd, GlidType::PowDwnRwd, GlidType::ReachedNml,
     GlidType::ReachedHitokoeNml},
    {Type::Endless, "Endless", GlidType::LockedEndless, GlidType::Endless, GlidType::ReachedEndless, {}},
};

static Kind byType(const HexData& hex) {
    const bool hasHint = hex.hint != base::Hash() && hex.repeatsHint;
    // Starts as the bare number, so that the error below can still name a type that has no row.
    std::string name = std::to_string(int(hex.type));
    for (const auto& each : types) {
        if (each.type != hex.type) continue;
        name = each.name;
        if (!hex.isClear()) return hex.status == Status::Lock ? each.locked : each.open;
        // An empty entry does not return; the loop runs out and the error reports the type by
        // name.
        if (const Kind kind = hasHint ? each.reachedWithHint : each.reached) return kind;
    }
    Diagnostics::Error::stop("invalid hexType:" + name);
    return {};
}

Kind kindOf(const HexData& hex) {
    const bool isLocked = hex.status == Status::Lock;
    // Status comes before everything else: a timed or guarded hex that is disabled still looks
    // Hidden, and a secret one has no look at all.
    if (hex.status == Status::Disable) return GlidType::Hidden;
    if (hex.status == Status::Secret) return {};
    // Timed wins over guarded, and both win over term and type. Neither asks isClear, so such a
    // hex gets no Reached look here.
    if (hex.isTimed) return isLocked ? GlidType::LockedTimed : GlidType::Timed;
    if (hex.isGuarded) return isLocked ? GlidType::LockedGuard : GlidType::Guard;
    if (hex.term == HexData::Term::Start) return GlidType::Start;
    // The last hex shows its type only once it is cleared, and then only tells Scenario from the
    // rest; until then it is a goal, locked or open.
    if (hex.term == HexData::Term::End) {
        if (hex.isClear()) return hex.type == Type::Scenario ? GlidType::ReachedScena : GlidType::ReachedBtl;
        if (isLocked) return GlidType::LockedGoal;
        return hex.status == Status::UnLock ? Kind(GlidType::Goal) : Kind();
    }
    if (isLocked || hex.status == Status::UnLock || hex.isClear()) return byType(hex);
    Diagnostics::Error::stop("");
    return {};
}

}
