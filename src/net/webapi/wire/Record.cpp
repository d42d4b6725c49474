/*
 * Gets typed values out of the JSON behind a record. A getter finds its value through required,
 * optional or asMapAny, and a cast then checks the kind and converts. Maps are read leniently,
 * where anything else counts as empty, but lists and plain values throw on a wrong kind. The
 * lookups by key share next_ as a hint where to search first.
 */
#include "net/webapi/wire/Record.h"

using base::Value;

namespace JsonSchemaBakedClassGenerator {

namespace {

// All or nothing: one element that the cast refuses throws, and no partial list comes back.
template <class T>
std::vector<T> listOf(const Value& value, T (*cast)(const Value&)) {
    if (value.isNull()) throw base::NullArgument("a list is null");
    std::vector<T> out;
    out.reserve(value.size());
    for (const Value& element : value.asList()) out.push_back(cast(element));
    return out;
}

// Unlike listOf, takes null for empty. A member of the wrong kind still throws.
template <class T>
base::OrderedMap<std::string, T> mapOf(const Value& value, T (*cast)(const Value&)) {
    base::OrderedMap<std::string, T> out;
    if (!value.isMap()) return out;
    out.reserve(value.size());
    for (auto [key, member] : value.asMap()) out.set(key.string(), cast(member));
    return out;
}

}

const Value& BakedBase::CoreJson() const {
    if (!exists_) throw base::NullReference("a record isn't there");
    return json_;
}

BakedBase::Integer BakedBase::castInteger(const Value& value) {
    if (!value.isSigned()) throw base::WrongKind("no integer");
    return value.asInt64();
}

BakedBase::Number BakedBase::castNumber(const Value& value) {
    // Takes fractions and signed integers; an integer that isn't signed is refused, as in
    // castInteger.
    if (!value.isNumber() || (value.isInteger() && !value.isSigned())) throw base::WrongKind("no number");
    return value.asDouble();
}

BakedBase::Boolean BakedBase::castBoolean(const Value& value) {
    // So 1 is true, 0 and 2 are false, and a text throws WrongKind from castInteger.
    return value.isBool() ? value.asBool() : castInteger(value) == 1;
}

BakedBase::Text BakedBase::castString(const Value& value) {
    // Null gives no text at all, which callers can tell from an empty one.
    return value.isNull() ? Text() : Text(std::in_place, value.asText());
}

BakedBase::Map BakedBase::castMapAny(const Value& value) { return value.isMap() ? value : Value::map(); }
BakedBase::MapOf<int64_t> BakedBase::castMapInteger(const Value& value) { return mapOf(value, castInteger); }
BakedBase::MapOf<double> BakedBase::castMapNumber(const Value& value) { return mapOf(value, castNumber); }
BakedBase::MapOf<bool> BakedBase::castMapBoolean(const Value& value) { return mapOf(value, castBoolean); }
BakedBase::MapOf<BakedBase::Text> BakedBase::castMapString(const Value& value) { return mapOf(value, castString); }

Value BakedBase::castArrayAny(const Value& value) {
    // Null passes, so the caller decides about it: Records throws NullArgument, AsArrayAny hands
    // it on.
    if (!value.isNull() && !value.isList()) throw base::WrongKind("no list");
    return value;
}

BakedBase::Integers BakedBase::castArrayInteger(const Value& value) { return listOf(value, castInteger); }
std::vector<double> BakedBase::castArrayNumber(const Value& value) { return listOf(value, castNumber); }
BakedBase::Booleans BakedBase::castArrayBoolean(const Value& value) { return listOf(value, castBoolean); }
BakedBase::Texts BakedBase::castArrayString(const Value& value) { return listOf(value, castString); }

// Only the key or the value may be missing, not the record: CoreJson throws for one that isn't
// there. The key "" gives the value itself, or nullptr where that is null. A value that is no map
// has no keys.
const Value* BakedBase::optional(std::string_view key) const {
    const Value& value = CoreJson();
    if (key.empty()) return value.isNull() ? nullptr : &value;
    return value.isMap() ? value.find(key, next_) : nullptr;
}

const Value& BakedBase::asMapAny(std::string_view key) const {
    if (const Value* value = optional(key)) return *value;
    throw base::KeyNotFound("an answer lacks \"" + std::string(key) + "\"");
}

// A hit returns without the checks of the slower way. A miss goes on to asMapAny, which searches
// once more and throws the fitting error. Unlike in optional, the key "" returns a null value too.
const Value& BakedBase::required(std::string_view key) const {
    if (exists_ && json_.isMap() && !key.empty()) { // nearly always
        if (const Value* value = json_.find(key, next_)) return *value;
    }
    return key.empty() ? CoreJson() : asMapAny(key);
}

// Checks only for a missing record and for null; the range of the index is left to the value's own
// operator.
const Value& BakedBase::asArrayAny(int index) const {
    const Value& value = CoreJson();
    if (value.isNull()) throw base::NullReference("a list is null");
    return value[index];
}

}
