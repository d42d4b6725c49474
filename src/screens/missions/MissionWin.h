/*
 * Declares the two-tab mission window, which show() opens with the day's missions loaded and
 * setup() completes with the achievements.
 */
#pragma once
#include "screens/missions/MissionTab.h"
#include "ui/covers/LoadingMark.h"
#include "ui/windows/FullscreenWindow.h"

namespace Common::UI {
class CrossFadeObj;
namespace TabButton {
class Root;
}
}

namespace Common::MissionWin {

class AchieveTab;

// All missions, with a button that takes every reward which fits.
class Body : public FullscreenWindow::BodyBaseT<Body, std::vector<OfbHolder::ElemInfo::Mission>> {
public:
    using Missions = std::vector<OfbHolder::ElemInfo::Mission>;
    using OnTakeAny = std::function<void(Body*)>;
    static FullscreenWindow::RootFrame* show(TexClusterForImage::ManagerRoot* texMngr, OnTakeAny onTakeAny);
    int TotalAmount() const; // how many rewards wait

    void onCloseBtn() override;
    void fields(engine::Fields& f) override;

private:
    void setup(const Missions& missions, TexClusterForImage::ManagerRoot* texMngr, OnTakeAny onTakeAny);
    AchieveTab* achievements() const;
    void onTabChanged(int oldIndex, int newIndex);
    void recieveAll();
    // Repeats itself until no id is left or an answer brings no reward. hasSome tells whether
    // anything was received before, and so picks the closing message; the mark is ended on the way
    // out.
    void recieveAchievements(const LoadingMarkPtr& mark, bool hasSome);

    engine::Ref<UI::TabButton::Root> tabBtn_;
    std::vector<engine::Ref<MissionTab>> tabObject_; // of the day, for ever
    std::vector<engine::Ref<UI::CrossFadeObj>> tabFade_;
    engine::Ref<::UI::UIButtonEx> getAllBtn_;
    // May be empty; otherwise onCloseBtn() calls it before the window closes.
    OnTakeAny onTakeAny_;
};

}
