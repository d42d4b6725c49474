#include "battle/hud/UIAttributeRoot.h"
#include "core/Attribute.h"
#include "ui/UIImageEx.h"
#include "ui/marks/Attributes.h"

COMPONENT(BattleUI::UIAttributeRoot)

namespace BattleUI {

using engine::Colour;

void UIAttributeRoot::fields(engine::Fields& f) {
    f("imgs_", imgs_);
    f("attrParam_", attrParam_);
}

Colour UIAttributeRoot::BattleTextColor() const {
    return attrParam_ ? attrParam_->getBattleTextColor(index_) : Colour::white();
}

void UIAttributeRoot::setAttr(uint8_t attribute, std::optional<float> alpha) {
    if (imgs_.empty() || !attrParam_) return;
    index_ = Common::Attribute::getAttributeBase_0(attribute);
    const Colour colour = attrParam_->getTextColor(index_);
    setColor(colour.withAlpha(alpha.value_or(colour.a)));
}

void UIAttributeRoot::setColor(Colour colour) {
    for (const auto& image : imgs_)
        if (image) image->setColour(colour);
}

void UIAttributeRoot::setAlpha(float alpha) {
    if (attrParam_) setColor(attrParam_->getTextColor(index_).withAlpha(alpha));
}

}
