/*
 * Draws the frame around an element in the editor and changes that element's scale within its
 * limits. The two buttons and the pinch both go through scale(), which limits the result, writes
 * it to the element, fits the frame with adjust() and then tells the owner through onScale_.
 * adjust() also switches off the button that has reached its limit, and eachUpdate() reads the
 * label's colour from those buttons.
 */
#include "battle/hud/editor/BuilderEditRect.h"
#include "battle/hud/editor/BuilderBody.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Graphic.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/NumericText.h"
#include <cmath>

COMPONENT(BattleUI::Builder::EditRect)

namespace BattleUI::Builder {

using engine::Vector2, engine::Vector3;

void EditRect::fields(engine::Fields& f) {
    f("insideChecker_", insideChecker_);
    f("usePinchScaling_", usePinchScaling_);
    f("frameColor_", frameColor_);
    f("frameSelColor_", frameSelColor_);
    f("frameColorTargets_", frameColorTargets_);
    f("scaleLbl_", scaleLbl_);
    f("scaleLblColor_", scaleLblColor_);
    f("scaleLblColorMax_", scaleLblColorMax_);
    f("scaleColorTargets_", scaleColorTargets_);
    f("scaleSBtn_", scaleSBtn_);
    f("scaleLBtn_", scaleLBtn_);
    f("scaleBtnStep_", scaleBtnStep_);
    f("infoRoot_", infoRoot_);
    f("btnRoot_", btnRoot_);
}

void EditRect::setup(engine::RectTransform* element, std::function<void()> onScale) {
    target_ = element;
    // May be null: both limits are then 1, so the element can't be scaled away from 1 and both
    // buttons are off.
    editParam_ = element->get<EditParam>();
    onScale_ = std::move(onScale);
    // The listeners are added here, so setup() is meant to run once for a frame; a second run
    // would add them again.
    if (scaleSBtn_) scaleSBtn_->onClick.add([this] { scale([this](float now) { return now - scaleBtnStep_; }); });
    if (scaleLBtn_) scaleLBtn_->onClick.add([this] { scale([this](float now) { return now + scaleBtnStep_; }); });
    setVis(false);
    adjust();
}

void EditRect::setVis(bool isSelected) {
    for (const auto& root : {infoRoot_, btnRoot_})
        if (root) root->object()->setActive(isSelected);
    for (const auto& graphic : frameColorTargets_)
        if (graphic) graphic->setColour(isSelected ? frameSelColor_ : frameColor_);
}

float EditRect::MinScale() const { return editParam_ ? editParam_->MinScale() : 1; }
float EditRect::MaxScale() const { return editParam_ ? editParam_->MaxScale() : 1; }

void EditRect::scale(const std::function<float(float)>& next) {
    if (!target_) return;
    // With a maximum of 3, a step of 0.1 from 2.95 gives 3.05 and is cut to 3. Both axes are
    // limited by themselves.
    const auto limited = [&](float now) { return std::max(MinScale(), std::min(next(now), MaxScale())); };
    const Vector3 now = target_->localScale();
    target_->setLocalScale({limited(now.x), limited(now.y), 1});
    adjust();
    if (onScale_) onScale_();
}

// It keeps the width of its lines, and outlines the element.
void EditRect::adjust() {
    if (!target_) return;
    const Vector3 scale = target_->localScale();
    const Vector2 size = target_->size();
    // The inverse cancels the element's own scale, and the size delta adds the growth back: an
    // element 100 wide at scale 1.5 gives a frame scale of 1/1.5 and a delta of 50. Below 1
    // nothing is added.
    transform()->setLocalScale({1 / scale.x, 1 / scale.y, 1});
    rectTransform()->setSizeDelta({size.x * std::max(0.f, scale.x - 1), size.y * std::max(0.f, scale.y - 1)});
    if (scaleSBtn_) scaleSBtn_->setInteractable(MinScale() < scale.x);
    if (scaleLBtn_) scaleLBtn_->setInteractable(scale.x < MaxScale());
}

void EditRect::pinchScaling() {
    fInput_.update(insideChecker_ && insideChecker_->IsPointerInside());
    // The factor applies to the present scale: 1.2 pinched by 1.1 becomes 1.32, before the limits.
    if (fInput_.IsLastPinched) scale([this](float now) { return now * fInput_.LastPinchedParam.scale; });
}

void EditRect::eachUpdate() {
    if (!target_) return;
    if (usePinchScaling_) pinchScaling();
    if (scaleLbl_) scaleLbl_->setValue(std::round(target_->localScale().x * 100), true);
    // Free means that both buttons exist and neither has been switched off by adjust(). A frame
    // that lacks one of them keeps the limit colour.
    const bool isFree = scaleSBtn_ && scaleSBtn_->isInteractable() && scaleLBtn_ && scaleLBtn_->isInteractable();
    for (const auto& graphic : scaleColorTargets_)
        if (graphic) graphic->setColour(isFree ? scaleLblColor_ : scaleLblColorMax_);
}

}
