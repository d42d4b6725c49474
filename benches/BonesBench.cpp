/*
 * Times a frame of skeletal animation through the engine against the bare matrix products that
 * such a frame needs. Figures builds the objects, one clip and one controller that all the
 * animators share, then steps them and multiplies world by bind matrices. Matrices does the same
 * two products per bone on plain arrays. Both walk the bones in rising order and take the
 * hierarchy from parentOf.
 */
#include "benches/Bench.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include <cmath>

using namespace engine;

// 60 figures of 60 bones run: a frame of their animation, up to the matrices that a skinned mesh is drawn with.
static constexpr int figures = 60, bones = 60;

namespace {

// Bone 0 has no parent and gives -1. Bone 7 hangs on 6, and 6 on 0, while 12 hangs on 1. A
// parent's number is always below that of its child, and the loops over bones rely on this: the
// parent's path, node or matrix is ready when the child asks for it.
int parentOf(int bone) { return bone % 6 == 0 ? bone / 6 - 1 : bone - 1; } // a spine with limbs of six

struct Figures {
    World world;
    std::vector<std::vector<Transform*>> nodes;
    std::vector<Matrix4> bind, skin;
    // Holds the controller, which belongs to no object of the world, so that the destructor can
    // destroy it.
    std::vector<Ref<Target>> kept;

    Figures() : bind(bones), skin(size_t(figures) * bones) {
        ClipData clip{.name = "run", .length = 1, .loop = true};
        std::vector<std::string> paths(bones);
        for (int i = 0; i < bones; ++i) {
            const std::string name = "bone" + std::to_string(i);
            paths[i] = parentOf(i) < 0 ? name : paths[parentOf(i)] + "/" + name;
            ClipTrack track{.path = paths[i], .field = "rotation"};
            std::vector<Curve::Key> keys[4];
            // There are 21 keys from time 0 to 1. Key 20 is a full turn of the sine after key 0,
            // so both hold nearly the same pose and the loop closes without a jump. Adding i
            // shifts the phase, so that the bones don't swing in step.
            for (int key = 0; key <= 20; ++key) {
                const float swing = std::sin(float(key * 2 * M_PI / 20 + i));
                const Quaternion turn = Quaternion::euler(20 * swing, 10 * swing, 5 * swing);
                // Each part of the quaternion becomes a curve of its own. Reading them by index
                // from x on needs the four floats to lie side by side in Quaternion.
                for (int part = 0; part < 4; ++part) keys[part].push_back({key / 20.f, (&turn.x)[part]});
            }
            for (auto& part : keys) track.parts.emplace_back(part);
            clip.tracks.push_back(std::move(track));
        }
        auto data = std::make_shared<ControllerData>();
        data->addClip(std::move(clip));
        data->layers = {{.name = "Base Layer", .states = {{.name = "run", .motion = {{{0}}}}}}};
        auto* controller = new AnimatorController(data);
        kept.emplace_back(controller);
        for (int figure = 0; figure < figures; ++figure) {
            Object* root = Object::create("figure");
            auto& own = nodes.emplace_back();
            for (int i = 0; i < bones; ++i) {
                Transform* parent = parentOf(i) < 0 ? root->transform() : own[parentOf(i)];
                own.push_back(Object::create("bone" + std::to_string(i), parent)->transform());
                own.back()->setLocalPosition({0, 0.1f, 0});
            }
            root->add<Animator>()->setController(controller);
        }
    }
    ~Figures() {
        for (auto& each : kept) destroyNow(each.get());
    }

    void frame() {
        Animator::stepAll(1 / 60.f, 1 / 60.f);
        // Runs on through all figures, so the matrices of figure f begin at f * 60. The animators
        // have to be stepped first, as toWorld() is to give the pose of this frame.
        size_t at = 0;
        for (const auto& own : nodes)
            for (int i = 0; i < bones; ++i) skin[at++] = own[i]->toWorld() * bind[i];
        bench::keep(skin);
    }
};

// As anybody would write it.
Matrix4 product(const Matrix4& a, const Matrix4& b) {
    Matrix4 out;
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            for (int i = 0; i < 4; ++i) sum += a(row, i) * b(i, column);
            out(row, column) = sum;
        }
    return out;
}

// Only the arithmetic that nobody can leave out: each bone's own matrix into its parent's, and that into the mesh.
struct Matrices {
    // The order of declaration counts: world and skin are copied from local in the constructor and
    // get their size of 3,600 from it.
    std::vector<Matrix4> local, world, bind, skin;

    Matrices() : local(size_t(figures) * bones), world(local), bind(bones), skin(local) {
        for (size_t i = 0; i < local.size(); ++i)
            local[i] = Matrix4::placed({0, 0.1f, 0}, Quaternion::euler(float(i % 90), 20, 0), Vector3::one());
    }
    void frame() {
        for (int figure = 0; figure < figures; ++figure) {
            const size_t first = size_t(figure) * bones;
            for (int i = 0; i < bones; ++i) {
                const int parent = parentOf(i);
                // The parent's world matrix was written earlier in this same loop. A root has no
                // parent, so its own matrix is already the one in the world.
                world[first + i] = parent < 0 ? local[first + i] : product(world[first + parent], local[first + i]);
                skin[first + i] = product(world[first + i], bind[i]);
            }
        }
        bench::keep(skin);
    }
};

}

BENCH(bones) {
    Figures ours;
    Matrices theirs;
    bench::compare("bones", [&] { ours.frame(); }, {{"matrices", [&] { theirs.frame(); }}});
}
