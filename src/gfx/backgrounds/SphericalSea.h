#pragma once
#include "gfx/backgrounds/MeshBuilderBase.h"

namespace Common::Fx::Water {

// The top side of a cube, cut into four again and again and blown up to a sphere whose highest point is the origin.
class MeshBuilderSphericalSea : public SpaceBox::MeshBuilderBase {
public:
    void rebuild(int divCnt, engine::Material* mat);

private:
    struct Line {
        int v0, v1;
        int cv = -1, cl0 = -1, cl1 = -1; // its middle, and the halves from v0 to there and from there to v1
    };
    struct Face {
        std::array<int, 4> v, l;
    };
    int addVert(engine::Vector3 way, engine::Vector4 uv);
    int addLine(int from, int to);
    void subdivide(int line);
    int getCL(int line, int side) const;
    void subdivide(Face face, std::vector<Face>& into);

    std::vector<Line> lines_;
};

// A sea that bends away on all sides. Its waves are its material's.
class SphericalSea : public BuiltBackground {
public:
    void rebuild() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Material> mat_;
    int divCnt_ = 1;
    MeshBuilderSphericalSea meshBldrSea_;
};

}
