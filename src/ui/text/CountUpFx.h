#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace UI::NumericText {

class Root;

// Beside a number: counts from what it shows to a target.
class CountUpFx : public ComponentEx {
public:
    using Value = std::optional<int64_t>; // none: placeholders

    Value playFromValue; // set before it is enabled: counts from there

    void setTargetValue(Value value, bool isImmediate = false);
    void reset(bool isImmediate); // shows the target
    void setColor(engine::Colour colour);
    Root* NumericText();
    Value TargetValue();
    Value CurrentValue();

    void created() override;
    void enabled() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setup();
    void trySetup() {
        if (!isInitialized_) setup();
    }

    float timeLength_ = 0.4f, minSpeed_ = 200; // at most so long, at least so fast
    float easingRate_ = 0;                     // 0: evenly
    engine::Ref<Root> text_;
    Value targetValue_;
    int64_t currentValue_ = 0;
    float animLeftTime_ = 0;
    bool isInitialized_ = false;
};

}
