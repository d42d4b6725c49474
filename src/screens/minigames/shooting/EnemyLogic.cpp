/*
 * Steers enemies frame by frame in one of three ways, chosen by name in create. setup has to come
 * first, since it stores the owner through which position, weapons and model are reached; update
 * then moves the owner, fires, and answers false once the enemy should go. Shots in the two
 * player-seeking logics are timed by comparing accumulated time before and after the frame, and
 * both aim through the shared helper, which copes with there being no player.
 */
#include "screens/minigames/shooting/EnemyLogic.h"
#include "math/Statics.h"
#include "screens/minigames/shooting/GameManager.h"
#include "screens/minigames/shooting/Shooting.h"
#include "screens/minigames/shooting/Units.h"
#include <cmath>

namespace Shooting::Unit {

using engine::Vector2;

static constexpr Vector2 Up{0, 1};
static const ControllerPlayer* player() { return GameManager::Instance()->Player(); }
// Whether so many beats a second have one between now and `dt` ago.
static bool isBeat(float now, float dt, float beats = 1) {
    // Compares the count of whole beats before and after the frame. With 2 beats, now 1.02 and dt
    // 0.05, 2.04 and 1.94 are cut to 2 and 1, so there is one. A long frame still gives a single
    // beat.
    return std::trunc(beats * now) != std::trunc(beats * (now - dt));
}

std::unique_ptr<EnemyLogicBase> EnemyLogicBase::create(const std::string& logicName) {
    if (logicName == "AI001") return std::make_unique<EnemyLogicAI001>();
    if (logicName == "AI002") return std::make_unique<EnemyLogicAI002>();
    return std::make_unique<EnemyLogicDefault>();
}
float EnemyLogicBase::aim() const {
    return player() ? PMath::Vector2Helper::angleS180(Up, player()->Pos() - owner_->Target().pos) : 0;
}
void EnemyLogicBase::fireMain(float angle) {
    // An enemy without a weapon of this name simply doesn't shoot.
    if (WeaponCtrl* weapon = owner_->findWeapon("main")) weapon->fire(angle);
}

// --- along a path

void EnemyLogicDefault::setup(ControllerEnemy& owner) {
    EnemyLogicBase::setup(owner);
    for (auto& [name, weapon] : owner.Weapons()) weapon.fire();
}
bool EnemyLogicDefault::update(float dt) {
    t_ += dt;
    const ModelInfoEnemy& info = owner_->Info();
    // The path's time, not seconds: with animScale 2 and animTLen 6 the enemy goes after 3
    // seconds.
    const float t = info.animScale * t_;
    // When something else moves the enemy only the position is left alone; the time still runs
    // out.
    if (!owner_->RemoteMove()) {
        // The model's flag and the logic's own cancel each other when both are set.
        const float x = info.invertXAnim != xinvert ? -1.f : 1.f, y = info.invertYAnim != yinvert ? -1.f : 1.f;
        owner_->Target().pos =
            owner_->BeginPos() + Vector2(x * info.posXAnim.evaluate(t), y * info.posYAnim.evaluate(t));
    }
    return t < info.animTLen;
}

// --- by the player

bool EnemyLogicAI001::update(float dt) {
    t_ += dt;
    const float angle = aim();
    if (player()) {
        const Vector2 at = owner_->Target().pos, way = at - player()->Pos();
        const float length = way.length();
        // One unit from the player, on the side where the enemy is. Right on top of the player
        // there is no direction to keep, so it goes above; dividing by the length would fail
        // there.
        const Vector2 wanted = player()->Pos() + (length > 0 ? way * (1 / length) : Up);
        // Covers a share dt of what is left, so it slows down as it comes near: at 0.02 seconds a
        // frame, 2 percent of the gap.
        owner_->Target().pos = at + (wanted - at) * dt;
    }
    if (isBeat(t_, dt)) fireMain(angle);
    return true;
}

// --- by a plan

void EnemyLogicAI002::setup(ControllerEnemy& owner) {
    EnemyLogicBase::setup(owner);
    const engine::Rect field = ::Shooting::Shooting::Instance()->DisplayManager()->WorldRect();
    const float width = 0.75f * field.width, height = 0.75f * field.height;
    const Vector2 begin = owner.BeginPos();
    // Who stays in the middle comes from above and goes to the right.
    const bool isLeft = begin.x < 0 && begin.y != 0, isLow = begin.y < 0 && begin.x != 0;
    const Vector2 from = begin + Vector2(0, isLow ? -height : height);
    pos1_ = begin;
    pos2_ = begin + Vector2(isLeft ? -width : width, 0);
    // Faces the way it comes in, and turns towards the player from there.
    angle_ = PMath::Vector2Helper::angleS180(Up, pos1_ - from);
    owner.Target().pos = from;
}

void EnemyLogicAI002::play(size_t order, float dt) {
    EnemyActionOrderCtrl& it = orderCtrls_[order];
    if (order != 1) {
        // Two seconds, speeding up for the first and slowing down for the second: after 0.5
        // seconds an eighth of the way is done, after 1 half, after 1.5 seven eighths.
        const float v = engine::clamp01(it.elapsedTime / 2), a = 2 * (v - 0.5f);
        const float rate = v < 0.5f ? 2 * v * v : 0.5f - 0.5f * a * (a - 2);
        owner_->Target().pos = it.from + ((order == 0 ? pos1_ : pos2_) - it.from) * rate;
        return;
    }
    const float way = PMath::Statics::normalizeDegree(aim() - angle_);
    // Turns at most 15 degrees a second, so a quick player can get out of the line of fire.
    angle_ += std::clamp(way, -15 * dt, 15 * dt);
    if (isBeat(it.elapsedTime, dt, 2)) fireMain(angle_);
}

bool EnemyLogicAI002::update(float dt) {
    static constexpr float startTime[] = {0, 2, 12}, endTime[] = {2, 12, 14};
    elapsedTime_ += dt;
    bool isBusy = false;
    for (size_t order = 0; order < orderCtrls_.size(); ++order) {
        EnemyActionOrderCtrl& it = orderCtrls_[order];
        // Each order ends when the next begins, and the loop goes upwards, so both happen in one
        // frame. The start point is read only now, after the order before has made its last move.
        if (it.state == Sleep && elapsedTime_ >= startTime[order]) {
            it.state = Playing;
            it.from = owner_->Target().pos;
        }
        if (it.state == Playing) {
            // The first frame counts in full, so a slide has had its two seconds by the time it
            // ends and arrives at its goal.
            it.elapsedTime += dt;
            play(order, dt);
            if (elapsedTime_ >= endTime[order]) it.state = End;
        }
        // Orders still asleep count as busy too, or the enemy would go before its later ones.
        isBusy = isBusy || it.state != End;
    }
    return isBusy;
}

}
