#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Animator;
}
namespace UI {
class UITextEx;
}

namespace BattleUI {

enum class SkillType : int;

// Names the skill of a button for a while.
class SkillWindow : public ComponentEx {
public:
    void setSkill(const std::string& skillId, SkillType skillType);
    void play(float time); // below 0: until it is stopped
    void stop();
    void reset() { isPlayed_ = false; }
    bool IsPlayed() const { return isPlayed_; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    engine::Ref<UI::UITextEx> typeName_, sklName_;
    float time_ = 0;
    bool isPlayed_ = false;
};

}
