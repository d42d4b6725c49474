#pragma once
#include "core/ComponentEx.h"

class Radar;
class UnitBase;

// Keeps radars ready, so that none is made in the middle of a fight, and hands them out.
class RadarManager : public ComponentEx {
public:
    static RadarManager* Instance() { return instance_g; } // null outside of battles

    bool IsReady() const { return isReady_; }
    // Ends when there are so many. Throws once it is ready and more are asked for.
    engine::Stream<engine::Unit> prewarmAsObservable(int count);
    Radar* getOrAlloc(UnitBase* unitBase, float distance);

    void created() override;

private:
    static inline engine::Ref<RadarManager> instance_g;
    bool isReady_ = false;
};
