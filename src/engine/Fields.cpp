/*
 * Finds a field by its dotted path and writes a loosely typed value into it. Owners list their
 * fields to a Finder, and findFieldIn() descends through records, lists and vector parts until it
 * has an address, a type and perhaps a part. writeField() checks the value against the field's
 * kind, converts it, and calls itself for list items and record members. False means the value was
 * refused; items or members written before the refusal keep their new values.
 */
#include "engine/Fields.h"
#include "base/Convert.h"
#include "base/Text.h"
#include "base/Value.h"
#include "engine/Curve.h"
#include "engine/Gradient.h"
#include "engine/Math.h"
#include "engine/Object.h"
#include <cmath>
#include <cstring>
#include <limits>

namespace engine {

// Does nothing by default, so a visitor interested in data alone need not override it.
void Fields::operation(const char*, void*, Invoke, const FieldNote&) {}

// These conversions don't refuse, unlike writeField(): a value of an unsuitable kind becomes
// false, 0 or an empty text.
void detail::convert(const base::Value& a, bool& out) {
    out = a.isBool() ? a.asBool() : a.isNumber() && a.asDouble() != 0;
}
void detail::convert(const base::Value& a, int64_t& out) {
    out = a.isInteger()  ? a.asInt64()
          : a.isNumber() ? base::toInteger<int64_t>(a.asDouble())
          : a.isBool()   ? a.asBool()
                         : 0;
}
void detail::convert(const base::Value& a, double& out) { out = a.isNumber() ? a.asDouble() : 0; }
void detail::convert(const base::Value& a, std::string& out) {
    out = a.isText() ? std::string(a.asText()) : std::string();
}

namespace {

struct Finder final : Fields {
    std::string_view wanted;
    void* value = nullptr;
    const FieldType* type = nullptr;
    void field(const char* name, void* v, const FieldType& t, const FieldNote& note) override {
        // The first match wins, by present or former name. Once `value` is set all further fields
        // are ignored, so a Finder must be cleared before it is used again.
        if (value || (wanted != name && (!note.former || wanted != note.former))) return;
        value = v;
        type = &t;
    }
};

int partCount(FieldKind kind) {
    switch (kind) {
    case FieldKind::Vector2: return 2;
    case FieldKind::Vector3: return 3;
    case FieldKind::Vector4:
    case FieldKind::Quaternion:
    case FieldKind::Rect:
    case FieldKind::Colour:
    case FieldKind::Colour32: return 4;
    default: return 0;
    }
}

// The index of a named part, or -1. A letter's place in the string is its index: "z" gives 2,
// which a Vector3 has but a Vector2 with its two parts has not. Kinds without parts have a count
// of 0 and so refuse every letter.
int partOf(FieldKind kind, std::string_view name) {
    const char* names = kind == FieldKind::Colour || kind == FieldKind::Colour32 ? "rgba"
                        : kind == FieldKind::Rect                                ? nullptr
                                                                                 : "xyzw";
    if (kind == FieldKind::Rect)
        return name == "x" ? 0 : name == "y" ? 1 : name == "width" ? 2 : name == "height" ? 3 : -1;
    if (name.size() != 1) return -1;
    auto at = std::string_view(names).find(name[0]);
    return at < size_t(partCount(kind)) ? int(at) : -1;
}

template <class T>
bool writeInteger(void* to, const base::Value& v) {
    int64_t n;
    if (v.isInteger()) {
        n = v.asInt64();
    } else if (v.isNumber()) {
        const double d = v.asDouble();
        // The range is tested before the cast, which is undefined for larger values; the negated
        // comparison refuses NaN too. 3.0 is accepted, 3.5 is not.
        if (!(std::abs(d) < 0x1p63) || d != std::trunc(d)) return false;
        n = int64_t(d);
    } else {
        return false;
    }
    // Such a number shows up negative in `n`: 2^64 - 1 arrives as -1 and would pass as a signed
    // value. Only a uint64_t field takes it, where the cast to T restores it.
    const bool isLarge = v.kind() == base::Value::Kind::UInt64 && n < 0; // beyond what int64 holds
    if (isLarge ? !std::is_same_v<T, uint64_t> : !std::in_range<T>(n)) return false;
    *static_cast<T*>(to) = T(n);
    return true;
}

}

// For a list of vectors, "points.2.x" finds `points`, then its item 2, then part 0 of that. An
// unknown name leaves a null value, which ends the loop and which writeField() refuses.
FieldPath findFieldIn(void (*list)(void*, Fields&), void* owner, std::string_view path) {
    size_t dot = path.find('.');
    Finder finder;
    finder.wanted = path.substr(0, dot);
    list(owner, finder);
    FieldPath found{finder.value, finder.type, -1};
    while (found.value && dot != std::string_view::npos) {
        path.remove_prefix(dot + 1);
        dot = path.find('.');
        std::string_view name = path.substr(0, dot);
        if (found.type->kind == FieldKind::Record) {
            // Without this the Finder would still hold the record itself and ignore its members.
            finder.value = nullptr;
            finder.wanted = name;
            found.type->fields(found.value, finder);
            found = {finder.value, finder.type, -1};
        } else if (found.type->kind == FieldKind::List) {
            size_t index = 0;
            // Any other character throws the index up to 2^30, so "2a" is refused by a list with
            // fewer items than that.
            for (char c : name) index = c >= '0' && c <= '9' ? index * 10 + size_t(c - '0') : 1u << 30;
            if (name.empty() || index >= found.type->count(found.value)) return {};
            found = {found.type->at(found.value, index), &found.type->element(), -1};
        } else {
            found.part = partOf(found.type->kind, name);
            // A part is a single number with nothing beneath it, so the path has to end here.
            if (found.part < 0 || dot != std::string_view::npos) return {};
        }
    }
    return found;
}

bool writeField(const FieldPath& f, const base::Value& v) {
    using enum FieldKind;
    if (!f.value) return false;
    if (f.part >= 0) {
        if (!v.isNumber()) return false;
        if (f.type->kind == Colour32) {
            auto& bytes = *static_cast<engine::Colour32*>(f.value);
            // A Colour32 doesn't hold floats, so the part is set in a Colour and the whole is
            // converted back. The indexing needs r, g, b and a to lie next to each other in that
            // order.
            engine::Colour colour = bytes;
            (&colour.r)[f.part] = v.asFloat();
            bytes = colour;
        } else {
            static_cast<float*>(f.value)[f.part] = v.asFloat();
        }
        return true;
    }
    // Every entry is checked before the first is written, so a refused list leaves its target as
    // it was. A shorter list that is allowed leaves the remaining parts alone: [1, 2] for a
    // Vector3 keeps its z.
    auto listOf = [&](auto* to, int count, int least) {
        if (!v.isList() || int(v.size()) > count || int(v.size()) < least) return false;
        for (auto& n : v.asList()) {
            if (!n.isNumber()) return false;
        }
        for (size_t i = 0; i < v.size(); ++i) to[i] = std::remove_reference_t<decltype(*to)>(v[i].asDouble());
        return true;
    };
    switch (f.type->kind) {
    case Bool:
        if (!v.isBool()) return false;
        *static_cast<bool*>(f.value) = v.asBool();
        return true;
    case Int8: return writeInteger<int8_t>(f.value, v);
    case Int16: return writeInteger<int16_t>(f.value, v);
    case Int32: return writeInteger<int32_t>(f.value, v);
    case Int64: return writeInteger<int64_t>(f.value, v);
    case UInt8: return writeInteger<uint8_t>(f.value, v);
    case UInt16: return writeInteger<uint16_t>(f.value, v);
    case UInt32: return writeInteger<uint32_t>(f.value, v);
    case UInt64: return writeInteger<uint64_t>(f.value, v);
    case LayerMask: {
        if (v.isInteger()) return *static_cast<int32_t*>(f.value) = int32_t(v.asInt64()), true;
        if (!v.isList()) return false;
        engine::LayerMask mask;
        // Each named layer sets one bit, layer 3 adding 8. A name with a negative layer is
        // skipped, but an entry that isn't text refuses the whole value before the field is
        // touched.
        for (auto& name : v.asList()) {
            if (!name.isText()) return false;
            if (int layer = Layers::named(name.asText()); layer >= 0) mask.bits |= int32_t(1u << layer);
        }
        *static_cast<engine::LayerMask*>(f.value) = mask;
        return true;
    }
    case Float:
        if (!v.isNumber()) return false;
        *static_cast<float*>(f.value) = v.asFloat();
        return true;
    case Double:
        if (!v.isNumber()) return false;
        *static_cast<double*>(f.value) = v.asDouble();
        return true;
    case Text:
        if (!v.isText()) return false;
        *static_cast<std::string*>(f.value) = std::string(v.asText());
        return true;
    case Enumeration: {
        int64_t n = 0;
        if (v.isInteger()) {
            // A number is taken as it stands, even if no name belongs to it.
            n = v.asInt64();
        } else if (v.isText()) {
            auto names = f.type->names();
            auto it = std::find_if(names.begin(), names.end(), [&](auto& e) { return v.asText() == e.name; });
            if (it == names.end()) return false;
            n = it->value;
        } else {
            return false;
        }
        // Copies as many bytes as the enumeration has. On a little-endian machine these are the
        // low ones, so one `n` serves all sizes.
        memcpy(f.value, &n, f.type->size);
        return true;
    }
    case Vector2: return listOf(static_cast<float*>(f.value), 2, 2);
    case Vector3: return listOf(static_cast<float*>(f.value), 3, 2);
    case Vector4: return listOf(static_cast<float*>(f.value), 4, 2);
    case Quaternion: {
        if (v.isList() && v.size() == 3) { // as angles
            float angles[3];
            if (!listOf(angles, 3, 3)) return false;
            *static_cast<engine::Quaternion*>(f.value) = engine::Quaternion::euler(angles[0], angles[1], angles[2]);
            return true;
        }
        return listOf(static_cast<float*>(f.value), 4, 4);
    }
    case Rect: return listOf(static_cast<float*>(f.value), 4, 4);
    case Colour: return listOf(static_cast<float*>(f.value), 4, 3);
    case Colour32: {
        engine::Colour colour; // written like any other colour
        // With three numbers the alpha is that of a fresh Colour, whereas a Colour field keeps the
        // alpha it had.
        if (!listOf(&colour.r, 4, 3)) return false;
        *static_cast<engine::Colour32*>(f.value) = colour;
        return true;
    }
    case Curve: {
        auto curve = v.isText() ? engine::Curve::fromText(v.asText()) : std::nullopt;
        // Assigned only after the text has been read in full, so a bad one leaves the old curve in
        // place.
        if (curve) *static_cast<engine::Curve*>(f.value) = *curve;
        return curve.has_value();
    }
    case Gradient: {
        auto gradient = v.isText() ? engine::Gradient::fromText(v.asText()) : std::nullopt;
        if (gradient) *static_cast<engine::Gradient*>(f.value) = *gradient;
        return gradient.has_value();
    }
    case List:
        if (!v.isList()) return false;
        f.type->resize(f.value, v.size());
        // The count is read back because a list may not have grown as asked; at() must not go past
        // its end.
        if (f.type->count(f.value) < v.size()) return false;
        for (size_t i = 0; i < v.size(); ++i) {
            if (!writeField({f.type->at(f.value, i), &f.type->element(), -1}, v[i])) return false;
        }
        return true;
    case Record: {
        if (!v.isMap()) return false;
        for (auto [key, value] : v.asMap()) {
            // A new Finder for each key. An unknown key leaves its value null, which the nested
            // call refuses, and the record with it. Members without a key stay as they are.
            Finder finder;
            finder.wanted = key.text();
            f.type->fields(f.value, finder);
            if (!writeField({finder.value, finder.type, -1}, value)) return false;
        }
        return true;
    }
    case Reference: {
        if (v.isNull()) return f.type->refer(f.value, nullptr);
        auto target = v.objectIf<Ref<Target>>();
        // refer() has the last word, and its answer becomes the result. A value that holds no
        // Ref<Target> doesn't get that far.
        return target && f.type->refer(f.value, target->get());
    }
    }
    return false;
}

}
