/*
 * Keeps an effect's scale root and colliders together for others to read.
 */
#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Collider;
}

namespace Common {

// What an effect's template tells about itself.
class EffectDataCluster : public ComponentEx {
public:
    static constexpr const char* collectScaleNodeName_g = "scale_root";

    engine::Object* ScaleRoot() const { return scaleRoot_; }
    bool HasCollider() const { return !colList_.empty(); }
    // Hands out the list itself, so a caller's changes stay and also change what HasCollider()
    // says.
    std::vector<engine::Ref<engine::Collider>>& ColliderList() { return colList_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> scaleRoot_;
    std::vector<engine::Ref<engine::Collider>> colList_;
};

}
