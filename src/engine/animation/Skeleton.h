#pragma once
#include "engine/Asset.h"
#include "engine/Math.h"
#include <map>
#include <span>
#include <string>
#include <vector>

namespace engine {

class Object;

// The nodes below an object as they stood when it was made. Clips find nodes by their paths; which of them are bones of
// a human body is asked for by the look-at only.
class Skeleton : public Asset {
public:
    struct Bone {
        const char* name;
        bool required;
    };
    static std::span<const Bone> humanBones(); // in fixed order

    // `bones`: from a human bone's name to its node's name. Throws std::invalid_argument when a required one is
    // missing.
    explicit Skeleton(const Object& root);
    Skeleton(const Object& root, const std::map<std::string, std::string>& bones);

    bool isHuman() const { return !bones_.empty(); }
    struct Joint {
        std::string node;
        Vector3 ahead{0, 0, 1}; // where the root looks, seen from the node
    };
    const Joint* find(std::string_view bone) const; // null where there is none

private:
    std::map<std::string, Joint, std::less<>> bones_;
};

}
