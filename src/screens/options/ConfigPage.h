/*
 * Declares the page, the root that switches its sub pages, and three sub pages: menu, settings and
 * help. Each sub page is a `Main` in a namespace of its own, and its `StaticParameters` name the
 * prefab and the title that belong to it.
 */
#pragma once
#include "ui/pages/PageBase.h"
#include "ui/pages/SubPage.h"

namespace UI {
class UIFlipButton;
}

// A page with ways to notices, help and the official site.
namespace Pages::Frame::Config {

class SubPageRoot : public Common::PageLayout::SubPageRootBase {
public:
    void setup(PageBase& parentPage, TexManager* texManager);
    // True is for the opening from `setup`; a return to the menu passes false, which changes who
    // does the fade.
    void showTopMenu(bool isFirstPage);
    void showConfig();
    void showHelp();

    // Both overrides hand out functions and do nothing themselves; going back happens when these
    // are called.
    std::function<void()> BackFirstPageProcess() override;
    BackProcesses BackSubPageProcesses() override;
};

class MainPage : public PageBase {
public:
    void setup() override;
    void fields(engine::Fields& f) override;

private:
    // Has to be set in the prefab, as `setup` uses it without a check.
    engine::Ref<SubPageRoot> subPageRoot_;
};

namespace SubPages::TopMenu {

class Main : public Common::PageLayout::SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ConfigSubPageTopMenu"; }
        std::string Title() const override { return nmlTitle("CONFIG"); }
    };
    // The official site has no entry here because `setup` wires that button itself.
    struct Actions {
        std::function<void()> onNoticeListBtn, onCheckLogboBtn, onConfigBtn, onHelpBtn, onAchvBtn, onBackTitleBtn;
    };
    void setup(const Actions& actions);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIFlipButton> noticeListBtn_, checkLogboBtn_, configBtn_, helpBtn_, officialSiteBtn_, achvBtn_,
        backTitleBtn_;
};

}

namespace SubPages::Config {

// Adds no fields or set-up to its base, only the prefab and a title it shares with the menu.
class Main : public Common::PageLayout::SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ConfigSubPageConfig"; }
        std::string Title() const override { return nmlTitle("CONFIG"); }
    };
};

}

namespace SubPages::Help {

class Main : public Common::PageLayout::SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ConfigSubPageHelp"; }
        std::string Title() const override { return "*ヘルプ"; }
    };
};

}

}
