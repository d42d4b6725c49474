#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The pieces of a text that commas separate, read one after another. A piece that is no number reads as 0.
class NumberList {
public:
    explicit NumberList(std::string_view text);
    std::string_view piece();
    int integer();
    float number();
    size_t left() const { return pieces_.size() - std::min(next_, pieces_.size()); }
    bool missing() const { return next_ > pieces_.size(); } // more was read than the text holds

private:
    std::vector<std::string_view> pieces_;
    size_t next_ = 0;
};

std::string generalText(float value); // at most 7 significant digits, with a point whatever the locale

}
