/*
 * Switches and fills the marks that show how a text goes on; a setter does nothing where its
 * object is missing.
 */
#include "scenario/view/ProgressIcon.h"
#include "ui/UIImageEx.h"

namespace Scenario {

COMPONENT(ProgressIcon)

void NextIcons::fields(engine::Fields& f) {
    f("nextIconObj_", nextIconObj_);
    f("autoIconObj_", autoIconObj_);
    f("autoIcon_", autoIcon_);
}

void NextIcons::reset() {
    setNextIconActive(false);
    setAutoIconActive(false);
    setAutoIconProgress(0);
}

void NextIcons::setNextIconActive(bool active) {
    // An object already in the wanted state is left alone, so show() can be called repeatedly
    // without switching anything again.
    if (nextIconObj_ && nextIconObj_->isActive() != active) nextIconObj_->setActive(active);
}

void NextIcons::setAutoIconActive(bool active) {
    if (autoIconObj_ && autoIconObj_->isActive() != active) autoIconObj_->setActive(active);
}

void NextIcons::setAutoIconProgress(float rate) {
    if (autoIconObj_ && autoIcon_) autoIcon_->setFillAmount(rate);
}

}
