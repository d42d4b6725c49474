#pragma once
#include "engine/Component.h"
#include "engine/Routine.h"

namespace engine {
class Text;
}

namespace Debug {

// Plays sounds, music and voices the way the game does, and writes what they answer, each with its frame.
class SoundPage : public engine::Component {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine play();
    void playEffects();
    engine::RoutineOf<bool> change(std::string musicId);
    engine::Routine playVoices();
    void note(const std::string& what);

    engine::Ref<engine::Text> report_;
};

}
