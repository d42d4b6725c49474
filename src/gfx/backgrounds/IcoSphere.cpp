/*
 * Makes a unit sphere by cutting an icosahedron's triangles into four, one level after the other.
 * Each step first halves the lines and then builds the triangles from those halves, so that
 * neighbours share their middle vertices. It also writes links to the new level into the old one.
 * Level 0 has 12 vertices, 30 lines and 20 triangles; level 1 has 42, 120 and 80.
 */
#include "gfx/backgrounds/IcoSphere.h"
#include <cmath>

namespace Common::Fx {

using PMath::Double3;

namespace {

Double3 onSphere(Double3 p) {
    const double length = std::sqrt(p.x * p.x + p.y * p.y + p.z * p.z);
    return {p.x / length, p.y / length, p.z / length};
}

// Four rings of three around z.
constexpr Double3 Corners[12] = {{1, 1.73205080757, -2.61803398875},
                                 {-2, 0, -2.61803398875},
                                 {1, -1.73205080757, -2.61803398875},
                                 {-1.61803398875, -2.80251707689, -0.61803398875},
                                 {3.2360679775, 0, -0.61803398875},
                                 {-1.61803398875, 2.80251707689, -0.61803398875},
                                 {1.61803398875, 2.80251707689, 0.61803398875},
                                 {-3.2360679775, 0, 0.61803398875},
                                 {1.61803398875, -2.80251707689, 0.61803398875},
                                 {-1, -1.73205080757, 2.61803398875},
                                 {2, 0, 2.61803398875},
                                 {-1, 1.73205080757, 2.61803398875}};

constexpr int Lines[30][2] = {{0, 4},  {9, 10}, {0, 2}, {9, 8}, {0, 1}, {9, 3}, {0, 5}, {9, 7},  {0, 6},  {9, 11},
                              {4, 2},  {10, 8}, {2, 1}, {8, 3}, {1, 5}, {3, 7}, {5, 6}, {7, 11}, {6, 4},  {11, 10},
                              {4, 10}, {4, 8},  {2, 8}, {2, 3}, {1, 3}, {1, 7}, {5, 7}, {5, 11}, {6, 11}, {6, 10}};

constexpr int Triangles[20][6] = { // corners, then lines
    {0, 6, 4, 8, 18, 0},    {0, 4, 2, 0, 10, 2},   {0, 2, 1, 2, 12, 4},    {0, 1, 5, 4, 14, 6},
    {0, 5, 6, 6, 16, 8},    {9, 10, 11, 1, 19, 9}, {9, 8, 10, 3, 11, 1},   {9, 3, 8, 5, 13, 3},
    {9, 7, 3, 7, 15, 5},    {9, 11, 7, 9, 17, 7},  {10, 4, 6, 20, 18, 29}, {8, 2, 4, 22, 10, 21},
    {3, 1, 2, 24, 12, 23},  {7, 5, 1, 26, 14, 25}, {11, 6, 5, 28, 16, 27}, {11, 10, 6, 19, 29, 28},
    {10, 8, 4, 11, 21, 20}, {8, 3, 2, 13, 23, 22}, {3, 7, 1, 15, 25, 24},  {7, 11, 5, 17, 27, 26}};

}

void IcoSphere::rebuild(int div) {
    divPacks_.assign(1, {});
    // This reference points into divPacks_, so it must not be used after the loop below has pushed
    // another level.
    DivPack& first = divPacks_[0];
    for (const Double3& corner : Corners) first.vert.push_back(onSphere(corner));
    for (const auto& [v0, v1] : Lines) first.line.push_back({v0, v1});
    for (const auto& t : Triangles) first.tri.push_back({{t[0], t[1], t[2]}, {t[3], t[4], t[5]}});
    for (int level = 0; level < div; level++) {
        // The new level is finished before it is pushed, because the push may move the level that
        // subdivide reads and writes.
        DivPack next = subdivide(divPacks_.back());
        divPacks_.push_back(std::move(next));
    }
}

IcoSphere::DivPack IcoSphere::subdivide(DivPack& source) {
    // The old vertices are copied to the front, so their indices hold in both levels.
    DivPack next{source.level + 1, source.vert, {}, {}};
    next.line.reserve(2 * source.line.size() + 3 * source.tri.size());
    next.tri.reserve(4 * source.tri.size());
    const auto addLine = [&](int from, int to) {
        next.line.push_back({from, to});
        return int(next.line.size()) - 1;
    };

    // This loop has to come first: the triangles below read the middles and halves that it stores.
    for (Line& line : source.line) {
        const Double3 a = next.vert[size_t(line.v0)], b = next.vert[size_t(line.v1)];
        line.v0c1 = int(next.vert.size());
        // The sum will do instead of the average, as onSphere takes out the length.
        next.vert.push_back(onSphere({a.x + b.x, a.y + b.y, a.z + b.z}));
        line.inner0 = addLine(line.v0, line.v0c1);
        line.inner1 = addLine(line.v0c1, line.v1);
    }
    for (size_t t = 0; t < source.tri.size(); t++) {
        Tri& tri = source.tri[t];
        const auto side = [&](int i) -> const Line& { return source.line[size_t(tri.l[size_t(i % 3)])]; };
        const int middle[3] = {side(0).v0c1, side(1).v0c1, side(2).v0c1};
        // inner[i] cuts off corner i: it leads from the middle of the side before it to the middle
        // of side i.
        const int inner[3] = {addLine(middle[2], middle[0]), addLine(middle[0], middle[1]),
                              addLine(middle[1], middle[2])};
        for (int i = 0; i < 3; i++) { // at each corner
            const int corner = tri.v[size_t(i)], before = (i + 2) % 3;
            // getInner picks the half that touches the corner, whichever way the line is stored.
            next.tri.push_back({{corner, middle[i], middle[before]},
                                {side(i).getInner(corner), inner[i], side(before).getInner(corner)}});
        }
        // Its first side joins middles 0 and 1 and so is the line that cuts off corner 1; hence
        // the shifted order.
        next.tri.push_back({{middle[0], middle[1], middle[2]}, {inner[1], inner[2], inner[0]}});
        for (int i = 0; i < 4; i++) {
            // Triangle t gets children 4t to 4t + 3, with the middle one last: triangle 5 has 20
            // to 23.
            tri.child[size_t(i)] = int(next.tri.size()) - 4 + i;
            next.tri[next.tri.size() - 4 + size_t(i)].parent = int(t);
        }
    }
    return next;
}

}
