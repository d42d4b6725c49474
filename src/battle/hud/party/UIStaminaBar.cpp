#include "battle/hud/party/UIStaminaBar.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/RectTransform.h"
#include <cmath>

COMPONENT(BattleUI::UIStaminaBar)

namespace BattleUI {

using engine::Quaternion, engine::Vector3;

void UIStaminaBar::fields(engine::Fields& f) {
    f("bar_", bar_);
    f("root_", root_);
    f("gauge_", gauge_);
    f("none_", none_);
    f("vanishTime_", vanishTime_);
}

void UIStaminaBar::created() {
    if (gauge_) firstLocalRot_ = gauge_->localRotation();
}

void UIStaminaBar::setRation(float ration, bool isEnableStep, bool isOverHeat) {
    if (bar_) bar_->setSepRatio(isEnableStep ? 0 : 1);
    if (object()->isActive()) {
        setRatio(ration);
        if (none_) none_->setActive(isOverHeat);
    } else if (ration < 1) {
        object()->setActive(true);
        setRatio(ration);
        updatePosition();
    }
}

void UIStaminaBar::setRatio(float ratio) {
    ratio_ = ratio;
    if (bar_) bar_->setRatio(ratio);
}

void UIStaminaBar::eachUpdate() {
    keepMaxTime_ = ratio_ >= 1 ? keepMaxTime_ + Common::AppTime::DeltaTime() : 0;
    keepMaxTime_ >= vanishTime_ ? object()->setActive(false) : updatePosition();
}

void UIStaminaBar::updatePosition() {
    const auto* units = UnitManager::Instance();
    if (!units || !root_ || !gauge_) return;
    const UnitBase* unit = units->getCurrentPlayer();
    const TargetBase* point = unit && unit->isAlive ? unit->getTargetBaseFirst() : nullptr;
    if (!point) return object()->setActive(false);
    const Vector3 seen = BattleUICtrl::worldToCanvas(point->transform()->position());
    transform()->setLocalPosition({seen.x, seen.y, 0});

    // Towards the middle, and never out of the picture.
    const float width = BattleUICtrl::RootSize().x, farthest = 0.5f * width - 70;
    const float aside = std::abs(seen.x), most = std::min(aside, 0.25f * width);
    const float x = farthest < aside - most ? aside - farthest : most;
    const Vector3 place = root_->localPosition();
    root_->setLocalPosition({seen.x > 0 ? -x : x, place.y, place.z});
    const Vector3 direction = (Vector3(seen.x, seen.y) - root_->localPosition()).normalized();
    gauge_->setLocalRotation(Quaternion::fromTo(Vector3::up(), direction) * firstLocalRot_);
}

}
