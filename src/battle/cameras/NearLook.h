#pragma once
#include "avatar/CloseUpHead.h"
#include "core/ComponentEx.h"

namespace Common::Avatar {
class MirelAvatarProvider;
}

// On a character: how she looks when the camera is near. Films show her face and hair of home, since those of the
// battle are coarse; a friend who would hide the fight can be seen through.
class NearLook : public ComponentEx {
public:
    void setup(Common::Avatar::MirelAvatarProvider* figure);
    void eachLateUpdate() override;
    void disabled() override;

private:
    engine::Ref<Common::Avatar::MirelAvatarProvider> figure_;
    float shown_ = 1, otherwise_ = 0; // s for which she should have been hidden, or not
    bool isHidden_ = false;
    Common::Avatar::CloseUpHead head_;
};
