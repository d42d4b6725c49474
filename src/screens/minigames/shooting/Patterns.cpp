/*
 * Sends enemies into a running game by several plans: timed groups, gifts during a boss fight,
 * marked places, the side away from the player, chance, and a formation on a spline. A pattern
 * prepares its lists and counters in begin and spawns in update as its own time passes. Most of
 * them learn through a callback when an enemy is gone and keep count with it, and these callbacks
 * are bound to the pattern with whileAlive. Models are either set on the pattern or looked up in
 * the wave manager's list.
 */
#include "screens/minigames/shooting/Patterns.h"
#include "core/Diagnostics.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "screens/minigames/shooting/GameManager.h"
#include <cmath>

COMPONENT(Shooting::PatternNormal)
COMPONENT(Shooting::PatternBoss)
COMPONENT(Shooting::PatternFuncStart)
COMPONENT(Shooting::PatternWait)
COMPONENT(Shooting::PatternPelling01)
COMPONENT(Shooting::PatternOtherSide)
COMPONENT(Shooting::PatternRandom)
COMPONENT(Shooting::PatternSpline)

namespace Shooting {

using Diagnostics::Error;
using engine::Random, engine::Vector2;
using Reason = Unit::ElemNode::DeadReason;

// Dereferenced unchecked, so patterns may only run while a game does.
static GameManager& game() { return *GameManager::Instance(); }

// `gone` is told when she is, for whatever reason; at once when there is no room for her.
static Unit::ControllerEnemy* spawn(Unit::ModelInfoEnemy& model, Vector2 pos, std::function<void()> gone) {
    // When this gives null, `gone` runs before the function returns, so callers must have done
    // their counting before they call.
    auto* enemy = dynamic_cast<Unit::ControllerEnemy*>(game().UnitManager()->spawn(model, pos));
    if (enemy)
        enemy->Target().setDeadCallback([gone = std::move(gone)](Reason) { gone(); });
    else
        gone();
    return enemy;
}

// --- groups

void PatternNormal::EnemyGroupData::fields(engine::Fields& f) {
    f("enemyName", enemyName);
    f("createEnemyNum", createEnemyNum);
    f("startPos", startPos);
    f("delaySec", delaySec);
    f("waitSec", waitSec);
    f("xinvert", xinvert);
    f("yinvert", yinvert);
}
void PatternNormal::fields(engine::Fields& f) { f("groupDataList_", groupDataList_); }

// A group that can't come is told and left out, or the run would stop here.
void PatternNormal::begin() {
    activeCount_ = 0;
    for (const EnemyGroupData& group : groupDataList_) {
        Unit::ModelInfoEnemy* enemy = game().Waves().enemy(game().Waves().enemyFindIndex(group.enemyName));
        const bool canCome = enemy && !group.startPos.empty();
        if (!canCome) Error::stop("the wave " + object()->name() + " can't send " + group.enemyName);
        // Pushed for groups that can't come as well, with nobody remaining, because update pairs
        // work and data by index.
        groupWorkList_.push_back({enemy, group.delaySec, canCome ? group.createEnemyNum : 0});
        // Counts those still to come along with those alive, so a pause between two enemies
        // doesn't look like the end.
        activeCount_ += groupWorkList_.back().remain;
    }
}

void PatternNormal::update(float dt) {
    for (size_t i = 0; i < groupWorkList_.size(); ++i) {
        const EnemyGroupData& group = groupDataList_[i];
        EnemyGroupWork& work = groupWorkList_[i];
        work.nowT -= dt;
        // Catches up after a long frame and keeps the rest of the time: at -0.6 with a waitSec of
        // 0.5 two come, and 0.4 is left. With no waitSec the whole group comes at once.
        for (; work.nowT <= 0 && work.remain > 0; --work.remain, work.nowT += group.waitSec) {
            // When there are fewer places than enemies the last one is used again: five enemies
            // and three places give 0, 1, 2, 2, 2. An empty list never gets here, as its group has
            // nobody remaining.
            const size_t number = std::min(size_t(group.createEnemyNum - work.remain), group.startPos.size() - 1);
            auto* enemy =
                spawn(*work.enemy, group.startPos[number], engine::whileAlive(*this, [this] { --activeCount_; }));
            // The loop's step still runs, so an enemy without room is used up and not tried again;
            // the callback has already taken it off the count.
            if (!enemy) continue;
            // Turned over by the group or by the whole wave, but not when both ask for it.
            enemy->xinvert = group.xinvert != xinvert;
            enemy->yinvert = group.yinvert != yinvert;
        }
    }
}

// --- the boss

void PatternBoss::EnemyGroupData::fields(engine::Fields& f) {
    f("enemyName", enemyName);
    f("delaySec", delaySec);
    f("waitSec", waitSec);
    f("defaultXpos", defaultXpos);
}
void PatternBoss::fields(engine::Fields& f) { f("itemEnemy_", itemEnemy_); }

void PatternBoss::begin() {
    boss_ = game().BossManager()->spawn();
    if (!boss_) Error::stop("the shooting game has no boss");
    // waitSec holds only for the first gift; later ones wait for delaySec.
    if (!itemEnemy_.empty()) itemEnemyWait_ = itemEnemy_.front().waitSec;
}
void PatternBoss::update(float dt) {
    // The wait stands still while there is no player, while one has full power, or while a gift is
    // still about.
    const auto* player = game().Player();
    if (itemEnemy_.empty() || !player || game().Score().powupLevel >= player->PowerUpNum() || itemEnemyCount_ > 0)
        return;
    itemEnemyWait_ -= dt;
    const EnemyGroupData& gift = itemEnemy_.front();
    // Only the first entry of the list is ever sent.
    Unit::ModelInfoEnemy* enemy = game().Waves().enemy(game().Waves().enemyFindIndex(gift.enemyName));
    if (itemEnemyWait_ > 0 || !enemy) return;
    itemEnemyWait_ = gift.delaySec;
    // Counted before the spawn, since the callback may run within it and must find this one to
    // take off.
    ++itemEnemyCount_;
    // Sides take turns, beginning with the given one: a defaultXpos of 2 gives 2, -2, 2.
    const float x = itemEnemyCreateCount_++ % 2 ? -gift.defaultXpos : gift.defaultXpos;
    // The wait is set anew when the gift is gone, so the pause is measured from there and not from
    // its coming.
    spawn(*enemy, {x, 0}, engine::whileAlive(*this, [this] {
        if (--itemEnemyCount_ > 0) return;
        itemEnemyCount_ = 0;
        itemEnemyWait_ = itemEnemy_.front().delaySec;
    }));
}

// --- the clock

void PatternFuncStart::begin() {
    // The run's time doesn't pass until this pattern has waited and started the clock; a waitSec
    // of 0 does so at the first update.
    t_ = waitSec;
    isEnd_ = false;
}
void PatternFuncStart::update(float dt) {
    t_ -= dt;
    if (t_ > 0) return;
    game().Clock().start();
    isEnd_ = true;
}

// --- where children lie

void PatternPelling01::fields(engine::Fields& f) {
    f("enemyInfo", enemyInfo);
    f("delay", delay);
}
void PatternPelling01::begin() {
    // The list of places stays empty then, so update sends nobody.
    if (!enemyInfo) return Error::stop("the wave " + object()->name() + " has nobody to send");
    for (engine::Transform* child : transform()->children()) {
        // The children only mark places: each position is noted, and the marker hidden.
        putData_.push_back({child->localPosition().x, child->localPosition().y});
        child->object()->setActive(false);
    }
}
void PatternPelling01::update(float dt) {
    t_ += dt;
    // Times come from the index and not from a sum, so they don't drift. With a delay of 0.5 three
    // enemies come at 0, 0.5 and 1 seconds.
    for (; index_ < putData_.size() && t_ >= float(index_) * delay; ++index_)
        spawn(*enemyInfo, putData_[index_], engine::whileAlive(*this, [this] { ++deadCount_; }));
}

// --- from the other side

void PatternOtherSide::fields(engine::Fields& f) {
    f("enemyListIndex_", enemyListIndex_);
    f("count_", count_);
    f("basePosY_", basePosY_);
    f("randomPos_", randomPos_);
    f("delay_", delay_);
    f("interval_", interval_);
}
void PatternOtherSide::begin() {
    const auto* player = game().Player();
    if (!player) return;
    if (!game().Waves().enemy(enemyListIndex_)) return Error::stop("指定EnemyはEnemyListで選択できません");
    // Mirrored from where the player is at this moment, and not followed later: a player at 1.5
    // brings them in around -1.5.
    center_ = {-player->Pos().x, basePosY_};
    isActive_ = true;
}
void PatternOtherSide::update(float dt) {
    time_ += dt;
    // With delay_ 1 and interval_ 0.5 they come at 1, 1.5 and 2 seconds, several in one frame if
    // it was long.
    for (; curIndex_ < count_ && time_ >= delay_ + float(curIndex_) * interval_; ++curIndex_) {
        // Rolled for each enemy, up to randomPos_ to either side of the centre.
        const Vector2 off{Random::range(-randomPos_.x, randomPos_.x), Random::range(-randomPos_.y, randomPos_.y)};
        spawn(*game().Waves().enemy(enemyListIndex_), center_ + off,
              engine::whileAlive(*this, [this] { ++goneCount_; }));
    }
}

// --- anywhere

void PatternRandom::update(float dt) {
    t_ += dt;
    // Rates belong to the enemy list by index, and the shorter of the two sets the end.
    for (size_t i = 0; i < game().Waves().EnemyList().size() && i < dummySpawnRate_.size(); ++i) {
        const float rate = dummySpawnRate_[i];
        auto* enemy = game().Waves().enemy(int(i));
        // The rate is in enemies a second: at 0.5 one comes at 2 seconds, the next at 4. A frame
        // brings at most one of a kind, and nobody counts them afterwards.
        if (enemy && std::trunc(t_ * rate) != std::trunc((t_ - dt) * rate))
            spawn(*enemy, {Random::range(-2.5f, 2.5f), Random::range(6.f, 8.f)}, [] {});
    }
}

// --- along a spline

void PatternSpline::fields(engine::Fields& f) {
    f("spline2D_", spline2D_);
    f("modelInfoEnemy_", modelInfoEnemy_);
    f("speedOrTime_", speedOrTime_);
    f("interpolation_", interpolation_);
}

int PatternSpline::getEnemyCount() const {
    // An inactive formation counts as empty, whoever is still flying.
    if (!formation2D_ || !formation2D_->isActive()) return 0;
    return int(std::ranges::count_if(ctrlBases_, [](const auto* enemy) { return enemy != nullptr; }));
}
void PatternSpline::begin() {
    formation2D_ = get<Formation2D>();
    if (!formation2D_ || !modelInfoEnemy_)
        return Error::stop("the wave " + object()->name() + " has no formation, or nobody in it");
    formation2D_->setEnabled(false); // it moves with the wave
    formation2D_->setSpline(spline2D_);
    formation2D_->setSpeed(speedOrTime_);
    formation2D_->setInterpolation(interpolation_);
    // Brings the formation to its starting state before its members are read and the enemies
    // placed.
    formation2D_->UpdateFrame();
    members_ = formation2D_->members();
    // Slots exist before the first spawn, as the callback may clear one while spawn is still
    // running; the null it returns then is stored as well.
    ctrlBases_.assign(members_.size(), nullptr);
    for (size_t i = 0; i < members_.size(); ++i)
        ctrlBases_[i] = spawn(*modelInfoEnemy_, {0, 100}, engine::whileAlive(*this, [this, i] {
            if (i < ctrlBases_.size()) ctrlBases_[i] = nullptr;
        }));
    // They were spawned far above, at y 100, and are brought to their places before begin ends.
    place();
}
void PatternSpline::place() {
    const engine::Vector3 at = formation2D_->transform()->localPosition();
    for (size_t i = 0; i < ctrlBases_.size(); ++i) {
        // The two positions are simply added, so a turn or scale of the formation itself has no
        // effect here.
        const engine::Vector3 own = members_[i]->localPosition();
        // A lost enemy leaves its slot empty, and the others keep their places in the formation.
        if (ctrlBases_[i]) ctrlBases_[i]->setPosition({at.x + own.x, at.y + own.y});
    }
}
void PatternSpline::update(float) {
    // The formation moves first, or the enemies would trail it by a frame.
    formation2D_->UpdateFrame();
    place();
}

}
