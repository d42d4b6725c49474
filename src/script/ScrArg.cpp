/*
 * Converts a script value between its integer, float, text and object readings. Setters fill both
 * numbers at once, while the text of a number is written only when asked for. Each setter goes
 * through `set`, which clears the old text and object, so a new one must be stored after it.
 */
#include "script/ScrArg.h"
#include "base/Convert.h"

const std::optional<std::string>& ScrArg::Str() const {
    if (!str_) str_ = text();
    return str_;
}

void ScrArg::Dbl(double value) { set(TypeFloat, base::toInteger<int64_t>(value), value); }

void ScrArg::Str(std::optional<std::string> value) {
    std::string_view text = value ? std::string_view(*value) : std::string_view();
    set(TypeStr, base::tryParse<int64_t>(text).value_or(0), base::tryParse<double>(text).value_or(0));
    // `text` views `value`, so the move has to wait until both numbers are parsed: "12" gives 12
    // and 12.0.
    str_ = std::move(value);
}

void ScrArg::Obj(base::Value value) {
    set(TypeObj, 0, 0);
    obj_ = std::move(value);
}

ScrArg::operator double() const {
    if (type_ == TypeInt) return static_cast<double>(i64_);
    return f64_; // a text was read as a float when it was set
}

ScrArg::operator int64_t() const { return type_ == TypeFloat ? base::toInteger<int64_t>(f64_) : i64_; }

std::optional<std::string> ScrArg::text() const {
    if (str_) return str_;
    if (type_ == TypeInt) return base::toText(i64_);
    if (type_ == TypeFloat) return base::toText(f64_);
    return std::nullopt;
}

const ScrArg& ScrArg::toScrArg(const base::Value& value, ScrArg& to) {
    using Kind = base::Value::Kind;
    switch (value.kind()) {
    // A script can't tell a null from the integer 0.
    case Kind::Null: to.I64(0); break;
    case Kind::Int32: to.I32(value.as<int32_t>()); break;
    case Kind::Bool: to.Bool(value.asBool()); break;
    case Kind::UInt32: to.UI32(value.as<uint32_t>()); break;
    case Kind::Float: to.F(value.as<float>()); break;
    case Kind::Double: to.Dbl(value.as<double>()); break;
    case Kind::Text: to.Str(std::string(value.asText())); break;
    default: to.Obj(value);
    }
    return to;
}

void ScrArg::refuse(const ScrArg& v, const char* to, bool nothingThere) {
    // Indexed by `Type`, so the order must match that enum.
    static constexpr const char* types[] = {"TypeInt", "TypeFloat", "TypeStr", "TypeObj"};
    std::string message = std::string("invalid cast. from ") + types[v.type_] + " to " + to;
    if (nothingThere) throw NullArgumentError(message);
    throw ArgumentError(message);
}
