#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/Routine.h"

namespace Common::UniversalFader {
class UniversalFadeCtrl;
}
namespace UI {
class UIRawImageEx;
}
namespace engine {
class Mesh;
class Texture;
}

// Pictures that scripts show: a row of "scenario_image", through a fade's control.
namespace Scenario::ImageIllust {

class Base : public ComponentEx {
public:
    enum class AdjustType { Scale, VSync, HSync }; // what `scale` is: the shorter side, the height, the width

    virtual engine::Stream<engine::Unit> setup(base::Hash id, float scale, AdjustType adjustType) = 0;
    engine::Routine fade(float src, float des, float sec); // 0 shows it
    void fields(engine::Fields& f) override;

protected:
    engine::Stream<engine::Unit> load(base::Hash id, std::function<void()> loaded);
    Common::UniversalFader::UniversalFadeCtrl& control() const;

private:
    engine::Ref<Common::UniversalFader::UniversalFadeCtrl> ufadeCtrl_;
};

// On a canvas, as large as the picture itself.
class ImageViewer : public Base {
public:
    engine::Stream<engine::Unit> setup(base::Hash id, float scale, AdjustType adjustType) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UIRawImageEx> image_;
};

// In the world, lying flat.
class MeshViewer : public Base {
public:
    engine::Stream<engine::Unit> setup(base::Hash id, float scale, AdjustType adjustType) override;
    void updateMesh(const engine::Texture& texture, float scale, AdjustType adjustType);
    static engine::Vector2 sizeOf(engine::Vector2 texture, float scale, AdjustType adjustType);

private:
    engine::Ref<engine::Mesh> mesh_;
};

}
