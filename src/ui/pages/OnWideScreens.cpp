#include "ui/pages/OnWideScreens.h"
#include "engine/Screen.h"
#include "ui/pages/PlaceImage.h"

namespace Pages {

COMPONENT(OnWideScreens)
COMPONENT(CalmPage)

constexpr float LeastAspect = 1.55f;

void OnWideScreens::fields(engine::Fields& f) {
    f("shown_", shown_);
    f("calm_", calm_);
    f("givesWay_", givesWay_);
}

void OnWideScreens::eachLateUpdate() {
    const bool isWide = float(engine::Screen::width()) >= LeastAspect * float(engine::Screen::height()) &&
                        !(givesWay_ && PlaceImage::isPeopled());
    const bool isCalm = CalmPage::isThere() && !calm_.empty();
    const auto show = [](const auto& all, bool isShown) {
        for (const auto& each : all)
            if (each && each->isActive() != isShown) each->setActive(isShown);
    };
    show(shown_, isWide && !isCalm);
    show(calm_, isWide && isCalm);
}

}
