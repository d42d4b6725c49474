/*
 * Once loaded, hands the animator on the same object a skeleton made with MirelAvatar's bone
 * names.
 */
#include "avatar/HumanoidSkeleton.h"
#include "avatar/MirelAvatar.h"

COMPONENT(Common::Avatar::HumanoidSkeleton)

void Common::Avatar::HumanoidSkeleton::loaded() {
    if (auto* animator = get<engine::Animator>())
        animator->setSkeleton(Core::Mesh::SkinMeshUtility::createHumanoidAvatar(object(), MirelAvatar::boneNames()));
}
