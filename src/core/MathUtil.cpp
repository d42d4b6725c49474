/*
 * Offers vector helpers without state, and an ease that keeps its time and last result between
 * calls. The XZ functions flatten directions and work in a's own frame, so pitch and differences
 * in height don't sway them. The shot prediction solves for the time of the meeting, and the ease
 * takes its rise and fall from the shared curves.
 */
#include "core/MathUtil.h"
#include "engine/Random.h"
#include <cmath>

using engine::Quaternion;
using engine::Vector3;

Vector3 MathUtil::RandomVector() { return RandomVector(Vector3::one()).normalized(); }

Vector3 MathUtil::RandomVector(Vector3 mask) {
    const float x = engine::Random::range(-1.0f, 1.0f);
    const float y = engine::Random::range(-1.0f, 1.0f);
    const float z = engine::Random::range(-1.0f, 1.0f);
    return {mask.x * x, mask.y * y, mask.z * z};
}

float MathUtil::CalcAngle(Vector3 vec1, Vector3 vec2) { return CalcAngle(vec1, vec2, Vector3::up()); }

float MathUtil::CalcAngle(Vector3 vec1, Vector3 vec2, Vector3 n) {
    const float angle = engine::angle(vec1, vec2);
    // The cross product gives the sign: from (0, 0, 1) to (1, 0, 0) it points up, so the angle is
    // +90 for an upward `n`. For opposite vectors it is zero and the angle stays positive.
    return dot(n, cross(vec1, vec2)) < 0 ? -angle : angle;
}

static Vector3 level(Vector3 v) { return {v.x, 0, v.z}; }

// b as a sees it when it looks straight ahead, both on the ground.
static Vector3 seenFrom(Vector3 a, Quaternion look, Vector3 b) { return look.inverse() * (level(b) - level(a)); }

bool MathUtil::isOverOrthogonalLineXZ(Vector3 aPosition, Quaternion aRotation, Vector3 bPosition,
                                      Vector3& crossPosition) {
    const Vector3 ahead = level(aRotation * Vector3::forward());
    // Set first, so that the early return leaves a itself.
    crossPosition = aPosition;
    if (dot(ahead, level(bPosition) - level(aPosition)) > 0) return false;
    const Quaternion look = Quaternion::look(ahead);
    // With a at the origin looking along z and b at (3, 0, -2), this gives (0, 0, -2). The height
    // stays a's.
    crossPosition = aPosition + look * Vector3(0, 0, seenFrom(aPosition, look, bPosition).z);
    return true;
}

Vector3 MathUtil::getSideForwardCornerXZ(Vector3 aPosition, Quaternion aRotation, Vector3 bPosition) {
    const Quaternion look = Quaternion::look(level(aRotation * Vector3::forward()));
    const Vector3 local = seenFrom(aPosition, look, bPosition);
    // `local.y` is 0, since both positions were flattened, so the corner keeps a's height.
    return aPosition + look * Vector3(local.x, local.y, 0);
}

// Solves |d + tvn * ts * time| = ps * time, for which `tvn` must have length 1. With ps = 5, ts =
// 3, the target 4 away and moving at a right angle, k = 16 and disc = 256, so time = 1: the target
// has moved 3 and the shot 5.
bool MathUtil::CalcDeviationPosition(Vector3& q, Vector3 p, float ps, Vector3 t, Vector3 tvn, float ts) {
    constexpr float tiny = 0.000001f;
    // Zeroed up front, so that every failure leaves zero.
    q = {};
    if (std::abs(ps) < tiny) return false;
    const Vector3 d = t - p;
    const float along = dot(d, tvn);
    const float sq = d.lengthSquared();
    const float k = ps * ps - ts * ts;
    float time;
    // At equal speeds the squared term drops out and k can't be a divisor; a linear equation
    // remains.
    if (std::abs(k) >= tiny) {
        const float disc = along * (ts * ts * along) + k * sq;
        if (disc < 0) return false;
        time = (along * ts + std::sqrt(disc)) / k;
    } else {
        const float closing = -2 * ts * along; // as fast as the target
        if (closing == 0) return false;
        time = sq / closing;
    }
    const Vector3 meeting = t + tvn * (time * ts);
    if (!std::isfinite(meeting.x) || !std::isfinite(meeting.y) || !std::isfinite(meeting.z)) return false;
    q = meeting;
    return true;
}

float MathUtil::easeRatio(EaseType easeType, float t) {
    // Runs from 0 to 1 over the second half. EaseInOut at t = 0.75 has late = 0.5 and gives 0.375
    // + 0.5 = 0.875.
    const float late = 2 * (t - 0.5f);
    switch (easeType) {
    case EaseType::EaseIn: return t * t;
    case EaseType::EaseOut: return -(t - 2) * t;
    case EaseType::EaseInOut: return t < 0.5f ? 2 * t * t : -0.5f * late * (late - 2) + 0.5f;
    case EaseType::EaseOutIn: return t < 0.5f ? -0.5f * (2 * t) * (2 * t - 2) : 0.5f * late * late + 0.5f;
    case EaseType::EaseInCubic: return t * t * t;
    case EaseType::EaseOutCubic: return (t - 1) * (t - 1) * (t - 1) + 1;
    default: return t;
    }
}

Vector3 MathUtil::deltaCone(int index) {
    static constexpr Vector3 places[MaxVertexDeltaCone] = {{0, 0.5773503f, 0},
                                                           {0, -0.28867516f, 0.5773503f},
                                                           {-0.5f, -0.28867516f, -0.28867516f},
                                                           {0.5f, -0.28867516f, -0.28867516f}};
    // Indices beyond the last place wrap around, so 5 gives place 1. Negative ones are caught
    // first, since their remainder could be negative.
    return index < 0 ? Vector3() : places[index % MaxVertexDeltaCone];
}

Vector3 MathUtil::wingForm(int index) {
    static constexpr Vector3 places[MaxVertexWingForm] = {{-0.5f, 0, 1.75f}, {0.5f, 0, 1.75f},     {-1, 0.5f, 1},
                                                          {1, 0.5f, 1},      {-1.5f, -0.5f, 0.5f}, {1.5f, -0.5f, 0.5f}};
    return index < 0 ? Vector3() : places[index % MaxVertexWingForm];
}

// Leaves the elapsed time and the last result alone; a reused ease needs `reset` as well.
void MathUtil::CustomEase::setup(EaseType inType, EaseType outType, float inSec, float keepSec, float outSec) {
    inType_ = inType;
    outType_ = outType;
    inSec_ = inSec;
    keepSec_ = keepSec;
    outSec_ = outSec;
    totalSec_ = inSec + keepSec + outSec;
}

void MathUtil::CustomEase::reset() { execSec_ = prevResult_ = 0; }

float MathUtil::CustomEase::update(float deltaTime, Phase& phase) {
    execSec_ += deltaTime;
    float ratio = 1;
    if (execSec_ >= totalSec_) {
        phase = Phase::Finish;
        return 0;
    }
    // A phase of length 0 is skipped, so its ease doesn't divide by zero.
    if (execSec_ < inSec_) {
        phase = Phase::In;
        ratio = execInEase(execSec_);
    } else if (execSec_ < inSec_ + keepSec_) {
        phase = Phase::Keep;
    } else {
        phase = Phase::Out;
        ratio = execOutEase(execSec_ - inSec_ - keepSec_);
    }
    // Keeps a third of the gap to the last result: from 0 towards 1 it gives 0.67, then 0.89. This
    // counts calls, not time.
    return prevResult_ = ratio + (prevResult_ - ratio) * 0.33f;
}

float MathUtil::CustomEase::execInEase(float sec) const { return easeRatio(inType_, sec / inSec_); }
float MathUtil::CustomEase::execOutEase(float sec) const {
    // Runs the curve backwards, from 1 at the start to 0 at `outSec_`.
    return easeRatio(outType_, 1 - engine::clamp01(sec / outSec_));
}
