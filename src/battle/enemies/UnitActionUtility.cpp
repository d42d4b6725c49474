#include "battle/enemies/UnitActionUtility.h"
#include "base/Convert.h"
#include "base/Text.h"
#include "battle/units/UnitBase.h"
#include "core/EnumHelper.h"
#include "engine/Random.h"
#include <cmath>

namespace {

// "Slash, Bullet" is both flags.
std::optional<int64_t> memberOf(std::span<const base::EnumName> type, std::string_view text) {
    int64_t all = 0;
    for (;;) {
        const size_t end = text.find(UnitActionUtility::PrimarySplitCode);
        const std::optional<int64_t> one = EnumHelper<>::tryParse(type, base::trimmed(text.substr(0, end)));
        if (!one) return {};
        all |= *one;
        if (end == text.npos) return all;
        text.remove_prefix(end + 1);
    }
}

}

bool UnitActionUtility::parseStringToBool(std::string_view text, bool defaultVal) {
    const std::string word = base::toLower(base::trimmed(text));
    return word == "true" || (word != "false" && defaultVal);
}

int UnitActionUtility::parseStringToInt(std::string_view text, int defaultVal) {
    return base::tryParse<int>(text).value_or(defaultVal);
}

float UnitActionUtility::parseStringToFloat(std::string_view text, float defaultVal) {
    return base::tryParse<float>(text).value_or(defaultVal);
}

int UnitActionUtility::enumStringToInt(std::span<const base::EnumName> type, std::string_view text,
                                       std::string_view defaultText) {
    for (std::string_view each : {text, defaultText})
        if (std::optional<int64_t> value = memberOf(type, each)) return int(*value);
    throw std::invalid_argument("no member: " + std::string(text));
}

engine::Vector3 UnitActionUtility::ParseStringToVector3(std::string_view text, engine::Vector3 defaultVal) {
    if (std::count(text.begin(), text.end(), PrimarySplitCode) != 2) return defaultVal;
    for (int i = 0; i < 3; ++i) {
        const size_t end = std::min(text.find(PrimarySplitCode), text.size());
        defaultVal[i] = parseStringToFloat(text.substr(0, end), defaultVal[i]);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return defaultVal;
}

engine::Colour UnitActionUtility::parseStringToColor(std::string_view text, engine::Colour defaultVal) {
    return engine::colourFromText(text).value_or(defaultVal);
}

engine::Curve UnitActionUtility::parseStringToAnimationCurve(std::string_view text, const engine::Curve& defaultVal) {
    return engine::Curve::fromText(text).value_or(defaultVal);
}

engine::Gradient UnitActionUtility::parseStringToGradient(std::string_view text, const engine::Gradient& defaultVal) {
    return engine::Gradient::fromText(text).value_or(defaultVal);
}

std::string UnitActionUtility::colorToString(engine::Colour colour) {
    const engine::Colour32 bytes = colour;
    std::string text;
    for (uint8_t part : {bytes.r, bytes.g, bytes.b, bytes.a})
        for (int digit : {part >> 4, part & 15}) text += "0123456789ABCDEF"[digit];
    return text;
}

float UnitActionUtility::clampAngle(float degrees) {
    if (degrees <= -360 || degrees >= 360) degrees = std::fmod(degrees, 360.0f);
    return degrees > 180 ? degrees - 360 : degrees < -180 ? degrees + 360 : degrees;
}

engine::Vector3 UnitActionUtility::random(engine::Vector3 spread) {
    if (!isEnable(spread)) return spread;
    for (int i = 0; i < 3; ++i) spread[i] *= engine::Random::range(-1.0f, 1.0f);
    return spread;
}

bool UnitActionUtility::isValid(const UnitBase* unit) { return unit && unit->isAlive; }
