#pragma once
#include "engine/Math.h"

namespace engine {

struct Bounds {
    Vector3 centre, extents; // half of its size

    static Bounds between(Vector3 min, Vector3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }
    Vector3 min() const { return centre - extents; }
    Vector3 max() const { return centre + extents; }
    void add(Vector3 point);
    void add(const Bounds& other);
    bool isEndless() const; // above 1e30 or not finite: never culled
    Bounds transformed(const Matrix4& by) const;
    bool operator==(const Bounds&) const = default;
};

}
