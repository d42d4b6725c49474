/*
 * Lets a camera draw into a texture of its own size and shows that on a panel across the screen.
 * Renderers with the same id share one Asset, which holds the texture, its material and the root
 * for the panels; the global map refers to it weakly, so it goes with its last renderer. setup()
 * joins camera, asset and panel. After that eachUpdate() follows the screen's size and the
 * camera's state, while resize() changes the assets of all ids.
 */
#include "ui/OffScreenRenderer.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/machine/Screen.h"
#include "ui/ScreenSizePanel.h"
#include <cmath>

COMPONENT(Core::Fx::OffScreenRenderer)

namespace Core::Fx {

using engine::Object;
using engine::RenderTexture;
using engine::Vector2;

// One shared picture. It goes with the last renderer that draws into it.
struct OffScreenRenderer::Asset {
    Asset() = default;
    Asset(const Asset&) = delete;
    ~Asset() {
        // The root may already have gone with the interface around it.
        if (root) engine::destroy(root->object());
    }

    void setup(Vector2 size, int samples, bool withCopyOld);

    engine::Ref<RenderTexture> texture;
    engine::Ref<engine::Material> material;
    engine::Ref<engine::RectTransform> root;
};

static std::map<int, std::weak_ptr<void>> assets_g; // by the renderers' id
static Vector2 screen_g;                            // that their sizes were chosen for

void OffScreenRenderer::Asset::setup(Vector2 size, int samples, bool withCopyOld) {
    // Fractions are cut off, and a side is at least one pixel long.
    const int width = std::max(1, int(size.x)), height = std::max(1, int(size.y));
    samples = std::max(1, samples);
    if (!texture) {
        texture = new RenderTexture(width, height, 16, engine::RenderTextureFormat::Colour32, samples);
    } else if (texture->width() != width || texture->height() != height || texture->samples() != samples) {
        engine::Ref<RenderTexture> old;
        if (withCopyOld) {
            // The old picture waits in a temporary texture while the real one is recreated. It
            // takes the smaller of each side: from 1000x500 to 800x600 it is 800x500.
            old = RenderTexture::temporary(std::min(width, texture->width()), std::min(height, texture->height()));
            engine::Paint::copy(texture, old);
        }
        texture->recreate(width, height, 16, samples);
        if (old) engine::Paint::copy(old, texture);
        RenderTexture::giveBack(old);
    }
    const bool isAsFine = Vector2(float(width), float(height)) == engine::Screen::size();
    // At the screen's own size texels and pixels match, so no smoothing is needed; otherwise the
    // picture is scaled.
    texture->setFilter(isAsFine ? engine::TextureFilter::Point : engine::TextureFilter::Bilinear);
    if (!material) material = ScreenSizePanel::createMaterial();
    material->setMainTexture(texture);
    if (!root) { // also where it has gone with the interface that it was put into
        root = Object::createRect("rt")->rect();
        root->stretch();
    }
}

Vector2 OffScreenRenderer::Size() {
    // Without a preset it is half the screen, rounded down: 1080x1921 gives 540x960.
    return PresetSize.value_or(Vector2(float(engine::Screen::width() / 2), float(engine::Screen::height() / 2)));
}

void OffScreenRenderer::setup(const std::function<void(engine::RectTransform*)>& place) {
    const Vector2 size = Size(), screen = engine::Screen::size();
    // Leaves before the camera is looked up, so eachUpdate() does nothing either and the camera
    // keeps its target.
    if (skipSameResolution_ && int(size.x) == int(screen.x) && int(size.y) == int(screen.y)) return;
    // The cast back is right because nothing but an Asset is put into the map. An id whose
    // renderers have all gone yields null and gets a new one.
    asset_ = std::static_pointer_cast<Asset>(assets_g[id_].lock());
    if (!asset_) assets_g[id_] = asset_ = std::make_shared<Asset>();
    targetCamera_ = getInChildren<engine::Camera>(true);
    asset_->setup(size, PresetAntiAliasing.value_or(0), false);
    screen_g = screen;
    if (targetCamera_) targetCamera_->setTarget(asset_->texture);
    // A repeated setup() replaces the panel of this renderer instead of adding a second.
    if (panel_) engine::destroy(panel_->object());
    panel_ = createScreenPanel(asset_->material, asset_->root);
    if (place) place(asset_->root);
    // Comes after place(), so the root fills whatever parent it was given there.
    asset_->root->stretch();
}

ScreenSizePanel* OffScreenRenderer::createScreenPanel(engine::Material* material, engine::RectTransform* root) {
    Object* object = Object::createRect("rt", root);
    object->setLayer(root->object()->layer());
    auto* panel = object->add<ScreenSizePanel>();
    panel->setup(material);
    return panel;
}

void OffScreenRenderer::setEnable(bool isEnabled) {
    if (panel_) panel_->setEnabled(isEnabled);
}

void OffScreenRenderer::started() {
    // Skipped if somebody has already called setup(), perhaps with a place of their own.
    if (!targetCamera_) setup();
}

// On a screen of other proportions a picture of the old ones would be stretched.
void OffScreenRenderer::followScreen() {
    const Vector2 screen = engine::Screen::size();
    // The size is shared, so the first renderer that notices a change adapts all assets and the
    // others leave here.
    if (screen == screen_g) return;
    // Keeps the old size before screen_g is overwritten. A 500x1000 picture becomes 600x1000 when
    // the screen goes from 1000x2000 to 1200x2000.
    const auto fitted = [=, old = screen_g](Vector2 size) {
        return Vector2(std::round(size.x * screen.x / old.x), std::round(size.y * screen.y / old.y));
    };
    screen_g = screen;
    // The preset is scaled too, so that a later setup() chooses the same size as the assets have.
    if (PresetSize) PresetSize = fitted(*PresetSize);
    for (const auto& [id, weak] : assets_g)
        if (const auto asset = std::static_pointer_cast<Asset>(weak.lock()))
            asset->setup(fitted({float(asset->texture->width()), float(asset->texture->height())}),
                         asset->texture->samples(), true);
}

void OffScreenRenderer::eachUpdate() {
    if (!targetCamera_ || !asset_) return;
    followScreen();
    const bool isDrawn = targetCamera_->isEnabled();
    setEnable(isDrawn);
    // While the camera is off, its panel is hidden and its target taken away; both come back when
    // it is on.
    RenderTexture* target = isDrawn ? asset_->texture.get() : nullptr;
    if (targetCamera_->target() != target) targetCamera_->setTarget(target);
}

void OffScreenRenderer::destroyed() {
    // The camera may outlive the texture, so it is released before the share in the asset is given
    // up.
    if (targetCamera_ && asset_) targetCamera_->setTarget(nullptr);
    if (panel_) engine::destroy(panel_->object());
    asset_ = nullptr;
}

void OffScreenRenderer::fields(engine::Fields& f) {
    f("id_", id_);
    f("skipSameResolution_", skipSameResolution_);
}

// --- all that are there

RenderTexture* OffScreenRenderer::getTargetTexture(int id) {
    // Uses find() because the index operator would add an empty entry for an unknown id.
    const auto known = assets_g.find(id);
    const auto asset = known == assets_g.end() ? nullptr : std::static_pointer_cast<Asset>(known->second.lock());
    return asset ? asset->texture.get() : nullptr;
}

void OffScreenRenderer::resize(Vector2 size, int antiAliasing, bool isUse16BitFBO, bool withCopyOld) {
    PresetSize = size;
    // Marks the size as chosen for the present screen, or followScreen() could scale it once more.
    screen_g = engine::Screen::size();
    IsUse16BitFBO = isUse16BitFBO;
    for (const auto& [id, weak] : assets_g)
        if (const auto asset = std::static_pointer_cast<Asset>(weak.lock()))
            asset->setup(size, antiAliasing < 0 ? asset->texture->samples() : antiAliasing, withCopyOld);
}

void OffScreenRenderer::resize(Vector2 size, bool withCopyOld) {
    const std::optional<bool> colours = IsUse16BitFBO;
    resize(size, PresetAntiAliasing.value_or(0), colours.value_or(false), withCopyOld);
    // The call above stores a definite value; this puts the former one back, so an unset option
    // stays unset.
    IsUse16BitFBO = colours;
}

}
