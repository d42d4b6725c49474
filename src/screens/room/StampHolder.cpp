/*
 * Scrolls a vertical list of stamps that repeats endlessly, using a small set of objects again and
 * again. Places are counted without bounds, also below zero, and are mapped to a stamp and to an
 * object by remainder. In each update followFinger changes pos_ or reports a tap, then refresh
 * places the objects accordingly. Call setup before the first update that finds stamps, since new
 * objects need the texture manager.
 */
#include "screens/room/StampHolder.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "gfx/effects/ButtonParticleManager.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "math/NTweener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include <cmath>

namespace Pages::Frame::BattleRoom::Chat::StampChat {

COMPONENT(Elem)
COMPONENT(StampHolder)

// --- a stamp

void Elem::fields(engine::Fields& f) {
    f("animRoot_", animRoot_);
    f("artImage_", artImage_);
}

void Elem::firstInitialize(TexClusterForImage::ManagerRoot* texMngr) { artImage_->setup(texMngr); }

void Elem::show(const ElemInfo& info) {
    artImage_->load(info.spriteName, info.spriteName);
    // The object may come from another stamp, whose growing back must not go on here.
    growing_ = 1;
}

void Elem::setHeld(bool isHeld) {
    // Called in every update, so only a change may restart the growth; otherwise it would never
    // get past its start.
    if (std::exchange(isHeld_, isHeld) != isHeld) growing_ = 0;
}

void Elem::eachUpdate() {
    constexpr float HeldScale = 0.9f, GrowingTime = 0.3f;
    if (!isHeld_) growing_ = std::min(1.f, growing_ + Timer::Statics::fixedDeltaT(2, true) / GrowingTime);
    const float scale = isHeld_ ? HeldScale : PMath::NTweener::easeOutQuart(HeldScale, 1, growing_);
    animRoot_->setLocalScale({scale, scale, 1});
}

// --- the list

void StampHolder::fields(engine::Fields& f) {
    f("elementPrefab_", elementPrefab_);
    f("ptrInChkr_", ptrInChkr_);
}

// Replaces the null transformer from the header, which the conversions of finger positions rely
// on.
void StampHolder::created() { transformer_ = ::UI::RectTransTransformer(rectTransform()); }

void StampHolder::setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(const ElemInfo&)> onShortTapped) {
    texMngr_ = texMngr;
    onShortTapped_ = std::move(onShortTapped);
}

// This is the prefab's height, as the stamps are stacked vertically.
float StampHolder::elemWidth() const { return elementPrefab_->rectTransform()->size().y; }

const ElemInfo& StampHolder::infoAt(int64_t place) const {
    const int64_t count = int64_t(infos_.size());
    // In C++ the remainder of a negative number is negative, hence the second step: with 5 stamps,
    // place -1 gives -1, then 4, the last one. The list must not be empty.
    return infos_[size_t((place % count + count) % count)];
}

int64_t StampHolder::placeAt(engine::Vector2 screen) const {
    const double below = rectTransform()->size().y / 2 - transformer_.screenToLocal(screen).y;
    // With stamps of 200, pos_ at 250 and a finger 200 below the upper edge, 450 / 200 gives place
    // 2. Rounding down matters above the start, where -0.5 must become -1 and not 0.
    return int64_t(std::floor((pos_ + below) / elemWidth()));
}

void StampHolder::eachUpdate() {
    if (infos_.empty() || !elementPrefab_) return;
    followFinger(Timer::Statics::fixedDeltaT(2, false));
    refresh();
}

void StampHolder::followFinger(float dt) {
    constexpr float SpeedHalfLife = 0.5f; // seconds
    fInput_.update(ptrInChkr_->IsPointerInside());
    if (fInput_.IsLastDragged) {
        const auto& drag = fInput_.LastDraggedParam;
        // Taken before pos_ moves, and only once per drag, so the same stamp stays held while the
        // list follows the finger.
        if (drag.isFirst) held_ = placeAt(drag.dstPos);
        const float delta = transformer_.screenToLocal(drag.dstPos).y - transformer_.screenToLocal(drag.srcPos).y;
        speedSampler_.addSample(delta / dt);
        pos_ += delta;
    } else if (fInput_.IsLastTapped) {
        const auto& tap = fInput_.LastTappedParam;
        // A short tap stops the list, while letting go after a drag leaves it rolling at the
        // average of the last samples.
        speed_ = tap.isShortTap ? 0 : speedSampler_.Average();
        // Overwrites the old samples, or the next drag would inherit their speed.
        for (int i = 0; i < speedSampler_.SampleNumMax(); i++) speedSampler_.addSample(0);
        held_.reset();
        if (!tap.isShortTap || !onShortTapped_) return;
        Fx::ButtonParticleManager::tryPlay(Fx::ButtonParticleManager::Type::Default, tap.lastPos);
        onShortTapped_(infoAt(placeAt(tap.lastPos)));
    } else {
        pos_ += speed_ * dt;
        // Halves the speed every half second at any frame rate: 800 becomes 400 after 0.5 seconds.
        speed_ *= std::pow(0.5f, dt / SpeedHalfLife);
    }
}

// An object keeps its stamp until that leaves the view, and shows the next one that enters it.
void StampHolder::refresh() {
    const float width = elemWidth(), view = rectTransform()->size().y;
    // Two more than fit, for stamps cut off at the edges: a view of 600 with stamps of 200 gets 5
    // objects.
    while (float(shown_.size()) < view / width + 2) {
        shown_.push_back({engine::instantiate(elementPrefab_, transform())});
        shown_.back().elem->firstInitialize(texMngr_);
    }
    const int64_t count = int64_t(shown_.size()), first = int64_t(std::floor(pos_ / width));
    for (int64_t place = first; place < first + count; place++) {
        // With 5 objects, moving from places 3-7 to 4-8 changes only object 3, which goes from
        // place 3 to 8. The others keep their loaded picture.
        Shown& shown = shown_[size_t((place % count + count) % count)];
        if (std::exchange(shown.place, place) != place) shown.elem->show(infoAt(place));
        shown.elem->setHeld(place == held_);
        // Subtracted as doubles and only then narrowed, so positions stay exact however far the
        // list has been scrolled.
        const double top = double(place) * width - pos_;
        shown.elem->transform()->setLocalPosition({0, float(view / 2 - top - width / 2)});
    }
}

}
