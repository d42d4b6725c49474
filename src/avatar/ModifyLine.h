#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Renderer;
}

namespace Common::Avatar {

// A flat piece over a figure, whose shader knows where it lies on its parent.
class ModifyLine : public ComponentEx {
public:
    void started() override;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Colour> colors_;
    engine::Ref<engine::Renderer> renderer_;
};

}
