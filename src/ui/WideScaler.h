#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace Common::UI {

// A wide screen shows the height that pages are laid out for, so all on them is small there. This makes a branch larger
// then; sides that keep to the parent's edges still do so.
class WideScaler : public ComponentEx {
public:
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    float scale_ = 1.3f;
    engine::Vector2 sizeDelta_, parentSize_;
};

}
