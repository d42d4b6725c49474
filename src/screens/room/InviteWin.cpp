/*
 * Shows the players who can be invited to a lobby, lets the host mark some of them and hands their
 * ids to the caller. show() builds the window and runs setup(), which wires the buttons and asks
 * the server for the list. The answer fills invitees_, and applySort() writes a sorted copy of it
 * into holder_. Marks live in the shared row infos, so they outlast a new order, and submit()
 * reads them back from the holder.
 */
#include "screens/room/InviteWin.h"
#include "app/Configs.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/records/Matching.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"

namespace Pages::Frame::BattleRoom::InviteWin {

COMPONENT(Body)

using namespace Common::FollowWin;

void Body::fields(engine::Fields& f) {
    f("sortBtn_", sortBtn_);
    f("sortLbl_", sortLbl_);
    f("holder_", holder_);
    f("emptyList_", emptyList_);
    f("submitBtn_", submitBtn_);
    f("modeChangeBtn_", modeChangeBtn_);
}

// The lambdas copy their arguments, since they run after show() may have returned. onClose is
// called unchecked and must hold a function, while onSubmit may be empty.
Common::FullscreenWindow::RootFrame* Body::show(TexClusterForImage::ManagerRoot* texMngr, int64_t lobbyId,
                                                Submit onSubmit, std::function<void()> onClose) {
    return showCore(
        "InviteFullWindow", Configs::getMessageStr("P_QUESTTOP_MSG_MULTI_INVITE_TITLE"), {},
        [=](Body* body, const engine::Unit&) { body->setup(texMngr, lobbyId, onSubmit); }, [=](Body*) { onClose(); },
        true);
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, int64_t lobbyId, Submit onSubmit) {
    onSubmit_ = std::move(onSubmit);
    holder_->setup(texMngr, [](const ScrollHolder::Info& info) { info->isSelected = !info->isSelected; });
    // Hidden until the answer is there, so that a list still loading doesn't look like one with
    // nobody in it.
    emptyList_->setActive(false);
    // Nobody is loaded yet, so this call only sets the label and leaves the list empty.
    applySort(sorting_);
    sortBtn_->onClick.add([this] {
        // The sort window may call back later, so the callback is tied to the life of this body.
        FollowSortWindow::create(Parent()->transform()->parent()->object()->rect(), sorting_,
                                 engine::whileAlive(*this, [this](Sorting sorting) { applySort(sorting); }));
    });
    submitBtn_->onClick.add([this] { submit(); });
    modeChangeBtn_->onClick.add([this] { holder_->changeMode(); });
    loadList(lobbyId);
}

void Body::loadList(int64_t lobbyId) {
    WebApi::Caller::api_matching_list_invitee({{"lobby_id", lobbyId}})
        .bindTo(*this)
        .subscribe(Common::connecting([=, this](const WebApi::Decoder::Api::Matching::ListInvitee& answer) {
            invitees_.clear();
            for (const auto& user : answer.Result().Invitees()) invitees_.push_back(std::make_shared<ElemInfo>(user));
            emptyList_->setActive(invitees_.empty());
            // Sorts by sorting_ and not by the default, as the player may have chosen another
            // order while the request was running.
            applySort(sorting_);
        }));
}

// "Newer" is the order in which the server names them, the newest last.
void Body::applySort(Sorting sorting) {
    sorting_ = sorting;
    const bool isAscending = sorting.order == SortOrder::Ascending;
    // Indexed by the number of the sort type, so the order here must match that of SortType.
    const char* keys[] = {"NEWER", "ACCESS", "LEVEL"};
    sortLbl_->setText(Configs::getMessageStr(isAscending ? "P_QUESTTOP_MSG_MULTI_INVITE_SORT_PRE_ASC"
                                                         : "P_QUESTTOP_MSG_MULTI_INVITE_SORT_PRE_DESC") +
                      Configs::getMessageStr(std::string("FOLLOW_WINDOW_MSG_SORT_") + keys[size_t(sorting.type)]));
    // Sorts a copy, so that invitees_ keeps the server's order, which Newer needs.
    auto sorted = invitees_;
    const auto keyOf = [&](const ScrollHolder::Info& info) {
        return sorting.type == SortType::Access  ? info->User().lastAccessAt
               : sorting.type == SortType::Level ? info->User().level
                                                 : 0;
    };
    // For Newer all keys are 0, and the stable sort leaves the server's order as it is. Descending
    // reverses the whole result, ties included: levels A 5, B 9, C 5 give A, C, B ascending and B,
    // C, A descending.
    std::ranges::stable_sort(sorted, {}, keyOf);
    if (!isAscending) std::ranges::reverse(sorted);
    holder_->removeAll();
    for (const auto& info : sorted) holder_->pushBack(info);
    holder_->resetViewPos(0);
}

void Body::submit() {
    std::vector<int64_t> ids;
    for (const auto& info : holder_->Elements())
        if (info->isSelected) ids.push_back(info->User().userId);
    // With nobody marked the window stays open and only a toast appears.
    if (ids.empty()) return Common::Toast::tell("TOAST_MSG_MULTI_INVITE_NOSELECT");
    if (onSubmit_) onSubmit_(ids);
    Parent()->close();
}

}
