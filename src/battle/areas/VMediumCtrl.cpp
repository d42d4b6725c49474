#include "battle/areas/VMediumCtrl.h"
#include "battle/Battle.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "gfx/backgrounds/VColony.h"

static void showDamage() {
    if (auto* display = BattleUI::BattleUICtrl::Instance()) display->playVMediumStatusDamage();
}

void VMediumCtrl::update() {
    if (!anim) return;
    updateInnerCamera();
    if (isAuto) {
        const auto* battle = Battle::Instance();
        const AreaManager* area = battle ? battle->AreaMan() : nullptr;
        if (area) phase = std::max(phase, area->FinishCondition().EnemyProgress().NormalizedRatio());
    } else {
        phase = std::min(1.f, phase + std::exchange(addRate_, 0.f));
    }
    if (phase != lastPhase_) anim->setFloat("Phase", lastPhase_ = phase);
    calcUIPhase();
}

void VMediumCtrl::updateInnerCamera() {
    auto* ctrl = BattleCameraCtrl::Instance();
    const engine::Camera* camera = ctrl ? ctrl->getCameraComponent() : nullptr;
    if (!anim || !camera) return;
    viewportPoint = camera->worldToViewport(anim->transform()->position());
    const auto isOnScreen = [](float share) { return share >= -0.05f && share <= 1.05f; };
    isInnerCamera = viewportPoint.z >= 0 && isOnScreen(viewportPoint.x) && isOnScreen(viewportPoint.y);
}

void VMediumCtrl::calcUIPhase() { UIPhase = std::min(1.f, phase * 99 / 90); }

void VMediumCtrl::requestUpdateRate(float rate, bool isDamage) {
    if (rate < phase) return;
    phase = rate;
    if (isDamage) showDamage();
}

void VMediumCtrl::requestAddRate(float rate, bool isDamage) {
    addRate_ += rate;
    if (isDamage) showDamage();
}

void VMediumCtrl::setSmallDamage() {
    if (anim) anim->setFlag("Damage01", true);
}

void VMediumCtrl::setZScale(float scale) {
    zScale = scale;
    if (root) root->setZScale(scale);
}
