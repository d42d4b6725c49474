#pragma once
#include "math/Vectors.h"
#include <array>
#include <vector>

namespace Common::Fx {

// A sphere of triangles: an icosahedron whose triangles are cut into four, again and again. It keeps every level. All
// links are places in the arrays of their own level, of the next (a line's middle and halves, a triangle's children) or
// of the one before (its parent).
class IcoSphere {
public:
    struct Line {
        int v0, v1;
        int v0c1 = -1, inner0 = -1, inner1 = -1; // its middle, and the halves from v0 to there and from there to v1
        int getInner(int side) const { return side == v0 ? inner0 : inner1; }
    };
    struct Tri {
        std::array<int, 3> v, l; // line i leads from corner i to the next, either way
        int parent = -1;
        std::array<int, 4> child{-1, -1, -1, -1};
    };
    struct DivPack {
        int level = 0;
        std::vector<PMath::Double3> vert; // those of the level before come first; all have the length 1
        std::vector<Line> line;
        std::vector<Tri> tri; // their fronts look outward
    };

    explicit IcoSphere(int div) { rebuild(div); }
    void rebuild(int div);
    const DivPack& Body() const { return divPacks_.back(); } // the finest one
    const std::vector<DivPack>& divPacks() const { return divPacks_; }

private:
    static DivPack subdivide(DivPack& source);
    std::vector<DivPack> divPacks_;
};

}
