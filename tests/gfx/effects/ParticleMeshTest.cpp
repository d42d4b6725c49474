/*
 * Drives two particle effects through an engine world frame by frame and judges them by the meshes
 * they build. Nothing is compared as a picture: the checks read uv channel 1, vertex positions and
 * the active flags of child objects. Time passes only through world.frame and world.frames, at
 * sixty frames a second unless a length is given.
 */
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Shader.h"
#include "gfx/effects/SparkPtcl.h"
#include "gfx/effects/TrailEx.h"
#include "tests/FieldOf.h"
#include <cmath>
#include <gtest/gtest.h>

using engine::Object;
using engine::Vector3;

TEST(ParticleMesh, ARingOfSparksFillsOneMeshAfterTheOtherAndHidesThemWhenTheirSparksAreOver) {
    engine::World world;
    Object* object = Object::create("sparks");
    // The object stays inactive until shader_ is set, so the component already has its shader when
    // the object becomes active.
    object->setActive(false);
    auto* sparks = object->add<Common::Fx::SparkPtcl::Root>();
    fieldOf<engine::Ref<engine::Shader>>(*sparks, "shader_") = engine::Shader::named("Engine/Texture");
    object->setActive(true);
    const auto shown = [&] {
        std::string all;
        for (const engine::Transform* pack : object->transform()->children())
            all += pack->object()->isActive() ? '1' : '0';
        return all;
    };
    // A spark takes four vertices, so the first vertex of each group speaks for the slot: vertex 4
    // belongs to slot 1. A w above zero marks a slot that a spark was written to.
    const auto writtenSlots = [&](int pack) {
        const auto& uvs = object->transform()->child(pack)->object()->get<engine::MeshFilter>()->sharedMesh()->uv(1);
        std::vector<size_t> slots;
        for (size_t i = 0; i < uvs.size(); i += 4)
            if (uvs[i].w > 0) slots.push_back(i / 4);
        return slots;
    };
    EXPECT_EQ(shown(), "00000");
    sparks->shot({}, {0, 1, 0}, {.lifespan = 0.5f});
    EXPECT_EQ(shown(), "10000");
    world.frame();
    EXPECT_EQ(writtenSlots(0), std::vector<size_t>{1});
    // With the shot above these make 129 sparks. The first mesh holds 128 of them, and the last
    // one opens the second mesh, again at slot 1 and not at 0.
    for (int i = 1; i < 129; i++) sparks->shot({}, {0, 1, 0}, {.lifespan = 0.25f});
    world.frame();
    EXPECT_EQ(shown(), "11000");
    EXPECT_EQ(writtenSlots(0).size(), 128u);
    EXPECT_EQ(writtenSlots(1), std::vector<size_t>{1});
    // The short sparks are now 19 frames old, about 0.32 of their 0.25 seconds, and the first one
    // 20 frames, 0.33 of its 0.5. It alone keeps the first mesh shown until the next 18 frames
    // have passed.
    world.frames(18);
    EXPECT_EQ(shown(), "10000") << "the longest of a mesh counts";
    world.frames(18);
    EXPECT_EQ(shown(), "00000");
}

TEST(TrailEx, FollowsAnObjectFromItsFirstPlaceGrowsAndGoesBackWhenItStands) {
    engine::World world;
    Object* object = Object::create("comet");
    // The place is set before the trail is added, so that a trail starting from zero would show as
    // a streak 100 long.
    object->transform()->setPosition({100, 0, 0});
    object->add<Common::Fx::TrailEx>();
    // The reference is taken once and read after later frames, so the trail has to rewrite this
    // mesh and not put another in its place.
    const engine::Mesh& mesh = *object->get<engine::MeshFilter>()->sharedMesh();
    // Ten pairs of vertices enclose nine pieces, and two triangles for each piece make 9 * 6 = 54
    // indices.
    EXPECT_EQ(mesh.vertexCount(), 20);
    EXPECT_EQ(mesh.indices().size(), 54u);
    // Adds up the distances between neighbouring pairs along one edge, and stops at the first
    // piece whose starting pair has a uv y of 1 or more.
    const auto length = [&] { // of what shows
        float all = 0;
        for (size_t pair = 1; pair < 10 && mesh.uv(1)[2 * pair - 2].y < 1; pair++)
            all += distance(mesh.positions()[2 * pair], mesh.positions()[2 * pair - 2]);
        return all;
    };
    world.frame();
    EXPECT_EQ(length(), 0) << "no streak from the world's origin";
    for (int i = 0; i < 60; i++) {
        object->transform()->translate({0.1f, 0, 0});
        world.frame();
    }
    EXPECT_NEAR(length(), 6 * 0.72f, 0.6f) << "0.8 s, less the piece that shrinks";
    world.frames(90);
    EXPECT_LT(length(), 0.2f);
    world.frames(5, 0); // without time nothing is infinitely fast
    for (const engine::Vector4& uv : mesh.uv(1)) EXPECT_TRUE(std::isfinite(uv.x));
}
