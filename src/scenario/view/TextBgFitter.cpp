/*
 * Sizes a picture to its text plus a margin, then places the text within it.
 */
#include "scenario/view/TextBgFitter.h"
#include "ui/UIImageEx.h"
#include "ui/text/UITextEx.h"

namespace Scenario {

COMPONENT(TextBgFitter)

void TextBgFitter::fields(engine::Fields& f) {
    f("uiText_", uiText_);
    f("pivot_", pivot_);
    f("margin_", margin_);
    f("minMargin_", minMargin_);
    f("fitX_", fitX_);
    f("fitY_", fitY_);
}

void TextBgFitter::fit() {
    if (!uiText_) return;
    // An axis that isn't fitted keeps the picture's native size, so this must come before the size
    // is read.
    if (auto* image = get<UI::UIImageEx>()) image->setNativeSize();
    const engine::Vector2 wanted = uiText_->calcPreferredSize(), own = rectTransform()->size();
    const engine::Vector2 size{std::max(fitX_ ? wanted.x + margin_.x : own.x, minMargin_.x),
                               std::max(fitY_ ? wanted.y + margin_.y : own.y, minMargin_.y)};
    rectTransform()->setSize(size);
    // With a width of 200, a text of 140 and a pivot of 0.5, the text starts at 30. Y is negated
    // because it grows upwards.
    uiText_->rectTransform()->setAnchoredPosition({(size.x - wanted.x) * pivot_.x, -(size.y - wanted.y) * pivot_.y});
}

}
