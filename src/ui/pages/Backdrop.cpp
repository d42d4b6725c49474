#include "ui/pages/Backdrop.h"
#include "engine/Graphic.h"
#include "engine/Screen.h"
#include "engine/Texture.h"
#include "ui/pages/FramePages.h"

namespace Pages {

COMPONENT(Backdrop)

void Backdrop::fields(engine::Fields& f) { f("picture_", picture_); }

engine::Sprite* Backdrop::Picture() const { return picture_; }

void Backdrop::parentChanged() {
    if (auto* frame = shown_ ? nullptr : getInParent<FramePage>(true)) shown_ = frame->addPicture(picture_);
}

// The pictures are upright. A wide screen shows a strip of them, much larger: there they step back behind the page.
void Backdrop::eachUpdate() {
    auto* image = shown_ ? shown_->get<engine::Graphic>() : nullptr;
    if (!image) return;
    const bool isWide = engine::Screen::width() > engine::Screen::height();
    image->setColour(isWide ? engine::Colour(0.5f, 0.53f, 0.62f, 1) : engine::Colour::white());
}

void Backdrop::destroyed() {
    if (shown_) engine::destroyNow(shown_);
}

}
