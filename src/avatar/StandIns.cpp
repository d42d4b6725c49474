// A figure of plain shapes, until characters have models.
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/SceneResources.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/SpAttackBody.h"
#include "base/Format.h"
#include "engine/Animator.h"
#include "engine/Renderer.h"
#include "user/Unit.h"

using engine::Colour;
using engine::Object;
using engine::Transform;
using engine::Vector3;

namespace Common::Avatar {

// --- the figure

static Transform* part(const char* name, Transform* parent, Vector3 position, Vector3 size, Colour colour,
                       engine::Mesh* mesh) {
    // Two objects for each piece: the joint has the position and the shape below it the size. The
    // joint is returned, so children are placed in unscaled units.
    Object* joint = Object::create(name, parent); // what hangs on it isn't stretched
    joint->transform()->setLocalPosition(position);
    Object* shape = Object::create("shape", joint->transform());
    shape->transform()->setLocalScale(size);
    shape->add<engine::MeshFilter>()->setSharedMesh(mesh);
    auto* renderer = shape->add<engine::MeshRenderer>();
    renderer->setSharedMaterial(engine::Material::named("Mirel/Mirel_Toon_Line_01_Light"));
    renderer->sharedMaterial()->setColour("_Color", colour);
    return joint->transform();
}

static Object* buildFigure(uint32_t seed) {
    static constexpr Colour colours[] = {{0.93f, 0.4f, 0.47f, 1}, {0.3f, 0.53f, 0.93f, 1}, {0.96f, 0.72f, 0.33f, 1},
                                         {0.45f, 0.76f, 0.5f, 1}, {0.67f, 0.48f, 0.9f, 1}, {0.3f, 0.76f, 0.82f, 1}};
    // The same seed gives the same colours. Seed 0 takes hair 0 and trim 1; seed 7 takes hair 1
    // and trim (1 + 7 + 1) % 6 = 3. Each block of six seeds shifts the trim one further from the
    // hair, until for 30 to 35 the two are equal.
    const Colour hair = colours[seed % 6], trim = colours[(seed / 6 + seed + 1) % 6];
    const Colour suit{0.92f, 0.94f, 1, 1}, dark{0.2f, 0.23f, 0.33f, 1}, skin{1, 0.86f, 0.76f, 1};
    engine::Mesh *ball = engine::Mesh::sphere(), *box = engine::Mesh::named("cube");

    Object* root = Object::create("avatar");
    Transform* at = root->transform();
    // Positions are relative to the parent joint: the centre is at height 0.95, the chest at 0.95
    // + 0.3 = 1.25 and the head at 1.25 + 0.36 = 1.61.
    Transform* centre = part("center", at, {0, 0.95f, 0}, {0.3f, 0.24f, 0.22f}, trim, ball);
    Transform* chest = part("Body_3_bust", centre, {0, 0.3f, 0}, {0.32f, 0.42f, 0.24f}, suit, ball);
    part("collar", chest, {0, 0.14f, 0}, {0.26f, 0.1f, 0.22f}, trim, ball);
    Transform* head = part("Body_5_head", chest, {0, 0.36f, 0.01f}, {0.25f, 0.29f, 0.26f}, skin, ball);
    part("hair", head, {0, 0.05f, -0.05f}, {0.31f, 0.3f, 0.29f}, hair, ball);
    part("tail", head, {0, -0.2f, -0.17f}, {0.14f, 0.55f, 0.1f}, hair, ball);
    part("pack", chest, {0, -0.02f, -0.17f}, {0.22f, 0.24f, 0.12f}, dark, box);
    // One pass for each side: `side` mirrors x, so the left thigh is at -0.1 and the right one at
    // 0.1. Limbs, weapons and muzzles get different names for each side, because getCollectNode
    // finds nodes by name.
    for (float side : {-1.f, 1.f}) {
        const bool isLeft = side < 0;
        part("skirt", centre, {side * 0.13f, -0.08f, 0}, {0.17f, 0.24f, 0.26f}, trim, ball);
        part("thigh", centre, {side * 0.1f, -0.28f, 0}, {0.14f, 0.42f, 0.15f}, skin, ball);
        part(isLeft ? "leg_L" : "leg_R", centre, {side * 0.11f, -0.66f, 0}, {0.16f, 0.54f, 0.19f}, suit, ball);
        part("heel", centre, {side * 0.11f, -0.88f, 0.03f}, {0.13f, 0.13f, 0.26f}, dark, ball);
        part("fin", chest, {side * 0.34f, 0.02f, -0.26f}, {0.3f, 0.07f, 0.12f}, trim, box);
        Transform* arm =
            part(isLeft ? "arm_L" : "arm_R", chest, {side * 0.23f, -0.06f, 0.03f}, {0.11f, 0.46f, 0.12f}, suit, ball);
        Transform* weapon = part(isLeft ? "wep_L" : "wep_R", arm, {0, -0.2f, 0.25f}, {0.07f, 0.1f, 0.7f}, dark, box);
        Object* muzzle = Object::create(isLeft ? "shw_eff_03" : "shw_eff_01", weapon);
        // Half the weapon's length of 0.7, which puts the node at its front end.
        muzzle->transform()->setLocalPosition({0, 0, 0.35f});
    }
    // Optional: without this asset spAtkBody finds nothing, and a special attack moves the avatar
    // alone.
    if (const auto special = SceneResources::load<Object>("SpAttack")) engine::instantiate(special.get(), at);
    return root;
}

// The figure is built only when the controller has arrived; the seed is read at once, so the unit
// and its character must not be null. The builder must still exist by then, because the result is
// also kept in its provider_.
engine::Stream<engine::Ref<Object>> AvatarBuilder::load(std::shared_ptr<UserData::Unit> playerSetting) {
    const std::string motions = "allStatesAnimationController";
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::AnimatorController>(
               Configs::AssetPathConverter()->convertAssetBundlePath(motions), motions)
        .map([this, seed = playerSetting->Character()->Id().value](
                 const engine::Ref<engine::AnimatorController>& controller) {
            engine::Ref<Object> figure = buildFigure(seed);
            // The animator has to be added before the provider is made, whose constructor looks it
            // up just once.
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
    // A state that the controller lacks is ignored, and the current motion goes on.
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
    // Looked up at each call, inactive objects included: the body is switched off between attacks
    // and has to be found again for the next.
    return avatar_ ? avatar_->getInChildren<SpAttackBody>(true) : nullptr;
}
// Index 1 starts "e04" on the avatar and "h04" on the body. Without a body the avatar's motion
// still plays, but the callbacks are not installed.
void MirelAvatarProvider::startSpSkill(int index, SpCallbacks callbacks) {
    currentSpIndex_ = index;
    isSpRunning_ = true;
    playSyncAnimation(spState('e', index * 3 + 1), 0, 0);
    SpAttackBody* body = spAtkBody();
    if (!body) return;
    // Installed with false, so the handlers of the attack before are dropped.
    body->setSpAttackEventCallBack(std::move(callbacks.event), false);
    body->setSpAttackEventCallBack(std::move(callbacks.sound), false);
    body->setSpEffectEventCallBack(std::move(callbacks.effect), false);
    // Added after the caller's handler, so that one still runs first when ControlleOn comes; then
    // the body disappears. With false it would replace the caller's.
    body->setSpAttackEventCallBack(
        [avatar = body->object()](SpAttackEvent::EventType type) {
            if (type == SpAttackEvent::EventType::ControlleOn) avatar->setActive(false);
        },
        true);
    // The body may still be off since the last ControlleOn or an abort.
    body->object()->setActive(true);
    body->playAnim(spState('h', index * 3 + 1));
}
void MirelAvatarProvider::endSpSkill() {
    // Only the first call after a start does anything; further ones return here.
    if (!std::exchange(isSpRunning_, false)) return;
    // Usually the third motion of the set: index 1 gives "h06" on the body and "e04_e06" on the
    // avatar. At index 7 the body takes 23 instead of 24, while the avatar's state is still
    // "e22_e24".
    const int last = currentSpIndex_ == 7 ? 23 : currentSpIndex_ * 3 + 3;
    playSyncAnimation(spState('e', currentSpIndex_ * 3 + 1) + "_" + spState('e', currentSpIndex_ * 3 + 3), 0, 0);
    if (SpAttackBody* body = spAtkBody()) body->playAnim(spState('h', last));
}
// Hides the body at once, without a motion that leads out.
void MirelAvatarProvider::abortSpSkill() {
    if (SpAttackBody* body = spAtkBody()) body->object()->setActive(false);
}

}
