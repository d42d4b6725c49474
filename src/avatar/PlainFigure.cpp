/*
 * Puts a simple figure together from loaded parts and drives it through a single animator. The
 * builder derives the asset names from the unit's costume, loads the motions and parts, grafts the
 * other parts onto the body's joints, and wraps the result in a PlainFigure. That wrapper plays
 * states by name and runs the special attack on two tracks, e-states on the figure and h-states on
 * the separate attack body.
 */
#include "avatar/PlainFigure.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/SceneResources.h"
#include "avatar/SpAttackBody.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/Animator.h"
#include "engine/Renderer.h"
#include "tables/Costume_BaseTableAccessor.h"
#include "user/Unit.h"

using engine::Colour;
using engine::Object;
using engine::Transform;
using engine::Vector3;

namespace Common::Avatar {

// --- the figure

using Part = engine::Ref<Object>;

static engine::Stream<Part> loadPart(const std::string& name) {
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<Object>(
        Configs::AssetPathConverter()->convertAssetBundlePath(name), name);
}

// What a part has below a joint's name goes to that joint of the body.
static void graft(Object* part, Object* body) {
    const Part copy = engine::instantiate(part);
    // Both loops walk copies of the child lists, because setParent() takes entries out of the
    // original while it is being walked.
    for (Transform* child : std::vector<Transform*>(copy->transform()->children()))
        if (Object* joint = body->findDeep(child->object()->name()))
            for (Transform* own : std::vector<Transform*>(child->children())) own->setParent(joint->transform(), false);
    // By now the matched pieces hang on the body. Whatever found no joint of its name goes away
    // with the copy.
    engine::destroy(copy);
}

static Object* buildFigure(const std::vector<Part>& parts) {
    Object* root = Object::create("avatar");
    // The first entry is the body that the rest is grafted onto, so the order of names in load()
    // matters.
    Object* body = engine::instantiate(parts[0].get(), root->transform());
    for (size_t i = 1; i < parts.size(); ++i) graft(parts[i], body);
    root->visit(true, [](Object& object) {
        if (object.name().ends_with("_hom") && object.name().starts_with("mesh_")) object.setActive(false);
        return false;
    });
    if (const auto special = SceneResources::load<Object>("SpAttack"))
        engine::instantiate(special.get(), root->transform());
    return root;
}

engine::Stream<engine::Ref<Object>> PlainFigureBuilder::load(std::shared_ptr<UserData::Unit> playerSetting) {
    const std::string motions = "allStatesAnimationController";
    const std::string costume = Singleton<Costume_BaseTableAccessor>::Instance()
                                    ->getKeyFromHash(playerSetting->Character()->CostumeId())
                                    .value_or("");
    // Takes the three characters after the first five: "chr1_012_01" gives "012". A key of eight
    // characters or fewer, or none at all, falls back to "005".
    const std::string number = costume.size() > 8 ? costume.substr(5, 3) : "005";
    std::vector<engine::Stream<Part>> parts;
    for (const std::string& name : {"chr1_" + number + "_01_001", "fce1_" + number, "hir1_" + number,
                                    std::string("fiw1_001_01"), std::string("shw1_001_01")})
        parts.push_back(loadPart(name));
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::AnimatorController>(
               Configs::AssetPathConverter()->convertAssetBundlePath(motions), motions)
        .flatMap([this, parts](const engine::Ref<engine::AnimatorController>& controller) {
            // The figure is built only when the controller and every part have arrived. `this` is
            // captured, so the builder must live until then.
            return engine::whenAll(parts).map([this, controller](const std::vector<Part>& loaded) {
                engine::Ref<Object> figure = buildFigure(loaded);
                provider_ = std::make_shared<PlainFigure>(figure);
                provider_->BodyAnimator()->setController(controller);
                return figure;
            });
        });
}

// --- driven

PlainFigure::PlainFigure(Object* avatar) : avatar_(avatar), animator_(avatar->getInChildren<engine::Animator>(true)) {}

Transform* PlainFigure::getCollectNode(const std::string& name) const {
    Object* node = avatar_ ? avatar_->findDeep(name) : nullptr;
    return node ? node->transform() : nullptr;
}
void PlainFigure::playSyncAnimation(const std::string& state, int layer, float fixedTime) {
    // A state that the animator lacks is passed over and the present motion goes on.
    if (animator_ && animator_->hasState(state, layer)) animator_->playFixed(state, layer, fixedTime);
}
void PlainFigure::playSyncCrossFadeAnimation(const std::string& state, float seconds) {
    if (animator_ && animator_->hasState(state, 0)) animator_->crossFadeFixed(state, seconds, 0);
}
void PlainFigure::setBlendTreeParameter(float directionX, float directionY) {
    if (!animator_ || !animator_->isInitialized()) return;
    animator_->setFloat("DirectionX", directionX);
    animator_->setFloat("DirectionY", directionY);
}
void PlainFigure::setAnimSpeed(float speed) {
    if (animator_) animator_->speed = speed;
}

// --- the special attack. Its motions come in threes: h01 to h03, h04 to h06 …; the last one leads out.

static std::string spState(char kind, int number) { return kind + base::format("{0:D2}", number); }

SpAttackBody* PlainFigure::spAtkBody() const { return avatar_ ? avatar_->getInChildren<SpAttackBody>(true) : nullptr; }
void PlainFigure::startSpSkill(int index, SpCallbacks callbacks) {
    currentSpIndex_ = index;
    isSpRunning_ = true;
    // Each attack owns three numbers, so index 2 starts with e07 here and h07 on the attack body.
    playSyncAnimation(spState('e', index * 3 + 1), 0, 0);
    SpAttackBody* body = spAtkBody();
    if (!body) return;
    // False puts the caller's handlers in place of earlier ones; the true further down adds a
    // handler beside the caller's. Swapping the order would lose the one that hides the body.
    body->setSpAttackEventCallBack(std::move(callbacks.event), false);
    body->setSpAttackEventCallBack(std::move(callbacks.sound), false);
    body->setSpEffectEventCallBack(std::move(callbacks.effect), false);
    body->setSpAttackEventCallBack(
        [avatar = body->object()](SpAttackEvent::EventType type) {
            // The attack body hides itself on this event, so no one else has to switch it off
            // after a normal end.
            if (type == SpAttackEvent::EventType::ControlleOn) avatar->setActive(false);
        },
        true);
    body->object()->setActive(true);
    body->playAnim(spState('h', index * 3 + 1));
}
void PlainFigure::endSpSkill() {
    // Clears the flag as it reads it, so a second call, or one without a start, does nothing.
    if (!std::exchange(isSpRunning_, false)) return;
    // Index 2 ends with h09, but index 7 ends with h23 where the formula would give h24.
    const int last = currentSpIndex_ == 7 ? 23 : currentSpIndex_ * 3 + 3;
    // The figure's way out is named after the first and third motion: index 2 plays "e07_e09".
    playSyncAnimation(spState('e', currentSpIndex_ * 3 + 1) + "_" + spState('e', currentSpIndex_ * 3 + 3), 0, 0);
    if (SpAttackBody* body = spAtkBody()) body->playAnim(spState('h', last));
}
void PlainFigure::abortSpSkill() {
    if (SpAttackBody* body = spAtkBody()) body->object()->setActive(false);
}

}
