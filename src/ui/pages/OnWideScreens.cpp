/*
 * Compares the screen's shape with a least aspect at every update, so the objects follow a change
 * of size.
 */
#include "ui/pages/OnWideScreens.h"
#include "engine/machine/Screen.h"

namespace Pages {

COMPONENT(OnWideScreens)

constexpr float LeastAspect = 1.55f;

void OnWideScreens::fields(engine::Fields& f) { f("shown_", shown_); }

// At a height of 1000, a width of 1550 is just wide enough.
bool OnWideScreens::isWide() { return float(engine::Screen::width()) >= LeastAspect * float(engine::Screen::height()); }

void OnWideScreens::eachUpdate() {
    for (const auto& each : shown_)
        if (each && each->isActive() != isWide()) each->setActive(isWide());
}

}
