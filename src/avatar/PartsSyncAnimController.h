#pragma once
#include "engine/animation/Animator.h"
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

namespace Common::Avatar {

// Parts of a figure have animators of their own. Each motion of the body is passed on to them, and a table says what
// they play then.
class PartsSyncAnimController {
public:
    using Targets = std::vector<engine::Ref<engine::Transform>>;
    using StateNames = std::map<std::string, std::string>; // by the body's states; "": the part stays as it is

    explicit PartsSyncAnimController(Targets targets);
    virtual ~PartsSyncAnimController() = default;

    virtual void request(const std::string& avatarState, float transDuration, float fixedTime);
    void setActive(bool active);
    void clearAnim() { currentState_ = playingState_ = {}; } // the next request begins its state anew
    void setAnimSpeed(float speed);
    engine::NameId CurrentStateHash() const { return currentState_; }

protected:
    using SyncData = std::unordered_map<std::string, engine::NameId>;
    virtual SyncData getSyncDataCore() const { return {}; }
    virtual void triggerAnimChange() {}

    void setupSyncData(); // in each constructor, when all else is set
    void requestSync(const std::string& avatarState);
    void requestBase(const std::string& avatarState, float transDuration, float fixedTime);
    void playAnimation(engine::NameId state, float transDuration, float fixedTime);
    SyncData convertHashMap(const StateNames& names) const; // without states that the part's animator lacks

    Targets targetTranses_;

private:
    std::vector<engine::Ref<engine::Animator>> targetAnims_;
    engine::NameId currentState_, playingState_, defaultState_;
    bool isActive_ = true;
    SyncData syncData_;
};

}
