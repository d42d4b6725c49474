/*
 * Two image widgets that can let taps through. They share the flag's meaning but not the test: the
 * plain image still asks its base where it was hit, while the raw one goes by the flag alone.
 */
#pragma once
#include "engine/widgets/Image.h"

namespace UI {

// The game's images: taps go through them to what lies below, unless they are told otherwise.
class UIImageEx : public engine::Image {
public:
    bool ForceCutoffRaycast() const { return forceCutoffRaycast_; }
    void setForceCutoffRaycast(bool cutoff) { forceCutoffRaycast_ = cutoff; }

    bool isHit(engine::Vector2 screen, const engine::Camera* camera) const override;
    void enabled() override;
    void fields(engine::Fields& f) override;

private:
    bool forceCutoffRaycast_ = true, isMaskable_ = true;
};

class UIRawImageEx : public engine::RawImage {
public:
    bool ForceCutoffRaycast() const { return forceCutoffRaycast_; }
    void setForceCutoffRaycast(bool cutoff) { forceCutoffRaycast_ = cutoff; }

    // With the flag off this is true for every point, inside the picture or not.
    bool isHit(engine::Vector2, const engine::Camera*) const override { return !forceCutoffRaycast_; }
    void fields(engine::Fields& f) override;

private:
    bool forceCutoffRaycast_ = true;
};

}
