#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Routine.h"
#include <map>
#include <memory>

class BulletBase;
class FunnelCtrl;
class SetoffCollider;
class ShotCtrl;
class UnitBase;
class UnitManager;
namespace engine {
class Text;
}

namespace Debug {

// A shooting range: she stands at its end, and each button puts dummies before her and fires one kind of shot. It
// writes what leaves, hits and ends, and how many frames after the button. The tables have its shots as `pshot_trial`.
// "Next weapon" hands her all weapons of the game in turn, and "Weigh" tells what a second of one does.
class ShotsPage : public engine::Component {
public:
    static constexpr int UpdateOrder = 30; // after cameras, bullets and effects

    void started() override;
    void eachLateUpdate() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override;

private:
    using Vector3 = engine::Vector3;
    using Places = std::initializer_list<Vector3>;

    engine::Routine setup();
    void makeField();
    engine::Routine loadShots();
    engine::Routine takeWeapon(std::string shotId);
    engine::Routine takeNextWeapon();
    engine::Routine weigh();

    void begin(const std::string& what, Places dummies);
    void allow(bool isAllowed);
    void addDummy(Vector3 place);
    void fire(const std::string& what, int command, Places dummies);
    void fireTwice();
    void compareTwins();
    engine::Routine fireInPause();
    void enemyFires(int dummy, const UnitBase& at);
    void aimAndStrike(const std::string& what, Places dummies);
    engine::Routine strike();
    void strikeNow(Vector3 flick);
    void shotButtons();
    void unitButtons();

    // What it sees of a bullet.
    struct Flight {
        engine::Ref<BulletBase> bullet;
        uint32_t number = 0; // of the bullet's flights
        Vector3 from, place, direction;
        std::string steps;
        float longest = 0, turn = 0, length = 1;
        int frames = 0, lastTurn = 0;
        int64_t ended = 0; // 0: not yet
    };
    void watchBullets();
    void watchFlight(Flight& flight);
    std::string endOf(const Flight& flight) const;
    void watchFunnels();
    void watchStrike();
    void note(const std::string& what);

    engine::Ref<engine::Text> notes_;
    engine::Ref<UnitManager> units_;
    engine::Ref<engine::Object> wall_; // that cuts beams off
    engine::Ref<UnitBase> shooter_;
    std::shared_ptr<ShotCtrl> shots_, twin_, enemyShots_;
    std::vector<engine::Ref<UnitBase>> dummies_;
    std::vector<Flight> flights_;
    std::map<int, int> funnels_; // what each does
    std::string strike_;         // what she does
    std::string weapon_;         // what she has taken from the table
    std::string hits_;           // in this frame
    float damage_ = 0, allDamage_ = 0;
    int hitCount_ = 0; // since the button
    struct Line {
        int64_t frame;
        std::string text;
        int count;
    };
    std::vector<Line> lines_;
    int64_t begun_ = 0; // the frame of the last button
    bool isReady_ = false, isAside_ = true, compares_ = false;
};

}
