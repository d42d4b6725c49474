/*
 * Shows one player from the follow lists and carries out what can be done with her. A button
 * leads, for unfollow and block through a question, to process(), which sends the request;
 * processed() then updates the shared ElemInfo, tells the outcome and calls the matching action.
 * exclusiveFlag_ keeps a second action from starting until the buttons have been rebuilt from the
 * new state. Messages take another path, which needs a stored birthday and an age that permits
 * them.
 */
#include "screens/room/FollowDetailWindow.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/options/BirthdayInputWin.h"
#include "screens/room/FollowResultWindow.h"
#include "screens/room/PrivateMessageWindow.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/AgeAuthority.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Common::FollowWin {

COMPONENT(FollowDetailWindow)

using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;

void FollowDetailWindow::fields(engine::Fields& f) {
    f("iconParent_", iconParent_);
    f("title_", title_);
    f("lvLbl_", lvLbl_);
    f("nameLbl_", nameLbl_);
    f("commentLbl_", commentLbl_);
    f("defBtnSize_", defBtnSize_);
    f("halfBtnSize_", halfBtnSize_);
    f("msgLbl_", msgLbl_);
    f("msgBtn_", msgBtn_);
    f("newMsgMark_", newMsgMark_);
    f("followBtn_", followBtn_);
    f("unfollowBtn_", unfollowBtn_);
    f("blockFollowBtn_", blockFollowBtn_);
    f("closeBtn_", closeBtn_);
    f("collider_", collider_);
}

void FollowDetailWindow::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent,
                                std::shared_ptr<ElemInfo> info, Actions actions) {
    SimpleWindow::create<FollowDetailWindow>(
        parent, "FollowDetailWindow",
        {.size = engine::Vector2{741, 1082},
         .backButtonCallback = SimpleWindow::closing(actions.onClose),
         .showCloseButton = false,
         .showBodyFrame = false},
        [=, parent = engine::Ref<engine::RectTransform>(parent)](FollowDetailWindow* body) {
            body->setup(texMngr, parent.get(), info, actions);
        });
}

void FollowDetailWindow::setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* dialogParent,
                               std::shared_ptr<ElemInfo> info, Actions actions) {
    dialogParent_ = dialogParent;
    // The info is shared with whoever opened the window, so changes of the follow state and of the
    // unread mark are made on that same object.
    elemInfo_ = std::move(info);
    actions_ = std::move(actions);
    showUser(texMngr);
    // The collider must be off at the start, or it would lie over the buttons. resetBtnState()
    // then picks which of them are shown.
    setEnableBtn(true);
    resetBtnState();
    followBtn_->onClick.add([this] { process(FollowAction::Follow); });
    unfollowBtn_->onClick.add([this] { ask("FOLLOW_WINDOW_MSG_UNFOLLOW_CONFIRM", FollowAction::Unfollow); });
    blockFollowBtn_->onClick.add([this] { ask("FOLLOW_WINDOW_MSG_BLOCK_CONFIRM", FollowAction::Block); });
    msgBtn_->onClick.add([this] { openMessages(); });
    closeBtn_->onClick.add([this] {
        // The flag is never given back here: from now on the window is closing, and a second tap
        // or another action finds it taken. A tap during a request is ignored too.
        if (std::exchange(exclusiveFlag_, true)) return;
        if (actions_.onClose) actions_.onClose();
        close(nullptr, false);
    });
}

void FollowDetailWindow::showUser(TexClusterForImage::ManagerRoot* texMngr) {
    const UserInfoCacheElem& user = elemInfo_->User();
    // The icon is kept as a member because eachUpdate() has to drive it. If none is made, the rest
    // of the window is still filled.
    if ((catalogIcon_ = CatalogIcon::Root::create(texMngr, iconParent_.get()))) {
        catalogIcon_->load(user.cId);
        if (user.charaData) catalogIcon_->buildOverlayView(*user.charaData);
    }
    lvLbl_->setText(user.lvStr());
    nameLbl_->setText(user.name);
    commentLbl_->setText(user.comment);
    title_->setup(texMngr);
    if (!user.titleImgId.empty()) title_->load(user.titleImgId, user.titleImgId);
}

void FollowDetailWindow::eachUpdate() {
    if (catalogIcon_) catalogIcon_->update(Timer::Statics::fixedDeltaT(2, true));
}

// --- its buttons

void FollowDetailWindow::resetBtnState() {
    const FollowState state = elemInfo_->User().followState;
    // The state is read as two bits: 1 for the player following her, 2 for her following the
    // player. A value of 2 thus shows the follow button and the block button, but not unfollow.
    const bool isFollowing = int(state) & 1, isFollowed = int(state) & 2;
    newMsgMark_->setActive(elemInfo_->User().isMsgUnread);
    msgLbl_->setActive(state != FollowState::EachOther);
    msgBtn_->object()->setActive(state == FollowState::EachOther);
    followBtn_->object()->setActive(!isFollowing);
    unfollowBtn_->object()->setActive(isFollowing);
    blockFollowBtn_->object()->setActive(isFollowed);
    // Follow and unfollow share one place, since only one of them is shown. The button shrinks to
    // half when she follows the player, which makes room for the block button beside it.
    for (const auto& button : {followBtn_, unfollowBtn_})
        button->rectTransform()->setSize(isFollowed ? halfBtnSize_ : defBtnSize_);
    blockFollowBtn_->rectTransform()->setSize(halfBtnSize_);
}

// The collider lies over the buttons and catches the taps, so it is active exactly when they are
// not enabled.
void FollowDetailWindow::setEnableBtn(bool enable) { collider_->setActive(!enable); }

void FollowDetailWindow::ask(const char* question, FollowAction action) {
    // The flag is only looked at here, not taken, so an answer of "no" leaves nothing to undo.
    // process() takes it once the player agrees.
    if (exclusiveFlag_) return;
    SimpleDialog::onYes(*this,
                        {.text = Configs::getMessageStr(question),
                         .parent = dialogParent_.get(),
                         .isFinal = action == FollowAction::Block},
                        [=, this] { process(action); });
}

void FollowDetailWindow::process(FollowAction action) {
    using namespace WebApi::Decoder::Api;
    // Takes the flag in the same step as the test. processed() gives it back a frame after the
    // answer.
    if (std::exchange(exclusiveFlag_, true)) return;
    handle_ = showLoading(LoadingEffect::Type::Connecting);
    setEnableBtn(false);
    const base::Value::Map request{{"target_user_id", elemInfo_->User().userId}};
    // A generic lambda, because the three calls answer with different types. Each has a Result()
    // with a Status(), and that is all processed() needs.
    const auto answered = [=, this](const auto& answer) { processed(action, answer.Result().Status()); };
    if (action == FollowAction::Follow) WebApi::Caller::api_user_follow(request).bindTo(*this).subscribe(answered);
    if (action == FollowAction::Unfollow) WebApi::Caller::api_user_unfollow(request).bindTo(*this).subscribe(answered);
    if (action == FollowAction::Block)
        WebApi::Caller::api_user_remove_follower(request).bindTo(*this).subscribe(answered);
}

void FollowDetailWindow::processed(FollowAction action, int64_t status) {
    constexpr int64_t Done = 1;
    // The shared info changes first, so that the callback and resetBtnState() below already see
    // the new state. On a failure it stays untouched and the same buttons come back.
    if (status == Done) elemInfo_->changeFollow(action);
    const std::string outcome = status == Done ? "_SUCCESS" : "_FAILURE";
    if (action == FollowAction::Follow)
        tellFollow(status);
    else
        SimpleDialog::tell(
            {Configs::getMessageStr(action == FollowAction::Unfollow ? "FOLLOW_WINDOW_MSG_UNFOLLOW" + outcome
                                                                     : "FOLLOW_WINDOW_MSG_BLOCK" + outcome),
             "", dialogParent_.get()});
    // All three are members of the same type, so this is a reference into actions_ and not a copy.
    // The one chosen may be empty, hence the test before the call.
    const auto& told = action == FollowAction::Follow     ? actions_.onFollow
                       : action == FollowAction::Unfollow ? actions_.onUnfollow
                                                          : actions_.onBlock;
    if (status == Done && told) told();
    // The buttons are rebuilt one frame later. Until then the flag and the collider stay in place,
    // so no tap can reach a button that shows the old state.
    engine::oneFrame().bindTo(*this).subscribe([this](const engine::Unit&) {
        resetBtnState();
        setEnableBtn(true);
        exclusiveFlag_ = false;
        handle_ = nullptr;
    });
}

void FollowDetailWindow::tellFollow(int64_t status) {
    // Each status has its own message: 1 opens the result window, 2 and 3 each tell their own
    // reason. With another value no window appears, and the buttons are freed all the same.
    enum { Followed = 1, OwnListFull = 2, HerListFull = 3 };
    if (status == Followed) FollowResultWindow::create(dialogParent_.get(), elemInfo_->User().name, nullptr);
    if (status == OwnListFull)
        SimpleDialog::tell({Configs::getMessageStr("FOLLOW_WINDOW_MSG_FAILURE_REASON_0"), "", dialogParent_.get()});
    if (status == HerListFull)
        SimpleDialog::tell({Configs::getMessageStr("FOLLOW_WINDOW_MSG_FAILURE_REASON_1"), "", dialogParent_.get()});
}

// --- writing to her

void FollowDetailWindow::openMessages() {
    if (exclusiveFlag_) return;
    // A function and not a value, because the birthday is read again after the input window has
    // stored it.
    const auto birthday = [] { return UserStatus::Instance()->userData.getBirthday(); };
    if (birthday()) return openMsgWin(*birthday());
    // Goes on to the messages by itself once the birthday is stored, so the player need not tap
    // again. If it was not stored, nothing more happens.
    const auto stored = engine::whileAlive(*this, [=, this](bool isStored) {
        if (isStored && birthday()) openMsgWin(*birthday());
    });
    BirthdayInputWin::Body::create(stored, dialogParent_.get());
}

// Only the month is known: she is as old as somebody who was born on the first day of the next one.
static int ageOf(base::DateTime birthday) {
    const base::DateTime today = Timer::ServerClock::CurrentLocal();
    // Months are counted from year 0, and the added 1 moves the birth to the next month. For a
    // birth in May 2000, May 2020 gives 24245 - 24006 = 239 months, so 19 years; June 2020 gives
    // 240, so 20.
    const int months = today.year() * 12 + today.month() - (birthday.year() * 12 + birthday.month() + 1);
    // A birth in the current month gives -1, which counts as age 0.
    return months < 0 ? 0 : months / 12;
}

void FollowDetailWindow::openMsgWin(base::DateTime birthday) {
    // The age is worked out anew at each opening, so a player who has grown old enough gets
    // through without entering her birthday again.
    if (!AgeAuthority::getAuthority(ageOf(birthday)).community) {
        SimpleDialog::tell({Configs::getMessageStr("FOLLOW_WINDOW_MSG_CANT_CHAT_DESC"),
                            Configs::getMessageStr("FOLLOW_WINDOW_MSG_CANT_CHAT_TITLE"), dialogParent_.get()});
        return;
    }
    SimpleDialog::onYes(*this,
                        {Configs::getMessageStr("FOLLOW_WINDOW_MSG_MSG_CONFIRM_DESC"),
                         Configs::getMessageStr("FOLLOW_WINDOW_MSG_MSG_CONFIRM_TITLE"), dialogParent_.get(), true},
                        [this] {
                            PrivateMessageWindow::create(Game::TexManager(), dialogParent_.get(), *elemInfo_);
                            // Clears the unread state on the shared info before the buttons are
                            // reset, since the mark for new messages is drawn from it.
                            elemInfo_->readedMsg();
                            resetBtnState();
                        });
}

}
