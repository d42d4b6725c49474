/*
 * Runs timed transitions by writing the progress and look of each into a material. setup() comes
 * first, since update() uses the material without a check. playFadeOut() and playFadeIn() only
 * queue a task when the current state allows it; update() begins it, advances it and sets the
 * state at its end, then moves the waiting task up.
 */
#include "ui/covers/TransitionGadget.h"
#include <algorithm>
#include <limits>

namespace UI {

using engine::Material;
using engine::Vector2;

// Begins as shown, so the first transition accepted after a setup is a fade out.
void TransitionGadget::resetMember() {
    State = TransitionState::Wait;
    material_ = nullptr;
    progress_ = 1;
    task_.reset();
    reserveTask_.reset();
}

void TransitionGadget::resetMaterial(Material& material) {
    material.setTexture("_MaskTex", nullptr);
    material.setNumber("_Progress", 1);
    material.setNumber("_Bias", 1);
    material.setColour("_FadeColor", engine::Colour::white());
    for (const char* name : {"_InvAlpha", "_InvColor", "_UVOffsetX", "_UVOffsetY"}) material.setNumber(name, 0);
    for (const char* name : {"_UVScaleX", "_UVScaleY"}) material.setNumber(name, 1);
}

Material* TransitionGadget::setup(Material* targetMaterial, bool isCloned) {
    resetMember();
    // A material that others may use is copied, so that they don't fade along.
    material_ = isCloned ? targetMaterial : new Material(*targetMaterial);
    resetMaterial(*material_);
    return material_;
}

Material* TransitionGadget::setup(engine::Shader* shader) { return setup(new Material(shader), true); }

// Maps the window to the range from 0 to 1: from 0.25 to 0.75 gives an offset of 0.25 and a scale
// of 2. The window needs an extent on both axes, as the scale divides by it.
void TransitionGadget::setWindow(Vector2 minUV, Vector2 maxUV) {
    material_->setNumber("_UVOffsetX", minUV.x);
    material_->setNumber("_UVOffsetY", minUV.y);
    material_->setNumber("_UVScaleX", 1 / (maxUV.x - minUV.x));
    material_->setNumber("_UVScaleY", 1 / (maxUV.y - minUV.y));
}

Material* TransitionGadget::setup(Material* targetMaterial, Vector2 minUV, Vector2 maxUV, bool isCloned) {
    setup(targetMaterial, isCloned);
    // After setup(), which puts offset and scale back to 0 and 1.
    setWindow(minUV, maxUV);
    return material_;
}

Material* TransitionGadget::setup(engine::Shader* shader, Vector2 minUV, Vector2 maxUV) {
    setup(shader);
    setWindow(minUV, maxUV);
    return material_;
}

// Starts from the opposite extremes so that the first point replaces both. With no points they
// stay as they are.
bool TransitionGadget::getMaxMinUV(std::span<const Vector2> uv, Vector2& minUV, Vector2& maxUV) {
    constexpr float most = std::numeric_limits<float>::max();
    minUV = {most, most};
    maxUV = {-most, -most};
    for (Vector2 each : uv) {
        minUV = {std::min(minUV.x, each.x), std::min(minUV.y, each.y)};
        maxUV = {std::max(maxUV.x, each.x), std::max(maxUV.y, each.y)};
    }
    return true;
}

bool TransitionGadget::play(bool isFadeIn, const TransitionParameter& param) {
    // One task runs and one waits; a third is refused.
    if (task_ && reserveTask_) return false;
    (task_ ? reserveTask_ : task_) = Task{isFadeIn, param};
    return true;
}

bool TransitionGadget::playFadeOut(const TransitionParameter& param) {
    return State != TransitionState::None && State != TransitionState::FadeOut && play(false, param);
}

bool TransitionGadget::playFadeIn(const TransitionParameter& param) {
    // State changes in update() alone. While a fade out runs it is FadeOut, so a fade in is
    // accepted here and waits its turn.
    return State != TransitionState::FadeIn && State != TransitionState::Wait && play(true, param);
}

void TransitionGadget::update(float deltaT) {
    if (!task_) return;
    const TransitionParameter& param = task_->param;
    // The look is written at the first step and not when queued, or a waiting task would change
    // the one that still runs.
    if (task_->elapsed < 0) {
        State = task_->isFadeIn ? TransitionState::FadeIn : TransitionState::FadeOut;
        material_->setColour("_FadeColor", param.Color);
        material_->setNumber("_InvAlpha", param.InvAlpha);
        material_->setNumber("_InvColor", param.InvColor);
        material_->setNumber("_Bias", param.Bias);
        material_->setTexture("_MaskTex", param.MaskTexture);
        task_->elapsed = 0;
    }
    task_->elapsed += deltaT;
    // A length of 0 ends within the first step. With 0.5 seconds and 0.2 elapsed the progress is
    // 0.4, which a fade out writes as 0.6.
    progress_ = param.Seconds > 0 ? std::min(task_->elapsed / param.Seconds, 1.f) : 1;
    material_->setNumber("_Progress", task_->isFadeIn ? progress_ : 1 - progress_);
    if (progress_ < 1) return;
    State = task_->isFadeIn ? TransitionState::Wait : TransitionState::None;
    // The waiting task begins with the next update. param refers into task_ and must not be used
    // after this.
    task_ = std::exchange(reserveTask_, std::nullopt);
}

}
