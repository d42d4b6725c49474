/*
 * Tests a circle against an upright box, and two turned boxes against each other. A turned box
 * holds its centre, half sizes and two unit directions; rotating it refreshes the directions,
 * which the box test then uses as separating axes.
 */
#include "math/Collider2D.h"
#include <cmath>
#include <stdexcept>

namespace PCollision2D {

void ColliderOBB::setRect(float sx, float sy, float ex, float ey) {
    extents_ = {(ex - sx) / 2, (ey - sy) / 2};
    center_ = {sx + extents_.x, sy + extents_.y};
}

engine::Vector2 ColliderOBB::getDirection(int index) const {
    if (index != 0 && index != 1) throw std::out_of_range("A box has two directions.");
    return directions_[index];
}

void ColliderOBB::rotateByDegree(float angle) {
    // The angle replaces the earlier rotation and is not added to it.
    rotation_ = engine::Quaternion::about({0, 0, 1}, angle);
    applyRotation();
}

void ColliderOBB::applyRotation() {
    directions_[0] = (rotation_ * engine::Vector3::right()).xy();
    directions_[1] = (rotation_ * engine::Vector3::up()).xy();
}

bool ColliderDetector::collideAABBCircle(const ColliderAABB& a, engine::Vector2 p, float r) {
    return collideAABBCircle(a.getMin(), a.getMax(), p, r);
}

bool ColliderDetector::collideAABBCircle(engine::Vector2 min, engine::Vector2 max, engine::Vector2 p, float r) {
    // The squared distance from the circle's centre to the nearest point of the box. For a box
    // from 0 to 2 and a centre at (5, 6) it is 9 + 16 = 25, a hit from r = 5.
    float square = 0;
    for (int i = 0; i < 2; ++i) {
        if (p[i] < min[i]) square += (min[i] - p[i]) * (min[i] - p[i]);
        if (p[i] > max[i]) square += (p[i] - max[i]) * (p[i] - max[i]);
    }
    return square <= r * r;
}

// Two boxes are apart where the shadows that they throw on one of their four axes are.
bool ColliderDetector::collideOBBOBB(const ColliderOBB& a, const ColliderOBB& b) {
    engine::Vector2 way = a.getCenter() - b.getCenter();
    auto apart = [&](const ColliderOBB& own, const ColliderOBB& other) {
        engine::Vector2 size = other.getExtents();
        for (int i = 0; i < 2; ++i) {
            engine::Vector2 axis = own.getDirection(i);
            float shadow =
                obbLengthSegmentOnSeparatedAxis(axis, other.getDirection(0) * size.x, other.getDirection(1) * size.y);
            // The axis is a unit direction of `own`, so its half shadow there is just that extent.
            // One axis with a gap settles it.
            if (std::fabs(dot(way, axis)) > std::fabs(own.getExtents()[i]) + shadow) return true;
        }
        return false;
    };
    return !apart(a, b) && !apart(b, a);
}

float ColliderDetector::obbLengthSegmentOnSeparatedAxis(engine::Vector2 separator, engine::Vector2 e1,
                                                        engine::Vector2 e2) {
    return std::fabs(dot(separator, e1)) + std::fabs(dot(separator, e2));
}

}
