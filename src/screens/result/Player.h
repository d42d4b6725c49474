#pragma once
#include "core/ComponentEx.h"
#include "net/webapi/records/CommonStage.h"
#include "screens/result/Gauge.h"

namespace engine {
class Animator;
class ParticleSystem;
}
namespace UI {
class UIImageEx;
class UITextEx;
}

namespace Pages::Frame::StageResult::SubPages {

// What the battle brought to the player: a bar turns over for each level, two others fill with gold and energy.
class Player : public ComponentEx {
public:
    using Raised = WebApi::Decoder::CommonUserLevelFluctuationType::AdditionalType;
    struct Param {
        int level = 0;
        int64_t exp = 0;
        int gold = 0, energy = 0;
    };
    struct Change {
        Param before, after, get, max;
        std::function<int64_t(int level)> getNextExp; // 0: there is no higher one
        int cnvEne = 0;                               // energy, from experience that was too much
        Raised userLvFluctuate = {};                  // limits that are higher now
    };

    void setup(engine::RectTransform* windowParent, float waitTime, bool isMulti);
    void setup(float waitTime, const Change& change);
    void forceEnd();
    void fields(engine::Fields& f) override;

private:
    void raiseLevel(int by, const Change& change);
    void end(const Change& change);

    engine::Ref<::UI::UITextEx> name_, level_;
    engine::Ref<Gauge> exp_, gold_, energy_;
    engine::Ref<::UI::NumericText::CountUpFx> cnvEne_; // may be missing
    engine::Ref<::UI::UIImageEx> addImage_;
    engine::Ref<engine::ParticleSystem> expParticle_; // may be missing
    engine::Ref<engine::Animator> lvUpAnim_;          // may be missing
    engine::Ref<engine::RectTransform> windowRoot_;
    bool isOverFlowGold_ = false, isOverFlowEnergy_ = false, isForceEnd_ = false, playedUpParam_ = false;
    engine::Serial rxHandle_;
    int levelCount_ = 0; // levels that are shown already
};

}
