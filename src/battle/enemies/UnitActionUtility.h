#pragma once
#include "base/EnumNames.h"
#include "engine/Curve.h"
#include "engine/Gradient.h"
#include "engine/Math.h"
#include <string_view>

class UnitBase;

// How parameters of orders and conditions are written, and small things that all actions need.
struct UnitActionUtility {
    static constexpr char PrimarySplitCode = ','; // between the numbers of a list

    // What can't be read gives the default.
    static bool parseStringToBool(std::string_view text, bool defaultVal);
    static int parseStringToInt(std::string_view text, int defaultVal);
    static float parseStringToFloat(std::string_view text, float defaultVal);
    template <class T>
    static T parseStringToEnum(std::string_view text, T defaultVal) { // by name alone
        for (const base::EnumName& member : base::enumNames<T>())
            if (text == member.name) return T(member.value);
        return defaultVal;
    }
    // By name or number. Throws std::invalid_argument where neither text is a member.
    static int enumStringToInt(std::span<const base::EnumName> type, std::string_view text,
                               std::string_view defaultText = {});
    static engine::Vector3 ParseStringToVector3(std::string_view text, engine::Vector3 defaultVal = {});
    static engine::Colour parseStringToColor(std::string_view text, engine::Colour defaultVal);
    static engine::Curve parseStringToAnimationCurve(std::string_view text, const engine::Curve& defaultVal = {});
    static engine::Gradient parseStringToGradient(std::string_view text, const engine::Gradient& defaultVal = {});
    static std::string colorToString(engine::Colour colour);
    static std::string animationCurveToString(const engine::Curve& curve) { return curve.toText(); }
    static std::string gradientToString(const engine::Gradient& gradient) { return gradient.toText(); }

    static float clampAngle(float degrees); // to -180 .. 180
    static engine::Vector3 clampAngles(engine::Vector3 degrees) {
        return {clampAngle(degrees.x), clampAngle(degrees.y), clampAngle(degrees.z)};
    }
    static engine::Vector3 random(engine::Vector3 spread); // each part by chance between its negative and itself
    // Whether a vector is long enough to have a direction.
    static constexpr bool isEnable(engine::Vector3 v) { return v.lengthSquared() > 0.0001f; }
    static constexpr bool isEnable(engine::Vector2 v) { return v.lengthSquared() > 0.0001f; }

    static bool isValid(const UnitBase* unit); // it is there and alive
    static bool checkAlive(const UnitBase* unit) { return isValid(unit); }
};
