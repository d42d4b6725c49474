/*
 * Keeps two kinds of ground shadow under a moving body. On creation each looks up its bones below
 * its parent, takes its material and sends it the alpha kept so far; from then on eachLateUpdate
 * moves the shadow after the bones. The shadow must therefore hang on the body before `created`
 * runs, as the bones are not looked for again.
 */
#include "avatar/ShadowBase.h"

COMPONENT(Common::Avatar::FootShadow)
COMPONENT(Common::Avatar::HipShadow)

namespace Common::Avatar {

using engine::Vector3;

void ShadowBase::fields(engine::Fields& f) { f("renderer_", renderer_); }

// --- around the feet

void FootShadow::fields(engine::Fields& f) {
    ShadowBase::fields(f);
    f("footOfs_", footOfs_);
    f("curvePrm_", curvePrm_);
}
void FootShadow::created() {
    if (const engine::Transform* body = transform()->parent())
        body->object()->visit(false, [this](engine::Object& node) {
            // The first node of each name wins, and the visit can end once both feet are found.
            if (!footTrans1_ && node.name() == "Leg_R_3_foot") footTrans1_ = node.transform();
            if (!footTrans2_ && node.name() == "Leg_L_3_foot") footTrans2_ = node.transform();
            return footTrans1_ && footTrans2_;
        });
    mat_ = ownMaterial();
    setAlpha(alpha_);
}
// An alpha given before there is a material is kept in alpha_, and `created` applies it.
void FootShadow::setAlpha(float alpha) {
    alpha_ = alpha;
    if (mat_) mat_->setNumber("_Alpha", alpha);
}
void FootShadow::eachLateUpdate() {
    if (!mat_) return;
    const Vector3 size = transform()->scale();
    // The mean of the three axes stands for the size. At scale 2 the default offset of -0.037
    // becomes -0.074 along the foot's up axis. It is divided by below, so it must not be 0.
    const float scale = (size.x + size.y + size.z) / 3;
    const auto below = [&](const engine::Transform* foot) {
        return foot ? foot->position() + foot->up() * (footOfs_ * scale) : Vector3();
    };
    const Vector3 right = below(footTrans1_), left = below(footTrans2_);
    const engine::Transform* parent = transform()->parent();
    const auto here = [&](Vector3 point) { return parent ? parent->pointToLocal(point) : point; };
    // The middle is taken in the parent's space because it becomes a local position; the height
    // stays as it was. The shader gets the feet as they were before that conversion.
    const Vector3 middle = (here(right) + here(left)) / 2;
    transform()->setLocalPosition({middle.x, transform()->localPosition().y, middle.z});
    // Divided twice, so by the square of the scale: -1 at scale 2 gives -0.25.
    mat_->setNumber("_CurvePrm", curvePrm_ / scale / scale);
    mat_->setVector("_FootPos1", {right.x, right.y, right.z, 0});
    mat_->setVector("_FootPos2", {left.x, left.y, left.z, 0});
}

// --- below the hip

void HipShadow::fields(engine::Fields& f) {
    ShadowBase::fields(f);
    f("offsetY_", offsetY_);
    f("mulAlpha_", mulAlpha_);
}
void HipShadow::created() {
    bodyRoot_ = transform()->parent();
    if (engine::Object* hip = bodyRoot_ ? bodyRoot_->object()->findDeep("Body_1_hip") : nullptr)
        hipTrans_ = hip->transform();
    mat_ = ownMaterial();
    setAlpha(alpha_);
}
void HipShadow::setAlpha(float alpha) {
    alpha_ = alpha;
    // With the default factor of 70 / 255, full alpha gives about 0.27 and half alpha about 0.14.
    if (mat_) mat_->setColour({255, 255, 255, mulAlpha_ * alpha}); // its shader takes the alpha only
}
void HipShadow::eachLateUpdate() {
    if (!hipTrans_ || !bodyRoot_) return;
    const Vector3 hip = hipTrans_->position();
    // Only x and z follow the hip. The height comes from the body's root, so a hip that rises or
    // sinks in a motion doesn't lift the shadow.
    transform()->setPosition({hip.x, bodyRoot_->position().y + offsetY_, hip.z});
}

}
