#pragma once
#include "engine/Component.h"
#include "engine/Routine.h"
#include <map>

class EnemyBase;
class UnitBase;
class UnitManager;
namespace engine {
class Text;
}

namespace Debug {

// A field with a target and a button for each enemy of the tables. What enemies do is written down: the time, who, and
// "action", "order", "shot", "summon" or "defeat". Each group's time begins with its first member.
class EnemiesPage : public engine::Component {
public:
    void created() override;
    void started() override;
    void eachUpdate() override;
    void immediateGui() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine setup();
    void makeField();
    void makeTarget();
    void spawn(const std::string& enemyId);
    void tell(const EnemyBase& enemy, const char* event, const std::string& what);
    template <class F>
    void eachEnemy(F&& act);
    void handOver(); // all hit points of the first enemy to the second one, as a guest gets them from the host

    engine::Ref<engine::Text> report_;
    engine::Ref<UnitManager> units_;
    engine::Ref<UnitBase> target_;
    engine::Ref<engine::Transform> eye_;
    std::vector<std::string> enemyIds_, lines_;
    bool circles_ = false;
    int members_ = 1, groupCount_ = 0;
    std::map<int, double> groups_; // when the first of them came
};

}
