#pragma once
#include "engine/Math.h"
#include <vector>

namespace Sub::Fx {

// Adds up oscillations, each with a delay, a duration and an envelope. Who shakes something asks for the offset.
class Shaker {
public:
    enum class ShakeType { None = -1, FadeOut, FadeIn, Hold };
    enum class RandType { None, XYZ, XY, XZ, YZ }; // the plane of a force that turns again and again
    static constexpr float BASE_SPD = 10, DEFAULT_CYCLE = 0.1f, MIN_CYCLE = 1 / 30.f, MIN_SPD = 0.00001f;

    explicit Shaker(int max) : max_(size_t(max)) {} // what comes on top is dropped

    // A speed of 0.1 is one oscillation a second.
    void addForce(ShakeType type, engine::Vector3 force, float delay, float time, float spd) {
        addForce(type, force, delay, time, {spd, spd, spd});
    }
    void addForce(ShakeType type, engine::Vector3 force, float delay, float time, engine::Vector3 spd);
    void addRandForce(ShakeType type, float force, float delay, float time, float spd) {
        addRandom(RandType::XYZ, type, force, delay, time, spd);
    }
    void addRandForceXY(ShakeType type, float force, float delay, float time, float spd) {
        addRandom(RandType::XY, type, force, delay, time, spd);
    }
    void addRandForceXZ(ShakeType type, float force, float delay, float time, float spd) {
        addRandom(RandType::XZ, type, force, delay, time, spd);
    }
    void addRandForceYZ(ShakeType type, float force, float delay, float time, float spd) {
        addRandom(RandType::YZ, type, force, delay, time, spd);
    }

    void tick(float deltaT);
    void clear();
    engine::Vector3 ShakeOffset() const { return shakeOffset_; }
    int ActiveCount() const { return int(list_.size()); }

private:
    struct Param {
        ShakeType type;
        engine::Vector3 force, spd;
        float delay, time;
        RandType randType = RandType::None;
        float randForce = 0, cycle = 0;
        float delayTimeCnt = 0, timeCnt = 0, cycleTimeCnt = 0;

        bool IsRunning() const { return time > timeCnt; }
        engine::Vector3 tick(float deltaT);
    };
    void addRandom(RandType plane, ShakeType type, float force, float delay, float time, float spd);
    static engine::Vector3 getRandForce(RandType plane, float force);

    size_t max_;
    std::vector<Param> list_;
    engine::Vector3 shakeOffset_;
};

}
