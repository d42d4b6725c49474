#pragma once
#include "battle/hud/party/UIReserveBase.h"

namespace engine {
class Animator;
}
namespace UI {
class UIButtonEx;
}

namespace BattleUI {

class BarAnimBase;

// Brings another character to the front. Then it waits until the next change is allowed.
class UIReserveOffline : public UIReserveBase {
public:
    void setEnable(bool isEnable) override { isEnable_ = isEnable; }
    void setup() override;
    void set(int index, UnitBase* unit) override;
    void onPushOther() override;
    bool isTargetUnit(int index) const override { return index == index_; }
    void onRemove() override;
    void onPush();

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

    int uid_ = -1; // its place among these buttons

private:
    bool canChange() const;
    void change();

    engine::Ref<engine::Animator> anim_;
    engine::Ref<UI::UIButtonEx> btn_;
    engine::Ref<BarAnimBase> bar_;
    std::string cool_ = "CoolTime", loop_ = "ChangeLoop";
    std::string activeTappedSe_, inactiveTappedSe_ = "system_dialog_push_cancel";
    engine::Ref<UnitBase> unitBase_;
    int index_ = -1;
    bool isChanged_ = false, isEnable_ = true;
};

}
