#include "ui/pages/Backdrop.h"
#include "engine/Texture.h"
#include "ui/pages/FramePages.h"

namespace Pages {

COMPONENT(Backdrop)

void Backdrop::fields(engine::Fields& f) { f("picture_", picture_); }

engine::Sprite* Backdrop::Picture() const { return picture_; }

void Backdrop::parentChanged() {
    if (auto* frame = shown_ ? nullptr : getInParent<FramePage>(true)) shown_ = frame->addPicture(picture_);
}
void Backdrop::destroyed() {
    if (shown_) engine::destroyNow(shown_);
}

}
