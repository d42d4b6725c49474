/*
 * Gives the pulsing base class an alpha curve and the targets that show it; the base turns to the
 * three protected overrides for output, pulse and fade-out.
 */
#pragma once
#include "ui/lists/PulsingFrame.h"

namespace engine {
class CanvasGroup;
}
namespace UI {
class UIImageEx;
}

namespace Sub::UI {

// The bright frame around what is selected.
class SelectionFrame : public PulsingFrame {
public:
    void created() override;
    void fields(engine::Fields& f) override;

protected:
    void show(float alpha) override;
    float pulse() const override;
    float fadeOutSource() const override;

private:
    engine::Ref<engine::CanvasGroup> targetCG_;
    engine::Ref<::UI::UIImageEx> targetImg_; // either may be missing
    float alphaAnimTimeLen_ = 3;
    // Begins and ends at 1, so repeated periods join without a jump.
    engine::Curve alphaCurve_{{{0, 1}, {0.5f, 0.4f}, {1, 1}}};
};

}
