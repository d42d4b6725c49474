#pragma once
#include "base/Convert.h"
#include <initializer_list>
#include <variant>

// Message patterns come from data, so nothing here throws: what is broken in a pattern stays in the text as it is.
namespace base {

struct DateTime;

// Something to put into a pattern. A missing text is an empty one.
class FormatArg {
public:
    template <std::integral T>
        requires(!std::same_as<T, bool>)
    FormatArg(T value) : width_(sizeof(T)) {
        if constexpr (std::is_signed_v<T>)
            value_ = static_cast<int64_t>(value);
        else
            value_ = static_cast<uint64_t>(value);
    }
    FormatArg(bool value) : value_(std::string_view(value ? "True" : "False")) {}
    FormatArg(float value) : value_(value) {}
    FormatArg(double value) : value_(value) {}
    FormatArg(const char* text) : value_(std::string_view(text ? text : "")) {}
    FormatArg(std::string_view text) : value_(text) {}
    FormatArg(const std::string& text) : value_(std::string_view(text)) {}
    FormatArg(const std::optional<std::string>& text) : value_(text ? std::string_view(*text) : std::string_view()) {}
    FormatArg(const DateTime& time) : value_(&time) {}

    // "D4", "x2", "N0", "F1", "G", or a pattern of 0 # . , with sections: "00000", "#,0", "+#;-#;-". "" is general
    // form. A date-time takes the patterns of DateTime::text.
    std::string text(std::string_view form = {}) const;

private:
    std::variant<int64_t, uint64_t, float, double, std::string_view, const DateTime*> value_;
    int width_ = 8; // bytes of an integer, which negative ones show in hexadecimal
};

// "{0}", "{1:D4}", "{0,6}"; "{{" is a brace.
std::string formatList(std::string_view pattern, std::initializer_list<FormatArg> args);

template <typename... Args>
std::string format(std::string_view pattern, const Args&... args) {
    return formatList(pattern, {FormatArg(args)...});
}

}
