#pragma once
#include "core/ComponentEx.h"

namespace engine {
class CanvasGroup;
}

namespace Common::UI {

// Comes or goes within ten frames, by the canvas group beside it.
class CrossFadeObj : public ComponentEx {
public:
    static constexpr int FRAME_COUNT = 10;

    void fade(bool view, bool isImidiate); // ends one that still runs
    bool IsActive() const;

    void created() override;
    void eachUpdate() override;

private:
    void finish();

    engine::Ref<engine::CanvasGroup> group_;
    int framesLeft_ = 0;
    bool view_ = true;
};

}
