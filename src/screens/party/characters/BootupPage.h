/*
 * Declares a page and the root it holds a reference to; the root can show either the character
 * list or the episodes of one character, and overrides the base's handling of the way back.
 */
#pragma once
#include "ui/pages/OpenParams.h"
#include "ui/pages/SubPageRoot.h"

namespace Common::PageLayout {
class SubPageBgManager;
}

// The player's characters, and their episodes.
namespace Pages::Frame::ArmamentTop {

class SubPageRoot : public Common::PageLayout::SubPageRootBase {
public:
    using CharaPtr = std::shared_ptr<UserData::Chara>;

    void setup(PageBase& parentPage, const BootupPageOpenParam& param, TexManager* texManager);
    // isBack has its counterpart in the list's own setup, where it decides whether the earlier
    // selection is kept.
    void showCharaList(bool isFirstPage, bool isBack);
    void showScenarioList(bool isFirstPage, const CharaPtr& charaData);

    std::function<void()> BackFirstPageProcess() override;
    BackProcesses BackSubPageProcesses() override;
    void update() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::PageLayout::SubPageBgManager> bgManager_;
    engine::Ref<Common::PageLayout::SubPageBase> currentPage_; // whose picture stays behind it; null: none
    // Counts as Home until something else is put here.
    BackPage firstPageBackType_ = BackPage::Home;
};

class BootupPage : public PageBase {
public:
    using BootupPageOpenParam = ArmamentTop::BootupPageOpenParam;
    void setup() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<SubPageRoot> subPageRoot_;
};

}
