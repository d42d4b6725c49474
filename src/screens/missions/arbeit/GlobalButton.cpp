#include "screens/missions/arbeit/GlobalButton.h"
#include "app/Game.h"
#include "screens/missions/arbeit/ArbeitWindow.h"
#include "ui/UIFlipButton.h"
#include "ui/pages/StandIn.h"

namespace Common::Arbeit::GlobalButton {

COMPONENT(Body)

static const Pages::StandIn::Way way{"Side jobs", [] { Window::Body::create(Game::TexManager()); }};

void Body::fields(engine::Fields& f) { f("btn_", btn_); }

void Body::created() {
    if (!btn_) return;
    btn_->onClick.add([this] {
        if (onWindowOpen) onWindowOpen();
        Window::Body::create(Game::TexManager(), [self = engine::Ref<Body>(this)] {
            if (self && self->onWindowClose) self->onWindowClose();
        });
    });
}

bool Body::Interactable() const { return btn_ && btn_->isInteractable(); }
void Body::Interactable(bool on) {
    if (btn_) btn_->setInteractable(on);
}

}
