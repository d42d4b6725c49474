#pragma once
#include "scenario/ScenarioPlayer.h"

namespace engine {
class Text;
}
namespace Scenario::MiniGame::Volleyball {
class Body;
}

namespace Debug {

// Plays scenes without the pages, and writes with the frame what comes of it.
class ScenarioPage : public ComponentEx {
public:
    void note(const std::string& what);
    void immediateGui() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void play(const std::string& script, bool isComeback);
    void watchLips();

    engine::Ref<engine::Text> report_;
    engine::Ref<Scenario::ScenarioPlayer> player_;
    std::vector<std::string> scripts_;
    engine::Ref<Scenario::MiniGame::Volleyball::Body> match_;
    int seed_ = 0;                        // of the first match; 0: by chance
    engine::Ref<engine::Object> speaker_; // whom a script has noted: told once her lips move
    float mouth_ = 0;
    int lipMoves_ = 0;
    int64_t from_ = 0;
    bool isPlaying_ = false;
};

}
