/*
 * Lets players send stamps and shows those of others in balloons beside the members. A tap in the
 * panel goes through onSendStamp_, which limits the pace, to the synchronizer. Nothing is shown at
 * that point: update() reads the shared log each frame and gives every new stamp to showStamp().
 * Balloons are a fixed pool, each owned by one slot or free at -1. setup() must run before
 * update(), and resetViewPos() supplies the members' order that place() needs.
 */
#include "screens/room/RoomChat.h"
#include "app/Game.h"
#include "battle/sync/RoomChatContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "sound/Player.h"
#include "tables/home/Stamp_Chat_ImageTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/motion/SimpleFadable.h"

namespace Pages::Frame::BattleRoom::Chat::StampChat {

COMPONENT(Balloon)
COMPONENT(Root)

using Stamps = Singleton<Stamp_Chat_ImageTableAccessor>;
using ChatStatus = BattleRoomController::ChatStatus;
using InputSystem::SystemButtonListener;

// --- what somebody has said

void Balloon::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("artImage_", artImage_);
}

// Can be called again: the image is set up only once, while the balloon becomes free each time.
void Balloon::setup(TexClusterForImage::ManagerRoot* texMngr) {
    if (!artImage_->IsInitiaized()) artImage_->setup(texMngr);
    FromUserId = -1;
}

void Balloon::show(base::Hash stamp) {
    // An unknown stamp leaves the balloon as it was, since the check comes before the animator is
    // touched.
    if (!Stamps::Instance()->getKeyFromHash(stamp)) return Diagnostics::Error::warn("there is no such stamp");
    const std::string picture = Stamps::Instance()->getTextureName(stamp);
    // hide() leaves this flag set, so it has to be cleared before the balloon can appear again.
    anim_->setFlag("ForceHide", false);
    anim_->setTrigger("Visible");
    artImage_->load(picture, picture);
}

void Balloon::hide() { anim_->setFlag("ForceHide", true); }

// --- the chat

void Root::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("fadable_", fadable_);
    f("openBtn_", openBtn_);
    f("collider_", collider_);
    f("pointerInsideChecker_", pointerInsideChecker_);
    f("balloon_", balloon_);
    f("node_", node_);
}

void Root::setInteractable(bool interactable) { openBtn_->setInteractable(interactable); }

void Root::setup(BattleRoomController& ctrl) {
    ctrl_ = &ctrl;
    ctrl.requestSyncChatStatus(ChatStatus::None);
    // lastLogDate_ starts at 0, so stamps left in the log would all count as new in the first
    // update().
    if (auto* players = Synchronizer2::Instance()) players->clearChatLog();
    // The first tap goes out at once, and taps within the next two seconds are dropped, not kept
    // for later. Taps at 0, 1 and 2.5 seconds send the first and the third.
    onSendStamp_.stream().throttleFirst(sendInterval_).bindTo(*this).subscribe([](base::Hash stamp) {
        if (auto* players = Synchronizer2::Instance()) players->requestStampChat(stamp.value);
    });
    holder_->setup(Game::TexManager(), [this](const ElemInfo& info) { onSendStamp_.next(info.id); });
    for (const std::string& key : Stamps::Instance()->Keys())
        holder_->push({base::hashName(key), Stamps::Instance()->getTextureName(key)});
    for (const auto& balloon : balloon_) balloon->setup(Game::TexManager());
    fadable_->setup(false, nullptr);
    collider_->setActive(false);
    openBtn_->onClick.add([this] { viewSwitch(); });
    backKey_ = SystemButtonListener::create(transform(), SystemButtonListener::Priority::Normal, 0.1f);
    backKey_->setForceDisabled(true);
}

// Changes only the state, the collider and the back key. The fade follows in update(), which
// compares isInput_ with what is visible.
void Root::viewSwitch() {
    isInput_ = !isInput_;
    ::Sound::Player::playSE(isInput_ ? "button_negative" : "button_positive");
    collider_->setActive(isInput_);
    backKey_->setForceDisabled(!isInput_);
    ctrl_->requestSyncChatStatus(isInput_ ? ChatStatus::Input : ChatStatus::None);
}

void Root::update() {
    fInput_.update(pointerInsideChecker_->IsPointerInside());
    const bool isTapped = fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap;
    if (isTapped || backKey_->IsEscapeKeyTapped(false)) viewSwitch();
    if (isInput_ != fadable_->Visible()) isInput_ ? fadable_->show() : fadable_->hide();
    fadable_->update(Timer::Statics::fixedDeltaT(2, true));
    auto* players = Synchronizer2::Instance();
    // Without a synchronizer there is no log to read, but the panel above still opens, closes and
    // fades.
    if (!players) return;
    std::vector<Common::Network::RoomStampChatPacket> news; // the newest first
    for (const auto& stamp : players->Chat().stampLog) {
        // The log has its newest entry first, so the first one already seen ends the search. With
        // dates 9, 7, 5 and lastLogDate_ 5, 9 and 7 are collected, then shown as 7 and 9, which
        // leaves lastLogDate_ at 9.
        if (stamp.date <= lastLogDate_) break;
        news.push_back(stamp);
    }
    for (auto stamp = news.rbegin(); stamp != news.rend(); ++stamp) {
        lastLogDate_ = stamp->date;
        // Slots below 1 count as 1, so a sender can never be mistaken for -1, the mark of a free
        // balloon.
        showStamp(std::max(1, stamp->fromUserId), {stamp->stampId});
    }
}

// --- beside whom

void Root::showStamp(int fromUserId, base::Hash stamp) {
    ::Sound::Player::playSE("se_0010");
    Balloon* balloon = allocBalloon(fromUserId);
    if (!balloon) return Diagnostics::Error::warn("stamp balloon allocate error.");
    place(*balloon);
    balloon->show(stamp);
}

// Looks through all balloons for the sender's own before it takes a free one, so a slot never
// holds two. With owners 3, -1, 2, slot 2 gets the third and slot 5 the second. Null means that
// all belong to others.
Balloon* Root::allocBalloon(int fromUserId) {
    for (const int wanted : {fromUserId, -1})
        for (const auto& balloon : balloon_)
            if (balloon->FromUserId == wanted) {
                balloon->FromUserId = fromUserId;
                return balloon;
            }
    return nullptr;
}

void Root::place(Balloon& balloon) {
    const auto at = std::ranges::find(userIdxs_, balloon.FromUserId);
    const size_t index = size_t(at - userIdxs_.begin());
    // A sender who isn't in the list, or whose place has no node, leaves the balloon where it was.
    if (at != userIdxs_.end() && index < node_.size())
        balloon.transform()->setLocalPosition(node_[index]->localPosition());
}

void Root::resetViewPos(const std::vector<int>& slots) {
    // Stored first, because place() looks up positions in it.
    userIdxs_ = slots;
    // Balloons of members who have left are freed before any are given out. When slots 1, 2 become
    // 1, 3, the balloon of 2 is hidden and can go to 3.
    for (const auto& balloon : balloon_)
        if (balloon->FromUserId >= 0 && !std::ranges::count(slots, balloon->FromUserId)) {
            balloon->hide();
            balloon->FromUserId = -1;
        }
    for (const int slot : slots)
        if (slot >= 1)
            if (Balloon* balloon = allocBalloon(slot)) place(*balloon);
}

}
