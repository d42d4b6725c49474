/*
 * Fades ground in by swapping materials on four renderers. rebuild() notes each renderer's own
 * materials as main and ends with an update(). From then on update() turns animT into a rate per
 * material and puts either main or a fading copy into shown. Copies are made at first need and
 * kept until the next rebuild(), so animT may also run backwards. Whoever moves animT has to call
 * update() for it to show.
 */
#include "screens/frontier/MatFaderCtrl.h"
#include "core/Diagnostics.h"
#include "engine/drawing/Renderer.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground {

COMPONENT(MatFaderCtrl)

using engine::Material, engine::Ref;

void MatFaderCtrl::ShaderPair::fields(engine::Fields& f) {
    f("main", main);
    f("inFade", inFade);
}
void MatFaderCtrl::AnimPrmCell::fields(engine::Fields& f) {
    f("glitchTex", glitchTex);
    f("glitchTexST", glitchTexST);
    f("gPowAC", gPowAC);
    f("nPowAC", nPowAC);
    f("alphaAC", alphaAC);
}
void MatFaderCtrl::AnimPrm::fields(engine::Fields& f) {
    f("posAC", posAC);
    f("alphaAC", alphaAC);
}
void MatFaderCtrl::fields(engine::Fields& f) {
    f("shaderPairs_", shaderPairs_);
    f("animPrmCell_", animPrmCell_);
    f("animPrmLabel_", animPrmLabel_);
    f("animPrmNet_", animPrmNet_);
    f("delayTBaseCell_", delayTBaseCell_);
    f("delayTUpperCell_", delayTUpperCell_);
    f("delayTLabel_", delayTLabel_);
    f("delayTNet_", delayTNet_);
    f("animT", animT);
}

void MatFaderCtrl::rebuild(engine::Renderer* base, engine::Renderer* upper, engine::Renderer* labels,
                           engine::Renderer* net) {
    // Has to come before sets_ is replaced: otherwise the copies would be read below as main, and
    // the real materials would be lost. A renderer whose materials differ from shown has got new
    // ones and keeps them.
    for (const Fading& set : sets_) // a mesh that wasn't built anew still shows copies
        if (set.renderer && set.renderer->sharedMaterials() == set.shown) set.renderer->setSharedMaterials(set.main);
    // The flat pointers lead into members of this object, so a set can't outlive it.
    sets_ = {{base, nullptr, delayTBaseCell_, 0.08f, 1, {}, {}, {}},
             {upper, nullptr, delayTUpperCell_, 0.08f, 1, {}, {}, {}},
             {labels, &animPrmLabel_, delayTLabel_, 0.25f, 1.3f, {}, {}, {}},
             {net, &animPrmNet_, delayTNet_, -0.5f, 1.7f, {}, {}, {}}};
    for (Fading& set : sets_) {
        set.main = set.shown = set.renderer->sharedMaterials();
        set.copies.resize(set.main.size());
    }
    update();
}

void MatFaderCtrl::update() {
    for (Fading& set : sets_)
        if (set.renderer) update(set);
}

Material* MatFaderCtrl::copyOf(Fading& set, size_t index) {
    Ref<Material>& copy = set.copies[index];
    if (copy) return copy.get();
    const Material& main = *set.main[index];
    copy = new Material(main);
    const std::string& name = main.shader()->name();
    const auto pair = std::ranges::find(shaderPairs_, name, &ShaderPair::main);
    if (pair == shaderPairs_.end()) {
        // The copy is kept by now, so this warns once per material until the next rebuild(), and
        // the fade goes on with main's shader.
        Diagnostics::Error::warn("invalid shader:" + name);
        return copy.get();
    }
    copy->setShader(engine::Shader::named(pair->inFade));
    // Set after the shader, so that the copy ends up in main's queue whichever shader it got.
    copy->setQueue(main.queue());
    if (!set.flat) {
        copy->setTexture("_GlitchTex", animPrmCell_.glitchTex.get());
        copy->setVector("_GlitchTex_ST", animPrmCell_.glitchTexST);
    }
    return copy.get();
}

void MatFaderCtrl::update(Fading& set) {
    static const engine::Property power = "_GPowRate", noise = "_AddNPow", alpha = "_MultA", shift = "_ShiftY";
    const int count = int(set.main.size());
    bool isChanged = false;
    for (int i = 0; i < count; i++) {
        // With three materials and a stagger of -0.5 the turns are -2, -1 and 0: they start 1, 0.5
        // and 0 seconds after the delay.
        const int turn = set.stagger > 0 ? i : i + 1 - count; // below 0 the last one comes first
        // Below 0 before its turn, above 1 when done. With no delay, a stagger of 0.08 and a
        // length of 1, the material at index 5 starts at 0.4 s and is at 0.5 when animT is 0.9.
        const float rate = (animT - set.delay - float(turn) * set.stagger) / set.length;
        Material* now = set.main[size_t(i)].get();
        // An empty slot stays empty, since copyOf() reads main without a check. From 0.9999 on
        // main itself is shown again.
        if (rate < 0.9999f && now) {
            now = copyOf(set, size_t(i));
            if (rate < 0.0001f) {
                now->setNumber(alpha, 0);
            } else if (set.flat) {
                now->setNumber(shift, set.flat->posAC.evaluate(rate));
                now->setNumber(alpha, set.flat->alphaAC.evaluate(rate));
            } else {
                now->setNumber(power, animPrmCell_.gPowAC.evaluate(rate));
                now->setNumber(noise, animPrmCell_.nPowAC.evaluate(rate));
                now->setNumber(alpha, animPrmCell_.alphaAC.evaluate(rate));
            }
        }
        // A copy that the renderer already has takes its new numbers directly; the list is set
        // again only when a slot swaps between main and copy.
        isChanged |= set.shown[size_t(i)].get() != now;
        set.shown[size_t(i)] = now;
    }
    if (isChanged) set.renderer->setSharedMaterials(set.shown);
}

}
