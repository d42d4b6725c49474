#pragma once
#include "gfx/backgrounds/MeshBuilderBase.h"

namespace Common::Fx::HalfSkyBox {

class MeshBuilderBG : public SpaceBox::MeshBuilderBase {
public:
    enum class FaceType { Up = 0, Down = 1, FrontBack = 2, LeftRight = 3 };
    explicit MeshBuilderBG(FaceType faceType) : faceType_(faceType) {}
    void rebuild(engine::Material* mat, float holizonOfs, float uvOfs);

private:
    void addVert(int srcVIdx, float texU, float texV);
    void addFace(int idxOfs0, int idxOfs1, int idxOfs2, int idxOfs3); // counted back from the end of the vertices
    void addSidePoly(std::array<int, 4> corners, bool isMirror, float uvOfs);

    FaceType faceType_;
    engine::Vector3 srcVert_[12]; // the top ring, the horizon, the floor
};

// The upper half of a box around the scene, and a thin floor below its horizon. Two walls that face each other share a
// picture, with their horizons in its middle.
class Root : public BuiltBackground {
public:
    void rebuild() override;
    void fields(engine::Fields& f) override;

private:
    using Builder = MeshBuilderBG;

    engine::Ref<engine::Shader> shader_;
    engine::Ref<engine::Texture> texFB_, texLR_, texU_, texD_;
    float holizonOfs_ = 0, uvOfs_ = 0;
    int renderQueue_ = 2001;

    Builder meshBldrBG_[4]{Builder(Builder::FaceType::FrontBack), Builder(Builder::FaceType::LeftRight),
                           Builder(Builder::FaceType::Up), Builder(Builder::FaceType::Down)};
    SpaceBox::MeshBuilderExBounds meshBldrExBounds_;
};

}
