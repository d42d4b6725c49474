#pragma once
#include "engine/Component.h"
#include "engine/Routine.h"

class UnitBase;
class UnitManager;
namespace engine {
class Text;
}

namespace Debug {

// The player's characters on a bare field, with a button for each of their skills and for hits that make them ill. It
// writes the buffs of the current one, her skills and her ailments.
class SkillsPage : public engine::Component {
public:
    void started() override;
    void eachUpdate() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine setup();
    void makeField();
    void makeTarget();
    void hit(const std::string& wreakId);
    std::string describe(const UnitBase& unit) const;

    engine::Ref<engine::Text> report_;
    engine::Ref<UnitManager> units_;
    engine::Ref<UnitBase> target_;
    engine::Ref<engine::Transform> eye_;
    bool isReady_ = false, hasTarget_ = true;
};

}
