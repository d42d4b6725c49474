#pragma once
#include "engine/Math.h"
#include <vector>

enum class AttackType : int { Normal, Ex, Sp, SpCombo };
enum class AttackInputDir : int { None, Up, Down, Left, Right };
enum class AttackCommandType : int { None, Attack_Start = 1, Attack_End = 5, Step = 10, Guard = 11 };

struct AttackDefine {
    using InputDir = AttackInputDir;
    static InputDir getInputDir(engine::Vector3 vector) {
        if (vector == engine::Vector3()) return InputDir::None;
        if (std::abs(vector.x) > std::abs(vector.y)) return vector.x > 0 ? InputDir::Right : InputDir::Left;
        return vector.y > 0 ? InputDir::Up : InputDir::Down;
    }
};

// One command of a combo.
struct ComboPattern {
    AttackCommandType commandType{};
    bool step = false;
    float chaseDist = 0, attackRange = 0;
    std::vector<float> attackCamera;
    std::vector<float> enableInput; // which one follows, by AttackInputDir
};
