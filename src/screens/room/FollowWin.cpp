/*
 * Runs the full-screen window with the two lists of followed players and followers, and the dialog
 * that sorts them. show() fetches the first page of followed players, and setup() fills that list
 * from it; later pages and the followers come through load(), which the lists call. Each list has
 * its Tab with count, limit and sorting, and currentState_ says which of them the labels and
 * buttons refer to. Marks for messages are counted from UserInfoCache, which this window empties
 * when it is destroyed.
 */
#include "screens/room/FollowWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/User.h"
#include "screens/room/AddFollowWindow.h"
#include "screens/room/FollowDetailWindow.h"
#include "tables/home/User_LevelTableAccessor.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Common::FollowWin {

COMPONENT(Body)
COMPONENT(FollowSortWindow)

using Sub::UI::SimpleWindow::SimpleWindow;
using WebApi::Decoder::Api::User::GetFollow, WebApi::Decoder::Api::User::GetFollower;

// Pages count from 0. The enums go out as plain numbers, so changing the order of their values
// would change what is asked for.
static base::Value::Map requestOf(int page, int perPage, Sorting sorting) {
    base::Value::Map request;
    request.set("page", page);
    request.set("per_page", perPage);
    request.set("sort_type", int(sorting.type));
    request.set("sort_order", int(sorting.order));
    return request;
}

void Body::fields(engine::Fields& f) {
    f("numTitleLbl_", numTitleLbl_);
    f("numLbl_", numLbl_);
    f("maxLbl_", maxLbl_);
    f("tabBtn_", tabBtn_);
    f("followMng_", followMng_);
    f("followerMng_", followerMng_);
    f("newMsgMark_", newMsgMark_);
    f("newFollowerMark_", newFollowerMark_);
    f("sortBtn_", sortBtn_);
    f("sortLbl_", sortLbl_);
    f("addFriendBtn_", addFriendBtn_);
    f("changeInfoBtn_", changeInfoBtn_);
}

FullscreenWindow::RootFrame* Body::show(TexClusterForImage::ManagerRoot* texMngr, int badgeCount,
                                        std::function<void(int badges)> badgeRefresh) {
    // Uses the default Sorting, the same that a fresh Tab starts with, so this page fits the pages
    // that load() asks for later.
    const auto first = WebApi::Caller::api_user_get_follow(requestOf(0, SequentialHolderManager::PER_PAGE, Sorting()));
    return showCore(
        "FollowFullWindow", Configs::getMessageStr("FOLLOW_WINDOW_MSG_TITLE"), toLazyLoading(first, 1),
        [=](Body* body, const GetFollow& answer) { body->setup(answer, texMngr, badgeCount, badgeRefresh); }, nullptr,
        true);
}

void Body::setup(const GetFollow& first, TexClusterForImage::ManagerRoot* texMngr, int badgeCount,
                 std::function<void(int)> badgeRefresh) {
    const auto levels = Singleton<User_LevelTableAccessor>::Instance();
    // A level above the table's last one uses the last row. If there is still no row, the limits
    // below show as 0.
    const auto* level = levels->get(std::min(int(UserStatus::Instance()->userData.Level()), levels->getMaxLevel()));
    const int count = int(first.Result().FollowingCount());
    tab(State::Follow) = {followMng_, level ? level->followMax : 0, count,
                          Configs::getMessageStr("FOLLOW_WINDOW_MSG_FOLLOW_LABEL")};
    // The number of followers isn't in the first answer, so it stays 0 until load() brings one.
    tab(State::Follower) = {followerMng_, level ? level->followerMax : 0, 0,
                            Configs::getMessageStr("FOLLOW_WINDOW_MSG_FOLLOWER_LABEL")};
    // Both tabs have to be filled before this loop, which reads their list and count.
    for (const State state : {State::Follow, State::Follower})
        tab(state).list->setup(
            texMngr, [=, this](const ScrollHolder::Info& info) { onTapped(state, info); }, tab(state).count,
            [=, this](int page, int perPage, const SequentialHolderManager::Complete& complete) {
                load(state, page, perPage, complete);
            });
    // The page already fetched is handed over, so the list of followed players needn't ask for it
    // again.
    const OtherUsers following = first.Result().Following();
    followMng_->reset(&following);
    showTab(count);
    refreshNewMsgMark();
    // Undoes the packing of onCloseBtn(): 196610 is 3 * 65536 + 2, so the shift gives 3 new
    // followers. The lower half isn't used, as messages are counted from the cache.
    newFollowerCnt_ = badgeCount >> 16;
    newFollowerMark_->setActive(newFollowerCnt_ > 0);
    badgeRefresh_ = std::move(badgeRefresh);

    tabBtn_->onChanged = [this](int, int now) {
        // Only these two indexes are values of State; others are ignored.
        if (now == 0 || now == 1) select(State(now));
    };
    sortBtn_->onClick.add([this] {
        FollowSortWindow::create(dialogRoot(), current().sorting,
                                 engine::whileAlive(*this, [this](Sorting sorting) { applySort(sorting); }));
    });
    addFriendBtn_->onClick.add([this, texMngr] {
        // Following somebody new can change the list, so the one in view is loaded again.
        AddFollowWindow::create(texMngr, dialogRoot(),
                                engine::whileAlive(*this, [this] { current().list->reset(nullptr); }));
    });
    // Both lists switch together, so changing tabs doesn't change the kind of view.
    changeInfoBtn_->onClick.add([this] {
        followMng_->changeMode();
        followerMng_->changeMode();
    });
}

// Dialogs are attached one level above this window's own frame, not inside its body.
engine::RectTransform* Body::dialogRoot() const { return Parent()->transform()->parent()->object()->rect(); }

// --- its two lists

void Body::load(State state, int page, int perPage, const SequentialHolderManager::Complete& complete) {
    // Tells select() that a request is under way and the count on hand is about to be replaced.
    tab(state).isRequested = true;
    // Reads the sorting at the time of the request, so it must be set before the list is made to
    // reload.
    const auto request = requestOf(page, perPage, tab(state).sorting);
    if (state == State::Follow)
        WebApi::Caller::api_user_get_follow(request).bindTo(*this).subscribe([=, this](const GetFollow& answer) {
            // The page is handed over first, since takeCount() then counts the unread messages
            // anew.
            complete(page, int(answer.Result().FollowingCount()), answer.Result().Following());
            takeCount(state, int(answer.Result().FollowingCount()));
        });
    else
        WebApi::Caller::api_user_get_follower(request).bindTo(*this).subscribe([=, this](const GetFollower& answer) {
            complete(page, int(answer.Result().FollowerCount()), answer.Result().Followers());
            takeCount(state, int(answer.Result().FollowerCount()));
        });
}

// An answer may arrive after the player has gone to the other tab. Its count is stored, but the
// label changes only if it belongs to the tab in view.
void Body::takeCount(State state, int count) {
    tab(state).count = count;
    if (state == currentState_) numLbl_->setText(std::to_string(count));
    refreshNewMsgMark();
}

void Body::select(State state) {
    currentState_ = state;
    // Cleared before requestReload(), so that afterwards it shows whether the list called load()
    // during that call. If it did, the label shows 0 until takeCount() brings the new number; if
    // not, the last known count stands.
    current().isRequested = false;
    current().list->requestReload();
    showTab(current().isRequested ? 0 : current().count);
    // Looking at the followers counts as having seen the new ones, so onCloseBtn() then reports
    // none.
    if (state != State::Follower) return;
    newFollowerCnt_ = 0;
    newFollowerMark_->setActive(false);
}

// Takes the number as an argument because select() may want 0 shown while the stored count is
// still the old one.
void Body::showTab(int count) {
    followMng_->setEnable(currentState_ == State::Follow);
    followerMng_->setEnable(currentState_ == State::Follower);
    numTitleLbl_->setText(current().caption);
    numLbl_->setText(std::to_string(count));
    maxLbl_->setText(std::to_string(current().max));
    applySortButton();
}

void Body::onTapped(State state, const ScrollHolder::Info& info) {
    // The place isn't known yet, so there is nobody to show details of.
    if (info->isDummy()) return;
    // Makes a callback that corrects one tab's count. Following and unfollowing change the
    // followed players by 1 and -1, while blocking takes one from the followers, whichever tab was
    // tapped.
    const auto adding = [this](State state, int more) {
        return engine::whileAlive(*this, [=, this] { addCount(state, more); });
    };
    // The detail window works on the same entry, so the data may have changed while the visible
    // rows still show the old state.
    const auto closed = engine::whileAlive(*this, [state, this] {
        tab(state).list->refresh();
        refreshNewMsgMark();
    });
    FollowDetailWindow::create(Game::TexManager(), dialogRoot(), info,
                               {.onClose = closed,
                                .onFollow = adding(State::Follow, 1),
                                .onUnfollow = adding(State::Follow, -1),
                                .onBlock = adding(State::Follower, -1)});
}

// Adjusts the number without asking the server; the next answer overwrites it in takeCount().
void Body::addCount(State state, int more) {
    tab(state).count += more;
    if (state == currentState_) numLbl_->setText(std::to_string(tab(state).count));
}

// --- their order

void Body::applySort(Sorting sorting) {
    // Stored before the reset, because load() takes the sorting from the tab. The other tab keeps
    // its own.
    current().sorting = sorting;
    current().list->reset(nullptr);
    applySortButton();
}

void Body::applySortButton() {
    const Sorting sorting = current().sorting;
    // Indexed by SortType, so the keys must stay in the order of that enum.
    const char* keys[] = {"FOLLOW_WINDOW_MSG_SORT_NEWER", "FOLLOW_WINDOW_MSG_SORT_ACCESS",
                          "FOLLOW_WINDOW_MSG_SORT_LEVEL"};
    sortLbl_->setText((sorting.order == SortOrder::Ascending ? "▲" : "▼") +
                      Configs::getMessageStr(keys[size_t(sorting.type)]));
}

// --- what is new

void Body::refreshNewMsgMark() { newMsgMark_->setActive(UserInfoCache::getNewMsgCount() > 0); }

// Packs both numbers into one: 2 players with messages and 1 new follower give 2 | 65536 = 65538.
// It has to happen here, as destroyed() empties the cache and the messages would then count as 0.
void Body::onCloseBtn() {
    if (badgeRefresh_) badgeRefresh_(UserInfoCache::getNewMsgCount() | newFollowerCnt_ << 16);
    BodyBaseT::onCloseBtn();
}

void Body::destroyed() {
    UserInfoCache::clear();
    BodyBaseT::destroyed();
}

// --- choosing the order

void FollowSortWindow::fields(engine::Fields& f) {
    f("typeCursor_", typeCursor_);
    f("newerBtn_", newerBtn_);
    f("onlineBtn_", onlineBtn_);
    f("lvBtn_", lvBtn_);
    f("orderCursor_", orderCursor_);
    f("ascendBtn_", ascendBtn_);
    f("descendBtn_", descendBtn_);
    f("cancelBtn_", cancelBtn_);
    f("decideBtn_", decideBtn_);
}

// Opens on the sorting now in force. The back button closes it without calling decide.
void FollowSortWindow::create(engine::RectTransform* parent, Sorting sorting, Decide decide) {
    SimpleWindow::create<FollowSortWindow>(parent, "FollowSortWindow",
                                           {.size = engine::Vector2{680, 410},
                                            .backButtonCallback = SimpleWindow::closing(),
                                            .showCloseButton = false,
                                            .showBodyFrame = false},
                                           [=](FollowSortWindow* body) { body->setup(sorting, decide); });
}

void FollowSortWindow::setup(Sorting sorting, const Decide& decide) {
    // Comes first, so that sorting_ and both cursors are valid before a button can change one half
    // of them.
    choose(sorting);
    const auto type = [this](::UI::UIButtonEx& button, SortType type) {
        // The order is read when the button is pressed, not now, so a direction chosen in the
        // meantime is kept.
        button.onClick.add([=, this] { choose({type, sorting_.order}); });
    };
    type(*newerBtn_, SortType::Newer);
    type(*onlineBtn_, SortType::Access);
    type(*lvBtn_, SortType::Level);
    ascendBtn_->onClick.add([this] { choose({sorting_.type, SortOrder::Ascending}); });
    descendBtn_->onClick.add([this] { choose({sorting_.type, SortOrder::Descending}); });
    cancelBtn_->onClick.add([this] { close(nullptr, false); });
    confirmBy(decideBtn_);
    // The only place where the choice leaves the dialog; cancelling drops it.
    decideBtn_->onClick.add([this, decide] {
        decide(sorting_);
        close(nullptr, false);
    });
}

// Stores the choice and moves each cursor onto the button that stands for it. Nothing is reloaded
// yet.
void FollowSortWindow::choose(Sorting sorting) {
    sorting_ = sorting;
    const auto& type = sorting.type == SortType::Newer    ? newerBtn_
                       : sorting.type == SortType::Access ? onlineBtn_
                                                          : lvBtn_;
    const auto& order = sorting.order == SortOrder::Ascending ? ascendBtn_ : descendBtn_;
    typeCursor_->setPosition(type->transform()->position());
    orderCursor_->setPosition(order->transform()->position());
}

}
