#pragma once
#include "engine/Math.h"

namespace PCollision2D {

// A box along the axes. Its corners are kept as they are given.
class ColliderAABB {
public:
    int getId() const { return id_; }
    void setId(int id) { id_ = id; }
    void set(engine::Vector2 min, engine::Vector2 max) { min_ = min, max_ = max; }
    engine::Vector2 getMin() const { return min_; }
    engine::Vector2 getMax() const { return max_; }

private:
    int id_ = 0;
    engine::Vector2 min_, max_;
};

// A box turned about its centre.
class ColliderOBB {
public:
    int getId() const { return id_; }
    void setId(int id) { id_ = id; }
    void setRect(float sx, float sy, float ex, float ey); // keeps the rotation
    engine::Vector2 getCenter() const { return center_; }
    void setCenter(engine::Vector2 center) { center_ = center; }
    engine::Vector2 getExtents() const { return extents_; } // half width and half height
    void setExtents(float x, float y) { extents_ = {x, y}; }
    float getRadius() const { return extents_.length(); }
    engine::Vector2 getDirection(int index) const; // 0 or 1, else std::out_of_range
    void rotateByDegree(float angle);              // from the upright, counter-clockwise
    void applyRotation();

private:
    int id_ = 0;
    engine::Vector2 center_, extents_{1, 1};
    engine::Vector2 directions_[2] = {{1, 0}, {0, 1}};
    engine::Quaternion rotation_;
};

// Touching counts as a hit.
class ColliderDetector {
public:
    static bool collideAABBCircle(const ColliderAABB& a, engine::Vector2 p, float r);
    static bool collideAABBCircle(engine::Vector2 min, engine::Vector2 max, engine::Vector2 p, float r);
    static bool collideOBBOBB(const ColliderOBB& a, const ColliderOBB& b);
    static float obbLengthSegmentOnSeparatedAxis(engine::Vector2 separator, engine::Vector2 e1, engine::Vector2 e2);
};

}
