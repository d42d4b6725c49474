/*
 * Fits a picture of fixed low resolution to a device screen of any proportions, and scrolls the
 * layers behind it in whole dots. Manager refreshes the shared numbers in update: the widened
 * size, the field's rectangle and the pixel scale, and it hands the resolution on to RetroPixel,
 * which draws the camera's picture through small temporary textures. Root and its layers read the
 * same sizes from the Manager they are given, so Manager::update should run before them in a
 * frame, or they work with the previous values. The static helpers look up the running game and
 * have fallbacks for when there is none.
 */
#include "screens/minigames/shooting/Display.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Renderer.h"
#include "engine/machine/Screen.h"
#include "math/Statics.h"
#include "screens/minigames/shooting/Shooting.h"
#include <cmath>

COMPONENT(Shooting::Display::Manager)
COMPONENT(Shooting::Display::RetroPixel)
COMPONENT(Shooting::Background::Layer)
COMPONENT(Shooting::Background::Root)

namespace Shooting {
namespace Display {

using engine::RenderTexture, engine::Vector2, engine::Vector3;

void Size::fields(engine::Fields& f) {
    f("x", x);
    f("y", y);
}

static double aspect() { return double(engine::Screen::width()) / std::max(1, engine::Screen::height()); }
// Grows one side until the size has the device's proportions; neither side ever shrinks. With 135
// by 240 on a 1080 by 2400 screen the aspect is 0.45, so x stays max(135, 108) = 135 and y becomes
// max(240, 300) = 300. At an aspect of 0.75 it is x that grows, to 180.
Size expanded(Size tv) {
    const double a = aspect();
    return {int(std::nearbyint(std::max(double(tv.x), a * tv.y))),
            int(std::nearbyint(std::max(double(tv.y), tv.x / a)))};
}

// --- the field

void Manager::fields(engine::Fields& f) {
    f("mainCamera_", mainCamera_);
    f("tvResotion_", tvResotion_);
}
void Manager::setup() {
    // Until the first update the size counts as not widened.
    expanded_ = tvResotion_;
    retroPixelFx_ = mainCamera_->get<RetroPixel>();
}

void Manager::update() {
    expanded_ = expanded(tvResotion_);
    if (retroPixelFx_) retroPixelFx_->tvReso = tvResotion_;
    // Half the field's width as a share of the viewport. At an aspect of 0.75, 135 by 240 gives
    // 0.5625 / 0.75 / 2 = 0.375, so the field reaches from 0.125 to 0.875 across.
    const float half = float(double(tvResotion_.x) / tvResotion_.y / aspect() / 2);
    const engine::Transform& root = *::Shooting::Shooting::Instance()->transform();
    const auto place = [&](float x, float y) {
        // Taken into the game root's own space, so the rectangle can be compared with local
        // positions under that root.
        const Vector3 at = root.pointToLocal(mainCamera_->viewportToWorld({x, y, 0}));
        return Vector2(at.x, at.y);
    };
    worldRect_ = engine::Rect::between(place(0.5f - half, 0), place(0.5f + half, 1));
    // World units for one device pixel, enlarged by the same share as the height: 300 rows instead
    // of 240 make it 1.25 times as much.
    screenToWorldScale_ = float(expanded_.y) / float(tvResotion_.y) * 2 * mainCamera_->orthographicSize() /
                          float(std::max(1, engine::Screen::height()));
}

const Manager* Manager::running() {
    const auto game = ::Shooting::Shooting::Instance();
    return game ? game->DisplayManager() : nullptr;
}
float Manager::texel() {
    const Manager* display = running();
    return display ? 2 * display->mainCamera_->orthographicSize() / float(display->tvResotion_.y) : 10.f / 240;
}
Vector3 Manager::poolScale() {
    const Manager* display = running();
    // Shrinks things where the screen is higher than the field: 240 / 300 gives 0.8. Where only
    // the width has grown it stays 1.
    const float scale = display ? std::min(1.f, float(display->tvResotion_.y) / float(display->expanded_.y)) : 1;
    return {scale, scale, 1};
}

// --- its look

void RetroPixel::fields(engine::Fields& f) {
    f("lutShader_", lutShader_);
    f("retroShader_", retroShader_);
    f("lutTex_", lutTex_);
    f("lineCol_", lineCol_);
    f("alpha_", alpha_);
    f("useTVPass_", useTVPass_);
    f("vignetCurve_", vignetCurve_);
    f("vignetDark_", vignetDark_);
}

void RetroPixel::filter(RenderTexture& source, RenderTexture* destination) {
    // Both materials are dereferenced below, so without the table or either of them the picture
    // goes through unchanged.
    if (!lutTex_ || !check(lutMat_, lutShader_) || !check(retroMat_, retroShader_))
        return engine::Paint::copy(&source, destination);
    const Size size = expanded(tvReso);
    const auto dots = RenderTexture::temporary(size.x, size.y, 0, source.format());
    // Point filtering keeps neighbouring dots from blending, both when the source is drawn down
    // and when the dots are drawn up again.
    for (RenderTexture* texture : {&source, dots.get()}) texture->setFilter(engine::TextureFilter::Point);
    // Close to zero the colour table is left out, and the plain copy only reduces the size.
    if (alpha_ > 0.01f) {
        lutMat_->setTexture("_Lut", lutTex_);
        lutMat_->setNumber("_Alpha", alpha_);
        engine::Paint::copy(&source, dots.get(), *lutMat_, 0);
    } else {
        engine::Paint::copy(&source, dots.get());
    }
    const float width = 4 * float(size.x), height = 4 * float(size.y);
    // The second pass reads what the first has drawn, so it needs a texture in between, four
    // pixels to a dot each way. Without it the first pass draws straight to the destination.
    const auto tube = useTVPass_ ? RenderTexture::temporary(4 * size.x, 4 * size.y, 0, source.format()) : nullptr;
    retroMat_->setColour("_LineCol", lineCol_);
    retroMat_->setVector("_VignetParam", {width, height, 0, 0});
    engine::Paint::copy(dots.get(), tube ? tube.get() : destination, *retroMat_, 0);
    if (tube) {
        const float ratio = float(tvReso.x) / float(tvReso.y), a = float(aspect());
        // Both passes read _VignetParam, with different contents, so this may only be set once the
        // first copy is done. At an aspect of 0.75 against 0.5625 the last two values are 1.33 and
        // 1.
        retroMat_->setVector("_VignetParam",
                             {vignetCurve_, vignetDark_, std::max(a / ratio, 1.f), std::max(ratio / a, 1.f)});
        engine::Paint::copy(tube.get(), destination, *retroMat_, 1);
        RenderTexture::giveBack(tube);
    }
    RenderTexture::giveBack(dots);
}
void RetroPixel::disabled() { lutMat_ = retroMat_ = nullptr; }

}

// --- what lies behind

namespace Background {

using engine::Random, engine::Vector2;

void Layer::fields(engine::Fields& f) {
    f("uvSpd_", uvSpd_);
    f("uvScale_", uvScale_);
    f("posScrlSpd_", posScrlSpd_);
    f("posScrlMin_", posScrlMin_);
    f("posScrlMax_", posScrlMax_);
}
void Root::fields(engine::Fields& f) { f("layers_", layers_); }

void Layer::setup() {
    rend_ = get<engine::Renderer>();
    // Starts anywhere within the range, so layers don't begin each game in the same place.
    pos_ = {Random::range(posScrlMin_.x, posScrlMax_.x), Random::range(posScrlMin_.y, posScrlMax_.y)};
}

void Layer::update(float dt, const Display::Manager& display) {
    const Display::Size tv = display.TvResoSrc();
    if (rend_) {
        // Rows of dots in one repeat of the texture. The offset moves only by whole rows: with 240
        // steps, speed 0.1 and 3.01 seconds, 72.24 is cut to 72, which gives 0.3. Dropping the
        // whole part keeps the offset small however long the game runs, and turns -0.3 into 0.7.
        const double steps = double(tv.y) / uvScale_;
        const double scrolled = std::trunc(steps * engine::Time::time() * uvSpd_) / steps;
        rend_->material()->setTextureOffset("_MainTex", {0, float(scrolled - std::floor(scrolled))});
    }
    // An empty range, as by default, means that only the texture scrolls and the object stays
    // where it was put.
    if (posScrlMin_.y >= posScrlMax_.y) return;
    pos_.y += posScrlSpd_ * dt;
    if (pos_.y < posScrlMin_.y || pos_.y > posScrlMax_.y) {
        // A new column is drawn each time the layer leaves its range.
        pos_.x = Random::range(posScrlMin_.x, posScrlMax_.x);
        pos_.y = PMath::Statics::wrap(pos_.y, posScrlMin_.y, posScrlMax_.y);
    }
    const float unit = 2 * display.MainCamera()->orthographicSize();
    // pos_ keeps its fraction and only the drawn position is rounded, or slow layers would never
    // get ahead. A y of 0.503 with 240 rows is drawn at 121 / 240.
    const auto snap = [](float x, int dots) { return std::nearbyint(x * float(dots)) / float(dots); };
    transform()->setLocalPosition({snap(pos_.x, tv.x) * unit, snap(pos_.y, tv.y) * unit, 0});
}

void Root::setup() {
    for (Layer* layer : layers_) layer->setup();
}
void Root::update(float dt, const Display::Manager& display) {
    // The same share by which poolScale shrinks what flies in front.
    const float scale = float(display.TvResoSrc().y) / float(std::max(1, display.TvResoExpanded().y));
    transform()->setLocalScale({scale, scale, scale});
    for (Layer* layer : layers_) layer->update(dt, display);
}

}
}
