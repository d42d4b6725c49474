// What greets the player who comes home, one window after the other.
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "screens/home/MainPage.h"
#include "screens/missions/login/LoginBonusWin.h"
#include "screens/shop/GachaPtWin.h"
#include "screens/tutorial/TipsWin.h"
#include "tables/home/WebviewTableAccessor.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/WebViewManager.h"

namespace Pages::Frame::HomeTop {

using engine::Routine;

static Routine showSupportReward(WebApi::Decoder::CommonSupportRewardType reward) {
    if (!reward || reward.Headcount() <= 0) co_return;
    co_await Sub::UI::SimpleWindow::SimpleDialog::tell(
        {.text = base::format(Configs::getMessageStr("P_HOME_MSG_A_WIN_SUPPRT_REWARD_MSG"), reward.Headcount(),
                              reward.Amount().value_or(0)),
         .title = Configs::getMessageStr("P_HOME_MSG_A_WIN_SUPPRT_REWARD_TITLE"),
         .mayGoBack = false});
}

static Routine showNews(std::optional<int64_t> updatedAt) {
    static constexpr const char* Key = "NewsUpdatedAt";
    const std::string known = AppInfo::loadString(Key);
    if (updatedAt && base::tryParse<int64_t>(known).value_or(0) == *updatedAt) co_return;
    AppInfo::saveString(Key, updatedAt ? std::to_string(*updatedAt) : "");
    co_await RxEx::makeFromCB(
        [](std::function<void()> onClose) { WebView::Manager::create("news", std::move(onClose)); });
}

Routine MainPage::windowStream() {
    const Info info = homeInfo_;
    collider_->setActive(true);
    co_await RxEx::makeFromCB([this](std::function<void()> onClose) {
        tutorialWin_ = Common::TutorialTipsWin::Handler::tryOpen("tutorial_tips_GUIDE_HOME", std::move(onClose));
    });
    co_await RxEx::makeFromCB([info](std::function<void()> onClose) {
        Common::LoginBonusWin::Root::show(Game::TexManager(), info.EventProgresses(), info.CountDown(), false,
                                          std::move(onClose));
    });
    co_await showSupportReward(info.SupportReward());
    co_await RxEx::makeFromCB([](std::function<void()> onClose) {
        Singleton<Common::GachaPtWin::Manager>::Instance()->tryOpenWindow([onClose](bool) { onClose(); });
    });
    if (info.LoginCountToday() == 1)
        co_await RxEx::makeFromCB([](std::function<void()> onClose) {
            Common::DateTipsWin::Body::tryOpen(Game::TexManager(), [onClose](auto*) { onClose(); });
        });
    if (const auto news = info.AdditionalNews()) {
        const std::string title = Configs::getMessageStr(Singleton<WebviewTableAccessor>::Instance()->getTitle("news"));
        for (const auto page : news)
            co_await RxEx::makeFromCB([url = page.Url().value_or(""), title](std::function<void()> onClose) {
                WebView::Manager::create(url, title, std::move(onClose));
            });
    }
    co_await showNews(info.NewsUpdatedAt());
}

}
