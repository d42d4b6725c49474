/*
 * Turns a boxed number or a text into one requested number type through a single template,
 * convert, which the public methods instantiate. The kind of the value is tested in a fixed order:
 * integer, other number, null, text. What is left is reported by the name of its kind and yields
 * 0.
 */
#include "math/NumericalConvert.h"
#include "base/Convert.h"
#include "core/Diagnostics.h"

namespace PMath {
namespace {

using base::Value;

const char* nameOf(Value::Kind kind) {
    switch (kind) {
    case Value::Kind::Bool: return "Bool";
    case Value::Kind::Text: return "Text";
    case Value::Kind::Bytes: return "Bytes";
    case Value::Kind::List: return "List";
    case Value::Kind::Map: return "Map";
    case Value::Kind::Extension: return "Extension";
    default: return "Object";
    }
}

template <typename T>
T ofFloat(double value) {
    if constexpr (std::is_floating_point_v<T>)
        return static_cast<T>(value);
    else if constexpr (sizeof(T) == 8 || std::is_same_v<T, uint32_t>)
        return base::toInteger<T>(value);
    else
        return base::lowBits<T>(base::toInteger<int32_t>(value));
}

template <typename T>
T convert(const Value& value) {
    auto kind = value.kind();
    if (value.isInteger()) {
        // An unsigned 64-bit value arrives here as signed bits, the largest one as -1; the cast
        // back to uint64_t below restores it.
        int64_t bits = value.asInt64();
        if constexpr (!std::is_floating_point_v<T>)
            return base::lowBits<T>(bits);
        else if (value.isSigned())
            return static_cast<T>(bits);
        else
            return static_cast<T>(static_cast<double>(static_cast<uint64_t>(bits))); // through a double, as ever
    }
    if (value.isNumber()) return ofFloat<T>(value.asDouble());
    if (value.isNull()) throw base::NullArgument("a number is null");
    // For int64_t there is no text branch, so a text ends in the report below under the name Text.
    if constexpr (!std::is_same_v<T, int64_t>) {
        if (value.isText()) return base::parse<T>(value.asText());
    }
    Diagnostics::Error::stop(std::string("type is ") + nameOf(kind));
    return 0;
}

}

int8_t NumericalConvert::ToSByte(const Value& value) { return convert<int8_t>(value); }
int16_t NumericalConvert::ToInt16(const Value& value) { return convert<int16_t>(value); }
int32_t NumericalConvert::ToInt32(const Value& value) { return convert<int32_t>(value); }
int64_t NumericalConvert::ToInt64(const Value& value) { return convert<int64_t>(value); }
uint8_t NumericalConvert::ToByte(const Value& value) { return convert<uint8_t>(value); }
uint16_t NumericalConvert::ToUInt16(const Value& value) { return convert<uint16_t>(value); }
uint32_t NumericalConvert::ToUInt32(const Value& value) { return convert<uint32_t>(value); }
uint64_t NumericalConvert::ToUInt64(const Value& value) { return convert<uint64_t>(value); }
float NumericalConvert::ToSingle(const Value& value) { return convert<float>(value); }
double NumericalConvert::ToDouble(const Value& value) { return convert<double>(value); }

}
