#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <optional>

namespace Common::AttrTextColor {
class AttrParam;
}
namespace UI {
class UIImageEx;
}

namespace BattleUI {

// Gives images the colour of an attribute.
class UIAttributeRoot : public engine::Component {
public:
    engine::Colour BattleTextColor() const;
    void setAttr(uint8_t attribute, std::optional<float> alpha = {});
    void setColor(engine::Colour colour);
    void setAlpha(float alpha);

    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<UI::UIImageEx>> imgs_;
    engine::Ref<Common::AttrTextColor::AttrParam> attrParam_;
    int index_ = 0;
};

}
