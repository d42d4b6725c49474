/*
 * Lays a grid of columns and rows over a part of a sphere and takes the texture coordinates from
 * the caller's function. Both the vertices and the triangles find their places through getVertIdx,
 * which hides merged poles and the shared last column.
 */
#include "gfx/backgrounds/SphereSection.h"
#include <cmath>

namespace Common::Fx {

int SphereSection::getVertIdx(int thetaIdx, int phiIdx) const {
    const int bottom = IsBottomMerged(), top = IsTopMerged();
    if (bottom && phiIdx == 0) return 0;
    if (top && phiIdx == divPhiCnt_) return bottom;
    const int column = seam_ ? thetaIdx : thetaIdx % divThetaCnt_;
    // With both poles merged and divPhiCnt 4, a column has 3 vertices of its own: column 2, row 1
    // is at 3 * 2 + 1 + 1 = 8.
    return (divPhiCnt_ + 1 - top - bottom) * column + phiIdx + top;
}

void SphereSection::build(int divThetaCnt, int divPhiCnt, float minPhi, float maxPhi, bool seam,
                          const std::function<engine::Vector2(const Point&)>& uv) {
    // These must be set before the pole checks and getVertIdx, which read them.
    divThetaCnt_ = divThetaCnt;
    divPhiCnt_ = divPhiCnt;
    minPhi_ = minPhi;
    maxPhi_ = maxPhi;
    seam_ = seam;
    const int poles = IsTopMerged() + IsBottomMerged();
    vert_.assign(size_t((divThetaCnt + seam) * (divPhiCnt + 1 - poles) + poles), {});
    uv_[0].assign(vert_.size(), {});
    idx_.clear();

    for (int i = 0; i <= divThetaCnt; i++) {
        for (int j = 0; j <= divPhiCnt; j++) {
            const float theta = 6.2831855f * float(i) / float(divThetaCnt);
            const float phi = minPhi + (maxPhi - minPhi) * float(j) / float(divPhiCnt);
            const size_t vertex = size_t(getVertIdx(i, j));
            vert_[vertex] = {std::cos(theta) * std::cos(phi), std::sin(phi), std::sin(theta) * std::cos(phi)};
            const engine::Vector2 at = uv({i, j, theta, phi});
            // A shared vertex is written more than once and keeps the last coordinates: a pole
            // those of the last column, and without a seam the first column those of the last.
            uv_[0][vertex] = {at.x, at.y, 0, 0};
            if (i == divThetaCnt || j == divPhiCnt) continue;
            const int here = getVertIdx(i, j), next = getVertIdx(i + 1, j), above = getVertIdx(i, j + 1);
            // At a merged pole one of the two triangles has two equal corners and so no area.
            idx_.insert(idx_.end(), {here, next, above, next, getVertIdx(i + 1, j + 1), above});
        }
    }
}

}
