#pragma once
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UITextEx;
}

namespace Common::BattleWindow {

// After a lost battle: goes on for gems. Who has too few may buy some, where the player's options want that.
class BattleContinueWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    using CloseCallback = std::function<void(bool isContinue)>; // once the window is gone
    static void create(engine::RectTransform* parent, CloseCallback closeCallback);
    void fields(engine::Fields& f) override;

private:
    void setup(const CloseCallback& closeCallback);
    void act(const engine::Ref<::UI::UIButtonEx>& button, std::function<void()> action);
    void toContinue(const CloseCallback& closeCallback);
    void toBuy();
    void refresh();
    static int64_t TotalGem();
    static int64_t CostGem();

    engine::Ref<::UI::UIButtonEx> cancelBtn_, decideBtn_, okBtn_, cancelBuyBtn_, buyBtn_;
    engine::Ref<::UI::UITextEx> totalAmount_, costAmount_, detail_;
    engine::Ref<engine::Object> enoughRoot_, notEnoughRoot_, notEnoughBuyGemRoot_;
    engine::Colour notEnoughtColor_{1, 0, 0, 1}, origColor_;
    bool isClicked_ = false; // one thing at a time
};

}
