#pragma once
#include "base/DateTime.h"
#include "screens/room/FollowList.h"
#include "ui/covers/LoadingMark.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::FollowWin {

// Another player, and what the player can do: follow her or not any more, have her not follow, write to her.
class FollowDetailWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    struct Actions { // any of them may be missing
        std::function<void()> onClose, onFollow = {}, onUnfollow = {}, onBlock = {};
    };
    static void create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent,
                       std::shared_ptr<ElemInfo> info, Actions actions);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    using FollowAction = ElemInfo::FollowAction;

    void setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* dialogParent,
               std::shared_ptr<ElemInfo> info, Actions actions);
    void showUser(TexClusterForImage::ManagerRoot* texMngr);
    void resetBtnState();
    void setEnableBtn(bool enable);
    void ask(const char* question, FollowAction action);
    void process(FollowAction action);
    void processed(FollowAction action, int64_t status);
    void tellFollow(int64_t status);
    void openMessages();
    void openMsgWin(base::DateTime birthday);

    engine::Ref<engine::RectTransform> iconParent_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> title_;
    engine::Ref<::UI::UITextEx> lvLbl_, nameLbl_, commentLbl_;
    engine::Vector2 defBtnSize_, halfBtnSize_;
    engine::Ref<engine::Object> msgLbl_; // in the place of the button, while they don't follow each other
    engine::Ref<::UI::UIButtonEx> msgBtn_;
    engine::Ref<engine::Object> newMsgMark_;
    engine::Ref<::UI::UIButtonEx> followBtn_, unfollowBtn_, blockFollowBtn_, closeBtn_;
    engine::Ref<engine::Object> collider_; // over the buttons while the server is asked
    engine::Ref<engine::RectTransform> dialogParent_;
    engine::Ref<CatalogIcon::Root> catalogIcon_;

    std::shared_ptr<ElemInfo> elemInfo_;
    Actions actions_;
    bool exclusiveFlag_ = false; // something is under way
    LoadingMarkPtr handle_;
};

}
