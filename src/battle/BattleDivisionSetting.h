#pragma once

// How a character with light, middle or heavy legs moves.
struct BattleDivisionSetting {
    enum class DivisionType : int { Light, Middle, Heavy };

    float accelRatio = 0, decelRatio = 0;
    float dashStaminaSec = 0, dashForceMax = 0, dashStartForceMax = 0, dashStartSec = 0;
    float staminaRecoverSec = 0, staminaRecoverWait = 0;
    int legTypeId = 0; // of the legs: 1 light, 2 middle, 3 heavy

    static BattleDivisionSetting getDivisionSetting(int weightTypeId) {
        return getDivisionSetting(typeIdToDivisionType(weightTypeId));
    }
    static BattleDivisionSetting getDivisionSetting(DivisionType type);
    static DivisionType typeIdToDivisionType(int typeId) {
        return typeId == 3 ? DivisionType::Heavy : typeId == 2 ? DivisionType::Middle : DivisionType::Light;
    }
    static int divisionTypeToTypeId(DivisionType type) {
        return type == DivisionType::Heavy ? 3 : type == DivisionType::Middle ? 2 : 1;
    }
    static const char* divitionIdToParamId(DivisionType type) {
        return type == DivisionType::Heavy ? "div_heavy" : type == DivisionType::Middle ? "div_middle" : "div_light";
    }
};
