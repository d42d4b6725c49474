/*
 * Keeps a bounded list of running shakes and sums their offsets once per tick(). Each one waits
 * out its delay, then swings as a sine on each axis, scaled by its envelope, until its time is
 * used up. Random ones also draw a new direction after each cycle. The sum can be read until the
 * next tick() or clear().
 */
#include "gfx/Shaker.h"
#include "engine/Random.h"
#include <cmath>

namespace Sub::Fx {

using engine::Quaternion;
using engine::Vector3;

void Shaker::addForce(ShakeType type, Vector3 force, float delay, float time, Vector3 spd) {
    if (list_.size() < max_) list_.push_back({type, force, spd, delay, time});
}

void Shaker::addRandom(RandType plane, ShakeType type, float force, float delay, float time, float spd) {
    if (list_.size() >= max_) return;
    Param param{type, getRandForce(plane, force), {spd, spd, spd}, delay, time, plane, force};
    // A cycle is as long as one oscillation: a speed of 0.1 gives 0.1 / 0.1 = 1 second. MIN_SPD
    // keeps a speed of 0 from dividing by zero.
    param.cycle = std::max(MIN_CYCLE, DEFAULT_CYCLE / std::max(MIN_SPD, std::abs(spd)));
    list_.push_back(param);
}

Vector3 Shaker::getRandForce(RandType plane, float force) {
    const auto angle = [] { return float(engine::Random::range(-90, 90)); };
    switch (plane) {
    case RandType::XYZ: {
        const float x = angle();
        const float y = angle();
        const float z = angle();
        return Quaternion::euler({x, y, z}) * Vector3(force, 0, 0);
    }
    case RandType::XY: return Quaternion::euler({0, 0, angle()}) * Vector3(force, 0, 0);
    case RandType::XZ: return Quaternion::euler({0, angle(), 0}) * Vector3(0, 0, force);
    case RandType::YZ: return Quaternion::euler({angle(), 0, 0}) * Vector3(0, force, 0);
    default: return {};
    }
}

void Shaker::tick(float deltaT) {
    // This also drops an entry with a time of 0 before Param::tick() would divide by it.
    std::erase_if(list_, [](const Param& param) { return !param.IsRunning(); }); // its last offset was still seen
    shakeOffset_ = {};
    for (Param& param : list_) shakeOffset_ = shakeOffset_ + param.tick(deltaT);
}

void Shaker::clear() {
    list_.clear();
    shakeOffset_ = {};
}

Vector3 Shaker::Param::tick(float deltaT) {
    if (delayTimeCnt < delay) {
        delayTimeCnt += deltaT;
        // What a step overshoots the delay by counts as running time: a delay of 0.1 and steps of
        // 0.06 leave 0.02.
        timeCnt += std::max(0.f, delayTimeCnt - delay);
        return {};
    }
    timeCnt = std::min(timeCnt + deltaT, time);
    if (randType != RandType::None && (cycleTimeCnt += deltaT) >= cycle) {
        cycleTimeCnt -= cycle;
        force = getRandForce(randType, randForce);
    }
    const float t = timeCnt / time;
    const float strength = type == ShakeType::Hold      ? 1
                           : type == ShakeType::FadeIn  ? t
                           : type == ShakeType::FadeOut ? 1 - t
                                                        : 0;
    const float turns = timeCnt * 6.2831855f * BASE_SPD;
    return Vector3(force.x * std::sin(spd.x * turns), force.y * std::sin(spd.y * turns),
                   force.z * std::sin(spd.z * turns)) *
           strength;
}

}
