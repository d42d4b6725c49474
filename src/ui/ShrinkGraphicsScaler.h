#pragma once
#include "core/ComponentEx.h"
#include "engine/Subscription.h"

namespace engine {
class Graphic;
}

namespace Common::UI {

// Squeezes a text or a picture that is wider or higher than there is room for.
class ShrinkGraphicsScaler : public ComponentEx {
public:
    void refresh();

    void enabled() override;
    void disabled() override;
    void animationApplied() override { refresh(); }
    void fields(engine::Fields& f) override;

private:
    bool useMaxWidth_ = true;
    float maxWidth_ = 100;
    bool useMaxHeight_ = false;
    float maxHeight_ = 100;
    engine::Ref<engine::Graphic> tgt_; // whose changes count; none: the one beside it
    engine::Subscription refreshUniAct_;
};

}
