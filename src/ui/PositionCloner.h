#pragma once
#include "core/ComponentEx.h"

namespace Common::UI {

// Keeps the place and the size of another object.
class PositionCloner : public ComponentEx {
public:
    void refreshTgtRtt(); // after it was given another one

    void created() override { refreshTgtRtt(); }
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Transform> targetSrc_;
    bool copyPosition_ = true, copyRect_ = true;
    engine::Ref<engine::RectTransform> targetRtt_;
};

}
