#pragma once
#include "engine/widgets/Graphic.h"

namespace Core::UI {

// An outline of even thickness around the graphic beside it, made of copies in a circle, and a shadow if wanted.
class OutlineEx : public engine::MeshEffect {
public:
    static constexpr int MostCopies = 10;

    void setOutlineWidth(float width) { ApplyVal(outlineW_, width); }
    void setOutlineColor(engine::Colour colour) { ApplyVal(outlineCol_, colour); }
    void setOutlineNum(int count);
    void setWithShadow(bool on) { ApplyVal(withShadow_, on); }
    void setShadowColor(engine::Colour colour) { ApplyVal(shadowCol_, colour); }
    void setShadowPos(engine::Vector2 offset) { ApplyVal(shadowPos_, offset); }
    engine::Colour OutlineColor() const { return outlineCol_; }
    float OutlineWidth() const { return outlineW_; }

    void changeMesh(std::vector<engine::UiVertex>& triangles) override;
    void created() override;
    void fields(engine::Fields& f) override;

private:
    template <class T>
    void ApplyVal(T& target, const T& value) {
        if (target == value) return;
        target = value;
        if (engine::Graphic* changed = graphic()) changed->markVertices();
    }

    engine::Colour outlineCol_{0, 0, 0, 0.5f};
    float outlineW_ = 1;
    int outlineNum_ = 4;
    bool multSrcAlpha_ = true, withShadow_ = false; // the copies are as transparent as their source
    engine::Colour shadowCol_{0, 0, 0, 0.5f};
    engine::Vector2 shadowPos_{1, -1};
};

}
