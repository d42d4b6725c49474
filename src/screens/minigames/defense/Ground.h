#pragma once
#include "engine/Curve.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
#include "screens/minigames/defense/Blasts.h"

namespace engine {
class BoxCollider;
}

// What is defended, and with what.
namespace Defense {

// Shows how to flick.
class Finger : public engine::Component {
public:
    void init();
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Vector3 startPos_, lastPos_;
    float moveTime_ = 1, eraseTime_ = 0.5f, nowTime_ = 0;
    engine::Curve curve_ = engine::Curve::linear(0, 0, 1, 1);
    engine::Ref<engine::Renderer> render_;
};

// Fires what the player flicks. Its magazine refills by itself.
class Gunner : public engine::Component {
public:
    bool isBreak = false;

    void setup(); // for a new game
    void Reborn();
    void Dead();
    bool shot(); // false: it is empty
    int getAmmoCount() const { return ammo_; }
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void changeGaugeState(int index, bool isOn);
    void setAllowDispStatus(bool isShown);

    int ammoMax_ = 6, ammo_ = 6;
    float gainAmmoTime_ = 2, elapsedAmmoTime_ = 0;
    engine::Ref<engine::SpriteRenderer> renderer_;
    engine::Ref<engine::BoxCollider> collider_;
    float ammoX_ = 8, ammoPosY_ = -26, gaugePosY_ = -36;
    engine::Vector3 gaugeScale_{50, 8, 1};
    engine::Ref<Finger> finger_;
    engine::Ref<engine::Object> allow_; // an arrow at it
    float allowAliveTime_ = 10, allowTime_ = 0;
    std::vector<engine::Ref<engine::SpriteRenderer>> ammoGauge_;
    engine::Ref<engine::Transform> gainGauge_;
};

class City : public engine::Component {
public:
    bool isBreak = false;

    void setup();
    void Reborn();
    void Dead();
    void started() override;
    void fields(engine::Fields& f) override;

private:
    void onHit();

    engine::Ref<engine::Sprite> standup, bronken;
    engine::Ref<engine::SpriteRenderer> sprite_;
    engine::Ref<engine::BoxCollider> collider_;
    engine::Ref<BlastInfo> blast_;
    engine::Ref<BlastSequence> blastSequence_;
};

// All of them.
class BulletManager : public engine::Component {
public:
    void init();
    Gunner* getNearGunner(engine::Vector3 position) const; // null: the nearest one can't fire
    int getGunnerCount() const;
    int geCitiesCount() const;
    void AllGunnerReborn();
    void AllCityReborn();
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<Gunner>> gunnerList_;
    std::vector<engine::Ref<City>> cityList_;
    engine::Ref<BlastInfo> plane_; // the ground
};

}
