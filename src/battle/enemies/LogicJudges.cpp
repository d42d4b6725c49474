// The conditions of decision logics.
#include "battle/Battle.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/BulletBase.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/enemies/ActionCtrlJudgeFuncs.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/LogicCtrl.h"
#include "battle/enemies/Radar.h"
#include "battle/enemies/RadarManager.h"
#include "battle/enemies/UnitActionTypes.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Attribute.h"
#include "core/time/AppTime.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include <cmath>

using Judge = UnitCtrl::UnitAction::ActionCtrlJudgeFuncs;
using Operant = LogicJudgeOperant;
using SkillType = BattleUI::SkillType;
using Category = UnitCtrl::Skill::ActiveSkill::Category;

static constexpr bool compare(Operant operant, float value, float bound) {
    return LogicJudgeOperantHelper::compareByOperant(operant, value, bound);
}
static constexpr float Endless = std::numeric_limits<float>::max();

bool LogicCtrl::CheckJudgeParams(const LogicJudge& judge, bool contains) {
    bool result = true, isSettled = false;
    for (size_t i = 0; i < judge.decisions.size(); ++i) {
        const LogicJudgeDecision& decision = judge.decisions[i];
        const bool isTrue = checkJudgeDecision(decision, contains); // also when all is settled: it may count
        const bool isOr = decision.Priority() == LogicJudgePriority::Or;
        if (i == 0)
            result = isTrue;
        else if (isSettled || (result && isOr))
            isSettled = true;
        else
            result = isOr ? isTrue : result && isTrue;
    }
    return result;
}

bool LogicCtrl::checkJudgeDecision(const LogicJudgeDecision& decision, bool contains) {
    const auto number = [&](int index) { return decision.GetTypeParamFloat(index); };
    const auto operant = [&](int index) { return Operant(decision.GetTypeParamInt(index)); };
    const auto method = [&](int index) { return LogicJudgeMethod(decision.GetTypeParamInt(index)); };
    const auto part = [&] { return enemyBase_->GetChildUnit(decision.GetTypeParamInt(0)); };
    const bool hasPart = enemyBase_ && decision.GetTypeParamInt(0) < enemyBase_->ChildCount();
    switch (decision.Type()) {
    case LogicJudgeType::Random: // small enemies don't hesitate
        return !contains && ((enemyBase_ && !isBoss_) || float(engine::Random::range(0, 100)) < number(0));
    case LogicJudgeType::Repeat:
    case LogicJudgeType::RepeatOrUnder:
    case LogicJudgeType::RepeatOrOver: return checkRepeat(decision, contains);
    case LogicJudgeType::WaitTime:
    case LogicJudgeType::WaitTime2: return checkWait(decision);

    case LogicJudgeType::LifeRate: return compare(operant(1), valueOf(unitBase_, method(2)), number(0));
    case LogicJudgeType::LifePast: return checkPast(decision, valueOf(unitBase_, method(1)), number(0));
    case LogicJudgeType::PartLifeRate: return hasPart && compare(operant(2), valueOf(part(), method(3)), number(1));
    case LogicJudgeType::PartLifePast: return hasPart && checkPast(decision, valueOf(part(), method(2)), number(1));

    case LogicJudgeType::OffenceDist: return targetDist_ >= 0 && compare(operant(1), targetDist_, number(0));
    case LogicJudgeType::OffenceAngle: return targetAngle() >= 0 && compare(operant(1), targetAngle(), number(0));
    case LogicJudgeType::DefenceDist: return Judge::isMatchDefenseDist(*unitBase_, operant(1), number(0));
    case LogicJudgeType::AnybodyDist: return Judge::isMatchAnybodyDist(*unitBase_, operant(1), number(0));
    case LogicJudgeType::DefenceAngle: return Judge::isMatchDefenseAngle(*unitBase_, operant(1), number(0));
    case LogicJudgeType::AnybodyAngle: return Judge::isMatchAnybodyAngle(*unitBase_, operant(1), number(0));
    case LogicJudgeType::WeaponRange:
        return shotCtrl_ &&
               compare(operant(2), targetDist_ - shotCtrl_->calcShotRange(unitBase_, decision.GetTypeParamInt(0)),
                       number(1));
    case LogicJudgeType::WeaponRange2: {
        if (!shotCtrl_) return false;
        const bool isFinish =
            UnitActionWeaponRangeType(decision.GetTypeParamInt(0)) == UnitActionWeaponRangeType::AltSpFinish;
        return compare(operant(2), targetDist_ - (isFinish ? shotCtrl_->calcFinishSpRange(unitBase_) : 0), number(1));
    }
    case LogicJudgeType::AttackRange: {
        const AttackBase* attack =
            attackCtrl_ ? attackCtrl_->getAttackBase(AttackType(decision.GetTypeParamInt(0))) : nullptr;
        const ComboPattern* strike = attack ? attack->getComboPattern(1) : nullptr;
        return strike && compare(operant(2), targetDist_ - strike->chaseDist, number(1));
    }

    case LogicJudgeType::SkillReady: return checkSkillReady(decision);
    case LogicJudgeType::SpecialEnd:
        return !mainCtrl_ || !skillCtrl_ ||
               (!skillCtrl_->isSkillReady(SkillType::Special) && !skillCtrl_->IsExecSpSkill());
    case LogicJudgeType::IsLockOn: return decision.GetTypeParamBool(0) == (lockCtrl_ && lockCtrl_->getLockTarget());
    case LogicJudgeType::OnShot: {
        const auto& bullets = unitBase_->AimBullets();
        if (LogicJudgeConscious(decision.GetTypeParamInt(0)) == LogicJudgeConscious::Anybody) return !bullets.empty();
        const UnitBase* target = lockedUnit();
        return target && std::any_of(bullets.begin(), bullets.end(),
                                     [&](const BulletBase* it) { return it && it->getOwnerUnit() == target; });
    }
    case LogicJudgeType::BulletDistance: {
        Radar* radar = RadarManager::Instance() ? RadarManager::Instance()->getOrAlloc(unitBase_, number(0)) : nullptr;
        return radar &&
               std::any_of(radar->InsideBullets().begin(), radar->InsideBullets().end(), [&](const BulletBase* it) {
                   return matchesBullet(it, LogicJudgeConscious(decision.GetTypeParamInt(1)),
                                        decision.GetTypeParamInt(2));
               });
    }
    case LogicJudgeType::OnHit: {
        const auto& bullets = unitBase_->HitBullets();
        return std::any_of(bullets.begin(), bullets.end(), [&](const BulletBase* it) {
            return matchesBullet(it, LogicJudgeConscious(decision.GetTypeParamInt(0)), decision.GetTypeParamInt(1));
        });
    }
    case LogicJudgeType::BadStatus:
        return unitBase_->BadStatusCtrl() &&
               unitBase_->BadStatusCtrl()->isActiveBadStatus(decision.GetTypeParamString(0));
    case LogicJudgeType::CrueAliveCount: return checkCrueAliveCount(decision);
    case LogicJudgeType::DemoState: return checkDemo(decision);
    case LogicJudgeType::IsInfighter: return isInfighter();
    case LogicJudgeType::RingOut: return isRingOut(decision.GetTypeParamBool(0));
    case LogicJudgeType::Round: {
        const int from = decision.GetTypeParamInt(0), below = decision.GetTypeParamInt(1),
                  round = unitBase_->getRound();
        return (from == 0 || round >= from) && (below == 0 || round < below);
    }
    case LogicJudgeType::StopLimit: return enemyBase_ && enemyBase_->IsStopedLimit();
    case LogicJudgeType::SupportRestTime: return compare(operant(1), supportRestTime(), number(0));
    case LogicJudgeType::SpAltShotRestTime: return compare(operant(1), spAltShotRestTime(), number(0));
    case LogicJudgeType::AnyFlag: return checkAnyFlag(decision);
    case LogicJudgeType::WeaponType:
    case LogicJudgeType::BulletType: break;
    }
    return false;
}

// --- those that count

bool LogicCtrl::checkRepeat(const LogicJudgeDecision& decision, bool contains) {
    if (contains) return false;
    float& count = judgeCounts_[&decision];
    const float times = std::ceil(count), bound = decision.GetTypeParamFloat(0);
    if (decision.Type() == LogicJudgeType::Repeat) {
        count += 1;
        return times >= bound;
    }
    count = std::min(times, bound) + 1;
    return compare(decision.Type() == LogicJudgeType::RepeatOrUnder ? Operant::Under : Operant::Above, times, bound);
}

bool LogicCtrl::checkPast(const LogicJudgeDecision& decision, float value, float bound) {
    return std::exchange(judgeCounts_[&decision], value) > bound && value <= bound;
}

bool LogicCtrl::checkWait(const LogicJudgeDecision& decision) {
    float& seconds = judgeCounts_[&decision];
    return decision.GetTypeParamFloat(0) <= std::exchange(seconds, seconds + Common::AppTime::DeltaTime());
}

// --- hit points and places

float LogicCtrl::valueOf(const UnitBase* unit, LogicJudgeMethod method) {
    if (!unit) return 0;
    if (method == LogicJudgeMethod::Persent) return unit->getHitPointRatio() * 100;
    if (method != LogicJudgeMethod::Value) return 0;
    // Once the battle is lost nobody begins to die any more.
    const AreaManager* area = Battle::Instance() ? Battle::Instance()->AreaMan() : nullptr;
    return std::max(unit->getHitPoint(), area && area->FinishCondition().IsGameOver() ? 2.0f : -Endless);
}

bool LogicCtrl::isRingOut(bool withHeight) const {
    const engine::Vector3 at = unitBase_->transform()->position();
    const UnitManager& manager = *UnitManager::Instance();
    return (withHeight && std::abs(at.y) > manager.MovableHeight) ||
           at.x * at.x + at.z * at.z > manager.MovableRadius * manager.MovableRadius;
}

const UnitBase* LogicCtrl::lockedUnit() const {
    const TargetBase* target = lockCtrl_ ? lockCtrl_->getLockTarget() : nullptr;
    return target ? target->getUnitBase() : nullptr;
}

bool LogicCtrl::matchesBullet(const BulletBase* bullet, LogicJudgeConscious whose, int attributes) const {
    using Common::Attribute;
    const UnitBase* target = whose == LogicJudgeConscious::Lockon ? lockedUnit() : nullptr;
    if (target && !(bullet && bullet->getOwnerUnit() == target)) return false;
    return attributes == 0 ||
           (bullet && Attribute::FirstFlagHelper::contains(Attribute::FirstFlag(attributes),
                                                           Attribute::First(bullet->Attribute1st())));
}

// --- enemies

bool LogicCtrl::checkDemo(const LogicJudgeDecision& decision) const {
    if (!enemyBase_) return true;
    bool isPlayed;
    switch (LogicJudgeDemo(decision.GetTypeParamInt(0))) {
    case LogicJudgeDemo::EnableBossDemo: isPlayed = enemyBase_->isPlayDemo(); break;
    case LogicJudgeDemo::EnableBossDemoAppear: isPlayed = enemyBase_->isPlayDemoAppear(); break;
    case LogicJudgeDemo::EnableBossDemoDefeat: isPlayed = enemyBase_->isPlayDemoDefeat(); break;
    case LogicJudgeDemo::FinishBossDemo: return enemyBase_->isDemoFinish;
    default: return false;
    }
    const Battle* battle = Battle::Instance();
    if (isPlayed && battle && battle->WaveMan() && battle->CutMan()) battle->CutMan()->setPlayDemoStatus(true);
    return isPlayed;
}

bool LogicCtrl::checkCrueAliveCount(const LogicJudgeDecision& decision) const {
    const int kind = decision.GetTypeParamInt(0), bound = decision.GetTypeParamInt(1);
    const Operant operant = Operant(decision.GetTypeParamInt(2));
    if (!enemyBase_ || !enemyBase_->enemyParams() || size_t(kind) >= enemyBase_->enemyParams()->childIds.size())
        return false;
    const std::string& id = enemyBase_->enemyParams()->childIds[size_t(kind)];
    int count = 0;
    for (const EnemyBase::Units* list : {&enemyBase_->CrueUnits(), &std::as_const(enemyBase_->childUnits)})
        for (const UnitBase* unit : *list) {
            const EnemyBase* enemy = unit && unit->isAlive ? unit->EnemyBase() : nullptr;
            count += enemy && enemy->enemyParams() && enemy->GetEnemyId() == id;
        }
    // At least none is true only where there is one.
    return operant == Operant::Under ? count <= bound : operant == Operant::Above && count >= std::max(bound, 1);
}

// --- characters

bool LogicCtrl::checkSkillReady(const LogicJudgeDecision& decision) const {
    const auto slot = SkillType(decision.GetTypeParamInt(0));
    if (!mainCtrl_ || !skillCtrl_ || !skillCtrl_->isSkillReady(slot)) return false;
    const auto category = Category(decision.GetTypeParamInt(1));
    return int(category) == 0 || skillCtrl_->getActiveSkill(slot)->isCategory(category);
}

bool LogicCtrl::isInfighter() const {
    if (!mainCtrl_ || !skillCtrl_) return false;
    const auto has = [&](SkillType slot, Category category) {
        const auto* skill = skillCtrl_->getActiveSkill(slot);
        return skill && skill->isCategory(category);
    };
    return has(SkillType::Special, Category::Attack) || has(SkillType::First, Category::AttackSupport) ||
           has(SkillType::Second, Category::AttackSupport);
}

UnitSupportCtrl* LogicCtrl::supportCtrl() const { return mainCtrl_ ? mainCtrl_->getSupportCtrl() : nullptr; }

float LogicCtrl::supportRestTime() const {
    UnitSupportCtrl* support = supportCtrl();
    const float rest = support ? support->getSupportInfo().activeRestTime : -1;
    return rest < 0 ? Endless : rest;
}

float LogicCtrl::spAltShotRestTime() const {
    const auto* skill = shotCtrl_ && shotCtrl_->IsExecSpAltShot() && skillCtrl_
                            ? skillCtrl_->getActiveSkill(SkillType::Special)
                            : nullptr;
    const float rest = skill ? skill->EffectRestTime() : 0;
    return rest < 0 ? Endless : rest;
}

bool LogicCtrl::checkAnyFlag(const LogicJudgeDecision& decision) const {
    const auto flag = UnitActionAnyFlagType(decision.GetTypeParamInt(0));
    if (flag == UnitActionAnyFlagType::VcolonyStage)
        return WaveManager::Instance() && WaveManager::Instance()->hasVMedium();
    UnitSupportCtrl* support = supportCtrl();
    if (!support) return false;
    switch (flag) {
    case UnitActionAnyFlagType::SupporterAppearCountIsFirst: return support->ActivateCount() == 1;
    case UnitActionAnyFlagType::SupporterAppearCountIsOddNumber: return support->ActivateCount() % 2 != 0;
    case UnitActionAnyFlagType::SupporterAppearCountIsEvenNumber: return support->ActivateCount() % 2 == 0;
    default: return false;
    }
}
