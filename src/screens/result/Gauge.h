#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <optional>

namespace UI {
class GaugeBar;
namespace NumericText {
class CountUpFx;
}
}

namespace Pages::Frame::StageResult::SubPages {

// A bar with a number beside it. It goes from a start to an end while the number counts what was added; where it
// repeats, it turns over at each whole number.
class Gauge : public ComponentEx {
public:
    using Full = std::function<void(int times)>; // the bar is full, or has turned over so many times at once
    static constexpr float GAUGE_EASING_HL = 0.2f;

    struct Way {
        float src = 0, dst = 0; // 2.5 are two turns and a half
        int64_t add = 0;
        bool isRepeat = false;
        Full onGaugeMax = {};
        std::function<void()> onEnd = {};
    };
    void setup(Way way);                                                   // to be counted up
    void setup(int64_t srcValue, int64_t desValue, Full onGaugeMax);       // a value of another one
    void countUp(float time);                                              // within so many seconds
    void forceEnd();                                                       // shows the end at once
    void update(float dt, int64_t value, std::optional<int64_t> maxValue); // follows a value, each frame
    bool IsEnd() const { return !enable_; }

    void set(float value, int64_t label) { setValue(value), setLabel(label); }
    void setValue(float value);
    void setLabel(int64_t value);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void step(float t);
    void refreshColour();

    engine::Ref<::UI::NumericText::CountUpFx> label_;
    engine::Ref<::UI::GaugeBar> gauge_;
    bool isChangeColorOnMax_ = false;
    engine::Colour gaugeMaxCol_{1, 0, 0, 1}, gaugeNormalCol_{1, 1, 1, 1};

    Way way_;
    float updateTime_ = 0, elapsedTime_ = 0;
    int nextIndex_ = 1; // the next whole number
    bool enable_ = false;
};

}
