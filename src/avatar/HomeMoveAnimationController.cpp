/*
 * Feeds the walking blend of the home motion, and remembers the weapons' scales for battle. Speeds
 * become shares of the top speed, which setup takes from the avatar's scale at that time.
 */
#include "avatar/HomeMoveAnimationController.h"
#include "avatar/MirelAvatar.h"
#include "engine/Object.h"
#include "engine/animation/Animator.h"

namespace Common::Avatar {

void HomeMoveAnimationController::setup(MirelAvatar& avatar) {
    constexpr float DefaultSpeed = 2.5f;
    avatar_ = &avatar;
    maxSpd_ = avatar.transform()->scale().x * DefaultSpeed;
}

void HomeMoveAnimationController::playMove(engine::Vector3 speed) {
    if (!avatar_ || !avatar_->Anim()) return;
    avatar_->Anim()->play("homeMove");
    setMoveDirection(speed.x / maxSpd_, speed.z / maxSpd_);
}

void HomeMoveAnimationController::setMoveDirection(float dirX, float dirY) {
    constexpr float FrontRatio = 2.5f, BackRatio = 5;
    // Straight ahead dirX is 0 and the factor stays 1. At 0.6 and 0.6 it is 1 + 1.5 * 0.6 = 1.9,
    // so both parameters become 1.14.
    const float slant = engine::clamp01(std::min(std::abs(dirY), dirX));
    const float factor = 1 + ((dirY > 0 ? FrontRatio : BackRatio) - 1) * slant;
    avatar_->Anim()->setFloat("DirectionX", factor * dirX);
    avatar_->Anim()->setFloat("DirectionY", factor * dirY);
}

AvatarWriteDefaultResetter::AvatarWriteDefaultResetter(engine::Object* avatarRoot, const AvatarSetting& setting) {
    // In other modes the list stays empty and reset does nothing.
    if (setting.AnimMode() != AvatarSetting::AnimationMode::Battle) return;
    for (const char* name : {"wep_R", "wep_L"})
        if (engine::Object* node = avatarRoot->findBroad(name))
            scaleTarget_.emplace_back(node->transform(), node->transform()->localScale());
}
void AvatarWriteDefaultResetter::reset() {
    for (const auto& [node, scale] : scaleTarget_)
        if (node) node->setLocalScale(scale);
}

}
