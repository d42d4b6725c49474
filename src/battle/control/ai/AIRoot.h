#pragma once
#include "battle/control/ai/AIParameter.h"
#include "battle/control/ai/Task.h"
#include "engine/Subscription.h"

namespace BattleAI {

class RootTask;

// Plays a character for the player, by a finger of its own: decides what to do, does it, and decides anew.
class AIRoot {
public:
    explicit AIRoot(UnitBase& unit);
    ~AIRoot();
    void update(float deltaT);
    void interrupt(AIParameter::InterruptType type, float delay); // what was begun is dropped
    AIParameter& Param() { return param_; }

private:
    void decideAnew();

    AIParameter param_;
    std::unique_ptr<RootTask> rootTask_;
    TaskUpdater updater_;
    float waitTime_ = 0;
    bool isWaiting_ = false;
    engine::Single interrupts_;
};

}
