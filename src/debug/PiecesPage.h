/*
 * Declares a page of sample widgets and the two scrolling lists on it. A PiecesInfo carries an
 * entry's title, a PiecesRow draws it, and PiecesHolder adds the row's template to whichever
 * scroll holder it is given as its base. PiecesPage takes that template from row_ when it sets up
 * the lists, and holds references to the other widgets, which fields() binds by name.
 */
#pragma once
#include "ui/lists/OrderAllocScrollHolder.h"

namespace Common::StrongWeapon {
class Handler;
}
namespace Common::UI {
class ItemNumSlider;
class TwoStateBtn;
namespace DragMove {
class ManagerBase;
}
namespace HoldUnlockBtn {
class Handler;
}
namespace TabButton {
class Root;
}
}
namespace UI {
class GaugeBar;
class SliderEx;
class UIButtonEx;
class UITextEx;
namespace NumericText {
class Root;
}
}

namespace Debug {

// One entry of either list; rows and tap callbacks read its title.
struct PiecesInfo : Common::PageLayout::BaseHolders::ElemInfo {
    explicit PiecesInfo(std::string title) : title(std::move(title)) {}
    std::string title;
};

class PiecesRow : public Common::PageLayout::BaseHolders::Elem<PiecesInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;

private:
    // note_ is optional: reset() tests it before use, but not title_.
    engine::Ref<UI::UITextEx> title_, note_;
};

// A column of rows, and a grid that two fingers change.
template <class Base>
class PiecesHolder : public Base {
public:
    // Public because PiecesPage hands it to setupCore() as the prefab.
    engine::Ref<PiecesRow> row_;
    void fields(engine::Fields& f) override {
        // Without this call the base's own fields would stay unbound.
        Base::fields(f);
        f("row_", row_);
    }
};
class PiecesList : public PiecesHolder<Common::PageLayout::BaseHolders::ScrollHolderSingle<PiecesInfo>> {};
class PiecesGrid : public PiecesHolder<Common::PageLayout::BaseHolders::OrderAllocScrollHolder<PiecesInfo>> {
public:
    std::string SaveName() const override { return "debug_pieces"; }
    Sub::UI::FastScrollHolder::ScrollbarBase* Scrollbar() const override { return scrollbar_.get(); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Sub::UI::FastScrollHolder::ScrollbarBase> scrollbar_;
};

// All pieces that screens are put together from, at work. It says what they tell.
class PiecesPage : public ComponentEx {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    void say(const std::string& what);
    void setupWidgets();
    void setupLists();
    void setupShapes();

    engine::Ref<UI::UITextEx> report_;
    engine::Ref<Common::UI::TabButton::Root> tabs_;
    // In the order of the tabs, since a tab's index picks the page.
    std::vector<engine::Ref<engine::Object>> pages_;
    std::vector<engine::Ref<UI::UIButtonEx>> buttons_;
    engine::Ref<UI::UIButtonEx> closed_;
    engine::Ref<Common::UI::TwoStateBtn> switch_;
    engine::Ref<UI::SliderEx> slider_;
    engine::Ref<Common::UI::ItemNumSlider> count_;
    engine::Ref<UI::NumericText::Root> number_;
    engine::Ref<UI::GaugeBar> gauge_;
    std::vector<engine::Ref<Common::StrongWeapon::Handler>> weapons_; // one for far, one for near
    engine::Ref<PiecesList> list_;
    engine::Ref<PiecesGrid> grid_;
    engine::Ref<Common::UI::HoldUnlockBtn::Handler> hold_;
    engine::Ref<Common::UI::DragMove::ManagerBase> slots_;
};

}
