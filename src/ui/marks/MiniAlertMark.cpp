/*
 * Shows one of four marks, chosen by the mode, for as long as an amount is not zero. Handler makes
 * the Body from its prefab and passes updates on; whoever uses it sets the amount on the Body, and
 * the next update brings the mark in line with it.
 */
#include "ui/marks/MiniAlertMark.h"
#include "ui/marks/HandlerBody.h"
#include "ui/text/NumericText.h"

namespace Common::MiniAlertMark {

COMPONENT(Body)
COMPONENT(Handler)

void Body::AlertMark::fields(engine::Fields& f) {
    f("root", root);
    f("multiRoot", multiRoot);
    f("maxRoot", maxRoot);
    f("multiLbl", multiLbl);
}

void Body::fields(engine::Fields& f) {
    f("alertMark_", alertMark_);
    f("newMark_", newMark_);
    f("warnMark_", warnMark_);
    f("exclaMark_", exclaMark_);
}

static void show(const engine::Ref<engine::Object>& mark, bool isShown) {
    if (mark) mark->setActive(isShown);
}

void Body::hideAll() {
    for (const auto& mark : {alertMark_.root, newMark_, warnMark_, exclaMark_}) show(mark, false);
}

void Body::setup(Mode mode) {
    mode_ = mode;
    // An update shows the mark of its own mode but hides no other, so those the prefab left on
    // must go here.
    hideAll();
}

void Body::update(float) {
    if (amount == 0) return hideAll();
    switch (mode_) {
    case Mode::AlertMark:
        show(alertMark_.root, true);
        // 99 still appears as a number; from 100 on maxRoot takes its place.
        show(alertMark_.multiRoot, amount < 100);
        show(alertMark_.maxRoot, amount > 99);
        if (alertMark_.multiLbl) alertMark_.multiLbl->setValue(amount, true);
        break;
    case Mode::NewMark: show(newMark_, true); break;
    case Mode::WarnMark: show(warnMark_, true); break;
    case Mode::ExclaMark: show(exclaMark_, true); break;
    default: Diagnostics::Error::warn("");
    }
}

void Handler::fields(engine::Fields& f) { f("prefab_", prefab_); }

void Handler::setup(MiniAlertMark::Body::Mode mode) {
    Body = makeBody(*this, prefab_);
    if (Body) Body->setup(mode);
}

}
