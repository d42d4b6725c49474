/*
 * Takes a battle into a film or demo and back out of it. The CutDemoUnit functions each change one
 * side of a single player unit, and the manager's methods run them over the player list. Enemies
 * and gimmicks are switched off as whole objects and remembered in pushPauseData_, which
 * popPauseAny reads to bring back just those. inBattleDemoSetup and inBattleDemoRelease frame a
 * demo on the field, while resetPlayer undoes a film's use of the players, once for each time
 * isPlayerUse_ was set.
 */
#include "battle/cameras/CutDemoPause.h"
#include "battle/Battle.h"
#include "battle/ProgressManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitLookAtCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Mesh.h"
#include "sound/Player.h"
#include <algorithm>
#include <map>

using engine::Ref, engine::Vector3;

// --- one player unit

namespace CutDemoUnit {

// A supporter counts as active as soon as her state has left Ready. A unit without a main or
// support control gives false, so callers needn't check first.
static bool isActiveSupporter(const UnitBase& unit) {
    UnitSupportCtrl* support = unit.MainCtrl() ? unit.MainCtrl()->getSupportCtrl() : nullptr;
    return support && unit.MainCtrl()->Supporter && support->getSupportInfo().state != SupportState::Ready;
}
bool isOther(const UnitBase& unit) {
    return unit.MainCtrl() && (unit.MainCtrl()->Reserve || unit.MainCtrl()->Supporter);
}

// A film goes to where she is put: nothing that has pushed or pulled her goes on.
void resetMove(UnitBase& unit) {
    unit.resetKnockBackParams();
    // Knock-back is held by the unit itself, so it is cleared above even for a unit that has no
    // MoveCtrl.
    if (!unit.MoveCtrl()) return;
    unit.MoveCtrl()->resetMove();
    unit.MoveCtrl()->resetAttractionParams();
}

// The direction is a vector from the unit, not a point in the world, so the branch that uses the
// transform adds her position before lookAt. A unit with no LookAtCtrl keeps her heading in the
// other branch.
void setLookAt(UnitBase& unit, Vector3 direction) {
    const Battle* battle = Battle::Instance();
    if (battle && battle->ProgressMan() && battle->ProgressMan()->IsEnableResetBossPosition())
        unit.transform()->lookAt(unit.transform()->position() + direction);
    else if (unit.LookAtCtrl())
        unit.LookAtCtrl()->setLookAt(direction);
}

void setEnable(UnitBase& unit, bool isEnabled) {
    UnitMainCtrl* main = unit.MainCtrl();
    // Only enabling is refused for a supporter who is still Ready; disabling goes through for her
    // too. Callers can therefore enable a whole list without sorting it first.
    if (!main || (isEnabled && main->Supporter && !isActiveSupporter(unit))) return;
    isEnabled ? main->enableCtrl(false, false) : main->disableCtrl(false, false);
}

void setVisible(UnitBase& unit, bool isVisible) {
    UnitAvatarCtrl* avatar = unit.AvatarCtrl();
    if (!unit.MainCtrl() || !avatar) return;
    avatar->setEnabled(isVisible);
    avatar->EnableUpdate = !isVisible;
    avatar->setActiveAvatarObj(isVisible);
}

using Face = std::map<std::string_view, float>; // shapes, and how much of them, up to 100

// The share scales the weights of the table: a weight of 55 becomes 55 with share 1 and 0 with
// share 0. Shapes that the table doesn't name are left as they are.
static void wear(const UnitBase& unit, const Face& shapes, float share) {
    const engine::Object* figure = unit.AvatarCtrl() ? unit.AvatarCtrl()->getAvatarObj() : nullptr;
    if (!figure) return;
    for (auto* face : figure->getAllInChildren<engine::SkinnedMeshRenderer>(true))
        for (const auto& [shape, weight] : shapes)
            if (const int i = face->sharedMesh() ? face->sharedMesh()->blendShape(shape) : -1; i >= 0)
                face->setBlendShapeWeight(i, weight * share);
}

static const Face Resolved[] = {{{"brow_angry", 100}, {"mouth_smile", 100}, {"mouth_paku1", 55}},
                                {{"brow_angry", 70}, {"mouth_sad", 30}, {"eyes_pati", 18}},
                                {{"brow_angry", 100}, {"mouth_smile", 100}, {"eyes_pati", 12}},
                                {{"brow_angry", 60}, {"mouth_paku1", 40}, {"eyes_wide", 30}}};
static const Face Glad[] = {{{"mouth_smile", 100}, {"mouth_paku1", 35}},
                            {{"eyes_smile", 100}, {"mouth_smile", 100}, {"mouth_paku1", 35}},
                            {{"eyes_wink", 100}, {"mouth_smile", 100}, {"mouth_paku1", 35}},
                            {{"eyes_smile", 100}, {"mouth_smile", 100}, {"mouth_paku1", 35}}};

// The place wraps round the table, so with four faces place 5 wears the one at index 1. Other
// kinds of film leave the face alone.
void setFace(const UnitBase& unit, CutType film, size_t place) {
    if (film == CutType::StageStart) wear(unit, Resolved[place % std::size(Resolved)], 1);
    if (film == CutType::StageEnd) wear(unit, Glad[place % std::size(Glad)], 1);
}

// Nobody records which face was put on, so every shape named in either table goes to 0. A shape
// added to a table is covered without a change here.
void resetFace(const UnitBase& unit) {
    for (const Face& face : Resolved) wear(unit, face, 0);
    for (const Face& face : Glad) wear(unit, face, 0);
}

static void request(UnitBase& unit, const char* motion, bool isFading) {
    if (unit.AvatarCtrl()) unit.AvatarCtrl()->requestAnim({.id = motion, .fade = isFading});
}

}

using namespace CutDemoUnit;

// --- all others

// An animator that was away begins anew, and enemies don't ask again for a motion that they believe to play.
static void hide(UnitBase* unit, std::vector<Ref<UnitBase>>& hidden) {
    // What is already inactive is not listed, so show won't wake a unit that something else had
    // switched off.
    if (!unit || !unit->object()->isActive()) return;
    for (auto* animator : unit->object()->getAllInChildren<engine::Animator>(true)) animator->keepState = true;
    unit->object()->setActive(false);
    hidden.push_back(unit);
}
static void show(std::vector<Ref<UnitBase>>& hidden) {
    // The list is emptied before the loop starts, so a second call finds nothing to show. Units
    // that have gone in the meantime are skipped.
    for (const Ref<UnitBase>& unit : std::exchange(hidden, {}))
        if (unit) unit->object()->setActive(true);
}

void CutDemoManager::pushPauseAny(UnitBase* excludeEnemy, bool isVisibleGimmick) {
    const auto* units = UnitManager::Instance();
    // Only what findRelatedEnemies puts in this list stays on the field. With no enemy to spare it
    // stays empty, and every enemy is hidden.
    Units related;
    if (excludeEnemy && excludeEnemy->EnemyBase()) excludeEnemy->EnemyBase()->findRelatedEnemies(related, true);
    // The loop runs over a copy, so switching units off can't disturb it if the manager's own list
    // changes.
    for (const Ref<UnitBase>& enemy : Units(units->getEnemyList()))
        if (std::ranges::find(related, enemy) == related.end()) hide(enemy, pushPauseData_->pushedEnemyList);
    if (auto* effects = EffectManager::Instance()) effects->pushPauseEffect(*pushPauseData_);
    if (isVisibleGimmick) return;
    for (const Ref<UnitBase>& gimmick : Units(units->getGimmickList()))
        hide(gimmick, pushPauseData_->pushedGimmickList);
}

void CutDemoManager::popPauseAny() {
    show(pushPauseData_->pushedEnemyList);
    if (auto* effects = EffectManager::Instance()) effects->popPauseEffect(*pushPauseData_);
    show(pushPauseData_->pushedGimmickList);
    // Exclusions last for one pause only; the next demo has to add its own.
    pushPauseData_->excludePauseBodies.clear();
}

void CutDemoManager::addExcludeEffectInDemo(EnemyBase*, Common::EffectBody* effect) {
    pushPauseData_->excludePauseBodies.push_back(effect);
}

// --- the players

// The one in front, then the others. A supporter comes second or last.
CutDemoManager::Units CutDemoManager::makeIndexList(bool isPartnerFirst) const {
    constexpr size_t most = 4;
    Units all = UnitManager::Instance()->getPlayerSortList();
    std::erase(all, nullptr);
    const Battle* battle = Battle::Instance();
    const auto isFirst = [&](const Ref<UnitBase>& unit) {
        // Online the first is the player's own slot; offline it is whoever is neither reserve nor
        // supporter.
        return battle->IsOnlineMode() ? unit->objId.PlayerSlot() == battle->MyPlayerNum() : !isOther(*unit);
    };
    const auto isSupporter = [&](const Ref<UnitBase>& unit) {
        // Online nobody ranks as a supporter, so isPartnerFirst changes nothing there.
        return !battle->IsOnlineMode() && unit->MainCtrl() && unit->MainCtrl()->Supporter;
    };
    // Equal ranks keep the order of the player list. Offline, a reserve, a supporter and a main
    // unit rank 2, 3 and 0, which gives main, reserve, supporter; with isPartnerFirst the
    // supporter ranks 1 and comes second.
    std::ranges::stable_sort(all, {}, [&](const Ref<UnitBase>& unit) {
        return isFirst(unit) ? 0 : !isSupporter(unit) ? 2 : isPartnerFirst ? 1 : 3;
    });
    // Cut only after sorting, so those who drop out are the last in rank.
    if (all.size() > most) all.resize(most);
    return all;
}

void CutDemoManager::setToAreaStart(UnitBase& unit) {
    const WaveManager* waves = Battle::Instance()->WaveMan();
    const int slot = unit.objId.PlayerSlot();
    // The parent comes first because the rotation below is local to it.
    unit.transform()->setParent(UnitManager::Instance()->transform());
    unit.transform()->setPosition(waves->getPlayerPos(slot));
    unit.transform()->setLocalRotation(waves->getPlayerRot(slot));
}

// As the area has her begin, which needn't be towards the map's end.
static Vector3 startingWay(const UnitBase& unit) {
    const WaveManager* waves = Battle::Instance() ? Battle::Instance()->WaveMan() : nullptr;
    return waves ? waves->getPlayerRot(unit.objId.PlayerSlot()) * Vector3::forward() : Vector3::forward();
}

void CutDemoManager::resetPlayer(bool isReset) {
    // The mark is cleared before the checks below, so a repeated call does nothing.
    if (!std::exchange(isPlayerUse_, false)) return;
    const auto* units = UnitManager::Instance();
    if (!units || !Battle::Instance() || !Battle::Instance()->WaveMan()) return;
    for (const Ref<UnitBase>& unit : units->getPlayerSortList()) {
        if (!unit) continue;
        resetFace(*unit);
        isReset ? setToAreaStart(*unit) : unit->transform()->setParent(units->transform());
    }
    if (isReset) initPlayer();
}

void CutDemoManager::initPlayer() {
    const auto* units = UnitManager::Instance();
    if (!units) return;
    for (const Ref<UnitBase>& unit : units->getPlayerSortList()) {
        if (!unit) continue;
        resetMove(*unit);
        CutDemoUnit::setLookAt(*unit, startingWay(*unit));
        setEnable(*unit, false);
        if (isOther(*unit)) setVisible(*unit, false);
        request(*unit, "b18", true);
    }
}

// --- around a demo on the field

void CutDemoManager::inBattleDemoSetup(EnemyBase* boss) {
    Battle* battle = Battle::Instance();
    battle->ProgressMan()->stopWarning();
    battle->WaveMan()->destroyAllSpPoints();
    if (auto* camera = BattleCameraCtrl::Instance()) camera->enableSpeedParticle(false);
    Sound::Player::stopAllSE();
    // Actions are broken off before the units are moved and lose their control.
    UnitManager::Instance()->abortPlayerUnitAction();
    pushPauseAny(boss ? boss->UnitBase() : nullptr, false);
    for (const Ref<UnitBase>& unit : UnitManager::Instance()->getPlayerSortList()) {
        if (!unit) continue;
        setToAreaStart(*unit);
        resetMove(*unit);
        CutDemoUnit::setLookAt(*unit, startingWay(*unit));
        setEnable(*unit, false);
        // Here the unit in front is hidden as well, unlike in initPlayer; inBattleDemoRelease
        // decides who is seen again.
        setVisible(*unit, false);
    }
}

void CutDemoManager::inBattleDemoRelease(bool isReset, std::optional<Vector3> target) {
    popPauseAny();
    for (const Ref<UnitBase>& unit : UnitManager::Instance()->getPlayerSortList()) {
        if (!unit) continue;
        // Must come before the direction is worked out, which is measured from where she then
        // stands: from (0, 0, 2) a target at (0, 0, 10) gives (0, 0, 8). Without a target she
        // keeps facing her own forward.
        if (isReset) setToAreaStart(*unit);
        if (unit->AvatarCtrl()) unit->AvatarCtrl()->resetEquipScale();
        resetMove(*unit);
        const engine::Transform* place = unit->transform();
        CutDemoUnit::setLookAt(*unit, target ? *target - place->position() : place->forward());
        // Reserves stay hidden, and a supporter returns only if she was already active.
        setVisible(*unit, !isOther(*unit) || isActiveSupporter(*unit));
        setEnable(*unit, true);
        request(*unit, "a01", false);
    }
}
