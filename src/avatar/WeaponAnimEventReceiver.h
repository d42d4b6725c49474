#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace Common::Avatar {

class MirelAvatar;

// On a weapon: its clips hang it on another node of the body for a while, and back.
class WeaponAnimEventReceiver : public ComponentEx {
public:
    void setup(); // when it hangs on the body
    void event_parentFree(const std::string& nodeName);
    void event_parentReturn();
    void fields(engine::Fields& f) override;

private:
    struct Place {
        engine::Vector3 position, scale{1, 1, 1};
        engine::Quaternion rotation;
    };
    void glide(engine::Transform* parent, const Place& to);
    static engine::Routine process(engine::Ref<engine::Transform> target, Place to, float duration);

    engine::Ref<MirelAvatar> avatar_;
    engine::Ref<engine::Transform> parentCache_; // its own, while it hangs elsewhere
    Place placeCache_;                           // there
    engine::Run process_;
};

}
