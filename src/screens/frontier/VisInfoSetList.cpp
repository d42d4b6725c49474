/*
 * Ties the look of each kind of cell to a field name in the asset's data. VisInfoSetList goes
 * through the kinds in order and hands each set its name; get() later picks a set by the same
 * number. The position of a name in the table is therefore the link between data and GlidType.
 */
#include "screens/frontier/VisInfoSetList.h"
#include "engine/ClassInfo.h"
#include "engine/drawing/Material.h"
#include "screens/frontier/StatueMdl.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground {

DATA_ASSET(VisInfoSetList)

void VisInfoSet::fields(engine::Fields& f) {
    // Called directly instead of under a name, so the cell's own fields lie on the same level as
    // labelMat_ and statue_ and mustn't share their names.
    cellVis_.fields(f);
    f("labelMat_", labelMat_);
    f("statue_", statue_);
}

void VisInfoSetList::fields(engine::Fields& f) {
    // Has to follow the order of GlidType: lockedEnemy_ stands at index 3, so that must be the
    // value of LockedEnemy. A kind inserted in the enum needs its name at the same place here, or
    // all kinds after it would read each other's looks. The locked kinds run from 1 to 17 and the
    // open ones from 18 to 35, but with no fixed distance: blank_ is 17 after lockedBlank_, while
    // goal_ is 18 after lockedGoal_, because start_ has no locked form.
    static constexpr const char* names[GlidTypes]{"hidden_",
                                                  "lockedBlank_",
                                                  "lockedGoal_",
                                                  "lockedEnemy_",
                                                  "lockedRare_",
                                                  "lockedPowUpEne_",
                                                  "lockedPowDwnEne_",
                                                  "lockedPowUpAct_",
                                                  "lockedPowDwnAct_",
                                                  "lockedPowUpRwd_",
                                                  "lockedPowDwnRwd_",
                                                  "lockedBoss_",
                                                  "lockedInfo_",
                                                  "lockedScena_",
                                                  "lockedItem_",
                                                  "lockedEndless_",
                                                  "lockedGuard_",
                                                  "lockedTimed_",
                                                  "blank_",
                                                  "start_",
                                                  "goal_",
                                                  "enemy_",
                                                  "rare_",
                                                  "powUpEne_",
                                                  "powDwnEne_",
                                                  "powUpAct_",
                                                  "powDwnAct_",
                                                  "powUpRwd_",
                                                  "powDwnRwd_",
                                                  "boss_",
                                                  "info_",
                                                  "scena_",
                                                  "item_",
                                                  "endless_",
                                                  "guard_",
                                                  "timed_",
                                                  "reachedBtl_",
                                                  "reachedNml_",
                                                  "reachedScena_",
                                                  "reachedEndless_",
                                                  "reachedHitokoeBtl_",
                                                  "reachedHitokoeNml_",
                                                  "search_"};
    // A table with too few names would still compile and leave null pointers at its end, so a new
    // kind needs its line above.
    for (int kind = 0; kind < GlidTypes; kind++) f(names[kind], sets_[size_t(kind)]);
}

}
