#pragma once
#include "engine/Component.h"

namespace BattleUI {

// Keys and pads in place of the battle's buttons.
class BattleInput : public engine::Component {
public:
    enum class ButtonType : int {
        None,
        Lock,
        Lock_L,
        Lock_R,
        SkillTop,
        SkillButtom,
        SkillSp,
        Change,
        Change1,
        Change2,
        Supporter,
        Combat,
        Tap,
        Assist,
        Pause,
        Continue,
        Snap,
        Max
    };
    static inline bool isEnableInput_g = false;

    static BattleInput* Instance() { return instance_g; } // null outside of battles
    float getAxisHorizontal() const { return 0; }
    float getAxisVertical() const { return 0; }
    bool getKey(ButtonType) const { return false; }
    bool getKeyDown(ButtonType) const { return false; }
    bool getKeyUp(ButtonType) const { return false; }

    void created() override { instance_g = this; }

private:
    static inline engine::Ref<BattleInput> instance_g;
};

}
