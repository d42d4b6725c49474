/*
 * Shows a skill's name and, for two of the skill types, a type label, by switching an animator
 * between its "in" and "out" flags. play() starts a countdown that eachUpdate() runs down and ends
 * with stop(). isPlayed_ outlasts the showing until reset(), so a caller can show the window just
 * once.
 */
#include "battle/hud/buttons/SkillWindow.h"
#include "app/Configs.h"
#include "battle/hud/buttons/SkillType.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/animation/Animator.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::SkillWindow)

namespace BattleUI {

void SkillWindow::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("typeName_", typeName_);
    f("sklName_", sklName_);
}

void SkillWindow::setSkill(const std::string& skillId, SkillType skillType) {
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    if (sklName_) sklName_->setText(Configs::getMessageStr(skills->getName(skillId)));
    if (!typeName_) return;
    typeName_->setText(skillType == SkillType::First    ? Configs::getMessageStr("BATTLE_MSG_SKILL_WIN_ARM")
                       : skillType == SkillType::Second ? Configs::getMessageStr("BATTLE_MSG_SKILL_WIN_LEG")
                                                        : std::string());
}

void SkillWindow::play(float time) {
    if (anim_) {
        anim_->setFlag("out", false);
        anim_->setFlag("in", true);
    }
    isPlayed_ = true;
    time_ = time;
}

void SkillWindow::stop() {
    if (!anim_) return;
    anim_->setFlag("in", false);
    anim_->setFlag("out", true);
}

void SkillWindow::eachUpdate() {
    // A play time of 0 or below never counts down, so only an outside stop() closes the window.
    if (time_ <= 0) return;
    time_ -= Common::AppTime::DeltaTime();
    if (time_ <= 0) stop();
}

}
