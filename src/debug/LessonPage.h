/*
 * Declares the page and the parts it works with: entries that carry a title and a press handler, a
 * list that makes rows for them, and a window with one button. Rows and window expose their
 * button, so that the page can point an arrow at it or add a handler.
 */
#pragma once
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UIFlipButton;
class UITextEx;
}

namespace Debug {

struct LessonEntry : Common::PageLayout::BaseHolders::ElemInfo {
    // Also becomes the name of the row's object in LessonRow::reset.
    std::string title;
    std::function<void()> onPressed;
};

// A row with a button in it.
class LessonRow : public Common::PageLayout::BaseHolders::Elem<LessonEntry> {
public:
    UI::UIFlipButton* Button() const { return button_; }
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;

private:
    engine::Ref<UI::UIFlipButton> button_;
};

class LessonList : public Common::PageLayout::BaseHolders::ScrollHolderSingle<LessonEntry> {
public:
    // LessonPage::started calls this before it pushes entries, so that the list already has its
    // row prefab.
    void setup() { setupCore({.elementPrefab = row_, .holdingMode = HoldingModeType::NoChange}); }
    void fields(engine::Fields& f) override;

private:
    using HoldingModeType = Common::PageLayout::BaseHolders::HoldingModeType;
    engine::Ref<LessonRow> row_;
};

class LessonWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    UI::UIFlipButton* Button() const { return button_; }
    void fields(engine::Fields& f) override { f("button_", button_); }

private:
    engine::Ref<UI::UIFlipButton> button_;
};

// Gives lessons: arrows at buttons in a list and in a window, words of a character, pictures.
class LessonPage : public ComponentEx {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    void tell(const std::string& what);
    void pointAtRow(bool isBlocking);
    void pointInWindow();

    engine::Ref<UI::UITextEx> report_;
    engine::Ref<LessonList> list_;
    // Handed to SimpleWindow::create as a stream of one ready value, so nothing has to be loaded
    // first.
    engine::Ref<LessonWindow> windowPrefab_;
    engine::Ref<UI::UIFlipButton> arrow_, blocked_, window_, hint_, chain_, closed_, tips_;
    std::vector<std::string> lines_;
};

}
