/*
 * Builds the box as five parts of one mesh: two pairs of walls, a lid, a shallow floor and the
 * far-out bounds. Each builder first fills twelve shared source corners, then copies those its
 * face type needs, since a corner has other texture coordinates in each part. The root gives each
 * picture a new material and passes the finished builders on to be joined.
 */
#include "gfx/backgrounds/HalfSkyBox.h"

COMPONENT(Common::Fx::HalfSkyBox::Root)

namespace Common::Fx::HalfSkyBox {

void MeshBuilderBG::addVert(int srcVIdx, float texU, float texV) {
    vert_.push_back(srcVert_[srcVIdx]);
    uv_[0].push_back({texU, texV, 0, 0});
}

void MeshBuilderBG::addFace(int idxOfs0, int idxOfs1, int idxOfs2, int idxOfs3) {
    // Offsets are negative and count from the present end, so a face's corners must be added
    // before it: with 8 vertices, -4 means vertex 4.
    for (int back : {idxOfs0, idxOfs1, idxOfs2, idxOfs0, idxOfs2, idxOfs3}) idx_.push_back(VertNum() + back);
}

// Takes two corners on the horizon, then the two above them. With uvOfs 0.1 the plain wall runs
// from 0.4 at the horizon to 0 at its top, the mirrored one from 0.6 to 1.
void MeshBuilderBG::addSidePoly(std::array<int, 4> corners, bool isMirror, float uvOfs) {
    const float horizon = isMirror ? 0.5f + uvOfs : 0.5f - uvOfs, top = isMirror ? 1 : 0;
    addVert(corners[0], 0, horizon);
    addVert(corners[1], 1, horizon);
    addVert(corners[2], 0, top);
    addVert(corners[3], 1, top);
    addFace(-4, -3, -1, -2);
}

void MeshBuilderBG::rebuild(engine::Material* mat, float holizonOfs, float uvOfs) {
    static constexpr engine::Vector2 Ring[4] = {{-1, 1}, {-1, -1}, {1, -1}, {1, 1}};
    static constexpr float Heights[3] = {1, 0, -0.05f};
    for (int i = 0; i < 12; i++) srcVert_[i] = {Ring[i % 4].x, holizonOfs + Heights[i / 4], Ring[i % 4].y};
    vert_.clear();
    uv_[0].clear();
    idx_.clear();
    mat_ = mat;

    switch (faceType_) {
    case FaceType::Up:
        addVert(3, 0, 0);
        addVert(0, 1, 0);
        addVert(1, 1, 1);
        addVert(2, 0, 1);
        addFace(-4, -3, -2, -1);
        break;
    case FaceType::Down:
        // A floor corner has the coordinates of the horizon corner above it, so the four strips
        // between the rings stretch the picture's edge.
        for (int ring : {4, 8}) {
            addVert(ring, 0, 1);
            addVert(ring + 1, 0, 0);
            addVert(ring + 2, 1, 0);
            addVert(ring + 3, 1, 1);
        }
        addFace(-1, -2, -3, -4);
        addFace(-8, -5, -1, -4);
        addFace(-6, -7, -3, -2);
        addFace(-5, -6, -2, -1);
        addFace(-7, -8, -4, -3);
        break;
    case FaceType::FrontBack:
        addSidePoly({7, 4, 3, 0}, false, uvOfs);
        addSidePoly({5, 6, 1, 2}, true, uvOfs);
        break;
    case FaceType::LeftRight:
        addSidePoly({7, 6, 3, 2}, false, uvOfs);
        addSidePoly({5, 4, 1, 0}, true, uvOfs);
        break;
    }
}

void Root::rebuild() {
    // In the order of the face types in meshBldrBG_.
    engine::Texture* textures[] = {texFB_, texLR_, texU_, texD_};
    for (int face = 0; face < 4; face++) {
        engine::Ref<engine::Material> material = new engine::Material(shader_);
        material->setMainTexture(textures[face]);
        material->setQueue(renderQueue_);
        meshBldrBG_[face].rebuild(material, holizonOfs_, uvOfs_);
    }
    show({&meshBldrBG_[0], &meshBldrBG_[1], &meshBldrBG_[2], &meshBldrBG_[3], &meshBldrExBounds_});
}

void Root::fields(engine::Fields& f) {
    f("shader_", shader_);
    f("texFB_", texFB_);
    f("texLR_", texLR_);
    f("texU_", texU_);
    f("texD_", texD_);
    f("holizonOfs_", holizonOfs_);
    f("uvOfs_", uvOfs_);
    f("renderQueue_", renderQueue_);
}

}
