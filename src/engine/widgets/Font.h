#pragma once
#include "engine/Asset.h"
#include <memory>

namespace engine {

class Typeface;

// Every font counts as dynamic: it has all sizes and draws characters when they are needed.
class Font final : public Asset {
public:
    Font(std::string name, std::shared_ptr<Typeface> regular, std::shared_ptr<Typeface> bold = nullptr, int size = 24);
    static Font* standard(); // M PLUS; null where it isn't installed, which is reported once

    int size() const { return size_; }       // its own
    float advance(char32_t character) const; // at its own size
    float lineHeight() const;                // at its own size
    Typeface* regular() const { return regular_.get(); }
    Typeface* bold() const { return bold_.get(); }

private:
    std::shared_ptr<Typeface> regular_, bold_;
    int size_;
};

}
