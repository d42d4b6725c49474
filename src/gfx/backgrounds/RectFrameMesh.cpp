/*
 * Builds a flat frame from four outer and four inner corners, each inner one following its outer
 * one by four places. Later calls refill the same mesh.
 */
#include "gfx/backgrounds/RectFrameMesh.h"
#include "engine/drawing/Renderer.h"

COMPONENT(Sub::Mesh::RectFrameMesh)

namespace Sub::Mesh {

using engine::Vector2;
using engine::Vector3;

void RectFrameMesh::setup(Vector2 size, float lineWidth, float uvAspectRate) {
    if (!mesh_) object()->getOrAdd<engine::MeshFilter>()->setSharedMesh(mesh_ = new engine::Mesh("frame"));
    const float x = size.x / 2, y = size.y / 2, l = lineWidth, a = uvAspectRate, length = size.x / lineWidth * a;
    const Vector3 vertices[] = {{-x, -y},         {x, -y},         {x, y},         {-x, y},
                                {-x + l, -y + l}, {x - l, -y + l}, {x - l, y - l}, {-x + l, y - l}};
    // The first coordinate swings between 0 and length around the frame, so neighbouring sides can
    // share a corner. With size.x 100, lineWidth 5 and uvAspectRate 0.5, length is 10 and the
    // inner corners lie at 0.5 and 9.5.
    const Vector2 uvs[] = {{0, 0}, {length, 0}, {0, 0}, {length, 0}, {a, a}, {length - a, a}, {a, a}, {length - a, a}};
    const std::vector<engine::Colour> colours(8, engine::Colour::white());
    std::vector<int> triangles;
    for (int side = 0; side < 4; side++) {
        // The last side leads back to corner 0.
        const int next = (side + 1) % 4;
        triangles.insert(triangles.end(), {side, side + 4, next, next, side + 4, next + 4});
    }
    mesh_->clear();
    mesh_->setPositions(vertices);
    mesh_->setUv(std::span<const Vector2>(uvs));
    mesh_->setColours(std::span<const engine::Colour>(colours));
    mesh_->setTriangles(triangles);
}

}
