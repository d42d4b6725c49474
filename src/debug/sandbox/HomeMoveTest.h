#pragma once
#include "avatar/AvatarAnimation.h"
#include "core/ComponentEx.h"
#include "engine/animation/Animator.h"

// A figure that walks by motions which are mixed: those of its controller, or clips in their place.
class HomeMoveTestModel : public ComponentEx {
public:
    struct Tmp {
        std::string src; // the clip that is replaced
        engine::Ref<engine::AnimationClip> clip;
        void fields(engine::Fields& f);
    };

    void setBlendParam(float x, float y);
    void setRatio(float front, float back) { frontRatio_ = front, backRatio_ = back; }
    // A way between two axes counts more or less; a straight one as it is.
    engine::Vector2 calcBlend(float x, float y) const;

    void created() override;
    void started() override;
    void destroyed() override { animation_.release(nullptr); }
    void fields(engine::Fields& f) override;

private:
    bool isDynamicOverride_ = false;
    std::vector<Tmp> list_;
    engine::Ref<engine::AnimatorController> ctrl_;
    engine::Ref<engine::Animator> anim_;
    float frontRatio_ = 1, backRatio_ = 1;
    Common::Avatar::AvatarAnimation animation_;
};

// The floor moves below all of them. The sliders turn the way.
class HomeMoveTest : public ComponentEx {
public:
    void eachUpdate() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override;

private:
    void tellModels();

    std::vector<engine::Ref<HomeMoveTestModel>> models_;
    float directionX_ = 0, directionY_ = 0;
    engine::Ref<engine::Transform> floor_;
    float moveRatio_ = 1, frontRatio_ = 1, backRatio_ = 1;
};
