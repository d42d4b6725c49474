#include "battle/control/CircleHitEffectCtrl.h"
#include "battle/bullets/EffectManager.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/drawing/Renderer.h"
#include "gfx/effects/EffectBody.h"

namespace UnitCtrl {

using engine::Vector3;
using StateMachineBase::FSMBase;
using CircleCall = CircleHitEffectCtrl::CircleHitCtrlSignal;
using Signal = FSMBase::Signal;

CircleHitEffectCtrl::~CircleHitEffectCtrl() = default;

void CircleHitEffectCtrl::setup(std::vector<std::string> effects) {
    effectIds_ = std::move(effects);
    state_.transition(FSMBase::state<&CircleHitEffectCtrl::initState>(this));
}

void CircleHitEffectCtrl::effectLoadedSetup(UnitBase* parentUnit) {
    auto* effects = EffectManager::Instance();
    if (effectIds_.size() < 2 || !effects) return;
    auto make = [&](const std::string& id) -> Common::EffectBody* { // one of her own, which no pool takes back
        auto* pooled = effects->create(id, parentUnit->transform(), {0, 0, 1.3f}, {}, Vector3::one());
        if (!pooled) return nullptr;
        auto* own = pooled->cloneInstantiate();
        pooled->release();
        return own;
    };
    inEffect_ = make(effectIds_[0]);
    loopEffect_ = make(effectIds_[1]);
    if (!inEffect_ || !loopEffect_) return;
    for (auto* renderer : loopEffect_->object()->getAllInChildren<engine::Renderer>(true))
        for (const auto& material : renderer->materials()) {
            if (!material) continue;
            materials_.push_back(material);
            defaultColors_.push_back(material->colour());
        }
    state_.call(CircleCall::Complete);
}

void CircleHitEffectCtrl::playEffect(std::optional<Vector3> hitPosition) {
    if (inEffect_ && loopEffect_) state_.call(hitPosition ? CircleCall::Visible : CircleCall::Abort);
}
void CircleHitEffectCtrl::anomalyStopEffect() { state_.call(CircleCall::Abort); }

void CircleHitEffectCtrl::update() {
    if (!inEffect_ || !loopEffect_) return;
    inEffect_->update(Common::AppTime::DeltaTime());
    loopEffect_->update(Common::AppTime::DeltaTime());
    state_.update();
}

void CircleHitEffectCtrl::Dispose() {
    for (auto* effect : {&inEffect_, &loopEffect_})
        if (*effect) engine::destroy((*effect)->object());
    inEffect_ = loopEffect_ = nullptr;
    materials_.clear();
}

void CircleHitEffectCtrl::setAlpha(float ratio) {
    for (size_t i = 0; i < materials_.size(); i++)
        if (materials_[i])
            materials_[i]->setColour(defaultColors_[i].withAlpha(defaultColors_[i].a * engine::clamp01(ratio)));
}

// --- waits for a hit, opens, and stays for a moment

int CircleHitEffectCtrl::initState(int signal) {
    if (signal == CircleCall::Complete) state_.transition(FSMBase::state<&CircleHitEffectCtrl::waitState>(this));
    return 0;
}

int CircleHitEffectCtrl::waitState(int signal) {
    if (signal == Signal::ENTER) {
        inEffect_->stop();
        loopEffect_->stop();
    } else if (signal == CircleCall::Visible) {
        state_.transition(FSMBase::state<&CircleHitEffectCtrl::startState>(this));
    }
    return 0;
}

int CircleHitEffectCtrl::startState(int signal) {
    if (signal == Signal::ENTER) {
        inEffect_->play();
        loopEffect_->stop();
    } else if (signal == Signal::EXECUTE) {
        if (!inEffect_->IsAlive()) state_.call(CircleCall::EndAnimation);
    } else if (signal == CircleCall::EndAnimation) {
        state_.transition(FSMBase::state<&CircleHitEffectCtrl::loopState>(this));
    } else if (signal == CircleCall::Invisible || signal == CircleCall::Abort) {
        state_.transition(FSMBase::state<&CircleHitEffectCtrl::waitState>(this));
    }
    return 0;
}

int CircleHitEffectCtrl::loopState(int signal) {
    if (signal == Signal::ENTER) {
        timeCounter_ = VISIBLE_TIME + INVISIBLE_TIME;
        setAlpha(1);
        loopEffect_->play();
        inEffect_->stop();
    } else if (signal == Signal::EXECUTE) {
        if (timeCounter_ <= 0) {
            state_.call(CircleCall::Invisible);
            return 0;
        }
        setAlpha(timeCounter_ / INVISIBLE_TIME);
        timeCounter_ -= Common::AppTime::DeltaTime();
    } else if (signal == CircleCall::Visible) {
        timeCounter_ = VISIBLE_TIME + INVISIBLE_TIME;
    } else if (signal == CircleCall::Invisible || signal == CircleCall::Abort) {
        state_.transition(FSMBase::state<&CircleHitEffectCtrl::waitState>(this));
    }
    return 0;
}

}
