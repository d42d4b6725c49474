#pragma once
#include "gfx/effects/EffectBody.h"

namespace Common {

// An effect that plays a second one as long as it plays itself.
class EffectBodyBinder : public EffectBody {
public:
    void setup(EffectBody* target, Release release);
    void play() override;
    engine::Stream<engine::Unit> playAsObservable() override;
    engine::Stream<engine::Unit> playOneShotAsObservable(float seconds = 0) override;
    void stop() override;

protected:
    void dropPlay() override;

private:
    engine::Stream<engine::Unit> withTarget(std::function<engine::Stream<engine::Unit>()> ownPlay);

    engine::Ref<EffectBody> target_;
    engine::Subscription disposable_; // of its own play, beside what the base holds
    std::shared_ptr<bool> isDropped_;
};

}
