/*
 * Moves one hit number over the battle view. Both play calls end in begin, which draws an offset
 * from the seed, caps the starting height and places the number at once; eachUpdate then ages it,
 * follows the target, raises it and sets its alpha. The offset is added to the projected world
 * position each frame, so keepClear has to change the offset as well as the place. Scale and
 * isOwn_ must be set before play, and keepClear comes after it.
 */
#include "battle/hud/targets/UIDamage.h"
#include "app/Configs.h"
#include "battle/hud/BattleUICtrl.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/widgets/Canvas.h"
#include "ui/text/NumericText.h"
#include <algorithm>
#include <cmath>

COMPONENT(BattleUI::UIDamage)

namespace BattleUI {

using engine::Vector2;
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

// How high a number may stand.
static float ceiling() { return BattleUICtrl::HeaderBottom() - 24; }

// Above the name and the hit points of who was hit, and from there to the left or right, by the seed. All rise alike,
// so that none runs into another; where a boss's plate leaves less room, they take their time.
void UIDamage::begin(float damage, uint32_t seed) {
    isActive_ = true;
    if (damageText_) damageText_->setValue(damage, true);
    // Reseeding makes the draws below depend on the seed alone, so equal seeds give equal offsets;
    // an odd seed goes left, an even one right.
    xorshift_.Seed(seed);
    const float aside = xorshift_.range(16.f, 64.f);
    const float up = xorshift_.range(16.f, 64.f);
    constexpr float panel = 124;
    centerOffset_ = {seed % 2 ? -aside : aside, isOwn_ ? up : panel + up};
    elapsedTime_ = fadeTime_ = 0;
    const BattleUICtrl* display = BattleUICtrl::Instance();
    const bool hasPlate = display && display->HasPlate();
    rise_ = float(Configs::BaseScreenHeight()) * (hasPlate ? 0.25f : 0.5f);
    // At 60% of its life the number may just reach the ceiling: with a screen height of 1000, no
    // plate and speed_ 1 it rises 500 a second, so it starts at least 300 below.
    const float highest = ceiling() - rise_ * speed_ * 0.6f;
    centerOffset_.y = std::min(centerOffset_.y, highest - BattleUICtrl::worldToCanvas(worldPosition_).y);
    if (updatePosition()) showAlpha();
}

Vector2 UIDamage::half() const {
    return damageText_ ? damageText_->rectTransform()->size() * (transform()->localScale().x / 2) : Vector2();
}

void UIDamage::keepClear(const std::vector<engine::Ref<UIDamage>>& others) {
    if (!isActive_) return;
    constexpr float gap = 10;
    const Vector3 place = transform()->localPosition();
    const Vector2 size = half();
    auto isFree = [&](Vector2 moved) {
        return std::none_of(others.begin(), others.end(), [&](const engine::Ref<UIDamage>& other) {
            if (!other || other == this || !other->isActive_) return false;
            const Vector3 there = other->transform()->localPosition();
            // Half sizes and the gap are added per axis; two numbers collide only if they are
            // closer than that on both axes.
            const Vector2 apart = size + other->half() + Vector2(gap, gap);
            return std::abs(place.x + moved.x - there.x) < apart.x && std::abs(place.y + moved.y - there.y) < apart.y;
        });
    };
    const float edge = BattleUICtrl::RootSize().x / 2 - size.x, top = ceiling();
    const auto isSeen = [&](Vector2 moved) {
        return std::abs(place.x + moved.x) <= edge && (moved.y == 0 || place.y + moved.y <= top);
    };
    // A step is this number's full size plus the gap: with halves of 50 and 20, 110 across and 50
    // up. Lower rows are tried first, and in each the side it already leans to; if all 30 places
    // fail, it stays put.
    const float row = 2 * size.y + gap, column = 2 * size.x + gap;
    const float outwards = centerOffset_.x < 0 ? -1 : 1;
    for (int up = 0; up < 6; ++up)
        for (const int aside : {0, 1, 2, -1, -2}) {
            const Vector2 moved{outwards * column * float(aside), row * float(up)};
            if (!isSeen(moved) || !isFree(moved)) continue;
            centerOffset_ += moved;
            transform()->setLocalPosition(place + Vector3(moved.x, moved.y, 0));
            return;
        }
}

bool UIDamage::updatePosition() {
    // A target that was switched off no longer moves the number, which goes on from the last
    // position seen.
    if (target_ && target_->object()->isActiveInHierarchy()) worldPosition_ = target_->position();
    const Vector3 seen = BattleUICtrl::worldToCanvas(worldPosition_);
    elapsedTime_ += engine::Time::delta();
    transform()->setLocalPosition({seen.x + centerOffset_.x, seen.y + centerOffset_.y + elapsedTime_ * rise_, 0});
    if (seen.z < 0) destroy();
    return seen.z >= 0;
}

bool UIDamage::fade() {
    fadeTime_ += engine::Time::delta();
    return fadeTime_ < speed_;
}

// What gets near the header is gone before it runs behind it; films show no numbers.
void UIDamage::showAlpha() {
    const BattleUICtrl* display = BattleUICtrl::Instance();
    if (cg_ && display && !display->IsVisible()) return cg_->setAlpha(0);
    constexpr float way = 60;
    // Alpha is full up to the ceiling and zero 60 units above it; 30 above gives half of the
    // curve's value.
    const float room = ceiling() + way - transform()->localPosition().y;
    if (cg_) cg_->setAlpha(curve_.evaluate(fadeTime_ / speed_) * engine::clamp01(room / way));
}

void UIDamage::eachUpdate() {
    if (!isActive_) return;
    if (!fade()) return destroy();
    if (updatePosition()) showAlpha();
}

void UIDamage::destroy() {
    // Clearing the flag first makes a second call do nothing, so one play reports back at most
    // once.
    if (!std::exchange(isActive_, false)) return;
    target_ = nullptr;
    worldPosition_ = {};
    if (destory_) destory_(this);
}

}
