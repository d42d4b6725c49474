// A figure of plain shapes, until characters have models.
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/SpAttackBody.h"
#include "base/Format.h"
#include "engine/Animator.h"
#include "engine/Renderer.h"
#include "user/Unit.h"
#include <cmath>

using engine::Colour;
using engine::Object;
using engine::Transform;
using engine::Vector3;

namespace Common::Avatar {

// --- the figure

static Transform* part(const char* name, Transform* parent, Vector3 position, Vector3 size, Colour colour,
                       engine::Mesh* mesh) {
    Object* joint = Object::create(name, parent); // what hangs on it isn't stretched
    joint->transform()->setLocalPosition(position);
    Object* shape = Object::create("shape", joint->transform());
    shape->transform()->setLocalScale(size);
    shape->add<engine::MeshFilter>()->setSharedMesh(mesh);
    auto* renderer = shape->add<engine::MeshRenderer>();
    renderer->setSharedMaterial(engine::Material::named("Engine/Texture"));
    renderer->sharedMaterial()->setColour(colour);
    return joint->transform();
}

static Object* buildFigure(uint32_t seed) {
    const float hue = float(seed % 997) / 997;
    auto tone = [&](float offset) { return 0.45f + 0.4f * std::sin(6.2832f * (hue + offset)); };
    const Colour suit{tone(0), tone(0.33f), tone(0.67f), 1}, dark{0.16f, 0.18f, 0.26f, 1}, skin{0.95f, 0.8f, 0.7f, 1};
    engine::Mesh *ball = engine::Mesh::sphere(), *box = engine::Mesh::named("cube");

    Object* root = Object::create("avatar");
    Transform* at = root->transform();
    Transform* centre = part("center", at, {0, 0.95f, 0}, {0.3f, 0.26f, 0.22f}, dark, ball);
    Transform* chest = part("Body_3_bust", centre, {0, 0.32f, 0}, {0.36f, 0.42f, 0.26f}, suit, ball);
    Transform* head = part("Body_5_head", chest, {0, 0.36f, 0}, {0.26f, 0.3f, 0.28f}, skin, ball);
    part("hair", head, {0, 0.06f, -0.04f}, {0.3f, 0.28f, 0.3f}, dark, ball);
    for (float side : {-1.f, 1.f}) {
        part(side < 0 ? "leg_L" : "leg_R", centre, {side * 0.1f, -0.5f, 0}, {0.15f, 0.85f, 0.17f}, suit, ball);
        Transform* arm =
            part(side < 0 ? "arm_L" : "arm_R", chest, {side * 0.26f, -0.08f, 0.05f}, {0.11f, 0.5f, 0.12f}, suit, ball);
        Transform* weapon =
            part(side < 0 ? "wep_L" : "wep_R", arm, {0, -0.22f, 0.25f}, {0.06f, 0.08f, 0.6f}, dark, box);
        Object* muzzle = Object::create(side < 0 ? "shw_eff_03" : "shw_eff_01", weapon);
        muzzle->transform()->setLocalPosition({0, 0, 0.35f});
    }
    return root;
}

engine::Stream<engine::Ref<Object>> AvatarBuilder::load(std::shared_ptr<UserData::Unit> playerSetting) {
    const std::string motions = "allStatesAnimationController";
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::AnimatorController>(
               Configs::AssetPathConverter()->convertAssetBundlePath(motions), motions)
        .map([this, seed = playerSetting->Character()->Id().value](
                 const engine::Ref<engine::AnimatorController>& controller) {
            engine::Ref<Object> figure = buildFigure(seed);
            figure->add<engine::Animator>()->setController(controller);
            provider_ = std::make_shared<MirelAvatarProvider>(figure);
            return figure;
        });
}

// --- driven

MirelAvatarProvider::MirelAvatarProvider(Object* avatar)
    : avatar_(avatar), animator_(avatar->get<engine::Animator>()) {}

Transform* MirelAvatarProvider::getCollectNode(const std::string& name) const {
    Object* node = avatar_ ? avatar_->findDeep(name) : nullptr;
    return node ? node->transform() : nullptr;
}
void MirelAvatarProvider::playSyncAnimation(const std::string& state, int layer, float fixedTime) {
    if (animator_ && animator_->hasState(state, layer)) animator_->playFixed(state, layer, fixedTime);
}
void MirelAvatarProvider::playSyncCrossFadeAnimation(const std::string& state, float seconds) {
    if (animator_ && animator_->hasState(state, 0)) animator_->crossFadeFixed(state, seconds, 0);
}
void MirelAvatarProvider::setBlendTreeParameter(float directionX, float directionY) {
    if (!animator_ || !animator_->isInitialized()) return;
    animator_->setFloat("DirectionX", directionX);
    animator_->setFloat("DirectionY", directionY);
}
void MirelAvatarProvider::setAnimSpeed(float speed) {
    if (animator_) animator_->speed = speed;
}

// --- the special attack. Its motions come in threes: h01 to h03, h04 to h06 …; the last one leads out.

static std::string spState(char kind, int number) { return kind + base::format("{0:D2}", number); }

SpAttackBody* MirelAvatarProvider::spAtkBody() const {
    return avatar_ ? avatar_->getInChildren<SpAttackBody>(true) : nullptr;
}
void MirelAvatarProvider::startSpSkill(int index, SpCallbacks callbacks) {
    currentSpIndex_ = index;
    isSpRunning_ = true;
    playSyncAnimation(spState('e', index * 3 + 1), 0, 0);
    SpAttackBody* body = spAtkBody();
    if (!body) return;
    body->setSpAttackEventCallBack(std::move(callbacks.event), false);
    body->setSpAttackEventCallBack(std::move(callbacks.sound), false);
    body->setSpEffectEventCallBack(std::move(callbacks.effect), false);
    body->setSpAttackEventCallBack(
        [avatar = body->object()](SpAttackEvent::EventType type) {
            if (type == SpAttackEvent::EventType::ControlleOn) avatar->setActive(false);
        },
        true);
    body->object()->setActive(true);
    body->playAnim(spState('h', index * 3 + 1));
}
void MirelAvatarProvider::endSpSkill() {
    if (!std::exchange(isSpRunning_, false)) return;
    const int last = currentSpIndex_ == 7 ? 23 : currentSpIndex_ * 3 + 3;
    playSyncAnimation(spState('e', currentSpIndex_ * 3 + 1) + "_" + spState('e', currentSpIndex_ * 3 + 3), 0, 0);
    if (SpAttackBody* body = spAtkBody()) body->playAnim(spState('h', last));
}
void MirelAvatarProvider::abortSpSkill() {
    if (SpAttackBody* body = spAtkBody()) body->object()->setActive(false);
}

}
