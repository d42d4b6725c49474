#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "screens/frontier/HexData.h"
#include <set>

// What bursts on a hex when something happens to it.
namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Fx::HexFx {

enum class FxType { Open, OpenRemote, Clear, RelGuard, RelTimed };

class Body : public ComponentEx {
public:
    const std::vector<std::string>& SeList() const { return seList_; }
    bool update(float dt); // true: it is over, and gone
    void fields(engine::Fields& f) override;

private:
    float lifetime_ = 1, timeCnt_ = 0;
    std::vector<std::string> seList_;
};

class Root : public ComponentEx {
public:
    struct Templates {
        engine::Ref<Body> openNormal, openBoss, openRare, openGoal, openRemote;
        engine::Ref<Body> clearNormal, clearBoss, clearRare, clearGoal, clearBuffL, clearBuffM, clearBuffS;
        engine::Ref<Body> relGuard, relTimed;
        const engine::Ref<Body>& of(const HexData& hex, FxType type) const;
        void fields(engine::Fields& f);
    };
    void reset(); // before another map
    void show(const HexData& hex, FxType type, engine::Vector3 place);
    void update(float dt);
    void fields(engine::Fields& f) override { f("bodyTemplates_", bodyTemplates_); }

private:
    Templates bodyTemplates_;
    std::set<std::string> playSeList_; // each once a frame
    std::vector<engine::Ref<Body>> bodies_;
};

// A flat picture that grows and fades, once.
class Wave : public ComponentEx {
public:
    void enabled() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void show();
    float delay_ = 0, length_ = 0.7f, time_ = 0;
    engine::Vector3 from_ = engine::Vector3::one(), to_{4, 4, 1}; // scales
    engine::Colour colour_ = engine::Colour::white();
};

}
