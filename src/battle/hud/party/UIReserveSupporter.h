#pragma once
#include "battle/hud/party/UIReserveBase.h"
#include "core/FSMBase.h"
#include <functional>

namespace UI {
class UIButtonEx;
class UITextEx;
}

namespace BattleUI {

class BarAnim;

// Calls the supporter. Shows how long she stays, and when she can come again.
class UIReserveSupporter : public UIReserveBase {
public:
    struct NodeSet {
        void active(bool isOn) const;
        void setAmount(float ratio) const;
        void fields(engine::Fields& f);
        engine::Ref<engine::Object> root;
        engine::Ref<BarAnim> bar_;
    };

    void setEnable(bool isEnable) override { isEnable_ = isEnable; }
    UnitBase* Unit() const { return unit_; } // null: nobody can be called
    void setup() override;
    void set(int index, UnitBase* unit) override;
    void onRemove() override;
    void onRestart() override;
    void setOnClick(std::function<void()> callback) { onClick_ = std::move(callback); }
    UI::UIButtonEx* Button() const { return btn_; }

    void created() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void state__global(int signal);
    int state__ready(int signal);
    int state__running(int signal);
    int state__cool(int signal);
    void onPush();

    engine::Ref<UI::UIRawImageEx> offImg_;
    engine::Ref<engine::Object> onRoot_, offRoot_;
    engine::Ref<UI::UIButtonEx> btn_;
    NodeSet excute_, cool_;
    engine::Ref<UI::UITextEx> onCount_; // calls that are left
    engine::Ref<UnitBase> unit_;
    bool isResident_ = false, isEnable_ = true;
    std::function<void()> onClick_;
    StateMachineBase::FSMBase update_;
};

}
