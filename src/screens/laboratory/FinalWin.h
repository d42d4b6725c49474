#pragma once
#include "screens/laboratory/WorkPage.h"
#include "ui/windows/SimpleWindow.h"

namespace Pages::Frame::Laboratory::SubPages {

// Asks for the last time before pieces are given up: shows them all, and names the rare ones. Pieces of events need a
// tick more.
class FinalWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    struct Options {
        WorkPage::TexManager* texManager;
        std::vector<ElemPtr> pieces;
        int leastRarity = 1; // of those that are named
        std::string message;
        std::function<void(FinalWin* window)> onSubmit; // the window stays open
    };
    static void create(Options options);
    using BodyBase::setup;
    void setup(const Options& options);
    // While it is answered, nothing closes the window.
    void setBusy() { isBusy_ = true; }
    static std::string namesOf(std::vector<ElemPtr> pieces, int leastRarity);
    void fields(engine::Fields& f) override;

private:
    void showIcons(const Options& options);

    engine::Ref<engine::RectTransform> window_, iconRoot_;
    std::vector<engine::Ref<Common::CatalogIcon::AutoHandler>> icons_; // of all that go, in iconRoot_'s rows of five
    engine::Ref<::UI::UITextEx> names_, message_;
    engine::Ref<::UI::UIButtonEx> submitButton_, closeButton_, eventToggle_;
    engine::Ref<engine::Object> eventCheckMark_;
    float height_ = 0; // without names and icons
    bool isBusy_ = false;
};

}
