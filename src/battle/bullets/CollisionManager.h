#pragma once
#include "base/OrderedMap.h"
#include "battle/bullets/AdditionalInfo.h"
#include "engine/Component.h"
#include <vector>

class BulletBase;

// Decides once a frame whom each bullet has hit, out of all that it has touched since.
class CollisionManager : public engine::Component {
public:
    static CollisionManager* Instance() { return instance_g; } // null outside of battles

    void addHitCheckTargetIfNeeded(BulletBase* bullet, HitResponseObject* hrObj, const AdditionalInfo& info);
    void update();

    void created() override;
    void destroyed() override;

private:
    // A target that a bullet has touched, where it was nearest.
    struct HitInfo {
        int addIndex; // the order of the first touches
        engine::Ref<HitResponseObject> hrObj;
        AdditionalInfo info;
        int next = -1; // of the same bullet
    };
    struct HitBullet {
        engine::Ref<BulletBase> bullet;
        uint32_t flight = 0;
        int first = -1, count = 0; // of its targets
        bool isOver() const;
    };
    // What one frame has collected. The memory stays.
    struct Touches {
        base::OrderedMap<int, HitBullet> bullets; // by id, in the order in which they touched something
        std::vector<HitInfo> infos;
    };
    void choose(Touches& touches, HitBullet& hit, float playTime);

    static inline engine::Ref<CollisionManager> instance_g;
    Touches touches_, resolving_;
    std::vector<int> order_;
};
