/*
 * Declares the window in which a host picks players to invite. Callers use show() alone; the other
 * steps are private and run from it or from the buttons. The chosen user ids leave through the
 * Submit callback.
 */
#pragma once
#include "screens/room/FollowWin.h"

// Whom the host of a room invites.
namespace Pages::Frame::BattleRoom::InviteWin {

class Body : public Common::FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    using Submit = std::function<void(const std::vector<int64_t>& userIds)>;
    static Common::FullscreenWindow::RootFrame* show(TexClusterForImage::ManagerRoot* texMngr, int64_t lobbyId,
                                                     Submit onSubmit, std::function<void()> onClose);
    void fields(engine::Fields& f) override;

private:
    using Sorting = Common::FollowWin::Sorting;
    void setup(TexClusterForImage::ManagerRoot* texMngr, int64_t lobbyId, Submit onSubmit);
    void loadList(int64_t lobbyId);
    void applySort(Sorting sorting);
    void submit();

    engine::Ref<::UI::UIButtonEx> sortBtn_;
    engine::Ref<::UI::UITextEx> sortLbl_;
    engine::Ref<Common::FollowWin::ScrollHolder> holder_;
    engine::Ref<engine::Object> emptyList_;
    engine::Ref<::UI::UIButtonEx> submitBtn_, modeChangeBtn_;
    // Shared with the rows in holder_, so a mark set there is visible here, too. Sorting must not
    // reorder this vector.
    std::vector<Common::FollowWin::ScrollHolder::Info> invitees_; // as the server has named them
    Sorting sorting_{Common::FollowWin::SortType::Newer, Common::FollowWin::SortOrder::Ascending};
    Submit onSubmit_;
};

}
