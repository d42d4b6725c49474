#pragma once
#include "battle/hud/banners/BattleFxBase.h"

namespace UI {
class UIButtonEx;
}

namespace BattleUI::DropItem {
class ScrollHolder;
}
namespace Sub::UI::SimpleWindow {
class SimpleWindow;
}

namespace BattleUI::Fx {

// An effect with buttons: one can leave the battle, or begin it anew.
class BattleFxWindowBase : public BattleFxBase {
public:
    void setup(BattleFxCtrl* ctrl) override;
    bool play(const FxParam* param) override;
    void end() override;
    void setRetireButtonActive(bool isActive); // both
    void setRetryButtonActive(bool isActive);
    void retire(); // asks first
    void retry();

    void fields(engine::Fields& f) override;

protected:
    virtual void innerRetire() { end(); }
    virtual void innerRetry();
    void ask(const char* note, void (BattleFxWindowBase::*answer)());
    void updateItemList();

private:
    engine::Ref<UI::UITextEx> chapterTitle_, sectionTitle_;
    engine::Ref<UI::UIButtonEx> retireBtn_, retryBtn_;
    engine::Ref<DropItem::ScrollHolder> drops_;
    engine::Ref<Sub::UI::SimpleWindow::SimpleWindow> question_; // goes with the effect
};

}
