#pragma once
#include "battle/hud/buttons/BattleInput.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UITextEx;
}

// Which key presses which button of the battle.
namespace BattleUI::KeyBind::Edit {

struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    using Button = BattleInput::ButtonType;
    Button buttonType{}; // None: the arrows, which steer and stay
    std::string label, detail;
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;
    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         Common::PageLayout::BaseHolders::TexManager* texClusterManager) override;

private:
    engine::Ref<UI::UITextEx> label_, detail_;
    engine::Ref<UI::UIButtonEx> padBtn_, keyBtn_; // pads aren't used yet
};

class ScrollHolder
    : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem, Common::PageLayout::BaseHolders::RowField> {
public:
    std::function<void(const ElemInfo& row)> OnPressed;
    void setup();
};

// All commands with their keys. A key that another one has is taken from it, after a question; what was changed is kept
// when the window closes.
class BindListWindow : public Common::FullscreenWindow::BodyBaseT<BindListWindow, engine::Unit> {
public:
    using TexMngr = Common::PageLayout::BaseHolders::TexManager;
    static Common::FullscreenWindow::RootFrame* show(TexMngr* texMngr, std::function<void()> onClose);

    void fields(engine::Fields& f) override;

private:
    void setup();
    void createItems(float viewPosition);
    void askReset();
    void settingKeyBind(ElemInfo::Button button, engine::Key key);
    void saveData(ElemInfo::Button button, engine::Key key);

    engine::Ref<ScrollHolder> holder_;
    engine::Ref<UI::UIButtonEx> closeBtn_, resetBtn_;
};

// Waits for the next key.
class CodeSelectWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    using OnChange = std::function<void(engine::Key key)>;
    static void create(engine::RectTransform* parent, OnChange onChange);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setup(OnChange onChange);

    engine::Ref<UI::UITextEx> titleText_, descText_;
    engine::Ref<UI::UIButtonEx> closeBtn_;
    OnChange onChangeAction_; // none: it has a key already, or was left
};

}
