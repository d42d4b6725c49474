/*
 * Asks whether to follow the player who lent a character, and sends the request. create() builds
 * the window, and setup() connects its two buttons. The close button goes straight to leave(); the
 * follow button asks the server first and gets there through the window that tells the result. So
 * closeCallback_ is called from a single place, whichever way the player takes.
 */
#include "screens/result/FollowWindow.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/room/FollowResultWindow.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"

namespace Pages::Frame::StageResult::SubPages::Reward {

COMPONENT(FollowWindow)

using Sub::UI::SimpleWindow::SimpleDialog;

void FollowWindow::fields(engine::Fields& f) {
    f("closeButton_", closeButton_);
    f("title_", title_);
    f("name_", name_);
    f("followButton_", followButton_);
    f("icon_", icon_);
    f("anybody_", anybody_);
}

FollowWindow::SimpleWindow* FollowWindow::create(CloseCallback closeCallback, uint32_t supporterId,
                                                 const std::string& supporterName,
                                                 std::shared_ptr<UserData::Chara> lent) {
    // The lambda copies its captures, so the shared pointer keeps the lent character alive until
    // the body is built. Without one, show() is left out and anybody_ stays as it is.
    return SimpleWindow::create<FollowWindow>(
        FramePageController::WindowRoot(), "FollowWindow",
        {.size = engine::Vector2{722, 494}, .showCloseButton = false, .showBodyFrame = false}, [=](FollowWindow* body) {
            body->setup(supporterId, supporterName, closeCallback);
            if (lent) body->show(*lent);
        });
}

void FollowWindow::setup(uint32_t supporterId, const std::string& supporterName, CloseCallback closeCallback) {
    supporterId_ = supporterId;
    supporterName_ = supporterName;
    closeCallback_ = std::move(closeCallback);
    title_->setText(Configs::getMessageStr("FOLLOW_WINDOW_MSG_TITLE"));
    name_->setText(supporterName);
    closeButton_->onClick.add([this] { leave(); });
    confirmBy(closeButton_); // which follows nobody
    followButton_->onClick.add([this] { follow(); });
}

void FollowWindow::show(const UserData::Chara& lent) {
    // The icon needs its texture manager before it can load anything.
    icon_->setup(Game::TexManager());
    icon_->load(lent);
    anybody_->setActive(false);
}

void FollowWindow::leave() {
    // The callback is handed the window, so it runs while that is still open.
    if (closeCallback_) closeCallback_(Parent());
    Parent()->close(false, nullptr, false);
}

void FollowWindow::follow() {
    using WebApi::Decoder::Api::User::Follow;
    // The id is unsigned; widened to 64 bits, one above 2147483647 stays positive. bindTo() ties
    // the answer to this window, as the handler uses its members.
    WebApi::Caller::api_user_follow({{"target_user_id", int64_t(supporterId_)}})
        .bindTo(*this)
        .subscribe(Common::connecting([this](const Follow& answer) {
            switch (answer.Result().Status()) {
            case Success:
                // This window stays behind the result and leaves when that one calls back;
                // whileAlive() guards the case that it has gone before.
                Common::FollowWin::FollowResultWindow::create(FramePageController::WindowRoot(), supporterName_,
                                                              engine::whileAlive(*this, [this] { leave(); }));
                break;
            case MyOverFlow: refuse("FOLLOW_WINDOW_MSG_FAILURE_REASON_0"); break;
            case OtherOverFlow: refuse("FOLLOW_WINDOW_MSG_FAILURE_REASON_1"); break;
            // An unknown status only gets logged. The window stays open, so the player can try
            // again or close it.
            default: Diagnostics::Error::warn("api_user_followの戻り値が異常です");
            }
        }));
}

void FollowWindow::refuse(const char* reason) {
    // Both refusals end like a success: once the message calls back, the window leaves, and no
    // second try is offered.
    SimpleDialog::tell({Configs::getMessageStr(reason)}, engine::whileAlive(*this, [this] { leave(); }));
}

}
