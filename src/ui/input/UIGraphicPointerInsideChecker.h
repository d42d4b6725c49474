#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/PointerEvent.h"

namespace UI {

// Tells whether the pointer presses on this rectangle now, or did in the last frames. Gestures ask it for their area.
class UIGraphicPointerInsideChecker : public ComponentEx,
                                      public engine::PointerEnterHandler,
                                      public engine::PointerExitHandler {
public:
    static constexpr int UpdateOrder = -100; // before the widgets that ask

    bool IsPointerInside() const { return isActiveAndEnabled() && isPointerInside_[0]; }
    bool IsPointerInsideLast() const;
    engine::Vector2 LastPointerPos;
    void forceBlind4BugUI(int frames); // ignores enters for so long

    void pointerEnter(engine::PointerEvent& event) override;
    void pointerExit(engine::PointerEvent& event) override;
    void eachUpdate() override;
    void disabled() override;

private:
    bool isPointerInside_[3] = {}; // now, in the last frame, in the one before
    bool wasInside_ = false;       // at the end of the last update: an exit comes before this frame's
    int forceBlind4BugUIFrameLength_ = 0;
};

// Catches what would be pressed below it, and draws nothing.
class UIGraphicHiddenCollider : public engine::Graphic {
public:
    static UIGraphicHiddenCollider* create(engine::RectTransform* parent); // over the whole parent
    static void ensure(engine::Object& object); // adds one where no graphic of the object takes hits

protected:
    void updateGeometry() override {}
    void updateMaterial() override {}
};

}
