#include "battle/cameras/LiveCameraStrike.h"
#include "battle/areas/MapSetting.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/LiveCameraCtrl.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"

COMPONENT(LiveCameraStrike)

using engine::Quaternion, engine::Vector3;

constexpr float Lowest = MapSetting::Ground + 1.2f; // her feet are 1 m below her place
constexpr Vector3 RunUp{0, 0.8f, 2};                // m
constexpr float Heavy = 1.6f, Giant = 9;            // m
constexpr float ThrowTime = 0.5f, ThrowWay = 0.25f, ThrowTurn = 16;

void LiveCameraStrike::fields(engine::Fields& f) {
    LiveCameraUIObject::fields(f);
    f("hit_", hit_);
    f("reach_", reach_);
    f("above_", above_);
    f("pitch_", pitch_);
    f("hitTime_", hitTime_);
}

// A giant is struck in his middle, whichever part of him is near.
static TargetBase* middleOf(TargetBase* target) {
    const UnitBase* whole = target->parentUnit;
    while (whole->EnemyBase() && whole->EnemyBase()->parentUnit()) whole = whole->EnemyBase()->parentUnit();
    if (whole == target->parentUnit || !whole->isAlive || whole->getTargetBase().empty()) return target;
    TargetBase* middle = whole->getTargetBase().front();
    return middle ? middle : target;
}

// Of a crowd the one in front: before him there is room.
static TargetBase* nearestEnemy(Vector3 from) {
    TargetBase* nearest = nullptr;
    float least = 0;
    auto& units = *UnitManager::Instance();
    const auto& enemies = units.getTargetList(UnitManager::Type::Player);
    for (const auto& target : units.getSearchList(enemies, {.checkLockable = true, .checkHide = true})) {
        const float away = (target->transform()->position() - from).length() - target->radius;
        if (nearest && away >= least) continue;
        nearest = target;
        least = away;
    }
    return nearest ? middleOf(nearest) : nullptr;
}

void LiveCameraStrike::show(float delay, float time) {
    LiveCameraUIObject::show(delay, time);
    time_ = 0;
    if (hit_) hit_->setActive(false);
    const UnitBase* player = UnitManager::currentPlayer();
    target_ = player ? nearestEnemy(player->transform()->position()) : nullptr;
    if (!target_) return; // she strikes where she is
    middle_ = target_->transform()->position();
    way_ = middle_ - player->transform()->position();
    way_.y = 0;
    way_ = way_.length() > 0.01f ? way_.normalized() : player->transform()->forward();
    turnHim();
    stage();
}

// His face is in the picture, and nothing of him before hers.
void LiveCameraStrike::turnHim() {
    const float turn = target_->radius > Heavy ? -127 : -98; // from her way
    const engine::Transform* his = target_->parentUnit->transform();
    const Quaternion facing = Quaternion::look(way_) * Quaternion::euler({0, turn, 0});
    his_ = {middle_ + facing * (his->rotation().inverse() * (his->position() - middle_)), facing};
}

// What can be aimed at is wider than the breast of a giant.
float LiveCameraStrike::size() const { return std::min(target_->radius, 1.9f); }

// He stands still until he is hit; who is no larger than two girls is thrown back then.
void LiveCameraStrike::stage() {
    const auto* cameras = BattleCameraSwitcher::Instance();
    if (!cameras || !cameras->getLiveCameraManager()) return;
    Vector3 hers = middle_ - way_ * (size() + reach_);
    const float left = 1 - engine::clamp01(time_ / std::max(hitTime_, 0.01f)); // of her way to him
    hers -= way_ * (RunUp.z * left * left);
    hers.y = std::max(hers.y + above_ + RunUp.y * left * left, Lowest);
    LiveCameraCtrl::Stage stage{.hers = {hers, Quaternion::look(way_) * Quaternion::euler({pitch_, 0, 0})},
                                .his = his_,
                                .size = target_->radius > Heavy ? Giant : target_->radius};
    if (target_->parentUnit && target_->parentUnit->isAlive) stage.enemy = target_->parentUnit->transform();
    const float thrown = !hit_ || target_->radius > Heavy ? 0 : engine::clamp01((time_ - hitTime_) / ThrowTime);
    const float share = thrown * (2 - thrown);
    stage.his.position += way_ * (ThrowWay * share);
    stage.his.rotation = Quaternion::about(cross(Vector3::up(), way_), ThrowTurn * share) * his_.rotation;
    cameras->getLiveCameraManager()->LiveCamtrl()->setStage(stage);
}

void LiveCameraStrike::update(float dt) {
    LiveCameraUIObject::update(dt);
    if (!IsRunning()) return;
    time_ += dt;
    if (!target_) return;
    stage();
    if (!hit_) return;
    const Vector3 left = cross(way_, Vector3::up());
    hit_->transform()->setPlace(middle_ + (left * 0.5f + Vector3::up() * 0.8f - way_ * 0.35f) * std::min(size(), 1.2f),
                                Quaternion::look(way_));
    if (time_ >= hitTime_) hit_->setActive(true);
}
