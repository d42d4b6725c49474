/*
 * Shows a picture behind a cutoff fade, either on a canvas or on a flat mesh in the world. Both
 * viewers' setup goes through Base::load, which prepares the fade rule, then the texture, and
 * calls back so that the viewer can fit its size before the cutoff opens. fade moves that cutoff
 * later. A zero id gives a value at once and leaves everything as it was.
 */
#include "scenario/view/ImageIllust.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
#include "tables/scenario/Scenario_ImageTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/covers/UniversalFadeCtrl.h"

namespace Scenario::ImageIllust {

COMPONENT(ImageViewer)
COMPONENT(MeshViewer)

using Common::UniversalFader::UniversalFadeCtrl;
using engine::Stream, engine::Unit, engine::Vector2, engine::Vector3;

void Base::fields(engine::Fields& f) { f("ufadeCtrl_", ufadeCtrl_); }

UniversalFadeCtrl& Base::control() const { return *ufadeCtrl_; }

// From 1 to 0 in 0.5 seconds, the cutoff is 0.5 once t reaches 0.25. With sec at zero or below the
// loop is not entered and des is set at once.
engine::Routine Base::fade(float src, float des, float sec) {
    for (float t = 0; sec > 0;) {
        t += Timer::Statics::fixedDeltaT(2, false);
        control().setCutoff(engine::lerp(src, des, t / sec));
        if (t >= sec) break;
        co_await engine::nextFrame();
    }
    // The last step can carry t past sec, so the exact end value is set here.
    control().setCutoff(des);
}

Stream<Unit> Base::load(base::Hash id, std::function<void()> loaded) {
    const auto images = Singleton<Scenario_ImageTableAccessor>::Instance();
    return control()
        .setup(images->getUfadeId(id).value)
        .then([this, name = images->getTextureName(id)] {
            control().setCutoff(1);
            return control().setTexture(name, UniversalFadeCtrl::TexType::Main);
        })
        .map([this, loaded = std::move(loaded)](const UniversalFadeCtrl::Painted&) {
            // Sizes the picture before the cutoff drops to 0, or it could show for a moment in the
            // size of the last one. loaded must be callable.
            loaded();
            control().setCutoff(0);
        });
}

// --- on a canvas

void ImageViewer::fields(engine::Fields& f) {
    Base::fields(f);
    f("image_", image_);
}

Stream<Unit> ImageViewer::setup(base::Hash id, float, AdjustType) {
    if (!id.value) return Stream<Unit>::value({});
    return Stream<Unit>::defer([this, id] {
               return load(id, [this] {
                   image_->setNativeSize();
                   // Copied after setNativeSize, so that the viewer's own rectangle takes the new
                   // picture's size.
                   rectTransform()->setSize(image_->rectTransform()->size());
               });
           })
        .bindTo(*this);
}

// --- in the world

Stream<Unit> MeshViewer::setup(base::Hash id, float scale, AdjustType adjustType) {
    if (!id.value) return Stream<Unit>::value({});
    return Stream<Unit>::defer([this, id, scale, adjustType] {
               // load sets the cutoff only after the fade rule is ready; this covers the time
               // until then.
               control().setCutoff(1);
               return load(id, [this, scale, adjustType] {
                   if (auto* picture = control().getTexture(UniversalFadeCtrl::PropHashMainTex()))
                       updateMesh(*picture, scale, adjustType);
               });
           })
        .bindTo(*this);
}

// A texture of 200 by 400 at scale 3 becomes 3 by 6 with Scale (shorter side 3), 1.5 by 3 with
// VSync (height 3) and 3 by 6 with HSync (width 3). Neither side may be zero.
Vector2 MeshViewer::sizeOf(Vector2 texture, float scale, AdjustType adjustType) {
    switch (adjustType) {
    case AdjustType::Scale: return texture / std::min(texture.x, texture.y) * scale;
    case AdjustType::VSync: return {scale * texture.x / texture.y, scale};
    case AdjustType::HSync: return {scale, scale * texture.y / texture.x};
    }
    // Any other value makes the shorter side 1 and ignores scale.
    return texture / std::min(texture.x, texture.y);
}

void MeshViewer::updateMesh(const engine::Texture& texture, float scale, AdjustType adjustType) {
    const Vector2 half = sizeOf({float(texture.width()), float(texture.height())}, scale, adjustType) / 2;
    // Made once; later pictures overwrite its corners.
    if (!mesh_) get<engine::MeshFilter>()->setSharedMesh(mesh_ = new engine::Mesh("plane"));
    const Vector3 corners[] = {{half.x, 0, half.y}, {half.x, 0, -half.y}, {-half.x, 0, -half.y}, {-half.x, 0, half.y}};
    // u grows against x and v against z, so the order must stay matched to corners.
    constexpr Vector2 uv[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    // Both triangles share the diagonal from corner 0 to 2; the positions they index are set
    // first.
    constexpr int triangles[] = {0, 1, 2, 0, 2, 3};
    mesh_->setPositions(corners);
    mesh_->setUv(std::span<const Vector2>(uv));
    mesh_->setTriangles(triangles);
}

}
