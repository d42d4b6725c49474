#pragma once
#include "core/ComponentEx.h"
#include "core/FSMBase.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include <functional>

// One seed: it bursts out, hovers, and flies to the player.
class ItemPrizeSPSeed : public ComponentEx {
public:
    struct Flight {
        engine::Vector3 from;
        float spawnTime = 0.2f, stayTime = 0.6f, speed = 10, spreadRange = 3, accelTime = 5;
        std::function<void()> onGet = {};
    };
    void set(Flight flight);
    bool update(); // false: it has arrived
    void destroy();

    void fields(engine::Fields& f) override;

private:
    int stateSpawn(int signal);
    int stateStay(int signal);
    int stateGo(int signal);
    int stateEnd(int signal);

    engine::Curve spawnCurve_, accelCurve_;
    Flight flight_;
    engine::Vector3 spreadPos_;
    float time_ = 0; // in the present state
    StateMachineBase::FSMBase state_;
};
