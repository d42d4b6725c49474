#pragma once
#include "avatar/AvatarSetting.h"
#include "engine/Math.h"
#include "engine/Ref.h"
#include <vector>

namespace engine {
class Object;
class Transform;
}

namespace Common::Avatar {

class MirelAvatar;

// Turns the way that she walks at home into the mix of walking motions.
class HomeMoveAnimationController {
public:
    explicit HomeMoveAnimationController(MirelAvatar& avatar) { setup(avatar); }
    void setup(MirelAvatar& avatar);
    float MaxSpeed() const { return maxSpd_; }
    void playMove(engine::Vector3 speed); // in the world, a second
    void setMoveDirection(float dirX, float dirY);

private:
    float maxSpd_ = 0;
    engine::Ref<MirelAvatar> avatar_;
};

// Battle motions scale the weapons' nodes; this puts them back.
class AvatarWriteDefaultResetter {
public:
    AvatarWriteDefaultResetter(engine::Object* avatarRoot, const AvatarSetting& setting);
    void reset();

private:
    std::vector<std::pair<engine::Ref<engine::Transform>, engine::Vector3>> scaleTarget_;
};

}
