#pragma once
#include "engine/Math.h"

namespace Core {

// Store a new value only where it differs, and tell whether it did: then the widget has to be drawn anew.
class SetPropertyUtility {
public:
    // Numbers, vectors and rotations. Vectors count as equal when nobody could see a difference; a NaN equals nothing.
    template <typename T>
    static bool SetStruct(T& currentValue, const std::type_identity_t<T>& newValue) {
        return set(currentValue == newValue, currentValue, newValue);
    }
    static bool SetColor(engine::Colour& currentValue, engine::Colour newValue) {
        bool same = currentValue.r == newValue.r && currentValue.g == newValue.g && currentValue.b == newValue.b &&
                    currentValue.a == newValue.a;
        return set(same, currentValue, newValue);
    }
    // References, texts and whatever else can be compared; both may be null.
    template <typename T>
    static bool SetClass(T& currentValue, const std::type_identity_t<T>& newValue) {
        return set(currentValue == newValue, currentValue, newValue);
    }

private:
    template <typename T>
    static bool set(bool same, T& currentValue, const T& newValue) {
        if (!same) currentValue = newValue;
        return !same;
    }
};

}
