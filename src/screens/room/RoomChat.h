#pragma once
#include "engine/Stream.h"
#include "screens/room/BattleRoomController.h"
#include "screens/room/StampHolder.h"
#include "ui/lists/ScrollHolder.h"

namespace Common::UI {
class SimpleFadable;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIButtonEx;
class UIGraphicHiddenCollider;
}

// Players in a room talk with stamps: a tap sends one, and it appears beside whoever has sent it.
namespace Pages::Frame::BattleRoom::Chat {

class RootBase : public ComponentEx {
public:
    virtual void setInteractable(bool interactable) = 0;
    virtual void setup(BattleRoomController& ctrl) = 0;
    virtual void update() = 0;                                      // each frame
    virtual void resetViewPos(const std::vector<int>& /*slots*/) {} // of the members, as they stand in their list
};

namespace StampChat {

class Balloon : public ComponentEx {
public:
    int FromUserId = -1; // whose slot's it is; -1: nobody's
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void show(base::Hash stamp);
    void hide();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> artImage_;
};

class Root : public RootBase {
public:
    void setInteractable(bool interactable) override;
    void setup(BattleRoomController& ctrl) override;
    void update() override;
    void resetViewPos(const std::vector<int>& slots) override;
    void fields(engine::Fields& f) override;

private:
    static constexpr float sendInterval_ = 2; // seconds between two stamps of the player
    void viewSwitch();
    void showStamp(int fromUserId, base::Hash stamp);
    Balloon* allocBalloon(int fromUserId);
    void place(Balloon& balloon);

    engine::Ref<StampHolder> holder_;
    engine::Ref<Common::UI::SimpleFadable> fadable_;
    engine::Ref<::UI::UIButtonEx> openBtn_;
    engine::Ref<engine::Object> collider_; // holds back what lies behind, while it is open
    engine::Ref<::UI::UIGraphicPointerInsideChecker> pointerInsideChecker_; // on it: a tap there closes the panel
    engine::Ref<InputSystem::SystemButtonListener> backKey_;                // the back key closes it, too
    std::vector<engine::Ref<Balloon>> balloon_;
    std::vector<engine::Ref<engine::RectTransform>> node_; // by the place in the members' list
    BattleRoomController* ctrl_ = nullptr;
    std::vector<int> userIdxs_;
    engine::Subject<base::Hash> onSendStamp_;
    InputSystem::FingerInput fInput_{false};
    bool isInput_ = false;
    int64_t lastLogDate_ = 0;
};

}

}
