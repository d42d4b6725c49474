/*
 * Templates of two, three and four components with the same basic operators, used through the
 * aliases at the end. Arithmetic is done in T, component by component, and requires clauses hold
 * back what suits only some types: whole-number vectors have no conversion to the engine's and no
 * normalized, and a few members of Vector3Of exist for double alone. The order and type of the
 * members are also their layout in memory.
 */
#pragma once
#include "engine/Math.h"
#include <cmath>
#include <concepts>

// Small vectors beside the engine's: cells of a grid, points in double precision, and the plain records that bone
// physics reads and writes. Whole numbers wrap. Unlike the engine's, a zero vector has no direction: not-a-number.
namespace PMath {

// The type of a length: double stays double, other types, whole numbers included, give float.
template <typename T>
using Norm = std::conditional_t<std::same_as<T, double>, double, float>;

template <typename T>
struct Vector2Of {
    T x{}, y{};

    constexpr Vector2Of() = default;
    constexpr Vector2Of(T x, T y) : x(x), y(y) {}
    // Implicit for float; for double it must be written out, so that a change of precision shows
    // at the call.
    constexpr explicit(!std::same_as<T, float>) Vector2Of(engine::Vector2 v)
        requires std::floating_point<T>
        : x(v.x), y(v.y) {}
    constexpr explicit(!std::same_as<T, float>) operator engine::Vector2() const
        requires std::floating_point<T>
    {
        return {static_cast<float>(x), static_cast<float>(y)};
    }

    constexpr T dot(Vector2Of a) const { return x * a.x + y * a.y; }
    constexpr T normSq() const { return dot(*this); }
    // The squares are summed in T before the cast, so for whole numbers the sum must fit: (3, 4)
    // gives 25 and then 5, while (50000, 0) would need 2.5 billion, more than int32_t holds.
    Norm<T> norm() const { return std::sqrt(static_cast<Norm<T>>(normSq())); }
    // The z of the three-dimensional cross product: (1, 0) with (0, 1) gives 1, the other way
    // round -1; parallel vectors give 0.
    constexpr T cross(Vector2Of a) const { return x * a.y - y * a.x; }
    Vector2Of normalized() const
        requires std::floating_point<T>
    {
        return *this / norm();
    }
    // Exact, member by member: a vector with a not-a-number in it does not equal even itself.
    constexpr bool operator==(const Vector2Of&) const = default;
    friend constexpr Vector2Of operator+(Vector2Of l, Vector2Of r) { return {l.x + r.x, l.y + r.y}; }
    friend constexpr Vector2Of operator-(Vector2Of l, Vector2Of r) { return {l.x - r.x, l.y - r.y}; }
    // A friend defined in the class is no template of its own, so the factor is converted to T and
    // Float2 * 2 compiles.
    friend constexpr Vector2Of operator*(Vector2Of l, T s) { return {l.x * s, l.y * s}; }
    friend constexpr Vector2Of operator*(T s, Vector2Of r) { return r * s; }
    // Whole numbers are cut towards 0, so (-3, 3) / 2 gives (-1, 1), and their divisor must not be
    // 0.
    friend constexpr Vector2Of operator/(Vector2Of l, T s) { return {l.x / s, l.y / s}; }
};

template <typename T>
struct Vector3Of {
    T x{}, y{}, z{};

    constexpr Vector3Of() = default;
    constexpr Vector3Of(T x, T y, T z) : x(x), y(y), z(z) {}
    // Explicit, so that a number is not taken for a vector: adding 2.0 to a Double3 does not
    // compile.
    constexpr explicit Vector3Of(T all)
        requires std::same_as<T, double>
        : x(all), y(all), z(all) {}
    constexpr explicit(!std::same_as<T, float>) Vector3Of(engine::Vector3 v)
        requires std::floating_point<T>
        : x(v.x), y(v.y), z(v.z) {}
    constexpr explicit(!std::same_as<T, float>) operator engine::Vector3() const
        requires std::floating_point<T>
    {
        return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
    }

    constexpr T dot(Vector3Of a) const { return x * a.x + y * a.y + z * a.z; }
    constexpr T normSq() const { return dot(*this); }
    Norm<T> norm() const { return std::sqrt(static_cast<Norm<T>>(normSq())); }
    constexpr Vector3Of cross(Vector3Of a) const { return {y * a.z - z * a.y, z * a.x - x * a.z, x * a.y - y * a.x}; }
    Vector3Of normalized() const
        requires std::floating_point<T>
    {
        return *this / norm();
    }
    Vector3Of abs() const
        requires std::same_as<T, double>
    {
        return {std::fabs(x), std::fabs(y), std::fabs(z)};
    }
    constexpr bool operator==(const Vector3Of&) const = default;
    friend constexpr Vector3Of operator+(Vector3Of l, Vector3Of r) { return {l.x + r.x, l.y + r.y, l.z + r.z}; }
    friend constexpr Vector3Of operator-(Vector3Of l, Vector3Of r) { return {l.x - r.x, l.y - r.y, l.z - r.z}; }
    friend constexpr Vector3Of operator*(Vector3Of l, T s) { return {l.x * s, l.y * s, l.z * s}; }
    friend constexpr Vector3Of operator*(T s, Vector3Of r) { return r * s; }
    friend constexpr Vector3Of operator/(Vector3Of l, T s) { return {l.x / s, l.y / s, l.z / s}; }
    // Axis by axis, not the dot product: (1, 2, 3) * (4, 5, 6) gives (4, 10, 18).
    friend constexpr Vector3Of operator*(Vector3Of l, Vector3Of r)
        requires std::same_as<T, double>
    {
        return {l.x * r.x, l.y * r.y, l.z * r.z};
    }
    // Each axis keeps the sign of the left side: -5.5 % 2 gives -1.5, not 0.5.
    friend Vector3Of operator%(Vector3Of l, T s)
        requires std::same_as<T, double>
    {
        return {std::fmod(l.x, s), std::fmod(l.y, s), std::fmod(l.z, s)};
    }
};

template <typename T>
struct Vector4Of {
    T x{}, y{}, z{}, w{};

    constexpr Vector4Of() = default;
    constexpr Vector4Of(T x, T y, T z, T w) : x(x), y(y), z(z), w(w) {}
    constexpr Vector4Of(engine::Vector4 v)
        requires std::floating_point<T>
        : x(v.x), y(v.y), z(v.z), w(v.w) {}
    constexpr Vector4Of(engine::Quaternion q)
        requires std::floating_point<T>
        : x(q.x), y(q.y), z(q.z), w(q.w) {}
    constexpr operator engine::Vector4() const
        requires std::floating_point<T>
    {
        return {x, y, z, w};
    }
    // Implicit like the one to engine::Vector4, so a call overloaded for both engine types is
    // ambiguous with a Float4 and needs a cast.
    constexpr operator engine::Quaternion() const
        requires std::floating_point<T>
    {
        return {x, y, z, w};
    }

    constexpr T dot(Vector4Of a) const { return x * a.x + y * a.y + z * a.z + w * a.w; }
    constexpr T normSq() const { return dot(*this); }
    // Gives float whatever T is, where the smaller vectors go by Norm.
    float norm() const { return std::sqrt(static_cast<float>(normSq())); }
    Vector4Of normalized() const
        requires std::floating_point<T>
    {
        return *this / norm();
    }
    constexpr bool operator==(const Vector4Of&) const = default;
    friend constexpr Vector4Of operator+(Vector4Of l, Vector4Of r) {
        return {l.x + r.x, l.y + r.y, l.z + r.z, l.w + r.w};
    }
    friend constexpr Vector4Of operator-(Vector4Of l, Vector4Of r) {
        return {l.x - r.x, l.y - r.y, l.z - r.z, l.w - r.w};
    }
    friend constexpr Vector4Of operator*(Vector4Of l, T s) { return {l.x * s, l.y * s, l.z * s, l.w * s}; }
    friend constexpr Vector4Of operator*(T s, Vector4Of r) { return r * s; }
    friend constexpr Vector4Of operator/(Vector4Of l, T s) { return {l.x / s, l.y / s, l.z / s, l.w / s}; }
};

using Int2 = Vector2Of<int32_t>;
using Int3 = Vector3Of<int32_t>;
using Int4 = Vector4Of<int32_t>;
using Float2 = Vector2Of<float>;
using Float3 = Vector3Of<float>;
using Float4 = Vector4Of<float>;
using Double2 = Vector2Of<double>;
using Double3 = Vector3Of<double>;

}
