/*
 * Keeps a pool of trail balls and flies some of them from a point that one camera sees to a spot
 * on the screen of another. show() draws a random burst offset for each ball and resets the clock.
 * eachUpdate() then derives the positions from the elapsed time, asking for the goal again in each
 * frame. When the last ball has arrived, the camera stays enabled until the capture effect has
 * stopped playing.
 */
#include "screens/frontier/BallFx.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/TrailRenderer.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(BallFx)

constexpr float Quarter = 1.5707964f;

void BallFx::fields(engine::Fields& f) {
    f("cam_", cam_);
    f("ballTemplate_", ballTemplate_);
    f("captureFx_", captureFx_);
    f("openTLen_", openTLen_);
    f("gravTLenMin_", gravTLenMin_);
    f("gravTLenMax_", gravTLenMax_);
    f("openRMin_", openRMin_);
    f("openRMax_", openRMax_);
    f("dstSPosZ_", dstSPosZ_);
}

void BallFx::show(int count, const engine::Camera& eye, Vector3 from, std::function<Vector2()> to) {
    end();
    // The pool only grows. After a larger show the surplus balls stay hidden, since count_ bounds
    // the loop in eachUpdate().
    while (balls_.size() < size_t(count)) {
        balls_.push_back({engine::instantiate(ballTemplate_.get(), transform()), {}});
        balls_.back().body->object()->setLayerOfBranch(object()->layer());
        balls_.back().body->object()->setActive(false);
    }
    const Vector3 ahead = eye.transform()->forward();
    const float first = std::atan2(ahead.z, ahead.x); // none comes out towards the player
    for (Ball& ball : balls_) {
        const float angle = engine::Random::range(first, first + 3 * Quarter);
        const float radius = engine::Random::range(openRMin_.x, openRMax_.x);
        const float height = engine::Random::range(openRMin_.y, openRMax_.y);
        ball.spread = {radius * std::cos(angle), height, radius * std::sin(angle)};
    }
    eye_ = &eye;
    from_ = from;
    to_ = std::move(to);
    animTCnt_ = 0;
    count_ = size_t(count);
    cam_->setFieldOfView(eye.fieldOfView());
    cam_->setEnabled(true);
}

void BallFx::end() {
    for (const Ball& ball : balls_) ball.body->object()->setActive(false);
    count_ = 0;
}

void BallFx::eachUpdate() {
    if (count_ == 0) {
        if (!captureFx_->isPlaying()) cam_->setEnabled(false);
        return;
    }
    // Without the map's camera there is no start point to convert, so the flight is dropped.
    if (!eye_) return end();
    animTCnt_ += engine::Time::delta();
    const Vector2 goal = to_();
    const Vector3 to = transform()->pointToLocal(cam_->screenToWorld({goal.x, goal.y, dstSPosZ_}));
    const float open = std::sin(engine::clamp01(animTCnt_ / openTLen_) * Quarter);
    bool areAllThere = true;
    for (size_t i = 0; i < count_; i++) {
        const auto& [body, spread] = balls_[i];
        const float order = count_ > 1 ? float(i) / float(count_ - 1) : 1;
        // Below 0 while the burst lasts, above 1 on arrival. With the default lengths, three balls
        // have the orders 0, 0.5 and 1, fly for 0.8, 0.95 and 1.1 s, and arrive 1.1, 1.25 and 1.4
        // s after show(). A lone ball takes the longest way.
        const float way = (animTCnt_ - openTLen_) / engine::lerp(gravTLenMin_, gravTLenMax_, order);
        if (way > 1) {
            if (!body->object()->isActive()) continue;
            body->object()->setActive(false);
            captureFx_->transform()->setLocalPosition(to);
            captureFx_->play();
            continue;
        }
        areAllThere = false;
        const float pull = std::max(way, 0.f);
        const Vector3 begin = eye_->transform()->pointToLocal(from_ + spread * open); // as the map's camera sees it
        // Squaring makes the ball start slowly and speed up: at half of its time it has gone a
        // quarter of the way.
        body->transform()->setLocalPosition(engine::lerp(begin, to, pull * pull));
        if (body->object()->isActive()) continue;
        body->object()->setActive(true);
        body->clear(); // or a streak would lead here from its last flight
    }
    if (areAllThere) count_ = 0;
}

}
