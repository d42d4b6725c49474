/*
 * Builds the meshes of skies, a sea and a sphere and compares their counts, order and directions
 * with fixed numbers. The skies are built by components when their object becomes active, the sea
 * and the sphere by plain builders that need no world. Triangles of a sky have to face a viewer
 * inside it, those of the sphere face outwards. The last test switches the members of a particle
 * group by a bit mask.
 */
#include "battle/AuraSky.h"
#include "engine/World.h"
#include "engine/drawing/Renderer.h"
#include "gfx/backgrounds/CloudSky.h"
#include "gfx/backgrounds/GradationSky.h"
#include "gfx/backgrounds/HalfSkyBox.h"
#include "gfx/backgrounds/IcoSphere.h"
#include "gfx/backgrounds/SpaceBox.h"
#include "gfx/backgrounds/SphericalSea.h"
#include "gfx/backgrounds/VColony.h"
#include "gfx/effects/GPUParticle.h"
#include "tests/FieldOf.h"
#include <gtest/gtest.h>

using engine::Mesh;
using engine::Object;
using engine::Vector2;
using engine::Vector3;

namespace {

// The returned mesh belongs to an object of the current world, so the reference is good only as
// long as that world lives.
template <class T>
const Mesh& meshOf() {
    Object* object = Object::create("sky");
    // Held inactive while the component is added, because activation builds the mesh and the half
    // sky box needs its shader by then.
    object->setActive(false);
    auto* sky = object->add<T>();
    if constexpr (std::is_same_v<T, Common::Fx::HalfSkyBox::Root>)
        fieldOf<engine::Ref<engine::Shader>>(*sky, "shader_") = engine::Shader::named("Engine/Texture");
    object->setActive(true);
    return *object->get<engine::MeshFilter>()->sharedMesh();
}

// How many triangles show their front to a point.
int facing(const Mesh& mesh, int part, Vector3 eye) {
    int count = 0;
    const std::vector<int>& indices = mesh.indices(part);
    for (size_t i = 0; i < indices.size(); i += 3) {
        const Vector3 a = mesh.positions()[size_t(indices[i])], b = mesh.positions()[size_t(indices[i + 1])],
                      c = mesh.positions()[size_t(indices[i + 2])];
        // The cross product gives the front normal of the triangle. The small threshold leaves out
        // triangles without area and those seen edge-on.
        count += dot(cross(b - a, c - a), eye - a) > 1e-6f;
    }
    return count;
}

}

TEST(Backgrounds, EachBuildsItsMeshSeenFromInsideAndNeverCulled) {
    engine::World world;
    const auto check = [](const Mesh& mesh, std::initializer_list<size_t> indices, int vertices, int front) {
        SCOPED_TRACE(mesh.name() + std::to_string(vertices));
        EXPECT_EQ(mesh.vertexCount(), vertices);
        ASSERT_EQ(size_t(mesh.partCount()), indices.size());
        int part = 0;
        for (size_t count : indices) EXPECT_EQ(mesh.indices(part++).size(), count);
        // The eye is slightly above the origin, from where a triangle in the plane y = 0 would be
        // edge-on and count for neither side.
        EXPECT_EQ(facing(mesh, 0, {0, 0.001f, 0}), front);
        EXPECT_TRUE(mesh.bounds().isEndless());
    };
    // 1296 indices are 432 triangles, and all of them face the eye. The vertices add up as six
    // sides of 7 * 7, 100 quads of 4 for the 600 indices, and 8 for the last part: 294 + 400 + 8 =
    // 702.
    check(meshOf<Common::Fx::SpaceBox::Root>(), {1296, 600, 24}, 702, 432);
    check(meshOf<Common::Fx::AuraSky::Root>(), {432, 24}, 99, 144);
    check(meshOf<Common::Fx::CloudSky::SphericalBG>(), {288, 24}, 49 + 8, 84);
    check(meshOf<Common::Fx::GradationSky::Root>(), {288, 24}, 38 + 8, 72);
    check(meshOf<Common::Fx::HalfSkyBox::Root>(), {12, 12, 6, 30, 24}, 36, 4);
    EXPECT_EQ(meshOf<Common::Fx::CloudSky::Colony>().vertexCount(), 120 + 8);
}

TEST(Backgrounds, TheStarsAroundATiltedAxisHaveNoSeamInsideASide) {
    engine::World world;
    const Mesh& mesh = meshOf<Common::Fx::SpaceBox::Root>();
    const auto expect = [&](int vertex, Vector3 at, Vector2 around) {
        EXPECT_LT(distance(mesh.positions()[size_t(vertex)], at), 1e-4f) << vertex;
        EXPECT_NEAR(mesh.uv(1)[size_t(vertex)].x, around.x, 1e-4f) << vertex;
        EXPECT_NEAR(mesh.uv(1)[size_t(vertex)].y, around.y, 1e-4f) << vertex;
    };
    // A side is a grid of 7 by 7, so vertex 3 * 7 + 3 is its middle, straight up, and vertex 0 a
    // corner with coordinates of 1 / sqrt(3). From one to the other x runs on past -1 to -1.16667;
    // a jump back to the other end of the range would be a seam within the side.
    expect(3 * 7 + 3, {0, 1, 0}, {-0.83333f, 0.69591f});
    expect(0, {-0.57735f, 0.57735f, 0.57735f}, {-1.16667f, 0.60817f});
}

TEST(Backgrounds, TheSeaGrowsItsVerticesInOrder) {
    // Opens the builder's inner arrays to the test.
    struct Sea : Common::Fx::Water::MeshBuilderSphericalSea {
        using MeshBuilderBase::idx_, MeshBuilderBase::uv_, MeshBuilderBase::vert_;
    } sea;
    sea.rebuild(1, nullptr);
    // Vertices 0 to 3 are the corners, 4 to 7 the middles of the edges and 8 the centre. The
    // corner at 0 gives the quad 0, 4, 8, 7, cut into the triangles 0 4 7 and 4 8 7, and the other
    // three follow in turn.
    EXPECT_EQ(sea.idx_, (std::vector<int>{0, 4, 7, 4, 8, 7, 1, 5, 4, 5, 8, 4, 2, 6, 5, 6, 8, 5, 3, 7, 6, 7, 8, 6}));
    EXPECT_EQ(sea.vert_[8], Vector3());
    EXPECT_EQ(sea.uv_[0][4], (engine::Vector4{1, 0.5f, 0, 0}));
    sea.rebuild(2, nullptr);
    // A rebuild replaces what was there: two levels make 5 * 5 = 25 vertices and 4 * 4 * 2 = 32
    // triangles, not those added to the first nine vertices.
    EXPECT_EQ(sea.VertNum(), 25);
    EXPECT_EQ(sea.idx_.size(), 96u);
}

TEST(Backgrounds, AnIcosphereSharesItsVerticesFromLevelToLevel) {
    const Common::Fx::IcoSphere sphere(2);
    const auto& first = sphere.divPacks()[1];
    // A division keeps the old vertices and adds one for each edge: 12 + 30 = 42, then 42 + 120 =
    // 162. The edges grow fourfold, from 30 to 480.
    EXPECT_EQ(first.vert.size(), 42u);
    EXPECT_NEAR(first.vert[12].x, 0.755761, 1e-6);
    EXPECT_NEAR(first.vert[12].z, -0.577350, 1e-6);
    // The first triangle has the corners 0, 6 and 4. The middles of its edges are 20, 30 and 12,
    // which gives one triangle at each corner and the one between them.
    const std::array<int, 3> begin[] = {{0, 20, 12}, {6, 30, 20}, {4, 12, 30}, {20, 30, 12}};
    for (size_t i = 0; i < 4; i++) {
        EXPECT_EQ(first.tri[i].v, begin[i]);
        EXPECT_EQ(first.tri[i].parent, 0);
    }
    const auto& body = sphere.Body();
    EXPECT_EQ(body.vert.size(), 162u);
    EXPECT_EQ(body.line.size(), 480u);
    for (const auto& tri : body.tri) {
        Vector3 at[3];
        for (size_t i = 0; i < 3; i++) {
            const auto& line = body.line[size_t(tri.l[i])];
            // Line i of a triangle joins corner i to the next one. Two neighbours share a line and
            // run along it in opposite senses, so either order of its ends is right.
            const int ends[] = {tri.v[i], tri.v[(i + 1) % 3]};
            EXPECT_TRUE((line.v0 == ends[0] && line.v1 == ends[1]) || (line.v0 == ends[1] && line.v1 == ends[0]));
            const auto& v = body.vert[size_t(tri.v[i])];
            at[i] = {float(v.x), float(v.y), float(v.z)};
        }
        // The normal points away from the centre, so the winding is the reverse of the skies'.
        EXPECT_GT(dot(cross(at[1] - at[0], at[2] - at[0]), at[0]), 0);
    }
}

TEST(Backgrounds, FieldsOfAGroupShowByTheirBits) {
    engine::World world;
    Object* group = Object::create("weather");
    auto* weather = group->add<Common::GPUP::GPUParticle>();
    std::vector<Object*> fields;
    auto& members = fieldOf<std::vector<engine::Ref<Common::GPUP::Base>>>(*weather, "gpup_");
    for (int i = 0; i < 3; i++) {
        fields.push_back(Object::create("field", group->transform()));
        members.emplace_back(fields.back()->add<Common::GPUP::Debris>());
    }
    members.insert(members.begin() + 1, nullptr); // an empty place counts, too
    weather->setup(false);
    const auto shown = [&] {
        std::string all;
        for (const Object* field : fields) all += field->isActive() ? '1' : '0';
        return all;
    };
    EXPECT_EQ(shown(), "000");
    EXPECT_EQ(fields[0]->get<engine::MeshFilter>()->sharedMesh()->vertexCount(), 4800);
    // Bits count places in the list, not living fields. With the empty place at 1, bit 0 is the
    // first field and bit 3 the third, so the second stays hidden.
    weather->activate(0b1001);
    EXPECT_EQ(shown(), "101");
    // A bool means all or none; read as a mask, true would be bit 0 and show only the first field.
    weather->activate(true);
    EXPECT_EQ(shown(), "111");
}
