/*
 * Freezes a camera's picture and blurs it on the widgets that asked for it. A Body asks when it is
 * switched on and stays transparent meanwhile; the Capturer then runs for one picture, hands it to
 * the waiting bodies and switches itself off. A Body copies the picture into two textures of its
 * own and, in later frames, blurs from one into the other.
 */
#include "ui/Capturer.h"
#include "core/Diagnostics.h"
#include "engine/machine/Screen.h"

COMPONENT(Common::Fx::Capturer)
COMPONENT(Common::Fx::Body)

namespace Common::Fx {

using engine::Paint;

static engine::Ref<Capturer> instance_g;

Capturer* Capturer::Instance() { return instance_g; }

void Capturer::fields(engine::Fields& f) {
    f("blurShader_", blurShader_);
    f("bodyShader_", bodyShader_);
}

void Capturer::created() {
    if (instance_g) Diagnostics::Error::warn("");
    instance_g = this;
    bodyMat_ = new engine::Material(bodyShader_);
    blurMat_ = new engine::Material(blurShader_);
    setEnabled(false);
}

void Capturer::destroyed() {
    if (instance_g == this) instance_g = nullptr; // a newer one may have taken over
}

void Capturer::capture(Body* body) {
    // A body that is switched off and on again before the picture comes is still queued once;
    // onCaptured() stops at a second picture.
    if (std::ranges::none_of(bodies_, [&](const auto& waiting) { return waiting == body; })) bodies_.emplace_back(body);
    setEnabled(true);
    setCameraOn(true);
}

void Capturer::setCameraOn(bool on) {
    if (auto* camera = get<engine::Camera>()) camera->setEnabled(on);
}

void Capturer::filter(engine::RenderTexture& source, engine::RenderTexture* destination) {
    // The list is emptied before the bodies are served, so a request is met once.
    for (const auto& body : std::exchange(bodies_, {}))
        if (body) body->onCaptured(source, *bodyMat_, blurMat_);
    Paint::copy(&source, destination);
    setEnabled(false);
}

void Body::enabled() {
    ::UI::UIRawImageEx::enabled();
    setAlpha(0); // until it has something to show
    frameCnt_ = 0;
    if (Capturer::Instance()) Capturer::Instance()->capture(this);
}

void Body::disabled() {
    ::UI::UIRawImageEx::disabled();
    if (!tex_[0]) return;
    setMaterial(nullptr);
    bodyMat_ = nullptr;
    for (auto& texture : tex_) texture = nullptr;
}

void Body::onCaptured(engine::Texture& src, const engine::Material& bodyMat, engine::Material* blurMat) {
    if (tex_[0]) return Diagnostics::Error::stop("");
    if (!object()->isActive()) return;
    blurMat_ = blurMat;
    for (auto& texture : tex_) texture = new engine::RenderTexture(src.width(), src.height());
    Paint::copy(&src, tex_[0]);
    texIdx_ = 0;
    screen_ = engine::Screen::size();
    // A copy for this body alone, because its main texture changes with each blur pass.
    bodyMat_ = new engine::Material(bodyMat);
    bodyMat_->setMainTexture(tex_[0]);
    setAlpha(1);
    setMaterial(bodyMat_);
    markAll();
}

void Body::eachUpdate() {
    if (!tex_[0]) return;
    if (screen_ != engine::Screen::size()) { // it would be stretched
        // Switching off drops the textures, and switching on asks for a picture in the new size.
        setEnabled(false);
        setEnabled(true);
        return;
    }
    frameCnt_ = std::min(frameCnt_ + 1, MAX_BLUR_CNT);
    // Blurs at the even counts from 2 to 88, which makes 44 passes; at 90 the count stays and the
    // picture rests.
    if (frameCnt_ == MAX_BLUR_CNT || frameCnt_ % 2 == 1) return;
    const int next = 1 - texIdx_;
    if (blurMat_) {
        static const engine::Property power{"_Power"};
        // Falls from about 9.8 at count 2 to about 0.2 at count 88.
        blurMat_->setNumber(power, (1 - float(frameCnt_) / float(MAX_BLUR_CNT)) * 10);
        Paint::copy(tex_[texIdx_], tex_[next], *blurMat_);
    } else {
        Paint::copy(tex_[texIdx_], tex_[next]);
    }
    texIdx_ = next;
    bodyMat_->setMainTexture(tex_[next]);
    markMaterial();
}

}
