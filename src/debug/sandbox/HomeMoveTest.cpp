/*
 * Shows figures walking on the spot while the floor slides under them. The sliders of HomeMoveTest
 * change direction, speed and ratios; an edit goes through tellModels() to each figure, which
 * turns it into the two blend parameters of its animator. A figure chooses its controller or the
 * override clips once, in created(), and plays the matching state in started(). The floor needs no
 * edit: it moves each frame by the values as they are.
 */
#include "debug/sandbox/HomeMoveTest.h"
#include "avatar/AvatarAssetsCache.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/widgets/Gui.h"

COMPONENT(HomeMoveTestModel)
COMPONENT(HomeMoveTest)

// --- a figure

void HomeMoveTestModel::Tmp::fields(engine::Fields& f) {
    f("src", src);
    f("clip", clip);
}

void HomeMoveTestModel::fields(engine::Fields& f) {
    f("isDynamicOverride_", isDynamicOverride_);
    f("list_", list_);
    f("ctrl_", ctrl_);
    f("frontRatio_", frontRatio_);
    f("backRatio_", backRatio_);
}

void HomeMoveTestModel::created() {
    anim_ = get<engine::Animator>();
    // Without an animator the figure stays idle: started() and setBlendParam() make the same test.
    if (!anim_) return;
    if (!isDynamicOverride_) return anim_->setController(ctrl_);
    anim_->setController(nullptr);
    Common::Avatar::AvatarAnimation::Clips clips;
    // Each entry puts its clip in the place of the one named by src, for the override that is set
    // up on ctrl_ below.
    for (const Tmp& each : list_) clips.set(each.src, each.clip);
    const auto cache = std::make_shared<Common::Avatar::AvatarAssetsCache>();
    animation_.setupOverride(anim_, ctrl_, clips, cache.get());
}

void HomeMoveTestModel::started() {
    if (!anim_) return;
    anim_->setEnabled(true);
    anim_->play(isDynamicOverride_ ? "dynamic" : "static");
}

// Scales the direction by how slanted it is: 0 on an axis, 1 when both parts reach 1. With
// frontRatio_ = 2, {0.5, 1} has slant 0.5 and factor 1.5, which gives {0.75, 1.5}. At y = 0 the
// slant is 0, so it does not matter that the back ratio is chosen there.
engine::Vector2 HomeMoveTestModel::calcBlend(float x, float y) const {
    const float ratio = y > 0 ? frontRatio_ : backRatio_;
    const float slant = engine::clamp01(std::min(std::abs(y), std::abs(x)));
    return engine::Vector2{x, y} * (1 + (ratio - 1) * slant);
}

void HomeMoveTestModel::setBlendParam(float x, float y) {
    if (!anim_) return;
    const engine::Vector2 blend = calcBlend(x, y);
    anim_->setFloat("DirectionX", blend.x);
    anim_->setFloat("DirectionY", blend.y);
}

// --- all of them

void HomeMoveTest::fields(engine::Fields& f) {
    f("models_", models_);
    f("directionX_", directionX_);
    f("directionY_", directionY_);
    f("floor_", floor_);
    f("moveRatio_", moveRatio_);
    f("frontRatio_", frontRatio_);
    f("backRatio_", backRatio_);
}

void HomeMoveTest::eachUpdate() {
    if (!floor_) return;
    const float way = moveRatio_ * engine::Time::delta();
    // Against the direction, so that the figures seem to go forward; the frame time keeps the
    // speed the same at any frame rate.
    floor_->translate({-directionX_ * way, 0, -directionY_ * way});
}

void HomeMoveTest::immediateGui() {
    using engine::Gui;
    const struct {
        const char* name;
        float& value;
        float from, to;
    } values[] = {{"directionX", directionX_, -1, 1},
                  {"directionY", directionY_, -1, 1},
                  {"moveRatio", moveRatio_, 0, 5},
                  {"frontRatio", frontRatio_, 0, 5},
                  {"backRatio", backRatio_, 0, 5}};
    bool isEdited = false;
    float y = 20;
    for (const auto& [name, value, from, to] : values) {
        Gui::label(engine::Rect{20, y, 180, 32}, name);
        const float now = Gui::horizontalSlider({200, y, 480, 32}, value, from, to);
        isEdited |= now != value;
        // value refers to the field itself, so this stores the slider; the comparison has to come
        // before it.
        value = now;
        y += 44;
    }
    if (isEdited) tellModels();
}

// A new ratio counts from the next edit on.
void HomeMoveTest::tellModels() {
    for (const auto& model : models_) {
        // Empty entries of the list are passed over.
        if (!model) continue;
        model->setBlendParam(directionX_, directionY_);
        model->setRatio(frontRatio_, backRatio_);
    }
}
