/*
 * Declares a banner that shows any text given to playMessage.
 */
#pragma once
#include "battle/hud/banners/UICutInCtrl.h"

namespace UI {
class UITextEx;
}

namespace BattleUI::CutIn {

// One line of text.
class UIMessage : public UICutInBase {
public:
    static void playMessage(const std::string& text);

    bool play(const InfoBase& info) override;
    void fields(engine::Fields& f) override;

private:
    struct Info : InfoBase {
        // Belongs to the request, so several messages can wait with different texts.
        std::string text;
    };
    engine::Ref<UI::UITextEx> text_;
};

}
