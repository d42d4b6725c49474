/*
 * Holds the value types for space, colour and screen areas, nearly all of them small enough to
 * pass by value and usable in constant expressions. Quaternions turn vectors directly, or
 * Matrix4::placed bakes position, rotation and scale into sixteen floats; in both kinds of product
 * the right operand acts first. The clamped lerps for vectors and Colour limit t and hand over to
 * lerpUnclamped. Equality differs by type: vectors, Colour and Quaternion compare with a
 * tolerance, Colour32 and Rect exactly.
 */
#pragma once
#include <cstdint>

// Space as the engine sees it: x right, y up, z forward, left-handed, angles in degrees. Positive pitch looks down,
// positive yaw turns right.
namespace engine {

struct Vector2 {
    float x = 0, y = 0;

    // There is no range check: index 0 is x and whatever else is y, so 2 gives y as well.
    constexpr float& operator[](int i) { return i ? y : x; }
    constexpr float operator[](int i) const { return i ? y : x; }
    constexpr Vector2& operator+=(Vector2 b) { return x += b.x, y += b.y, *this; }
    constexpr Vector2& operator-=(Vector2 b) { return x -= b.x, y -= b.y, *this; }
    constexpr Vector2& operator*=(float s) { return x *= s, y *= s, *this; }
    // Enough for comparing lengths, and it spares the square root.
    constexpr float lengthSquared() const { return x * x + y * y; }
    float length() const { return __builtin_sqrtf(lengthSquared()); }
    Vector2 normalized() const; // a length of 0.00001 or less gives zero
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    // With two numbers z is 0, a point in the plane.
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Implicit, so a Vector2 can be passed where a Vector3 is expected. The way back is explicit
    // or goes through xy(), because it loses z.
    constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr explicit operator Vector2() const { return {x, y}; }
    constexpr Vector2 xy() const { return {x, y}; }

    static constexpr Vector3 one() { return {1, 1, 1}; }
    static constexpr Vector3 right() { return {1, 0, 0}; }
    static constexpr Vector3 up() { return {0, 1, 0}; }
    static constexpr Vector3 forward() { return {0, 0, 1}; }

    // Indices other than 0 and 1 give z, without a range check.
    constexpr float& operator[](int i) { return i == 0 ? x : i == 1 ? y : z; }
    constexpr float operator[](int i) const { return i == 0 ? x : i == 1 ? y : z; }
    constexpr Vector3& operator+=(Vector3 b) { return x += b.x, y += b.y, z += b.z, *this; }
    constexpr Vector3& operator-=(Vector3 b) { return x -= b.x, y -= b.y, z -= b.z, *this; }
    constexpr Vector3& operator*=(float s) { return x *= s, y *= s, z *= s, *this; }
    constexpr float lengthSquared() const { return x * x + y * y + z * z; }
    float length() const { return __builtin_sqrtf(lengthSquared()); }
    Vector3 normalized() const;
};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    // Indices other than 0, 1 and 2 give w, without a range check.
    constexpr float& operator[](int i) { return i == 0 ? x : i == 1 ? y : i == 2 ? z : w; }
    constexpr float operator[](int i) const { return i == 0 ? x : i == 1 ? y : i == 2 ? z : w; }
    constexpr float lengthSquared() const { return x * x + y * y + z * z + w * w; }
    float length() const { return __builtin_sqrtf(lengthSquared()); }
    // Drops w without dividing by it. For a projected point, Matrix4::projected does the division.
    constexpr Vector3 xyz() const { return {x, y, z}; }
};

constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
constexpr Vector2 operator*(Vector2 a, float s) { return {a.x * s, a.y * s}; }
constexpr Vector2 operator*(float s, Vector2 a) { return a * s; }
// Component by component, for scaling each axis by its own factor; dot gives the single number.
constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
// A divisor of 0 is not caught, so the caller has to rule it out.
constexpr Vector2 operator/(Vector2 a, float s) { return {a.x / s, a.y / s}; }
constexpr Vector2 operator/(Vector2 a, Vector2 b) { return {a.x / b.x, a.y / b.y}; }
constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vector3 operator-(Vector3 a) { return {-a.x, -a.y, -a.z}; }
constexpr Vector3 operator*(Vector3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
constexpr Vector3 operator*(float s, Vector3 a) { return a * s; }
constexpr Vector3 operator*(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr Vector3 operator/(Vector3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
constexpr Vector4 operator+(Vector4 a, Vector4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
constexpr Vector4 operator-(Vector4 a, Vector4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }
constexpr Vector4 operator*(Vector4 a, float s) { return {a.x * s, a.y * s, a.z * s, a.w * s}; }
constexpr Vector4 operator*(float s, Vector4 a) { return a * s; }
constexpr Vector4 operator/(Vector4 a, float s) { return {a.x / s, a.y / s, a.z / s, a.w / s}; }

// Equal means so near that nobody sees a difference.
constexpr float sameDistanceSquared = 9.99999944e-11f;
// Squares are compared to spare the root; the limit is a distance of about 0.00001. A gap of
// 0.000005 gives 2.5e-11 and counts as equal, 0.00002 gives 4e-10 and does not. Such equality does
// not chain: a may equal b and b equal c while a and c differ. So these vectors are no good as
// hash keys. Not-a-number equals nothing, itself included.
constexpr bool operator==(Vector2 a, Vector2 b) { return (a - b).lengthSquared() < sameDistanceSquared; }
constexpr bool operator==(Vector3 a, Vector3 b) { return (a - b).lengthSquared() < sameDistanceSquared; }
constexpr bool operator==(Vector4 a, Vector4 b) { return (a - b).lengthSquared() < sameDistanceSquared; }

constexpr float dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float dot(Vector4 a, Vector4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
// Swapping the operands turns the sign around. With these axes right × up is forward: x and y come
// out as 0, z as 1 * 1 - 0 * 0 = 1.
constexpr Vector3 cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float distance(Vector2 a, Vector2 b) { return (a - b).length(); }
inline float distance(Vector3 a, Vector3 b) { return (a - b).length(); }
float angle(Vector2 a, Vector2 b); // 0 to 180
float angle(Vector3 a, Vector3 b);

// Not-a-number fails both comparisons and comes back unchanged.
constexpr float clamp01(float t) { return t < 0 ? 0 : t > 1 ? 1 : t; }
// Stays between a and b: from 10 to 20 with t = 1.5 this gives 20, where lerpUnclamped gives 25.
constexpr float lerp(float a, float b, float t) { return a + (b - a) * clamp01(t); }
constexpr float lerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vector2 lerpUnclamped(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
constexpr Vector3 lerpUnclamped(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
constexpr Vector4 lerpUnclamped(Vector4 a, Vector4 b, float t) { return a + (b - a) * t; }
constexpr Vector2 lerp(Vector2 a, Vector2 b, float t) { return lerpUnclamped(a, b, clamp01(t)); }
constexpr Vector3 lerp(Vector3 a, Vector3 b, float t) { return lerpUnclamped(a, b, clamp01(t)); }
constexpr Vector4 lerp(Vector4 a, Vector4 b, float t) { return lerpUnclamped(a, b, clamp01(t)); }
float moveTowards(float from, float to, float most);
Vector3 moveTowards(Vector3 from, Vector3 to, float most);

struct Quaternion {
    // The default is the rotation that turns nothing. That needs w = 1; four zeros would be no
    // rotation.
    float x = 0, y = 0, z = 0, w = 1;

    static constexpr Quaternion identity() { return {}; }
    static Quaternion euler(float pitch, float yaw, float roll); // roll first, then pitch, then yaw
    static Quaternion euler(Vector3 angles) { return euler(angles.x, angles.y, angles.z); }
    static Quaternion about(Vector3 axis, float angle);
    static Quaternion look(Vector3 forward, Vector3 up = Vector3::up()); // along zero: identity
    static Quaternion fromTo(Vector3 from, Vector3 to);                  // straight back turns about up

    Vector3 euler() const;                                           // each 0 to 360
    // Turning the axis round undoes the turn. At another length it is no inverse: for length 2 the
    // product of both has w = 4 instead of 1.
    constexpr Quaternion inverse() const { return {-x, -y, -z, w}; } // of a rotation, whose length is 1
    Quaternion normalized() const;
};

// (a * b) * v is a * (b * v), so the order matters: a parent's rotation stands on the left of its
// child's.
constexpr Quaternion operator*(Quaternion a, Quaternion b) { // turns by b first
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
// Turns the vector with two cross products and no matrix. Needs length 1. Example: a quarter turn
// about y is (0, 0.707, 0, 0.707). For forward, t is (1.414, 0, 0), q.w * t is (1, 0, 0) and the
// last cross product is (0, 0, -1); the sum is (1, 0, 0), so forward has become right.
constexpr Vector3 operator*(Quaternion q, Vector3 v) { // an all-zero one leaves the vector as it is
    Vector3 axis{q.x, q.y, q.z}, t = 2.f * cross(axis, v);
    return v + q.w * t + cross(axis, t);
}
constexpr float dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
// The dot of two unit quaternions is the cosine of half the angle between them, so turns less than
// about 0.16 degrees apart are equal. The sign counts: q and -q turn alike, yet their dot is -1
// and they compare as different. Both must have length 1; an all-zero one does not even equal
// itself.
constexpr bool operator==(Quaternion a, Quaternion b) { return dot(a, b) > 0.999999f; }
float angle(Quaternion a, Quaternion b);              // 0 to 180
Quaternion lerp(Quaternion a, Quaternion b, float t); // the short way, normalised
Quaternion lerpUnclamped(Quaternion a, Quaternion b, float t);
Quaternion turnTowards(Quaternion from, Quaternion to, float mostDegrees);

struct Colour {
    // The default is opaque black; clear() is the one with alpha 0.
    float r = 0, g = 0, b = 0, a = 1;

    static constexpr Colour white() { return {1, 1, 1, 1}; }
    static constexpr Colour black() { return {0, 0, 0, 1}; }
    static constexpr Colour clear() { return {0, 0, 0, 0}; }
    constexpr Colour withAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Vector4 vector() const { return {r, g, b, a}; }
};
// The operators take alpha along and do not clamp: white plus white is 2 in each channel, alpha
// too. Limits apply only on the way to Colour32.
constexpr Colour operator+(Colour a, Colour b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
constexpr Colour operator-(Colour a, Colour b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
constexpr Colour operator*(Colour a, Colour b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
// Fades alpha too; withAlpha on the result can put the old one back.
constexpr Colour operator*(Colour a, float s) { return {a.r * s, a.g * s, a.b * s, a.a * s}; }
// Goes through the Vector4 comparison and so has its tolerance.
constexpr bool operator==(Colour a, Colour b) { return a.vector() == b.vector(); }
constexpr Colour lerpUnclamped(Colour a, Colour b, float t) { return a + (b - a) * t; }
constexpr Colour lerp(Colour a, Colour b, float t) { return lerpUnclamped(a, b, clamp01(t)); }

struct Colour32 {
    uint8_t r = 0, g = 0, b = 0, a = 255;

    constexpr Colour32() = default;
    constexpr Colour32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    // Implicit both ways, so a Colour can be handed over where bytes are wanted. What lies outside
    // 0 to 1 is cut off here.
    constexpr Colour32(Colour c) : r(byte(c.r)), g(byte(c.g)), b(byte(c.b)), a(byte(c.a)) {}
    // Division by 255 maps 255 to 1, and the way back rounds to the same byte: 128 becomes 0.50196
    // and then 128 again.
    constexpr operator Colour() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
    constexpr uint32_t packed() const { // as vertices hold it, red in the lowest byte
        // Each byte is widened before its shift, because 255 << 24 does not fit a signed int. Red
        // 255, green 128, blue 0 and alpha 255 give 0xFF0080FF.
        return uint32_t(r) | uint32_t(g) << 8 | uint32_t(b) << 16 | uint32_t(a) << 24;
    }
    constexpr bool operator==(const Colour32&) const = default;

private:
    // Adding 0.5 rounds to the nearest: 0.5 * 255 + 0.5 is 128, where plain cutting gives 127. The
    // clamp has to come first, since converting a float outside the byte's range is undefined; 1
    // gives 255.5 and so 255.
    static constexpr uint8_t byte(float v) { return static_cast<uint8_t>(clamp01(v) * 255 + 0.5f); }
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    // Corners in the wrong order give a negative size, and such a rectangle contains no point.
    static constexpr Rect between(Vector2 min, Vector2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
    constexpr Vector2 min() const { return {x, y}; }
    constexpr Vector2 max() const { return {x + width, y + height}; }
    constexpr Vector2 size() const { return {width, height}; }
    constexpr Vector2 centre() const { return {x + width / 2, y + height / 2}; }
    // The edges at x and y belong to it, the opposite ones do not, so a point on the border of two
    // neighbours lies in just one. From 0 with a width of 10, x = 0 is inside and x = 10 is
    // outside.
    constexpr bool contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    // Rectangles that merely touch do not overlap, as the comparisons are strict.
    constexpr bool overlaps(Rect b) const {
        return x < b.x + b.width && b.x < x + width && y < b.y + b.height && b.y < y + height;
    }
    constexpr bool operator==(const Rect&) const = default;
};

// Column after column, as the graphics device takes it.
struct Matrix4 {
    // Starts as the identity. The position lies in m[12] to m[14], the fourth column.
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    // Takes the row first although memory runs by columns: (0, 3) is m[12], the x of the position.
    // Indices are not checked.
    constexpr float& operator()(int row, int column) { return m[column * 4 + row]; }
    constexpr float operator()(int row, int column) const { return m[column * 4 + row]; }

    static Matrix4 placed(Vector3 position, Quaternion rotation, Vector3 scale);
    static Matrix4 placed(const Matrix4& in, Vector3 position, Quaternion rotation, Vector3 scale); // in × placed(…)
    static Matrix4 perspective(float verticalDegrees, float aspect, float near, float far);
    static Matrix4 orthographic(float left, float right, float bottom, float top, float near, float far);

    // What was flattened to nothing along an axis comes back as 0 there, not as not-a-number.
    Matrix4 inverse() const;
    Vector3 point(Vector3 p) const;     // with the position
    Vector3 projected(Vector3 p) const; // and divided by w
    Vector3 direction(Vector3 v) const; // without the position
    Vector3 position() const { return {m[12], m[13], m[14]}; }
    Quaternion rotation() const;
    Vector3 scale() const;
};
// Scales first, then turns, then moves. The rotation must have length 1, or the result is scaled
// or skewed as well. Doubling x, y and z up front takes the factor 2 out of the products below.
inline Matrix4 Matrix4::placed(Vector3 position, Quaternion q, Vector3 scale) {
    const float x = q.x + q.x, y = q.y + q.y, z = q.z + q.z;
    const float xx = q.x * x, yy = q.y * y, zz = q.z * z, xy = q.x * y, xz = q.x * z, yz = q.y * z;
    const float wx = q.w * x, wy = q.w * y, wz = q.w * z;
    // Each row of this list is one column of the matrix: where the x, y and z axes end up, times
    // their scale, then the position. After a quarter turn about y the third is (1, 0, 0), so
    // forward points right.
    return {{(1 - (yy + zz)) * scale.x, (xy + wz) * scale.x, (xz - wy) * scale.x, 0, //
             (xy - wz) * scale.y, (1 - (xx + zz)) * scale.y, (yz + wx) * scale.y, 0, //
             (xz + wy) * scale.z, (yz - wx) * scale.z, (1 - (xx + yy)) * scale.z, 0, //
             position.x, position.y, position.z, 1}};
}

// Gives what in * placed(position, q, scale) gives, up to rounding, but skips the multiplications
// with the known bottom row 0, 0, 0, 1. A change to the formula in one placed has to be made in
// the other.
inline Matrix4 Matrix4::placed(const Matrix4& in, Vector3 position, Quaternion q, Vector3 scale) {
    using Column [[gnu::vector_size(16), gnu::aligned(4), gnu::may_alias]] = float;
    // Four floats are handled at once. The type asks for an alignment of 4 only, since m promises
    // no more than that of a float.
    const auto* columns = reinterpret_cast<const Column*>(in.m);
    const Column a = columns[0], b = columns[1], c = columns[2], d = columns[3];
    const float x = q.x + q.x, y = q.y + q.y, z = q.z + q.z;
    const float xx = q.x * x, yy = q.y * y, zz = q.z * z, xy = q.x * y, xz = q.x * z, yz = q.y * z;
    const float wx = q.w * x, wy = q.w * y, wz = q.w * z;
    Matrix4 out;
    auto* to = reinterpret_cast<Column*>(out.m);
    to[0] = (a * (1 - (yy + zz)) + b * (xy + wz) + c * (xz - wy)) * scale.x;
    to[1] = (a * (xy - wz) + b * (1 - (xx + zz)) + c * (yz + wx)) * scale.y;
    to[2] = (a * (xz + wy) + b * (yz - wx) + c * (1 - (xx + yy))) * scale.z;
    // A position has w = 1, so the last column of in is added whole.
    to[3] = a * position.x + b * position.y + c * position.z + d;
    return out;
}

// Each column of the result is a applied to that column of b, as a sum of a's columns weighted by
// b's four numbers. The result is built apart from both operands, so a = a * b works.
inline Matrix4 operator*(const Matrix4& a, const Matrix4& b) { // b first
    using Column [[gnu::vector_size(16), gnu::aligned(4), gnu::may_alias]] = float;
    Matrix4 out;
    const auto* columns = reinterpret_cast<const Column*>(a.m);
    const Column x = columns[0], y = columns[1], z = columns[2], w = columns[3];
    // i is where each column of b begins: 0, 4, 8 and 12.
    for (int i = 0; i < 16; i += 4)
        reinterpret_cast<Column&>(out.m[i]) = x * b.m[i] + y * b.m[i + 1] + z * b.m[i + 2] + w * b.m[i + 3];
    return out;
}

}
