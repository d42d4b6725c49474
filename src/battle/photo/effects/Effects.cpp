/*
 * Runs a photo's picture through one effect at a time, from a source texture into a destination.
 * Each proc() gets its material from createMat(), hands the public parameters to the shader and
 * ends in draw(), which copies the picture unchanged when there is no material, so the destination
 * is filled either way. Available() tells beforehand whether an effect would change anything worth
 * drawing. Bloom, Vignette and HipGlitch need steps in between and borrow pooled textures for
 * them. Materials are kept from call to call until release() drops them, so a borrowed texture has
 * to be unhooked from its material before it goes back.
 */
#include "battle/photo/effects/Effects.h"
#include "core/Diagnostics.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/machine/Screen.h"
#include <cmath>

DATA_ASSET(BattleSnapMode::PostFx::AntiAliasing)
DATA_ASSET(BattleSnapMode::PostFx::Brightness)
DATA_ASSET(BattleSnapMode::PostFx::HighPassFilter)
DATA_ASSET(BattleSnapMode::PostFx::Bloom)
DATA_ASSET(BattleSnapMode::PostFx::Vignette)
DATA_ASSET(BattleSnapMode::PostFx::MinMaxCol)
DATA_ASSET(BattleSnapMode::PostFx::FilmGrain)
DATA_ASSET(BattleSnapMode::PostFx::HipGlitch)

namespace BattleSnapMode::PostFx {

using engine::Colour, engine::Material, engine::Paint, engine::Ref, engine::RenderTexture, engine::Vector2;

// The caller's reference is the cache and the owner; the pointer returned is only borrowed. A
// material is made anew when there is none yet or when it belongs to another shader. On a device
// that doesn't support the shader the reference stays null, and callers pass that null on to
// draw().
Material* Base::createMat(const Ref<engine::Shader>& shader, Ref<Material>& material) const {
    if (!shader) {
        Diagnostics::Error::stop("Missing shader in " + name());
        return nullptr;
    }
    if (!material || material->shader() != shader) material = shader->isSupported() ? new Material(shader) : nullptr;
    return material;
}

// Without a material the pass is ignored.
void Base::draw(RenderTexture& src, RenderTexture& dst, Material* material, int pass) {
    material ? Paint::copy(&src, &dst, *material, pass) : Paint::copy(&src, &dst);
}

// A picture for one step, that goes back to the pool.
namespace {
class Temporary {
public:
    // Halving a side of 1 pixel gives 0, so sizes are held at 1 or more.
    Temporary(int width, int height) : texture_(RenderTexture::temporary(std::max(1, width), std::max(1, height))) {}
    explicit Temporary(const RenderTexture& like) : Temporary(like.width(), like.height()) {}
    // A copy would give the same texture back to the pool twice.
    Temporary(const Temporary&) = delete;
    ~Temporary() { RenderTexture::giveBack(texture_); }
    RenderTexture& operator*() const { return *texture_; }
    void swap(Temporary& other) { std::swap(texture_, other.texture_); }

private:
    Ref<RenderTexture> texture_;
};
}

// The next material() call builds a new one, which is also how FilmGrain knows to set its texture
// again.
void SingleBase::release() { mat_ = nullptr; }
void SingleBase::fields(engine::Fields& f) { f("shader_", shader_); }

void AntiAliasing::proc(RenderTexture& src, RenderTexture& dst, float) { draw(src, dst, material(), 0); }

// --- brightness

static bool differs(float value, float from) { return std::abs(value - from) > 0.0001f; }
// 0, 1 and 1 are the values that change nothing, and release() goes back to the same three.
bool Brightness::Available() const { return differs(addBright, 0) || differs(contrast, 1) || differs(gamma, 1); }
void Brightness::proc(RenderTexture& src, RenderTexture& dst, float) {
    if (Material* m = material()) {
        m->setNumber("_AddBright", addBright);
        m->setNumber("_Contrast", contrast);
        m->setNumber("_Gamma", gamma);
    }
    // material() has just refreshed mat_, so this is null, and a plain copy, where the shader
    // can't be used.
    draw(src, dst, mat_);
}
void Brightness::release() {
    SingleBase::release();
    addBright = 0;
    contrast = gamma = 1;
}

// --- sharpening

void HighPassFilter::proc(RenderTexture& src, RenderTexture& dst, float) {
    if (Material* m = material()) {
        m->setNumber("_Intensity", intensity);
        m->setNumber("_Threshold", threshold);
    }
    draw(src, dst, mat_);
}
void HighPassFilter::release() {
    SingleBase::release();
    // With no intensity Available() is false, so a released effect stays out until it is set
    // again.
    intensity = 0;
    threshold = 0.15f;
}

// --- bloom

void Bloom::proc(RenderTexture& src, RenderTexture& dst, float scale) {
    // Pass 1 draws the source into a half-size picture, passes 2 and 3 blur it there and back, and
    // pass 0 joins the result with the source. Each round ends in bright, so that is the one to
    // join, even after no rounds at all.
    Material* m = material();
    if (!m) return draw(src, dst, nullptr);
    const auto setWidth = [&](float width) { m->setVector("_Parameter", {width, 0, threshold, intensity}); };
    Temporary bright(src.width() / 2, src.height() / 2), other(src.width() / 2, src.height() / 2);
    setWidth(blurSize);
    draw(src, *bright, m, 1);
    // With 5 iterations, scale 1 gives 5 rounds, scale 4 gives 10, and scale 2 gives 7, as the
    // fraction is cut off.
    const int iterations = int(std::sqrt(scale) * float(blurIterations)); // a larger picture is blurred as wide
    for (int i = 0; i < iterations; ++i) {
        // Widens with each round: a blurSize of 2 gives 2, 3, 4 and so on.
        setWidth(float(i) + blurSize);
        draw(*bright, *other, m, 2);
        draw(*other, *bright, m, 3);
    }
    m->setTexture("_Bloom", &*bright);
    draw(src, dst, m, 0);
    // bright goes back to the pool on return, while the material lives on and would keep pointing
    // to it.
    m->setTexture("_Bloom", nullptr);
}
void Bloom::release() {
    SingleBase::release();
    threshold = 0.5f;
    intensity = 0;
    blurSize = 2;
    blurIterations = 5;
}

// --- vignette

constexpr float Nothing = 0.00001f;

void Vignette::fields(engine::Fields& f) {
    f("vignetteShader_", vignetteShader_);
    f("separableBlurShader_", separableBlurShader_);
    f("chromAberrationShader_", chromAberrationShader_);
}

bool Vignette::Available() const { return intensity > Nothing || chromaticAberration > Nothing || blur > Nothing; }

// Half as large, twice across and twice up.
Ref<RenderTexture> Vignette::blurred(RenderTexture& src, Material* colours) {
    Temporary half(src.width() / 2, src.height() / 2), other(src.width() / 2, src.height() / 2);
    // Colours are shifted before the blur, so the soft picture matches the sharp one, which gets
    // its own pass at the end of proc().
    draw(src, *half, colours, 0);
    // Dividing by the aspect makes the blur equally wide both ways. At 1920 by 1080 with a spread
    // of 0.75, step is about 0.00146: 1.6 of 1080 rows, and after the division 1.6 of 1920
    // columns.
    const float step = blurSpread / 512, aspect = float(src.width()) / float(src.height());
    for (int i = 0; i < 2; ++i) {
        if (separableBlurMat_) separableBlurMat_->setVector("offsets", {0, step, 0, 0});
        draw(*half, *other, separableBlurMat_);
        if (separableBlurMat_) separableBlurMat_->setVector("offsets", {step / aspect, 0, 0, 0});
        draw(*other, *half, separableBlurMat_);
    }
    // half is given back on return, so the result needs a texture of its own. The caller has to
    // give that one back.
    Ref<RenderTexture> result = RenderTexture::temporary((*half).width(), (*half).height());
    Paint::copy(&*half, result);
    return result;
}

void Vignette::proc(RenderTexture& src, RenderTexture& dst, float scale) {
    Material* shade = createMat(vignetteShader_, vignetteMat_);
    createMat(separableBlurShader_, separableBlurMat_);
    Material* colours = createMat(chromAberrationShader_, chromAberrationMat_);
    // Grows with the square root of scale, as Bloom's rounds do: scale 4 doubles it.
    if (colours) colours->setNumber("_ChromaticAberration", chromaticAberration * std::sqrt(scale));
    // With neither blur nor darkening the colour pass alone is enough, and it saves the textures
    // in between.
    if (!shade || (std::abs(blur) <= Nothing && std::abs(intensity) <= Nothing)) return draw(src, dst, colours, 1);

    const Ref<RenderTexture> soft = std::abs(blur) > Nothing ? blurred(src, colours) : nullptr;
    Temporary shaded(src);
    // Stretches the upper end: 0 stays 0, 0.5 becomes 1 and 0.9 becomes 9. Intensity and blur have
    // to stay below 1, where this would divide by 0.
    shade->setNumber("_Intensity", 1 / (1 - intensity) - 1);
    shade->setNumber("_Blur", 1 / (1 - blur) - 1);
    shade->setTexture("_VignetteTex", soft);
    shade->setColour("_MaskColor", maskColor);
    draw(src, *shaded, shade, 0);
    draw(*shaded, dst, colours, 1);
    // Unhooked first, because the pool may hand the texture to someone else.
    shade->setTexture("_VignetteTex", nullptr);
    if (soft) RenderTexture::giveBack(soft);
}
void Vignette::release() {
    vignetteMat_ = separableBlurMat_ = chromAberrationMat_ = nullptr;
    intensity = chromaticAberration = blur = 0;
    blurSpread = 0.75f;
}

// --- the range of colours

bool MinMaxCol::Available() const {
    // Black counts as nothing even when opaque, and so does a colour without alpha; one of the two
    // needs both some light and some density.
    const auto counts = [](Colour c) { return c.a > 0.001f && (c.r >= 0.001f || c.g >= 0.001f || c.b >= 0.001f); };
    return counts(minCol) || counts(maxCol);
}
void MinMaxCol::proc(RenderTexture& src, RenderTexture& dst, float) {
    if (Material* m = material()) {
        m->setColour("_MinCol", minCol);
        m->setColour("_MaxCol", maxCol);
    }
    draw(src, dst, mat_);
}
void MinMaxCol::release() {
    SingleBase::release();
    minCol = Colour::black();
    maxCol = Colour::white();
}

// --- grain

void FilmGrain::fields(engine::Fields& f) {
    SingleBase::fields(f);
    f("scale_", scale_);
    f("noiseTex_", noiseTex_);
}
void FilmGrain::proc(RenderTexture& src, RenderTexture& dst, float) {
    // Has to be read before material(), which fills mat_. The texture and scale are set once per
    // material, so a later change of scale_ shows only after release(); intensity is set on each
    // call.
    const bool isNew = !mat_;
    if (Material* m = material()) {
        if (isNew) {
            // Repeating lets the noise tile the picture instead of stopping at its edge.
            if (noiseTex_) noiseTex_->setWrap(engine::TextureWrap::Repeat);
            m->setTexture("_NoiseTex", noiseTex_);
            m->setNumber("_Scale", scale_);
        }
        m->setNumber("_Intensity", intensity);
    }
    draw(src, dst, mat_);
}
void FilmGrain::release() {
    SingleBase::release();
    intensity = 0;
}

// --- what is covered

void HipGlitch::fields(engine::Fields& f) {
    SingleBase::fields(f);
    f("blockSize", blockSize);
    f("minSizeRate", minSizeRate);
    f("glitchTex_", glitchTex_);
}

HipGlitch::Blocks HipGlitch::blocksOf(const Position& position, Vector2 screen) const {
    // Doubles until a block is tall enough: on 1080 rows 8 is 0.0074 of the height, below 0.01, so
    // it becomes 16.
    int size = std::max(1, blockSize);
    while (float(size) / screen.y < minSizeRate) size *= 2;
    const float a = float(size);
    // With blocks of 16, a top of (100, 500) and a btm of (200, 300) give inOut {6, 32, 12, 17}:
    // the columns are rounded down, and the rows reach one block further at both ends.
    return {.scale = {screen.x / a, screen.y / a},
            .countWidth = std::floor(screen.x / a),
            .inOut = {std::floor(position.top.x / a), std::floor(position.top.y / a + 1),
                      std::floor(position.btm.x / a), std::floor(position.btm.y / a - 1)}};
}

void HipGlitch::cover(const Position& position, RenderTexture& src, RenderTexture& dst) {
    // Measured on the screen and not on src, since positions are pixels of the screen and the
    // picture may have another size.
    const Blocks blocks = blocksOf(position, engine::Screen::size());
    mat_->setTexture("_GlitchTex", glitchTex_);
    mat_->setNumber("_BlockScaleX", blocks.scale.x);
    mat_->setNumber("_BlockScaleY", blocks.scale.y);
    mat_->setNumber("_BlockCntWidth", blocks.countWidth);
    mat_->setVector("_InOutPos", blocks.inOut);
    draw(src, dst, mat_);
}

void HipGlitch::proc(RenderTexture& src, RenderTexture& dst, float) {
    // Without pos0 nothing is covered, even if a later position is set. This also ensures that the
    // list below has at least one entry and that mat_ is there for cover().
    if (!material() || !pos0) return draw(src, dst, nullptr);
    std::vector<Position> all;
    for (const auto& each : {pos0, pos1, pos2, pos3})
        if (each) all.push_back(*each);
    // From one picture into the other, so that the last one ends in the destination.
    RenderTexture *from = &src, *to = &dst;
    // Going back and forth, an even number of steps would end in src. One extra picture takes the
    // first step, so the second lands in dst; with four, the third goes back into src and the
    // fourth ends in dst.
    if (all.size() % 2 == 0) {
        Temporary between(src);
        cover(all[0], src, *between);
        cover(all[1], *between, dst);
        from = &dst;
        to = &src;
        for (size_t i = 2; i < all.size(); ++i, std::swap(from, to)) cover(all[i], *from, *to);
        return;
    }
    // An odd number ends in dst by itself. With three, src is drawn over on the way, so the caller
    // can't count on it afterwards.
    for (size_t i = 0; i < all.size(); ++i, std::swap(from, to)) cover(all[i], *from, *to);
}

}
