/*
 * Keeps the members of a formation in a list and deals out permission to shoot in rounds. Members
 * are known by their place in that list, which the four approval lists hold instead of pointers.
 * The round starts once the last child has been added; each member that asks is struck off, and
 * when nobody is left to ask or to shoot the next round is dealt. Without a limit the rounds are
 * skipped and everybody may shoot.
 */
#include "battle/areas/FormCtrl.h"
#include "battle/areas/FormationMember2D.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"

COMPONENT(FormCtrl)
COMPONENT(FormationMember2D)
COMPONENT(GimmickManager)

static bool erase(std::vector<int>& places, int place) { // one of them
    auto found = std::find(places.begin(), places.end(), place);
    if (found == places.end()) return false;
    places.erase(found);
    return true;
}

static bool contains(const std::vector<int>& places, int place) {
    return std::find(places.begin(), places.end(), place) != places.end();
}

// An enemy with neither shots nor children is exempt too, so it takes no turn away from the
// others. A unit without enemy parameters is not exempt.
static bool mayAlwaysShoot(const UnitBase& unit) {
    const EnemyBase* enemy = unit.EnemyBase();
    const EnemyParams* params = enemy ? enemy->enemyParams() : nullptr;
    if (!params) return false;
    return params->isExemptionShotRestriction() || (params->shotList.empty() && params->childIds.empty());
}

int FormCtrl::placeOf(const UnitBase* unit) const {
    if (!unit) return -1;
    for (size_t i = 0; i < childUnits_.size(); i++)
        if (childUnits_[i] == unit) return static_cast<int>(i);
    return -1;
}

// Only children count here; those added as isCrue are members but fill none of the expected
// places.
bool FormCtrl::isRegistered() const { return addedChildCount_ >= transform()->childCount(); }

void FormCtrl::add(UnitBase* unitBase, bool isCrue) {
    const int place = static_cast<int>(childUnits_.size());
    childUnits_.emplace_back(unitBase);
    // Exemption is decided once, on joining. A null unit still takes up a place and is counted.
    if (unitBase && mayAlwaysShoot(*unitBase)) exemptionShotApproveList_.push_back(place);
    ++(isCrue ? addedCruesCount_ : addedChildCount_);
    if (isRegistered() && isShotApproveUpdate()) updateShotApproveList();
}

void FormCtrl::remove(UnitBase* unitBase) {
    const int place = placeOf(unitBase);
    if (place < 0) return;
    // The place is emptied, not erased, because erasing it would shift the later members and make
    // the places in the approval lists point at the wrong ones.
    childUnits_[static_cast<size_t>(place)] = nullptr;
    if (approveNumber_ > 0) {
        erase(checkShotApproveList_, place);
        erase(remainShotApproveList_, place);
        if (erase(choiceShotApproveList_, place) && isShotApproveUpdate()) updateShotApproveList();
    }
    const bool isEmpty = std::none_of(childUnits_.begin(), childUnits_.end(), [](auto& unit) { return bool(unit); });
    // While places are still being filled, an empty formation is kept for those to come.
    if (isRegistered() && isEmpty) engine::destroy(object());
}

bool FormCtrl::checkShotApprove(UnitBase* unitBase) {
    if (approveNumber_ <= 0) return true;
    const int place = placeOf(unitBase);
    if (place < 0) return false;
    if (contains(exemptionShotApproveList_, place)) return true;
    // The answer is fixed before a new round may be dealt, so a member picked again by that round
    // has to ask once more.
    const bool isApproved = erase(choiceShotApproveList_, place);
    erase(checkShotApproveList_, place);
    if (isShotApproveUpdate()) updateShotApproveList();
    return isApproved;
}

// A new round. Who still waits from the last one comes first; the others are taken evenly out of the list.
void FormCtrl::updateShotApproveList() {
    if (approveNumber_ < 1) return;
    const auto most = static_cast<size_t>(approveNumber_);
    auto &choice = choiceShotApproveList_, &remain = remainShotApproveList_;
    for (int place = 0; place < static_cast<int>(childUnits_.size()); place++)
        if (childUnits_[static_cast<size_t>(place)] && !contains(exemptionShotApproveList_, place))
            checkShotApproveList_.push_back(place);
    // Too few wait to fill a round, so they all go in and everyone else queues anew. With members
    // 0 to 4, two at a time and only 0 waiting, 0 is chosen and 1, 2, 3 and 4 wait; the step is 1,
    // so 2 joins it.
    if (remain.size() < most) {
        choice.insert(choice.end(), remain.begin(), remain.end());
        remain.clear();
        for (int place : checkShotApproveList_)
            if (!contains(choice, place)) remain.push_back(place);
        approveChoice_ = -1;
    }
    if (remain.empty() || choice.size() >= most) return;
    if (most - choice.size() >= remain.size()) {
        choice.insert(choice.end(), remain.begin(), remain.end());
        remain.clear();
        return;
    }
    const int waiting = static_cast<int>(remain.size());
    const int step = std::max(1, waiting / (approveNumber_ + 1));
    // With ten members and two at a time the step is 10 / 3 = 3, which picks places 3 and 6.
    approveChoice_ = approveChoice_ < 0 ? step : approveChoice_ % waiting;
    while (choice.size() < most) {
        choice.push_back(remain[static_cast<size_t>(approveChoice_)]);
        approveChoice_ = (approveChoice_ + step) % waiting;
    }
    for (int place : choice) erase(remain, place);
    // The picks have left the list, so the position moves back by as many: 9 becomes 7 in the
    // example. If it falls below 0, the next round starts at its step again.
    approveChoice_ -= approveNumber_;
}
