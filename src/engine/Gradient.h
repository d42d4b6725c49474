#pragma once
#include "engine/Math.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A colour over time, 0 to 1. Colour and alpha have keys of their own; beyond the first and the last one those hold.
class Gradient {
public:
    enum class Mode { Blend = 0, Fixed = 1 }; // Fixed: each key's colour reaches back to the key before it

    struct ColourKey {
        Colour colour = Colour::white();
        float time = 0;
    };
    struct AlphaKey {
        float alpha = 1, time = 0;
    };

    Gradient() = default; // opaque white
    Gradient(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas, Mode mode = Mode::Blend);

    Colour evaluate(float time) const;

    const std::vector<ColourKey>& colourKeys() const { return colours_; }
    const std::vector<AlphaKey>& alphaKeys() const { return alphas_; }
    void setKeys(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas); // sorted by time

    Mode mode = Mode::Blend;

    // "mode,colours,alphas,time,RRGGBB,…,time,alpha,…", as tables hold it. Too short a text gives nothing.
    static std::optional<Gradient> fromText(std::string_view text);
    std::string toText() const;

private:
    std::vector<ColourKey> colours_;
    std::vector<AlphaKey> alphas_;
};

// 3, 4, 6 or 8 hexadecimal digits, with or without "#" before them.
std::optional<Colour> colourFromText(std::string_view text);

}
