/*
 * Shows a baked mesh as a rim-coloured image that fades in, dims while it is kept, and fades out.
 * setup makes the material that the other methods write to, so it comes before play. The turn
 * number ties a stream to its play: a new play or stop raises it, and the older stream runs dry.
 */
#include "battle/cameras/TransAmClone.h"
#include "assets/SceneResources.h"
#include "core/time/AppTime.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Renderer.h"
#include "math/NTween.h"

COMPONENT(TransAmClone)

using engine::Colour;

constexpr float Fading = 0.5f; // by the end of its time: so the images are fainter the farther she has gone on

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
    // The colour's own alpha counts too: alpha 0.8 at ratio 0.5 gives 0.8 * 0.5 * 0.5 = 0.2.
    material_->setNumber("_Cutoff", color.a * ratio * AlphaScale);
}

engine::Stream<engine::Unit> TransAmClone::play(engine::Mesh* mesh, EffectType type, Colour color, float keep,
                                                StopHandle stop) {
    const int turn = ++turn_;
    // The mesh of the last play is ours and goes now. The new one is taken over even if there is
    // no material to show it with, and destroyed() frees it then.
    if (mesh_) engine::destroy(mesh_);
    mesh_ = mesh;
    get<engine::MeshFilter>()->setSharedMesh(mesh);
    if (!material_) return engine::unit();
    setEffectType(type);
    const engine::Vector3 middle = mesh ? mesh->bounds().centre : engine::Vector3();
    material_->setVector("_Middle", {middle.x, middle.y, middle.z, 0});
    show(color, 0);
    // Shared by the last two parts, so that the fade-out starts from the strength at which the
    // keeping ended. Stopped halfway, that is 1 - 0.5 * 0.5 = 0.75, and it sinks from there to 0
    // without a jump.
    const auto left = std::make_shared<float>(1.0f);
    constexpr float fadeIn = 0.125f, fadeOut = 0.25f;
    const auto part = [=, self = engine::Ref<TransAmClone>(this)](float seconds, StopHandle end, auto ratio) {
        return PMath::NTween::tweenRateAsObservable(seconds,
                                                    [] { return double(Common::AppTime::Instance()->PlayTime()); })
            .takeWhile([=](float) { return self && self->turn_ == turn && !(end && end->IsDisposed()); })
            .doOnValue([=](float rate) { self->show(color, ratio(rate)); });
    };
    return part(fadeIn, nullptr, [](float rate) { return rate; })
        .concat(part(keep, stop, [left](float rate) { return *left = 1 - Fading * rate; }))
        .concat(part(fadeOut, nullptr, [left](float rate) { return *left * (1 - rate); }))
        .asUnit();
}
