#pragma once
#include "core/ComponentEx.h"

class UnitBase;

// On a formation: who belongs to it, and who may shoot. Only so many may at a time, and everybody gets a turn before
// anybody gets a second one.
class FormCtrl : public ComponentEx {
public:
    const std::vector<engine::Ref<UnitBase>>& childUnits() const { return childUnits_; } // who left leaves a gap
    void shotApproveNumber(int number) { approveNumber_ = number; }                      // how many at a time; 0: all

    void add(UnitBase* unitBase, bool isCrue);
    void remove(UnitBase* unitBase);           // with the last one goes the formation
    bool checkShotApprove(UnitBase* unitBase); // uses the member's turn up
    void updateShotApproveList();

    bool isRegistered() const; // all places have been filled
    bool isShotApproveUpdate() const { return choiceShotApproveList_.empty() && checkShotApproveList_.empty(); }

    void destroyed() override { childUnits_.clear(); }

private:
    int placeOf(const UnitBase* unit) const;

    std::vector<engine::Ref<UnitBase>> childUnits_;
    int addedChildCount_ = 0, addedCruesCount_ = 0;
    int approveNumber_ = 0, approveChoice_ = -1;
    // Places in `childUnits_`.
    std::vector<int> choiceShotApproveList_;    // may shoot
    std::vector<int> remainShotApproveList_;    // wait for their turn
    std::vector<int> checkShotApproveList_;     // haven't asked yet
    std::vector<int> exemptionShotApproveList_; // may always
};
