/*
 * Joins the parts of a character into one skinned mesh with one atlas. A first pass over the parts
 * collects bind poses, shaders and textures; the textures are then packed, and a second pass
 * appends the vertices, moves their texture coordinates into the atlas and sorts the triangles by
 * shader. Both passes must count materials in the same order, because a material's running number
 * is the key to its shader and texture. The result is a new object whose renderer follows all
 * nodes of the skeleton.
 */
#include "core/containers/CompareHolder.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/SharedSkeleton.h"
#include "gfx/bodies/SkinMeshUtility.h"

namespace Core::Mesh {

using engine::Ref, engine::Texture2D, engine::Vector2;

namespace {

template <class T>
struct Keys {
    std::vector<CompareHolder<T>> all, distinct; // of every material; the first one of each name

    void add(T* value) {
        all.emplace_back(value);
        if (std::ranges::find(distinct, all.back()) == distinct.end()) distinct.push_back(all.back());
    }
    // The number counts materials across all parts. With all = {a, b, a}, material 2 has place 0.
    // The place is searched for at each call, so it stays right after distinct has been sorted.
    size_t placeOf(size_t material) const {
        return size_t(std::ranges::find(distinct, all.at(material)) - distinct.begin());
    }
};

// Every vertex has a value, whether its mesh gave it one or not.
template <class T>
void append(std::vector<T>& to, const std::vector<T>& values, int vertexCount, const T& otherwise = {}) {
    // Filling up to the vertex count keeps all arrays equally long; otherwise the values of the
    // next part would land on the wrong vertices.
    const size_t end = to.size() + size_t(vertexCount);
    to.insert(to.end(), values.begin(), values.end());
    to.resize(end, otherwise);
}

}

Ref<engine::SkinnedMeshRenderer> SkinMeshUtility::mergeSkinnedMeshesCombine(const Skins& meshes, engine::Object* root,
                                                                            int maxTextureSize) {
    SharedSkeleton skeleton(*root);
    Keys<engine::Shader> shaders;
    Keys<Texture2D> textures;
    for (const auto& part : meshes) {
        skeleton.take(*part);
        for (const auto& material : part->Skin()->sharedMaterials()) {
            auto* texture = material ? dynamic_cast<Texture2D*>(material->mainTexture()) : nullptr;
            // Thrown before the atlas, the mesh or the new object is made, so a failure here
            // leaves nothing behind.
            if (!texture) throw std::invalid_argument(part->name() + ": a material without a texture can't be merged");
            shaders.add(material->shader());
            textures.add(texture);
        }
    }
    if (textures.all.empty()) throw std::invalid_argument("there are no materials to merge");
    // Widest first for the packing. This must happen before sources is filled: the rectangles come
    // back in that order, and placeOf() indexes them by it.
    std::ranges::stable_sort(textures.distinct, std::greater<>(), [](const auto& key) { return key.Value->width(); });
    std::vector<Texture2D*> sources;
    for (const auto& key : textures.distinct) sources.push_back(key.Value);
    Ref<Texture2D> atlas = new Texture2D(64, 64, sources[0]->hasAlpha());
    const std::vector<engine::Rect> rects = atlas->pack(sources, 0, maxTextureSize);
    atlas->upload();

    std::vector<engine::Vector3> positions, normals;
    std::vector<engine::Vector4> tangents;
    std::vector<engine::Colour> colours;
    std::vector<Vector2> uvs;
    SharedSkeleton::Weights weights;
    std::vector<std::vector<int>> triangles(shaders.distinct.size());
    size_t firstMaterial = 0;
    for (const auto& part : meshes) {
        const size_t materialCount = part->Skin()->sharedMaterials().size();
        if (const engine::Mesh* mesh = part->Skin()->sharedMesh()) {
            const int first = int(positions.size()), count = mesh->vertexCount();
            // The new places start at zero and are then written by vertex number, not appended, as
            // a vertex can occur in several triangles.
            uvs.resize(uvs.size() + size_t(count));
            // A part of the mesh without a material of its own has no shader or texture to go to
            // and is not drawn.
            for (int i = 0; i < mesh->partCount() && size_t(i) < materialCount; ++i) {
                const engine::Rect& rect = rects[textures.placeOf(firstMaterial + size_t(i))];
                std::vector<int>& drawn = triangles[shaders.placeOf(firstMaterial + size_t(i))];
                for (const int vertex : mesh->indices(i)) {
                    drawn.push_back(first + vertex);
                    if (size_t(vertex) >= mesh->uv().size()) continue;
                    const engine::Vector4 uv = mesh->uv()[size_t(vertex)];
                    // The rectangle is in fractions of the atlas: with x 0.5 and width 0.25, a
                    // coordinate of 0.5 becomes 0.625. Clamping keeps a coordinate of 1.5 at the
                    // edge, 0.75, instead of reaching into a neighbouring texture; textures that
                    // repeat therefore don't.
                    uvs[size_t(first + vertex)] = {rect.x + rect.width * std::clamp(uv.x, 0.0f, 1.0f),
                                                   rect.y + rect.height * std::clamp(uv.y, 0.0f, 1.0f)};
                }
            }
            append(weights, skeleton.renumbered(*part), count);
            append(positions, mesh->positions(), count);
            append(normals, mesh->normals(), count);
            append(tangents, mesh->tangents(), count);
            append(colours, mesh->colours(), count, engine::Colour(1, 1, 1, 1));
        }
        // Counted even if the part has no mesh, since the first pass listed its materials too.
        firstMaterial += materialCount;
    }

    auto* mesh = new engine::Mesh("newSkin");
    mesh->setPositions(positions);
    mesh->setNormals(normals);
    mesh->setTangents(tangents);
    mesh->setColours(colours);
    mesh->setUv(uvs);
    mesh->boneWeights = std::move(weights);
    mesh->bindPoses = skeleton.bindPoses;
    mesh->setPartCount(int(triangles.size()));
    std::vector<Ref<engine::Material>> materials;
    for (size_t i = 0; i < triangles.size(); ++i) {
        mesh->setTriangles(triangles[i], int(i));
        materials.emplace_back(new engine::Material(shaders.distinct[i].Value))->setMainTexture(atlas);
    }
    auto* skin = engine::Object::create("newSkin")->add<engine::SkinnedMeshRenderer>();
    skin->setSharedMesh(mesh);
    // The weights hold places in this very list, so it must be given whole and in this order.
    skin->setBones(skeleton.nodes);
    skin->setSharedMaterials(std::move(materials));
    return skin;
}

// Meant for what mergeSkinnedMeshesCombine() made, which owns its mesh, materials and atlas. With
// another renderer this would destroy things that others may share.
void SkinMeshUtility::removeCombineSkinnedMesh(engine::SkinnedMeshRenderer* skin) {
    if (!skin) return;
    for (const auto& material : skin->sharedMaterials()) {
        if (engine::Texture* atlas = material->mainTexture()) engine::destroy(atlas);
        engine::destroy(material.get());
    }
    engine::destroy(skin->sharedMesh());
    engine::destroy(skin->object());
}

}
