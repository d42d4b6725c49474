/*
 * Turns the pilot's intentions into finger movements, queued on the unit's mouse control as down,
 * wait and up. For shots and blows, enter queues a gesture and sets how long it lasts, while tick
 * counts that time and replaces the gesture when bullets come too near. For a charge shot the
 * finger goes down in enter and is led on in each tick until it is let go. Where to move comes
 * from the range, the character's trends and the movable map.
 */
#include "battle/control/ai/GestureTasks.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/ai/AIRoot.h"
#include "battle/hud/targets/LockRangeMode.h"
#include "battle/units/UnitBase.h"
#include <cmath>

namespace BattleAI {

using engine::clamp01;
using engine::lerp;
using engine::Vector2;
using engine::Vector3;
using Queue = MouseCtrl::EmulateQueueType;
using Range = BattleUI::LockRangeMode;

static constexpr Vector2 middle, up{0, 1};
static constexpr float normalShotFrontTime_ = 1.1f; // of a shot that she takes on the move

static Range rangeOf(const UnitBase& unit) {
    return unit.ActionCtrl() ? unit.ActionCtrl()->getUIRangeMode() : Range::OutOfRange;
}
static Vector2 flat(Vector3 direction) { return {direction.x, direction.z}; } // up on the screen is ahead

// Queues one whole stroke. The finger is released at the end of it, except that a stroke ending in
// the middle is released at its start point.
static void swipe(MouseCtrl& touch, Vector2 from, Vector2 to, float time) {
    touch.addQueue(Queue::Down, 0, middle);
    touch.addQueue(Queue::Wait, time, from, to);
    touch.addQueue(Queue::Up, 0, to == middle ? from : to);
}
static void tap(MouseCtrl& touch, float time = 0.01f) { touch.emulateTap(middle, time, false); }

// How far she goes ahead while she shoots; below 0 back.
static float shotForce(Range range, float trend) {
    // A trend of 0 gives the first number and 1 the second: at Short range and 0.5 she goes back
    // with 0.6.
    switch (range) {
    case Range::Short: return lerp(-0.2f, -1, trend);
    case Range::Middle: return lerp(0, -0.5f, trend);
    case Range::Long: return lerp(0.1f, -0.2f, trend);
    case Range::OutOfRange: return lerp(0.7f, 0.3f, trend);
    }
    return 0;
}

// --- shots

void NormalShotTask::enter() {
    AIParameter& param = Target.Param();
    timeCnt_ = taskTime_ = 0;
    isAvoid_ = param.Rand.range(0.f, 1.f) < param.Level.NormalShotAvoidProbability;
    MouseCtrl* touch = param.Unit.getMouseCtrl();
    if (!touch) return;
    const float force = shotForce(rangeOf(param.Unit), param.trendDistance + 0.5f);
    // Her way ahead or back, unless she avoids: then it is the safe direction scaled by the
    // threat, so without bullets it is zero and she shoots standing.
    Vector2 way{0, force};
    if (isAvoid_)
        way = flat(param.Map.getSafeDirection(Vector3::forward(), force, 0.5f)) * clamp01(param.Map.getRoughThreat());
    // Squared, so strokes shorter than 0.1 are left out.
    const bool isMoving = way.lengthSquared() >= 0.01f;
    if (isMoving) swipe(*touch, middle, way, 0.5f);
    taskTime_ = isMoving ? normalShotFrontTime_ : 0.2f;
    tap(*touch);
}

bool NormalShotTask::tick(float deltaT) {
    AIParameter& param = Target.Param();
    timeCnt_ += deltaT;
    if (isAvoid_ && param.Map.getRoughThreat() >= param.getAvoidThreat()) {
        if (MouseCtrl* touch = param.Unit.getMouseCtrl()) {
            // What is left of the first gesture would otherwise play out before the dodge.
            touch->clearQueue();
            swipe(*touch, middle,
                  flat(param.Map.getSafeDirection(Vector3::forward(), param.trendDistance * 0.25f, 0.5f)), 0.4f);
            tap(*touch);
        }
        timeCnt_ = 0;
        taskTime_ = normalShotFrontTime_;
        // One dodge per shot; further ones would start the time over again and again.
        isAvoid_ = false;
    }
    return timeCnt_ < taskTime_;
}

void ChargeShotTask::enter() {
    timeCnt_ = avoidTimeCnt_ = 0;
    chargeTime_ = Target.Param().getShotChargeTime();
    lastTouchPos_ = middle;
    isAvoid_ = false;
    // Stays down until tick queues the Up, since the hold is the charge.
    if (MouseCtrl* touch = Target.Param().Unit.getMouseCtrl()) touch->addQueue(Queue::Down, 0, middle);
}

bool ChargeShotTask::tick(float deltaT) {
    AIParameter& param = Target.Param();
    // Drawn anew about every half second, when the count has gone back to 0, so she may change her
    // mind during a long charge.
    if (avoidTimeCnt_ <= 0) isAvoid_ = param.Rand.range(0.f, 1.f) < param.Level.ChargeShotAvoidProbability;
    avoidTimeCnt_ += deltaT;
    if (avoidTimeCnt_ >= 0.5f) avoidTimeCnt_ = 0;
    timeCnt_ += deltaT;

    Vector2 target;
    const Range range = rangeOf(param.Unit);
    if (timeCnt_ < chargeTime_) {
        const float threat = clamp01(param.Map.getRoughThreat());
        if (isAvoid_ && threat > param.getSafeThreat()) {
            target = flat(param.Map.getSafeDirection({lastTouchPos_.x, 0, lastTouchPos_.y}, 0.5f, 0.5f)) * threat;
        } else {
            const float force = shotForce(range, (param.trendDistance + 1) * 0.5f);
            // With a trend of 0.5 at Long range the force is -0.05, and she stands.
            target = {0, std::abs(force) <= 0.1f ? 0 : force};
        }
    } else if (range != Range::OutOfRange) {
        if (MouseCtrl* touch = param.Unit.getMouseCtrl()) {
            // Waits still queued would delay the release.
            touch->clearQueue();
            touch->addQueue(Queue::Up, 0, lastTouchPos_);
            tap(*touch);
        }
        return false;
    } else {
        // Charged but too far away: she keeps holding and goes nearer, with a force of 0.25 at an
        // aggress trend of 0.
        const float force = lerp(0.1f, 0.4f, (param.trendAggress + 1) * 0.5f);
        target = isAvoid_ ? flat(param.Map.getSafeDirection(Vector3::forward(), force, 0.5f)) : Vector2{0, force};
    }
    moveTouch(target, deltaT);
    return true;
}

void ChargeShotTask::moveTouch(Vector2 target, float deltaT) {
    constexpr float HALF_LIFE = 0.15f;
    MouseCtrl* touch = Target.Param().Unit.getMouseCtrl();
    if (!touch) return;
    // Share of the old position that is kept: 0.5 for a tick of 0.15 s, 0.25 for one of 0.3 s.
    const float rest = std::pow(0.5f, deltaT / HALF_LIFE);
    Vector2 next = lastTouchPos_ * rest + target * (1 - rest);
    if (std::abs(next.x) <= 0.05f) next.x = 0;
    if (std::abs(next.y) <= 0.05f) next.y = 0;
    touch->addQueue(Queue::Wait, deltaT * 0.5f, lastTouchPos_, next);
    lastTouchPos_ = next;
}

// --- blows

void MeleeTask::enter() {
    AIParameter& param = Target.Param();
    timeCnt_ = taskTime_ = 0;
    isAvoid_ = param.Rand.range(0.f, 1.f) < param.Level.MeleeAvoidProbability;
    MouseCtrl* touch = param.Unit.getMouseCtrl();
    if (!touch) return;
    const Range range = rangeOf(param.Unit);
    if (range == Range::Short || range == Range::Middle) {
        taskTime_ = 0.5f;
        return swipe(*touch, up, middle, 0.1f); // let go where it began: a flick ahead
    }
    taskTime_ = 1.2f;
    // Falls to 0 as the threat nears 1. Without threat and with a neutral trend it is 0.175 at
    // Long range and 0.325 beyond.
    const float force = (1 - clamp01(param.Map.getRoughThreat())) * (param.trendAggress + 1) * 0.5f *
                        (range == Range::Long ? 0.35f : 0.65f);
    swipe(*touch, middle,
          isAvoid_ ? flat(param.Map.getSafeDirection(Vector3::forward(), force, 0.5f)) : Vector2{0, force}, 0.5f);
    tap(*touch, 0.1f);
}

bool MeleeTask::tick(float deltaT) {
    AIParameter& param = Target.Param();
    timeCnt_ += deltaT;
    if (!isAvoid_ || param.Map.getRoughThreat() < param.getAvoidThreat()) return timeCnt_ < taskTime_;
    dodge();
    timeCnt_ = 0;
    taskTime_ = 0.4f;
    isAvoid_ = false;
    return true;
}

void MeleeTask::dodge() {
    AIParameter& param = Target.Param();
    MouseCtrl* touch = param.Unit.getMouseCtrl();
    if (!touch) return;
    touch->clearQueue();
    const Range range = rangeOf(param.Unit);
    // The side step, left or right by chance, is queued first, and the flick ahead follows it.
    if (range == Range::Middle && param.Level.CanFrontStep)
        swipe(*touch, middle, {param.Rand.Random() % 2 ? -1.f : 1.f, 0}, 0.1f);
    if (range == Range::Short || range == Range::Middle || (range == Range::Long && param.Level.CanFrontStep))
        return swipe(*touch, middle, up, 0.1f);
    swipe(*touch, middle, param.Map.getSafeDirection(Vector3::forward(), 0, 0.5f).xy(), 0.5f); // sideways only
    if (range == Range::OutOfRange) tap(*touch, 0.1f);
}

}
