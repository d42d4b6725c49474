#pragma once
#include "gfx/backgrounds/MeshBuilderBase.h"
#include <functional>

namespace Common::Fx {

// A part of a sphere between two heights, seen from inside. An end that reaches its pole closes in a single vertex.
class SphereSection : public SpaceBox::MeshBuilderBase {
public:
    bool IsTopMerged() const { return maxPhi_ >= 1.5707f; }
    bool IsBottomMerged() const { return minPhi_ <= -1.5707f; }
    int getVertIdx(int thetaIdx, int phiIdx) const; // the poles come first, then column after column

protected:
    struct Point {
        int column, row;
        float theta, phi;
    };
    // `seam`: the last column has vertices of its own, else it shares those of the first.
    void build(int divThetaCnt, int divPhiCnt, float minPhi, float maxPhi, bool seam,
               const std::function<engine::Vector2(const Point&)>& uv);

private:
    int divThetaCnt_ = 1, divPhiCnt_ = 1;
    float minPhi_ = 0, maxPhi_ = 0;
    bool seam_ = false;
};

}
