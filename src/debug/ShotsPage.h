#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Routine.h"
#include <map>
#include <memory>

class BulletBase;
class ShotCtrl;
class UnitBase;
class UnitManager;
namespace engine {
class Text;
}

namespace Debug {

// A shooting range: she stands at its end, and each button puts dummies before her and fires one kind of shot. It
// writes what leaves, hits and ends, and in which frame after the button. `pshot_trial` in the tables has the shots.
class ShotsPage : public engine::Component {
public:
    static constexpr int UpdateOrder = 30; // after cameras, bullets and effects

    void started() override;
    void eachLateUpdate() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine setup();
    void makeField();
    engine::Routine loadShots();
    void begin(const std::string& what, std::initializer_list<engine::Vector3> dummies);
    void addDummy(engine::Vector3 place);
    void fire(const std::string& what, int command, std::initializer_list<engine::Vector3> dummies);
    void enemyFires();

    // What it saw of a bullet.
    struct Flight {
        engine::Vector3 from, place;
        std::string steps;
        int frames = 0;
        bool isOver = false;
    };
    void watchBullets();
    void note(const std::string& what);

    engine::Ref<engine::Text> notes_;
    engine::Ref<UnitManager> units_;
    engine::Ref<UnitBase> shooter_;
    std::shared_ptr<ShotCtrl> shots_, enemyShots_;
    std::vector<engine::Ref<UnitBase>> dummies_;
    std::map<int, Flight> flights_; // by the bullet's instance id
    std::vector<std::string> lines_;
    int64_t begun_ = 0; // the frame of the last button
    bool isReady_ = false, isAside_ = true;
};

}
