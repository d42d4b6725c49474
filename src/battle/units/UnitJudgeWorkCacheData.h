#pragma once
#include "engine/Ref.h"
#include <vector>

class UnitBase;

namespace UnitCtrl {

// How a unit stands to those that it fights, worked out once a frame.
class UnitJudgeWorkCacheData {
public:
    struct UnitRelation {
        engine::Ref<UnitBase> otherUnitBase;
        float distance = 0;
        float dotAngle = 0; // 0 ahead, 90 at the side, 180 behind
    };

    explicit UnitJudgeWorkCacheData(UnitBase& unitBase) : unitBase_(unitBase) {}
    const std::vector<UnitRelation>& hostileUnitRelationList();
    void clearForFrame();
    static void initRelationList(std::vector<UnitRelation>& outList, const UnitBase& unitBase,
                                 const std::vector<engine::Ref<UnitBase>>& hostileUnits);

private:
    UnitBase& unitBase_; // which owns this
    bool isNeedRefleshRelationList_ = true;
    std::vector<UnitRelation> relationList_;
};

}
