#pragma once
#include "core/ComponentEx.h"
#include "engine/Routine.h"
#include <functional>
#include <memory>

namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIButtonEx;
class UIRawImageEx;
}
namespace engine {
class CanvasGroup;
}

namespace BattleSnapMode {

class Avatar;
class BossNode;
class CamRTMngr;
class CameraCtrl;
class FxCam;
class HelpView;
class LoadingMark;
namespace PostFx::UI {
class Manager;
}

// Photo mode: the battle stands still, its display is hidden, and the player frames the scene, grades the picture and
// saves it.
class Root : public ComponentEx {
public:
    using Action = std::function<void()>;

    static bool EnableHighResoRend(); // whether the device has memory for large pictures

    Root();
    ~Root() override;
    void setup();
    void show(Action onBack); // called once the player has closed it
    void hide();              // does nothing while it isn't open
    void clearCamCache();     // the next time it begins at the battle's view

    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

    static std::string pictureName(); // by the present moment

private:
    void updateCore(float dt, bool isFirst);
    void close();
    void setOthersVisible(bool isVisible);
    engine::Routine capture();

    std::vector<engine::Ref<engine::CanvasGroup>> otherUICG_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<InputSystem::SystemButtonListener> sysBtnLsnr_;
    engine::Ref<CameraCtrl> camCtrl_;
    engine::Ref<FxCam> fxCam_;
    engine::Ref<::UI::UIRawImageEx> renderTgtImg_;
    engine::Ref<HelpView> helpView_;
    engine::Ref<PostFx::UI::Manager> postFxUI_;
    engine::Ref<LoadingMark> loadingMark_;
    engine::Ref<CamRTMngr> camRTMngr_;

    float lastTimeScl_ = 1;
    int lastMipMapLv_ = 0;
    bool isVis_ = false;
    std::vector<std::unique_ptr<Avatar>> avatars_;
    std::vector<std::unique_ptr<BossNode>> bossNodes_;
    Action onBack_;
};

}
