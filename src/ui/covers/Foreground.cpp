/*
 * Puts the scene's foreground canvas within reach of the rest of the program and keeps its
 * pictures fitted to the window. created() registers the component, hands both faders and the
 * parent of the loading effects to the code that drives them, and remembers the canvas camera.
 * Later updates refit the pictures only when the size has changed. setCameraEnable() moves the
 * canvas between its own camera and the game's widget camera.
 */
#include "ui/covers/Foreground.h"
#include "app/Game.h"
#include "core/ServiceLocator.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/Canvas.h"
#include "ui/UIImageEx.h"
#include "ui/covers/LoadingEffect.h"
#include "ui/covers/UniversalFader.h"

COMPONENT(Foreground)

void Foreground::fields(engine::Fields& f) {
    f("universalFader_", universalFader_);
    f("tips_", tips_);
    f("loadingEffectParent_", loadingEffectParent_);
    f("conceal_", conceal_);
    f("frontmostWindowRoot_", frontmostWindowRoot_);
    f("safeAreaRect_", safeAreaRect_);
}

Foreground* Foreground::Instance() { return ServiceLocator<Foreground>::InstanceOrNull(); }

void Foreground::created() {
    ServiceLocator<Foreground>::set(this);
    Common::UniversalFader::TransitionFade::Instance().setup(universalFader_);
    Common::UniversalFader::Tips::Instance().setup(tips_);
    Common::LoadingEffect::setup(loadingEffectParent_ ? loadingEffectParent_->transform() : transform());
    canvas_ = get<engine::Canvas>();
    // Kept here because setCameraEnable() replaces the camera of the canvas and needs this one to
    // go back to.
    if (canvas_) camera_ = canvas_->worldCamera();
}

// The window may get another shape at any time.
void Foreground::eachUpdate() {
    const engine::Vector2 size = rectTransform() ? rectTransform()->size() : engine::Vector2();
    if (size == coveredSize_) return;
    coveredSize_ = size;
    if (universalFader_ && universalFader_->Ctrl()) universalFader_->Ctrl()->setFullScreen();
    if (tips_ && tips_->Ctrl()) tips_->Ctrl()->setFullScreen();
}

void Foreground::destroyed() {
    // Another Foreground may have registered itself by now, and that one has to stay.
    if (Instance() == this) ServiceLocator<Foreground>::clear();
}

void Foreground::setConcealActive(bool active) {
    if (conceal_) conceal_->object()->setActive(active);
}

void Foreground::setCameraEnable(bool enable) {
    if (!camera_ || camera_->isEnabled() == enable) return;
    camera_->setEnabled(enable);
    auto game = ServiceLocator<Game>::InstanceOrNull();
    engine::Camera* ui = game ? game->UICamera() : nullptr;
    if (!ui) return;
    // With its own camera off, this canvas is drawn by the widget camera, which then needs the
    // UIForeground layer in its mask as well.
    ui->setMask(enable ? engine::Layers::mask({"UI"}) : engine::Layers::mask({"UI", "UIForeground"}));
    canvas_->setWorldCamera(enable ? camera_.get() : ui);
}
