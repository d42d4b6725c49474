#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"

class UnitBase;
namespace UI {
class UIRawImageEx;
}

namespace BattleUI {

// The button, or the picture, of another unit of the party.
class UIReserveBase : public ComponentEx {
public:
    virtual void setEnable(bool) {}
    virtual void setup() {}
    virtual void set(int index, UnitBase* unit);
    virtual void onPushOther() {} // another one is coming to the front
    virtual bool isTargetUnit(int) const { return false; }
    virtual void onRemove() {}
    virtual void onRestart(); // each shows its first unit again

    void fields(engine::Fields& f) override;

protected:
    void loadIcon(base::Hash characterId, UI::UIRawImageEx* another = nullptr);

    engine::Ref<UI::UIRawImageEx> img_;
    int firstIndex_ = -1;
};

}
