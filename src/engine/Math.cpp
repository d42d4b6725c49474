/*
 * Vectors, quaternions and matrices for transforms and cameras. Angles are in degrees for callers
 * and become radians only inside. Matrices act on column vectors and are stored column by column,
 * with the position in the fourth column. Lengths near zero are caught before dividing:
 * normalizing then gives the type's default value, and the functions that build rotations check
 * for that. Vector and quaternion angles, looking and turning all rest on the few helpers at the
 * top.
 */
#include "engine/Math.h"
#include <cmath>
#include <utility>

namespace engine {
namespace {

constexpr float toDegrees = 57.29578f, toRadians = 0.017453292f, tiny = 0.00001f;

template <typename V>
V unit(V v) {
    float length = v.length();
    // Without this limit a vector of almost no length would be blown up into a random direction or
    // NaN.
    return length > tiny ? v / length : V{};
}

// Rounding can push the dot product of two unit vectors just past 1, where acos gives NaN, hence
// the clamping.
float angleOf(float cosine) { return std::acos(std::fmin(std::fmax(cosine, -1), 1)) * toDegrees; }

template <typename V>
V moved(V from, V to, float most) {
    V way = to - from;
    float length = way.length();
    // Lands exactly on `to` when it is within reach, so repeated steps end there instead of
    // swinging around it. From 0 towards 10 with `most` 3, the share is 3/10.
    return length <= most || length == 0 ? to : from + way * (most / length);
}

float turn(float radians) { // 0 to 360, without a jump to 360 for what is almost 0
    float degrees = radians * toDegrees;
    // Thus -90 becomes 270, while -0.00005 becomes 0 and not 359.99995.
    return degrees < -0.0001f ? degrees + 360 : std::fmax(degrees, 0);
}

// Of a matrix of three axes, each of length 1.
Quaternion ofAxes(Vector3 x, Vector3 y, Vector3 z) {
    // The four cases each divide by a different component of the result, picked so that it isn't
    // near 0. A half turn about y has the axes (-1,0,0), (0,1,0), (0,0,-1): the sum is -1, so the
    // y case applies, with s = 4 and the result (0, 1, 0, 0).
    float sum = x.x + y.y + z.z;
    if (sum > 0) {
        float s = std::sqrt(sum + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x > y.y && x.x > z.z) {
        float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    }
    float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

Vector3 column(const Matrix4& m, int i) { return {m(0, i), m(1, i), m(2, i)}; }

// For projections, which have no axes that could be flattened.
Matrix4 inverseOfAny(Matrix4 a) {
    // Gauss-Jordan elimination: `a` is reduced to the identity while `out` takes the same row
    // steps. That works only if a default Matrix4 is the identity.
    Matrix4 out;
    for (int i = 0; i < 4; ++i) {
        // The largest entry left in the column becomes the pivot, which avoids dividing by 0 when
        // a usable row exists and keeps rounding errors small.
        int pivot = i;
        for (int row = i + 1; row < 4; ++row) {
            if (std::fabs(a(row, i)) > std::fabs(a(pivot, i))) pivot = row;
        }
        float by = a(pivot, i);
        if (by == 0) return Matrix4{{}};
        for (int c = 0; c < 4; ++c) {
            std::swap(a(i, c), a(pivot, c));
            std::swap(out(i, c), out(pivot, c));
            a(i, c) /= by;
            out(i, c) /= by;
        }
        for (int row = 0; row < 4; ++row) {
            // Read before the loop, which overwrites a(row, i) on its way through the columns.
            float share = a(row, i);
            if (row == i || share == 0) continue;
            for (int c = 0; c < 4; ++c) {
                a(row, c) -= share * a(i, c);
                out(row, c) -= share * out(i, c);
            }
        }
    }
    return out;
}

}

Vector2 Vector2::normalized() const { return unit(*this); }
Vector3 Vector3::normalized() const { return unit(*this); }

// A vector of no length has no direction, and comes out at 90 degrees to any other.
float angle(Vector2 a, Vector2 b) { return angleOf(dot(a.normalized(), b.normalized())); }
float angle(Vector3 a, Vector3 b) { return angleOf(dot(a.normalized(), b.normalized())); }

float moveTowards(float from, float to, float most) {
    return std::fabs(to - from) <= most ? to : from + std::copysign(most, to - from);
}
Vector3 moveTowards(Vector3 from, Vector3 to, float most) { return moved(from, to, most); }

Quaternion Quaternion::about(Vector3 axis, float angle) {
    float half = angle * toRadians / 2;
    Vector3 v = axis.normalized() * std::sin(half);
    // An axis of no length gives the default quaternion instead of a rotation about nothing.
    return axis.length() > tiny ? Quaternion{v.x, v.y, v.z, std::cos(half)} : Quaternion{};
}

Quaternion Quaternion::euler(float pitch, float yaw, float roll) {
    // The rightmost acts first: roll about z, then pitch about x, then yaw about y.
    // Quaternion::euler() const takes them apart in the same order.
    return about({0, 1, 0}, yaw) * about({1, 0, 0}, pitch) * about({0, 0, 1}, roll);
}

// Cosine and sine of half the angle that has these.
static Vector2 halved(float cosine, float sine) {
    // `more` is the larger of the two and at least 0.7, so dividing by it is harmless; for angles
    // beyond 90 degrees the two change places. For 120 degrees (-0.5, 0.866) `more` is 0.866 and
    // `less` 0.866 / 1.732 = 0.5, so the result is (0.5, 0.866).
    const float more = std::sqrt(0.5f + 0.5f * std::fabs(cosine)), less = std::fabs(sine) / (2 * more);
    return {cosine < 0 ? less : more, std::copysign(cosine < 0 ? more : less, sine)};
}

// Upright: first about the side axis, then about the world's.
static Quaternion lookUpright(Vector3 way) {
    const float flat = way.x * way.x + way.z * way.z, all = flat + way.y * way.y;
    if (all <= tiny * tiny) return {};
    const float across = std::sqrt(flat), length = std::sqrt(all);
    // Looking almost straight up or down leaves no direction to take a yaw from, so it is set to
    // 0.
    const bool isSteep = across <= tiny * length;
    const Vector2 yaw = isSteep ? Vector2(1, 0) : halved(way.z / across, way.x / across);
    const Vector2 pitch = halved(across / length, -way.y / length);
    // The product of the yaw about y and the pitch about x, written out without the terms that are
    // 0.
    return {yaw.x * pitch.y, yaw.y * pitch.x, -yaw.y * pitch.y, yaw.x * pitch.x};
}

Quaternion Quaternion::look(Vector3 forward, Vector3 up) {
    if (up == Vector3::up()) return lookUpright(forward);
    Vector3 z = forward.normalized();
    if (z.lengthSquared() == 0) return {};
    Vector3 x = cross(up, z).normalized();
    // `forward` runs along `up`, so no side axis can be found; the shortest turn from z is taken
    // instead.
    if (x.lengthSquared() == 0) return fromTo({0, 0, 1}, z);
    return ofAxes(x, cross(z, x), z);
}

Quaternion Quaternion::fromTo(Vector3 from, Vector3 to) {
    Vector3 a = from.normalized(), b = to.normalized();
    if (a.lengthSquared() == 0 || b.lengthSquared() == 0) return {};
    float cosine = dot(a, b);
    // For opposite vectors both the cross product and 1 + cosine vanish, so an axis has to be
    // chosen. If `from` is itself vertical, nothing is left of "up" and the right axis serves.
    if (cosine < -0.999999f) {
        Vector3 axis = Vector3::up() - a * a.y; // the part of "up" that a half turn can go about
        return about(axis.length() > 0.001f ? axis : Vector3::right(), 180);
    }
    Vector3 axis = cross(a, b);
    // The cross product is as long as the sine, and sine / (1 + cosine) is the tangent of half the
    // angle, so normalizing is all that's left. At 90 degrees, 1 and 1 become 0.707 and 0.707.
    return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.normalized();
}

Vector3 Quaternion::euler() const {
    Vector3 x = *this * Vector3::right(), y = *this * Vector3::up(), z = *this * Vector3::forward();
    float sine = -z.y;
    // Here the terms that tell yaw from roll are almost 0, so the whole turn is given as yaw and
    // roll is 0.
    if (std::fabs(sine) > 0.999999f) { // straight up or down: roll and yaw are one
        return {turn(std::copysign(1.5707964f, sine)), turn(std::atan2(-x.z, x.x)), 0};
    }
    return {turn(std::asin(sine)), turn(std::atan2(z.x, z.z)), turn(std::atan2(x.y, y.y))};
}

Quaternion Quaternion::normalized() const {
    float length = std::sqrt(dot(*this, *this));
    return length > tiny ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
}

float angle(Quaternion a, Quaternion b) {
    // A quaternion and its negative are the same rotation, so the sign is dropped. Angles below
    // about 0.16 degrees count as 0, because acos is too coarse that close to 1.
    float cosine = std::fmin(std::fabs(dot(a, b)), 1);
    return cosine > 0.999999f ? 0 : std::acos(cosine) * 2 * toDegrees;
}

Quaternion lerpUnclamped(Quaternion a, Quaternion b, float t) {
    // Turning the sign of `b` when the dot product is negative takes the shorter way round.
    float s = dot(a, b) < 0 ? -t : t, rest = 1 - t;
    return Quaternion{a.x * rest + b.x * s, a.y * rest + b.y * s, a.z * rest + b.z * s, a.w * rest + b.w * s}
        .normalized();
}

Quaternion lerp(Quaternion a, Quaternion b, float t) { return lerpUnclamped(a, b, clamp01(t)); }

Quaternion turnTowards(Quaternion from, Quaternion to, float mostDegrees) {
    float whole = angle(from, to);
    // Also catches angles that count as 0, so for a `most` of 0 or more the sine below isn't 0.
    if (whole <= mostDegrees) return to;
    Quaternion way = from.inverse() * to;
    // With w positive the rotation is the one of at most 180 degrees, the same that `whole`
    // measures. Dividing by the sine of half the angle leaves the axis.
    if (way.w < 0) way = {-way.x, -way.y, -way.z, -way.w};
    return (from * Quaternion::about({way.x / std::sin(whole * toRadians / 2), way.y / std::sin(whole * toRadians / 2),
                                      way.z / std::sin(whole * toRadians / 2)},
                                     mostDegrees))
        .normalized();
}

Matrix4 Matrix4::perspective(float verticalDegrees, float aspect, float near, float far) {
    // Looks along +z: w takes the value of z, and after dividing by it `near` lands at -1 and
    // `far` at 1. `near` and `far` must differ, and the aspect must not be 0.
    float f = 1 / std::tan(verticalDegrees * toRadians / 2), depth = far - near;
    return {{f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0, -2 * far * near / depth, 0}};
}

Matrix4 Matrix4::orthographic(float left, float right, float bottom, float top, float near, float far) {
    float width = right - left, height = top - bottom, depth = far - near;
    return {{2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, 2 / depth, 0, -(right + left) / width,
             -(top + bottom) / height, -(far + near) / depth, 1}};
}

Matrix4 Matrix4::inverse() const {
    // A last row other than 0, 0, 0, 1 means a projection, for which the short way through the
    // axes doesn't hold.
    if (m[3] != 0 || m[7] != 0 || m[11] != 0 || m[15] != 1) return inverseOfAny(*this);
    Vector3 axes[3] = {column(*this, 0), column(*this, 1), column(*this, 2)};
    bool flat[3];
    // Noted before the next loop, which puts replacements in place of the flattened axes.
    for (int i = 0; i < 3; ++i) flat[i] = axes[i].lengthSquared() == 0;
    for (int i = 0; i < 3; ++i) { // in place of a flattened axis one across the others
        if (axes[i].lengthSquared() != 0) continue;
        Vector3 a = axes[(i + 1) % 3], b = axes[(i + 2) % 3];
        Vector3 across = cross(a, b);
        if (across.lengthSquared() == 0) {
            Vector3 one = a.lengthSquared() != 0 ? a : b;
            // If the other two axes are parallel or missing, any direction across the remaining
            // one will do. Crossing it with right or up, whichever is clearly not parallel to it,
            // avoids a result of 0.
            across = one.lengthSquared() == 0              ? (i == 0   ? Vector3::right()
                                                              : i == 1 ? Vector3::up()
                                                                       : Vector3::forward())
                     : std::fabs(one.x) < one.length() / 2 ? cross(one, Vector3::right())
                                                           : cross(one, Vector3::up());
        }
        axes[i] = across / across.length();
    }
    float size = dot(cross(axes[0], axes[1]), axes[2]);
    Matrix4 out;
    Vector3 p = position();
    for (int i = 0; i < 3; ++i) {
        // Each row is the cross product of the other two axes over the determinant. A flattened
        // axis gets a row of 0, and the others still invert: scale (2, 0, 1) gives (0.5, 0, 1).
        Vector3 row = flat[i] || size == 0 ? Vector3() : cross(axes[(i + 1) % 3], axes[(i + 2) % 3]) / size;
        for (int c = 0; c < 3; ++c) out(i, c) = row[c];
        out(i, 3) = -dot(row, p);
    }
    return out;
}

Vector3 Matrix4::point(Vector3 p) const { return direction(p) + position(); }

Vector3 Matrix4::projected(Vector3 p) const {
    float w = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
    // Points with w = 0 have no image, so they give the default vector and not infinities.
    return w == 0 ? Vector3() : point(p) / w;
}

Vector3 Matrix4::direction(Vector3 v) const {
    return column(*this, 0) * v.x + column(*this, 1) * v.y + column(*this, 2) * v.z;
}

Vector3 Matrix4::scale() const {
    Vector3 x = column(*this, 0), y = column(*this, 1), z = column(*this, 2);
    // A mirrored matrix has a negative determinant. Which axis was mirrored can't be told from
    // that, so the sign always goes to x, and rotation() keeps to y and z to match.
    return {dot(cross(x, y), z) < 0 ? -x.length() : x.length(), y.length(), z.length()};
}

Quaternion Matrix4::rotation() const {
    Vector3 y = column(*this, 1).normalized(), z = column(*this, 2).normalized();
    // A flattened z is rebuilt from x and y, with a mirrored x turned back first. This must come
    // before y gets its replacement below.
    if (z.lengthSquared() == 0) z = cross(column(*this, 0) * (scale().x < 0 ? -1.f : 1.f), y).normalized();
    if (y.lengthSquared() == 0) y = Vector3::up();
    return Quaternion::look(z, y);
}

}
