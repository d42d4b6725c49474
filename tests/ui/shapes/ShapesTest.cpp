#include "engine/widgets/Text.h"
#include "tests/engine/Page.h"
#include "ui/shapes/Circle.h"
#include "ui/shapes/GridRenderUI.h"
#include "ui/shapes/Octagon.h"
#include "ui/shapes/RoundSquareLine.h"
#include "ui/shapes/Segments.h"
#include <cmath>
#include <numbers>

using namespace engine;

namespace {

template <class T>
struct Open : T {
    MeshFill mesh() {
        MeshFill fill;
        this->fillMesh(fill);
        return fill;
    }
};

struct ShapesTest : Page {
    template <class T>
    Open<T>* shape(Rect rect = {0, 0, 200, 200}) {
        auto* made = make<Open<T>>("shape", rect);
        made->object()->rect()->setPivot({0.5f, 0.5f});
        return made;
    }
};

// What the triangles cover, whichever way round they are.
float areaOf(const MeshFill& mesh) {
    float area = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const Vector3 a = mesh.vertices[size_t(mesh.indices[i])].position;
        const Vector3 b = mesh.vertices[size_t(mesh.indices[i + 1])].position - a;
        const Vector3 c = mesh.vertices[size_t(mesh.indices[i + 2])].position - a;
        area += std::abs(b.x * c.y - b.y * c.x) / 2;
    }
    return area;
}

}

TEST_F(ShapesTest, ARingHasAColumnAtEachStepAndItsEnds) {
    auto* ring = shape<Common::UI::Unit::Circle>();
    MeshFill mesh = ring->mesh();
    ASSERT_EQ(mesh.vertices.size(), 17u * 4) << "three bands";
    EXPECT_NEAR(mesh.vertices[4 * 3 + 3].position.x, 60, 0.01f) << "it begins at the right";
    ring->EdgeUVSpace({0.005f, 0.2f});
    EXPECT_EQ(ring->mesh().vertices.size(), 17u * 2) << "no room for edges";

    ring->AglMin(0.25f);
    ring->AglMax(1.25f);
    ring->PolyDivCnt(100);
    mesh = ring->mesh();
    EXPECT_NEAR(mesh.vertices.front().position.y, 0, 0.01f) << "a full turn begins at 0";
    EXPECT_NEAR(areaOf(mesh), std::numbers::pi_v<float> * (60 * 60 - 40 * 40), 20);

    // As thick across as upwards, whatever the proportions.
    auto* oval = shape<Common::UI::Unit::Circle>({0, 0, 400, 200});
    oval->KeepR(true);
    oval->EdgeUVSpace({0, 0.2f});
    oval->AglMax(1);
    mesh = oval->mesh();
    EXPECT_NEAR(mesh.vertices[1].position.x - mesh.vertices[0].position.x, 20, 0.01f);
    for (const UiVertex& vertex : mesh.vertices) EXPECT_FALSE(std::isnan(vertex.uv.x));
}

TEST_F(ShapesTest, APartlyFilledOctagonIsTheWholeOneCutOff) {
    auto* octagon = shape<Common::UI::Unit::Octagon>();
    octagon->setCornerSize(40);
    const float corner = 40 * 40 / 2;
    EXPECT_NEAR(areaOf(octagon->mesh()), 200 * 200 - 4 * corner, 1);
    octagon->setFillRate(0.5f);
    EXPECT_NEAR(areaOf(octagon->mesh()), 200 * 200 - 4 * corner, 1) << "from the middle it is always whole";
    octagon->setFillAnchor(TextAlignment::MiddleLeft);
    EXPECT_NEAR(areaOf(octagon->mesh()), 100 * 200 - 2 * corner, 1);
    octagon->setFillRate(0.1f); // within the corners: a trapezoid
    EXPECT_NEAR(areaOf(octagon->mesh()), (120 + 160) / 2 * 20, 1);
}

TEST_F(ShapesTest, AnOutlineRunsInsideItsRectangle) {
    struct {
        float width, edge, radius;
        size_t vertices;
    } cases[] = {
        {5, 1, 7, 336},          // the corner's centre lies inside of the line
        {5, 1, 0, 16},           // square corners
        {5, 3, 0, 12},           // one band
        {5, 1, 3, 32 + 4 * 39},  // the centre lies in the middle band
        {20, 4, 2, 28 - 4 + 80}, // and in the outer one
    };
    for (const auto& c : cases) {
        auto* line = shape<Common::UI::Unit::RoundSquareLine>();
        line->Width(c.width);
        line->EdgeMargin(c.edge);
        line->RoundR(c.radius);
        const MeshFill mesh = line->mesh();
        const float inner = 200 - 2 * c.width, lost = (4 - std::numbers::pi_v<float>)*c.radius * c.radius;
        const float kept = std::max(0.f, c.radius - c.width);
        const float hole = inner * inner - (4 - std::numbers::pi_v<float>)*kept * kept;
        EXPECT_NEAR(areaOf(mesh), 200 * 200 - lost - hole, 1) << "radius " << c.radius << ", width " << c.width;
        if (c.radius == 7 || c.radius == 0) EXPECT_EQ(mesh.vertices.size(), c.vertices);
        for (const UiVertex& vertex : mesh.vertices) EXPECT_LE(std::abs(vertex.position.x), 100.001f);
    }
}

TEST_F(ShapesTest, BarsPointAwayFromTheCentre) {
    auto* bars = shape<Common::UI::Unit::Segments>();
    bars->XMax(1);
    bars->SegmentNum(4);
    bars->Rot(0.125f);
    const MeshFill mesh = bars->mesh();
    ASSERT_EQ(mesh.vertices.size(), 64u);
    const Vector3 end = (mesh.vertices[9].position + mesh.vertices[10].position) * 0.5f; // both sides of the end
    EXPECT_NEAR(end.x, 70.71f, 0.01f);
    EXPECT_NEAR(end.y, 70.71f, 0.01f);
    bars->SegmentNum(0);
    EXPECT_TRUE(bars->mesh().vertices.empty());

    auto* grid = shape<Commmon::Grid::RenderUI>();
    grid->reset(2);
    EXPECT_EQ(grid->mesh().vertices.size(), 3u * 8);
    grid->reset(-1);
    EXPECT_TRUE(grid->mesh().vertices.empty());
}
