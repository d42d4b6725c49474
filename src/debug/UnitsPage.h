#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Routine.h"

class AreaManager;
class Battle;
class UnitBase;
class UnitManager;
class WaveManager;
namespace engine {
class Text;
}

namespace Debug {

// A field with a party of three, dummies to aim at, and buttons in place of the battle's display. It writes how the
// current character is, and notes what she does: how fast she runs, how far a step leads, whom she aims at.
class UnitsPage : public engine::Component {
public:
    static constexpr int UpdateOrder = 15; // after units and their camera

    void started() override;
    void eachUpdate() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine setup();
    void makeField();
    UnitBase* current() const;
    void addDummies(int count, float distance);
    void addGroup(const std::string& enemyId);
    void kill(UnitBase* unit);

    void watch(const UnitBase& unit);
    void watchRun(const UnitBase& unit);
    void watchStamina(const UnitBase& unit);
    void watchTurns(const UnitBase& unit);
    void note(const std::string& what);
    std::string state(const UnitBase& unit) const;

    // A state that is noted when it ends, with how long it took.
    struct Since {
        bool isOn = false;
        double time = 0;
        bool begins(bool now);
        bool ends(bool now, double& seconds);
    };

    engine::Ref<engine::Text> state_, notes_;
    engine::Ref<Battle> battle_;
    engine::Ref<AreaManager> area_;
    engine::Ref<WaveManager> wave_;
    engine::Ref<UnitManager> units_;
    std::vector<std::string> lines_;
    int dummies_ = 0, groups_ = 0, enemies_ = 0;
    bool isReady_ = false;

    engine::Ref<UnitBase> watched_;
    engine::Vector3 place_, start_;
    std::string aim_;
    float fastest_ = 0;
    Since runs_, steps_, unhurt_, dashes_, isTired_, rests_, waits_, mayNotSwap_, stands_, fallen_;
    bool isAllDead_ = false;
};

}
