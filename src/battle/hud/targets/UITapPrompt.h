#pragma once
#include "core/ComponentEx.h"

namespace BattleUI {

// Says that a tap looks for a target, when there are some and none is aimed at for a while.
class UITapPrompt : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setActive(bool isActive);

    engine::Ref<engine::Object> root_;
    bool isManual_ = false, preActive_ = true;
    float activeTime_ = 1.5f, time_ = 0;
};

}
