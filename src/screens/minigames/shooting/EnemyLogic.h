#pragma once
#include "engine/Math.h"
#include <array>
#include <memory>
#include <string>

namespace Shooting::Unit {

class ControllerEnemy;

// Moves an enemy, and decides when it shoots.
class EnemyLogicBase {
public:
    bool xinvert = false, yinvert = false;

    static std::unique_ptr<EnemyLogicBase> create(const std::string& logicName); // unknown: along its path
    virtual ~EnemyLogicBase() = default;
    virtual void setup(ControllerEnemy& owner) { owner_ = &owner; }
    virtual bool update(float) { return true; } // false: it goes

protected:
    float aim() const; // at the player, in degrees from straight up; 0 without one
    void fireMain(float angle);

    ControllerEnemy* owner_ = nullptr;
};

// Along its model's path, and gone at the end. Fires all that it has when it comes.
class EnemyLogicDefault : public EnemyLogicBase {
public:
    void setup(ControllerEnemy& owner) override;
    bool update(float dt) override;

private:
    float t_ = 0;
};

// Stays by the player and shoots at it every second.
class EnemyLogicAI001 : public EnemyLogicBase {
public:
    bool update(float dt) override;

private:
    float t_ = 0;
};

// Slides in, turns after the player for ten seconds and shoots, slides out to the side.
class EnemyLogicAI002 : public EnemyLogicBase {
public:
    void setup(ControllerEnemy& owner) override;
    bool update(float dt) override;

private:
    enum EnemyActionOrderState { Sleep, Playing, End };
    struct EnemyActionOrderCtrl {
        EnemyActionOrderState state = Sleep;
        float elapsedTime = 0;
        engine::Vector2 from;
    };
    void play(size_t order, float dt);

    engine::Vector2 pos1_, pos2_; // where it stays, and where it goes
    float angle_ = 0, elapsedTime_ = 0;
    std::array<EnemyActionOrderCtrl, 3> orderCtrls_;
};

}
