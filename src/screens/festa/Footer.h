#pragma once
#include "core/ComponentEx.h"

namespace engine {
class CanvasGroup;
}

namespace Pages::Frame::QuestTop::SubPages::FestaTop {

// The strip with the buttons of a festa. It slides out of the view while something else needs its place.
class Footer : public ComponentEx {
public:
    void setVisImmediate(bool vis);
    bool visible = true;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void place(float rate); // of the way that is left

    engine::Ref<engine::CanvasGroup> mainCG_;
};

}
