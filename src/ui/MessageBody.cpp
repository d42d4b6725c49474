/*
 * Restarts the message's animation on each show and switches the object off once the animator has
 * reached its end state.
 */
#include "ui/MessageBody.h"
#include "engine/Animator.h"
#include "engine/RectTransform.h"
#include "ui/UITextEx.h"

namespace Common {

void MessageBody::fields(engine::Fields& f) {
    f("label_", label_);
    f("mainAnim_", mainAnim_, "Begin > Hidden");
}

void MessageBody::show(const std::string& text) {
    label_->setText(text);
    rectTransform()->setAnchoredPosition({0, top_g()});
    object()->setActive(true);
    mainAnim_->play("Begin", 0, 0);
    // Applies "Begin" at once, so that update() doesn't meet "Hidden" from the last showing.
    mainAnim_->update(0);
}

void MessageBody::update() {
    if (Visible() && mainAnim_->current().is("Hidden")) object()->setActive(false);
}

}
