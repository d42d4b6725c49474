/*
 * Makes a sky from a sphere of cube sides and a set of star squares, and joins both with the
 * far-out bounds into one mesh. The sphere is a grid for each side, pushed out to length 1, with a
 * second set of coordinates from longitude and latitude around a tilted axis. The stars get random
 * directions, sizes, speeds and pictures at each rebuild; their squares have no extent until the
 * shader spreads them.
 */
#include "gfx/backgrounds/SpaceBox.h"
#include "engine/Random.h"
#include "math/Statics.h"
#include <cmath>

COMPONENT(Common::Fx::SpaceBox::Root)

namespace Common::Fx::SpaceBox {

using engine::Random;
using engine::Vector3;
using engine::Vector4;

namespace {

constexpr float Pi = 3.1415927f;

struct Face {
    Vector3 forward, right, up;
};
constexpr Face Faces[6] = {{{0, 1, 0}, {1, 0, 0}, {0, 0, -1}},   {{0, -1, 0}, {1, 0, 0}, {0, 0, 1}},
                           {{-1, 0, 0}, {0, 0, -1}, {0, -1, 0}}, {{0, 0, -1}, {1, 0, 0}, {0, -1, 0}},
                           {{1, 0, 0}, {0, 0, 1}, {0, -1, 0}},   {{0, 0, 1}, {-1, 0, 0}, {0, -1, 0}}};

struct Polar {
    float longitude, latitude;
};
// Around an axis through the corner (1, 1, 1).
Polar tilted(Vector3 way) {
    static const Vector3 x = Vector3{1, -1, 0}.normalized(), y = Vector3::one().normalized(), z = cross(x, y);
    const Vector3 p{dot(way, x), dot(way, y), dot(way, z)};
    return {p.x * p.x + p.z * p.z < 1e-5f ? 0 : std::atan2(p.z, p.x), p.y > 0.9999f    ? 1.5707964f
                                                                      : p.y < -0.9999f ? -1.5707964f
                                                                                       : std::asin(p.y)};
}

}

// Needs div of at least 1 and faceNum of at most 6. Room is made for six sides in any case: with
// fewer, the other indices stay 0 and give triangles without area. For div 6 that is 294 vertices
// and 1296 indices.
void MeshBuilderBG::rebuild(int div, int faceNum, engine::Material* mat) {
    const auto turn = [](float angle) { return PMath::Statics::normalizeRadian(angle); };
    const int n = div + 1;
    const size_t vertices = size_t(6 * n * n);
    vert_.assign(vertices, {});
    nml_.assign(vertices, {});
    uv_[0].assign(vertices, {});
    uv_[1].assign(vertices, {});
    idx_.assign(size_t(36 * div * div), 0);
    mat_ = mat;

    for (int f = 0; f < faceNum; f++) {
        const Face& face = Faces[f];
        const Polar centre = tilted(face.forward);
        const float longitude = turn(centre.longitude), latitude = turn(centre.latitude);
        for (int j = 0; j < n; j++) {
            for (int i = 0; i < n; i++) {
                const float u = float(i) / float(div), v = float(j) / float(div);
                // The tangent makes the steps even in angle, not in length on the cube: u = 0
                // gives -1, the side's edge, u = 0.25 gives -0.414 and u = 0.5 its middle.
                const Vector3 at = (face.forward + face.right * std::tan((2 * u - 1) * Pi * 0.25f) +
                                    face.up * std::tan((2 * v - 1) * Pi * 0.25f))
                                       .normalized();
                const Polar way = tilted(at);
                const size_t vertex = size_t(f * n * n + j * n + i);
                vert_[vertex] = at;
                nml_[vertex] = at.normalized();
                uv_[0][vertex] = {u, v, 0, 0};
                // Each vertex is placed by its turn from the side's centre, so longitudes don't
                // jump within a side. With a centre at 170° and a vertex at -170°, the difference
                // becomes 20° and the vertex gets 190°.
                uv_[1][vertex] = {(longitude + turn(way.longitude - longitude)) / Pi,
                                  (latitude + turn(way.latitude - latitude)) / Pi + 0.5f, 0, 0};
            }
        }
        // Comes after all vertices of the side, because a cell also needs those of the next row.
        for (int j = 0; j < div; j++) {
            for (int i = 0; i < div; i++) {
                const int c00 = f * n * n + j * n + i, c10 = c00 + 1, c01 = c00 + n, c11 = c01 + 1;
                const auto apart = [&](int a, int b) { return (vert_[size_t(a)] - vert_[size_t(b)]).lengthSquared(); };
                // Cuts the cell along its shorter diagonal; if both are equal, along the one from
                // c00 to c11. Both ways keep the same winding.
                const std::array<int, 6> cell = apart(c01, c10) < apart(c00, c11)
                                                    ? std::array{c00, c01, c10, c10, c01, c11}
                                                    : std::array{c00, c01, c11, c10, c00, c11};
                std::ranges::copy(cell, idx_.begin() + 6 * (f * div * div + j * div + i));
            }
        }
    }
}

void MeshBuilderPtcl::rebuild(int amount, float r, float spd, engine::Material* mat) {
    static constexpr Vector4 Corners[4] = {{-0.5f, 0.5f}, {0.5f, 0.5f}, {-0.5f, -0.5f}, {0.5f, -0.5f}};
    vert_.clear();
    nml_.clear();
    uv_[0].clear();
    uv_[1].clear();
    idx_.clear();
    mat_ = mat;
    for (int star = 0; star < amount; star++) {
        // An even spread of the cosine spreads the stars evenly over the sphere. A value of 0.25
        // gives 60°, and a quarter of the sphere lies within 60° of its pole.
        const float height = std::acos(1 - 2 * Random::value());
        const float around = 2 * Pi * Random::value();
        const float size = engine::lerp(0.1f * r, r, Random::value());
        const float firstSpeed = engine::lerp(0.4f * spd, spd, Random::value());
        const float secondSpeed = engine::lerp(0.4f * spd, spd, Random::value());
        const int column = Random::range(0, 4); // of a picture with 4 × 4 stars
        const int row = Random::range(0, 4);
        for (int corner = 0; corner < 4; corner++) {
            vert_.push_back(
                {std::cos(height), std::sin(height) * std::sin(around), std::sin(height) * std::cos(around)});
            nml_.push_back({size, firstSpeed, secondSpeed});
            uv_[0].push_back(Corners[corner]);
            // Corners 0 and 1 take the upper edge of the star's picture. For column 2 and row 1,
            // corner 0 gets (0.5, 0.5) and corner 3 gets (0.75, 0.25).
            uv_[1].push_back({float(column + corner % 2) / 4, float(row + 1 - corner / 2) / 4, 0, 0});
        }
        for (int corner : {0, 2, 1, 1, 2, 3}) idx_.push_back(4 * star + corner);
    }
}

void Root::rebuild() {
    meshBldrBG_.rebuild(bgDiv_, bgFaceNum_, matBack_);
    meshBldrPtcl_.rebuild(amount_, r_, spd_, matStars_);
    show({&meshBldrBG_, &meshBldrPtcl_, &meshBldrExBounds_});
}

void Root::fields(engine::Fields& f) {
    f("matBack_", matBack_);
    f("matStars_", matStars_);
    f("bgDiv_", bgDiv_);
    f("bgFaceNum_", bgFaceNum_);
    f("amount_", amount_);
    f("r_", r_);
    f("spd_", spd_);
}

}
