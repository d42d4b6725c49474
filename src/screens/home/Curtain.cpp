#include "screens/home/Curtain.h"
#include "assets/Loader.h"
#include "engine/Subscription.h"
#include "engine/animation/Animator.h"

namespace Pages::Frame::HomeTop {

using IO::Loader;

COMPONENT(Curtain)
COMPONENT(LoadingIcon::Body)
COMPONENT(LoadingIcon::Handler)

void Curtain::fields(engine::Fields& f) {
    Handler::fields(f);
    f("loadingTemplate_", loadingTemplate_);
}

void Curtain::created() {
    Handler::created();
    if (!loadingTemplate_) return;
    loadingObj_ = engine::instantiate(loadingTemplate_.get(), transform());
    loadingObj_->setActive(true);
}

void Curtain::started() { Loader::LoadingPriority(Loader::LoadingPriorityType::Midlle); }

void Curtain::eachUpdate() {
    Handler::eachUpdate();
    if (visible || !loadingObj_) return;
    engine::destroy(loadingObj_);
    loadingObj_ = nullptr;
    Loader::LoadingPriority(Loader::LoadingPriorityType::Low);
}

namespace LoadingIcon {

void Body::fields(engine::Fields& f) { f("mainAnim_", mainAnim_, "Panel"); }
void Body::update() {
    if (mainAnim_) mainAnim_->setFlag("Visible", visible);
}

engine::Subscription Handler::show() {
    if (!body_) {
        body_ = engine::instantiate(bodyTemplate_, transform());
        body_->object()->setActive(true);
    }
    body_->visible = true;
    return engine::Subscription::onDispose([body = body_] {
        if (body) body->visible = false;
    });
}

}

}
