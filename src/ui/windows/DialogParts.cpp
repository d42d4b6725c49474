/*
 * Fits a dialog's title, text and buttons into a size that it works out from their content.
 * measure() fills in the texts and settles the layout with or without a title. makeButtons()
 * clones one button per entry from the templates and then has endRow() destroy those templates, so
 * one instance can make one row.
 */
#include "ui/windows/DialogParts.h"
#include "core/Diagnostics.h"
#include "engine/Object.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

namespace UI {

using engine::Vector2;

void DialogParts::fields(engine::Fields& f) {
    f("title_", title_);
    f("desc_", desc_);
    f("btnBasePositive_", btnBasePositive_);
    f("btnBaseNegative_", btnBaseNegative_);
    f("btnBaseNeutral_", btnBaseNeutral_);
    f("btnBaseCustom_", btnBaseCustom_, 3);
    f("minWindowSize_", minWindowSize_);
    f("bodyPadding_", bodyPadding_);
    f("noTitleWindowTopPadding_", noTitleWindowTopPadding_);
    f("btn2btnMargin_", btn2btnMargin_);
    f("btn2windowEdgeMargin_", btn2windowEdgeMargin_);
    f("withTitleObjList_", withTitleObjList_);
    f("noTitleObjList_", noTitleObjList_);
}

Vector2 DialogParts::measure(const std::optional<std::string>& title, const std::string& desc) {
    Vector2 size = minWindowSize_;
    if (title_) {
        title_->setText(title.value_or(""));
        size.x = std::max(size.x, title_->calcPreferredSize().x + bodyPadding_.x);
    }
    // An empty title still counts as one; only an absent title picks the other layout.
    for (auto& decoration : title ? noTitleObjList_ : withTitleObjList_) engine::destroy(decoration);
    if (!desc_) return size;

    desc_->setText(desc);
    const Vector2 wanted = desc_->calcPreferredSize();
    engine::RectTransform& rect = *desc_->rectTransform();
    // Undoes the rect's own scale: 400 wanted at scale 0.5 needs a rect of 800. The scale must not
    // be 0.
    rect.setSize({wanted.x / rect.localScale().x, wanted.y / rect.localScale().y});
    // With the default paddings, a text of 400 by 100 asks for 566 by 301; without a title 45
    // comes off the height, leaving 256.
    size = {std::max(size.x, wanted.x + bodyPadding_.x), std::max(size.y, wanted.y + bodyPadding_.y)};
    if (!title) {
        rect.setAnchoredPosition(rect.anchoredPosition() + Vector2(0, noTitleWindowTopPadding_ / 2));
        size.y -= noTitleWindowTopPadding_;
    }
    return size;
}

const engine::Ref<UIButtonEx>& DialogParts::base(ShapeType shape) const {
    switch (shape) {
    case ShapeType::Positive: return btnBasePositive_;
    case ShapeType::Negative: return btnBaseNegative_;
    case ShapeType::Neutral: return btnBaseNeutral_;
    case ShapeType::Custom1:
    case ShapeType::Custom2:
    // Custom1 to Custom3 become 0 to 2; at() throws where the list has fewer templates.
    case ShapeType::Custom3: return btnBaseCustom_.at(size_t(shape) - size_t(ShapeType::Custom1));
    }
    throw Diagnostics::SystemError();
}

float DialogParts::step() const { return btnBasePositive_->rectTransform()->size().x + btn2btnMargin_; }

// `place` counts steps from the middle: two buttons get -0.5 and 0.5, which at a step of 222 puts
// them at -111 and 111.
UIButtonEx& DialogParts::makeButton(ShapeType shape, const std::string& name, float place) {
    const auto& source = base(shape);
    auto* button = engine::instantiate(source, btnBasePositive_->transform()->parent());
    const engine::Vector3 at = source->transform()->localPosition();
    button->transform()->setLocalPosition({place * step(), at.y, at.z});
    if (auto* label = button->getInChildren<engine::Text>(true)) label->setText(name);
    return *button;
}

float DialogParts::endRow(size_t count) {
    // Worked out before the loops below, since step() needs the positive template, even for a row
    // without such a button.
    const float width = btn2windowEdgeMargin_ + float(count) * step();
    for (auto& each : {btnBasePositive_, btnBaseNegative_, btnBaseNeutral_})
        if (each) engine::destroy(each->object());
    for (auto& each : btnBaseCustom_)
        if (each) engine::destroy(each->object());
    return width;
}

}
