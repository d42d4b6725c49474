#include "screens/home/profile/CfgMenu.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "app/SceneChanger.h"
#include "core/time/TimerStatics.h"
#include "net/webapi/caller/Home.h"
#include "net/webapi/records/CommonMission.h"
#include "net/webapi/records/Home.h"
#include "platform/NetworkNative.h"
#include "screens/home/MainPage.h"
#include "screens/home/SocialServiceUpdater.h"
#include "screens/home/profile/Header.h"
#include "screens/missions/InboxWin.h"
#include "screens/missions/MissionWin.h"
#include "screens/missions/login/LoginBonusWin.h"
#include "screens/options/OptionWin.h"
#include "screens/room/FollowWin.h"
#include "screens/shop/ItemWindow.h"
#include "screens/shop/exchange/ItemShop.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/marks/MiniAlertMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "ui/windows/WebViewManager.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::CfgMenu {

COMPONENT(Body)

using Type = Common::LoadingEffect::Type;
using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("header_", header_);
    f("backBtn_", backBtn_);
    f("toConfigBtn_", toConfigBtn_);
    f("toItemLstBtn_", toItemLstBtn_);
    f("toInboxBtn_", toInboxBtn_);
    f("toMissionBtn_", toMissionBtn_);
    f("toFriendBtn_", toFriendBtn_);
    f("toItemShopBtn_", toItemShopBtn_);
    f("toNewsBtn_", toNewsBtn_);
    f("toAchieveBtn_", toAchieveBtn_);
    f("toAchieveBlank_", toAchieveBlank_);
    f("toHelpBtn_", toHelpBtn_);
    f("toTitleBtn_", toTitleBtn_);
    f("toLoginBonusBtn_", toLoginBonusBtn_);
    f("aMkItmLst_", aMkItmLst_);
    f("aMkInboxLst_", aMkInboxLst_);
    f("aMkMissionLst_", aMkMissionLst_);
    f("aMkFriendLst_", aMkFriendLst_);
    f("aMkItmShopLst_", aMkItmShopLst_);
    f("aMkHelpLst_", aMkHelpLst_);
}

void Body::create(MainPage* parent, TexMngr* texMngr, OnClose onClose, RefreshAlertMark refreshAlertMark,
                  const Counts& counts) {
    const auto onBack = [](SimpleWindow* window) {
        if (const auto* body = dynamic_cast<Body*>(window->Body())) body->onCancel();
        window->close();
    };
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "CfgMenu",
                               {.size = engine::Vector2(678, 694.4f),
                                .backButtonCallback = onBack,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=, page = engine::Ref<MainPage>(parent)](Body* body) {
                                   if (page) body->setup(page, texMngr, onClose, refreshAlertMark, counts);
                               });
}

void Body::setup(MainPage* parent, TexMngr* texMngr, OnClose onClose, RefreshAlertMark refreshAlertMark,
                 const Counts& counts) {
    header_->setup(*parent, texMngr);
    Game::gcCollect();
    onClose_ = std::move(onClose);
    refreshAlertMark_ = std::move(refreshAlertMark);
    setupMarks(counts);
    setupWindows(texMngr);
    toNewsBtn_->onClick.add([this] { openNews(); });
    toHelpBtn_->onClick.add([this] { openHelp(); });
    toAchieveBtn_->onClick.add([this] { askForAchievements(); });
    if (toAchieveBlank_) toAchieveBlank_->setActive(false);
    toTitleBtn_->onClick.add(askForTitle);
    toLoginBonusBtn_->onClick.add([this] { showLoginBonus(); });
    backBtn_->onClick.add([this] {
        close([closed = onClose_, inbox = aMkInboxLst_->Body->amount, friends = aMkFriendLst_->Body->amount] {
            if (closed) closed(inbox, friends);
        });
    });
}

// --- marks

void Body::setupMarks(const Counts& counts) {
    using Mode = Common::MiniAlertMark::Body::Mode;
    const auto show = [](const Mark& mark, Mode mode, int amount) {
        mark->setup(mode);
        mark->Body->amount = amount;
    };
    show(aMkItmLst_, Mode::NewMark, counts.item);
    show(aMkInboxLst_, Mode::AlertMark, counts.inbox);
    show(aMkMissionLst_, Mode::AlertMark, counts.mission);
    show(aMkFriendLst_, Mode::ExclaMark, counts.friends);
    show(aMkItmShopLst_, Mode::NewMark, 0);
    show(aMkHelpLst_, Mode::ExclaMark, counts.help);
}

void Body::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    for (const Mark* mark :
         {&aMkItmLst_, &aMkInboxLst_, &aMkMissionLst_, &aMkFriendLst_, &aMkItmShopLst_, &aMkHelpLst_})
        (*mark)->update(dt);
}

void Body::refresh() const {
    int amount = 0;
    for (const Mark* mark : {&aMkItmLst_, &aMkInboxLst_, &aMkFriendLst_, &aMkItmShopLst_, &aMkHelpLst_})
        amount += (*mark)->Body->amount;
    if (refreshAlertMark_) refreshAlertMark_(amount, aMkMissionLst_->Body->amount);
}

std::function<void(int)> Body::telling(const Mark& mark) {
    return engine::whileAlive(*this, [this, mark](int amount) {
        if (!mark) return;
        mark->Body->amount = amount;
        refresh();
        Game::gcCollect();
    });
}

void Body::onCancel() const {
    if (onClose_) onClose_(aMkInboxLst_->Body->amount, aMkFriendLst_->Body->amount);
}

// --- windows of the game

static int newItems() {
    const auto user = UserStatus::Instance();
    int count = 0;
    for (const auto& item : user->itemList) {
        const bool isCube = CatalogTableAccessor::categoryOf(item.id) == CatalogTableAccessor::Category::Cube;
        count += !isCube && user->newMarkData.isNew(item.id);
    }
    return count;
}

void Body::setupWindows(TexMngr* texMngr) {
    toConfigBtn_->onClick.add([texMngr] { Common::OptionWin::Body::show(texMngr, Game::gcCollect); });
    toItemLstBtn_->onClick.add([texMngr, tell = telling(aMkItmLst_)] {
        Common::ItemWin::ItemWindow::create(texMngr, [tell](Common::ItemWin::ItemWindow*) { tell(newItems()); });
    });
    toInboxBtn_->onClick.add([texMngr, tell = telling(aMkInboxLst_)] {
        Common::InboxWin::Body::show(texMngr, [tell](Common::InboxWin::Body* window) { tell(window->TotalAmount()); });
    });
    toMissionBtn_->onClick.add([texMngr, tell = telling(aMkMissionLst_)] {
        Common::MissionWin::Body::show(texMngr,
                                       [tell](Common::MissionWin::Body* window) { tell(window->TotalAmount()); });
    });
    toFriendBtn_->onClick.add([this, texMngr] {
        Common::FollowWin::Body::show(texMngr, aMkFriendLst_->Body->amount, telling(aMkFriendLst_));
    });
    toItemShopBtn_->onClick.add([texMngr] { Common::ItemShop::Body::show(texMngr, [](bool) { Game::gcCollect(); }); });
}

// --- pages of the server

void Body::openNews() {
    Game::gcCollectAsObservable().subscribe();
    WebView::Manager::create("news", [self = engine::Ref<Body>(this)] {
        Game::gcCollect();
        if (self) self->close(nullptr, false);
    });
}

void Body::openHelp() {
    Game::gcCollectAsObservable().subscribe();
    WebView::Manager::create("help", [] { Game::gcCollect(); });
    aMkHelpLst_->Body->amount = 0;
    refresh();
}

// --- the rest

void Body::askForAchievements() {
    if (NetworkNative::IsGooglePlayServicesConnected()) return showAchievements();
    SimpleDialog::onYes(*this,
                        {Configs::getMessageStr("SYSTEM_MSG_ACCOUNT_CONNECT_CONFIRM_GOOGLE"),
                         Configs::getMessageStr("SYSTEM_MSG_ACHIEVEMENTS"), nullptr, true},
                        [this] { showAchievements(); });
}

void Body::showAchievements() {
    auto mark = Common::showLoading(Type::Connecting);
    const auto failed = [this, mark](const std::exception_ptr&) {
        mark->end();
        SimpleDialog::tell({Configs::getMessageStr("SYSTEM_MSG_ACCOUNT_LOGIN_ERROR_GOOGLE"),
                            Configs::getMessageStr("SYSTEM_MSG_ACHIEVEMENTS"), rectTransform()});
    };
    Common::SocialServiceUpdater::showAchievements().bindTo(*this).subscribe([](engine::Unit) {}, failed,
                                                                             [mark] {
                                                                                 Game::gcCollect();
                                                                                 mark->end();
                                                                             });
}

void Body::showLoginBonus() {
    WebApi::Caller::api_eventlogin_get_progress().bindTo(*this).subscribe(
        Common::connecting([](const WebApi::Decoder::Api::Eventlogin::GetProgress& answer) {
            const auto progresses = answer.Result().EventProgresses();
            if (progresses && !progresses.empty())
                Common::LoginBonusWin::Root::show(Game::TexManager(), progresses, {}, true);
            else
                Common::Toast::tell("P_HOME_MSG_C_TOAST_NO_LOGINBONUS");
        }));
}

void Body::askForTitle() {
    SimpleDialog::ask({Configs::getMessageStr("P_HOME_MSG_A_WIN_GOTO_TITLE_MSG"),
                       Configs::getMessageStr("P_HOME_MSG_A_WIN_GOTO_TITLE_TITLE"), nullptr, true})
        .subscribe([](bool isYes) {
            if (isYes) SceneChanger::process("restart", 0.25f);
        });
}

}
