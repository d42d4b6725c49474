#include "screens/gacha/MainPage.h"
#include "app/Game.h"
#include "core/CriticalSection.h"
#include "screens/gacha/SubPageRoot.h"

namespace Pages::Frame::GachaTop {

COMPONENT(MainPage)

void MainPage::fields(engine::Fields& f) { f("subPageRoot_", subPageRoot_); }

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
