#pragma once
#include "battle/hud/targets/UILockBase.h"

class VMediumCtrl;
namespace UI {
class UIButtonEx;
class UIImageEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class Animator;
}

namespace BattleUI::Lock {

// On each further target that is locked.
class UISubLock : public UILockBase {
public:
    void play(UnitBase* player, TargetBase* target) override;
    void stop() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UIImageEx> hpBar;
    engine::Ref<UI::NumericText::Root> distText_;
    bool isActive_ = false, removeRequest = false;
};

// On weak points, while an enemy shows them.
class UIWeakLock : public UILockBase {
public:
    void play(UnitBase* owner, TargetBase* target) override { begin(owner, target); }
    void eachUpdate() override;
};

// On everything that can be aimed at: a tap aims there. Beside the picture it is an arrow at its edge.
class UIEnableLock : public UILockBase {
public:
    void play(UnitBase* owner, TargetBase* target) override;
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    enum class State { Invisible, In, Out };
    void enter(State state);
    void place();
    void placeArrow();
    void refreshOption(bool force);
    void refreshButton();
    void onPressed();

    engine::Ref<engine::Object> inImg_;
    engine::Ref<engine::RectTransform> imgRect_;
    engine::Ref<UI::UIButtonEx> btn_;
    State state_ = State::Invisible;
    bool tapEnabled_ = false;
};

// Where a target has just been lost that can't be aimed at any more.
class UIJamming : public UILockBase {
public:
    void play(UnitBase* owner, TargetBase* target) override { isActive_ = begin(owner, target); }
    void stop() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    bool isActive_ = false;
};

// On the core that an area is about.
class UILockVColony : public ComponentEx {
public:
    void setup(VMediumCtrl* target, std::function<void()> onDestroy);
    void stop();

    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    VMediumCtrl* target_ = nullptr; // a part of the battle
    std::function<void()> onDestroy_;
};

}
