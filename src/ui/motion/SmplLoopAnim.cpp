#include "ui/motion/SmplLoopAnim.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "ui/UIImageEx.h"
#include "ui/text/UITextEx.h"
#include <cmath>

namespace Common::UI {

COMPONENT(SmplLoopAnim)

void SmplLoopAnim::fields(engine::Fields& f) {
    f("col0_", col0_);
    f("col1_", col1_);
    f("colCurve_", colCurve_);
    f("colTLen_", colTLen_);
    f("usePos_", usePos_);
    f("pos0_", pos0_);
    f("pos1_", pos1_);
    f("posCurve_", posCurve_);
    f("posTLen_", posTLen_);
    f("childs_", childs_, 0);
}

void SmplLoopAnim::created() {
    bodies_ = {object()};
    bodies_.insert(bodies_.end(), childs_.begin(), childs_.end());
}

static float shareOf(const engine::Curve& curve, float seconds) {
    const double time = engine::Time::fixedTime();
    return std::clamp(curve.evaluate(seconds > 0 ? float(std::fmod(time, seconds)) / seconds : 0), 0.f, 1.f);
}

void SmplLoopAnim::eachUpdate() {
    const engine::Colour colour = engine::lerp(col0_, col1_, shareOf(colCurve_, colTLen_));
    const engine::Vector3 place = engine::lerp(pos0_, pos1_, shareOf(posCurve_, posTLen_));
    for (const engine::Ref<engine::Object>& body : bodies_) {
        if (!body || !body->isActiveInHierarchy()) continue;
        if (auto* raw = body->get<::UI::UIRawImageEx>()) raw->setColour(colour);
        if (auto* image = body->get<::UI::UIImageEx>()) image->setColour(colour);
        if (auto* text = body->get<::UI::UITextEx>()) text->setColour(colour);
        if (usePos_) body->transform()->setLocalPosition(place);
    }
}

}
