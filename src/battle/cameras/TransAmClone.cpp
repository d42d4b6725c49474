#include "battle/cameras/TransAmClone.h"
#include "assets/SceneResources.h"
#include "core/AppTime.h"
#include "engine/Material.h"
#include "engine/Renderer.h"
#include "math/NTween.h"

COMPONENT(TransAmClone)

using engine::Colour;

void TransAmClone::setup() {
    const engine::Ref<engine::Shader> shader = SceneResources::findShader(SHADER_NAME);
    if (!shader) return;
    material_ = new engine::Material(shader);
    get<engine::MeshRenderer>()->setSharedMaterials({material_});
}

void TransAmClone::destroyed() {
    if (mesh_) engine::destroy(mesh_);
    if (material_) engine::destroy(material_);
}

void TransAmClone::setEffectType(EffectType type) {
    const bool isAlpha = type == EffectType::Alpha;
    material_->setNumber("_SrcFactor", isAlpha ? 5 : 1);
    material_->setNumber("_DstFactor", isAlpha ? 10 : 1);
    material_->setKeyword("EFF_TYPE_ADD", type == EffectType::Add);
    material_->setKeyword("EFF_TYPE_NOIZE", type == EffectType::Noize);
}

void TransAmClone::show(Colour color, float ratio) {
    constexpr float AlphaScale = 0.5f;
    material_->setColour("_RimColor", color);
    material_->setNumber("_Cutoff", color.a * ratio * AlphaScale);
}

engine::Stream<engine::Unit> TransAmClone::play(engine::Mesh* mesh, EffectType type, Colour color, float keep,
                                                StopHandle stop) {
    const int turn = ++turn_;
    if (mesh_) engine::destroy(mesh_);
    mesh_ = mesh;
    get<engine::MeshFilter>()->setSharedMesh(mesh);
    if (!material_) return engine::unit();
    setEffectType(type);
    show(color, 0);
    constexpr float fadeIn = 0.125f, fadeOut = 0.25f;
    const auto part = [=, self = engine::Ref<TransAmClone>(this)](float seconds, StopHandle end, auto ratio) {
        return PMath::NTween::tweenRateAsObservable(seconds,
                                                    [] { return double(Common::AppTime::Instance()->PlayTime()); })
            .takeWhile([=](float) { return self && self->turn_ == turn && !(end && end->IsDisposed()); })
            .doOnValue([=](float rate) { self->show(color, ratio(rate)); });
    };
    return part(fadeIn, nullptr, [](float rate) { return rate; })
        .concat(part(keep, stop, [](float) { return 1.f; }))
        .concat(part(fadeOut, nullptr, [](float rate) { return 1 - rate; }))
        .asUnit();
}
