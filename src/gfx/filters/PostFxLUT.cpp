/*
 * Recolours a camera's picture by a lookup texture, and loads such textures by name with a fade
 * between them. The loader is a state machine: setTextureName stores the name, and entering
 * Disabled, at once or after a fade-out, releases the old texture and starts to load the new one.
 * Its arrival leads to FadeIn, or straight to Idle. Until started has run, a name is merely
 * stored.
 */
#include "gfx/filters/PostFxLUT.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/files/Bundle.h"
#include "math/NTweener.h"

COMPONENT(Fx::PostFxLUT)
COMPONENT(Fx::LutTextureAutoLoader)

namespace Fx {

using PMath::NTweener;

void PostFxLUT::fields(engine::Fields& f) {
    f("lutShader_", lutShader_);
    f("resolution", resolution);
    f("lutTexture", lutTexture);
    f("alpha", alpha);
}

void PostFxLUT::filter(engine::RenderTexture& source, engine::RenderTexture* destination) {
    if (!check(lutMaterial_, lutShader_)) return engine::Paint::copy(&source, destination);
    lutMaterial_->setTexture("_Lut", lutTexture);
    lutMaterial_->setNumber("_Alpha", alpha);
    // A stored value outside the enum falls back to the last pass: 7 gives 2.
    const int pass = int(resolution);
    engine::Paint::copy(&source, destination, *lutMaterial_, pass == 0 || pass == 1 ? pass : 2);
}

void LutTextureAutoLoader::fields(engine::Fields& f) {
    f("textureName_", textureName_);
    f("assetBundleName_", assetBundleName_);
    f("fx_", fx_);
}

void LutTextureAutoLoader::started() {
    if (state_ == State::Setup) transition(State::Disabled);
}

void LutTextureAutoLoader::destroyed() {
    release();
    textureName_.clear();
}

void LutTextureAutoLoader::setTextureName(const std::string& textureName, const std::string& assetBundleName,
                                          bool isImmediate) {
    textureName_ = textureName;
    assetBundleName_ = assetBundleName;
    changeImmediate_ = isImmediate;
    if (state_ == State::Setup) return;
    // Disabled also covers a load that is still running: entering it again drops that load and
    // starts the new one. During a fade-out the stored name is simply replaced, so the latest one
    // wins.
    if (isImmediate || state_ == State::Disabled)
        transition(State::Disabled);
    else if (state_ != State::FadeOut) // its end loads the new one
        transition(State::FadeOut);
}

void LutTextureAutoLoader::transition(State nextState) {
    // Without a texture there is nothing to fade or show, so load sets texture_ before it leaves
    // Disabled.
    if (state_ == State::Disabled && nextState != State::Disabled && !texture_) return Diagnostics::Error::stop("");
    state_ = nextState;
    stateT_ = 0;
    if (state_ == State::Disabled) {
        release();
        if (!textureName_.empty()) load();
    } else if (fx_) {
        fx_->alpha = state_ == State::FadeIn ? 0 : 1;
    }
}

// The order matters: the load is stopped first, so that no late result comes in, and the filter
// lets go of the texture before it is unloaded.
void LutTextureAutoLoader::release() {
    texLoadingHandle_.dispose();
    if (!texture_) return;
    if (fx_) fx_->dropLut();
    engine::Bundle::unload(texture_);
}

void LutTextureAutoLoader::load() {
    if (!fx_) return Diagnostics::Error::stop("");
    // With the filter switched off the state stays Disabled, and a load is tried again at the next
    // setTextureName.
    if (!fx_->isEnabled()) return;
    const auto loading = assetBundleName_.empty()
                             ? SceneResources::loadAsync<engine::Texture>(textureName_)
                             : SceneResources::loadAsync<engine::Texture>(assetBundleName_, textureName_);
    if (!loading) return;
    using Found = engine::Ref<engine::Texture>;
    engine::track<Found>(texLoadingHandle_, loading->bindTo(*this), [this](const Found& found) {
        if (!found) return;
        texture_ = found;
        if (fx_) fx_->lutTexture = found;
        transition(changeImmediate_ ? State::Idle : State::FadeIn);
    });
}

void LutTextureAutoLoader::eachUpdate() {
    stateT_ += Timer::Statics::fixedDeltaT(2, false);
    if (state_ == State::FadeOut) {
        // Leaves before the easing, so its progress stays below 1. After 0.25 of the 0.5 seconds
        // the progress is 0.5.
        if (stateT_ >= FADEOUT_TIMELENGTH) return transition(State::Disabled);
        if (fx_) fx_->alpha = NTweener::easeInOutQuart(1, 0, stateT_ / FADEOUT_TIMELENGTH);
    } else if (state_ == State::FadeIn) {
        if (stateT_ >= FADEIN_TIMELENGTH) return transition(State::Idle);
        if (fx_) fx_->alpha = NTweener::easeInOutQuart(0, 1, stateT_ / FADEIN_TIMELENGTH);
    }
}

}
