/*
 * Grows a curved sea from one square by cutting each face into four, then moves it down so that
 * its top lies at the origin. Lines are shared between faces and remember their middle and halves,
 * so neighbours meet in the same vertices. One cut gives 4 faces and 9 vertices, two give 16 and
 * 25. Until the end only the normals count the vertices, as the positions are copied from them
 * last.
 */
#include "gfx/backgrounds/SphericalSea.h"

COMPONENT(Common::Fx::Water::SphericalSea)

namespace Common::Fx::Water {

using engine::Vector3;

// While the sea grows, its vertices are directions. They are in `nml_`, where these stay.
int MeshBuilderSphericalSea::addVert(Vector3 way, engine::Vector4 uv) {
    nml_.push_back(way.normalized());
    uv_[0].push_back(uv);
    return int(nml_.size()) - 1;
}

int MeshBuilderSphericalSea::addLine(int from, int to) {
    lines_.push_back({from, to});
    return int(lines_.size()) - 1;
}

void MeshBuilderSphericalSea::subdivide(int index) {
    // A copy, because addLine may move the array; the result is therefore written back by index.
    const auto [v0, v1, cv, cl0, cl1] = lines_[size_t(index)];
    if (cv >= 0) return; // the face on its other side was first
    const int middle = addVert(nml_[size_t(v0)] + nml_[size_t(v1)], (uv_[0][size_t(v0)] + uv_[0][size_t(v1)]) * 0.5f);
    const int first = addLine(v0, middle), second = addLine(middle, v1);
    lines_[size_t(index)] = {v0, v1, middle, first, second};
}

int MeshBuilderSphericalSea::getCL(int line, int side) const {
    const Line& from = lines_[size_t(line)];
    return side == from.v0 ? from.cl0 : from.cl1;
}

void MeshBuilderSphericalSea::subdivide(Face face, std::vector<Face>& into) {
    Vector3 way;
    engine::Vector4 uv;
    for (int corner : face.v) {
        way += nml_[size_t(corner)];
        uv = uv + uv_[0][size_t(corner)];
    }
    // All four sides need their middles before the loops below read them.
    for (int line : face.l) subdivide(line);
    const int centre = addVert(way, uv / 4);
    std::array<int, 4> middle, inner;
    for (size_t k = 0; k < 4; k++) {
        middle[k] = lines_[size_t(face.l[k])].cv;
        inner[k] = addLine(middle[k], centre);
    }
    for (size_t k = 0; k < 4; k++) {
        const size_t before = (k + 3) % 4;
        // Goes around from the corner by the middle of its side, the centre and the middle of the
        // side before. The lines follow in the same order, each starting at the vertex of its
        // place.
        into.push_back({{face.v[k], middle[k], centre, middle[before]},
                        {getCL(face.l[k], face.v[k]), inner[k], inner[before], getCL(face.l[before], face.v[k])}});
    }
}

void MeshBuilderSphericalSea::rebuild(int divCnt, engine::Material* mat) {
    nml_.clear();
    uv_[0].clear();
    lines_.clear();
    idx_.clear();
    mat_ = mat;
    addVert({1, 1, 1}, {1, 1, 0, 0});
    addVert({1, 1, -1}, {1, 0, 0, 0});
    addVert({-1, 1, -1}, {0, 0, 0, 0});
    addVert({-1, 1, 1}, {0, 1, 0, 0});
    // Line k leads from corner k to the next, as the faces expect.
    for (int k = 0; k < 4; k++) addLine(k, (k + 1) % 4);
    std::vector<Face> faces{{{0, 1, 2, 3}, {0, 1, 2, 3}}};
    for (int i = 0; i < divCnt; i++) {
        std::vector<Face> finer;
        for (const Face& face : faces) subdivide(face, finer);
        faces = std::move(finer);
    }

    // Only the finest faces are drawn, each cut from corner 1 to corner 3.
    for (const Face& face : faces)
        for (size_t corner : {0, 1, 3, 1, 2, 3}) idx_.push_back(face.v[corner]);
    vert_ = nml_;
    // The normals stay directions from the sphere's centre, which now lies at -1.
    for (Vector3& at : vert_) at -= Vector3::up();
}

void SphericalSea::rebuild() {
    meshBldrSea_.rebuild(divCnt_, mat_);
    show({&meshBldrSea_});
}

void SphericalSea::fields(engine::Fields& f) {
    f("mat_", mat_);
    f("divCnt_", divCnt_);
}

}
