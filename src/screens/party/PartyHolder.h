#pragma once
#include "screens/party/Suggestion.h"
#include "ui/lists/PagingScrollHolder.h"
#include "user/Party.h"

namespace UI {
class UIButtonEx;
}
namespace engine {
class CanvasGroup;
}

// The player's parties, a page for each.
namespace Pages::Frame::PartyTop {

class DragMoveManager;
class DragMoveObject;
namespace SuggestConfirmWin {
class Body;
}

namespace PartyHolder {

class ElemMember;

struct ElemInfo : Sub::UI::PagingScrollHolder::ElementInfoBase {
    using Mode = UserData::PlayerParty::Mode;
    ElemInfo(Mode partyType, int partyIdx, bool isFullScreen)
        : partyIdx(partyIdx), partyType(partyType), isFullScreen(isFullScreen) {}
    std::string SpriteName() const override { return ""; }

    int partyIdx;
    Mode partyType;
    bool isFullScreen;
};

// One party: its three members, who can be dragged over each other, and the buttons that suggest what they could wear.
class Elem : public Sub::UI::PagingScrollHolder::ElementBase<ElemInfo> {
public:
    static constexpr int MEMBER_MAX = 3;
    using Members = std::array<bool, MEMBER_MAX>;

    void firstInitialize(TexClusterForImage::ManagerRoot* manager) override;
    void refresh(int partyIdx); // those who are others now
    void onClickSuggestBtn(const Members& changeEquipment);

    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) override;
    void update(float dt) override;
    void setPotisionVisRate(float rate) override;

private:
    using CharaPtr = std::shared_ptr<UserData::Chara>;

    void setupDrag();
    void refreshMember(size_t at, int partyIdx);
    bool needMemberRefresh(size_t at) const;
    void oldMemberUpdate();
    void updateSlotContents(); // after a drag
    void endSuggestion(bool isAccepted);

    engine::Ref<engine::CanvasGroup> tanspRoot_;
    engine::Ref<engine::RectTransform> memberBase_;
    engine::Ref<ElemMember> elemPrefab_;
    engine::Ref<::UI::UIButtonEx> allSuggestBtn_;
    engine::Ref<engine::Object> suggestBtns_;
    std::vector<engine::Ref<::UI::UIButtonEx>> suggestBtn_;
    engine::Ref<SuggestConfirmWin::Body> suggestConfirmPrefab_;

    std::vector<engine::Ref<ElemMember>> elemMember_; // from left to right
    engine::Ref<DragMoveManager> dragManager_;
    int partyIdx_ = 0;
    std::array<CharaPtr, MEMBER_MAX> oldMember_;
    bool isViewSuggestWin_ = true, isContainOtherEquipping_ = true;
    std::optional<Suggestion> suggestion_; // while the window asks
    engine::Ref<SuggestConfirmWin::Body> confirmWin_;
};

class ScrollHolder : public Sub::UI::PagingScrollHolder::HolderBase<ElemInfo> {
public:
    void setupCore(TexClusterForImage::ManagerRoot* texClusterManager);
    void push(const Info& info); // the highest index first
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;

    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Horizontal; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Elem> elementPrefab_;
};

}
}
