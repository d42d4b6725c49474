/*
 * Shows the banner of a special attack with the icon and logo of the current player's skill.
 * playCutIn only queues an empty request; the queue later offers it to play, which takes the
 * pictures and switches the banner on. From then on eachUpdate runs the icon's delay and lets the
 * base class end the banner with its animation.
 */
#include "battle/hud/banners/UICutIn.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/animation/Animator.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/UIImageEx.h"

COMPONENT(BattleUI::CutIn::UICutIn)

namespace BattleUI::CutIn {

void UICutIn::playCutIn() {
    if (auto* queue = UICutInCtrl::Instance()) queue->insert(std::make_shared<Info>());
}

void UICutIn::fields(engine::Fields& f) {
    UICutInBase::fields(f);
    f("img_", img_);
    f("logoImg_", logoImg_);
    f("iconAnim_", iconAnim_);
    f("iconAnimActiveTime_", iconAnimActiveTime_);
}

bool UICutIn::play(const InfoBase& info) {
    // False lets the queue offer the request to the next banner.
    if (!dynamic_cast<const Info*>(&info)) return false;
    // Chosen now and not when queued, so a change of player during the wait is respected.
    setPictures();
    object()->setActive(true);
    time_ = 0;
    return true;
}

void UICutIn::setPictures() {
    const UnitBase* unit = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    // Without a player or skills the earlier pictures stay.
    if (!unit || !unit->SkillCtrl()) return;
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    const auto& id = unit->SkillCtrl()->SpSkillId();
    const auto& textures = *BattleUICtrl::Instance()->Textures();
    const std::string logo = skills->getSpLogo(id), icon = skills->getButtonIcon(id);
    // The logo is hidden if the skill names none or its texture cannot be set.
    if (logoImg_) logoImg_->object()->setActive(!logo.empty() && textures.setTexture(logo, {logoImg_.get()}));
    if (!icon.empty()) textures.setTexture(icon, {img_.get()});
}

void UICutIn::eachUpdate() {
    time_ += Common::AppTime::DeltaTime();
    // The flag is down again at each start, since play sets time_ back to 0.
    if (iconAnim_) iconAnim_->setFlag("IsLoaded", time_ >= iconAnimActiveTime_);
    UICutInBase::eachUpdate();
}

}
