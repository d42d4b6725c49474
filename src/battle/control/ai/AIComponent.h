#pragma once
#include "core/ComponentEx.h"

class UnitBase;

namespace BattleAI {

class AIRoot;

// On each character: her auto-pilot. It works while she is the current one and the player has switched it on.
class AIComponent : public ComponentEx {
public:
    AIComponent();
    ~AIComponent() override;
    void setup(UnitBase* unit);
    static void forceResetLevel(int level); // for developers: of all there are

    void eachUpdate() override;
    void destroyed() override;

    static inline bool isAIRunning_g_ = true;

private:
    engine::Ref<UnitBase> self_;
    std::unique_ptr<AIRoot> aiRoot_;
};

}
