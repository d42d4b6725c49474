// Where she looks, her face, cloth that stretches, and the clips of special combos.
#include "assets/SceneResources.h"
#include "avatar/FaceAnimationManager.h"
#include "avatar/HomeMoveAnimationController.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarLipSyncPlayer.h"
#include "base/Text.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"
#include "math/NTween.h"
#include <cmath>
#include <numbers>

namespace Common::Avatar {

// --- where she looks

void MirelAvatar::setIkLookAt(bool flag, engine::Object* obj) {
    // Either way the weight drops to 0, so she doesn't turn until setIkLookAtWeight is called.
    // That returns at once while the flag is off, so this has to come first.
    isIkLookAt_ = flag;
    lookAtObj_ = obj;
    currentLookAtWeight_ = 0;
    if (!flag) lookAtDisposable_ = nullptr;
}

void MirelAvatar::setIkLookAtWeight(float ratio, float sec) {
    if (!isIkLookAt_) return;
    // An earlier tween is dropped first, or it would overwrite a weight set at once. The ratio is
    // multiplied by weight_ and kept within 0 to 1: 0.5 with a weight_ of 0.8 gives 0.4.
    lookAtDisposable_ = nullptr;
    const auto set = [this](float weight) { currentLookAtWeight_ = engine::clamp01(weight * weight_); };
    if (sec <= 0) return set(ratio);
    lookAtDisposable_ =
        PMath::NTween::tweenAsObservable(sec, currentLookAtWeight_, ratio, PMath::NTweener::easeOutQuint)
            .subscribe(set);
}

void MirelAvatar::setIkLookAtMinY(bool flag, float limit) {
    isUseLookAtMinY_ = flag;
    currentLookAtMinY_ = limit;
}

void MirelAvatar::animatorLookAt(int) {
    if (!isIkLookAt_ || !lookAtObj_ || !animator_) return;
    engine::Vector3 target = lookAtObj_->transform()->position();
    // A floor for the target's height: at 0.9 with a limit of 1.2 she looks at 1.2.
    if (isUseLookAtMinY_) target.y = std::max(target.y, currentLookAtMinY_);
    animator_->setLookAtWeight(currentLookAtWeight_, weightBody_, weightHead_, weighteye_, weightClamp_);
    animator_->setLookAtPosition(target);
}

// --- her face

void MirelAvatar::setBlendShapeTarget() {
    // Of several home faces the last one wins, and with none an earlier face_ stays. flapping_ is
    // emptied because its shape index belongs to the mesh it was looked up in.
    if (template_)
        for (const auto& skin : template_->OtherSkins())
            if (skin && skin->name().find("face") != std::string::npos && skin->name().find("hom") != std::string::npos)
                face_ = skin;
    flapping_ = {};
    faceMng_ = std::make_unique<FaceAnimationManager>(*this, face_);
}

// From here down to EnableWink, calls made before setBlendShapeTarget do nothing, and the
// questions answer false.
void MirelAvatar::initFacialData() {
    if (faceMng_) faceMng_->clear();
}
bool MirelAvatar::IsInMotion() const { return faceMng_ && faceMng_->IsInMotion(); }
void MirelAvatar::requestAutoWink(const std::string& state) {
    if (faceMng_) faceMng_->playBase(state, 0);
}
void MirelAvatar::requestAutoWinkOverride(const std::string& state, float transDuration) {
    if (faceMng_) faceMng_->playFaceOverride(state, transDuration);
}
void MirelAvatar::disableOverrideAutoWinl(float transDuration) {
    if (faceMng_) faceMng_->disableFaceOverride(transDuration);
}
bool MirelAvatar::EnableWink() const { return faceMng_ && faceMng_->EnableWink(); }
void MirelAvatar::EnableWink(bool enable) {
    if (faceMng_) faceMng_->EnableWink(enable);
}

// The weight written last stands, so the order decides: the mouth comes after the face, and a
// running lip sync has the last word on its shapes.
void MirelAvatar::eachLateUpdate() {
    if (faceMng_) faceMng_->update();
    flapMouth();
    if (lipSyncPlayer_) lipSyncPlayer_->update();
}

// --- speech

MirelAvatar::Done MirelAvatar::playLipSync(const std::string& msg) {
    // The three differ in what ends them: the voice, the given seconds or the length of the text.
    // Without a lip sync player they answer at once, so whoever waits goes on.
    return lipSyncPlayer_ ? lipSyncPlayer_->play(MirelAvatarLipSyncPlayer::textHash(msg)) : engine::unit();
}
MirelAvatar::Done MirelAvatar::playLipSyncTimer(const std::string& msg, float duration) {
    return lipSyncPlayer_ ? lipSyncPlayer_->play(MirelAvatarLipSyncPlayer::textHash(msg), duration) : engine::unit();
}
MirelAvatar::Done MirelAvatar::playLipSyncProgress(const std::string& msg, float speed) {
    return lipSyncPlayer_ ? lipSyncPlayer_->play(msg, speed) : engine::unit();
}

void MirelAvatar::autoLipSyncInit(const std::string& message, float totalCount, const std::string& syncType) {
    const engine::Mesh* mesh = face_ ? face_->sharedMesh() : nullptr;
    flapping_ = {};
    flapping_.shape = mesh ? mesh->blendShape(syncType.empty() ? "mouth_paku2" : syncType) : -1;
    if (flapping_.shape < 0) return;
    face_->setBlendShapeWeight(flapping_.shape, 0);
    // One flap for two UTF-16 units, half its frames to open and half to close. With 24 units and
    // a totalCount of 4, rest is 12, each way takes 4 * 60 / 12 * 0.5 = 10 frames and step is 10,
    // so all of it lasts 240 frames. A single unit gives rest 0 and no flap.
    flapping_.rest = int(base::toUtf16(message).size() / 2);
    if (flapping_.rest) flapping_.step = 100 / (totalCount * 60 / float(flapping_.rest) * 0.5f); // in each frame
}

void MirelAvatar::flapMouth() {
    Flapping& f = flapping_;
    if (f.rest <= 0 || !face_) return;
    // The weight is held at both ends: a step of 30 gives 30, 60, 90, 100, 70, 40, 10, 0. A flap
    // is counted once it has closed, so the last one leaves the shape at 0.
    f.weight += f.isClosing ? -f.step : f.step;
    if (!f.isClosing && f.weight >= 100) {
        f.weight = 100;
        f.isClosing = true;
    } else if (f.isClosing && f.weight <= 0) {
        f.weight = 0;
        f.isClosing = false;
        --f.rest;
    }
    face_->setBlendShapeWeight(f.shape, f.weight);
}

// --- cloth that stretches

MirelAvatar::Skins MirelAvatar::skinsNamed(const char* name) const {
    Skins skins;
    for (const auto& skin : skinList_)
        if (skin && skin->name() == name) skins.push_back(skin);
    return skins;
}

// How much a point gives way stands in the blue of its colour.
void MirelAvatar::setupNobiParam() {
    const engine::Ref<engine::Shader> shader = SceneResources::findShader("Mirel/Mirel_Toon_Line_01_Nobi");
    for (const auto& skin : skinsNamed("mesh_cos_body_hom")) {
        for (engine::Material* material : skin->materials())
            if (material && shader) material->setShader(shader);
        engine::Mesh* mesh = skin->sharedMesh();
        if (!mesh) continue;
        int sway = 0;
        // Walking down leaves the lowest index in sway if the name appears more than once.
        for (size_t i = skin->bones().size(); i-- > 0;)
            if (skin->bones()[i] && skin->bones()[i]->name() == "Bust_sway") sway = int(i);
        std::vector<engine::Colour> colours = mesh->colours();
        // Points without a colour get a clear one; colours already there stay, and only their blue
        // is replaced below.
        colours.resize(std::max(colours.size(), size_t(mesh->vertexCount())), engine::Colour::clear());
        engine::Bounds box;
        // Starting at the first point keeps the origin out of the box unless the mesh reaches it.
        if (mesh->vertexCount() > 0) box = {mesh->positions()[0], {}};
        for (engine::Vector3 at : mesh->positions()) box.add(at);
        const engine::Vector3 low = box.min(), high = box.max();
        for (size_t i = 0; i < size_t(mesh->vertexCount()); ++i) {
            const engine::Vector3 at = mesh->positions()[i];
            float weight = 0;
            if (i < mesh->boneWeights.size())
                for (int k = 0; k < 4; ++k)
                    if (mesh->boneWeights[i].bones[k] == sway) weight = mesh->boneWeights[i].weights[k];
            constexpr float Pi = std::numbers::pi_v<float>;
            // side is 0 up to a third of high.x and 0.8 at high.x itself; the sine over along
            // peaks near 0.71. There, without any weight on the sway bone, a point in the middle
            // gets 0.9, squared 0.81, and one at the edge 0.28, squared 0.08.
            const float side = engine::clamp01(std::abs(at.x / high.x) * 1.2f - 0.4f);
            const float along = (at.z - low.z) / (high.z - low.z);
            const float give =
                engine::lerpUnclamped(std::sin(along * along * Pi) * std::cos(side * Pi * 0.5f), weight, 0.1f);
            colours[i].b = give * give;
        }
        // colours is a copy, so nothing would reach the mesh without this.
        mesh->setColours(std::span<const engine::Colour>(colours));
    }
}
void MirelAvatar::setNobiPower(float pow) {
    for (const auto& skin : skinsNamed("mesh_cos_body_hom"))
        for (engine::Material* material : skin->materials())
            if (material) material->setNumber("_NobiPow", pow);
}

// --- clips of special combos

void MirelAvatar::applyAlterAnimation(AvatarAnimation::AlterType type) {
    // Here and in revertAlterAnimation the reset goes ahead of the change of clips.
    if (resetter_) resetter_->reset();
    if (AnimMng) AnimMng->applyAlterAnimation(type);
}
void MirelAvatar::revertAlterAnimation() {
    if (resetter_) resetter_->reset();
    if (AnimMng) AnimMng->revertAlterAnimation();
}

}
