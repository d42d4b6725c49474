#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Renderer.h"

namespace Common::Avatar {

// The round shadow below a character. It fades together with her.
class ShadowBase : public ComponentEx {
public:
    virtual void setAlpha(float alpha) = 0;
    void fields(engine::Fields& f) override;

protected:
    engine::Material* ownMaterial() const { return renderer_ ? renderer_->material() : nullptr; }
    engine::Ref<engine::MeshRenderer> renderer_;
    engine::Ref<engine::Material> mat_; // null before `created`
    float alpha_ = 1;
};

// Between her feet; its shader draws it around both.
class FootShadow : public ShadowBase {
public:
    void setAlpha(float alpha) override;
    void created() override;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Transform> footTrans1_, footTrans2_; // right, left
    float footOfs_ = -0.037f, curvePrm_ = -1;
};

// Below her hip, just above the ground.
class HipShadow : public ShadowBase {
public:
    void setAlpha(float alpha) override;
    void created() override;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Transform> bodyRoot_, hipTrans_;
    float offsetY_ = 0.001f, mulAlpha_ = 70 / 255.f;
};

}
