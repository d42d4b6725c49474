#pragma once
#include "base/Xml.h"
#include "engine/Ref.h"
#include <cstdint>
#include <variant>

// The first script language. Its syntax tree is walked node by node; only test scenes play it.
namespace Script {

using Node = std::shared_ptr<const base::XmlNode>; // keeps its whole tree
class State;

// What a variable holds. Nothing is a value, too.
struct Value : std::variant<std::monostate, bool, int32_t, uint32_t, float, double, std::string, Node,
                            engine::Ref<engine::Target>, std::weak_ptr<State>> {
    using variant::variant;
    bool isAbsent() const { return index() == 0; }
    bool isNumber() const { return index() >= 1 && index() <= 5; } // a truth value counts
    template <class T>
    const T* as() const {
        return std::get_if<T>(this);
    }
};

struct CastError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Numbers, truth values and texts become each other. A float counts as true where it is 0.
struct Cast {
    // What can't become a T is refused.
    template <class T>
    static T auto_cast(const Value& value);
    // That, and nothing, count as 0.
    template <class T>
    static T numeric_cast(const Value& value);
};

template <>
bool Cast::auto_cast(const Value& value);
template <>
int32_t Cast::auto_cast(const Value& value);
template <>
uint32_t Cast::auto_cast(const Value& value);
template <>
float Cast::auto_cast(const Value& value);
template <>
double Cast::auto_cast(const Value& value);
template <>
std::string Cast::auto_cast(const Value& value);
template <>
Value Cast::auto_cast(const Value& value);

template <class T>
T Cast::numeric_cast(const Value& value) {
    return value.isNumber() || value.as<std::string>() ? auto_cast<T>(value) : T();
}

struct Calc {
    enum class OperationType { Add, Sub, Mul, Div, Mod, Neg };
    enum class TypeId { Integer, Float, Number };
    static TypeId calcType(const Value& left, const Value& right);
    static Value operation(OperationType type, const Value& left, const Value& right);
};

}
