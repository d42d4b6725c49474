#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Routine.h"

namespace engine {
class Animator;
class AnimatorController;
class ParticleSystem;
class RenderTexture;
class SoundOutput;
class SoundSource;
class Text;
}

namespace Debug {

// All that moves, touches and sounds, on one stage: a panel, a figure, a ball, sparks, a sound and a movie. It notes
// what happens with the frame's number, plays all of it again at other frame rates, and tells whether the same came.
class MotionPage : public engine::Component {
public:
    void created() override;
    void started() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

    // What the panel's clips call.
    void panelShown() { note("the panel is shown"); }
    void panelHidden() { note("the panel is hidden"); }

private:
    struct Stage;
    engine::Routine run();
    engine::Routine round(int rate, bool last);
    void build();
    void buildFigure();
    void note(const std::string& what);
    void noteOnce(bool happened, const std::string& what);

    engine::Ref<engine::Text> report_;
    engine::Ref<engine::Animator> panel_;
    std::unique_ptr<Stage> stage_;
    std::vector<std::string> events_; // of this round
    std::string lines_;               // the same with frame numbers
    int frame_ = 0;
};

}
