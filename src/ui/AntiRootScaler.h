#pragma once
#include "core/ComponentEx.h"

namespace Common::UI {

// Takes the scale of the outermost canvas back, so that a length below it is one of the world.
class AntiRootScaler : public ComponentEx {
public:
    void init(); // looks for that canvas
    void calc();

    void created() override { init(); }
    void parentChanged() override { init(), calc(); }
    void eachUpdate() override { calc(); }

private:
    engine::Ref<engine::Transform> canvasTrans_;
};

}
