/*
 * Works out a drawing size that keeps the screen's aspect but has a short side of limited length,
 * and gives it to the screen or to the off-screen renderer. The first
 * DefaultResolution::Instance() records the device's size and ratio in variables that all
 * adjusters share. Both adjust methods go through rescale(), which reports whether there is
 * anything to apply. Sizes for off-screen drawing are measured against the size last set on the
 * screen, not against the device's.
 */
#include "app/ResolutionAdjuster.h"
#include "base/Convert.h"
#include "engine/machine/Device.h"
#include "engine/machine/Screen.h"
#include "platform/AppCoreInfo.h"
#include "platform/SafeAreaPlugin.h"
#include "ui/OffScreenRenderer.h"

using engine::Screen;
using engine::Vector2;

static Vector2 size_g{0, 0}; // of the device's screen
static float ratio_g = 0;
static Vector2 lastSize_g{0, 0}; // that was set last

ResolutionAdjuster::DefaultResolution& ResolutionAdjuster::DefaultResolution::Instance() {
    static DefaultResolution defaultResolution_g;
    // The initializer of a local static runs once, so later calls return without asking the
    // platform again. A direct call of initialize() does read the size anew.
    static const bool isRecorded = (initialize(), true);
    (void)isRecorded;
    return defaultResolution_g;
}

void ResolutionAdjuster::DefaultResolution::initialize() {
    size_g = Hvc::AppCoreInfo::getRealScreenSize();
    // Long side by short side in either orientation: 2400 x 1080 gives about 2.22, and so does
    // 1080 x 2400.
    ratio_g = IsLandscapeMode() ? size_g.x / size_g.y : size_g.y / size_g.x;
    lastSize_g = size_g;
    SafeAreaPlugin::forceSetResolution(size_g.x, size_g.y);
}

Vector2 ResolutionAdjuster::DefaultResolution::Size() const { return size_g; }
float ResolutionAdjuster::DefaultResolution::Ratio() const { return ratio_g; }

void ResolutionAdjuster::DefaultResolution::reset() {
    if (size_g.x <= 0) return;
    Screen::setResolution(int(size_g.x), int(size_g.y));
    // With zero here, an off-screen adjuster created afterwards computes {0, 0}, which equals its
    // initial screenSize_, so the renderer is not resized.
    lastSize_g = {0, 0};
}

bool ResolutionAdjuster::IsLandscapeMode() { return engine::device().width > engine::device().height; }
int ResolutionAdjuster::getOrientation() {
    return int(IsLandscapeMode() ? engine::Orientation::LandscapeLeft : engine::Orientation::Portrait);
}
int ResolutionAdjuster::CurrentFixedScreenWidth() { return Screen::width(); }
int ResolutionAdjuster::CurrentFixedScreenHeight() { return Screen::height(); }

ResolutionAdjuster::ResolutionAdjuster(float maxRatio) : maxRatio_(maxRatio), isLandscapeMode_(IsLandscapeMode()) {}

// The delegated constructor runs first and sets isLandscapeMode_, which the choice of the short
// side needs. Despite its name maxWidth limits the short side: 720 on a 2400 x 1080 screen gives a
// maxRatio_ of 0.667. A screen that is already smaller keeps 1 and is not enlarged.
ResolutionAdjuster::ResolutionAdjuster(int maxWidth, bool offScreen) : ResolutionAdjuster(1.0f) {
    const Vector2 full = offScreen ? lastSize_g : DefaultResolution::Instance().Size();
    const float shortSide = isLandscapeMode_ ? full.y : full.x;
    maxRatio_ = std::min(float(maxWidth) / shortSide, 1.0f);
    offScreen ? adjustOffScreen(1) : adjust(1);
}

bool ResolutionAdjuster::rescale(float ratio, Vector2 full) {
    if (ratio == lastRatio_) return false;
    lastRatio_ = ratio;
    // The upper bound is applied last, so maxRatio_ wins even if it is below 0.01.
    const float scale = std::min(std::max(maxRatio_ * ratio, 0.01f), maxRatio_);
    auto nearest = [](float v) { return float(base::toNearest<int>(v)); };
    Vector2 size;
    if (isLandscapeMode_) {
        // The short side is rounded first and the long one derived from the rounded value. With
        // 2400 x 1080 and a scale of 0.667, y becomes 720 and x becomes 720 * 2.22 = 1600.
        size.y = std::min(nearest(scale * full.y), full.y);
        size.x = std::min(nearest(size.y * ratio_g), full.x);
    } else {
        size.x = std::min(nearest(scale * full.x), full.x);
        size.y = std::min(nearest(size.x * ratio_g), full.y);
    }
    // Two different ratios can round to the same pixels, and then nothing needs to be set again.
    if (size == screenSize_) return false;
    screenSize_ = size;
    return true;
}

void ResolutionAdjuster::adjust(float ratio) {
    if (!rescale(ratio, DefaultResolution::Instance().Size())) return;
    Screen::setResolution(int(screenSize_.x), int(screenSize_.y));
    lastSize_g = screenSize_;
}

void ResolutionAdjuster::adjustOffScreen(float ratio) {
    if (rescale(ratio, lastSize_g)) Core::Fx::OffScreenRenderer::resize(screenSize_, true);
}
