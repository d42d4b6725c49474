#include "core/Attribute.h"
#include "base/Convert.h"

namespace Common {

static constexpr std::string_view Names_g[] = {"Blow",    "Slash", "Bullet", "Beam",  "Normal",   "Thunder",
                                               "Gravity", "Fire",  "Ice",    "Light", "Collapse", "Theory"};
static constexpr std::string_view Extensions_g[] = {"bl", "sl", "bu", "be", "no", "th",
                                                    "gr", "fi", "ic", "li", "co", "te"};

std::optional<std::string_view> Attribute::toString(uint8_t v) {
    if (v <= Theory) return Names_g[v];
    if (v == Nothing) return "Nothing";
    return std::nullopt;
}

std::string_view Attribute::get1stExtensions(int v) { return Extensions_g[v >= Blow && v <= Beam ? v : int(Blow)]; }

std::string_view Attribute::get2ndExtensions(int v) {
    return Extensions_g[v >= Normal && v <= Theory ? v : int(Normal)];
}

const std::vector<uint8_t>& Attribute::List() {
    static const std::vector<uint8_t> list_g{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 255};
    return list_g;
}

Attribute::FirstFlag Attribute::FirstFlagHelper::parse(float number) {
    return FirstFlag(base::toInteger<uint8_t>(number));
}

}
