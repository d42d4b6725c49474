/*
 * Compares the engine's skinned mesh renderer with OGRE's software skinning on the same figure.
 * Both sides build their vertices, shares and bones from placeOf and shareOf, so they work on
 * equal numbers. Each has a frame() that poses the whole figure once.
 */
#include "benches/Bench.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/drawing/Renderer.h"
#include <OgreMatrix4.h>
#include <OgreOptimisedUtil.h>
#include <cmath>

using namespace engine;

// A figure at home: 11,000 vertices that move with two of 40 bones each.
static constexpr int vertices = 11000, bones = 40;

// Points on a circle of radius 1 that rise from 0 to just below 1 over all the vertices. Number 0
// lies at {0, 0, 1}.
static Vector3 placeOf(int i) { return {std::sin(float(i)), float(i) / vertices, std::cos(float(i))}; }
// The first bone's share runs through 0.5, 0.6, 0.7, 0.8 and 0.9; number 7 gets 0.7. The second
// bone takes the rest, so the shares add up to 1.
static float shareOf(int i) { return 0.5f + float(i % 5) * 0.1f; }

namespace {

struct Ours {
    // Declared first, so that it is there before the figure is created and goes last.
    World world;
    Ref<Mesh> mesh = new Mesh;
    SkinnedMeshRenderer* renderer = Object::create("figure")->add<SkinnedMeshRenderer>();

    Ours() {
        std::vector<Vector3> positions;
        for (int i = 0; i < vertices; ++i) {
            positions.push_back(placeOf(i));
            // The second bone wraps around: vertex 39 hangs on bones 39 and 0.
            mesh->boneWeights.push_back({{i % bones, (i + 1) % bones, 0, 0}, {shareOf(i), 1 - shareOf(i), 0, 0}});
        }
        mesh->setPositions(positions);
        // The positions serve as normals too. They aren't of length 1, but that doesn't change the
        // work.
        mesh->setNormals(positions);
        std::vector<Ref<Transform>> nodes;
        for (int i = 0; i < bones; ++i) {
            Transform* node = Object::create("bone", renderer->transform())->transform();
            node->setLocal(placeOf(i), Quaternion::euler(float(i), 20, 0), Vector3::one());
            nodes.emplace_back(node);
        }
        mesh->bindPoses.resize(bones);
        renderer->setSharedMesh(mesh);
        renderer->setBones(nodes);
        renderer->setLocalBounds({{}, {3, 3, 3}});
    }
    void frame() { // what stands still isn't posed anew
        renderer->transform()->translate({0.01f, 0, 0});
        renderer->prepare();
    }
};

struct Theirs {
    std::vector<float> places, normals, movedPlaces, movedNormals, weights;
    std::vector<unsigned char> indices;
    std::vector<Ogre::Affine3> matrices;
    std::vector<const Ogre::Affine3*> pointers;

    Theirs() : movedPlaces(vertices * 3), movedNormals(vertices * 3) {
        for (int i = 0; i < vertices; ++i) {
            const Vector3 at = placeOf(i);
            places.insert(places.end(), {at.x, at.y, at.z});
            weights.insert(weights.end(), {shareOf(i), 1 - shareOf(i), 0, 0});
            // Four indices for each vertex, the last two with a share of 0. With 40 bones they fit
            // into a byte.
            for (int bone : {i, i + 1, 0, 0}) indices.push_back(static_cast<unsigned char>(bone % bones));
        }
        normals = places;
        for (int i = 0; i < bones; ++i) {
            const Vector3 at = placeOf(i);
            const Quaternion turn = Quaternion::euler(float(i), 20, 0);
            matrices.emplace_back(Ogre::Vector3(at.x, at.y, at.z), Ogre::Quaternion(turn.w, turn.x, turn.y, turn.z));
        }
        // Only once all matrices are in place: a vector that grows moves its elements, and earlier
        // pointers would dangle.
        for (const Ogre::Affine3& matrix : matrices) pointers.push_back(&matrix);
    }
    void frame() {
        constexpr size_t three = 3 * sizeof(float);
        // The strides are in bytes: 12 for places and normals, 16 for the four shares, 4 for the
        // four indices. The last 4 is the number of shares for each vertex.
        Ogre::OptimisedUtil::getImplementation()->softwareVertexSkinning(
            places.data(), movedPlaces.data(), normals.data(), movedNormals.data(), weights.data(), indices.data(),
            pointers.data(), three, three, three, three, 4 * sizeof(float), 4, 4, vertices);
        bench::keep(movedPlaces);
    }
};

}

BENCH(skin) {
    Ours ours;
    Theirs theirs;
    bench::compare("skin", [&] { ours.frame(); }, {{"OGRE", [&] { theirs.frame(); }}});
}
