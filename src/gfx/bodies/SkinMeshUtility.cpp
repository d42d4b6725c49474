/*
 * Moves the renderers of parts onto a common skeleton, grafts missing nodes onto it and describes
 * it for animators. A merge first collects the bind poses of all parts, then gives each renderer a
 * copy of its mesh with renumbered weights and the skeleton's nodes as bones. The version over
 * several frames does the same, with the renumbering on a thread pool and everything that touches
 * objects in the routine itself. For animators, the root is taken out of its surroundings for a
 * moment while the description is made.
 */
#include "gfx/bodies/SkinMeshUtility.h"
#include "engine/Stream.h"
#include "engine/animation/Skeleton.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/SharedSkeleton.h"

namespace Core::Mesh {

using engine::BoneWeight, engine::Object, engine::Ref, engine::Transform;

namespace {

// The renderer gets the copy at once, so the changes that attach() makes don't show in others that
// share the old mesh.
engine::Mesh* copyMesh(const RelocatedSkinMeshObj& part) {
    auto* copy = new engine::Mesh(*part.Skin()->sharedMesh());
    part.Skin()->setSharedMesh(copy);
    return copy;
}

void attach(const RelocatedSkinMeshObj& part, engine::Mesh& mesh, std::vector<BoneWeight> weights,
            const SharedSkeleton& skeleton) {
    // Never more weights than vertices; a shorter list stays short.
    weights.resize(std::min(weights.size(), size_t(mesh.vertexCount())));
    mesh.boneWeights = std::move(weights);
    mesh.bindPoses = skeleton.bindPoses;
    part.Skin()->setBones(skeleton.nodes);
    const engine::Bounds bounds{{}, {3, 3, 3}}; // whatever she does
    mesh.setBounds(bounds);
    part.Skin()->setLocalBounds(bounds);
}

bool hasMesh(const Ref<RelocatedSkinMeshObj>& part) { return part && part->Skin() && part->Skin()->sharedMesh(); }

engine::Routine merge(engine::Observer<SkinMeshUtility::Skins> observer, engine::CancelFlag cancel,
                      SkinMeshUtility::Skins meshes, Ref<Object> root) {
    const auto isOver = [&] {
        // When the skeleton has gone, the observer is told of the end; after a cancel it hears
        // nothing. This is asked anew after each wait, because either can happen between two
        // frames.
        if (!cancel && !root) observer.complete();
        return cancel || !root;
    };
    std::exception_ptr error;
    try {
        co_await engine::nextFrame();
        if (isOver()) co_return;
        auto skeleton = std::make_shared<SharedSkeleton>(*root);
        co_await engine::nextFrame();
        if (isOver()) co_return;
        for (const auto& part : meshes)
            if (part) skeleton->take(*part);
        co_await engine::nextFrame();
        if (isOver()) co_return;
        using Weights = std::vector<BoneWeight>;
        std::vector<std::pair<Ref<engine::Mesh>, engine::StreamRun<Weights>>> jobs;
        for (const auto& part : meshes)
            if (hasMesh(part))
                jobs.emplace_back(copyMesh(*part),
                                  engine::Stream<Weights>::onPool([weights = part->OriginalBoneWight(),
                                                                   places = skeleton->placesOf(*part)] {
                                      return SharedSkeleton::renumbered(weights, places);
                                  }).run());
        while (!cancel && std::any_of(jobs.begin(), jobs.end(), [](const auto& job) { return !job.second.isDone(); }))
            co_await engine::nextFrame();
        if (cancel) {
            for (const auto& [mesh, job] : jobs) engine::destroy(mesh);
            co_return;
        }
        if (isOver()) co_return;
        size_t next = 0;
        for (const auto& part : meshes) {
            if (next >= jobs.size()) break;
            if (!hasMesh(part) || part->Skin()->sharedMesh() != jobs[next].first) continue;
            const Weights* weights = jobs[next].second.result();
            // A job without a result is made up for here, by the slower way on this thread.
            attach(*part, *jobs[next].first, weights ? *weights : skeleton->renumbered(*part), *skeleton);
            ++next;
        }
    } catch (const std::exception&) {
        // A doubled node name or a missing bone ends here and reaches the observer as a failure.
        error = std::current_exception();
    }
    error ? observer.fail(error) : observer.yield(meshes);
}

}

const SkinMeshUtility::Skins& SkinMeshUtility::mergeSkinnedMeshes(const Skins& meshes, Object* root) {
    SharedSkeleton skeleton(*root);
    // All bind poses must be in before the first attach(), which copies the whole list into the
    // mesh. A bone that the skeleton lacks also throws here, before any renderer has changed.
    for (const auto& part : meshes)
        if (part) skeleton.take(*part);
    for (const auto& part : meshes)
        if (hasMesh(part)) attach(*part, *copyMesh(*part), skeleton.renumbered(*part), skeleton);
    return meshes;
}

engine::Stream<SkinMeshUtility::Skins> SkinMeshUtility::mergeSkinnedMeshesAsync(Skins meshes, Ref<Object> skeleton) {
    return engine::Stream<Skins>::fromRoutine(
        [meshes = std::move(meshes), skeleton](engine::Observer<Skins> observer, engine::CancelFlag cancel) {
            return merge(std::move(observer), std::move(cancel), meshes, skeleton);
        });
}

// Without a part or a renderer there is nothing to contradict, so the answer is yes; a renderer
// that lost its mesh gives no. The lists must agree in length and in each number exactly, so a
// merge that gave a bone another number makes this false.
bool SkinMeshUtility::validateSkinnedMeshe(const RelocatedSkinMeshObj* part) {
    if (!part || !part->Skin()) return true;
    const engine::Mesh* mesh = part->Skin()->sharedMesh();
    const std::vector<BoneWeight>& wanted = part->OriginalBoneWight();
    return mesh && std::equal(wanted.begin(), wanted.end(), mesh->boneWeights.begin(), mesh->boneWeights.end(),
                              [](const BoneWeight& a, const BoneWeight& b) {
                                  return std::equal(a.bones, a.bones + 4, b.bones) &&
                                         std::equal(a.weights, a.weights + 4, b.weights);
                              });
}

SkinMeshUtility::Grafted SkinMeshUtility::mergeSkeleton(Object* root, Object* part) {
    Grafted grafted;
    if (!part || part == root) return grafted;
    const SharedSkeleton skeleton(*root);
    const auto below = [&](const Transform* parent) -> Transform* {
        const auto place = parent ? skeleton.places.find(parent->name()) : skeleton.places.end();
        return place == skeleton.places.end() ? nullptr : skeleton.nodes[size_t(place->second)].get();
    };
    part->visit(true, [&](Object& node) {
        Transform* parent = node.transform()->parent();
        const Transform* own = below(parent);
        // Only the topmost missing node is taken. If the skeleton has Head and the part has Head,
        // Hat, Feather in a chain, Hat is listed; Feather is not, since the skeleton knows no Hat,
        // and comes along below it.
        if (own && !own->find(node.name())) grafted.emplace_back(parent, node.transform());
        return false;
    });
    // Moved only after the visit, so that the tree doesn't change while it is being walked.
    for (const auto& [parent, node] : grafted) node->setParent(below(parent), false);
    return grafted;
}

// --- for animators

namespace {

// As if the root stood alone, unturned and unscaled.
template <class Make>
Ref<engine::Skeleton> standingAlone(Object* root, Make make) {
    Transform& node = *root->transform();
    Transform* parent = node.parent();
    const auto position = node.localPosition(), scale = node.localScale();
    const auto rotation = node.localRotation();
    const int place = node.siblingIndex();
    node.setParent(nullptr);
    node.setLocal({}, {}, engine::Vector3::one());
    // The parent comes first and the local values last, as they are relative to that parent and
    // have to hold whatever the rehanging does to them.
    const auto back = [&] {
        node.setParent(parent);
        if (parent) node.setSiblingIndex(place);
        node.setLocal(position, rotation, scale);
    };
    try {
        Ref<engine::Skeleton> made = make();
        back();
        return made;
    } catch (...) {
        // The root goes back to its place on failure too, before the error travels on.
        back();
        throw;
    }
}

}

Ref<engine::Skeleton> SkinMeshUtility::createGenericAvatar(Object* root) {
    return standingAlone(root, [&] { return new engine::Skeleton(*root); });
}

Ref<engine::Skeleton> SkinMeshUtility::createHumanoidAvatar(Object* root, const BoneNames& names) {
    // Checked before the root is moved. The keys of names are the human bones' names, and the
    // first required one that is missing is named in the error.
    for (const engine::Skeleton::Bone& bone : engine::Skeleton::humanBones())
        if (bone.required && !names.contains(bone.name))
            throw std::invalid_argument(std::string("humanBoneName is not found : ") + bone.name);
    return standingAlone(root, [&] { return new engine::Skeleton(*root, names); });
}

Ref<engine::Skeleton> SkinMeshUtility::createAvatar(Object* root, bool isHumanoid, const BoneNames& names) {
    return isHumanoid ? createHumanoidAvatar(root, names) : createGenericAvatar(root);
}

}
