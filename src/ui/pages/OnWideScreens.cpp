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

bool OnWideScreens::isWide() { return float(engine::Screen::width()) >= LeastAspect * float(engine::Screen::height()); }

void OnWideScreens::eachLateUpdate() {
    const bool hasRoom = isWide() && !(givesWay_ && PlaceImage::isPeopled());
    const bool isCalm = CalmPage::isThere() && !calm_.empty();
    const auto show = [](const auto& all, bool isShown) {
        for (const auto& each : all)
            if (each && each->isActive() != isShown) each->setActive(isShown);
    };
    show(shown_, hasRoom && !isCalm);
    show(calm_, hasRoom && isCalm);
}

}
