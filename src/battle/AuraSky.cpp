#include "battle/AuraSky.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "core/time/TimerStatics.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/drawing/Renderer.h"
#include "ui/OffScreenRenderer.h"
#include <cmath>

COMPONENT(Common::Fx::AuraSky::Root)

namespace Common::Fx::AuraSky {

void MeshBuilderBG::rebuild(int divX, int divY, float phiRange, engine::Material* mat) {
    vert_.clear();
    uv_[0].clear();
    idx_.clear();
    mat_ = mat;
    for (int j = 0; j <= divY; j++) {
        for (int i = 0; i <= divX; i++) {
            const float u = float(i) / float(divX), v = float(j) / float(divY);
            const float around = 6.2831855f * u, height = (v - 0.5f) * phiRange;
            vert_.push_back(
                {std::cos(height) * std::sin(around), std::sin(height), -std::cos(height) * std::cos(around)});
            uv_[0].push_back({u, v, 0, 0});
            if (i == divX || j == divY) continue;
            const int cell = j * (divX + 1) + i;
            for (int corner : {0, 1, divX + 2, 0, divX + 2, divX + 1}) idx_.push_back(cell + corner);
        }
    }
}

void Root::fields(engine::Fields& f) {
    f("matBack_", matBack_);
    f("bgDivX_", bgDivX_);
    f("bgDivY_", bgDivY_);
    f("phiRange_", phiRange_);
    f("color", color);
}

void Root::created() {
    BattleCameraSwitcher* cameras = BattleCameraSwitcher::Instance();
    engine::Camera* camera = cameras ? cameras->BattleCamera() : nullptr;
    if (camera) ofRenderer_ = camera->get<Core::Fx::OffScreenRenderer>();
    rebuild();
    reset();
}

void Root::rebuild() {
    meshBldrBG_.rebuild(bgDivX_, bgDivY_, phiRange_, matBack_);
    show({&meshBldrBG_, &meshBldrExBounds_});
}

void Root::reset() {
    curCol_ = engine::Colour::clear();
    matPropBlock_.setColour("_Color", curCol_);
}

void Root::eachUpdate() {
    if (ofRenderer_)
        if (engine::RenderTexture* picture = Core::Fx::OffScreenRenderer::getTargetTexture(ofRenderer_->Id())) {
            if (!seen_) matPropBlock_.setTexture("_CapTex", seen_ = new engine::RenderTexture(90, 160));
            seen_->drawLater([from = engine::Ref<engine::RenderTexture>(picture), into = seen_.get()] {
                if (from) engine::Paint::copy(from, into);
            });
        }
    const float most = 0.1f * Timer::Statics::fixedDeltaT(2, false);
    curCol_ = {engine::moveTowards(curCol_.r, color.r, most), engine::moveTowards(curCol_.g, color.g, most),
               engine::moveTowards(curCol_.b, color.b, most), engine::moveTowards(curCol_.a, color.a, most)};
    matPropBlock_.setColour("_Color", curCol_);
    renderer()->apply(matPropBlock_);
}

}
