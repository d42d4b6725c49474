#include "screens/gacha/MainPage.h"
#include "app/Game.h"
#include "core/CriticalSection.h"
#include "screens/gacha/SubPageRoot.h"
#include "ui/pages/VexilHeader.h"

namespace Pages::Frame::GachaTop {

COMPONENT(MainPage)

void MainPage::fields(engine::Fields& f) { f("subPageRoot_", subPageRoot_); }

// A gacha hides the header, and not every way out leads over the menu or home.
void MainPage::destroyed() {
    if (auto header = Common::VexilHeader::Root::Instance()) header->IsVisible = true;
    PageBase::destroyed();
}

void MainPage::setup() {
    auto section = Restart::CriticalSection::enter(); // the page gets ready even if a call fails
    GachaMngr = std::make_shared<GachaManager>();
    const MainPageOpenParam none({}, false, FirstPageBackType::Home);
    const MainPageOpenParam* told = OpenParam<MainPageOpenParam>();
    const MainPageOpenParam& param = told ? *told : none;
    subPageRoot_->setup(
        *this, param.gachaId != base::Hash() ? SubPageRoot::FirstPageType::GachaView : SubPageRoot::FirstPageType::Menu,
        param, Game::TexManager());
}

}
