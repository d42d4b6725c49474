// How a figure looks: colours, fades, her shadow; and her face at home.
#include "assets/SceneResources.h"
#include "avatar/AttachmentParts.h"
#include "avatar/FaceAnimationManager.h"
#include "avatar/HomeMoveAnimationController.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/ShadowBase.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/animation/AnimatorExtension.h"
#include "engine/Scheduler.h"
#include "engine/Time.h"
#include "gfx/BlendModeUtils.h"
#include "math/NTween.h"
#include "tables/avatar/AvatarambientcolorTableAccessor.h"

namespace Common::Avatar {

using Provider = MirelAvatarProvider;
using engine::Colour, engine::Material;

// --- colours of all materials

static void each(const Provider::Materials& materials, auto&& action) {
    // Entries can be null, so the actions passed in may count on a real material.
    for (Material* material : materials)
        if (material) action(*material);
}
static bool isToon(const Material& material) {
    // A test of the beginning, so shaders with a suffix count as well, the "_Stealth" one of
    // beginStealthFade among them.
    return material.shader() && material.shader()->name().starts_with("Mirel/Mirel_Toon_Line_01");
}

// Sets a property on the toon materials and leaves others alone. The property is looked up once,
// outside the loop.
void Provider::setToon(const char* property, engine::Vector4 value) {
    const engine::Property id(property);
    each(allMaterialList_, [&](Material& material) {
        if (isToon(material)) material.setVector(id, value);
    });
}
void Provider::setLineColor(Colour color) { setToon("_LineColor", color.vector()); }
// The width travels in x of a vector, since setToon writes vectors only.
void Provider::setOutLineWidth(float width) { setToon("_LineWidth", {width, 0, 0, 0}); }
void Provider::setAmbientColor(Colour color) { setToon("_AmbientColor", color.vector()); }
void Provider::setAmbientLight(Colour color) { setToon("_AmbientLight", color.vector()); }
void Provider::setEmissionColor(Colour color) { setToon("_EmissionColor", color.vector()); }
void Provider::setRimColor(Colour color) { setToon("_RimColor", color.vector()); }
void Provider::setFogColor(Colour color) { setToon("_FogColor", color.vector()); }
void Provider::setPresetAmbientColor(const std::string& name) {
    // An unknown name leaves the colours as they were and warns.
    if (const auto color = Singleton<AvatarambientcolorTableAccessor>::Instance()->getColor(name))
        setCustomAmbientColor(color[0], color[1], color[2], 1);
    else
        Diagnostics::Error::warn("avatarAmbientColor has no \"" + name + "\"");
}
// The rim follows the ambient colour at a fixed share: a red of 0.8 gives a rim red of about 0.19.
// The alpha given goes to the ambient colour alone; the rim's stays 1.
void Provider::setCustomAmbientColor(float r, float g, float b, float a) {
    constexpr float Rim = 0.23529f;
    setAmbientColor({r, g, b, a});
    setRimColor({r * Rim, g * Rim, b * Rim, 1});
}
void Provider::setPhantomRate(float rate) {
    each(allMaterialList_, [&](Material& material) {
        if (material.shader() && material.shader()->name().ends_with("Phantom")) material.setNumber("_FxRate", rate);
    });
}
void Provider::setAlphaBlend(bool flag) {
    // Switching blend modes touches each material, so a call that changes nothing ends here.
    if (std::exchange(IsAlphaBlend, flag) == flag) return;
    namespace BlendModeUtils = ::Fx::BlendModeUtils;
    each(allMaterialList_, [&](Material& material) {
        // Light materials keep the blend mode they have in both directions.
        if (BlendModeUtils::isLight(material)) return;
        BlendModeUtils::setBlendMode(material, flag ? BlendModeUtils::Mode::Transparent : BlendModeUtils::Mode::Opaque);
    });
}

// --- how much of her is there

void Provider::setAvatarAlpha(float alpha) {
    // Alpha is written as the cutoff: 1 is fully there, 0 is gone. Skin, accessories and the main
    // list are separate lists and need the value each.
    const engine::Property cutoff("_Cutoff");
    const auto set = [&](Material& material) { material.setNumber(cutoff, alpha); };
    each(allSkinMaterialList_, set);
    for (const auto& accessory : accessoryList_) each(accessory->AllMaterial(), set);
    each(allMaterialList_, set);
    if (avatarShadow_) avatarShadow_->setAlpha(alpha);
    for (engine::Renderer* renderer : allRendererList_)
        if (renderer) renderer->setEnabled(alpha > 0);
}

// 0 shows her as she is, 1 is the far end of the stealth effect, where a fade with dir true
// arrives.
void Provider::setStealth(float amount) {
    const engine::Property property("_StColOfs");
    each(allMaterialList_, [&](Material& material) { material.setNumber(property, amount); });
}

// dir true fades her out, false brings her back, over timeLen seconds.
void Provider::beginStealthFade(bool dir, float timeLen) {
    stopStealthFade(); // or it would take the stealth shader for her own
    const engine::Ref<engine::Shader> stealth = SceneResources::findShader("Mirel/Mirel_Toon_Line_01_Stealth");
    for (engine::Renderer* renderer : allRendererList_)
        if (renderer) renderer->setEnabled(true);
    // Without the stealth shader her own shaders stay, but the timing, the shadow and the final
    // state still run their course.
    if (stealth)
        each(allMaterialList_, [&](Material& material) {
            material.setNumber("_Cutoff", 1); // the last fade may have left her with nothing to see
            if (material.shader() && material.shader()->name().ends_with("_Cheek")) return; // clear, but for a blush
            // Her own shader has to be noted before the next line replaces it; stopStealthFade
            // puts it back from here.
            smShaderCache_.emplace_back(&material, material.shader());
            material.setShader(stealth);
        });
    // The starting amount is set now, so that she is not drawn with a leftover one before the
    // first update.
    setStealth(dir ? 0 : 1);
    stealthDirection_ = dir;
    stealthFade_ =
        UpdateAsObservable().subscribe([this, dir, timeLen, begin = engine::Time::fixedTime()](const engine::Unit&) {
            const float passed = float(engine::Time::fixedTime() - begin);
            // A length of 0 or less counts as finished, which also avoids the division.
            const float x = timeLen > 0 ? engine::clamp01(passed / timeLen) : 1;
            // A curve from 0 to 1 that is quick at first and slow at the end: x = 0.5 already
            // gives about 0.81, and x = 1 gives 1.
            const float f = ((((-3.145f * x + 12.085f) * x - 16.385f) * x + 8.095f) * x + 0.35f) * x;
            setStealth(dir ? f : 1 - f);
            // The shadow runs against the stealth amount: it fades away as she does.
            if (avatarShadow_) avatarShadow_->setAlpha(dir ? 1 - f : f);
            if (passed > timeLen || timeLen <= 0) stopStealthFade();
        });
}

// Ends a fade at its final state, whether it has run out or is cut short: she is then fully hidden
// or fully there, not in between. The optional direction doubles as the sign that a fade is
// running, so a further call does nothing.
void Provider::stopStealthFade() {
    if (!stealthDirection_) return;
    const bool isHidden = *std::exchange(stealthDirection_, std::nullopt);
    stealthFade_ = nullptr;
    // Material or shader may have gone during the fade.
    for (const auto& [material, shader] : std::exchange(smShaderCache_, {}))
        if (material && shader) material->setShader(shader);
    // Same meaning as in setAvatarAlpha: 0 hides, 1 shows.
    each(allMaterialList_, [&](Material& material) { material.setNumber("_Cutoff", isHidden ? 0 : 1); });
    if (avatarShadow_) avatarShadow_->setAlpha(isHidden ? 0 : 1);
    for (engine::Renderer* renderer : allRendererList_)
        if (renderer) renderer->setEnabled(!isHidden);
}

// --- cheeks and shadow

void Provider::setsCheekColor(float alpha) {
    // Each face material with a cheek colour gets a fade of 0.2 s from the colour it has now; only
    // the alpha changes, the hue stays.
    std::vector<Done> fades;
    each(homeFaceMtl_, [&](Material& material) {
        if (!material.hasProperty("_CheekColor")) return;
        const Colour from = material.colour("_CheekColor");
        fades.push_back(
            PMath::NTween::tweenColorAsObservable(0.2f, from, from.withAlpha(alpha), PMath::NTweener::easeInOutQuad)
                .map([material = engine::Ref<Material>(&material)](Colour colour) {
                    if (material) material->setColour("_CheekColor", colour);
                }));
    });
    // The earlier fade is let go before a new one starts, so that two do not write to the same
    // cheeks.
    cheekColor_ = nullptr;
    if (!fades.empty())
        cheekColor_ =
            engine::merge(fades)
                .finally([self = engine::Ref<Provider>(this), alpha] {
                    // Writes the wanted alpha outright, so the result does not hang on the tween's
                    // last step.
                    if (self)
                        each(self->homeFaceMtl_, [&](Material& material) {
                            if (material.hasProperty("_CheekColor"))
                                material.setColour("_CheekColor", material.colour("_CheekColor").withAlpha(alpha));
                        });
                })
                .subscribe();
}

// Null takes the shadow away; the fades and the switch below then skip it.
void Provider::setShadow(engine::Object* shadow) { avatarShadow_ = shadow ? shadow->get<ShadowBase>() : nullptr; }
void Provider::setAvatarShadowEnable(bool flag) {
    if (avatarShadow_) avatarShadow_->object()->setActive(flag);
}

// --- her face

bool Provider::hasHomeFace() const { return currentSetting_.isHomeMesh(AvatarSetting::IsFaceHome) && BodyAnimator(); }
bool Provider::EnableWink() const { return currentSetting_.EnableAutoWink() && Avatar() && Avatar()->EnableWink(); }
void Provider::EnableWink(bool value) {
    if (currentSetting_.EnableAutoWink() && Avatar()) Avatar()->EnableWink(value);
}

static constexpr int Base = FaceAnimationManager::BASE_LAYER_INDEX, Face = FaceAnimationManager::FACE_LAYER_INDEX;

// Base and face layer trade places entirely; fadeFace does the same gradually.
static void weigh(engine::Animator& animator, bool isFace) {
    animator.setLayerWeight(Base, isFace ? 0 : 1);
    animator.setLayerWeight(Face, isFace ? 1 : 0);
}

// One that a script misspells would leave her as she looks.
bool Provider::hasFace(const std::string& name) const {
    // True promises the callers that there is a body animator, so they use it without another
    // test.
    if (!hasHomeFace()) return false;
    const bool isThere = BodyAnimator()->hasState(name, Face);
    if (!isThere) Diagnostics::Error::warn("there is no face \"" + name + "\"");
    return isThere;
}

void Provider::playAnimFace(const std::string& name, float normalizedTime) {
    if (!hasFace(name)) return;
    BodyAnimator()->play(name, Face, normalizedTime);
    // The winks are told as well, with no transition, since the face changes at once.
    Avatar()->requestAutoWinkOverride(name, 0);
    weigh(*BodyAnimator(), true);
}
// Only the weights change; the face state stays on its layer, unseen at weight 0.
void Provider::stopAnimFace() {
    if (!hasHomeFace()) return;
    Avatar()->disableOverrideAutoWinl(0);
    weigh(*BodyAnimator(), false);
}
void Provider::playAnimCrossFadeFace(const std::string& name, float transDuration, float normalizedTime) {
    if (!hasFace(name)) return;
    // The same duration goes to the motion, the winks and the layer weights, so the three arrive
    // together.
    BodyAnimator()->crossFadeFixed(name, transDuration, Face, normalizedTime);
    Avatar()->requestAutoWinkOverride(name, transDuration);
    fadeFace(transDuration, true);
}
void Provider::stopAnimCrossFadeFace(float transDuration) {
    if (!hasHomeFace()) return;
    Avatar()->disableOverrideAutoWinl(transDuration);
    fadeFace(transDuration, false);
}

// She may be hidden meanwhile, which would end a routine of hers half-way.
void Provider::fadeFace(float duration, bool enable) {
    // Two routines at once would pull the same weights in opposite directions.
    faceFade_.stop();
    faceFade_ = engine::Scheduler::start(nullptr, fadeWeight(BodyAnimator(), duration, enable));
}
engine::Routine Provider::fadeWeight(engine::Ref<engine::Animator> animator, float duration, bool enable) {
    // Starts from the weights as they are, so a fade that replaces another goes on without a jump.
    // With the base at 0.4, a face fading in over 0.2 s and a step of 0.05 s, the rate is 0.25 and
    // the base goes to 0.3.
    const float base = animator->layerWeight(Base), face = animator->layerWeight(Face);
    for (float elapsed = 0; elapsed < duration;) {
        // She may have gone while the routine waited for the next frame. The Ref is a parameter by
        // value, so it lives as long as the routine.
        if (!animator) co_return;
        elapsed += engine::Time::delta();
        const float rate = std::min(1.f, elapsed / duration);
        animator->setLayerWeight(Base, engine::lerp(base, enable ? 0.f : 1.f, rate));
        animator->setLayerWeight(Face, engine::lerp(face, enable ? 1.f : 0.f, rate));
        co_await engine::nextFrame();
    }
    if (!animator) co_return;
    // Sets the exact end weights, and is the whole effect when the duration is 0 and the loop does
    // not run.
    weigh(*animator, enable);
    // The old face is dropped once its layer has no weight, so the change cannot be seen.
    if (!enable) animator->play("empty");
}

// --- looks, speech, steps

void Provider::setLookAt(bool flag, engine::Object* obj) {
    if (Avatar()) Avatar()->setIkLookAt(flag, obj);
}
void Provider::setLookAtWeight(float ratio, float sec) {
    if (Avatar()) Avatar()->setIkLookAtWeight(ratio, sec);
}
void Provider::setLookAtMinY(bool flag, float limit) {
    if (Avatar()) Avatar()->setIkLookAtMinY(flag, limit);
}
void Provider::deteriorationLipSync(const std::string& message, float time, const std::string& lipType) {
    if (Avatar()) Avatar()->autoLipSyncInit(message, time, lipType);
}
Provider::Done Provider::playLipSync(const std::string& msg) {
    // Without an avatar the caller still gets a stream to wait on; the two variants below do the
    // same.
    return Avatar() ? Avatar()->playLipSync(msg) : engine::unit();
}
Provider::Done Provider::playLipSyncTimer(const std::string& msg, float duration) {
    return Avatar() ? Avatar()->playLipSyncTimer(msg, duration) : engine::unit();
}
Provider::Done Provider::playLipSyncProgress(const std::string& msg, float speed) {
    return Avatar() ? Avatar()->playLipSyncProgress(msg, speed) : engine::unit();
}
float Provider::HomeMoveMaxSpd() const {
    // Without a movement controller the top speed is 0, and playMove does nothing.
    return Avatar() && Avatar()->MoveCtrl() ? Avatar()->MoveCtrl()->MaxSpeed() : 0;
}
void Provider::playMove(engine::Vector3 spd) {
    if (Avatar() && Avatar()->MoveCtrl()) Avatar()->MoveCtrl()->playMove(spd);
}

}
