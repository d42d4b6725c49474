/*
 * Declares a common interface for tinting a group of graphics, and a version that works by
 * multiplying their remembered colours.
 */
#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Graphic.h"

namespace Sub::UI::SimpleWindow {

class FadingObjectElemBase : public ComponentEx {
public:
    virtual void setColor(engine::Colour value) = 0;
};

// Tints all images and texts from its object on by a common factor.
class FadingObjectElemSimple : public FadingObjectElemBase {
public:
    static FadingObjectElemSimple* make(engine::Object* attachTarget);
    void setColor(engine::Colour value) override;
    void started() override { setup(); }

private:
    struct ElementInfo {
        engine::Ref<engine::Graphic> tgt_;
        // As found at setup, before any tint; setColor() reads it but doesn't change it.
        engine::Colour defCol_;
    };
    void setup();
    std::vector<ElementInfo> elements_;
    bool initialized_ = false;
};

}
