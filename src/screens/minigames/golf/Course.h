#pragma once
#include "engine/Math.h"
#include "scenario/stage/NodeManager.h"

namespace engine {
class Camera;
class TrailRenderer;
}

// Where drives are hit, and the ball on its way.
namespace Scenario::MiniGame::TapAction::DrivingContest {

struct Launch {
    engine::Vector3 angles; // degrees: up, and to the side
    float speed = 0;
    float drag = 0;                         // seconds in which the way ahead loses half its speed
    float windPower = 0, windDirection = 0; // radians, from ahead to the right
    float lifeTime = 0;                     // seconds
    int effectType = 0;                     // its look
};

// It flies on a curve of its own, not by the physics: the wind takes it along the more the slower it gets.
class Ball : public ComponentEx {
public:
    using Lost = std::function<void(engine::Vector3 where)>;

    void setup(std::function<bool()> isPoase, engine::Vector3 cameraPos, float cameraFar, Lost onLostPos);
    void reset();
    void launch(engine::Vector3 from, const Launch& how);
    bool IsPlay() const { return lifeTime_ > 0; }
    engine::Vector3 LastPos() const { return lastPos_; }
    static engine::Vector3 offset(const Launch& how, float t); // from where it began

    void eachFixedUpdate() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Effect {
        engine::Ref<engine::Object> body;
        engine::Ref<engine::TrailRenderer> trail;
        void reset();
    };
    bool isFlying() const { return IsPlay() && !(isPoase_ && isPoase_()); }

    std::vector<engine::Ref<engine::Object>> ballTemplateList_;
    engine::Ref<engine::TrailRenderer> tr_;
    engine::Vector3 poolPos_{10000, -10000, -10000}; // while it isn't flying
    std::function<bool()> isPoase_;
    Lost onLostPos_;
    std::vector<Effect> effectList_;
    engine::Vector3 cameraPos_, launchPos_, lastPos_;
    float cameraFar_ = 0;
    Launch how_;
    float lifeTime_ = 0, timeCount_ = 0;
};

class Stage : public PageCommon::NodeManager {
public:
    void setup(std::function<bool()> isPoase, Ball::Lost onLostPos);
    void delete_();
    void reset();
    void launch(const Launch& how);
    void setBallVisible(bool isVisible); // the one on the tee
    engine::Vector3 LaunchPos() const;
    engine::Camera* Camera() const { return camera_; }
    bool isFlying() const { return ball_->IsPlay(); }
    float getLastBallLength() const; // over ground
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> teeTemplate_, ballTemplate_;
    std::vector<engine::Ref<engine::Object>> launchEffectTemplateList_, launchEffectList_;
    engine::Ref<engine::Camera> camera_;
    engine::Ref<engine::Object> launcher_, groundObj_, teeObj_, ballObj_;
    engine::Ref<Ball> ball_;
};

}
