#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Common::MiniAlertMark {
class Handler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace Pages::Frame::HomeTop {
class MainPage;
}

// Home's menu: who the player is, and the ways to options, things, presents, friends and help.
namespace Pages::Frame::HomeTop::CfgMenu {

class Header;

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;

    // How much is new behind the buttons. What is new among friends is two numbers in one: only the follow window
    // knows.
    struct Counts {
        int item = 0, inbox = 0, friends = 0, mission = 0, help = 0;
    };
    using OnClose = std::function<void(int inbox, int friends)>;
    using RefreshAlertMark = std::function<void(int amount, int missions)>; // the amount is of all but the missions

    static void create(MainPage* parent, TexMngr* texMngr, OnClose onClose, RefreshAlertMark refreshAlertMark,
                       const Counts& counts);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using Mark = engine::Ref<Common::MiniAlertMark::Handler>;
    using BodyBase::setup;
    void setup(MainPage* parent, TexMngr* texMngr, OnClose onClose, RefreshAlertMark refreshAlertMark,
               const Counts& counts);
    void setupMarks(const Counts& counts);
    void setupWindows(TexMngr* texMngr);
    void onCancel() const;
    void refresh() const;
    // For a window that closes: what the mark shows from now on.
    std::function<void(int)> telling(const Mark& mark);
    void openNews();
    void openHelp();
    void askForAchievements();
    void showAchievements();
    void showLoginBonus();
    static void askForTitle();

    engine::Ref<Header> header_;
    engine::Ref<::UI::UIButtonEx> backBtn_, toConfigBtn_, toItemLstBtn_, toInboxBtn_, toMissionBtn_, toFriendBtn_,
        toItemShopBtn_, toNewsBtn_, toAchieveBtn_, toHelpBtn_, toTitleBtn_, toLoginBonusBtn_;
    engine::Ref<engine::Object> toAchieveBlank_; // in its place where there are none
    Mark aMkItmLst_, aMkInboxLst_, aMkMissionLst_, aMkFriendLst_, aMkItmShopLst_, aMkHelpLst_;
    OnClose onClose_;
    RefreshAlertMark refreshAlertMark_;
};

}
