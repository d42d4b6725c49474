#pragma once
#include "engine/drawing/ParticleRenderer.h"
#include "engine/drawing/Particles.h"

namespace engine {

// Emits particles from its object. Each operation works on this one alone or on all below it too.
class ParticleSystem : public Component {
public:
    static constexpr bool Scripted = false;
    using Requires = Needs<ParticleRenderer>;

    ParticleSystem();

    void play(bool withChildren = true); // goes on after a pause, begins anew after the end, leaves a running one alone
    void pause(bool withChildren = true);
    void stop(bool withChildren = true); // emits no more; what lives stays until it dies or is cleared
    void clear(bool withChildren = true);
    bool isPlaying() const; // until the last particle is gone
    bool isPaused() const { return particles.isPaused(); }
    float duration() const { return particles.settings.duration; } // seconds of one emission cycle

    bool playOnAwake = true; // at each activation
    Particles particles;

    void enabled() override;
    void disabled() override;
    void fields(Fields& f) override;

    static void stepAll(float delta); // once a frame, by the frame loop

private:
    template <class F>
    void each(bool withChildren, F&& act);
};

}
