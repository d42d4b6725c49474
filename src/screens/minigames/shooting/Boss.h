#pragma once
#include "core/SimpleHFSM.h"
#include "screens/minigames/shooting/Pools.h"

namespace engine {
class Animator;
class SpriteRenderer;
}

// A body of several parts. Each of them can be hit; its motions fire its guns.
namespace Shooting::Boss {

// Tells the body's materials how large the picture is, and how much of it shows.
class MaterialList : public ComponentEx {
public:
    void update();
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Material>> list_;
    float alphaRate = 1;
};

class Body : public ComponentEx {
public:
    Body();
    void setup();
    bool update(float dt); // false: it is over

    // Its motions call these, with a gun's number.
    void shotBullet(int turretIdx);
    void beginShotBulletLP(int turretIdx);
    void endShotBulletLP(int turretIdx);
    void fields(engine::Fields& f) override;

private:
    struct Collider {
        engine::Ref<engine::Transform> parent;
        float r = 1;
        float atkPower = 0;   // a second, by touch
        float damageRate = 1; // of what hits it
        engine::Ref<engine::SpriteRenderer> Renderer;
        void fields(engine::Fields& f);
    };
    struct Turret {
        struct ShotInfo {
            engine::Ref<Bullet::ModelInfo> info;
            float dirDeg = 180; // from straight up, clockwise
            void fields(engine::Fields& f);
        };
        engine::Ref<engine::Transform> parent;
        engine::Vector2 posOffset;
        std::vector<ShotInfo> shotInfo;
        float barrageSpd = 0; // shots a second; 0: one
        void fields(engine::Fields& f);
    };

    class StateMachine : public StateMachineBase::SimpleHFSM::SimpleMachine<StateMachine, Body> {
    public:
        explicit StateMachine(Body& body) : SimpleMachine(body) { transition(stateIdle_); }
        bool IsEnd() const { return CurrentState() == &stateEnd_; }
        void beginBarrage(const Turret& turret);
        void endBarrage(const Turret& turret) { std::erase(stateIdle_.barraging_, &turret); }

    private:
        using SignalEnter = StateMachineBase::SimpleHFSM::SignalEnter;
        using SignalExit = StateMachineBase::SimpleHFSM::SignalExit;
        using SignalTick = StateMachineBase::SimpleHFSM::SignalTick;
        using Event = StateMachineBase::SimpleHFSM::Event;

        struct StateIdle : State<StateIdle> {
            using State::State;
            void handle(const Event& event) override {
                event.to(*this, &StateIdle::onEnter, &StateIdle::onExit, &StateIdle::onTick);
            }
            void onEnter(const SignalEnter&);
            void onExit(const SignalExit&);
            void onTick(const SignalTick& tick);
            std::vector<const Turret*> barraging_;
            float t_ = 0;
            std::vector<float> colDmgT_; // for so long a part is still tinted
        };
        struct StateDeath : State<StateDeath> {
            using State::State;
            void handle(const Event& event) override { event.to(*this, &StateDeath::onEnter, &StateDeath::onTick); }
            void onEnter(const SignalEnter&);
            void onTick(const SignalTick& tick);
            float timeCnt_ = 0;
        };
        struct StateEnd : State<StateEnd> {
            using State::State;
            void handle(const Event&) override {}
        };
        StateIdle stateIdle_{*this};
        StateDeath stateDeath_{*this};
        StateEnd stateEnd_{*this};
    };

    const Turret* turret(int index) const;
    void shot(const Turret& turret);
    void takeHits(const Collider& part, float& tinted);

    uint32_t score = 2000;
    engine::Ref<engine::Animator> mainAnim_;
    float hpMax_ = 100, hp_ = 0;
    std::vector<Collider> collider_;
    engine::Ref<Effect::ModelInfo> deathFx_;
    std::vector<Turret> turret_;
    engine::Ref<MaterialList> matList_;
    engine::Colour damageCol_{1, 1, 1, 1};
    Item::DropInfo itemDropInfo_;
    std::unique_ptr<StateMachine> stateMachine_;
};

class Manager : public ComponentEx {
public:
    Body* spawn(); // null: there is no boss
    void update(float dt);
    void removeAll();
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<Body>> elem_;
    engine::Ref<Body> debugDummyBoss_; // the one that comes
};

}
