#pragma once
#include "core/ServiceLocator.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Stream.h"

namespace Common {

// The game's clock: what battles are paused with, how long they last, and when the two realtime channels send.
class AppTime : public engine::Component {
public:
    static constexpr int DEFAULT_SEND_COUNT = 8;
    static constexpr float BASE_FPS = 60;
    static constexpr int MAX_DELTA_SAMPLE_COUNT = 8;

    static engine::Ref<AppTime> Instance() { return ServiceLocator<AppTime>::Instance(); }

    // The game's own scale: 1, or 0 in a pause. It outlives restarts; battles write it as well.
    static inline float timeScale_g = 1;
    static float TimeScale() { return timeScale_g; }
    static float DeltaTime();

    // The length of the last frames, 1 at 60 a second.
    static float DeltaRatio() { return Instance()->getDeltaRatio(); }
    float getDeltaRatio() const { return avgScaledDeltaTime_ * BASE_FPS; }
    static float getDeltaRatio(float deltaTime) { return deltaTime * BASE_FPS; }
    void resetDeltaRatio() { isReset_ = true; } // the next frame begins a new average

    void pause();
    void play();
    bool IsPause() const { return isPause_; }
    engine::Stream<bool> OnPauseAsObservable() const { return onPause_.stream(); }
    // Holds back and resumes the scenario that a battle plays, if one does.
    static inline std::function<void(bool pause)> onBattleScenarioPause_g;

    void init();
    void clearPlayTime() { totalTime_ = totalPlayTime_ = 0; }
    void clearAreaTime() { areaTime_ = areaPlayTime_ = 0; }
    float TotalTime() const { return totalTime_; }
    float PlayTime() const { return totalPlayTime_; } // without pauses
    float AreaTime() const { return areaTime_; }
    float AreaPlayTime() const { return areaPlayTime_; }

    static std::string calcDisplayTime(float time); // "02:05"
    std::string getDisplayTime() const { return calcDisplayTime(areaPlayTime_); }
    static float convSecToMinF(float sec) { return sec / 60; }
    static int convSecToMinI(float sec);
    static int convSecToMinRound(float sec); // halves to the even neighbour

    static engine::Routine waitSec(float sec); // of game time: it stands still in a pause

    // How often a second the unreliable channel sends, and whether this frame does.
    static int SendCountMax() { return sendCountMax_g; }
    static void setSendCount(int requestCount);
    bool IsSendTime() const { return intervalUDP_.isSendTime_; }
    bool IsSendTimeTCP() const { return intervalTCP_.isSendTime_; }

    struct SendInterval {
        bool isLastSend_ = false;
        bool isSendTime_ = false;
        float deltaSend_ = 0;
        void update(float delta, float intervalSec); // never two frames in a row
    };

    void eachUpdate() override;
    void destroyed() override { onPause_.dispose(); }

private:
    void setPause(bool isPause);

    static inline int sendCountMax_g = DEFAULT_SEND_COUNT;
    static inline float waitSecUDP_g = 1.0f / DEFAULT_SEND_COUNT;
    static constexpr float waitSecTCP_g = 1.0f / 2;

    bool isReset_ = false;
    std::vector<float> deltaSamples_; // oldest first
    float avgScaledDeltaTime_ = 0;
    engine::Subject<bool> onPause_;
    SendInterval intervalUDP_, intervalTCP_;
    float totalTime_ = 0, totalPlayTime_ = 0, areaTime_ = 0, areaPlayTime_ = 0;
    bool isPause_ = false;
};

}
