#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/Routine.h"
#include <functional>
#include <list>

class ItemPrizeSPSeed;

// The seeds that burst out of a beaten enemy and fly to the player. They are made before the battle.
class SPSkillSpawnManager : public ComponentEx {
public:
    using Callback = std::function<void()>;

    void setup(Callback callback);
    void create(engine::Vector3 pos, int count, Callback hitCallback); // called once, when the first one arrives
    bool hasActive() const { return !activeList_.empty(); }
    int Count() const { return static_cast<int>(activeList_.size()); } // bursts
    void allDestroy();                                                 // all arrive in the next frame, without a sound
    static float range(float s, float e);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Group {
        std::vector<engine::Ref<ItemPrizeSPSeed>> list;
        bool isFirst = true, isPlaySE = true;
        Callback callback;
    };
    engine::Routine make(Callback callback);
    void arrive(Group& group);

    engine::Ref<engine::Object> seedTemplate_;
    int count_ = 64;
    float spawnTime_ = 0.2f, stayTime_ = 0.6f, speed_ = 5, spreadRange_ = 5, accelTime_ = 1;
    std::string getSe_ = "se_energy_get_01";
    std::vector<engine::Ref<ItemPrizeSPSeed>> free_;
    bool isMade_ = false;
    std::list<Group> activeList_; // oldest first
};
