/*
 * Runs the free text chat of a battle room: an input area that slides in and out, and a log of
 * what was written. Submitted text goes to Synchronizer2, and Root::update() picks new messages
 * out of its log and appends them as rows, the player's own included. Whether any of this runs
 * depends on canComunity_, which checkAge() derives from the birthday. The opened state lives in
 * InputArea::visible; the collider and the chat status told to the room have to follow it.
 */
#include "screens/room/FreeChat.h"
#include "app/Configs.h"
#include "battle/sync/RoomChatContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "engine/machine/Input.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/InputField.h"
#include "screens/options/BirthdayInputWin.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/AgeAuthority.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Pages::Frame::BattleRoom::Chat::FreeInputChat {

COMPONENT(InputArea)
COMPONENT(Root)

using ChatStatus = BattleRoomController::ChatStatus;

// --- where the player writes

void InputArea::fields(engine::Fields& f) {
    f("closeBtn_", closeBtn_);
    f("submitBtn_", submitBtn_);
    f("inputBox_", inputBox_);
    f("anim_", anim_);
}

void InputArea::setup(std::function<void(const std::string& text)> onSubmit, std::function<void()> onClose) {
    closeBtn_->onClick.add([this, onClose] {
        if (onClose) onClose();
        // Only the flag changes here; update() passes it on to the animation.
        visible = false;
    });
    submitBtn_->onClick.add([this, onSubmit] {
        // Nothing is sent for an empty box, even if the press was forced by the Enter key.
        if (inputBox_->Text().empty()) return;
        onSubmit(inputBox_->Text());
        inputBox_->setText("");
    });
}

void InputArea::update() {
    using engine::Input, engine::Key;
    // Enter makes the field lose its focus, so submitting is recognised by focus that was there at
    // the last update, is gone now, and an Enter key that went down. Losing focus by a click
    // elsewhere sends nothing.
    const bool wasWriting = std::exchange(isWriting_, inputBox_->CoreInputField()->isFocused());
    if (wasWriting && !isWriting_ && (Input::keyDown(Key::Return) || Input::keyDown(Key::KeypadEnter))) {
        submitBtn_->forcePress();
        // Gives the focus back so that the player can go on writing.
        inputBox_->forcus();
    }
    submitBtn_->setInteractable(!inputBox_->Text().empty());
    anim_->setFlag("Visible", visible);
}

// --- what was written

namespace LogHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

void Elem::Frame::fields(engine::Fields& f) {
    f("root", root);
    f("idxLbl", idxLbl);
    f("mesLbl", mesLbl);
    f("bgImg", bgImg);
}

void Elem::fields(engine::Fields& f) {
    f("lFrame_", lFrame_);
    f("rFrame_", rFrame_);
    f("bgCol_", bgCol_);
    f("idxCol_", idxCol_);
    f("rootCG_", rootCG_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) {
    ElementBase::reset(parent, info);
    lFrame_.root->setActive(!Info()->isSelf);
    rFrame_.root->setActive(Info()->isSelf);
    const Frame& frame = Info()->isSelf ? rFrame_ : lFrame_;
    // Whoever has the room creator's id gets the first colour and everybody else the second, so
    // bgCol_ and idxCol_ need two entries each; at() throws if one is missing.
    const size_t colour = Info()->usrIdx == BattleRoomController::ROOM_CREATE_CLIENT_ID ? 0 : 1;
    frame.idxLbl->setText(std::to_string(Info()->usrIdx));
    frame.mesLbl->setText(Info()->msg);
    frame.bgImg->setColour(bgCol_.at(colour));
    frame.idxLbl->setColour(idxCol_.at(colour));
}

void Elem::setPotisionVisRate(float rate) {
    ElementBase::setPotisionVisRate(rate);
    rootCG_->setAlpha(rate);
}

void ScrollHolder::fields(engine::Fields& f) {
    HolderBaseT::fields(f);
    f("elementPrefab_", elementPrefab_);
    f("scrollbar_", scrollbar_);
}

// Lets new messages slide in. When the content grows by 80, the view jumps to the end and is
// shifted back by 80, so nothing seems to move at first. The shift then halves every 0.07 seconds,
// to 40, 20 and so on, whatever the frame rate.
void ScrollHolder::eachUpdate() {
    constexpr float HalfLife = 0.07f; // seconds
    HolderBaseT::eachUpdate();
    if (const float total = contentLength(); total != lastTtlH_) {
        resetViewPos(1);
        ofsPos_ -= total - std::exchange(lastTtlH_, total);
    }
    if (ofsPos_ == 0) return;
    ofsPos_ *= std::pow(0.5f, Timer::Statics::fixedDeltaT(2, true) / HalfLife);
    // Halving alone wouldn't reach 0 for a long time; the cut ends the movement and the refreshing
    // of rows.
    if (std::abs(ofsPos_) < 0.1f) ofsPos_ = 0;
    refreshShowElem();
}

}

// --- the chat

void Root::fields(engine::Fields& f) {
    f("logHolder_", logHolder_);
    f("inputArea_", inputArea_);
    f("openBtn_", openBtn_);
    f("collider_", collider_);
}

void Root::setInteractable(bool interactable) { openBtn_->setInteractable(interactable); }

void Root::setup(BattleRoomController& ctrl) {
    ctrl_ = &ctrl;
    // Starts with an empty log, so messages from before aren't shown.
    if (auto* players = Synchronizer2::Instance()) players->clearChatLog();
    collider_->setActive(inputArea_->visible);
    inputArea_->setup(
        [](const std::string& text) {
            // Looked up at each submission, because the instance may be absent by then.
            if (auto* players = Synchronizer2::Instance()) players->requestMessageChat(text);
        },
        [this] {
            ctrl_->requestSyncChatStatus(ChatStatus::None);
            collider_->setActive(false);
        });
    checkAge();
    openBtn_->onClick.add([this] { open(); });
}

// Here she is as old as on the first day of the month of her birthday.
void Root::checkAge() {
    const auto birthday = UserStatus::Instance()->userData.getBirthday();
    // Without a birthday the permission stays as it was, and open() asks for the date.
    if (!birthday) return;
    const base::DateTime today = Timer::ServerClock::CurrentLocal();
    // Counts whole months and ignores the day. Born in May 2000, a player has 215 months in April
    // 2018, which makes 17 years, and 216 in May, which makes 18. A date in the future counts as
    // 0.
    const int months = today.year() * 12 + today.month() - (birthday->year() * 12 + birthday->month());
    canComunity_ = AgeAuthority::getAuthority(std::max(0, months) / 12).community;
}

void Root::open() {
    ::Sound::Player::playSE(inputArea_->visible ? "button_negative" : "button_positive");
    if (!UserStatus::Instance()->userData.getBirthday())
        return Common::BirthdayInputWin::Body::create(engine::whileAlive(*this, [this](bool isStored) {
            // Leaving the window without storing a date keeps the chat closed. After storing, the
            // age decides, and the area opens without another tap.
            if (!isStored) return;
            checkAge();
            if (canComunity_) toggle();
        }));
    // A refusal may be out of date, since a new month can have begun after setup(), so it is
    // checked again before the player is turned away.
    if (!canComunity_) checkAge();
    if (canComunity_) return toggle();
    Common::Toast::tell("TOAST_MSG_CHAT_ERROR_AGE");
}

// Flag, collider and chat status change together; closing by the area's own button does the same
// through the callback given in setup().
void Root::toggle() {
    inputArea_->visible = !inputArea_->visible;
    collider_->setActive(inputArea_->visible);
    ctrl_->requestSyncChatStatus(inputArea_->visible ? ChatStatus::Input : ChatStatus::None);
}

void Root::update() {
    auto* players = Synchronizer2::Instance();
    // Without permission neither the log nor the input area is updated. lastLogData_ stays too, so
    // messages still in the log appear once chat is allowed.
    if (!canComunity_ || !players) return;
    std::vector<Common::Network::RoomMessageChatPacket> news; // the newest first
    for (const auto& message : players->Chat().msgLog) {
        // The log has its newest message in front, so the first one already shown ends the search.
        if (message.date <= lastLogData_) break;
        news.push_back(message);
    }
    // Goes backwards to append the oldest first, which leaves lastLogData_ at the newest date.
    for (auto message = news.rbegin(); message != news.rend(); ++message) {
        lastLogData_ = message->date;
        // Sender ids below 1 are treated as slot 1, both for the number shown and for telling
        // whether the message is the player's own.
        const int slot = std::max(1, message->fromUserId);
        logHolder_->pushBack(std::make_shared<LogHolder::ElemInfo>(
            LogHolder::ElemInfo{slot, message->message, slot == Synchronizer2::BattlePlayerSlotNum()}));
    }
    inputArea_->update();
}

}
