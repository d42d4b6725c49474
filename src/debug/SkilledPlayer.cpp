#include "debug/SkilledPlayer.h"
#include "battle/Battle.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/hud/buttons/SkillType.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include <cmath>

namespace {

using engine::Vector3;

constexpr double Reaction = 0.2;                // seconds from a warning to her finger
constexpr float Foresight = 0.45f;              // so long before it hits something looks dangerous
constexpr float Width = 1.6f;                   // how near it has to pass
constexpr float BeamRange = 20, BeamWidth = 3;  // what stands still and reaches farther is a beam
constexpr float BlowRange = 11, BladeRange = 9; // of who strikes her, and of whom she strikes

// Somebody beside her has warned for some time, and strikes in a moment.
bool isBlowDue(UnitBase& enemy, Vector3 place) {
    const auto ctrl = enemy.EnemyBase() ? enemy.EnemyBase()->ActionCtrl() : nullptr;
    if (!ctrl || !ctrl->Action() || (enemy.getCenter() - place).length() > BlowRange) return false;
    bool isWarned = false, isDue = false;
    for (UnitActionOrder& order : ctrl->Action()->Orders()) {
        const float rest = order.invokeTime() - ctrl->ProgressTime();
        isWarned |= order.Type() == UnitActionType::Effect && rest < -float(Reaction);
        isDue |= order.Type() == UnitActionType::Shoot && rest > 0 && rest < 0.35f;
    }
    return isWarned && isDue;
}

}

// Zero for what flies at her: either side will do. From a beam that nears the way leads through it, since it turns on.
std::optional<Vector3> SkilledPlayer::aheadOf(const BulletBase& bullet, Vector3 place) {
    const Vector3 way = place - bullet.getPosition();
    if (bullet.getTrajectType() == BulletType::Fixed && bullet.getRangeMax() > BeamRange) {
        const Vector3 forward = bullet.transform()->forward();
        Vector3 aside = forward * dot(way, forward) - way;
        aside.y = 0;
        return dot(way, forward) > 0 && aside.length() < BeamWidth ? std::optional(aside) : std::nullopt;
    }
    const Vector3 moved = bullet.getPosition() - bullet.getPrevPosition();
    const float speed = moved.length() * 60, along = speed > 0 ? dot(way, moved) / moved.length() : 0;
    const float aside = std::sqrt(std::max(0.f, way.lengthSquared() - along * along));
    return along > 0 && aside < Width && along < speed * Foresight ? std::optional(Vector3()) : std::nullopt;
}

std::optional<Vector3> SkilledPlayer::findDanger(UnitBase& girl) {
    const Vector3 place = girl.getCenter();
    if (const auto* bullets = BulletManager::Instance())
        for (const auto& bullet : bullets->getActiveBulletList(BulletManager::usageToBulletAttribute(1)))
            if (bullet && !bullet->isFinish() && bullet->getDamageRatio() > 0)
                if (const auto from = aheadOf(*bullet, place)) return from;
    for (const auto& enemy : UnitManager::Instance()->getEnemyList())
        if (enemy && isBlowDue(*enemy, place)) return Vector3();
    return {};
}

std::string SkilledPlayer::step(UnitBase& girl) {
    const double now = engine::Time::unscaledTime();
    const std::optional<Vector3> danger = findDanger(girl);
    if (!danger) noticed_ = -1;
    if (danger && noticed_ < 0) noticed_ = now;
    const UnitMainCtrl* main = girl.MainCtrl();
    if (!danger || now - noticed_ < Reaction || now - stepped_ < 0.45) return "";
    if (!main || main->OverHeat || main->getStaminaRatio() < 0.25f || girl.MoveCtrl()->isStep()) return "";
    stepped_ = now;
    isLeft_ = !isLeft_;
    if (const auto* camera = BattleCameraCtrl::Instance(); camera && danger->lengthSquared() > 0)
        isLeft_ = dot(*danger, camera->transform()->right()) < 0;
    return isLeft_ ? "left" : "right";
}

std::string SkilledPlayer::skill(UnitBase& girl) {
    using BattleUI::SkillType;
    const double now = engine::Time::unscaledTime();
    const UnitSkillCtrl* skills = girl.SkillCtrl();
    if (!skills || now - skilled_ < 1.5) return "";
    const bool isLocked = girl.LockCtrl()->isLockOn(), isHurt = girl.getHitPoint() < 0.6f * girl.getMaxHitPoint();
    const char* button = isLocked && skills->isSkillReady(SkillType::Special) ? "Special"
                         : isLocked && skills->isSkillReady(SkillType::First) ? "Arm"
                         : isHurt && skills->isSkillReady(SkillType::Second)  ? "Leg"
                                                                              : "";
    if (*button) skilled_ = now;
    return button;
}

std::string SkilledPlayer::next() {
    const auto* units = UnitManager::Instance();
    const auto* battle = Battle::Instance();
    UnitBase* girl = units && battle && battle->IsInAction() && !battle->IsDemo() ? units->getCurrentPlayer() : nullptr;
    if (!girl || !girl->LockCtrl()) return "";
    if (const std::string side = step(*girl); !side.empty()) return side;
    if (const std::string button = skill(*girl); !button.empty()) return button;
    return girl->LockCtrl()->isLockOn() && girl->LockCtrl()->getTargetDist() < BladeRange ? "Combat" : "";
}
