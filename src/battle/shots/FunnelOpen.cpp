/*
 * Brings a funnel out and fades it in. The type decides how setup reads the values and how execute
 * moves it: along the launch direction, towards a place beside an anchor, or fixed to the launch
 * node. After time_ it stops moving, waits for wait_ and goes over to Chase.
 */
#include "battle/shots/FunnelOpen.h"
#include "battle/bullets/EffectManager.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

void FunnelOpen::setup(int type, const std::vector<float>& values) {
    const auto value = [&](int index, float defaultValue) {
        return FunnelCtrl::getListValue(values, index, defaultValue);
    };
    type_ = type;
    time_ = value(0, 20);
    wait_ = value(1, 0.25f);
    switch (OpenType(type)) {
    case OpenType::Unit:
        speed_ = value(2, 0.05f);
        vector_ = {value(3, 0), value(4, 0), value(5, 0)};
        return;
    case OpenType::NodeAttach: return;
    case OpenType::FixPosition:
        speed_ = value(2, 0.24f);
        lookType_ = LookType(int(value(3, 0)));
        vector_ = ctrl_.getCurrentOffsetVector();
        node_ = ctrl_.getCurrentNodeName();
        return;
    default:
        speed_ = value(2, 0.05f);
        // Read once here, so the launch must be stored before setup is called.
        vector_ = ctrl_.getLaunch().dir;
        return;
    }
}

void FunnelOpen::toLaunchNode() const {
    if (const Transform* node = ctrl_.getLaunch().node) place().setPosition(node->position());
    lookAt(currentTarget());
}

void FunnelOpen::enter() {
    FunnelBase::enter();
    ctrl_.fade(0);
    const std::string& effect = ctrl_.getParams().openEffectId;
    if (!effect.empty() && EffectManager::Instance())
        EffectManager::Instance()->playOneShot(effect, nullptr, place().position(), {}, Vector3::one());
    if (OpenType(type_) == OpenType::ShotLookAt) lookAt(currentTarget());
    // Puts it on the node at once, before the first execute.
    if (OpenType(type_) == OpenType::NodeAttach) toLaunchNode();
}

void FunnelOpen::execute() {
    if (exit_) {
        if (updateTime() >= wait_) ctrl_.transitState(FunnelCtrl::State::Chase, false);
        return;
    }
    // At sec_ 5 of 20 the alpha is 0.25. With no time_ it stays at the 0 from enter until exit
    // shows it.
    if (time_ > 0) ctrl_.fade(sec_ / time_);
    const float ratio = Common::AppTime::DeltaRatio();
    const engine::Vector3 position = place().position();
    switch (OpenType(type_)) {
    case OpenType::Unit:
        // Covers a share of the remaining way, 5% at speed 0.05 and ratio 1, so it slows down as
        // it comes near.
        place().setPosition(lerp(position, fixedPoint(anchorNode(""), vector_), speed_ * ratio));
        break;
    case OpenType::NodeAttach: toLaunchNode(); break;
    case OpenType::FixPosition: {
        const Transform& anchor = anchorNode(node_);
        place().setPosition(lerp(position, fixedPoint(anchor, vector_), speed_ * ratio));
        orient(lookType_, anchor);
        break;
    }
    // Turns to the target but still moves along vector_, so looking doesn't bend its way.
    case OpenType::ShotLookAt: lookAt(currentTarget()); [[fallthrough]];
    default: place().setPosition(position + vector_ * (speed_ * ratio));
    }
    if (updateTime() >= time_) toExit();
}

// Makes it fully visible even if the phase is left before the fade is done.
void FunnelOpen::exit() { ctrl_.fade(1); }
