#pragma once
#include <string>

enum class BulletCartridgeType : int { None, Normal };

// A kind of bullet.
class BulletParams {
public:
    // Both attributes of an attack as one number, first × 1000 + second. The plain second one is stored as 255.
    static int convAttribute(int first, int second) {
        if (second == 4) second = 255;
        return first < 0 || second < 0 || second > 255 ? 0 : first * 1000 + second;
    }
    static int convAttribute1st(int attribute) { return attribute / 1000; }

    std::string eventBulletId; // that it fires in its turn
    int eventType = 0;
    float rangeMax = 0;
    BulletCartridgeType cartridgeType{};
    uint8_t attribute2nd = 4;
    bool hitCountExclusion = false; // its hits don't spoil a perfect result
};
