#include "engine/animation/Skeleton.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include <stdexcept>

namespace engine {

std::span<const Skeleton::Bone> Skeleton::humanBones() {
    static constexpr Bone bones[] = {
        {"Hips", true},
        {"LeftUpperLeg", true},
        {"RightUpperLeg", true},
        {"LeftLowerLeg", true},
        {"RightLowerLeg", true},
        {"LeftFoot", true},
        {"RightFoot", true},
        {"Spine", true},
        {"Chest", false},
        {"UpperChest", false},
        {"Neck", false},
        {"Head", true},
        {"LeftShoulder", false},
        {"RightShoulder", false},
        {"LeftUpperArm", true},
        {"RightUpperArm", true},
        {"LeftLowerArm", true},
        {"RightLowerArm", true},
        {"LeftHand", true},
        {"RightHand", true},
        {"LeftToes", false},
        {"RightToes", false},
        {"LeftEye", false},
        {"RightEye", false},
        {"Jaw", false},
#define FINGER(side, finger)                                                                                           \
    {side " " finger " Proximal", false}, {side " " finger " Intermediate", false}, { side " " finger " Distal", false }
#define HAND(side)                                                                                                     \
    FINGER(side, "Thumb"), FINGER(side, "Index"), FINGER(side, "Middle"), FINGER(side, "Ring"), FINGER(side, "Little")
        HAND("Left"),
        HAND("Right"),
#undef HAND
#undef FINGER
    };
    return bones;
}

Skeleton::Skeleton(const Object&) {}

Skeleton::Skeleton(const Object& root, const std::map<std::string, std::string>& bones) {
    const Vector3 ahead = root.transform()->forward();
    for (const Bone& bone : humanBones()) {
        const auto named = bones.find(bone.name);
        if (named == bones.end()) {
            if (bone.required) throw std::invalid_argument(std::string("a skeleton lacks the bone ") + bone.name);
            continue;
        }
        Joint& joint = bones_[bone.name];
        joint.node = named->second;
        if (const Object* node = root.findDeep(joint.node))
            joint.ahead = node->transform()->rotation().inverse() * ahead;
    }
}

const Skeleton::Joint* Skeleton::find(std::string_view bone) const {
    const auto found = bones_.find(bone);
    return found == bones_.end() ? nullptr : &found->second;
}

}
