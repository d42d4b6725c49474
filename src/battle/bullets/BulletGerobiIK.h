#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

// Bends a beam's chain of bones towards a point, softly, each bone about the same axis.
class BulletGerobiIK : public ComponentEx {
public:
    struct BoneInfo {
        engine::Ref<engine::Transform> base_, leaf_; // the node that turns, and its end
        float maxAgl_ = 0.1f;                        // off the chain's forward, in radians
        float effectRate_ = 0.1f;                    // its share of the target's angle
        void fields(engine::Fields& f);
    };

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

    float effectRate = 1; // of the whole bend
    engine::Vector3 targetWPos;

private:
    struct BoneData {
        float len = 0;
        engine::Vector3 normal{0, 0, 1}; // where it points now, seen from the chain's root
    };

    std::vector<BoneInfo> boneInfos_; // the root first
    std::vector<BoneData> boneDatas_;
    float maxOmg_ = 6;   // radians a second
    float aglHL_ = 0.1f; // halves what is still to turn
};
