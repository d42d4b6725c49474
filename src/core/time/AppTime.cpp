/*
 * Keeps game time apart from engine time: `setPause` switches the game's scale between 0 and 1,
 * and `eachUpdate` adds each frame to the totals, both with and without that scale. The same frame
 * feeds the average of recent lengths and the two send intervals, which run on the unscaled delta
 * and so go on when the game's scale is 0.
 */
#include "core/time/AppTime.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "engine/Time.h"
#include <cmath>

namespace Common {

COMPONENT(AppTime)

float AppTime::DeltaTime() { return engine::Time::delta() * timeScale_g; }

void AppTime::pause() { setPause(true); }
void AppTime::play() { setPause(false); }

void AppTime::setPause(bool isPause) {
    // The scenario is told before the scale changes, the subscribers of `onPause_` after it.
    if (onBattleScenarioPause_g) onBattleScenarioPause_g(isPause);
    timeScale_g = isPause ? 0 : 1;
    isPause_ = isPause;
    onPause_.next(isPause);
    engine::Time::setTimeScale(isPause ? 0.0001f : 1); // animators that run on engine time hardly move
}

void AppTime::init() {
    play();
    clearPlayTime();
}

void AppTime::eachUpdate() {
    if (std::exchange(isReset_, false)) deltaSamples_.clear();
    const float delta = engine::Time::delta();
    const float scaled = delta * timeScale_g;
    // Added before the oldest is dropped, so there is at least one sample to divide by.
    deltaSamples_.push_back(scaled);
    if (deltaSamples_.size() > MAX_DELTA_SAMPLE_COUNT) deltaSamples_.erase(deltaSamples_.begin());
    float sum = 0;
    for (float sample : deltaSamples_) sum += sample;
    avgScaledDeltaTime_ = sum / float(deltaSamples_.size());

    totalTime_ += delta;
    totalPlayTime_ += scaled;
    areaTime_ += delta;
    areaPlayTime_ += scaled;
    intervalUDP_.update(delta, waitSecUDP_g);
    intervalTCP_.update(delta, waitSecTCP_g);
}

void AppTime::SendInterval::update(float delta, float intervalSec) {
    deltaSend_ += delta;
    // With 0.125 as the interval and frames of 0.0625 seconds, the third frame sends, as 0.125
    // itself isn't more. What ran over is dropped.
    isSendTime_ = !isLastSend_ && deltaSend_ > intervalSec;
    isLastSend_ = isSendTime_;
    if (isSendTime_) deltaSend_ = 0;
}

std::string AppTime::calcDisplayTime(float time) {
    const int seconds = base::toInteger<int>(time);
    // Minutes aren't split into hours: 3725 seconds give "62:05".
    return base::format("{0:D2}:{1:D2}", seconds / 60, seconds % 60);
}

int AppTime::convSecToMinI(float sec) { return base::toInteger<int>(std::floor(sec / 60)); }
int AppTime::convSecToMinRound(float sec) { return base::toNearest<int>(sec / 60); }

engine::Routine AppTime::waitSec(float sec) {
    while (sec > 0) {
        sec -= DeltaTime();
        co_await engine::nextFrame();
    }
}

void AppTime::setSendCount(int requestCount) {
    if (requestCount == sendCountMax_g) return;
    sendCountMax_g = requestCount;
    waitSecUDP_g = 1.0f / float(requestCount);
}

}
