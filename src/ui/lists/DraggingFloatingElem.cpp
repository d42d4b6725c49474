/*
 * Carries the picture of a dragged row from its place in the list to the finger. showCore arms it
 * with a start place, a scale and two callbacks; from then on update reads the finger once a
 * frame, has follow move the picture, passes the drag on and hides the object after the release.
 * The visible flag, the drag time and the callbacks are shared by these steps, and a second
 * showCore needs a release or forceHide before it.
 */
#include "ui/lists/DraggingFloatingElem.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "math/NTweener.h"

namespace Common::PageLayout::BaseHolders {

COMPONENT(DraggingFloatingElem)

void DraggingFloatingElem::fields(engine::Fields& f) { f("artImage_", artImage_); }

void DraggingFloatingElem::created() { rectTransTransfomer_.reset(rectTransform()); }
void DraggingFloatingElem::parentChanged() { rectTransTransfomer_.reset(rectTransform()); }
void DraggingFloatingElem::started() {
    // showCore may have come first; its flag then keeps the object on.
    if (!isVisible_) object()->setActive(false);
}

bool DraggingFloatingElem::IsInitialized() const { return artImage_ && artImage_->IsInitiaized(); }

void DraggingFloatingElem::setup(TexManager* texClusterManager) {
    if (IsInitialized()) Diagnostics::Error::stop("");
    artImage_->setup(texClusterManager);
}

void DraggingFloatingElem::showCore(const ElemInfo& elemInfo, engine::Vector3 srcImageWPos, float srcImageLScale,
                                    Dragged draggedCallback, Released releasedCallback) {
    if (isVisible_) Diagnostics::Error::stop("二重に表示処理が呼ばれました");
    isVisible_ = true;
    object()->setActive(true);
    artImage_->transform()->setPosition(srcImageWPos);
    artImage_->transform()->setLocalScale(engine::Vector3::one() * srcImageLScale);
    // Comes before the load, so that an entry without a sprite name doesn't keep the last picture.
    artImage_->forceRelease();
    if (const std::string name = elemInfo.SpriteName(); !name.empty()) artImage_->load(name, elemInfo.SpriteABName());
    draggingTimeCount_ = 0;
    fingerInput_.reset();
    draggedCallback_ = std::move(draggedCallback);
    releasedCallback_ = std::move(releasedCallback);
}

void DraggingFloatingElem::forceHide() {
    artImage_->forceRelease();
    object()->setActive(false);
    isVisible_ = false;
}

void DraggingFloatingElem::follow(const InputSystem::FingerInput::DraggedParam& param) {
    const engine::Vector3 target =
        rectTransTransfomer_.screenToLocal(param.dstPos + engine::Vector2{0, FORCE_UP_POINTER_Y});
    engine::Transform& image = *artImage_->transform();
    // Place and scale are blended for the first half second. At time 0 the rate is 0.3: a picture
    // 100 units away moves by 30, and a scale of 2 becomes 0.3 + 0.7 * 2 = 1.7. Later it sits
    // right on the target.
    if (draggingTimeCount_ >= 0.5f) return image.setLocalPosition(target);
    const float rate = PMath::NTweener::clerp(0.3f, 1, draggingTimeCount_ * 2);
    image.setLocalPosition(target * rate + image.localPosition() * (1 - rate));
    image.setLocalScale(engine::Vector3::one() * (rate + (1 - rate) * image.localScale().x));
}

void DraggingFloatingElem::update() {
    if (!object()->isActiveInHierarchy() || lastUpdateFrameCount_ == engine::Time::frame()) return;
    lastUpdateFrameCount_ = engine::Time::frame();
    const engine::Ref<DraggingFloatingElem> self(this); // who hears of it may close the page
    fingerInput_.update(true);
    if (fingerInput_.IsLastDragged) {
        follow(fingerInput_.LastDraggedParam);
        // A copy is called, because the callback may replace draggedCallback_ or destroy this
        // object while it runs.
        if (auto told = draggedCallback_) told(fingerInput_.LastDraggedParam);
    }
    if (self && fingerInput_.IsLastTapped) {
        if (auto told = releasedCallback_) told(fingerInput_.LastTappedParam);
        if (self) forceHide();
    }
    if (self) draggingTimeCount_ += Timer::Statics::fixedDeltaT(2, false);
}

}
