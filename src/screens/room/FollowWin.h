/*
 * Declares the follow window, its sorting and the dialog that changes it. Body keeps one Tab per
 * list and switches between them by currentState_; FollowSortWindow hands its result back through
 * a callback instead of touching the lists.
 */
#pragma once
#include "net/webapi/records/User.h"
#include "screens/room/SequentialHolderManager.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::UI::TabButton {
class Root;
}
namespace UI {
class UIButtonEx;
}

// Whom the player follows and who follows her.
namespace Common::FollowWin {

// Sent to the server as numbers and used as an index into the label keys, so new values must fit
// both.
enum class SortType { Newer, Access, Level };
enum class SortOrder { Ascending, Descending };
// The defaults are also what the first request of the window uses.
struct Sorting {
    SortType type = SortType::Newer;
    SortOrder order = SortOrder::Descending;
};

class Body : public FullscreenWindow::BodyBaseT<Body, WebApi::Decoder::Api::User::GetFollow> {
public:
    // `badgeRefresh` gets what is new when the window closes: messages in the lower 16 bits, followers above.
    static FullscreenWindow::RootFrame* show(TexClusterForImage::ManagerRoot* texMngr, int badgeCount,
                                             std::function<void(int badges)> badgeRefresh);
    void onCloseBtn() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    // The values index tabs_ and match the indexes of the tab buttons.
    enum class State { Follow, Follower };
    struct Tab {
        // Doesn't own the list; it points to followMng_ or followerMng_, and is null until
        // setup().
        SequentialHolderManager* list = nullptr;
        int max = 0, count = 0; // count: as known last
        std::string caption;
        Sorting sorting{};
        bool isRequested = false; // since it was last shown
    };
    Tab& current() { return tabs_[size_t(currentState_)]; }
    Tab& tab(State state) { return tabs_[size_t(state)]; }

    void setup(const WebApi::Decoder::Api::User::GetFollow& first, TexClusterForImage::ManagerRoot* texMngr,
               int badgeCount, std::function<void(int)> badgeRefresh);
    // Called by a list that needs a page; the answer goes back through `complete`.
    void load(State state, int page, int perPage, const SequentialHolderManager::Complete& complete);
    void takeCount(State state, int count);
    void select(State state);
    void showTab(int count);
    void onTapped(State state, const ScrollHolder::Info& info);
    void addCount(State state, int more);
    void applySort(Sorting sorting);
    void applySortButton();
    void refreshNewMsgMark();
    engine::RectTransform* dialogRoot() const;

    engine::Ref<::UI::UITextEx> numTitleLbl_, numLbl_, maxLbl_;
    engine::Ref<UI::TabButton::Root> tabBtn_;
    engine::Ref<SequentialHolderManager> followMng_, followerMng_;
    engine::Ref<engine::Object> newMsgMark_, newFollowerMark_;
    engine::Ref<::UI::UIButtonEx> sortBtn_;
    engine::Ref<::UI::UITextEx> sortLbl_;
    engine::Ref<::UI::UIButtonEx> addFriendBtn_, changeInfoBtn_;

    State currentState_ = State::Follow;
    std::array<Tab, 2> tabs_;
    // Comes from the upper half of badgeCount and drops to 0 once the followers are shown.
    int newFollowerCnt_ = 0;
    std::function<void(int)> badgeRefresh_;
};

// Chooses in which order a list is.
class FollowSortWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Decide = std::function<void(Sorting)>;
    // `decide` is called only on confirming, just before the dialog closes.
    static void create(engine::RectTransform* parent, Sorting sorting, Decide decide);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(Sorting sorting, const Decide& decide);
    void choose(Sorting sorting);

    engine::Ref<engine::RectTransform> typeCursor_, orderCursor_;
    engine::Ref<::UI::UIButtonEx> newerBtn_, onlineBtn_, lvBtn_, ascendBtn_, descendBtn_, cancelBtn_, decideBtn_;
    // The choice so far, not yet applied to a list.
    Sorting sorting_;
};

}
