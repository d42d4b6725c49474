/*
 * Fits rect transforms and camera viewports to the safe part of the screen, which can be narrowed
 * further to 9:16. Behaviours enter a global list when created and leave it when destroyed. A
 * change of the secure area, or of the 9:16 mode in effect, refreshes those in the list. That mode
 * needs both a request and the absence of open restricted-area handles.
 */
#include "ui/AutoSafeAreaRectTransform.h"
#include "app/ResolutionAdjuster.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Camera.h"
#include "platform/SafeAreaPlugin.h"

using engine::Rect;
using engine::Vector2;

namespace Core::SafeArea {

COMPONENT(AutoSafeAreaRectTransform)
COMPONENT(AutoSafeAreaCamera)
COMPONENT(CurtainOfForce9x16)

namespace {

std::vector<BehaviourBase*> all_g; // in order of creation
// Only the request; ForceSet9x16() says whether the mode is in effect.
bool forceSet9x16_g = false;
// A count, so that handles can overlap: with two open and one disposed it is 1, and the mode stays
// off.
int in9x16RestrictedAreaCnt_g = 0;
// In fractions of the resolution; the default covers all of it.
Rect forceSecureSafeArea_g{0, 0, 1, 1};

template <class T>
void refreshAll() {
    // Walks a copy, because a refresh that created a behaviour would change all_g and invalidate
    // the iterators of this loop.
    for (BehaviourBase* one : std::vector(all_g)) {
        if (auto* t = dynamic_cast<T*>(one)) t->refresh();
    }
}
void refreshEverything() {
    refreshAll<AutoSafeAreaRectTransform>();
    refreshAll<AutoSafeAreaCamera>();
    refreshAll<CurtainOfForce9x16>();
}

Vector2 screenSize() { return ResolutionAdjuster::DefaultResolution::Instance().Size(); }

}

void BehaviourBase::created() { all_g.push_back(this); }
// The list doesn't own its entries, so each has to leave before its memory goes.
void BehaviourBase::destroyed() { std::erase(all_g, this); }

bool AutoSafeAreaRectTransform::ForceSet9x16() { return forceSet9x16_g && in9x16RestrictedAreaCnt_g == 0; }

void AutoSafeAreaRectTransform::setForceSet9x16(bool isForce) {
    // Taken before the change, to be compared with the mode afterwards. While a handle is open
    // both are false, and a new request refreshes nothing.
    bool old = ForceSet9x16();
    forceSet9x16_g = isForce;
    refreshForceSet9x16(old);
}

void AutoSafeAreaRectTransform::refreshForceSet9x16(bool oldOption) {
    if (ForceSet9x16() != oldOption) refreshEverything();
}

AutoSafeAreaRectTransform::In9x16RestrictedAreaHandle::In9x16RestrictedAreaHandle() {
    bool old = ForceSet9x16();
    ++in9x16RestrictedAreaCnt_g;
    refreshForceSet9x16(old);
}

AutoSafeAreaRectTransform::In9x16RestrictedAreaHandle::~In9x16RestrictedAreaHandle() {
    // Owners are expected to call Dispose() themselves; an omission is reported before the count
    // is lowered here.
    if (!disposed_) Diagnostics::Error::stop("not disposed:In9x16RestrictedAreaHandle");
    Dispose();
}

void AutoSafeAreaRectTransform::In9x16RestrictedAreaHandle::Dispose() {
    // Lets the destructor call this again after an explicit Dispose() without lowering the count
    // twice.
    if (std::exchange(disposed_, true)) return;
    bool old = ForceSet9x16();
    --in9x16RestrictedAreaCnt_g;
    refreshForceSet9x16(old);
}

Rect AutoSafeAreaRectTransform::ForceSecureSafeArea() { return forceSecureSafeArea_g; }
void AutoSafeAreaRectTransform::setForceSecureSafeArea(Rect area) {
    if (area == forceSecureSafeArea_g) return;
    forceSecureSafeArea_g = area;
    refreshEverything();
}

Rect AutoSafeAreaRectTransform::getRawSafeArea(bool forceSet9x16) {
    const Rect safe = SafeAreaPlugin::getRect(), secure = forceSecureSafeArea_g;
    const Vector2 size = SafeAreaPlugin::Resolution();
    // Intersects both areas in pixels: with a width of 1000, a safe x of 50 and a secure x of 0.1,
    // the left edge is max(50, 100) = 100.
    Vector2 min{std::max(safe.x, secure.x * size.x), std::max(safe.y, secure.y * size.y)};
    Vector2 max{std::min(safe.max().x, secure.max().x * size.x), std::min(safe.max().y, secure.max().y * size.y)};
    const Rect area = Rect::between(min, max);
    if (!forceSet9x16) return area;
    // Centred on the screen as far as the area allows.
    auto place = [](float screen, float length, float from, float to) {
        // Screen 2000, length 1600, area from 0 to 1700: the centred start of 200 would end at
        // 1800, so the start moves to 100.
        float at = std::max(screen * 0.5f - length * 0.5f, from);
        return to < at + length ? to - length : at;
    };
    // Here the width limits: an area of 900 by 2000 keeps its width and gets a height of 1600.
    if (area.width / area.height < ASPECT_9_16) {
        float height = area.width / ASPECT_9_16;
        return {area.x, place(size.y, height, area.y, area.max().y), area.width, height};
    }
    // Here the height limits: 1800 by 1600 becomes 900 by 1600.
    float width = area.height * ASPECT_9_16;
    return {place(size.x, width, area.x, area.max().x), area.y, width, area.height};
}

void AutoSafeAreaRectTransform::followScreen() {
    // Comes first, because getRawSafeArea() takes the rect and the resolution from the plugin.
    SafeAreaPlugin::reset();
    refreshEverything();
}

void AutoSafeAreaRectTransform::fields(engine::Fields& f) {
    f("useOnlyForce9x16_", useOnlyForce9x16_);
    f("reverseMode_", reverseMode_);
}

// Undoes what refresh() sets, for the time when the 9:16 mode is off and for the end of the
// component.
void AutoSafeAreaRectTransform::stretch() {
    engine::RectTransform* rect = rectTransform();
    if (!rect) return;
    rect->setLocalScale({1, 1, 1});
    rect->stretch();
}

void AutoSafeAreaRectTransform::refresh() {
    engine::RectTransform* rect = rectTransform();
    if (!rect) return;
    if (useOnlyForce9x16_ && !ForceSet9x16()) return stretch();
    const Rect area = getSafeAreaWithForce9x16Option();
    const Vector2 screen = screenSize();
    Vector2 min = area.min() / screen, max = area.max() / screen;
    if (reverseMode_) {
        // Reaches beyond the parent instead of into it. On a screen of 2000 with an area from 100
        // to 1900, min is -100 / 1800, about -0.056, and max is 100 / 1800 + 1, about 1.056.
        min = -area.min() / area.size();
        max = (screen - area.max()) / area.size() + Vector2{1, 1};
    }
    // Laid out at full size along the axis that limits, then scaled as a whole.
    const float scale = screen.x / screen.y > ASPECT_9_16 ? max.y - min.y : max.x - min.x;
    const Vector2 centre = (min + max) / 2;
    rect->setLocalScale({scale, scale, scale});
    // Dividing by the scale makes up for it: 0.1 to 0.9 has scale 0.8 and centre 0.5, so the
    // anchors become 0 and 1, and the scale brings the size back to 0.8.
    rect->setAnchors(centre + (min - centre) / scale, centre + (max - centre) / scale);
    // Leaves the size to the anchors alone.
    rect->setSizeDelta({0, 0});
}

void AutoSafeAreaRectTransform::destroyed() {
    // Leaves the list first, so that no later refresh fits the rect again.
    BehaviourBase::destroyed();
    stretch();
}

void AutoSafeAreaCamera::fields(engine::Fields& f) {
    f("useOnlyForce9x16_", useOnlyForce9x16_);
    f("camera_", camera_);
}

void AutoSafeAreaCamera::created() {
    // A camera set in the fields takes precedence over the one found here.
    if (!camera_) camera_ = get<engine::Camera>();
    BehaviourBase::created();
}

void AutoSafeAreaCamera::refresh() {
    if (!camera_) return;
    if (useOnlyForce9x16_ && !AutoSafeAreaRectTransform::ForceSet9x16()) return camera_->setViewport({0, 0, 1, 1});
    const Rect area = AutoSafeAreaRectTransform::getSafeAreaWithForce9x16Option();
    // The viewport is in fractions of the screen: 100 to 1900 of 2000 becomes 0.05 to 0.95.
    camera_->setViewport(Rect::between(area.min() / screenSize(), area.max() / screenSize()));
}

void AutoSafeAreaCamera::destroyed() {
    BehaviourBase::destroyed();
    if (camera_) camera_->setViewport({0, 0, 1, 1});
}

// Can switch itself on again, because the refresh goes through all_g and doesn't ask whether an
// object is active.
void CurtainOfForce9x16::refresh() { object()->setActive(AutoSafeAreaRectTransform::ForceSet9x16()); }

}
