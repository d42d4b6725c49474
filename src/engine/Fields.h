/*
 * Describes an object's members at run time: fields() passes each one by name to a visitor, which
 * gets its address and a table of functions for its type. fieldType() holds one such FieldType per
 * type, so a visitor can copy, resize or go deeper without templates of its own. Lists lead on to
 * their element's table and records call back into the visitor, so nested data is walked by
 * recursion. Methods are handed over likewise, as plain function pointers that turn a base::Value
 * into the parameter. The addresses point into the live object and hold only while it and its
 * lists stay in place.
 */
#pragma once
#include "base/EnumNames.h"
#include "engine/Ref.h"
#include <array>
#include <memory>
#include <string>
#include <vector>

namespace base {
class Value;
}

namespace engine {

class Fields;
// Declarations are enough here, since plainKind() only compares these types by identity. The full
// definition is needed where fieldType() is instantiated for one of them, which takes its size and
// assigns it.
class Curve;
class Gradient;
struct Vector2;
struct Vector3;
struct Vector4;
struct Quaternion;
struct Rect;
struct Colour;
struct Colour32;
struct LayerMask;

// The order counts: plainKind() finds an integer's kind by adding 0 to 3 to Int8 or UInt8, so each
// of these runs of four must stay together and rise in size.
enum class FieldKind : uint8_t {
    Bool,
    Int8,
    Int16,
    Int32,
    Int64,
    UInt8,
    UInt16,
    UInt32,
    UInt64,
    Float,
    Double,
    Text,
    Enumeration,
    LayerMask,
    Vector2,
    Vector3,
    Vector4,
    Quaternion,
    Rect,
    Colour,
    Colour32,
    Curve,
    Gradient,
    Reference,
    Record,
    List
};

// What can be done with a field without knowing its type.
struct FieldType {
    // Decides which of the pointers below are set. Those that don't belong to the kind stay null,
    // so look at it before calling one.
    FieldKind kind;
    uint8_t size;               // of an enumeration
    const std::type_info* type; // of a reference: of what it names
    // Both sides must be of the type this table was made for, as the pointers are cast back to it
    // unchecked.
    void (*assign)(void* to, const void* from) = nullptr;
    // References. `refer` answers false, and changes nothing, when the target is of another class.
    Target* (*target)(const void* field) = nullptr;
    bool (*refer)(void* field, Target* target) = nullptr;
    // Lists. A fixed one ignores `resize`.
    size_t (*count)(const void* field) = nullptr;
    void (*resize)(void* field, size_t count) = nullptr;
    // The index must be below count(). Resizing a vector may move its elements, so ask for the
    // address again afterwards.
    void* (*at)(void* field, size_t index) = nullptr;
    // A function and not a table, so a list's table can be made without asking for its element's
    // at once.
    const FieldType& (*element)() = nullptr;
    // Records.
    void (*fields)(void* field, Fields& f) = nullptr;
    // Enumerations.
    std::span<const base::EnumName> (*names)() = nullptr;
};

// What the packer has to know where nobody has written a template: how many entries a list gets, and beside an animator
// which states, parameters and clip events the code waits for ("Begin?: Main > End").
struct FieldNote {
    FieldNote() = default;
    // Not explicit, and neither is the next: this lets a bare text or number stand as the last
    // argument of f(...).
    FieldNote(const char* states) : states(states) {}
    FieldNote(int entries) : entries(entries) {}
    static FieldNote formerly(const char* name) { // an old name that still reads
        FieldNote note;
        note.former = name;
        return note;
    }

    const char* states = nullptr;
    int entries = 1;
    const char* former = nullptr;
};

template <class T>
const FieldType& fieldType();

// A component's `fields()` hands its list to one of these: the loader of templates, the copier, animation clips,
// scripts and the packer each do with it what they need.
//
//     void Header::fields(engine::Fields& f) {
//         Base::fields(f);
//         f("anim_", anim_, "Begin?: Main > End");
//         f("icons_", icons_, 4);
//         f.operation<&Header::onAnimEnd>("onAnimEnd", this);
//     }
class Fields {
public:
    using Invoke = void (*)(void* self, const base::Value& argument);

    // The type is deduced from the member itself, so visitors follow a change in its declaration.
    // An array arrives as T[N] and keeps its length.
    template <class T>
    void operator()(const char* name, T& value, const FieldNote& note = {}) {
        field(name, &value, fieldType<T>(), note);
    }
    // What clip events and platform messages call by name, with nothing, a number, a text or an enumeration's value.
    template <auto Method, class C>
    void operation(const char* name, C* self, const FieldNote& note = {});

    // The address is untyped: cast it only to what type.kind stands for, or go through the
    // functions in `type`.
    virtual void field(const char* name, void* value, const FieldType& type, const FieldNote& note) = 0;
    // Not pure, so a visitor that has no use for calls needn't override it.
    virtual void operation(const char* name, void* self, Invoke invoke, const FieldNote& note);

protected:
    // Protected and not virtual: nobody can delete a visitor through a pointer to Fields.
    ~Fields() = default;
};

namespace detail {

void convert(const base::Value& argument, bool& out);
void convert(const base::Value& argument, int64_t& out);
void convert(const base::Value& argument, double& out);
void convert(const base::Value& argument, std::string& out);

// For methods without a parameter: the argument that came with the call is dropped, and so is any
// result.
template <class C, class R>
void invoke(R (C::*method)(), void* self, const base::Value&) {
    (static_cast<C*>(self)->*method)();
}
// The argument first goes into a wide type that convert() has an overload for, then by static_cast
// into the parameter's. So float goes through double, const std::string& through std::string, and
// integers and enumerations through int64_t. The method receives a temporary, which is why a
// parameter that is a non-const reference doesn't compile.
template <class C, class R, class A>
void invoke(R (C::*method)(A), void* self, const base::Value& argument) {
    using Bare = std::remove_cvref_t<A>;
    using Wide = std::conditional_t<
        std::is_same_v<Bare, bool>, bool,
        std::conditional_t<std::is_floating_point_v<Bare>, double,
                           std::conditional_t<std::is_convertible_v<std::string, Bare>, std::string, int64_t>>>;
    Wide value{};
    convert(argument, value);
    // The number read above stands unless the argument's text equals one of the enumeration's
    // names; then that name's value replaces it.
    if constexpr (std::is_enum_v<Bare>) { // also by name
        std::string name;
        convert(argument, name);
        for (const base::EnumName& each : base::enumNames<Bare>())
            if (name == each.name) value = each.value;
    }
    (static_cast<C*>(self)->*method)(static_cast<Bare>(value));
}

template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
    using Type = T;
};
template <class T>
struct IsList : std::false_type {};
template <class T>
struct IsList<std::vector<T>> : std::true_type {
    using Type = T;
};
template <class T, size_t N>
struct IsList<std::array<T, N>> : std::true_type {
    using Type = T;
};
template <class T, size_t N>
struct IsList<T[N]> : std::true_type {
    using Type = T;
};
// Both owning pointers count as the record they hold: fieldType() copies what lies behind them,
// not the pointer.
template <class T>
struct IsOwned : std::false_type {};
template <class T>
struct IsOwned<std::unique_ptr<T>> : std::true_type {
    using Type = T;
};
template <class T>
struct IsOwned<std::shared_ptr<T>> : std::true_type {
    using Type = T;
};

// clang-format off
template <class T>
constexpr int plainKind() {
    // bool must come before the integers, because std::is_integral holds for it as well. Then
    // int32_t gives Int8 + 2, which is Int32, and uint64_t gives UInt8 + 3, which is UInt64. The
    // -1 sends fieldType() on to its other branches.
    if constexpr (std::is_same_v<T, bool>) return int(FieldKind::Bool);
    else if constexpr (std::is_same_v<T, float>) return int(FieldKind::Float);
    else if constexpr (std::is_same_v<T, double>) return int(FieldKind::Double);
    else if constexpr (std::is_same_v<T, std::string>) return int(FieldKind::Text);
    else if constexpr (std::is_same_v<T, LayerMask>) return int(FieldKind::LayerMask);
    else if constexpr (std::is_same_v<T, Vector2>) return int(FieldKind::Vector2);
    else if constexpr (std::is_same_v<T, Vector3>) return int(FieldKind::Vector3);
    else if constexpr (std::is_same_v<T, Vector4>) return int(FieldKind::Vector4);
    else if constexpr (std::is_same_v<T, Quaternion>) return int(FieldKind::Quaternion);
    else if constexpr (std::is_same_v<T, Rect>) return int(FieldKind::Rect);
    else if constexpr (std::is_same_v<T, Colour>) return int(FieldKind::Colour);
    else if constexpr (std::is_same_v<T, Colour32>) return int(FieldKind::Colour32);
    else if constexpr (std::is_same_v<T, Curve>) return int(FieldKind::Curve);
    else if constexpr (std::is_same_v<T, Gradient>) return int(FieldKind::Gradient);
    else if constexpr (std::is_integral_v<T>)
        return int(std::is_signed_v<T> ? FieldKind::Int8 : FieldKind::UInt8) +
               (sizeof(T) == 1 ? 0 : sizeof(T) == 2 ? 1 : sizeof(T) == 4 ? 2 : 3);
    else return -1;
}
// clang-format on

template <class T>
void assign(void* to, const void* from) {
    // C++ can't assign an array as a whole, so it goes element by element.
    if constexpr (std::is_array_v<T>)
        for (size_t i = 0; i < std::extent_v<T>; ++i) (*static_cast<T*>(to))[i] = (*static_cast<const T*>(from))[i];
    else
        *static_cast<T*>(to) = *static_cast<const T*>(from);
}

}

template <class T>
const FieldType& fieldType() {
    using namespace detail;
    // The branches are tried in turn. A type that none of them knows counts as a record and must
    // have a fields() of its own, or this doesn't compile.
    if constexpr (constexpr int kind = plainKind<T>(); kind >= 0) {
        static constexpr FieldType type{FieldKind(kind), sizeof(T), nullptr, assign<T>};
        return type;
    } else if constexpr (std::is_enum_v<T>) {
        static constexpr FieldType type{.kind = FieldKind::Enumeration,
                                        .size = sizeof(T),
                                        .type = nullptr,
                                        .assign = assign<T>,
                                        .names = base::enumNames<T>};
        return type;
    } else if constexpr (IsRef<T>::value) {
        using Named = typename IsRef<T>::Type;
        static const FieldType type{.kind = FieldKind::Reference,
                                    .size = sizeof(T),
                                    .type = &typeid(Named),
                                    .assign = assign<T>,
                                    .target = [](const void* field) -> Target* {
                                        // The named class may be an interface that doesn't derive
                                        // from Target. Then the cast happens at run time and gives
                                        // null for an object that is no Target.
                                        Named* named = static_cast<const T*>(field)->get();
                                        if constexpr (std::is_base_of_v<Target, Named>)
                                            return named;
                                        else
                                            return dynamic_cast<Target*>(named);
                                    },
                                    .refer =
                                        [](void* field, Target* target) {
                                            // The cast gives null both for a null target and for
                                            // one of another class. Only the second is refused, so
                                            // passing null clears the reference.
                                            Named* named = dynamic_cast<Named*>(target);
                                            if (target && !named) return false;
                                            *static_cast<T*>(field) = named;
                                            return true;
                                        }};
        return type;
    } else if constexpr (IsList<T>::value) {
        using Element = typename IsList<T>::Type;
        static constexpr FieldType type{
            .kind = FieldKind::List,
            .size = 0,
            .type = nullptr,
            .assign = assign<T>,
            .count = [](const void* field) { return std::size(*static_cast<const T*>(field)); },
            .resize =
                [](void* field, size_t count) {
                    // std::array and plain arrays have no resize(), so for them the body is empty
                    // and the count stays what it was.
                    if constexpr (requires(T& list) { list.resize(count); }) static_cast<T*>(field)->resize(count);
                },
            .at = [](void* field, size_t index) -> void* { return &(*static_cast<T*>(field))[index]; },
            .element = fieldType<Element>};
        static_assert(!std::is_same_v<T, std::vector<bool>>, "a list of flags has no elements to point to");
        return type;
    } else if constexpr (IsOwned<T>::value) {
        using Record = typename IsOwned<T>::Type;
        static constexpr FieldType type{.kind = FieldKind::Record,
                                        .size = 0,
                                        .type = nullptr,
                                        .assign =
                                            [](void* to, const void* from) {
                                                // Copies the record and not the pointer, so `to`
                                                // gets one of its own even where T is a shared_ptr.
                                                // The copy has the declared type Record, and an
                                                // empty source empties the destination.
                                                auto& record = *static_cast<const T*>(from);
                                                if (!record)
                                                    static_cast<T*>(to)->reset();
                                                else
                                                    *static_cast<T*>(to) = T(new Record(*record));
                                            },
                                        .fields =
                                            [](void* field, Fields& f) {
                                                auto& record = *static_cast<T*>(field);
                                                // An empty pointer gets a default record before the
                                                // visit, so merely walking the fields fills it, and
                                                // the visitor has no null to deal with.
                                                if (!record) record = T(new Record());
                                                record->fields(f);
                                            }};
        return type;
    } else {
        static constexpr FieldType type{.kind = FieldKind::Record,
                                        .size = 0,
                                        .type = nullptr,
                                        .assign = assign<T>,
                                        .fields = [](void* field, Fields& f) { static_cast<T*>(field)->fields(f); }};
        return type;
    }
}

// Takes methods with no parameter or one. A const method doesn't match the pointer type that the
// inner lambda deduces from.
template <auto Method, class C>
void Fields::operation(const char* name, C* self, const FieldNote& note) {
    // Method is a template argument, so the lambda captures nothing and can pass as a plain Invoke
    // pointer.
    operation(
        name, self,
        [](void* self, const base::Value& argument) {
            // Owner is the class that declares the method, which may be a base of C. `self` was
            // made from a C*, so it must go back to C first and then to Owner; straight to Owner
            // could miss the address when C has several bases.
            auto call = [&]<class Owner, class R, class... A>(R (Owner::*)(A...)) {
                detail::invoke(Method, static_cast<Owner*>(static_cast<C*>(self)), argument);
            };
            call(Method);
        },
        note);
}

// Access by name, for clips, scripts and tests. A path goes through records and lists: "points.2.colour.r".
struct FieldPath {
    void* value = nullptr; // null: there is none
    const FieldType* type = nullptr;
    // With "points.2.colour.r" the field is the colour and this picks r out of it; -1 stands for
    // the whole field.
    int part = -1; // of a vector or colour: which number
};
template <class T>
FieldPath findField(T& owner, std::string_view path);
// Works on an untyped owner, so the search needn't be a template. `list` must cast the owner back
// to the type its address was taken from, as findField() does.
FieldPath findFieldIn(void (*list)(void*, Fields&), void* owner, std::string_view path);
bool writeField(const FieldPath& field, const base::Value& value); // false: it can't hold that

template <class T>
FieldPath findField(T& owner, std::string_view path) {
    return findFieldIn([](void* o, Fields& f) { static_cast<T*>(o)->fields(f); }, &owner, path);
}

}
