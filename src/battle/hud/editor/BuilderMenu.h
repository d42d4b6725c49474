/*
 * Declares the editor's screen, a page that fades in and out and is opened through show(). The
 * builder does the arranging, while the menu holds the buttons, the grids and the number of the
 * present slot. Two callbacks mark its end: onClose_ when the player leaves, and onDestroy_ when
 * the component is destroyed.
 */
#pragma once
#include "ui/input/FingerInput.h"
#include "ui/motion/FadeIORootBase.h"
#include <functional>

namespace Commmon::Grid {
class RenderUI;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
class UITextEx;
}

namespace BattleUI::Builder {

class Body;
class EditRect;
namespace DragMove {
class Manager;
}

// The screen on which the player moves and scales the display's buttons, and keeps that in one of the slots.
class Menu : public Common::PageLayout::FadeIORootBase {
public:
    using OnClose = std::function<void(int slot)>; // the one that was seen last

    // onClose gets the slot while the menu starts to fade; onDestroy comes later, so whatever the
    // menu hangs on must last until then.
    static Menu* show(const engine::Object* source, engine::Transform* parent, OnClose onClose,
                      std::function<void()> onDestroy);

    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    float FadeInLength() const override { return 300; }
    float FadeOutLength() const override { return 300; }
    float FadeInTimeLength() const override { return 0.35f; }
    float FadeOutTimeLength() const override { return 0.35f; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return true; }
    bool DestroyWhenHidden() const override { return true; }

private:
    // setup() uses all three buttons without a check, so the prefab has to supply them.
    struct MenuBtn {
        void fields(engine::Fields& f);
        engine::Ref<UI::UIButtonEx> applay, reset, back;
    };
    using Action = std::function<void()>;

    void setup(OnClose onClose, Action onDestroy);
    void setupGrids();
    void select(engine::RectTransform* element); // none: nothing is selected
    void changeSlot(int slot);
    // Switches without asking about changes; changeSlot() is the way in that asks first.
    void takeSlot(int slot);
    void afterChanges(Action then); // first asks what becomes of them
    void apply();
    void reset();
    void back();
    void openYNWindow(const std::string& text, Action yes);

    engine::Ref<Body> builder_;
    engine::Ref<DragMove::Manager> manager_;
    MenuBtn menuBtn_;
    // A button's place in this list is its slot number, counted from 0.
    std::vector<engine::Ref<UI::UIButtonEx>> slotBtn_;
    engine::Ref<UI::UITextEx> currentElemName_;
    engine::Ref<UI::UIGraphicPointerInsideChecker> bgGPIC_;
    std::vector<engine::Ref<Commmon::Grid::RenderUI>> grid_;
    engine::Vector2 gridSize_; // of the screen that they fill
    engine::Ref<InputSystem::SystemButtonListener> backKey_;
    InputSystem::FingerInput fInput_{false};
    // Kept equal to the option's index by takeSlot(), and handed to onClose_ at the end.
    int slotNum_ = 0;
    OnClose onClose_;
    Action onDestroy_;
};

}
