#pragma once
#include "base/Hash.h"
#include "battle/cameras/CutType.h"
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Stream.h"

class EnemyBase;
class UnitBase;
namespace Common {
class EffectBody;
}

// Plays a battle's short films: beginnings and ends, and what bosses do. Stand-in: each takes half a second and
// uncovers the screen.
class CutDemoManager : public engine::Component {
public:
    using CutType = ::CutType;
    using Callback = std::function<void()>;

    static inline bool isAnimationEnd_g = false; // the present film has ended

    void setupStageData(const std::string& stageCode, base::Hash actressId, base::Hash exActressId);
    bool IsReadyStage() const { return true; }
    void clearStageData() {}
    void setupAreaData(int) {}
    bool IsReadyArea() const { return true; }
    void clearAreaData() {}
    void setAreaStartDemoFinishPosition(engine::Vector3, float) {}

    // The battle waits meanwhile. The callback comes once; never while the battle begins anew.
    void play(CutType cut, bool isFix, UnitBase* unit, bool isEnd, Callback completion);
    void play(CutType cut, bool isFix, bool isEnd, Callback completion) {
        play(cut, isFix, nullptr, isEnd, std::move(completion));
    }
    bool changeAnimationPlay(const std::string& stateName); // of the present film; false: there is none
    const std::string& AreaResultDemoId2() const { return areaResultDemoId2_; }
    void stopAll();
    void stopFade() {}
    void reset() {}
    void initPlayer() {}
    void setPlayDemoStatus(bool) {}
    void addExcludeEffectInDemo(EnemyBase*, Common::EffectBody*) {}

    bool IsRunning() const { return isRunning_; }
    bool IsRunningBossWarning() const { return false; }
    bool IsWaitTargetDestruction() const { return false; }
    bool IsSpecialDemo() const { return false; }
    bool IsBlinkParts() const { return false; }
    const engine::Reactive<bool>& IsAnimationPlayReady() const { return isAnimationPlayReady_; }
    const engine::Reactive<bool>& IsAnimationPlayTiming() const { return isAnimationPlayTiming_; } // it moves

private:
    engine::Routine run(bool isEnd, Callback completion);

    std::string areaResultDemoId2_;
    engine::Reactive<bool> isAnimationPlayReady_, isAnimationPlayTiming_;
    bool isRunning_ = false;
};
