#pragma once
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace Common {

// Attributes of attacks and enemies, one byte each. The first family says what kind of attack it is, the second is the
// element; both share one range of values.
class Attribute {
public:
    enum First : uint8_t { Blow, Slash, Bullet, Beam };
    enum Second : uint8_t { Normal = 4, Thunder, Gravity, Fire, Ice, Light, Collapse, Theory, Nothing = 255 };
    enum class FirstFlag : uint8_t { None = 0, Blow = 1, Slash = 2, Bullet = 4, Beam = 8 };

    static constexpr uint8_t SecondDefault_g = Normal;
    static constexpr uint8_t NoneSetteing_g = 255;

    static constexpr bool isExist(uint8_t v) { return v <= Theory || v == Nothing; }
    static constexpr bool isFirstAttribute(uint8_t v) { return v <= Beam; }
    static constexpr bool isSecondAttribute(uint8_t v) { return v >= Normal && v <= Theory; }
    static constexpr bool isShortAttribute(uint8_t v) { return v <= Slash; }
    static constexpr bool isLongAttribute(uint8_t v) { return v == Bullet || v == Beam; }

    // The place within its family.
    static constexpr int getAttributeBase_0(uint8_t v) {
        return isFirstAttribute(v) ? v : isSecondAttribute(v) ? v - Normal : 0;
    }
    static std::optional<std::string_view> toString(uint8_t v);

    // Endings of effect names: "bl", "sl", "bu", "be"; "no", "th", "gr" ...
    static std::string_view get1stExtensions(int v);
    static std::string_view get2ndExtensions(int v);

    static const std::vector<uint8_t>& List();

    struct FirstFlagHelper {
        static constexpr FirstFlag getBy(First attribute) { return FirstFlag(uint8_t(1u << (attribute & 31))); }
        static constexpr bool contains(FirstFlag flags, First attribute) {
            return uint8_t(flags) & uint8_t(getBy(attribute));
        }
        static FirstFlag parse(float number); // orders of enemies carry flag sets as numbers
    };

    struct SecondHelper {
        static constexpr Second getStrong(Second element) {
            switch (element) {
            case Thunder: return Gravity;
            case Gravity: return Thunder;
            case Fire: return Ice;
            case Ice: return Fire;
            default: return Nothing;
            }
        }
        static constexpr Second getWeak(Second element) { return getStrong(element); } // the pairs go both ways
    };
};

}
