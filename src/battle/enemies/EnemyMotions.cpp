// Motions of an enemy: those that actions ask for, and in between those that follow from how it moves.
#include "battle/enemies/EnemyBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;

constexpr int OutMotion = 10; // so many on, a motion leads back to waiting
constexpr float CrossFadeSeconds = 0.2f;

void EnemyBase::UpdateMotion(Vector3 prevPos, Vector3 prevVec) {
    if (!animator_) return;
    // Requests go before automatic motions. After a requested motion has ended, the enemy stays in
    // it until another request arrives, for instance the one that RequestCommonMotion queues.
    if (isPlayingRequest_ || !requestStates_.empty()) {
        if (requestStates_.empty() || isPlayingMotion()) return;
        // This must be a copy, because the erase would leave a reference to the front invalid.
        const MotionRequest next = requestStates_.front();
        requestStates_.erase(requestStates_.begin());
        return beginMotion(next);
    }
    if (!enemyParams_->isAutoMotion()) return;
    // How the point half a metre ahead has moved, in the enemy's own space: a turn is a movement, too.
    const Vector3 forward = transform()->forward();
    const Vector3 way = Quaternion::fromTo(forward, Vector3::forward()) *
                        ((transform()->position() + forward * 0.5f) - (prevPos + prevVec * 0.5f));
    CommonMotionType motion = CommonMotionType::Wait;
    // The threshold is a speed of 5 units per second: in a step of 0.02 seconds the point must
    // move more than 0.1. Smaller movement counts as waiting.
    if (way.length() > 5 * AppTime::DeltaTime()) {
        if (std::abs(way.x) > std::abs(way.z))
            motion = way.x < 0 ? CommonMotionType::Left : CommonMotionType::Right;
        else
            motion = way.z < 0 ? CommonMotionType::Front : CommonMotionType::Back; // "Back" flies ahead
    }
    if ((playCategory_ == commonCategory_ && playMotion_ == int(motion)) || isPlayingMotion()) return;
    // Changing motion takes two passes. The first sets the flag and, when going to Wait in the
    // normal form, plays the motion that leads out, such as 12 after 2. The second, once that has
    // played, clears the flag and starts whatever motion fits by then.
    if (std::exchange(isPlayingOutMotion_, !isPlayingOutMotion_))
        PlayMotion({commonCategory_, int(motion), 1});
    else if (motion == CommonMotionType::Wait && commonCategory_ == MotionCategoryType::NormalCommon)
        PlayMotion({playCategory_, playMotion_ + OutMotion, 1});
}

void EnemyBase::beginMotion(const MotionRequest& request) {
    // Motion 0 isn't played: it hands control back to the automatic motions and chooses their
    // category. PlayMotion stores no number below 1, so the 0 left in playMotion_ marks that
    // nothing has been chosen yet.
    isPlayingRequest_ = request.motion > 0;
    if (isPlayingRequest_) return PlayMotion(request);
    commonCategory_ = request.category;
    playMotion_ = 0;
}

// The animator isn't checked here; UpdateMotion does so before it calls.
bool EnemyBase::isPlayingMotion() const { return animator_->current().time < 1 || animator_->isInTransition(); }

void EnemyBase::PlayMotion(const MotionRequest& request) {
    // A motion that is already set isn't restarted, and its speed isn't changed either.
    if (request.category == playCategory_ && request.motion == playMotion_) return;
    if (enemyParams_->isEnableTransform() && request.motion == int(CommonMotionType::Change) &&
        request.category != playCategory_)
        return;
    playCategory_ = request.category;
    playMotion_ = std::max(request.motion, 1);
    if (animator_) {
        const std::string number = std::to_string(playMotion_);
        // States are named by a letter for the category and at least two digits: category 1 with
        // motion 3 gives "b03", with motion 12 "b12". If the animator lacks the state, the old one
        // plays on although the new numbers are already noted.
        const std::string state = char('a' + int(playCategory_)) + std::string(number.size() < 2 ? "0" : "") + number;
        if (animator_->hasState(state, 0)) animator_->crossFadeFixed(state, CrossFadeSeconds, 0);
    }
    setMotionSpeed(request.speed);
}

void EnemyBase::setMotionSpeed(float speed) {
    motionSpeedScale_ = speed;
    if (animator_) animator_->speed = AppTime::TimeScale() * speed;
}

void EnemyBase::removeCommonMotion() {
    std::erase_if(requestStates_, [](const MotionRequest& request) { return request.motion < 1; });
}

void EnemyBase::RequestMotion(MotionCategoryType category, int motion, float speed) {
    // Returns to common motion that are still queued are dropped, or the enemy would fall back to
    // waiting between two requested motions.
    removeCommonMotion();
    const MotionRequest request{category, motion, speed};
    isPlayingRequest_ ? requestStates_.push_back(request) : beginMotion(request);
}

void EnemyBase::ForceRequestMotion(MotionCategoryType category, int motion, float speed) {
    if (!enemyParams_->isAutoMotion()) return;
    // With the queue and the flag cleared, RequestMotion begins at once and doesn't wait for the
    // current motion.
    requestStates_.clear();
    isPlayingRequest_ = false;
    RequestMotion(category, motion, speed);
}

void EnemyBase::RequestCommonMotion() {
    MotionCategoryType category = MotionCategoryType::NormalCommon;
    if (enemyParams_ && enemyParams_->isEnableTransform()) {
        // Behind the motion that changes its form, it moves in the other one.
        const MotionRequest last =
            requestStates_.empty() ? MotionRequest{playCategory_, playMotion_, 1} : requestStates_.back();
        const bool isChange = last.motion >= int(CommonMotionType::Change);
        switch (last.category) {
        case MotionCategoryType::NormalCommon:
            category = isChange ? MotionCategoryType::ChangeCommon : MotionCategoryType::NormalCommon;
            break;
        case MotionCategoryType::ChangeCommon:
            category = isChange ? MotionCategoryType::NormalCommon : MotionCategoryType::ChangeCommon;
            break;
        case MotionCategoryType::ChangeUnique: category = MotionCategoryType::ChangeCommon; break;
        default: break;
        }
    }
    // It is queued even when nothing is requested, so UpdateMotion takes it up only after the
    // current motion has played.
    requestStates_.push_back({category, 0, 1});
}
