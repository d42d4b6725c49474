#include "screens/party/characters/BootupPage.h"
#include "app/Game.h"
#include "core/CriticalSection.h"
#include "core/Diagnostics.h"
#include "screens/party/characters/CharaList.h"
#include "screens/party/characters/ScenarioList.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/SubPageBg.h"
#include "ui/pages/WayBack.h"
#include "user/Chara.h"

namespace Pages::Frame::ArmamentTop {

COMPONENT(BootupPage)
COMPONENT(SubPageRoot)

void BootupPage::fields(engine::Fields& f) { f("subPageRoot_", subPageRoot_); }

void BootupPage::setup() {
    auto section = Restart::CriticalSection::enter(); // the page gets ready even if a call fails
    const BootupPageOpenParam none;
    const BootupPageOpenParam* told = OpenParam<BootupPageOpenParam>();
    subPageRoot_->setup(*this, told ? *told : none, Game::TexManager());
}

void SubPageRoot::fields(engine::Fields& f) {
    SubPageRootBase::fields(f);
    f("bgManager_", bgManager_);
}

void SubPageRoot::setup(PageBase& parentPage, const BootupPageOpenParam& param, TexManager* texManager) {
    setupCore(parentPage, texManager);
    firstPageBackType_ = param.firstPageBackType;
    // Without a character there is nobody whose episodes could be shown.
    if (param.firstPageType == FirstPageType::ScenarioList && param.charaData)
        showScenarioList(true, param.charaData);
    else
        showCharaList(true, param.isBack);
}

std::function<void()> SubPageRoot::BackFirstPageProcess() {
    return [to = firstPageBackType_] {
        if (to == BackPage::Party)
            orHome(FramePageController::transPartyTopPage());
        else
            FramePageController::transHomePage(to == BackPage::HomeDresser);
    };
}

SubPageRoot::BackProcesses SubPageRoot::BackSubPageProcesses() {
    return {{typeid(SubPages::CharaList::Main), [this] { showCharaList(false, true); }}};
}

template <class Page, class OnSetup>
static typename Page::Show showFirst(bool isFirstPage, OnSetup onSetup) {
    typename Page::Show show;
    show.onSetup = std::move(onSetup);
    if (isFirstPage) show.onLoaded = &Common::UniversalFader::TransitionFade::openUnivFade;
    show.withFade = !isFirstPage;
    return show;
}

void SubPageRoot::showCharaList(bool isFirstPage, bool isBack) {
    using SubPages::CharaList::Main;
    currentPage_ = nullptr;
    Main::showPage(*this, showFirst<Main>(isFirstPage, [this, isBack](Main& page) {
        page.setup(
            texManager_,
            [](const CharaPtr& chara) {
                FramePageController::transHangerPage(chara ? chara->Id() : base::Hash(),
                                                     Hanger::PageBackType::CharaList);
            },
            isBack);
    }));
}

void SubPageRoot::showScenarioList(bool isFirstPage, const CharaPtr& charaData) {
    using SubPages::ScenarioList::Main;
    auto show =
        showFirst<Main>(isFirstPage, [this, charaData](Main& page, const SubPages::ScenarioList::Episodes& all) {
            currentPage_ = &page;
            page.setup(texManager_, charaData, all);
        });
    show.loadPrm = charaData;
    Main::showPage(*this, std::move(show));
}

void SubPageRoot::update() {
    SubPageRootBase::update();
    if (bgManager_) bgManager_->update(currentPage_.get());
}

}
