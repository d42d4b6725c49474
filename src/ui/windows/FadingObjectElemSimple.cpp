/*
 * Keeps the colours that images and texts had at the first setup and tints from those, so that
 * tints don't pile up.
 */
#include "ui/windows/FadingObjectElemSimple.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"

namespace Sub::UI::SimpleWindow {

COMPONENT(FadingObjectElemSimple)

FadingObjectElemSimple* FadingObjectElemSimple::make(engine::Object* attachTarget) {
    auto* made = attachTarget->add<FadingObjectElemSimple>();
    made->setup();
    return made;
}

void FadingObjectElemSimple::setup() {
    // Runs once, from whichever comes first of make(), started() and setColor(); graphics added
    // later stay untinted.
    if (std::exchange(initialized_, true)) return;
    for (auto* each : object()->getAllInChildren<engine::Image>(true)) elements_.push_back({each, each->colour()});
    for (auto* each : object()->getAllInChildren<engine::Text>(true)) elements_.push_back({each, each->colour()});
}

void FadingObjectElemSimple::setColor(engine::Colour value) {
    setup();
    // A channel of 0.5 times 0.5 gives 0.25, and a later factor of 1 brings 0.5 back.
    for (const ElementInfo& each : elements_)
        if (each.tgt_) each.tgt_->setColour(each.defCol_ * value);
}

}
