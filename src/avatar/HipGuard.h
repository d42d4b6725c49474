#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"

namespace engine {
class Camera;
class Transform;
}

namespace Common::Avatar {

class MirelAvatarProvider;

// Tells whether a camera looks at a character from below, where pictures are not to be taken. How steeply it may
// depends on her costume.
class HipGuard {
public:
    explicit HipGuard(const MirelAvatarProvider& provider) { reset(provider); }
    void reset(const MirelAvatarProvider& provider);

    bool IsActive() const;
    void refreshHipTrans(); // after her pose has changed
    bool isHipVisible(const engine::Camera& camera);

    struct HipSquare { // below her hip: left and right, front and back, in the world and on the screen
        engine::Vector3 wpLF, wpRF, wpLB, wpRB;
        engine::Vector2 spLF, spRF, spLB, spRB, spTop, spBtm;
    };
    HipSquare CurHipSquare; // when a camera was low enough the last time
    engine::Vector3 HipWPos;
    engine::Quaternion HipWRot;

    float getHipPitch(float theta) const; // radians; theta: from where around her, 0 in front

private:
    engine::Ref<engine::Transform> hipTrans_;
    float pitchFront_ = 0, pitchBack_ = 0;
};

}
