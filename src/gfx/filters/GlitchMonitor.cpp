/*
 * Distorts a camera's picture with one of two shaders, and drives such cameras in two ways: as
 * short fading bursts that alternate between both looks, and as overlays that animators show or
 * hide. In each case a handler makes a body from its template, turns off the body's own stepping,
 * then copies its settings down and steps it every frame. A burst's body writes new values into
 * the filter before the picture is drawn with them, while an overlay's body sets flags on its
 * animators.
 */
#include "gfx/filters/GlitchMonitor.h"
#include "assets/SceneResources.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"
#include "engine/animation/Animator.h"

COMPONENT(Common::Fx::GlitchMonitor::PostFxCntrl)
COMPONENT(Common::Fx::GlitchMonitor::OneShot::Body)
COMPONENT(Common::Fx::GlitchMonitor::OneShot::Handler)
COMPONENT(Common::Fx::GlitchMonitor::FadeIO::Body)
COMPONENT(Common::Fx::GlitchMonitor::FadeIO::Handler)

namespace Common::Fx::GlitchMonitor {

using engine::Random;

void PostFxCntrl::fields(engine::Fields& f) {
    f("crtShader_", crtShader_);
    f("glitchShader_", glitchShader_);
    f("glitchTex_", glitchTex_);
    f("rot90CrtDir_", rot90CrtDir_);
    f("mode", mode);
    f("glitchPow", glitchPow);
    f("glitchScale", glitchScale);
    f("glitchColPow", glitchColPow);
    f("dotNoisePow", dotNoisePow);
    f("noiseX", noiseX);
    f("rgbNoise", rgbNoise);
    f("offset", offset);
    f("scanLineTail", scanLineTail);
    f("scanLineSpeed", scanLineSpeed);
    f("rgbBlockRate", rgbBlockRate);
    f("rgbBlockOfs", rgbBlockOfs);
    f.operation<&PostFxCntrl::setMode2Glitch>("setMode2Glitch", this);
    f.operation<&PostFxCntrl::setMode2CRT>("setMode2CRT", this);
}

void PostFxCntrl::filter(engine::RenderTexture& source, engine::RenderTexture* destination) {
    // A missing crtShader_ stands for both: the two are looked up together, which replaces
    // glitchShader_ as well.
    if (!crtShader_) {
        crtShader_ = SceneResources::findShader("Hvc/Page/Frame/HomeTop/CrtFx");
        glitchShader_ = SceneResources::findShader("Hvc/Common/UIGlitchFx");
    }
    const bool isCRT = mode == Mode::CRT;
    engine::Shader* shader = isCRT ? crtShader_ : glitchShader_;
    // Has to be read before the shader is switched below, as the difference is gone afterwards.
    // The keyword and the noise texture are set just in this case; the numbers are set for every
    // picture.
    const bool isNew = !material_ || material_->shader() != shader;
    if (material_ && shader) material_->setShader(shader); // bursts change it every frame
    if (!check(material_, shader)) return engine::Paint::copy(&source, destination);

    if (isCRT) {
        static const engine::Property noiseXId{"_NoiseX"}, offsetId{"_Offset"}, rgbNoiseId{"_RGBNoise"},
            tail{"_ScanLineTail"}, speed{"_ScanLineSpeed"}, blockRate{"_RGBBlockRate"}, blockOfs{"_RGBBlockOfs"};
        if (isNew) material_->setKeyword("_USE_90ROTATED_CRT_ON", rot90CrtDir_);
        material_->setNumber(noiseXId, noiseX);
        material_->setVector(offsetId, {offset.x, offset.y, 0, 0});
        material_->setNumber(rgbNoiseId, rgbNoise);
        material_->setNumber(tail, scanLineTail);
        material_->setNumber(speed, scanLineSpeed);
        material_->setNumber(blockRate, rgbBlockRate);
        material_->setNumber(blockOfs, rgbBlockOfs);
    } else {
        static const engine::Property tex{"_GlitchTex"}, texST{"_GlitchTexST"}, powerX{"_PowerGX"}, powerY{"_PowerGY"},
            colour{"_PowerC"}, dots{"_PowerDN"};
        if (isNew) material_->setTexture(tex, glitchTex_);
        // Shifts the noise texture by up to half its size each way, anew for every picture, so
        // that the blocks don't stand still.
        const float u = Random::range(-0.5f, 0.5f);
        const float v = Random::range(-0.5f, 0.5f);
        material_->setVector(texST, {glitchScale.x, glitchScale.y, u, v});
        material_->setNumber(powerX, glitchPow);
        material_->setNumber(powerY, glitchPow);
        material_->setNumber(colour, glitchColPow);
        material_->setNumber(dots, dotNoisePow);
    }
    engine::Paint::copy(&source, destination, *material_);
}

// --- bursts

namespace OneShot {

void Body::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("fxCtrl_", fxCtrl_);
    f("autoUpdate_", autoUpdate_);
    f("camDepth", camDepth);
}

void Body::shot(float pow) {
    noisePow_ = pow;
    animTCnt_ = 0;
    animTCntMax_ = 0.05f + 0.25f * engine::clamp01(pow);
}

// Steps itself only where no handler does, or the time would be counted twice.
void Body::eachUpdate() {
    if (autoUpdate_) update(Timer::Statics::fixedDeltaT(2, false));
}

void Body::update(float dt) {
    camera_->setDepth(float(camDepth));
    animTCnt_ += dt;
    // Before the first shot the length is 0, so this is true at once: the camera stays off, and
    // the division below isn't reached.
    const bool isOver = animTCnt_ >= animTCntMax_;
    camera_->setEnabled(!isOver);
    if (isOver) return;
    // Falls in a straight line to 0. A shot of 0.8 lasts 0.25 seconds; after 0.1 of them the
    // strength is 0.8 * (1 - 0.4) = 0.48.
    const float pow = noisePow_ * (1 - animTCnt_ / animTCntMax_);
    if (animFCnt_++ % 2)
        showCRT(pow);
    else
        showGlitch(pow);
}

// Turns 0 into -1 and 1 into 1.
int Body::randSign() { return Random::range(0, 2) * 2 - 1; }

// Sets two values and leaves the filter's other CRT settings as they are. A strength of 0.5 gives
// 0.009 and 0.165.
void Body::showCRT(float pow) {
    fxCtrl_->mode = PostFxCntrl::Mode::CRT;
    fxCtrl_->noiseX = pow * 0.018f;
    fxCtrl_->rgbNoise = pow * 0.33f;
}

// The sign is drawn anew each time, so the blocks jump to either side. The colour's sign varies
// only above 0.3: a strength of 0.5 gives plus or minus 0.0075, but 0.2 gives plain 0.003.
void Body::showGlitch(float pow) {
    fxCtrl_->mode = PostFxCntrl::Mode::Glitch;
    fxCtrl_->glitchPow = pow * 0.16f * float(randSign());
    fxCtrl_->glitchScale.x = Random::range(0.05f, 0.2f);
    fxCtrl_->glitchScale.y = Random::range(0.1f, 0.5f);
    fxCtrl_->glitchColPow = pow * 0.015f * (pow > 0.3f ? float(randSign()) : 1);
    fxCtrl_->dotNoisePow = pow * 0.07f;
}

void Handler::created() {
    make();
    body_->camDepth = camDepth;
}

void Handler::shot(float pow) {
    if (body_) body_->shot(pow);
}

void Handler::eachUpdate() {
    if (!body_) return;
    body_->camDepth = camDepth;
    body_->update(Timer::Statics::unscaledFixedDeltaT(2, false)); // as fast in slow motion and pauses
}

}

// --- overlays

namespace FadeIO {

void Body::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("mainAnim_", mainAnim_, "Visible");
    f("camAnim_", camAnim_, "Visible");
    f("autoUpdate_", autoUpdate_);
    f("visible", visible);
    f("camDepth", camDepth);
    f.operation<&Body::animEventShowCoreCam>("animEventShowCoreCam", this);
    f.operation<&Body::animEventHideCoreCam>("animEventHideCoreCam", this);
}

void Body::eachUpdate() {
    if (autoUpdate_) update();
}

// Leaves camAnim_ alone: its flag is changed by the two animEvent methods below, so the camera's
// animation can follow at another moment than the main one.
void Body::update() {
    camera_->setDepth(float(camDepth));
    mainAnim_->setFlag("Visible", visible);
}

void Body::animEventShowCoreCam() { camAnim_->setFlag("Visible", true); }
void Body::animEventHideCoreCam() { camAnim_->setFlag("Visible", false); }

void Handler::fields(engine::Fields& f) {
    HandlerOf::fields(f);
    f("visible", visible);
}

// Hands both values over at once, or the body would keep those of its template until the first
// step.
void Handler::created() {
    make();
    body_->visible = visible;
    body_->camDepth = camDepth;
}

// Writes over the body's own values every frame, so a change has to be made on the handler to
// last.
void Handler::eachUpdate() {
    if (!body_) return;
    body_->visible = visible;
    body_->camDepth = camDepth;
    body_->update();
}

}

}
