#include "engine/physics/ContactWorld.h"
#include <algorithm>
#include <cmath>

namespace engine {

// --- Shapes

bool Extent::overlaps(const Extent& b) const {
    return min.x <= b.max.x && b.min.x <= max.x && min.z <= b.max.z && b.min.z <= max.z && min.y <= b.max.y &&
           b.min.y <= max.y;
}

ContactShape ContactShape::sphere(Vector3 centre, float radius) { return capsule(centre, centre, radius); }

ContactShape ContactShape::capsule(Vector3 a, Vector3 b, float radius) {
    ContactShape shape;
    shape.a = a;
    shape.b = b;
    shape.radius = radius;
    return shape;
}

ContactShape ContactShape::box(Vector3 centre, Quaternion rotation, Vector3 size) {
    ContactShape shape;
    shape.kind = Kind::Box;
    shape.a = centre;
    shape.axes[0] = rotation * Vector3::right();
    shape.axes[1] = rotation * Vector3::up();
    shape.axes[2] = rotation * Vector3::forward();
    shape.half = {std::abs(size.x) / 2, std::abs(size.y) / 2, std::abs(size.z) / 2};
    return shape;
}

ContactShape ContactShape::mesh(std::shared_ptr<const std::vector<Vector3>> triangles, const Matrix4& placed) {
    ContactShape shape;
    shape.kind = Kind::Mesh;
    shape.triangles = std::move(triangles);
    shape.placed = placed;
    return shape;
}

Extent ContactShape::bounds() const {
    if (kind == Kind::Capsule) {
        const Vector3 r{radius, radius, radius};
        return {Vector3{std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)} - r,
                Vector3{std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)} + r};
    }
    if (kind == Kind::Box) {
        Vector3 reach;
        for (int i = 0; i < 3; ++i)
            for (int j = 0; j < 3; ++j) reach[j] += std::abs(axes[i][j]) * half[i];
        return {a - reach, a + reach};
    }
    if (!triangles || triangles->empty()) return {placed.position(), placed.position()};
    Extent all{Vector3{INFINITY, INFINITY, INFINITY}, Vector3{-INFINITY, -INFINITY, -INFINITY}};
    for (const Vector3 corner : *triangles) {
        const Vector3 p = placed.point(corner);
        for (int i = 0; i < 3; ++i) {
            all.min[i] = std::min(all.min[i], p[i]);
            all.max[i] = std::max(all.max[i], p[i]);
        }
    }
    return all;
}

namespace {

Vector3 nearestOnLine(Vector3 a, Vector3 b, Vector3 p) {
    const Vector3 line = b - a;
    const float square = line.lengthSquared();
    return square > 0 ? a + line * clamp01(dot(p - a, line) / square) : a;
}

// How far a point is out of a box, below 0 inside, and which way leads out.
float fromBox(const ContactShape& box, Vector3 p, Vector3* out) {
    Vector3 local, beyond;
    for (int i = 0; i < 3; ++i) {
        local[i] = dot(p - box.a, box.axes[i]);
        beyond[i] = std::abs(local[i]) - box.half[i];
    }
    const Vector3 outside{std::max(beyond.x, 0.f), std::max(beyond.y, 0.f), std::max(beyond.z, 0.f)};
    const float far = outside.length();
    const int axis = beyond.x > beyond.y ? (beyond.x > beyond.z ? 0 : 2) : (beyond.y > beyond.z ? 1 : 2);
    if (out) {
        *out = {};
        if (far > 0)
            for (int i = 0; i < 3; ++i) *out += box.axes[i] * (std::copysign(outside[i], local[i]) / far);
        else
            *out = box.axes[axis] * std::copysign(1.f, local[axis]);
    }
    return far > 0 ? far : beyond[axis];
}

bool capsules(const ContactShape& a, const ContactShape& b, ContactPoint* point) {
    // The nearest points of two lines, each kept on its line.
    const Vector3 u = a.b - a.a, v = b.b - b.a, w = a.a - b.a;
    const float uu = dot(u, u), vv = dot(v, v), uv = dot(u, v), uw = dot(u, w), vw = dot(v, w);
    float s = 0, t = 0;
    if (vv <= 0) {
        s = uu > 0 ? clamp01(-uw / uu) : 0;
    } else if (uu <= 0) {
        t = clamp01(vw / vv);
    } else {
        const float d = uu * vv - uv * uv;
        s = d > uu * vv * 1e-6f ? clamp01((uv * vw - vv * uw) / d) : 0;
        t = (uv * s + vw) / vv;
        if (t < 0 || t > 1) {
            t = clamp01(t);
            s = clamp01((uv * t - uw) / uu);
        }
    }
    const Vector3 p = a.a + u * s, between = b.a + v * t - p;
    const float reach = a.radius + b.radius, square = between.lengthSquared();
    if (!(square <= reach * reach)) return false;
    if (point) {
        const float length = std::sqrt(square);
        point->normal = length > 0 ? between / length : Vector3::up();
        point->position = p + point->normal * ((a.radius + length - b.radius) / 2);
    }
    return true;
}

// The normal points from the box to the capsule.
bool boxAndCapsule(const ContactShape& box, const ContactShape& capsule, ContactPoint* point) {
    // The distance along the capsule's line first falls, then rises.
    float from = 0, to = capsule.a == capsule.b ? 0 : 1;
    const auto at = [&](float t) { return capsule.a + (capsule.b - capsule.a) * t; };
    while (to - from > 1e-4f) {
        const float third = (to - from) / 3;
        if (fromBox(box, at(from + third), nullptr) < fromBox(box, at(to - third), nullptr))
            to -= third;
        else
            from += third;
    }
    const Vector3 p = at((from + to) / 2);
    Vector3 out;
    const float distance = fromBox(box, p, &out);
    if (!(distance <= capsule.radius)) return false;
    if (point) *point = {p - out * ((distance + capsule.radius) / 2), out};
    return true;
}

bool boxes(const ContactShape& a, const ContactShape& b, ContactPoint* point) {
    // Two boxes are apart if they are along one of fifteen lines.
    const Vector3 between = b.a - a.a;
    float least = INFINITY;
    Vector3 normal;
    const auto apart = [&](Vector3 axis) {
        const float length = axis.length();
        if (length < 1e-4f) return false; // of two edges that run side by side
        axis = axis / length;
        float reach = 0;
        for (int i = 0; i < 3; ++i)
            reach += std::abs(dot(a.axes[i], axis)) * a.half[i] + std::abs(dot(b.axes[i], axis)) * b.half[i];
        const float away = dot(between, axis), depth = reach - std::abs(away);
        if (!(depth >= 0)) return true;
        if (depth < least - 1e-5f) {
            least = depth;
            normal = away < 0 ? -axis : axis;
        }
        return false;
    };
    for (int i = 0; i < 3; ++i)
        if (apart(a.axes[i]) || apart(b.axes[i])) return false;
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j)
            if (apart(cross(a.axes[i], b.axes[j]))) return false;
    if (point) {
        // The middle of what each box reaches out furthest towards the other with.
        const auto furthest = [](const ContactShape& box, Vector3 towards) {
            Vector3 p = box.a;
            for (int i = 0; i < 3; ++i)
                if (const float along = dot(box.axes[i], towards); std::abs(along) > 1e-3f)
                    p += box.axes[i] * std::copysign(box.half[i], along);
            return p;
        };
        const auto within = [](const ContactShape& box, Vector3 p) {
            Vector3 q = box.a;
            for (int i = 0; i < 3; ++i)
                q += box.axes[i] * std::clamp(dot(p - box.a, box.axes[i]), -box.half[i], box.half[i]);
            return q;
        };
        const Vector3 p = within(a, furthest(b, -normal)), q = within(b, furthest(a, normal));
        *point = {(p + q) / 2, normal};
    }
    return true;
}

}

float ContactShape::distance(Vector3 p) const {
    if (kind == Kind::Box) return fromBox(*this, p, nullptr);
    return engine::distance(nearestOnLine(a, b, p), p) - radius;
}

bool touch(const ContactShape& a, const ContactShape& b, ContactPoint* point) {
    using Kind = ContactShape::Kind;
    if (a.kind == Kind::Mesh || b.kind == Kind::Mesh) return false;
    if (a.kind == Kind::Box && b.kind == Kind::Box) return boxes(a, b, point);
    if (a.kind == Kind::Box) return boxAndCapsule(a, b, point);
    if (b.kind == Kind::Capsule) return capsules(a, b, point);
    if (!boxAndCapsule(b, a, point)) return false;
    if (point) point->normal = -point->normal;
    return true;
}

// --- Rays

namespace {

float castOnMesh(const ContactShape& mesh, Vector3 from, Vector3 direction, float length) {
    if (!mesh.triangles) return -1;
    const Matrix4 inverse = mesh.placed.inverse();
    from = inverse.point(from);
    direction = inverse.direction(direction);
    float nearest = INFINITY;
    const auto& corners = *mesh.triangles;
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Vector3 e1 = corners[i + 1] - corners[i], e2 = corners[i + 2] - corners[i];
        const Vector3 p = cross(direction, e2);
        const float d = dot(e1, p);
        if (!(d > 0)) continue; // seen from behind, or along its plane
        const Vector3 s = from - corners[i], q = cross(s, e1);
        const float u = dot(s, p) / d, v = dot(direction, q) / d, t = dot(e2, q) / d;
        if (u >= 0 && v >= 0 && u + v <= 1 && t >= 0 && t <= length) nearest = std::min(nearest, t);
    }
    return std::isfinite(nearest) ? nearest : -1;
}

}

float cast(const ContactShape& shape, Vector3 from, Vector3 direction, float length, float radius) {
    direction = direction.normalized();
    if (direction.lengthSquared() == 0 || !(length >= 0)) return -1;
    if (shape.kind == ContactShape::Kind::Mesh) return castOnMesh(shape, from, direction, length);
    if (shape.distance(from) <= radius) return radius > 0 ? 0 : -1;

    // Only where the ray is near the shape at all.
    const Extent bounds = shape.bounds();
    float begin = 0, end = length;
    for (int i = 0; i < 3; ++i) {
        const float low = bounds.min[i] - radius - from[i], high = bounds.max[i] + radius - from[i];
        if (std::abs(direction[i]) < 1e-9f) {
            if (low > 0 || high < 0) return -1;
            continue;
        }
        const float a = low / direction[i], b = high / direction[i];
        begin = std::max(begin, std::min(a, b));
        end = std::min(end, std::max(a, b));
    }
    // It can go on by as much as it is away from the shape, until it is there.
    float at = begin;
    for (int step = 0; step < 200 && at <= end + 1e-4f; ++step) {
        const float free = shape.distance(from + direction * at) - radius;
        if (free < 1e-4f + at * 1e-6f) return std::min(at, length);
        at += free;
    }
    return -1;
}

void ContactWorld::cast(Vector3 from, Vector3 direction, float length, uint32_t layers, std::vector<Hit>& hits,
                        float radius) const {
    hits.clear();
    direction = direction.normalized();
    for (size_t i = 0; i < entries_.size(); ++i) {
        const Entry& entry = entries_[i];
        if (!order_[i] || !(layers >> entry.layer & 1)) continue;
        const float distance = engine::cast(entry.shape, from, direction, length, radius);
        if (distance < 0) continue;
        Vector3 point = from + direction * distance;
        if (radius > 0 && distance > 0) { // where the sphere's surface meets the shape's
            if (entry.shape.kind == ContactShape::Kind::Box) {
                Vector3 out;
                const float away = fromBox(entry.shape, point, &out);
                point -= out * away;
            } else {
                const Vector3 middle = nearestOnLine(entry.shape.a, entry.shape.b, point);
                point = middle + (point - middle).normalized() * entry.shape.radius;
            }
        }
        hits.push_back({point, distance, int(i)});
    }
}

// --- What touches what

namespace {

constexpr float CellSize = 2;
constexpr int Cells = 4096;    // a power of two; far cells share one
constexpr int MostCells = 256; // what would lie in more is compared with everything instead

int cellOf(float place) { return place > -1e6f && place < 1e6f ? int(std::floor(place / CellSize)) : 0; }

}

void ContactWorld::setMeeting(int a, int b, bool meet) {
    for (const auto& [x, y] : {std::pair(a, b), std::pair(b, a)})
        meets_[x] = meet ? meets_[x] | 1u << y : meets_[x] & ~(1u << y);
}

int ContactWorld::add(Entry entry) {
    int handle = int(entries_.size());
    if (free_.empty()) {
        entries_.emplace_back();
        order_.push_back(0);
        seen_.push_back(0);
    } else {
        handle = free_.back();
        free_.pop_back();
    }
    entries_[handle] = std::move(entry);
    order_[handle] = next_++;
    return handle;
}

void ContactWorld::remove(int handle) {
    entries_[handle] = {};
    order_[handle] = 0;
    free_.push_back(handle);
}

template <class F>
void ContactWorld::inCells(const Extent& bounds, F&& look) const {
    const int fromX = cellOf(bounds.min.x), toX = cellOf(bounds.max.x);
    const int fromZ = cellOf(bounds.min.z), toZ = cellOf(bounds.max.z);
    for (int z = fromZ; z <= toZ; ++z)
        for (int x = fromX; x <= toX; ++x) look((uint32_t(x) * 73856093u ^ uint32_t(z) * 19349663u) & (Cells - 1));
}

void ContactWorld::sortIntoCells() {
    // The fuller layers look, the others are looked up, so that most need no place in the cells: bullets among targets.
    int count[32] = {};
    for (size_t i = 0; i < entries_.size(); ++i)
        if (order_[i]) ++count[entries_[i].layer];
    int layers[32];
    for (int i = 0; i < 32; ++i) layers[i] = i;
    std::sort(layers, layers + 32, [&](int a, int b) { return count[a] != count[b] ? count[a] > count[b] : a < b; });
    probing_ = 0;
    for (const int layer : layers)
        if (!(meets_[layer] & (probing_ | 1u << layer))) probing_ |= 1u << layer;

    standing_.clear();
    large_.clear();
    cells_.assign(Cells + 1, 0);
    bounds_.resize(entries_.size());
    for (size_t i = 0; i < entries_.size(); ++i) {
        const Entry& entry = entries_[i];
        if (!order_[i] || !meets_[entry.layer] || entry.shape.kind == ContactShape::Kind::Mesh) continue;
        bounds_[i] = entry.shape.bounds();
        if (probing_ >> entry.layer & 1) continue;
        const Extent& b = bounds_[i];
        const int64_t wide = int64_t(cellOf(b.max.x) - cellOf(b.min.x) + 1) * (cellOf(b.max.z) - cellOf(b.min.z) + 1);
        if (wide > MostCells || wide < 1) {
            large_.push_back(int(i));
            continue;
        }
        standing_.push_back(int(i));
        inCells(b, [&](uint32_t cell) { ++cells_[cell + 1]; });
    }
    for (int i = 0; i < Cells; ++i) cells_[i + 1] += cells_[i];
    inCell_.resize(cells_[Cells]);
    // Filled from behind, so that each start ends up where it belongs.
    for (auto i = standing_.rbegin(); i != standing_.rend(); ++i)
        inCells(bounds_[*i], [&](uint32_t cell) { inCell_[--cells_[cell + 1]] = *i; });
}

void ContactWorld::compare(int a, int b) {
    const Entry &first = entries_[a], &second = entries_[b];
    if (!(meets_[first.layer] >> second.layer & 1) || !bounds_[a].overlaps(bounds_[b])) return;
    if (first.body == second.body) return; // also where neither has one
    if (order_[a] > order_[b]) return compare(b, a);
    Pair pair{.a = a, .b = b, .orderA = order_[a], .orderB = order_[b]};
    if (touch(first.shape, second.shape, first.solid && second.solid ? &pair.point : nullptr)) pairs_.push_back(pair);
}

void ContactWorld::probe(int handle, bool amongStanding) {
    const Extent& bounds = bounds_[handle];
    const auto look = [&](int other) {
        if (amongStanding && order_[other] <= order_[handle]) return; // each pair once
        compare(handle, other);
    };
    for (const int other : large_) look(other);
    const int64_t wide =
        int64_t(cellOf(bounds.max.x) - cellOf(bounds.min.x) + 1) * (cellOf(bounds.max.z) - cellOf(bounds.min.z) + 1);
    if (wide > MostCells || wide < 1) {
        for (const int other : standing_) look(other);
        return;
    }
    ++probe_;
    inCells(bounds, [&](uint32_t cell) {
        for (int i = cells_[cell + 1]; i < (cell + 2 <= Cells ? cells_[cell + 2] : int(inCell_.size())); ++i) {
            const int other = inCell_[i];
            if (seen_[other] == probe_) continue;
            seen_[other] = probe_;
            look(other);
        }
    });
}

const std::vector<ContactWorld::Pair>& ContactWorld::pass() {
    before_.swap(pairs_);
    pairs_.clear();
    if (isEmpty()) return pairs_;
    sortIntoCells();
    for (size_t i = 0; i < entries_.size(); ++i) {
        const Entry& entry = entries_[i];
        if (!order_[i] || !meets_[entry.layer] || entry.shape.kind == ContactShape::Kind::Mesh) continue;
        const bool probes = probing_ >> entry.layer & 1;
        if (probes || meets_[entry.layer] & ~probing_) probe(int(i), !probes);
    }
    const auto earlier = [](const Pair& x, const Pair& y) {
        return x.orderA != y.orderA ? x.orderA < y.orderA : x.orderB < y.orderB;
    };
    std::sort(pairs_.begin(), pairs_.end(), earlier);
    auto old = before_.begin();
    for (Pair& pair : pairs_) {
        while (old != before_.end() && earlier(*old, pair)) ++old;
        pair.begins = old == before_.end() || earlier(pair, *old);
    }
    return pairs_;
}

}
