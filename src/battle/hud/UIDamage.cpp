#include "battle/hud/UIDamage.h"
#include "app/Configs.h"
#include "battle/hud/BattleUICtrl.h"
#include "engine/Canvas.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "ui/NumericText.h"
#include <cmath>

COMPONENT(BattleUI::UIDamage)

namespace BattleUI {

using engine::Vector3;

void UIDamage::fields(engine::Fields& f) {
    f("damageText_", damageText_);
    f("cg_", cg_);
    f("curve_", curve_);
    f("speed_", speed_);
}

void UIDamage::setColor(engine::Colour colour) {
    if (damageText_) damageText_->setColour(colour);
}

void UIDamage::play(Vector3 world, float damage) {
    target_ = nullptr;
    worldPosition_ = world;
    begin(damage, uint32_t(engine::Random::range(0, 65535)));
}
void UIDamage::play(engine::Transform* target, float damage, uint32_t seed) {
    target_ = target;
    if (target) worldPosition_ = target->position();
    begin(damage, seed);
}

// Above the name and the hit points of who was hit, and from there to the left or right, by the seed.
void UIDamage::begin(float damage, uint32_t seed) {
    isActive_ = true;
    if (damageText_) damageText_->setValue(damage, true);
    xorshift_.Seed(seed);
    const float aside = xorshift_.range(16.f, 64.f);
    const float up = xorshift_.range(16.f, 64.f);
    constexpr float panel = 124;
    centerOffset_ = {seed % 2 ? -aside : aside, isOwn_ ? up : panel + up};
    elapsedTime_ = fadeTime_ = 0;
    if (updatePosition() && cg_) cg_->setAlpha(curve_.evaluate(0));
}

// Score, clock and a boss's plate lie in front: a number slows down before it would run behind them.
static float belowHeader(float y) {
    constexpr float header = 262, way = 220;
    const float slower = BattleUICtrl::RootSize().y / 2 - header - way;
    return y <= slower ? y : slower + way * (1 - std::exp((slower - y) / way));
}

bool UIDamage::updatePosition() {
    if (target_ && target_->object()->isActiveInHierarchy()) worldPosition_ = target_->position();
    const Vector3 seen = BattleUICtrl::worldToCanvas(worldPosition_);
    elapsedTime_ += engine::Time::delta();
    const float rise = elapsedTime_ * float(Configs::BaseScreenHeight()) * 0.5f;
    const float fan = 1 + elapsedTime_ * 2.5f;
    const float y = belowHeader(seen.y + centerOffset_.y + rise);
    transform()->setLocalPosition({seen.x + centerOffset_.x * fan, y, 0});
    if (seen.z < 0) destroy();
    return seen.z >= 0;
}

bool UIDamage::fade() {
    fadeTime_ += engine::Time::delta();
    const float share = fadeTime_ / speed_;
    if (cg_) cg_->setAlpha(curve_.evaluate(share));
    return share < 1;
}

void UIDamage::eachUpdate() {
    if (isActive_) fade() ? void(updatePosition()) : destroy();
}

void UIDamage::destroy() {
    if (!std::exchange(isActive_, false)) return;
    target_ = nullptr;
    worldPosition_ = {};
    if (destory_) destory_(this);
}

}
