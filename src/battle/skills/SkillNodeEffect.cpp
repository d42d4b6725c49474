/*
 * Plays up to three effects on one node of a unit's figure. The constructor looks the node up by
 * name and requests templates of the effects that are named; play() starts the in effect and the
 * loop in one call, and stopWithPlayOutEffect() ends the loop and plays the out effect. The loop's
 * body is kept between calls, and update() keeps turning it back while it lives, unless the effect
 * is to turn with its node.
 */
#include "battle/skills/SkillNodeEffect.h"
#include "battle/bullets/EffectManager.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"

namespace UnitCtrl::Skill {

using engine::Quaternion;
using engine::Vector3;

SkillNodeEffect::SkillNodeEffect(UnitBase* unit, Setting setting) : parentUnit_(unit), setting_(std::move(setting)) {
    if (!unit || setting_.nodeName.empty()) return;
    unit->registryNode(setting_.nodeName);
    targetNode_ = unit->getCacheNode(setting_.nodeName);
    if (EffectManager* effects = EffectManager::Instance())
        for (const std::string& id : {setting_.inEffect, setting_.loopEffect, setting_.outEffect})
            if (!id.empty()) effects->requestCreateEffectTemplate(id, 8);
}

// The unit itself stands for a node that her figure doesn't have.
bool SkillNodeEffect::hasNode() const { return parentUnit_ && targetNode_ && targetNode_ != parentUnit_->transform(); }
bool SkillNodeEffect::ActiveHierarchy() const { return targetNode_ && targetNode_->object()->isActiveInHierarchy(); }

void SkillNodeEffect::play() {
    stopLoopEffect();
    playOneShot(setting_.inEffect);
    playLoopEffect();
}

void SkillNodeEffect::stopWithPlayOutEffect() {
    stopLoopEffect();
    playOneShot(setting_.outEffect);
}

// The inverse of the node's rotation cancels it, so the effect starts upright however the node is
// turned.
static Quaternion upright(bool isNodeBase, const engine::Transform* node) {
    return isNodeBase ? Quaternion() : node->rotation().inverse();
}

void SkillNodeEffect::playOneShot(const std::string& effectId) {
    if (effectId.empty() || !hasNode() || !EffectManager::Instance()) return;
    EffectManager::Instance()->playOneShot(effectId, targetNode_, {}, upright(setting_.isNodeBase, targetNode_),
                                           Vector3::one() * setting_.scale);
}

void SkillNodeEffect::playLoopEffect() {
    // A loop that already runs is kept, which is why play() stops it first.
    if (loopEffBody_ || setting_.loopEffect.empty() || !hasNode() || !EffectManager::Instance()) return;
    loopEffBody_ =
        EffectManager::Instance()->create(setting_.loopEffect, targetNode_, {},
                                          upright(setting_.isNodeBase, targetNode_), Vector3::one() * setting_.scale);
    if (loopEffBody_) loopEffBody_->play();
}

void SkillNodeEffect::stopLoopEffect() {
    if (loopEffBody_) loopEffBody_->stop();
    loopEffBody_ = nullptr;
}

void SkillNodeEffect::update() {
    // The node may turn after the effect began, so the rotation is cancelled anew at each call.
    if (!loopEffBody_ || setting_.isNodeBase) return;
    engine::Transform* effect = loopEffBody_->transform();
    if (effect->parent()) effect->setLocalRotation(effect->parent()->rotation().inverse());
}

}
