/*
 * Collects an enemy's renderers and animates two colours on them through property blocks. flash
 * and breakdown only note a request; the next update starts it. Running animations write into a
 * binder and mark it dirty, and update then binds it to the renderers once a step.
 */
#include "battle/enemies/EnemyAmbientCtrl.h"
#include "avatar/TemplateSkinMeshs.h"
#include "core/Diagnostics.h"
#include "core/time/NormalizedTimer.h"
#include "engine/drawing/Renderer.h"

using Timer::NormalizedTimer;

EnemyAmbientCtrl::EnemyAmbientCtrl(engine::Object* enemy) {
    const auto* meshes = enemy->getInChildren<Common::Avatar::TemplateSkinMeshs>(true);
    if (meshes)
        renderers_ = meshes->getAllRenderers();
    else
        Diagnostics::Error::stop("error:" + enemy->name());
    light_.bind(renderers_);
    color_.bind(renderers_);
}

void EnemyAmbientCtrl::flash() {
    isPlay_ = true;
    isBreakdown_ = false;
}

void EnemyAmbientCtrl::breakdown(float rate, float time) {
    isPlay_ = isBreakdown_ = true;
    breakDowntime_ = time;
    // Starts where the last one was to end: after a rate of 0.5, a call with 0.2 fades from 0.5 to
    // 0.2.
    breakedownPrev_ = std::exchange(breakedownNext_, rate);
}

void EnemyAmbientCtrl::update() {
    if (isPlay_) play();
    if (std::exchange(isDirty_, false)) (isBreakdown_ ? color_ : light_).bind(renderers_);
}

void EnemyAmbientCtrl::play() {
    stop();
    if (isBreakdown_)
        running_ = NormalizedTimer::interval(breakDowntime_)
                       .subscribe([this, from = breakedownPrev_, to = breakedownNext_](float share) {
                           show(color_, from + (to - from) * share);
                       });
    else
        running_ = NormalizedTimer::pingPong(0, 0.25f).subscribe([this](float share) { show(light_, 0.75f * share); });
}

void EnemyAmbientCtrl::show(Core::Mesh::PropertyBlockBinder& binder, float value) {
    binder.ColorValue({value, value, value, 1});
    isDirty_ = true;
}

// A flash goes back to black, while a breakdown keeps the darkness it has reached.
void EnemyAmbientCtrl::stop() {
    running_ = {};
    if (!isBreakdown_) light_.ColorValue(engine::Colour::black());
    isDirty_ = true;
    isPlay_ = false;
}
