#include "ui/windows/MessageBody.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "ui/text/UITextEx.h"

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
    mainAnim_->update(0);
}

// A page, a window or a story can come while it is there, and has its buttons elsewhere.
void MessageBody::update() {
    if (!Visible()) return;
    constexpr float speed = 400; // a second
    const float y = rectTransform()->anchoredPosition().y;
    rectTransform()->setAnchoredPosition({0, engine::moveTowards(y, top_g(), speed * engine::Time::unscaledDelta())});
    if (mainAnim_->current().is("Hidden")) object()->setActive(false);
}

}
