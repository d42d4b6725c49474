#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "ui/input/FingerInput.h"
#include <functional>

namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
namespace NumericText {
class Root;
}
}
namespace engine {
class Graphic;
}

namespace BattleUI::Builder {

class EditParam;

// The frame around an element that is edited. On the selected one it has buttons that make it smaller and larger; two
// fingers do that, too.
class EditRect : public ComponentEx {
public:
    void setup(engine::RectTransform* element, std::function<void()> onScale);
    void setVis(bool isSelected);
    void adjust(); // to the element's scale
    engine::RectTransform* Target() const { return target_; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using Graphics = std::vector<engine::Ref<engine::Graphic>>;
    float MinScale() const;
    float MaxScale() const;
    void scale(const std::function<float(float)>& next);
    void pinchScaling();

    engine::Ref<UI::UIGraphicPointerInsideChecker> insideChecker_;
    bool usePinchScaling_ = false;
    engine::Colour frameColor_ = engine::Colour::white(), frameSelColor_ = engine::Colour::white();
    engine::Colour scaleLblColor_ = engine::Colour::white(), scaleLblColorMax_ = engine::Colour::white(); // at a limit
    Graphics frameColorTargets_, scaleColorTargets_;
    engine::Ref<UI::NumericText::Root> scaleLbl_; // in percent
    engine::Ref<UI::UIButtonEx> scaleSBtn_, scaleLBtn_;
    float scaleBtnStep_ = 0.1f;
    engine::Ref<engine::RectTransform> infoRoot_, btnRoot_; // of the selected one
    engine::Ref<EditParam> editParam_;
    engine::Ref<engine::RectTransform> target_;
    std::function<void()> onScale_;
    InputSystem::FingerInput fInput_{false};
};

}
