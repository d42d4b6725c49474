#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Animator;
}

namespace Pages::Frame::StageResult::SubPages::Reward {

// What hides the treasures at first. The covers open one after another.
class ChestCovers : public ComponentEx {
public:
    struct Elem {
        engine::Ref<engine::Animator> anim; // null: that treasure lies open
        int idx = 0;                        // when it opens
    };

    void setup(const std::vector<int>& rarityList, float preDelay); // 0 has no cover
    void update(float dt);
    void forceFinish(); // all open now
    void stop();
    const std::vector<Elem>& Elems() const { return elem_; }
    bool IsFinish() const { return !object()->isActive(); }
    bool IsForceFinish() const { return isForceFinish_; }

    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Animator>> coverTemplates_; // bronze, silver, gold
    engine::Ref<engine::RectTransform> elemRoot_;
    int slotNumX_ = 3, slotNumY_ = 3;
    float delay_ = 0.3f; // from one to the next

    std::vector<Elem> elem_;
    float timeCnt_ = 0;
    int maxIdx_ = -1;
    bool isForceFinish_ = false;
};

}
