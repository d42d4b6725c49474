#pragma once

namespace Core::SafeArea {

// Keeps widgets out of notches and round corners. So far only its switch for an upright 9:16 area.
class AutoSafeAreaRectTransform {
public:
    static bool ForceSet9x16() { return force_g; }
    static void setForceSet9x16(bool isForce) { force_g = isForce; }

private:
    static inline bool force_g = false;
};

}
