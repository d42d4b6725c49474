// How an enemy looks: it fades in and out, dissolves, glows when it can't be hurt, and darkens when it breaks.
#include "battle/Battle.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/enemies/EnemyAmbientCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyEffect.h"
#include "battle/enemies/EnemyTypeHelper.h"
#include "battle/units/UnitBase.h"
#include "core/Attribute.h"
#include "core/time/AppTime.h"
#include "engine/drawing/Renderer.h"
#include "gfx/BlendModeUtils.h"
#include "gfx/PropertyBlockBinder.h"
#include "gfx/effects/EffectBody.h"
#include "sound/Player.h"

using Common::AppTime;
using engine::Colour;
using engine::Vector3;

// --- shaders

void EnemyBase::setMaterialsShader(engine::Shader* shader, engine::Texture* texture, const char* texName) {
    // The shader is noted even when it is null. setInvincibleColor compares with this note, so a
    // shader set without going through here would mislead it.
    currentShader_ = shader;
    if (!shader) return;
    // With shared caching on in a battle, renderers are handed cached materials for the shader;
    // otherwise the shader goes straight onto their materials. Both ways pass over light-blended
    // materials.
    Battle* battle = CachedSharedMaterials::cachedSharedMaterials_g() ? Battle::Instance() : nullptr;
    for (engine::Renderer* renderer : renderers_) {
        if (!renderer) continue;
        if (!battle) {
            for (engine::Material* material : renderer->materials()) {
                if (!material || Fx::BlendModeUtils::isLight(*material)) continue;
                material->setShader(shader);
                if (texture && texName) material->setTexture(texName, texture);
            }
            continue;
        }
        // This is a copy, so replaced entries reach the renderer only through setSharedMaterials.
        // Null and light entries stay in their slots, which keeps the order of the list.
        auto materials = renderer->sharedMaterials();
        bool isChanged = false;
        for (engine::Ref<engine::Material>& material : materials) {
            if (!material || Fx::BlendModeUtils::isLight(*material)) continue;
            const auto cached = battle->CachedSharedMaterials().getOrNewCachedMaterial(shader, material);
            isChanged |= cached != material;
            material = cached;
            if (texture && texName) material->setTexture(texName, texture);
        }
        if (isChanged) renderer->setSharedMaterials(std::move(materials));
    }
}

void EnemyBase::setAlphaBlend(bool flag) {
    const AlphaSetting wanted = flag ? AlphaSetting::Enable : AlphaSetting::Disable;
    // The renderers are checked first, so that without them the setting isn't noted and a later
    // call with the same flag still works. The exchange lets UpdateCutoff call this at each step
    // of a fade while the materials change just once.
    if (renderers_.empty() || std::exchange(alphaSetting_, wanted) == wanted) return;
    setMaterialsShader(flag ? alphaShader_ : defaultShader_);
}

void EnemyBase::setActivateRenderer(bool active) {
    for (engine::Renderer* renderer : renderers_)
        if (renderer) renderer->setEnabled(active);
}

// --- fading in and out

bool EnemyBase::IsVisible() const {
    // Visibility follows the last cutoff value, not whether the renderers are enabled.
    return !renderers_.empty() && cutOffBlockBinder_ && cutOffBlockBinder_->Float() > 0;
}

void EnemyBase::setCutoff(float value) {
    if (!cutOffBlockBinder_) return;
    cutOffBlockBinder_->Float(value);
    cutOffBlockBinder_->bind(renderers_);
}

void EnemyBase::UpdateCutoff() {
    // The step that uses up the delay returns as well, so the fade starts on the following call
    // and time left over isn't carried into it.
    if (cutoffDelay_ > 0) {
        cutoffDelay_ -= AppTime::DeltaTime();
        return;
    }
    if (cutoffTime_ >= cutoffMax_) return;
    // The cap makes the last share exactly 1: with a maximum of 0.5, a time of 0.49 and a step of
    // 0.03 it ends at 0.5, not 0.52. That step turns blending off and sets the cutoff to its goal.
    cutoffTime_ = std::min(cutoffTime_ + AppTime::DeltaTime(), cutoffMax_);
    const float share = cutoffTime_ / cutoffMax_, value = engine::lerp(cutoffFrom_, cutoffTo_, share);
    setAlphaBlend(share < 1);
    // A fade to 0 ends with the renderers switched off, and a fade from 0 switches them on with
    // its first positive value.
    setActivateRenderer(value > 0);
    setCutoff(value);
}

// --- the end of a boss

void EnemyBase::SetActiveDissolve(float duration, Vector3 scale) {
    if (!enemyParams_ || !enemyParams_->isBoss()) return;
    setAlphaBlend(true);
    // This ends a running fade. Otherwise UpdateCutoff would finish it with setAlphaBlend(false)
    // and put the default shader over the dissolving one. For the same reason the alpha setting is
    // changed before the dissolve shader is set.
    cutoffTime_ = cutoffMax_;
    setMaterialsShader(dissolveShader_, dissolveTexture_, "_DissolveTex");
    unitBase_->EnableBulletDamage(false);
    unitBase_->EnableLock(false);
    dissolveDuration_ = duration;
    dissolveTime_ = 0;
    dissolveScale_ = scale;
    dissolveActive_ = true;
    // Zero is bound right away, so that the new shader doesn't show an older value until
    // UpdateDissolve runs.
    if (dissolveBlockBinder_) {
        dissolveBlockBinder_->Float(0);
        dissolveBlockBinder_->bind(renderers_);
    }
    // Children get the same duration and scale and so dissolve in step. A child that is no boss
    // returns at the first check, and its own children aren't reached through it.
    for (size_t i = 0; i < childUnits.size(); ++i)
        if (EnemyBase* child = childUnits[i] ? childUnits[i]->EnemyBase() : nullptr)
            child->SetActiveDissolve(duration, scale);
}

void EnemyBase::UpdateDissolve() {
    if (!dissolveActive_) return;
    const float progress = dissolveDuration_ > 0 ? engine::clamp01(dissolveTime_ / dissolveDuration_) : 1;
    // The scale moves by a share of what is left, since the start scale isn't kept. From 1 to 2 it
    // stands at 1.25 when progress is 0.25; at 0.5 the share is 0.25 / 0.75, a third of the
    // remaining 0.75, which gives 1.5.
    const float share = dissolveProgress_ < 1 ? (progress - dissolveProgress_) / (1 - dissolveProgress_) : 1;
    dissolveProgress_ = progress;
    if (dissolveBlockBinder_) {
        dissolveBlockBinder_->Float(progress);
        dissolveBlockBinder_->bind(renderers_);
    }
    if (anchor_) anchor_->setLocalScale(anchor_->localScale() + (dissolveScale_ - anchor_->localScale()) * share);
    // Time is compared before it advances, so full progress has been bound by the time the
    // dissolve ends. The anchor then goes back to its normal scale.
    if (dissolveTime_ > dissolveDuration_) {
        dissolveActive_ = false;
        if (anchor_) anchor_->setLocalScale(Vector3::one());
    }
    dissolveTime_ += AppTime::DeltaTime();
}

// --- the rim of an enemy that can't be hurt

bool EnemyBase::canActivateInvincibleShader() const {
    // Fading, dissolving and breaking each choose a shader of their own, which the rim must not
    // replace.
    return !isCutoffExecute() && cutoffTo_ >= 0.5f && !dissolveActive_ && !isBroken_;
}

float EnemyBase::invincibleStrength() const {
    const float share = invincibleDuration_ > 0 ? invincibleTime_ / invincibleDuration_ : 1;
    return engine::lerp(invincibleFrom_, invincibleTo_, share);
}

void EnemyBase::SetInvincible(float duration, float value) {
    invincibleActive_ = true;
    // The present strength has to be read before the other fields change, as it is worked out from
    // them. Halfway through a blend from 0 to 1, a new one starts at 0.5 and doesn't jump.
    invincibleFrom_ = invincibleStrength();
    invincibleTo_ = value;
    invincibleDuration_ = duration;
    invincibleTime_ = 0;
    setInvincibleColor(invincibleFrom_);
}

void EnemyBase::UpdateInvinsible() {
    if (!invincibleActive_) return;
    if (!canActivateInvincibleShader()) { // it waits, and begins from nothing
        invincibleFrom_ = invincibleTime_ = 0;
        return;
    }
    setInvincibleColor(invincibleStrength());
    // A blend towards 0 ends the updates. With a positive goal they go on, so the rim comes back
    // after a fade has changed the shader.
    if (invincibleTime_ > invincibleDuration_) invincibleActive_ = invincibleTo_ > 0;
    invincibleTime_ += AppTime::DeltaTime();
}

void EnemyBase::setInvincibleColor(float strength) {
    if (!canActivateInvincibleShader()) return;
    constexpr Colour yellow{1, 0.92156863f, 0.015686275f, 1};
    const Colour colour = lerp(Colour::clear(), yellow, strength);
    // A strength of 0 gives the clear colour and with it the default shader. The materials are
    // touched only when the wanted shader differs from the noted one.
    engine::Shader* wanted = colour == Colour::clear() ? defaultShader_ : invincibleShader_;
    if (currentShader_ != wanted) setMaterialsShader(wanted);
    if (wanted != invincibleShader_ || !invincibleBlockBinder_) return;
    invincibleBlockBinder_->ColorValue(colour);
    invincibleBlockBinder_->bind(renderers_);
}

void EnemyBase::Brakedown(float rate, float time) {
    if (ambientCtrl_) ambientCtrl_->breakdown(rate, time);
    // A rate of 1 or more lifts the break but leaves isBrokenOnce_ set. On a break the default
    // shader is set directly, because setInvincibleColor does nothing once isBroken_ is true.
    isBroken_ = rate < 1;
    if (!isBroken_) return;
    isBrokenOnce_ = true;
    invincibleActive_ = false;
    setMaterialsShader(defaultShader_);
}

// --- effects

engine::Object* EnemyBase::PlayEffect(const std::string& effectId, engine::Transform* node) {
    return PlayEffect(effectId, {}, node);
}

engine::Object* EnemyBase::PlayEffect(const std::string& effectId, Vector3 offset, engine::Transform* node) {
    EffectManager* effects = EffectManager::Instance();
    const auto effect = effects && !effectId.empty() ? effects->getEnemyEffect(effectId) : nullptr;
    if (!effect) return nullptr;
    const engine::Quaternion rotation = node ? node->rotation() : transform()->rotation();
    // The offset counts only without a node, and it turns with the enemy.
    const Vector3 position = node ? node->position() : transform()->position() + rotation * offset;
    engine::Object* first = nullptr;
    for (size_t i = 0; i < effect->modelIds.size(); ++i) {
        engine::Object* made =
            effects->playOneShot(effect->modelIds[i], nullptr, position, rotation, effect->getScaleSafe(int(i)));
        if (!made) continue;
        if (!first) first = made;
        if (CutDemoManager* demos = isPlayingDemo() && Battle::Instance() ? Battle::Instance()->CutMan() : nullptr)
            demos->addExcludeEffectInDemo(this, made->get<Common::EffectBody>());
    }
    for (const std::string& sound : effect->soundIds) Sound::Player::playSE(sound);
    return first;
}

engine::Object* EnemyBase::BreakEffect() {
    if (enemyParams_->category != EnemyParams::Category::Enemy) return nullptr;
    return PlayEffect(getCommonEffect(CommonEffectType::Destroy), {0, 0.5f, 0}, nullptr);
}

static std::string commonEffect(const EnemyParams& params, int type) {
    std::string id = EnemyTypeHelper::getCmnEffects(params.type)[size_t(type)];
    // An empty id gets no ending, so it stays empty and PlayEffect still takes it as nothing to
    // play.
    if (type == int(EnemyBase::CommonEffectType::Appear) && !id.empty())
        id += Common::Attribute::get2ndExtensions(params.attribute2nd);
    return id;
}

std::string EnemyBase::getCommonEffect(CommonEffectType type) const { return commonEffect(*enemyParams_, int(type)); }

std::vector<std::string> EnemyBase::getCommonEffects(const EnemyParams& params) {
    std::vector<std::string> all;
    for (int type = 0; type < int(CommonEffectType::Max); ++type) {
        const std::string id = commonEffect(params, type);
        // Several types may share an effect; each id is listed once, in the order of the types.
        if (!id.empty() && std::find(all.begin(), all.end(), id) == all.end()) all.push_back(id);
    }
    return all;
}
