/*
 * Dresses a character in parts, joins their skinned meshes into one renderer with a texture atlas,
 * and takes that apart again. A part brings its own small skeleton, whose bones are matched to the
 * character's by name. The order is reconfigure(), optimaize(), deoptimize(); the joined renderer
 * and its atlas live only between the last two. Another test bakes a mesh without any character
 * skeleton, using the helper below the binder.
 */
#include "engine/World.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshBinder.h"
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"
#include "gfx/bodies/SkinMeshUtility.h"
#include <gtest/gtest.h>

using namespace engine;
using Core::Mesh::RelocatedSkinMeshBinder, Core::Mesh::RelocatedSkinMeshTemplate;

namespace {

// The world comes first among the members, because the objects that follow are created in it and
// must go before it does.
struct Character {
    World world;
    Object *body = Object::create("Body"), *skeleton = Object::create("Hip");
    Transform* hand = Object::create("Hand", skeleton->transform())->transform();
    std::shared_ptr<RelocatedSkinMeshBinder::Parts> parts = std::make_shared<RelocatedSkinMeshBinder::Parts>();
    RelocatedSkinMeshBinder* binder = body->add<RelocatedSkinMeshBinder>();

    Character() { hand->setLocalPosition({1, 0, 0}); }

    // A picture of one plain colour, so that a sample from the atlas tells which picture it came
    // from, wherever within that picture it falls.
    static Ref<Material> material(const char* shader, const char* texture, int width, Colour colour) {
        Ref<Material> made = Material::named(shader);
        Ref<Texture2D> picture = new Texture2D(width, width);
        picture->setName(texture);
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < width; ++y) picture->setTexel(x, y, colour);
        made->setMainTexture(picture);
        return made;
    }
    // A triangle for each sub-mesh, at the bone and around it.
    SkinnedMeshRenderer* add(const std::string& name, const char* boneName, int subMeshes,
                             std::vector<Ref<Material>> materials) {
        Object* part = Object::create(name);
        // The part gets a Hip and a bone of its own. "Hand" has a namesake in the character's
        // skeleton, while "Hip2" has none and must come along with the part.
        Transform* bone = Object::create(boneName, Object::create("Hip", part->transform())->transform())->transform();
        auto* mesh = new Mesh(name);
        std::vector<Vector3> positions;
        std::vector<Vector2> uvs;
        for (int i = 0; i < subMeshes; ++i) {
            positions.insert(positions.end(), {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
            // The 2 reaches beyond the picture, so the atlas has to make room for the repeated
            // texture as well.
            uvs.insert(uvs.end(), {{0, 0}, {0, 1}, {2, 0}});
        }
        mesh->setPositions(positions);
        mesh->setUv(uvs);
        mesh->setPartCount(subMeshes);
        for (int i = 0; i < subMeshes; ++i) mesh->setTriangles(std::vector{3 * i, 3 * i + 1, 3 * i + 2}, i);
        // Gives each vertex wholly to bone 0, the only one the renderer has.
        mesh->boneWeights.assign(positions.size(), {{0, 0, 0, 0}, {1, 0, 0, 0}});
        mesh->bindPoses.resize(1);
        auto* skin = Object::create("Skin", part->transform())->add<SkinnedMeshRenderer>();
        skin->setSharedMesh(mesh);
        skin->setBones({bone});
        skin->setSharedMaterials(std::move(materials));
        auto entry = std::make_shared<RelocatedSkinMeshBinder::ExtensionPart>();
        // The template is taken last, when skeleton, mesh and materials of the part are complete.
        entry->partTemplate = part->add<RelocatedSkinMeshTemplate>()->reRelocatedSkeltonObj();
        parts->add(name, entry);
        return skin;
    }
};

}

TEST(SkinMeshCombine, drawsAllPartsAsOneWithAnAtlas) {
    Character her;
    const Colour red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
    // The third material of the arms has no sub-mesh, and the legs' red has the name of the arms'.
    her.add("Arms", "Hand", 2,
            {her.material("Engine/Sprite", "red", 16, red), her.material("Engine/Texture", "green", 64, green),
             her.material("Engine/Texture", "green", 64, green)});
    auto* legs =
        her.add("Legs", "Hip2", 2,
                {her.material("Engine/Sprite", "blue", 8, blue), her.material("Engine/Texture", "red", 16, red)});
    her.binder->reconfigure(her.skeleton, her.parts);
    EXPECT_FALSE(her.skeleton->isActive());

    // The sources are only hidden, not destroyed, so that deoptimize() can show them again.
    const Ref<SkinnedMeshRenderer> all = her.binder->optimaize();
    EXPECT_TRUE(all->object()->isActiveInHierarchy());
    EXPECT_FALSE(legs->object()->isActiveInHierarchy());
    // Four used materials with two shaders become two: materials are joined by shader, and their
    // pictures go into the atlas.
    ASSERT_EQ(all->sharedMaterials().size(), 2u);
    EXPECT_EQ(all->sharedMaterials()[0]->shader(), Shader::named("Engine/Sprite"));
    const Mesh& mesh = *all->sharedMesh();
    // Arms bring the vertices 0 to 5 and legs 6 to 11. The first triangle of either uses the
    // sprite shader and lands in sub-mesh 0, the second in sub-mesh 1.
    EXPECT_EQ(mesh.indices(0), (std::vector{0, 1, 2, 6, 7, 8}));
    EXPECT_EQ(mesh.indices(1), (std::vector{3, 4, 5, 9, 10, 11}));
    const Ref<Texture2D> atlas = dynamic_cast<Texture2D*>(all->sharedMaterial()->mainTexture());
    const Colour wanted[] = {red, green, blue, red};
    for (int triangle = 0; triangle < 4; ++triangle) {
        Vector4 middle;
        // The middle of the three corners lies well inside the triangle, away from the borders
        // between pictures, where rounding could hit a neighbour.
        for (int i = 0; i < 3; ++i) middle = middle + mesh.uv()[size_t(triangle * 3 + i)] * (1 / 3.0f);
        EXPECT_EQ(atlas->texel(int(middle.x * float(atlas->width())), int(middle.y * float(atlas->height()))),
                  wanted[triangle])
            << triangle;
    }
    her.hand->setLocalPosition({5, 0, 0});
    Mesh pose;
    all->bake(pose);
    // Vertex 1 belongs to the arms and follows the hand: (0, 1, 0) moved by 5. Vertex 7 is the
    // same corner of the legs, whose bone isn't below the hand, so it stays.
    EXPECT_EQ(pose.positions()[1], Vector3(5, 1, 0));
    EXPECT_EQ(pose.positions()[7], Vector3(0, 1, 0));

    her.binder->deoptimize();
    // Destruction takes effect with the next frame; after it the references to renderer and atlas
    // read as empty.
    her.world.frames(1);
    EXPECT_FALSE(all);
    EXPECT_FALSE(atlas);
    EXPECT_TRUE(legs->object()->isActiveInHierarchy());
}

TEST(SkinMeshCombine, bakesEachCornerOnce) {
    Character her;
    auto* arms = her.add("Arms", "Hand", 2, {Material::named("Engine/Texture"), Material::named("Engine/Texture")});
    arms->transform()->setPosition({0, 0, 3});
    // Without bones the renderer's own transform places the vertices, which moves (0, 1, 0) to (0,
    // 1, 3).
    arms->setBones({});
    const auto baked = [&](bool isMerged) {
        return Core::Mesh::SkinMeshUtility::createCombineBakeMesh({arms}, isMerged).first;
    };
    const Ref<Mesh> merged = baked(true);
    // Two triangles have six corners. Baking the whole vertex list again for the second sub-mesh
    // would give twelve.
    EXPECT_EQ(merged->vertexCount(), 6);
    EXPECT_EQ(merged->indices(), (std::vector{0, 1, 2, 3, 4, 5}));
    EXPECT_EQ(merged->positions()[1], Vector3(0, 1, 3));
    EXPECT_EQ(baked(false)->partCount(), 2);
}

TEST(SkinMeshCombine, refusesMaterialsWithoutATexture) {
    Character her;
    her.add("Arms", "Hand", 1, {Material::named("Engine/Texture")});
    her.binder->reconfigure(her.skeleton, her.parts);
    EXPECT_THROW(her.binder->optimaize(), std::invalid_argument);
    // The refusal leaves the binder usable: it can still be taken back, with the one part it was
    // given.
    EXPECT_EQ(her.binder->deoptimize().size(), 1u);
}
