/*
 * Turns a field found by path into a base::Value, for tests to compare. readField picks the C++
 * type by the field's kind, takes a single component if the path named one, and calls itself for
 * the elements of lists and the members of records.
 */
#include "tests/engine/ReadField.h"
#include "engine/Curve.h"
#include "engine/Gradient.h"
#include "engine/Math.h"
#include "engine/Object.h"

namespace engine {
namespace {

template <class T>
base::Value numbers(const T* from, int count) {
    std::vector<base::Value> list;
    for (int i = 0; i < count; ++i) list.emplace_back(from[i]);
    return base::Value(std::move(list));
}

// Takes the bytes as a signed number; sizes other than 1, 2 and 8 are read as 4 bytes.
int64_t readEnum(const void* v, size_t size) {
    switch (size) {
    case 1: return *static_cast<const int8_t*>(v);
    case 2: return *static_cast<const int16_t*>(v);
    case 8: return *static_cast<const int64_t*>(v);
    default: return *static_cast<const int32_t*>(v);
    }
}

}

base::Value readField(const FieldPath& f) {
    if (!f.value) return {};
    using enum FieldKind;
    // Comes before the check of part, which would take the storage for floats.
    if (f.type->kind == Colour32) { // as any other colour
        // FieldKind's names hide the types of the same name here, hence engine:: before them.
        const engine::Colour colour = *static_cast<const engine::Colour32*>(f.value);
        return f.part >= 0 ? base::Value((&colour.r)[f.part]) : numbers(&colour.r, 4);
    }
    // For place.y part is 1, the second of the floats; -1 stands for the whole value.
    if (f.part >= 0) return static_cast<const float*>(f.value)[f.part];
    switch (f.type->kind) {
    case Bool: return *static_cast<bool*>(f.value);
    case Int8: return *static_cast<int8_t*>(f.value);
    case Int16: return *static_cast<int16_t*>(f.value);
    case Int32:
    case LayerMask: return *static_cast<int32_t*>(f.value);
    case Int64: return *static_cast<int64_t*>(f.value);
    case UInt8: return *static_cast<uint8_t*>(f.value);
    case UInt16: return *static_cast<uint16_t*>(f.value);
    case UInt32: return *static_cast<uint32_t*>(f.value);
    case UInt64: return *static_cast<uint64_t*>(f.value);
    case Float: return *static_cast<float*>(f.value);
    case Double: return *static_cast<double*>(f.value);
    case Text: return *static_cast<std::string*>(f.value);
    case Enumeration: return readEnum(f.value, f.type->size);
    case Vector2: return numbers(static_cast<const float*>(f.value), 2);
    case Vector3: return numbers(static_cast<const float*>(f.value), 3);
    case Vector4:
    case Quaternion:
    case Rect:
    case Colour: return numbers(static_cast<const float*>(f.value), 4);
    case Colour32: break; // above
    case Curve: return static_cast<const engine::Curve*>(f.value)->toText();
    case Gradient: return static_cast<const engine::Gradient*>(f.value)->toText();
    case List: {
        std::vector<base::Value> list;
        for (size_t i = 0, n = f.type->count(f.value); i < n; ++i)
            list.push_back(readField({f.type->at(f.value, i), &f.type->element(), -1}));
        return base::Value(std::move(list));
    }
    case Record: {
        // fields calls back with its members one after the other; the reader gathers them by name,
        // going deeper where a member is itself a record or a list.
        struct Reader final : Fields {
            base::Value::Map map;
            void field(const char* name, void* v, const FieldType& t, const FieldNote&) override {
                map[name] = readField({v, &t, -1});
            }
        } reader;
        f.type->fields(f.value, reader);
        return base::Value(reader.map);
    }
    case Reference: {
        // A null reference reads as an empty value, not as an object holding null.
        Target* target = f.type->target(f.value);
        return target ? base::Value::object(std::make_shared<Ref<Target>>(target)) : base::Value();
    }
    }
    return {};
}

}
