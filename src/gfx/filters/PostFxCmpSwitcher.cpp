/*
 * Switches components and objects on or off by whether the graphics setting's fillterRate lies in
 * the range of each. It does so when enabled and whenever the subscribed setting delivers a rate;
 * with isAnimatedOverride_ it also switches off, late in every frame, what lies outside its range.
 * A separate small component hands a texture to a PostFxLUT once, at its start.
 */
#include "gfx/filters/PostFxCmpSwitcher.h"
#include "app/GraphicsSettingRegister.h"
#include "core/Singleton.h"
#include "gfx/filters/PostFxLUT.h"

COMPONENT(Common::PostFxCmpSwitcher)
COMPONENT(Common::Fx::LutTexDirtyLoader)

namespace Common {

namespace {
float allowed() { return Singleton<Config::GraphicsSettingRegister>::Instance()->Setting().fillterRate; }
}

void PostFxCmpSwitcher::TargetInfo::fields(engine::Fields& f) {
    f("targetType", targetType);
    f("targetComponent", targetComponent);
    f("targetSceneObject", targetSceneObject);
    f("minQualityRate", minQualityRate);
    f("maxQualityRate", maxQualityRate);
}

// A missing target counts as off, so the override passes over it.
bool PostFxCmpSwitcher::TargetInfo::isOn() const {
    return targetType == TargetType::Component ? targetComponent && targetComponent->isEnabled()
                                               : targetSceneObject && targetSceneObject->isActive();
}

void PostFxCmpSwitcher::TargetInfo::set(bool on) {
    if (targetType == TargetType::Component && targetComponent) targetComponent->setEnabled(on);
    if (targetType == TargetType::SceneObject && targetSceneObject) targetSceneObject->setActive(on);
}

void PostFxCmpSwitcher::fields(engine::Fields& f) {
    f("targets_", targets_);
    f("isAnimatedOverride_", isAnimatedOverride_);
}

void PostFxCmpSwitcher::applyAll() { setFillterRate(allowed()); }

void PostFxCmpSwitcher::setFillterRate(float fr) {
    // The upper end is excluded, so adjoining ranges don't overlap: at a rate of 2, a target from
    // 1 to 2 goes off and one from 2 to 3 goes on.
    for (TargetInfo& target : targets_) target.set(fr >= target.minQualityRate && fr < target.maxQualityRate);
}

void PostFxCmpSwitcher::setFillterRateAnimatedOverride(float fr) {
    // Looks at those that are on and leaves the rest, so what an animation has hidden stays
    // hidden.
    for (TargetInfo& target : targets_)
        if (target.isOn() && !(fr >= target.minQualityRate && fr < target.maxQualityRate)) target.set(false);
}

void PostFxCmpSwitcher::started() {
    Singleton<Config::GraphicsSettingRegister>::Instance()
        ->SettingAsObservable()
        .map([](const auto& setting) { return setting.fillterRate; })
        .bindTo(*this)
        .subscribe([this](float rate) { setFillterRate(rate); });
}

void PostFxCmpSwitcher::eachLateUpdate() {
    if (isAnimatedOverride_) setFillterRateAnimatedOverride(allowed());
}

}

namespace Common::Fx {

void LutTexDirtyLoader::fields(engine::Fields& f) {
    f("tex_", tex_);
    f("fx_", fx_);
}

void LutTexDirtyLoader::started() {
    if (fx_) fx_->lutTexture = tex_;
}

}
