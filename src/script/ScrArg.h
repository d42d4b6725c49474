#pragma once
#include "base/Value.h"
#include <stdexcept>

// An argument or a result that doesn't fit.
struct ArgumentError : std::invalid_argument {
    using std::invalid_argument::invalid_argument;
};
struct NullArgumentError : ArgumentError {
    using ArgumentError::ArgumentError;
};

// The value that crosses the border between a running script and the game. Whatever it was made from, it can be read as
// an integer, a float and a text, and reading never fails; only objects are objects alone.
class ScrArg {
public:
    enum Type { TypeInt, TypeFloat, TypeStr, TypeObj };

    ScrArg() = default;
    template <std::integral T>
    explicit ScrArg(T value) {
        I64(static_cast<int64_t>(value));
    }
    explicit ScrArg(double value) { Dbl(value); }
    explicit ScrArg(std::optional<std::string> value) { Str(std::move(value)); }
    explicit ScrArg(const char* value) { Str(value); }

    Type ArgType() const { return type_; }
    int64_t I64() const { return i64_; }
    int32_t I32() const { return static_cast<int32_t>(i64_); }
    uint32_t UI32() const { return static_cast<uint32_t>(i64_); }
    bool Bool() const { return i64_ != 0; }
    double Dbl() const { return f64_; }
    float F() const { return static_cast<float>(f64_); }
    const std::optional<std::string>& Str() const; // a number is written out once and kept; an object has none
    const base::Value& Obj() const { return obj_; }

    void I64(int64_t value) { set(TypeInt, value, static_cast<double>(value)); }
    void I32(int32_t value) { I64(value); }
    void UI32(uint32_t value) { I64(value); }
    void Bool(bool value) { I64(value); }
    void Dbl(double value);
    void F(float value) { Dbl(value); }
    void Str(std::optional<std::string> value);
    void Obj(base::Value value);

    template <std::integral T>
    void setVal(T value) {
        I64(static_cast<int64_t>(value));
    }
    void setVal(double value) { Dbl(value); }
    void setVal(const char* value) { Str(value); }
    void setVal(std::optional<std::string> value) { Str(std::move(value)); }
    template <std::same_as<base::Value> T>
    void setVal(T value) {
        Obj(std::move(value));
    }
    void copy(const ScrArg& other) { *this = other; }

    explicit operator double() const;
    explicit operator int64_t() const;
    std::optional<std::string> text() const; // like `Str`, but keeps nothing

    // What a host function returns: one shared record, good until the next such call.
    template <typename T>
    static const ScrArg* ret(T value) {
        forRet().setVal(std::move(value));
        return &forRet();
    }
    // A host value by its very kind. Whole numbers other than those of 32 bits travel as objects.
    static const ScrArg& toScrArg(const base::Value& value) { return toScrArg(value, forRet()); }
    static const ScrArg& toScrArg(const base::Value& value, ScrArg& to);

    // As a parameter of a host function wants it: int32_t, uint32_t, float, double, bool, a text or ScrArg; of an
    // object base::Value, what it holds, or a shared pointer to that. Throws ArgumentError, or NullArgumentError where
    // there is nothing to convert.
    template <typename T>
    static T cast(const ScrArg& v);

private:
    void set(Type type, int64_t i64, double f64) {
        type_ = type;
        i64_ = i64;
        f64_ = f64;
        if (str_) str_.reset();
        if (!obj_.isNull()) obj_ = {};
    }
    static ScrArg& forRet() {
        static ScrArg forRet_g;
        return forRet_g;
    }
    [[noreturn]] static void refuse(const ScrArg& v, const char* to, bool nothingThere);

    int64_t i64_ = 0;
    double f64_ = 0;
    mutable std::optional<std::string> str_;
    base::Value obj_;
    Type type_ = TypeInt;
};

namespace detail {

template <typename T>
struct HostType {
    static constexpr const char* name = "object";
    static T of(const base::Value& object) {
        if constexpr (std::is_arithmetic_v<T>)
            return object.as<T>();
        else
            return *object.asObject<T>();
    }
};
template <typename T>
struct HostType<std::shared_ptr<T>> {
    static constexpr const char* name = "object";
    static std::shared_ptr<T> of(const base::Value& object) { return object.asObject<T>(); }
};
template <>
struct HostType<base::Value> {
    static constexpr const char* name = "object";
};

template <typename T>
constexpr const char* hostName =
    std::same_as<T, int32_t>                                                      ? "int"
    : std::same_as<T, uint32_t>                                                   ? "uint"
    : std::same_as<T, int64_t>                                                    ? "long"
    : std::same_as<T, bool>                                                       ? "bool"
    : std::same_as<T, float>                                                      ? "float"
    : std::same_as<T, double>                                                     ? "double"
    : std::same_as<T, ScrArg>                                                     ? "ScrArg"
    : std::same_as<T, std::string> || std::same_as<T, std::optional<std::string>> ? "text"
                                                                                  : HostType<T>::name;

}

template <typename T>
T ScrArg::cast(const ScrArg& v) {
    constexpr bool isText = std::same_as<T, std::string> || std::same_as<T, std::optional<std::string>>;
    constexpr bool isNumber =
        std::same_as<T, int32_t> || std::same_as<T, uint32_t> || std::same_as<T, float> || std::same_as<T, double>;
    if (v.type_ == TypeObj) {
        if (v.obj_.isNull()) refuse(v, detail::hostName<T>, true);
        if constexpr (isText || isNumber || std::same_as<T, ScrArg>)
            refuse(v, detail::hostName<T>, false);
        else
            return detail::HostType<T>::of(v.obj_);
    }
    if constexpr (std::same_as<T, int32_t>)
        return v.I32();
    else if constexpr (std::same_as<T, bool>)
        return v.Bool();
    else if constexpr (std::same_as<T, uint32_t>)
        return v.UI32();
    else if constexpr (std::same_as<T, float>)
        return v.F();
    else if constexpr (std::same_as<T, double>)
        return v.Dbl();
    else if constexpr (std::same_as<T, std::string>)
        return v.Str().value_or("");
    else if constexpr (isText)
        return v.Str();
    else if constexpr (std::same_as<T, ScrArg>)
        return v;
    else
        refuse(v, detail::hostName<T>, true);
}
