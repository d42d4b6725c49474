/*
 * Declares the private message window, its list and its rows. The window owns the timing and the
 * requests, the list decides which messages are new and where a date row goes, and a row only
 * draws one info and reports its length. Messages and date rows share one info type, told apart by
 * mode, so a single list can hold both in order.
 */
#pragma once
#include "base/DateTime.h"
#include "base/Value.h"
#include "screens/room/FollowList.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {
class InputBox;
}
namespace WebApi::Decoder {
class CommonChatMessageType;
}

// What two players who follow each other have written.
namespace Common::FollowWin {

using Messages = WebApi::Records<WebApi::Decoder::CommonChatMessageType>;

struct PrivateMessageElemInfo : PageLayout::BaseHolders::ElemInfo {
    enum class MsgMode { Self, Companion, Date }; // Date: another day begins

    MsgMode mode = MsgMode::Self;
    std::string msg; // of a date row: the date
    // In seconds. A date row carries the time of the message that follows it.
    int64_t dateUnixTime = 0;
    base::DateTime date() const;
    static std::string getDateString(base::DateTime date);
};

class PrivateMessageElem : public PageLayout::BaseHolders::Elem<PrivateMessageElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    // The length of the row along the list, which here is its height, despite the name. refresh()
    // has to run before the list asks for it.
    float calcWidth() override { return width_; }

private:
    struct Bubble {
        engine::Ref<engine::Object> parent;
        engine::Ref<engine::RectTransform> frame;
        engine::Ref<::UI::UITextEx> msg;
        void fields(engine::Fields& f);
    };
    void refresh(const PrivateMessageElemInfo& info);

    Bubble self_, companion_;
    engine::Vector2 offsetSize_; // around a text
    engine::Ref<::UI::UITextEx> dateLbl_;
    engine::Ref<engine::Object> dateBorderParent_;
    engine::Ref<::UI::UITextEx> dateBorder_;
    float offsetY_ = 0, borderWidth_ = 60, space_ = 0; // above the time, of a date row, below a message
    // Only a starting value; refresh() replaces it for every row shown.
    float width_ = 100;
};

class PrivateMessageScrollHolder : public PageLayout::BaseHolders::RowList<PrivateMessageElemInfo, PrivateMessageElem,
                                                                           PageLayout::BaseHolders::ElemPrefab> {
public:
    void setup();
    // Safe to call with messages that overlap the list, but they must be in order of time.
    void addDataBack(int64_t companionId, const Messages& messages); // those that aren't there yet
    int64_t getLastUnixTime() const;                                 // 0: there is none
};

class PrivateMessageWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, const ElemInfo& info);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    static constexpr float UPDATE_MERGINE = 0.01f; // how near the end of the list counts as there
    static constexpr float REACCESS_INTERVAL = 3;  // seconds

    using BodyBase::setup;
    // Called once the body exists; the inherited setup stays visible through the using above.
    void setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* dialogParent, const ElemInfo& info);
    void getMessage(bool forceScroll);
    void sendMessage(const std::string& text);
    base::Value::Map request() const;
    void tell(const std::string& title, const std::string& text);

    // dialogParent_ is where notices open, outside this window.
    engine::Ref<engine::RectTransform> iconParent_, dialogParent_;
    engine::Ref<::UI::UITextEx> nameLbl_;
    engine::Ref<PrivateMessageScrollHolder> holder_;
    engine::Ref<UI::InputBox> entry_;
    engine::Ref<::UI::UIButtonEx> sendBtn_, closeBtn_;
    engine::Ref<CatalogIcon::Root> catalogIcon_;
    // Seconds since the last timed request, not since its answer.
    float timeCnt_ = 0;
    // 0 until setup() has run, which also holds back the timed requests.
    int64_t targetId_ = 0;
};

}
