/*
 * Shows and hides two covers, an animated icon and an image that fades; a change of their flags
 * takes effect only when update is called.
 */
#include "screens/gacha/movie/LoadingIcon.h"
#include "engine/animation/Animator.h"
#include "ui/UIImageEx.h"

namespace Pages::Frame::GachaTop::SubPages::Movie::LoadingIcon {

COMPONENT(Body)
COMPONENT(Handler)
COMPONENT(Fader)

void Body::fields(engine::Fields& f) { f("mainAnim_", mainAnim_, "Panel"); }
void Body::update() { mainAnim_->setFlag("Visible", visible); }

void Handler::fields(engine::Fields& f) { f("template_", template_); }

std::function<void()> Handler::show() {
    // The icon is made at the first call and reused, so each function handed out hides the same
    // one.
    if (!body_) {
        body_ = engine::instantiate(template_.get(), transform());
        body_->object()->setActive(true);
    }
    body_->visible = true;
    return [body = body_] {
        if (body) body->visible = false;
    };
}

void Handler::update() {
    if (body_) body_->update();
}

void Fader::fields(engine::Fields& f) {
    f("img_", img_);
    f("blockRaycast", blockRaycast);
}

void Fader::update(float dt) {
    constexpr float FadeTime = 0.25f;
    // With dt 0.05 alpha moves by 0.2 a call, five calls for a full fade. The clamp ends on
    // exactly 0 or 1, which IsRunning relies on.
    alpha_ = std::clamp(alpha_ + (visible ? dt : -dt) / FadeTime, 0.f, 1.f);
    img_->object()->setActive(alpha_ > 0.01f);
    img_->setColour({1, 1, 1, alpha_});
    img_->setForceCutoffRaycast(!blockRaycast);
}

}
