#pragma once
#include "avatar/PartsSyncAnimController.h"
#include "engine/Subscription.h"
#include <array>

namespace Common::Avatar {

class AttachmentParts;

// Gear for arms and legs, and jets. It has five forms, opens for a skill, and follows the body only until that ends;
// jets always do.
class OptionPartsSyncAnimController : public PartsSyncAnimController {
public:
    enum class Category { None, Arm, Leg, Vernier, SpArm, SpLeg };
    static constexpr int STATE_MAX = 5;

    OptionPartsSyncAnimController(const AttachmentParts& part, Category category);
    OptionPartsSyncAnimController(Targets targets, Category category);

    void request(const std::string& avatarState, float transDuration, float fixedTime) override;
    void startSkill(bool crossFade, float transDuration);
    void endSkill(bool crossFade, float transDuration);
    void changeState(int state); // at the next update

    static StateNames getOrgMap(Category category);

protected:
    SyncData getSyncDataCore() const override { return stateInfo_[size_t(currentState_)]; }

private:
    OptionPartsSyncAnimController(Targets targets, Category category, bool isBattleUnique);
    void setupState(Category category, bool isBattleUnique);

    bool needSync_ = true;
    int currentState_ = 0;
    std::array<SyncData, STATE_MAX> stateInfo_;
    engine::Serial change_;
};

}
