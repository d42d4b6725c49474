/*
 * Declares a room's typed chat: an input area, a scrolling log whose rows have one layout for
 * others and one for the player, and the root that holds both. InputArea hands its text and its
 * closing to the two callbacks given to setup(), so it needs no knowledge of the room. Root is a
 * RootBase like the stamp chat, so a room can drive either through the same calls. It doesn't
 * override resetViewPos(), so the empty default runs when the members' list changes.
 */
#pragma once
#include "screens/room/RoomChat.h"

namespace engine {
class CanvasGroup;
}
namespace UI {
class UIImageEx;
class UITextEx;
}
namespace Common::UI {
class InputBox;
}

// The other chat of a room: players write to each other, if they are old enough.
namespace Pages::Frame::BattleRoom::Chat::FreeInputChat {

class InputArea : public ComponentEx {
public:
    bool visible = false;
    void setup(std::function<void(const std::string& text)> onSubmit, std::function<void()> onClose);
    void update();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIButtonEx> closeBtn_, submitBtn_;
    engine::Ref<Common::UI::InputBox> inputBox_;
    engine::Ref<engine::Animator> anim_;
    bool isWriting_ = false;
};

namespace LogHolder {

struct ElemInfo {
    int usrIdx = 0; // the sender's slot
    std::string msg;
    bool isSelf = false;
};

// The list hands its entries to reset() through the base type, so one Elem can serve different
// messages in turn. Both frames belong to each row.
class Elem : public Sub::UI::FastScrollHolder::ElementBase<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) override;
    void setPotisionVisRate(float rate) override;

private:
    struct Frame {
        engine::Ref<engine::Object> root;
        engine::Ref<::UI::UITextEx> idxLbl, mesLbl;
        engine::Ref<::UI::UIImageEx> bgImg;
        void fields(engine::Fields& f);
    };
    Frame lFrame_, rFrame_;                      // others' and the player's own
    std::vector<engine::Colour> bgCol_, idxCol_; // the host's, and all others'
    engine::Ref<engine::CanvasGroup> rootCG_;
};

// The newest message is the lowest. It slides in.
class ScrollHolder : public Sub::UI::FastScrollHolder::HolderBaseT<ElemInfo> {
public:
    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Vertical; }
    PivotType Pivot() const override { return PivotType::Bottom; }
    BlanckElementAlignType BlankElementAlign() const override { return BlanckElementAlignType::TopXTopY; }
    Sub::UI::FastScrollHolder::ScrollbarBase* Scrollbar() const override { return scrollbar_; }
    Sub::UI::FastScrollHolder::ElemBaseInnerTrick* ElemObjTemplate() const override { return elementPrefab_; }
    // The list asks for this on top of its own scroll position, so a change of ofsPos_ shifts the
    // rows without touching that position.
    float AdditionalOffsetPos() const override { return ofsPos_; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Elem> elementPrefab_;
    engine::Ref<Sub::UI::FastScrollHolder::ScrollbarBase> scrollbar_;
    float ofsPos_ = 0, lastTtlH_ = 0;
};

}

class Root : public RootBase {
public:
    void setInteractable(bool interactable) override;
    void setup(BattleRoomController& ctrl) override;
    void update() override;
    void fields(engine::Fields& f) override;

private:
    void open();
    void checkAge();
    void toggle();

    engine::Ref<LogHolder::ScrollHolder> logHolder_;
    engine::Ref<InputArea> inputArea_;
    engine::Ref<::UI::UIButtonEx> openBtn_;
    engine::Ref<engine::Object> collider_;
    // A plain pointer that doesn't keep the controller alive, and null until it is set.
    BattleRoomController* ctrl_ = nullptr;
    int64_t lastLogData_ = 0;
    bool canComunity_ = false;
};

}
