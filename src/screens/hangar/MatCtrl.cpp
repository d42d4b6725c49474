/*
 * Sets the shaders and shader values of the character and of the panes around her. AvatarMat.reset
 * sorts a new figure's materials into body, arm gear and leg gear, and update then paints each
 * list by the current mode and by how strongly a glitch is forced on it. PlateMat turns the
 * camera's angle and zoom into an alpha for each group of panes, and PlateMatElem draws its pane
 * with a plain or a glitching material. AvatarMat.update does nothing before the first reset,
 * while the panes need setup before their first update.
 */
#include "screens/hangar/MatCtrl.h"
#include "avatar/AttachmentParts.h"
#include "avatar/MirelAvatarProvider.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "math/Statics.h"
#include "screens/hangar/CamCtrl.h"
#include <cmath>

namespace Pages::Frame::Hanger::MatCtrl {

COMPONENT(AvatarMat)
COMPONENT(PlateMatElem)
COMPONENT(PlateMat)

using engine::Colour, engine::Property, engine::Vector2, engine::Vector4;
using Materials = std::vector<engine::Ref<engine::Material>>;

static float anywhere() { return engine::Random::range(-0.5f, 0.5f); }

// --- the character

void AvatarMat::Look::fields(engine::Fields& f) {
    f("vWave", vWave);
    f("cWave", cWave);
    f("fxCol", fxCol);
    f("dotA", dotA);
    f("glitchScale", glitchScale);
    f("glitchPow", glitchPow);
    f("glitchCol", glitchCol);
}

void AvatarMat::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_);
    f("glitchTex_", glitchTex_);
    f("holoShader_", holoShader_);
    f("hiddenShader_", hiddenShader_);
    f("forceGlitchPrm_", forceGlitchPrm_);
    f("equSPGlitchIn_", equSPGlitchIn_);
    f("equSPGlitchOut_", equSPGlitchOut_);
    f("edgeA", edgeA_);
    f("uvEdge", uvEdge_);
    f("minHeight", minHeight_);
    f("maxHeight", maxHeight_);
    // The values of look_ are registered flat beside this component's own, so a new field in Look
    // must not take a name used here. forceGlitchPrm_ keeps its values under its own name.
    look_.fields(f);
    f.operation<&AvatarMat::animEventSetMode2Normal>("animEventSetMode2Normal", this);
    f.operation<&AvatarMat::animEventSetMode2Holo>("animEventSetMode2Holo", this);
    f.operation<&AvatarMat::animEventSetMode2Hidden>("animEventSetMode2Hidden", this);
}

// Notes each material once, with the shader and queue it has at this moment. It must run before
// the figure is painted, or the hologram's shader would be remembered as her own.
AvatarMat::List AvatarMat::collect(const Materials& materials) {
    List list;
    for (const auto& material : materials)
        if (material && std::ranges::find(list, material, &Painted::material) == list.end())
            list.push_back({material, material->shader(), material->queue()});
    return list;
}

void AvatarMat::reset(const Common::Avatar::MirelAvatarProvider& provider) {
    const auto allOf = [](const auto& attachments) {
        Materials all;
        for (const auto& part : attachments)
            all.insert(all.end(), part->AllMaterial().begin(), part->AllMaterial().end());
        return all;
    };
    spMatArm_ = collect(allOf(provider.getArmAttach()));
    spMatLeg_ = collect(allOf(provider.getLegAttach()));
    bodyMat_ = collect(provider.AllMaterials());
    // The provider's full list may hold the gear's materials too. Left in, they would be painted
    // once at the body's rate and again at the gear's.
    std::erase_if(bodyMat_, [&](const Painted& one) {
        const auto isIn = [&](const List& list) {
            return std::ranges::find(list, one.material, &Painted::material) != list.end();
        };
        return isIn(spMatArm_) || isIn(spMatLeg_);
    });
    isReset_ = true;
    visible = false;
    mainAnim_->play("Hidden", 0, 0);
    mainAnim_->setFlag("Visible", false);
    mode = Mode::Hidden; // the animator says so a frame later
    // Paints at once, so the new figure doesn't stand there in her own shaders until the next
    // update.
    for (List* list : {&bodyMat_, &spMatArm_, &spMatLeg_}) paint(*list, 0);
}

void AvatarMat::oneShotGlitch() {
    if (visible) mainAnim_->play("Show.IdleGlitch", 0, 0);
}

void AvatarMat::EquSPGlitchAnim::set(bool to) {
    // Setting the same value again doesn't restart the curve, so this may be called every frame. A
    // real change starts the other curve from 0, even if the first was still running.
    if (vis == to) return;
    vis = to;
    tCnt = 0;
}
void AvatarMat::EquSPGlitchAnim::update(float dt, const engine::Curve& in, const engine::Curve& out) {
    tCnt += dt;
    rate = (vis ? in : out).evaluate(tCnt);
}

void AvatarMat::update(float dt) {
    if (!isReset_) return;
    mainAnim_->setFlag("Visible", visible);
    mainAnim_->setFlag("Glitch", isGlitch);
    armAnim_.update(dt, equSPGlitchIn_, equSPGlitchOut_);
    legAnim_.update(dt, equSPGlitchIn_, equSPGlitchOut_);
    paint(bodyMat_, forceGlitchAll);
    // The stronger of the two wins: 0.3 for everything and 0.8 for the arm gives 0.8. The body
    // follows forceGlitchAll alone.
    paint(spMatArm_, std::max(forceGlitchAll, armAnim_.rate));
    paint(spMatLeg_, std::max(forceGlitchAll, legAnim_.rate));
}

void AvatarMat::Look::driveTo(const Look& forced, float rate) {
    // Moves a value towards its target but never lowers it: at rate 0.5, 0.2 goes to 0.4 for a
    // target of 0.6 and stays 0.2 for a target of 0.1.
    const auto raise = [rate](float& value, float to) { value = std::max(value, value + (to - value) * rate); };
    raise(vWave, forced.vWave);
    raise(cWave, forced.cWave);
    raise(fxCol.r, forced.fxCol.r);
    raise(fxCol.g, forced.fxCol.g);
    raise(fxCol.b, forced.fxCol.b);
    raise(fxCol.a, forced.fxCol.a);
    raise(dotA, forced.dotA);
    raise(glitchScale.x, forced.glitchScale.x);
    raise(glitchScale.y, forced.glitchScale.y);
    raise(glitchPow, forced.glitchPow);
    raise(glitchCol, forced.glitchCol);
}

void AvatarMat::paint(List& list, float forced) const {
    static const Property EdgeA("_EdgeA");
    // Works on copies, because a change to look_ itself would add up from frame to frame and fight
    // the animator's clips.
    Look look = look_;
    float edge = edgeA_;
    Mode now = mode;
    if (!isGlitch) {
        // Only a normal figure turns into a hologram by force. A hidden one stays hidden at any
        // rate.
        if (now == Mode::Normal && forced > 0.5f) now = Mode::Holo;
        // The forced glitch has two halves. In the lower one only the edge sinks, so 0.25 allows
        // at most 0.5; in the upper one the hologram's values rise, so 0.75 drives them at rate
        // 0.5.
        if (forced < 0.5f)
            edge = std::min(edge, 1 - 2 * forced);
        else
            look.driveTo(forceGlitchPrm_, 2 * forced - 1);
    }
    engine::Shader* special =
        now == Mode::Normal ? nullptr : engine::Shader::named(now == Mode::Holo ? holoShader_ : hiddenShader_);
    for (Painted& one : list) {
        if (!one.material) continue;
        engine::Shader* wanted = special ? special : one.shader.get();
        const bool isNew = one.material->shader() != wanted;
        if (isNew) {
            one.material->setShader(wanted);
            // Going back to normal restores the queue noted by collect, since the special shaders
            // replace it along with the shader.
            one.material->setQueue(special ? 3000 : one.queue);
        }
        if (now == Mode::Normal) one.material->setNumber(EdgeA, edge);
        if (now == Mode::Holo) paintHolo(one, look, isNew);
    }
}

void AvatarMat::paintHolo(Painted& one, const Look& look, bool isNew) const {
    static const Property VWave("_VWave"), CWave("_CWave"), FxCol("_FxCol"), UVEdge("_UVEdge"), HMin("_HMin"),
        HMax("_HMax"), DotA("_DotA"), GlitchTex("_GlitchTex"), GlitchTexST("_GlitchTex_ST"), GlitchPow("_GlitchPow"),
        GlitchCol("_GlitchCol");
    constexpr float DOT_AB_BLINK_T = 100, DOT_AB_BLINK_RATE = 0.1f;
    engine::Material& material = *one.material;
    // The texture stays the same from frame to frame, so it is set only when the shader has just
    // changed. That is why paint compares the shaders before it swaps them.
    if (isNew) material.setTexture(GlitchTex, glitchTex_.get());
    // The offset is drawn anew at each call, so the glitch pattern jumps every time she is
    // painted.
    material.setVector(GlitchTexST, {look.glitchScale.x, look.glitchScale.y, anywhere(), anywhere()});
    material.setNumber(VWave, look.vWave);
    material.setNumber(CWave, look.cWave);
    material.setColour(FxCol, look.fxCol);
    material.setNumber(UVEdge, uvEdge_);
    material.setNumber(HMin, minHeight_);
    material.setNumber(HMax, maxHeight_);
    // The swing is at most 0.1 and at most dotA itself, so the sum doesn't fall below 0: 0.176
    // moves between 0.076 and 0.276, and 0.05 between 0 and 0.1.
    material.setNumber(DotA, look.dotA + float(std::sin(engine::Time::time() * DOT_AB_BLINK_T)) *
                                             std::min(DOT_AB_BLINK_RATE, look.dotA));
    material.setNumber(GlitchPow, look.glitchPow);
    material.setNumber(GlitchCol, look.glitchCol);
}

// --- a pane

void PlateMatElem::fields(engine::Fields& f) {
    f("matDefParent_", matDefParent_);
    f("matGliParent_", matGliParent_);
}

float PlateMatElem::TexOfsVal::next(float dt) {
    constexpr float SEP_SEC = 0.1f;
    tCnt += dt;
    // With frames of 0.03 seconds the value changes on the fourth, at 0.12, and counting begins
    // again at 0. update asks for it only while the pane glitches, so the count rests in between.
    if (tCnt > SEP_SEC) {
        tCnt = 0;
        value = anywhere();
    }
    return value;
}

void PlateMatElem::setup() {
    renderer_ = object()->get<engine::Renderer>();
    // Each pane gets its own copies, as the values written in update would otherwise show on other
    // panes with the same parent.
    matDef_ = new engine::Material(*matDefParent_);
    matGli_ = new engine::Material(*matGliParent_);
    gliTOX_.value = anywhere();
    gliTOY_.value = anywhere();
}

void PlateMatElem::update(float dt, Vector2 size, float power, float sparkle, float alpha) {
    static const Property GlitchTexST("_GlitchTex_ST"), GlitchPow("_GlitchPow"), GlitchSpk("_GlitchSpk"),
        AdditionalA("_AdditionalA");
    // This must come before the return below, so that a clear pane is really switched off and
    // comes back once its alpha rises.
    renderer_->setEnabled(alpha >= 0.001f);
    if (alpha < 0.001f) return;
    // Squared so that the sign doesn't matter: 0.03 gives 0.0009 and counts as plain, -0.04 gives
    // 0.0016 and doesn't.
    const bool isPlain = power * power < 0.001f && sparkle * sparkle < 0.001f;
    engine::Material& material = isPlain ? *matDef_ : *matGli_;
    if (renderer_->sharedMaterial() != &material) renderer_->setSharedMaterial(&material);
    material.setNumber(AdditionalA, alpha);
    if (isPlain) return;
    material.setVector(GlitchTexST, {size.x, size.y, gliTOX_.next(dt), gliTOY_.next(dt)});
    material.setNumber(GlitchPow, power);
    material.setNumber(GlitchSpk, sparkle);
}

// --- all of them

void PlateMat::ElemPack::fields(engine::Fields& f) {
    f("body", body);
    f("offsetT", offsetT);
}
void PlateMat::AnimParam::fields(engine::Fields& f) {
    f("timeLen", timeLen);
    f("gliPow", gliPow);
    f("gliSpk", gliSpk);
    f("a", a);
}
void PlateMat::fields(engine::Fields& f) {
    f("elemLstL_", elemLstL_);
    f("elemLstR_", elemLstR_);
    f("elemLstB_", elemLstB_);
    f("gliTexSize_", gliTexSize_);
    f("gliFIAnim_", gliFIAnim_);
    f("gliFOAnim_", gliFOAnim_);
    f("lrHudY_", lrHudY_);
    f("fadeYMin_", fadeYMin_);
    f("fadeYMax_", fadeYMax_);
    f("fadeZMin_", fadeZMin_);
    f("fadeZMax_", fadeZMax_);
}

void PlateMat::setup() {
    // Each pack needs a body, which is used untested here and in updateGroup.
    for (const Group* group : {&elemLstL_, &elemLstR_, &elemLstB_})
        for (const ElemPack& pack : *group) pack.body->setup();
}

void PlateMat::update(float dt, const CamCtrl& camera) {
    // One clock with a sign: time since showing runs upwards, time since hiding downwards. Hidden
    // after 3 seconds, it goes straight to 0 less dt, so the fade-out begins at its start.
    timeCnt_ = visible ? std::max(timeCnt_, 0.f) + dt : std::min(timeCnt_, 0.f) - dt;
    // The first two groups lie mirrored about angle 0, the third about half a turn away.
    updateGroup(elemLstL_, lrHudY_, dt, camera);
    updateGroup(elemLstR_, -lrHudY_, dt, camera);
    updateGroup(elemLstB_, 3.14159f, dt, camera);
}

void PlateMat::updateGroup(const Group& group, float centre, float dt, const CamCtrl& camera) const {
    const auto share = [](float value, float from, float to) { return (value - from) / (to - from); };
    // With the default limits of 0.2 and 3, a gap of 1.6 to the top of the range gives 0.5. The
    // limits must differ, or this divides by zero.
    const float zoom = engine::clamp01(share(camera.Range().RangeTop().z - camera.LRot().z, fadeZMin_, fadeZMax_));
    // The difference is wrapped so that the seam at half a turn doesn't count as distance: a
    // camera at -3.1 is about 0.04 from a centre at 3.14159, not 6.24.
    const float away = std::abs(PMath::Statics::normalizeRadian(camera.LRot().y - centre));
    // A pane fades as the camera turns towards its centre, but not below zoom. By the default
    // limits 0.55 away gives 0.5, and a zoom of 0.7 lifts that to 0.7. Since zoom is held to at
    // most 1, the bounds stay in order.
    const float seen = std::clamp(share(away, fadeYMin_, fadeYMax_), zoom, 1.f);
    const AnimParam& fade = visible ? gliFIAnim_ : gliFOAnim_;
    for (const ElemPack& pack : group) {
        // offsetT lets panes start one after another: at 0.5 seconds, with an offset of 0.2 and a
        // length of 1, t is 0.3. Before its turn t is negative, so the curves must give fitting
        // values there too. A timeLen of 0 is not allowed.
        const float t = (std::abs(timeCnt_) - pack.offsetT) / fade.timeLen;
        pack.body->update(dt, gliTexSize_, fade.gliPow.evaluate(t), fade.gliSpk.evaluate(t), fade.a.evaluate(t) * seen);
    }
}

}
