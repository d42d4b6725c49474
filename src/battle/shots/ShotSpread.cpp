/*
 * Works out where each bullet of a volley flies. A ShotSpread divides the bullets over rings
 * between two angles, and update moves it to the ring and place of a given bullet; calcDirection
 * turns that state into a direction according to the axis type. calcGhostTarget uses the same
 * direction to place an aiming point, and calcBulletAngleQuat gives an offset or random turn.
 */
#include "battle/shots/ShotSpread.h"
#include "base/Convert.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/units/TargetBase.h"
#include "engine/Transform.h"
#include <cmath>
#include <numbers>

using engine::Quaternion;
using engine::Vector3;

// --- layers

ShotSpread::ShotSpread(const ShotEvent& evt, int plusCount) : axisType_(evt.axisType), angle_(evt.angle) {
    const int count = evt.count + plusCount;
    curLayerBulletMaxCount_ = count;
    // Equal angles, no end angle or no bullets mean a single ring; the return also keeps zeros out
    // of the divisions below.
    if (evt.angleEnd == 0 || evt.angle == evt.angleEnd || count <= 0) return;

    // More bullets make smaller steps and so more rings. Angles 10 to 30 with 12 bullets: the step
    // is 30 * 4 / 12 = 10, so two rings lie between, at about 16.7 and 23.3 degrees.
    const float step = evt.angleEnd * 4 / float(count);
    const int between = base::toInteger<int>(std::floor((evt.angleEnd - evt.angle) / step));
    const auto add = [&](float angle) {
        layers_.push_back({.angle = angle, .radius = std::sin(angle * std::numbers::pi_v<float> / 180), .count = 0});
    };
    add(evt.angle);
    for (int i = 1; i <= between; ++i) add(engine::lerp(evt.angle, evt.angleEnd, float(i) / float(between + 1)));
    add(evt.angleEnd);

    float sum = 0;
    for (const Layer& layer : layers_) sum += layer.radius;
    int total = 0;
    for (Layer& layer : layers_) {
        // Shares by the sine of the angle, so wide rings get more bullets, with at least one each.
        // The example gives 1, 2, 3 and 4; the two left over go to the first ring, which ends with
        // 3.
        layer.count = std::max(1, base::toInteger<int>(std::floor(float(count) * layer.radius / sum)));
        total += layer.count;
    }
    layers_.front().count += std::max(0, count - total);
    curLayerBulletMaxCount_ = layers_.front().count;
}

void ShotSpread::update(int bulletIndex) {
    // Expects indices from 0 upwards without gaps, as a call moves on by one ring at most. With
    // rings of 3, 2, 3 and 4, bullet 3 opens the second ring at place 0.
    int place = bulletIndex - curLayerOffsetBulletCount_;
    // What is left over stays in the last layer.
    if (place >= curLayerBulletMaxCount_ && curLayerIndex_ + 1 < layers_.size()) {
        curLayerOffsetBulletCount_ += curLayerBulletMaxCount_;
        const Layer& layer = layers_[++curLayerIndex_];
        angle_ = layer.angle;
        curLayerBulletMaxCount_ = layer.count;
        place = 0;
    }
    // Every other ring stands between its neighbours.
    bulletIndex_ = float(place) + (curLayerIndex_ % 2 == 1 ? 0.5f : 0);
}

// --- the direction of one bullet

Vector3 ShotDefine::calcDirection(Vector3 forward, const ::ShotSpread& spread) {
    using Axis = ShotAxisType;
    const Vector3 up = Vector3::up(), right = Vector3::right();
    const float i = spread.count(), angle = spread.angle();
    const float around = i * 360 / float(spread.maxCount());
    // Angle 10 and three bullets give -10, 0 and 10.
    const float fan = angle * i - angle * float(spread.maxCount() - 1) / 2; // evenly to both sides
    const auto turned = [&](float degrees) { return Quaternion::about(up, degrees) * forward; };
    const auto sideways = [&](Vector3 axis, float degrees, float side) {
        return Quaternion::about(up, side) * (Quaternion::about(axis, degrees) * forward);
    };
    // Read from the right: tilts forward by the angle, rolls the result round, then points the
    // whole cone along the shot.
    const auto cone = [&](float roll) {
        return Quaternion::look(forward) *
               (Quaternion::about(Vector3::forward(), roll) * Quaternion::euler(angle, 0, 0) * Vector3::forward());
    };
    switch (spread.axisType()) {
    case Axis::None: break;
    case Axis::Forward:
    case Axis::FwFanCenter: return turned(fan);
    case Axis::FwFanCenterReverse: return turned(-fan);
    case Axis::FwFanRight: return turned(angle * i);
    case Axis::FwFanLeft: return turned(-(angle * i));
    case Axis::FwAround: return turned(around);
    case Axis::UpAround: return Quaternion::about(forward, around) * up;
    case Axis::Up:
    case Axis::UpLeft: return cone(around);
    case Axis::UpRight: return cone(-around);
    case Axis::RightFanCenter: return sideways(right, fan, 90);
    case Axis::RightFanCenterReverse: return sideways(right, -fan, 90);
    case Axis::LeftFanCenter: return sideways(-right, fan, -90);
    case Axis::LeftFanCenterReverse: return sideways(-right, -fan, -90);
    case Axis::UpToDown: {
        // A nearly vertical forward gives no usable axis, so the bullet then keeps forward.
        const Vector3 axis = engine::cross(up, forward);
        if (axis.length() >= 0.01f) return Quaternion::about(axis.normalized(), fan) * forward;
        break;
    }
    }
    return forward;
}

Quaternion ShotDefine::calcBulletAngleQuat(ShotCtrl& shotCtrl, const ShotEvent& evt, const engine::Transform* node) {
    const auto& params = evt.bulletAngleParams;
    // For Random the two values are limits to either side; a missing one counts as 0.
    float yaw = params.size() > 0 ? params[0] : 0, pitch = params.size() > 1 ? params[1] : 0;
    switch (evt.bulletAngleType) {
    case ShotBulletAngleType::Offset: break;
    case ShotBulletAngleType::Random:
        yaw = shotCtrl.Xorshift().range(-yaw, yaw);
        pitch = shotCtrl.Xorshift().range(-pitch, pitch);
        break;
    default: return {};
    }
    return Quaternion::about(node ? node->up() : Vector3::up(), yaw) *
           Quaternion::about(node ? node->right() : Vector3::right(), pitch);
}

Vector3 ShotDefine::calcGhostTarget(Vector3 position, const TargetBase* targetBase, Vector3 bulletDir,
                                    const ::ShotSpread& spread, GhostRange range) {
    const Vector3 target =
        targetBase ? targetBase->transform()->position() : position + bulletDir.normalized() * range.max;
    // Starts at the target's height, so the distance is measured horizontally and clamped: with a
    // range of 3 to 20, a target 30 away gives 20 and one 1 away gives 3.
    const Vector3 from{position.x, target.y, position.z};
    const Vector3 way = target - from;
    return from + calcDirection(way, spread).normalized() * std::max(range.min, std::min(way.length(), range.max));
}
