#pragma once
#include "battle/hud/buttons/InputParam.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <array>
#include <functional>
#include <optional>

namespace UI {
class UIButtonEx;
}

namespace BattleUI {

// The battle's buttons, wherever they are pressed: on the display, or by keys and pads that are bound to them.
class BattleInput : public ComponentEx {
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
    static inline bool isEnableInput_g = true; // keys and pads count

    static BattleInput* Instance() { return instance_g; } // null outside of battles

    void setupButton(UI::UIButtonEx* button, std::function<void()> callback, ButtonType type);
    void executeButton(ButtonType type);                      // as a tap on it would
    void executeLate(ButtonType type);                        // what was pressed while the game stood
    bool isAt(ButtonType type, engine::Vector2 screen) const; // also below something else
    bool isHeld(ButtonType type) const;                       // also while the game stands
    bool getKey(ButtonType type) const;
    bool getKeyDown(ButtonType type) const;
    bool getKeyUp(ButtonType type) const;
    float getAxisHorizontal() const;
    float getAxisVertical() const;
    void setupKeyBind();

    void created() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    struct BattleButton {
        engine::Ref<UI::UIButtonEx> button;
        std::function<void()> func;
    };
    const InputParam* bound(ButtonType type) const; // null: keys don't count, or there is no such button
    void updateKey(ButtonType type);

    static inline engine::Ref<BattleInput> instance_g;
    std::array<BattleButton, size_t(ButtonType::Max)> buttonParam_;
    std::array<std::optional<InputParam>, size_t(ButtonType::Max)> battleKeys_;
    bool enableWASD_ = false;
};

// How all buttons of the display are bound: a tap, or the begin of a press if the player prefers that.
struct BattleButtonSetupUtility {
    static void setupButton(UI::UIButtonEx* button, std::function<void()> callback, BattleInput::ButtonType type);
};

}
