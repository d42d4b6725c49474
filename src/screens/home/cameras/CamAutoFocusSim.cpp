/*
 * Turns the zooming of the home stage's camera into one number, how far the picture is out of
 * focus, and reads the blur, the vignette, its chromatic aberration and the volume and pitch of a
 * sound from curves over it. setup hands over the player through which update looks up the camera
 * each time, so a change of camera is noticed there. While forceStop is set, update does no more
 * than silence the sound.
 */
#include "screens/home/cameras/CamAutoFocusSim.h"
#include "app/Configs.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ImageFilter.h"
#include "math/Statics.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "sound/CorePlayerAdx.h"
#include <cmath>

namespace Pages::Frame::HomeTop {

COMPONENT(CamAutoFocusSim)

void CamAutoFocusSim::fields(engine::Fields& f) {
    f("vignetteFx_", vignetteFx_);
    f("blurFx_", blurFx_);
    f("focusHL_", focusHL_);
    f("blurCurve_", blurCurve_);
    f("vgntCurve_", vgntCurve_);
    f("caCurve_", caCurve_);
    f("minBlur_", minBlur_);
    f("blrDwnSmplMin_", blrDwnSmplMin_);
    f("fadeInTLen_", fadeInTLen_);
    f("fadeInCurve_", fadeInCurve_);
    f("focusSe_", focusSe_);
    f("fcsSeVCurve_", fcsSeVCurve_);
    f("fcsSePCurve_", fcsSePCurve_);
    f("forceStop", forceStop);
}

void CamAutoFocusSim::setup(Scenario::ScenarioPlayerHome* homePlayer) { homePlayer_ = homePlayer; }

void CamAutoFocusSim::update(float dt) {
    if (forceStop) return setVolume(0);
    const auto* stage = homePlayer_ ? homePlayer_->TheaterStage() : nullptr;
    const auto* control = stage ? stage->cameraCtrl() : nullptr;
    engine::Camera* camera = control ? control->Camera() : nullptr;
    if (!camera) return;
    const float fov = camera->fieldOfView();
    // lastFov_ starts at the new camera's own field of view, so switching cameras brings a fade-in
    // and does not count as a sudden zoom.
    if (camera_ != camera) {
        camera_ = camera;
        fadeInTimeCnt_ = 0;
        lastFov_ = fov;
        beginSound();
    }
    fadeInTimeCnt_ += dt;
    // With fadeInTLen_ at 0 the comparison fails, so nothing is divided by zero.
    const float fadeIn = fadeInTimeCnt_ < fadeInTLen_ ? fadeInCurve_.evaluate(fadeInTimeCnt_ / fadeInTLen_) : 0;
    // lastFov_ trails behind the real value and catches up once the zoom stops. If it is still 40
    // when fov is 20, the logarithm gives about 0.3; when both are equal it gives 0.
    lastFov_ = fov + (lastFov_ - fov) * PMath::Statics::calcRateByHalfLife(focusHL_, dt);
    const float blurred = fadeIn + std::clamp(std::log10(lastFov_ / fov), -1.f, 1.f); // below 0 while it zooms out

    if (blurFx_) {
        const float size = blurCurve_.evaluate(blurred);
        blurFx_->setEnabled(size >= minBlur_);
        if (size >= minBlur_) {
            blurFx_->downsample = size > blrDwnSmplMin_ ? 1 : 0;
            blurFx_->size = size;
        }
    }
    if (vignetteFx_) {
        vignetteFx_->intensity = vgntCurve_.evaluate(blurred);
        vignetteFx_->chromaticAberration = caCurve_.evaluate(blurred);
    }
    setVolume(fcsSeVCurve_.evaluate(blurred));
    if (auto* held = source()) held->AtomSource->pitch = fcsSePCurve_.evaluate(blurred);
}

// --- its sound: one that goes on, and is heard while the lens moves

static Sound::CorePlayerAdx* player() { return dynamic_cast<Sound::CorePlayerAdx*>(Configs::SoundCorePlayer().get()); }

Sound::AtomSourceHolder* CamAutoFocusSim::source() const {
    return focusSE_ >= 0 && player() ? player()->getAtomSourceHolder(focusSE_) : nullptr;
}

void CamAutoFocusSim::beginSound() {
    // A sound that still has its source goes on for the next camera; otherwise each change would
    // start another one on top of it.
    if (source() || focusSe_.empty() || !player()) return;
    focusSE_ = player()->playSE(focusSe_);
    setVolume(0);
}

void CamAutoFocusSim::setVolume(float volume) {
    if (source()) player()->setSeVolume(focusSE_, volume);
}

// disabled only turns the volume down, so the sound has to be stopped here.
void CamAutoFocusSim::destroyed() {
    if (source()) player()->stopSE(focusSE_);
}

}
