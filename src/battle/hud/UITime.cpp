#include "battle/hud/UITime.h"
#include "core/time/AppTime.h"
#include "math/NTweener.h"
#include "ui/UIImageEx.h"
#include "ui/text/NumericText.h"
#include <cmath>

COMPONENT(BattleUI::UITime)

namespace BattleUI {

void UITime::fields(engine::Fields& f) {
    f("hour_", hour_);
    f("min_", min_);
    f("sec_", sec_);
    f("seps_", seps_);
}

void UITime::setTime(int64_t seconds) {
    const auto show = [](const auto& number, int64_t value) {
        const double shown = double(std::max<int64_t>(0, value));
        if (number && number->Value() != shown) number->setValue(shown, true);
    };
    show(hour_, seconds / 3600);
    show(min_, seconds / 60); // all of them, also beside the hour
    show(sec_, seconds % 60);
}

void UITime::eachUpdate() {
    setTime(time_);
    constexpr float length = 2, rise = 0.2f, dim = 0.1f;
    const float at = std::fmod(elapsedTime_, length) / length;
    const float alpha = at < rise ? PMath::NTweener::easeOutCubic(dim, 1, at / rise)
                                  : PMath::NTweener::easeInCubic(1, dim, (at - rise) / (1 - rise));
    for (const auto& separator : seps_)
        if (separator) separator->setAlpha(alpha);
    elapsedTime_ += Common::AppTime::DeltaTime();
}

}
