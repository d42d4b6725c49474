/*
 * Shows the battle camera's picture in a panel and, where high resolution is enabled, draws it
 * larger once the camera has stood still. stopFrameCnt_ leads through this: it is 0 after a
 * change, at settleCount() the picture is enlarged, and one update later the camera is switched
 * off and the finished picture stays. markDirty returns to 0 and wakes the camera. begin saves the
 * shared renderer settings that end puts back, so the two belong together.
 */
#include "battle/photo/CamRTMngr.h"
#include "battle/photo/Root.h"
#include "core/Diagnostics.h"
#include "engine/machine/Screen.h"
#include "ui/OffScreenRenderer.h"
#include "ui/UIImageEx.h"
#include <cmath>

COMPONENT(BattleSnapMode::CamRTMngr)

namespace BattleSnapMode {

using Core::Fx::OffScreenRenderer;
using engine::Vector2;

// The count goes on rising from here, well clear of the equality tests in eachLateUpdate.
constexpr int Finished = 999999;

CamRTMngr::CamStateCache::CamStateCache(const engine::Camera* camera) {
    if (!camera) return;
    pos = camera->transform()->position();
    rot = camera->transform()->rotation();
    fov = camera->fieldOfView();
}
bool CamRTMngr::CamStateCache::match(const CamStateCache& other) const {
    const engine::Vector3 way = pos - other.pos;
    // The way is squared, so the camera may drift by less than 0.00001 units; the field of view
    // must be exactly equal.
    return dot(way, way) < 1e-10f && dot(rot, other.rot) > 0.999999f && fov == other.fov;
}

void CamRTMngr::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("postFx_", postFx_);
}

engine::RenderTexture* CamRTMngr::MainRT() const {
    return ofRenderer_ ? OffScreenRenderer::getTargetTexture(ofRenderer_->Id()) : nullptr;
}

Vector2 CamRTMngr::HighResoRenderingSize() const {
    // The scale counts pixels, not lengths, hence the root: a scale of 4 turns 1920 x 1080 into
    // 3840 x 2160.
    const Vector2 size = engine::Screen::size() * std::sqrt(resolutionScale_);
    return {float(int(size.x)), float(int(size.y))};
}

float CamRTMngr::MaxResolutionScale() {
    return maxResolutionScaleOf(engine::Screen::size(), engine::Texture::greatestSize());
}
float CamRTMngr::maxResolutionScaleOf(Vector2 screen, int greatestTexture) {
    // The tighter side decides. For 1920 x 1080 and textures up to 4096 this is 2.133, squared
    // 4.55, and cut down to steps of 0.1 the result is 4.5. The cap is 16.
    const double most = std::min(greatestTexture / double(screen.x), greatestTexture / double(screen.y));
    return float(std::min(int(most * most * 10) * 10, 1600)) * 0.01f;
}

// Without high resolution there is nothing to wait for.
bool CamRTMngr::IsRenderingFinished() const { return !Root::EnableHighResoRend() || stopFrameCnt_ > settleCount(); }

void CamRTMngr::checkFast() const {
    if (onCompHRRdr_) Diagnostics::Error::stop("now fast HRRendering");
}

// --- begin and end

void CamRTMngr::begin(::UI::UIRawImageEx* targetImg) {
    ofRenderer_ = camera_->object()->getOrAdd<OffScreenRenderer>();
    // PresetSize is shared by all users of the renderer, so it is saved before it is changed
    // below.
    presetSizeCache_ = OffScreenRenderer::PresetSize;
    wasOffScreen_ = camera_->target() != nullptr;
    if (!wasOffScreen_) { // the battle draws straight to the screen
        OffScreenRenderer::PresetSize = engine::Screen::size();
        ofRenderer_->setEnabled(true);
        ofRenderer_->setup([](engine::RectTransform*) {});
    }
    targetImg_ = targetImg;
    targetImg_->setTexture(MainRT());
    if (engine::RenderTexture* picture = MainRT()) {
        filterCache_ = picture->filter();
        picture->setFilter(engine::TextureFilter::Bilinear); // the panel shows it smaller than the screen
    }
    camStateCache_ = CamStateCache(camera_);
    // Must be set before markDirty, which compares the renderer's size with it when it switches
    // the camera on.
    ofrSizeCache_ = OffScreenRenderer::Size();
    screen_ = engine::Screen::size();
    setEnabled(true);
    // markDirty does nothing at 0, so the count starts at 1 to make it go through.
    stopFrameCnt_ = 1;
    markDirty();
}

void CamRTMngr::end() {
    setEnabled(false);
    // A rendering still under way is dropped without calling its callback.
    onCompHRRdr_ = nullptr;
    // This also brings back the normal size if the picture was enlarged, and resize sets its own
    // filter, so the old filter is restored afterwards.
    setCameraBodyEnabled(true);
    if (engine::RenderTexture* picture = filterCache_ ? MainRT() : nullptr) picture->setFilter(*filterCache_);
    if (targetImg_) targetImg_->setTexture(nullptr);
    if (!wasOffScreen_) {
        ofRenderer_->setEnabled(false);
        camera_->setTarget(nullptr);
    }
    OffScreenRenderer::PresetSize = presetSizeCache_;
}

void CamRTMngr::destroyed() {
    // Still being enabled means that end hasn't run, and the shared size would otherwise outlive
    // this object.
    if (isEnabled()) OffScreenRenderer::PresetSize = presetSizeCache_; // the battle was left from here
    if (postFx_) postFx_->release();
}

// --- each frame

void CamRTMngr::setCameraBodyEnabled(bool enabled) {
    ofRenderer_->setEnabled(enabled);
    camera_->setEnabled(enabled);
    if (enabled && OffScreenRenderer::Size() != ofrSizeCache_) resize(ofrSizeCache_);
}

void CamRTMngr::resize(Vector2 size) {
    OffScreenRenderer::resize(size, -1, false, true);
    if (engine::RenderTexture* picture = MainRT()) picture->setFilter(engine::TextureFilter::Bilinear);
}

void CamRTMngr::markDirty() {
    checkFast();
    // The camera is already on and the count at its start, so repeated calls cost nothing.
    if (stopFrameCnt_ == 0) return;
    stopFrameCnt_ = 0;
    setCameraBodyEnabled(true);
}

void CamRTMngr::beginFastHRRendering(Action onComplete) {
    checkFast();
    if (!Root::EnableHighResoRend()) return Diagnostics::Error::stop("SuperResoRendering is disabled");
    // Must come before the callback is stored, because markDirty runs checkFast, which stops when
    // one is set.
    markDirty();
    onCompHRRdr_ = std::move(onComplete);
}

void CamRTMngr::setResolutionScale(float scale) {
    if (scale == resolutionScale_) return;
    checkFast();
    resolutionScale_ = scale;
    markDirty();
}

// The battle's own picture has followed it already, also a large one.
void CamRTMngr::followScreen() {
    if (engine::Screen::size() == screen_) return;
    screen_ = engine::Screen::size();
    presetSizeCache_ = ofrSizeCache_ = OffScreenRenderer::Size();
    resize(ofrSizeCache_);
    // Done by hand instead of through markDirty, whose checkFast would raise an error if the
    // screen changes during a fast rendering.
    stopFrameCnt_ = 0;
    setCameraBodyEnabled(true);
}

void CamRTMngr::eachLateUpdate() {
    followScreen();
    const CamStateCache current(camera_);
    const int previous = stopFrameCnt_;
    // While a callback waits the count rises even if the camera moves, so the rendering is sure to
    // come to its end.
    if (onCompHRRdr_ || (MainRT() && current.match(camStateCache_))) {
        ++stopFrameCnt_;
    } else {
        camStateCache_ = current;
        markDirty();
    }
    // The count stays the same when the camera keeps moving and it was 0 already; then there is
    // nothing new to do.
    if (stopFrameCnt_ == previous || !Root::EnableHighResoRend()) return;
    if (stopFrameCnt_ == 0) {
        setCameraBodyEnabled(true);
    } else if (stopFrameCnt_ == settleCount()) {
        // The enlarged picture is drawn in this frame, and afterRender tells the effects so. The
        // camera goes off in the next update, after that drawing.
        resize(HighResoRenderingSize());
    } else if (stopFrameCnt_ == settleCount() + 1) {
        setCameraBodyEnabled(false);
        stopFrameCnt_ = Finished;
        // Emptied before the call, so the callback itself may start another rendering without
        // failing checkFast.
        if (const Action done = std::exchange(onCompHRRdr_, nullptr)) done();
    }
}

void CamRTMngr::afterRender() {
    ++drawnFrames_;
    const bool isHigh = Root::EnableHighResoRend();
    // The finished picture is left alone, or the effects would be applied to it a second time.
    if (isHigh && stopFrameCnt_ > settleCount()) return;
    if (engine::RenderTexture* picture = postFx_ ? MainRT() : nullptr)
        postFx_->proc(*picture, isHigh && stopFrameCnt_ == settleCount(), resolutionScale_);
}

}
