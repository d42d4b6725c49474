#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <limits>

namespace BattleUI {

class BarAnimStage;

// Stamina, beside the character. A full one hides.
class UIStaminaBar : public ComponentEx {
public:
    void setRation(float ration, bool isEnableStep, bool isOverHeat);

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setRatio(float ratio);
    void updatePosition();

    engine::Ref<BarAnimStage> bar_;
    engine::Ref<engine::RectTransform> root_, gauge_;
    engine::Ref<engine::Object> none_; // overheated
    float vanishTime_ = 0.7f, ratio_ = 1;
    float keepMaxTime_ = std::numeric_limits<float>::infinity();
    engine::Quaternion firstLocalRot_;
};

}
