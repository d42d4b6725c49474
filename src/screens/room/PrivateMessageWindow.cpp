/*
 * Runs a conversation between the player and one other user. The window asks the server for
 * messages on opening, every few seconds after that and with each message sent. All answers go
 * through addDataBack(), which drops what the list already holds, so answers may overlap. The time
 * of the last row is the only marker of progress: request() sends it as the point from which the
 * server should answer. Each row measures itself in refresh(), and the list reads that length to
 * lay it out.
 */
#include "screens/room/PrivateMessageWindow.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "screens/catalog/CatalogIcon.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Chara.h"
#include <cmath>

namespace Common::FollowWin {

COMPONENT(PrivateMessageElem)
COMPONENT(PrivateMessageScrollHolder)
COMPONENT(PrivateMessageWindow)

using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;
using MsgMode = PrivateMessageElemInfo::MsgMode;
using namespace PageLayout::BaseHolders;

// --- a row

base::DateTime PrivateMessageElemInfo::date() const { return Timer::Statics::uts2LocalTime(dateUnixTime); }

// The table begins with Sunday, so dayOfWeek() has to count from 0 for Sunday to 6 for Saturday.
std::string PrivateMessageElemInfo::getDateString(base::DateTime date) {
    static constexpr const char* days[] = {"日", "月", "火", "水", "木", "金", "土"};
    return base::format("{0}月{1}日({2})", date.month(), date.day(), days[size_t(date.dayOfWeek())]);
}

void PrivateMessageElem::Bubble::fields(engine::Fields& f) {
    f("parent", parent);
    f("frame", frame);
    f("msg", msg);
}

void PrivateMessageElem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<PrivateMessageElemInfo>::fields(f);
    f("self_", self_);
    f("companion_", companion_);
    f("offsetSize_", offsetSize_);
    f("dateLbl_", dateLbl_);
    f("dateBorderParent_", dateBorderParent_);
    f("dateBorder_", dateBorder_);
    f("offsetY_", offsetY_);
    f("borderWidth_", borderWidth_);
    f("space_", space_);
    f("width_", width_);
}

void PrivateMessageElem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& info) {
    // The cast is unchecked: only PrivateMessageElemInfo rows may be in this list.
    refresh(*std::static_pointer_cast<PrivateMessageElemInfo>(info)); // the list reads how long it is
    PageLayout::BaseHolders::Elem<PrivateMessageElemInfo>::reset(parent, info);
}

// Sets every part on or off for each mode, since a row may have shown another kind of message
// before. Both ways through must set width_, or the row would keep the length of its last content.
void PrivateMessageElem::refresh(const PrivateMessageElemInfo& info) {
    const bool isDate = info.mode == MsgMode::Date;
    self_.parent->setActive(info.mode == MsgMode::Self);
    companion_.parent->setActive(info.mode == MsgMode::Companion);
    dateBorderParent_->setActive(isDate);
    dateLbl_->object()->setActive(!isDate);
    if (isDate) {
        dateBorder_->setText(info.msg);
        width_ = borderWidth_;
        return;
    }
    const Bubble& bubble = info.mode == MsgMode::Self ? self_ : companion_;
    bubble.msg->setText(info.msg);
    const engine::Vector2 text = bubble.msg->calcPreferredSize();
    const float height = text.y + offsetSize_.y;
    // The bubble hugs a short text but grows no wider than the label. With a label 400 wide and an
    // offset of 30, a text of 120 gives 150 and one of 650 gives 430.
    bubble.frame->setSize({std::min(text.x, bubble.msg->rectTransform()->size().x) + offsetSize_.x, height});
    dateLbl_->setText(base::format("{0}:{1:D2}", info.date().hour(), info.date().minute()));
    dateLbl_->setAlignment(info.mode == MsgMode::Self ? engine::TextAlignment::MiddleRight
                                                      : engine::TextAlignment::MiddleLeft);
    // The time stands below the bubble, hence the minus. With a height of 50, offsetY_ 4 and
    // space_ 10 it sits at -54, and the row is 64 long.
    dateLbl_->rectTransform()->setAnchoredPosition({0, -(height + offsetY_)});
    width_ = height + offsetY_ + space_;
}

// --- the list

void PrivateMessageScrollHolder::setup() {
    setupCore({.elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .holdingMode = HoldingModeType::NoChange,
               .slidableDirection = SlidableDirectionType::BothUpDown});
}

int64_t PrivateMessageScrollHolder::getLastUnixTime() const {
    const Info last = infoOf(lastElemData());
    return last ? last->dateUnixTime : 0;
}

// Appends in the order of the answer, so the messages must come oldest first. lastTime is taken
// once, before anything is added, so rows from this same answer don't move the limit.
void PrivateMessageScrollHolder::addDataBack(int64_t companionId, const Messages& messages) {
    const int64_t lastTime = getLastUnixTime();
    std::vector<Info> known; // of the last second: others may have come in it
    // Walks back from the end while the time is the same. A date row may be caught as well, but
    // its mode never equals that of a message, so it matches nothing.
    for (auto* row = lastElemData(); row && infoOf(row)->dateUnixTime == lastTime; row = row->PrevElem())
        known.push_back(infoOf(row));
    for (const auto& message : messages) {
        auto row = std::make_shared<PrivateMessageElemInfo>();
        row->mode = message.SenderUserId() == companionId ? MsgMode::Companion : MsgMode::Self;
        row->msg = message.Message().value_or("");
        row->dateUnixTime = message.SendAt();
        if (row->dateUnixTime < lastTime) continue;
        const auto same = std::ranges::find_if(known, [&](const Info& each) {
            return each->dateUnixTime == row->dateUnixTime && each->mode == row->mode && each->msg == row->msg;
        });
        if (same != known.end()) {
            // One known row cancels one message only. If the list ends with "hi" at 100 and the
            // answer holds "hi" at 100 twice and "yo" at 101, the first "hi" is dropped, and the
            // second and "yo" are added.
            known.erase(same);
            continue;
        }
        const Info before = infoOf(lastElemData());
        if (before && before->date().day() != row->date().day()) {
            auto border = std::make_shared<PrivateMessageElemInfo>();
            border->mode = MsgMode::Date;
            border->msg = PrivateMessageElemInfo::getDateString(row->date());
            // The date row takes the time of the message it introduces, so the times along the
            // list never step back because of it.
            border->dateUnixTime = row->dateUnixTime;
            pushBack(border);
        }
        pushBack(row);
    }
}

// --- the window

void PrivateMessageWindow::fields(engine::Fields& f) {
    f("iconParent_", iconParent_);
    f("nameLbl_", nameLbl_);
    f("holder_", holder_);
    f("entry_", entry_);
    f("sendBtn_", sendBtn_);
    f("closeBtn_", closeBtn_);
}

// The body is set up in a callback, so info is copied and the parent is held in a Ref rather than
// as a bare pointer.
void PrivateMessageWindow::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent,
                                  const ElemInfo& info) {
    SimpleWindow::create<PrivateMessageWindow>(
        parent, "PrivateMessageWindow",
        {.size = engine::Vector2{741, 1082},
         .backButtonCallback = SimpleWindow::closing(),
         .showCloseButton = false,
         .showBodyFrame = false},
        [=, parent = engine::Ref<engine::RectTransform>(parent)](PrivateMessageWindow* body) {
            body->setup(texMngr, parent.get(), info);
        });
}

void PrivateMessageWindow::setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* dialogParent,
                                 const ElemInfo& info) {
    dialogParent_ = dialogParent;
    targetId_ = info.User().userId;
    nameLbl_->setText(info.User().name);
    // The icon may fail to be created; the window then works without it, and eachUpdate() checks
    // for that.
    if ((catalogIcon_ = CatalogIcon::Root::create(texMngr, iconParent_.get()))) {
        catalogIcon_->load(info.User().cId);
        if (info.User().charaData) catalogIcon_->buildOverlayView(*info.User().charaData);
    }
    // Must come before getMessage(), whose request reads the last row of the list.
    holder_->setup();
    getMessage(true);
    entry_->CharacterLimit(Singleton<DefinesTableAccessor>::Instance()->privateMessageMaxLength);
    entry_->setText("");
    sendBtn_->onClick.add([this] { sendMessage(entry_->Text()); });
    closeBtn_->onClick.add([this] { close(nullptr, false); });
    confirmBy(sendBtn_);
}

void PrivateMessageWindow::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, true);
    if (catalogIcon_) catalogIcon_->update(dt);
    // No target until setup() has run, so nothing is asked before that.
    if (!targetId_) return;
    timeCnt_ += dt;
    if (timeCnt_ < REACCESS_INTERVAL) return;
    // Doesn't wait for an earlier answer. Two requests may carry the same time and bring the same
    // messages, which addDataBack() sorts out.
    getMessage(false);
    timeCnt_ = 0;
}

// The server reads the time as a float. Rounded up it would lie behind messages that have yet to come.
base::Value::Map PrivateMessageWindow::request() const {
    const int64_t last = holder_->getLastUnixTime();
    float after = float(last);
    // Near 1.7 billion, floats lie 128 apart. A last time of 1700000100 becomes 1700000128, which
    // is too late, so the next lower float, 1700000000, is sent. The server may then repeat
    // messages already listed, and addDataBack() drops them. An empty list sends 0.
    if (int64_t(after) > last) after = std::nextafter(after, 0.f);
    return {{"target_user_id", targetId_}, {"after_at", after}};
}

void PrivateMessageWindow::getMessage(bool forceScroll) {
    WebApi::Caller::api_user_get_private_message(request()).bindTo(*this).subscribe(
        [=, this](const WebApi::Decoder::Api::User::GetPrivateMessage& answer) {
            // Both values must be read before the rows are added, as adding changes them. A reader
            // who has scrolled up is left in place; one at the end follows, but only if something
            // new came.
            const int rows = holder_->ElemNum();
            const bool isAtEnd = holder_->ViewPos() >= 1 - UPDATE_MERGINE;
            holder_->addDataBack(targetId_, answer.Result().Messages());
            if (forceScroll || (isAtEnd && holder_->ElemNum() > rows)) holder_->resetViewPos(1);
        });
}

void PrivateMessageWindow::sendMessage(const std::string& text) {
    if (text.empty()) return;
    // Sending also carries the time of the last row, so the answer can bring the new messages
    // along with the status.
    base::Value::Map sent = request();
    sent.set("message", text);
    WebApi::Caller::api_user_send_private_message(sent).bindTo(*this).subscribe(
        connecting([=, this](const WebApi::Decoder::Api::User::SendPrivateMessage& answer) {
            enum { Sent = 0, ForbiddenWord = 1, NotFollowing = 2, TooYoung = 3, SentButYoung = 4 };
            const int64_t status = answer.Result().Status();
            // SentButYoung counts as sent and also brings up the age notice below. With the other
            // refusals the text stays in the entry, so the player can change it.
            if (status == Sent || status == SentButYoung) {
                if (const auto messages = answer.Result().Messages()) holder_->addDataBack(targetId_, messages);
                entry_->setText("");
                entry_->forcus();
                holder_->resetViewPos(1);
            }
            if (status == ForbiddenWord) tell("FOLLOW_WINDOW_MSG_NGWORD_TITLE", "FOLLOW_WINDOW_MSG_NGWORD_DESC");
            if (status == NotFollowing)
                tell("FOLLOW_WINDOW_MSG_FOLLOWSTATE_TITLE", "FOLLOW_WINDOW_MSG_FOLLOWSTATE_DESC");
            if (status == TooYoung || status == SentButYoung)
                tell("FOLLOW_WINDOW_MSG_AGEERROR_TITLE", "FOLLOW_WINDOW_MSG_AGEERROR_DESC");
        }));
}

void PrivateMessageWindow::tell(const std::string& title, const std::string& text) {
    // The dialog takes the text first and the title second, the reverse of this method's
    // parameters. It opens under the window's parent, not inside the window.
    SimpleDialog::tell({Configs::getMessageStr(text), Configs::getMessageStr(title), dialogParent_.get()});
}

}
