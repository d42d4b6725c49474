/*
 * Binds one button to one active skill and shows the skill's progress through a state machine with
 * six states. The states are member functions that take a signal, and go() and transition() enter
 * them by a template argument. Callers set the button up, bind a skill and then lock, enable or
 * press it; the display follows by polling.
 */
#pragma once
#include "battle/hud/buttons/SkillType.h"
#include "battle/hud/targets/UIResistIcon.h"
#include "core/ComponentEx.h"
#include "core/FSMBase.h"
#include "engine/Math.h"

class UnitBase;
namespace UI {
class UIButtonEx;
class UIImageEx;
class UIRawImageEx;
class UITextEx;
}
namespace UnitCtrl::Skill {
class ActiveSkill;
}

namespace BattleUI {

class BarAnimBase;
class SimpleAnim;
class SkillWindow;
class UIAttributeRoot;

// One of the three buttons of active skills: ready, running, charging, used up or locked.
class UISkillButton : public ComponentEx {
public:
    using SkillType = BattleUI::SkillType;
    // Counted in updates, not in time: a buffered press gets so many tries before it lapses.
    static constexpr int PRECEDE_INPUT_FRAME_INTERVAL = 10;
    static SkillType intToSkillType(int typeId) { return SkillType(typeId); }

    // What one state shows.
    struct NodeSet {
        void active(bool isOn) const;
        void setBar(float rate1, float rate2) const;
        void fields(engine::Fields& f);

        engine::Ref<engine::Object> obj_;
        engine::Ref<BarAnimBase> bar1_, bar2_;
    };

    void setup();
    void set(UnitCtrl::Skill::ActiveSkill* skill); // null locks it
    UnitCtrl::Skill::ActiveSkill* ActiveSkill() const { return activeSkill_; }
    void enableButton(bool enable) { isEnable_ = enable; } // by the battle
    void setInnerEnable(bool isEnable) { isEnableInner_ = isEnable; }
    void lockButton(bool isLock);
    void forceLock(bool forceLock);
    int Count() const; // of uses that are left; -1: without a limit
    std::string getActiavteCount(bool isExecState) const;
    void setResistIcons(UnitBase* player, UnitBase* target);
    // Returns whether the press had an effect; false keeps a buffered press waiting.
    bool executeAction();
    void onPushButton();

    bool enableSkillWindow() const;
    void playSkillWindow(float time);
    void stopSkillWindow();
    void resetSkillWindow();
    void moveSkillWindow(); // as far as the player has moved the button
    void restart() { resetSkillWindow(); }
    void onRemove();

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using Machine = StateMachineBase::FSMBase;
    int state__on(int signal);
    int state__finishReady(int signal);
    int state__effect(int signal);
    int state__cool(int signal);
    int state__zero(int signal);
    int state__lock(int signal);
    // Not a state itself, but the common entry work that each state runs first.
    void state__global(int signal);
    void enterUsable(bool isUsable);
    void runEffect();
    void showCharge(float ratio) const;
    template <auto state>
    void go() {
        // Makes no check for the present state; transition() does, for calls that repeat on each
        // update.
        state_.transition(Machine::state<state>(this));
    }
    template <auto state>
    void transition() { // not where it is already
        if (!state_.equals(Machine::state<state>(this))) go<state>();
    }
    void setState();
    void setAttr(const std::string& skillId);
    void setAttrAlpha(float alpha) const;
    void setIconAlpha(float alpha) const;
    void playReadySound() const;

    NodeSet onNode_, offNode_, lockNode_, effectNode_, finishMoveNode_, coolNode_;
    engine::Ref<UI::UIButtonEx> button_;
    engine::Ref<UI::UITextEx> onText_;
    engine::Ref<UI::UIRawImageEx> icon_;
    engine::Ref<UI::UIImageEx> iconBase_;
    engine::Ref<SimpleAnim> iconAnim_;
    float offIconAlpha_ = 0.3f;
    SkillType skillType_{};
    std::string inactiveTappedSe_ = "system_dialog_push_cancel";
    engine::Ref<UIAttributeRoot> attr_;
    UIResistIconCtrl resistIconCtrl_;
    engine::Ref<SkillWindow> skillWindow_;
    std::optional<engine::Vector2> windowPlace_; // at its edge, until the player moves the button

    // Not owned: the skill must stay alive until onRemove(), setup() or a set() with another skill
    // replaces the pointer.
    UnitCtrl::Skill::ActiveSkill* activeSkill_ = nullptr;
    uint8_t attr1st_ = 255, attr2nd_ = 255;
    // A press needs the first two on. Most states rewrite isEnableInner_ on entry, while
    // forceLock_ keeps the button locked until forceLock(false).
    bool isEnable_ = true, isEnableInner_ = true, forceLock_ = false;
    Machine state_;
    bool isPrecedeInputGearSkill_ = false;
    // Tries left for the buffered press; 0 means that none is waiting.
    int precedeInputBufferFrame_ = 0;
};

}
