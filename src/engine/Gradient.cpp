/*
 * Finds the colour for a time from two separate lists of keys, and turns a gradient into text and
 * back. Keys are sorted when they are set, and evaluate() counts on that order to find the two
 * around a time. Colour and alpha are looked up on their own and joined at the end. fromText()
 * also goes through setKeys(), so the keys in a text may come in any order.
 */
#include "engine/Gradient.h"
#include "engine/NumberList.h"
#include <algorithm>

namespace engine {

namespace {

// The place of `time` between two keys, and how far it is from the first to the second.
template <class Key>
std::pair<const Key&, float> between(const std::vector<Key>& keys, float time, bool blend) {
    // The list must not be empty. With keys at 0.2 and 0.6, time 0.3 gives the first key and (0.3
    // - 0.2) / 0.4 = 0.25. Only a part above 0 promises that another key follows in the list,
    // which evaluate() relies on when it reads (&key)[1].
    auto next = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return time <= key.time; });
    if (next == keys.end()) return {keys.back(), 0};
    if (next == keys.begin() || !blend) return {*next, 0};
    const float length = next->time - next[-1].time;
    return {next[-1], length > 0 ? (time - next[-1].time) / length : 1};
}

template <class Key>
std::vector<Key> sorted(std::vector<Key> keys) {
    // Stable, so keys at the same time keep the order they came in; two of them make a hard step.
    std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
    return keys;
}

}

Gradient::Gradient(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas, Mode mode) : mode(mode) {
    setKeys(std::move(colours), std::move(alphas));
}

void Gradient::setKeys(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas) {
    colours_ = sorted(std::move(colours));
    alphas_ = sorted(std::move(alphas));
}

Colour Gradient::evaluate(float time) const {
    Colour colour = Colour::white();
    if (!colours_.empty()) {
        const auto [key, part] = between(colours_, time, mode == Mode::Blend);
        colour = part > 0 ? lerp(key.colour, (&key)[1].colour, part) : key.colour;
        // The alpha inside a colour key doesn't count: without alpha keys the result is opaque.
        colour.a = 1;
    }
    if (!alphas_.empty()) {
        const auto [key, part] = between(alphas_, time, mode == Mode::Blend);
        colour.a = part > 0 ? lerp(key.alpha, (&key)[1].alpha, part) : key.alpha;
    }
    return colour;
}

std::optional<Gradient> Gradient::fromText(std::string_view text) {
    NumberList in(text);
    Gradient gradient;
    gradient.mode = in.integer() == 1 ? Mode::Fixed : Mode::Blend;
    const int colours = in.integer(), alphas = in.integer();
    // Each key reads two pieces, so counts that the text can't fill end here, before anything is
    // allocated for them.
    if (in.missing() || colours < 0 || alphas < 0 || in.left() / 2 < size_t(colours) + size_t(alphas)) return {};
    std::vector<ColourKey> colourKeys(colours);
    for (ColourKey& key : colourKeys) {
        key.time = in.number();
        // A colour that can't be read doesn't reject the whole gradient.
        key.colour = colourFromText(in.piece()).value_or(Colour::clear());
    }
    std::vector<AlphaKey> alphaKeys(alphas);
    for (AlphaKey& key : alphaKeys) {
        key.time = in.number();
        key.alpha = in.number();
    }
    gradient.setKeys(std::move(colourKeys), std::move(alphaKeys));
    return gradient;
}

std::string Gradient::toText() const {
    std::string text =
        std::to_string(int(mode)) + "," + std::to_string(colours_.size()) + "," + std::to_string(alphas_.size());
    for (const ColourKey& key : colours_) {
        text += "," + generalText(key.time) + ",";
        // Eight bits a channel, high digit first: 31 becomes "1F". Alpha is left out, since
        // evaluate() ignores it in these keys.
        const Colour32 colour = key.colour;
        for (const uint8_t part : {colour.r, colour.g, colour.b})
            text += {"0123456789ABCDEF"[part >> 4], "0123456789ABCDEF"[part & 15]};
    }
    for (const AlphaKey& key : alphas_) text += "," + generalText(key.time) + "," + generalText(key.alpha);
    return text;
}

std::optional<Colour> colourFromText(std::string_view text) {
    if (text.starts_with('#')) text.remove_prefix(1);
    // The last two digits start at 15, so an alpha that isn't given comes out as 255.
    int digits[8] = {0, 0, 0, 0, 0, 0, 15, 15};
    const bool shorter = text.size() == 3 || text.size() == 4;
    if (!shorter && text.size() != 6 && text.size() != 8) return {};
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        const int digit = c >= '0' && c <= '9'   ? c - '0'
                          : c >= 'a' && c <= 'f' ? c - 'a' + 10
                          : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                                 : -1;
        if (digit < 0) return {};
        // Short forms double each digit: "#F80" is read as FF8800, which is 255, 136, 0.
        if (shorter)
            digits[i * 2] = digits[i * 2 + 1] = digit;
        else
            digits[i] = digit;
    }
    const auto part = [&](int i) { return uint8_t(digits[i * 2] << 4 | digits[i * 2 + 1]); };
    return Colour(Colour32(part(0), part(1), part(2), part(3)));
}

}
