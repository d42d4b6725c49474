#include "screens/hangar/hud/Display.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/machine/Screen.h"
#include "math/Statics.h"
#include "sound/Player.h"
#include <cmath>
#include <numbers>

namespace Pages::Frame::Hanger::FxHUD {

COMPONENT(Blocks)
COMPONENT(LoadingMark)
COMPONENT(LowViewWarning)
COMPONENT(Root)
COMPONENT(GradWipeFx)

using engine::Random, engine::Vector2, engine::Vector3;

constexpr float Pi = std::numbers::pi_v<float>, Degrees = 57.29578f;

static float nearer(float value, float target, float halfLife, float dt) {
    return target + (value - target) * PMath::Statics::calcRateByHalfLife(halfLife, dt);
}

// --- the panels

void Blocks::fields(engine::Fields& f) {
    f("templates_", templates_);
    f("camRotFadeHL_", camRotFadeHL_);
    f("camRotFadeRateXY_", camRotFadeRateXY_);
    f("camRotFadeRateZ_", camRotFadeRateZ_);
    f("camRotDirectRateX_", camRotDirectRateX_);
    f("camRotDirectRateZ_", camRotDirectRateZ_);
    f("upperPosY_", upperPosY_);
    f("upperPosFadeHl_", upperPosFadeHl_);
    f("blockSepMgn_", blockSepMgn_);
    f("blockSepHl_", blockSepHl_);
    f("noEnterR_", noEnterR_);
    f("noEnterSepHl_", noEnterSepHl_);
}

void Blocks::setup(float screenH) {
    sphereR_ = screenH * 0.5f / 0.70710677f;
    defZ_ = -sphereR_ * 0.70710677f;
    elems_.assign(templates_.size() * SAME_TYPE_BNUM, nullptr);
}

Block::Base* Blocks::getHiddenOne() {
    const size_t kinds = templates_.size(), first = kinds ? size_t(Random::range(0, int(kinds))) : 0;
    for (size_t k = 0; k < kinds; ++k) {
        const size_t kind = (first + k) % kinds;
        for (size_t i = kind * SAME_TYPE_BNUM; i < (kind + 1) * SAME_TYPE_BNUM; ++i) {
            if (!elems_[i])
                return (elems_[i] = Block::Base::create(*templates_[kind], *transform(),
                                                        {.posSizeRate = sphereR_ * Pi * 0.25f,
                                                         .noEnterR = noEnterR_,
                                                         .noEnterSepHl = noEnterSepHl_}))
                    .get();
            if (elems_[i]->IsHidden()) return elems_[i].get();
        }
    }
    return nullptr;
}

void Blocks::showOneCore(bool isUpperPos) {
    Block::Base* block = getHiddenOne();
    if (!block) return;
    constexpr Vector2 starts[] = {{-0.1f, 0.2f}, {0.1f, 0.2f}, {-0.1f, -0.2f}, {0.1f, -0.2f}};
    block->visible = true;
    block->pos = starts[Random::range(0, isUpperPos ? 2 : 4)];
}

void Blocks::showDue(float dt, bool isUpperPos) {
    for (float& left : rsvShwLst_) left -= dt;
    const auto due = std::erase_if(rsvShwLst_, [](float left) { return left < 0; });
    for (size_t i = 0; i < due; ++i) showOneCore(isUpperPos);
}

void Blocks::separate(float dt) {
    for (const auto& one : elems_)
        for (const auto& other : elems_)
            if (one && other && one.get() != other.get() && !one->IsHidden() && !other->IsHidden())
                one->calcSeparation(*other, dt, blockSepMgn_, blockSepHl_);
}

void Blocks::update(float dt, Vector3 camPos, bool isUpperPos) {
    showDue(dt, isUpperPos);
    separate(dt);
    for (const auto& block : elems_) {
        if (!block) continue;
        block->update(dt);
        calcPos(block->pos, *block->rectTransform());
    }
    follow(dt, camPos, isUpperPos);
}

void Blocks::follow(float dt, Vector3 camPos, bool isUpperPos) {
    const Vector3 lag{PMath::Statics::normalizeRadian(camPos.x - atcCamPos_.x),
                      PMath::Statics::normalizeRadian(camPos.y - atcCamPos_.y), camPos.z - atcCamPos_.z};
    atcCamPos_ = atcCamPos_ + lag * (1 - PMath::Statics::calcRateByHalfLife(camRotFadeHL_, dt));
    engine::RectTransform& rect = *rectTransform();
    rect.setLocalAngles({(lag.x * camRotFadeRateXY_ + camPos.x * camRotDirectRateX_) * Degrees,
                         lag.y * camRotFadeRateXY_ * Degrees, 0});
    const float y = nearer(rect.anchoredPosition().y, isUpperPos ? upperPosY_ : 0, upperPosFadeHl_, dt);
    rect.setAnchoredPosition({0, y});
    const Vector3 place = rect.localPosition();
    rect.setLocalPosition({place.x, place.y, lag.z * camRotFadeRateZ_ + camPos.z * camRotDirectRateZ_});
}

// On a sphere that is flat from top to bottom.
void Blocks::calcPos(Vector2 pos, engine::RectTransform& rect) const {
    const float ax = pos.x * Pi / 4, ay = pos.y * Pi / 40, radius = sphereR_ * (10 * std::cos(ay) - 9);
    rect.setAnchoredPosition({std::sin(ax) * radius, sphereR_ * 10 * std::sin(ay)});
    const Vector3 place = rect.localPosition();
    rect.setLocalPosition({place.x, place.y, defZ_ + std::cos(ax) * radius});
    rect.setLocalRotation(engine::Quaternion::euler({0, ax * Degrees, 0}) *
                          engine::Quaternion::euler({ay * Degrees, 0, 0}));
}

// --- the marks

void Mark::fields(engine::Fields& f) {
    f("anim_", anim_, "Panel");
    f("upperPosY_", upperPosY_);
    f("posFadeHl_", posFadeHl_);
}

void Mark::show(float dt, bool isVisible, bool isUpperPos) {
    const Vector2 at = rectTransform()->anchoredPosition();
    const float target = isUpperPos ? upperPosY_ : 0;
    if (std::abs(at.y - target) > 0.01f)
        rectTransform()->setAnchoredPosition({at.x, nearer(at.y, target, posFadeHl_, dt)});
    anim_->setFlag("Visible", isVisible);
}

void LoadingMark::hide() {
    vis_ = false;
    ::Sound::Player::playSE("p_hng_load_cmp");
}

void LowViewWarning::update(float dt, bool isUpperPos) {
    if (visible && !lastVis_) ::Sound::Player::playSE("p_hng_pnt_warn");
    lastVis_ = visible;
    show(dt, visible, isUpperPos);
}

// --- all of it

void Root::fields(engine::Fields& f) {
    f("blocks_", blocks_);
    f("ldMark_", ldMark_);
    f("lowView_", lowView_);
    f("isOpened_", isOpened_);
}

void Root::setup() { blocks_->setup(rectTransform()->size().y); }

void Root::update(float dt, bool isUpperPos, Vector3 camPos) {
    blocks_->update(dt, camPos, isUpperPos);
    ldMark_->forceHide = !isOpened_;
    ldMark_->update(dt, isUpperPos);
    lowView_->update(dt, isUpperPos);
}

void Root::hideLoadingMark() {
    ldMark_->hide();
    const int count = Random::range(2, 5);
    for (int i = 0; i < count; ++i) showBlockOne(0.1f + 0.25f * float(i));
}

// --- the band of colours

void GradWipeFx::fields(engine::Fields& f) {
    f("shader_", shader_);
    f("ruleTex_", ruleTex_);
    f("gradTex_", gradTex_);
    f("angle_", angle_);
    f("scale_", scale_);
    f("distPow", distPow);
    f("gradOfs", gradOfs);
    f("gradScl", gradScl);
}

void GradWipeFx::filter(engine::RenderTexture& source, engine::RenderTexture* destination) {
    static const engine::Property RuleTex("_RuleTex"), GradTex("_GradTex"), UvTrans("_uvTrans"), DistPow("_distPow"),
        GradOfs("_gradOfs"), GradScl("_gradScl");
    if (!check(material_, "Hvc/Page/Frame/Hanger/GradWipeFx")) return engine::Paint::copy(&source, destination);
    const float aspect = float(engine::Screen::width()) / float(engine::Screen::height());
    const float c = std::cos(angle_), s = std::sin(angle_), w = aspect / scale_, h = 1 / scale_;
    engine::Matrix4 turn; // the screen's place, turned and scaled around its middle
    turn(0, 0) = c * w, turn(0, 1) = -s * h, turn(0, 3) = -0.5f * (c * aspect - s);
    turn(1, 0) = s * w, turn(1, 1) = c * h, turn(1, 3) = -0.5f * (s * aspect + c);
    turn(2, 2) = 0;
    material_->setTexture(RuleTex, ruleTex_.get());
    material_->setTexture(GradTex, gradTex_.get());
    material_->setMatrix(UvTrans, turn);
    material_->setNumber(DistPow, distPow);
    material_->setNumber(GradOfs, (gradScl + 1) * gradOfs - gradScl);
    material_->setNumber(GradScl, gradScl);
    engine::Paint::copy(&source, destination, *material_);
}

}
