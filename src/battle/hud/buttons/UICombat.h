/*
 * Declares two independent components of the melee display. One works by polling the range to the
 * target, the other by callback, so the owner of the button supplies both the attack and the lock.
 */
#pragma once
#include "core/ComponentEx.h"
#include <functional>

namespace UI {
class UIButtonEx;
class UIImageEx;
}
namespace engine {
class Animator;
}

namespace BattleUI {

// Lights up while a target is near enough for melee.
class UICombat : public ComponentEx {
public:
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    static bool enableCombat();

    engine::Ref<engine::Animator> anim_;
    engine::Ref<UI::UIImageEx> atkImg_;
    engine::Ref<engine::Object> outRangeImg_;
    float disableAlpha_ = 0.2f;
    // The state last shown, compared on each update to find a change.
    bool preIn_ = true;
};

// Starts a melee attack.
class UICombatButton : public ComponentEx {
public:
    void setOnClick(std::function<void()> callback) { callback_ = std::move(callback); }
    void setLock(bool isLock);
    UI::UIButtonEx* Button() const { return btn_; }

    void started() override;
    void fields(engine::Fields& f) override;

private:
    void onPressed();

    engine::Ref<UI::UIButtonEx> btn_;
    engine::Ref<UI::UIImageEx> img_;
    engine::Ref<engine::Object> lock_;
    // May be empty; a press then does nothing.
    std::function<void()> callback_;
    bool isLocked_ = false;
};

}
