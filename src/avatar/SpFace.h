#pragma once
#include "engine/Component.h"
#include <array>

namespace engine {
class SkinnedMeshRenderer;
}

// On a special attack's model: her face meanwhile. Its clips move the fields, which are called like the shapes of
// faces, from 0 to 100.
class SpFace : public engine::Component {
public:
    void enabled() override;
    void eachLateUpdate() override;
    void disabled() override;
    void fields(engine::Fields& f) override;

private:
    static constexpr std::array Shapes{"brow_angry",  "brow_sad",    "eyes_smile",  "eyes_wide",
                                       "mouth_paku1", "mouth_paku2", "mouth_smile", "mouth_sad"};
    void show(float share);

    std::array<float, Shapes.size()> weights_{};
    std::vector<engine::Ref<engine::SkinnedMeshRenderer>> faces_;
};
