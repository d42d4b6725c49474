#pragma once
#include "battle/enemies/Radar.h"
#include <map>

// Keeps radars ready, so that none is made in the middle of a fight. Each unit has one for each distance that its
// decision logic asks for, until it goes.
class RadarManager : public ComponentEx {
public:
    static RadarManager* Instance() { return instance_g; } // null outside of battles

    bool IsReady() const { return isReady_; }
    void IsReady(bool value) { isReady_ = value; }
    int Capacity() const { return int(freeItemStack_.size() + activeItemDict_.size()); }
    // Ends when there are so many. Throws once it is ready and more are asked for.
    engine::Stream<engine::Unit> prewarmAsObservable(int count);

    Radar* getOrAlloc(UnitBase* unitBase, float distance);
    Radar* alloc();
    void free(Radar* radar);

    void created() override;
    void eachUpdate() override;
    void eachLateUpdate() override;
    void destroyed() override;

private:
    Radar* createBaseItem();
    Radar* forceAlloc();

    static inline engine::Ref<RadarManager> instance_g;
    std::map<RadarKey, engine::Ref<Radar>> activeItemDict_;
    std::vector<engine::Ref<Radar>> freeItemStack_;
    engine::Ref<Radar> baseItem_;
    int needCapacity_ = 0;
    bool isReady_ = false;
};
