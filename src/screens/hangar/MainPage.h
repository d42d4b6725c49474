#pragma once
#include "ui/pages/OpenParams.h"

namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIGraphicPointerInsideChecker;
}
namespace UserData {
class Chara;
}
namespace engine {
class Animator;
}

// Where the player looks at a character from all sides, and tries on her what she owns.
namespace Pages::Frame::Hanger {

class Stage;
class UIRoot;
namespace FxHUD {
class Root;
}

class MainPage : public PageBase {
public:
    using MainPageOpenParam = Hanger::MainPageOpenParam;

    void setup() override;
    void eachUpdate() override;
    bool pageBack(); // whether it leaves
    void fields(engine::Fields& f) override;

private:
    using CharaPtr = std::shared_ptr<UserData::Chara>;
    void setupUI();
    void changeChara(const CharaPtr& chara, std::function<void()> onLoaded);
    void popBlocks();
    engine::Routine guide();

    engine::Ref<::UI::UIGraphicPointerInsideChecker> cameraPIC_;
    engine::Ref<Stage> stageTemplate_, stage_;
    engine::Ref<engine::Transform> stageRoot_;
    engine::Ref<UIRoot> uiRoot_;
    engine::Ref<FxHUD::Root> fxHUD_;
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<InputSystem::SystemButtonListener> sysBtnLstnr_;
    bool plateVis4Anim_ = true; // the page's animation says when the panes may come
    bool isInitialized_ = false;
    PageBackType backType_ = PageBackType::Home;
    double lastBlockTime_ = -10;
    CharaPtr chara_;
};

}
