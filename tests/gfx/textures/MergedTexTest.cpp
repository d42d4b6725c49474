/*
 * Tests how small images are packed into shared texture pages, from the allocator that cuts up a
 * page to the manager that loads images by name and tells their users where they lie. The pointer
 * that allocate returns stands for the place and is what deallocate takes back. A last test covers
 * the ground grid, where a cell's flags depend on its neighbours and choose its chip.
 */
#include "gfx/textures/MergedTex.h"
#include "engine/World.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Bundle.h"
#include "gfx/backgrounds/GroundGridMesh.h"
#include "gfx/backgrounds/TiledMesh.h"
#include "launcher/LocalServer.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>

using MergedTex::Manager;
using MergedTex::TextureAllocator;

namespace {

// Writes the place as granted, not as asked for, so that rounding shows in the expected texts. A
// null pointer, the answer when nothing fits, becomes "none".
std::string placeOf(const TextureAllocator::IElement* e) {
    if (!e) return "none";
    return std::to_string(e->PosX) + "," + std::to_string(e->PosY) + " " + std::to_string(e->Width) + "x" +
           std::to_string(e->Height);
}

// Keeps the last part it was told, so a test can read where the manager has put it.
struct Image : MergedTex::Shown {
    Part part{};
    void showPart(const Part& shown) override { part = shown; }
    void showNothing() override { part = {}; }
};

engine::Ref<engine::Texture2D> plain(int width, int height, engine::Colour32 colour) {
    engine::Ref<engine::Texture2D> texture = new engine::Texture2D(width, height);
    texture->setTexels(std::vector<engine::Colour32>(size_t(width * height), colour));
    texture->upload();
    return texture;
}

}

TEST(TextureAllocator, CutsRowsAndPiecesAndJoinsThemAgain) {
    TextureAllocator page(256, 4, 8);
    // Heights are rounded up to a power of two and widths are kept: 100 becomes a row of 128, in
    // which the next piece fits beside it at x = 10.
    const auto* first = page.allocate(10, 100);
    EXPECT_EQ(placeOf(first), "0,0 10x128");
    const auto* second = page.allocate(20, 128);
    EXPECT_EQ(placeOf(second), "10,0 20x128");
    EXPECT_EQ(placeOf(page.allocate(255, 16)), "0,128 256x16") << "a single texel isn't worth a piece";
    EXPECT_EQ(placeOf(page.allocate(1, 257)), "none");
    // The pieces of 10 and 20 and the unused 226 beside them have to join into one of 256, or the
    // next request would not fit at 0,0.
    page.deallocate(first);
    page.deallocate(second);
    EXPECT_EQ(placeOf(page.allocate(256, 128)), "0,0 256x128") << "both are one again";
    // The height of 300 is no power of two. Rows of 256 and 32 leave 12 texels, too few for
    // another row, so even a single texel is refused.
    TextureAllocator odd(300, 4, 8);
    EXPECT_EQ(placeOf(odd.allocate(300, 256)), "0,0 300x256");
    EXPECT_EQ(placeOf(odd.allocate(300, 32)), "0,256 300x32");
    EXPECT_EQ(placeOf(odd.allocate(1, 1)), "none");
}

TEST(TextureAllocator, NeverHandsOutAPlaceTwice) {
    TextureAllocator page(256, 4, 7);
    std::vector<const TextureAllocator::IElement*> used;
    uint32_t random = 7;
    // The unsigned arithmetic wraps by design, and the fixed start gives the same sequence in
    // every run, so a failure can be repeated.
    const auto next = [&](uint32_t most) { return (random = random * 1664525 + 1013904223) % most; };
    for (int i = 0; i < 3000; i++) {
        if (const auto* e = page.allocate(1 + next(90), 1 + next(128))) {
            // Two places are apart if one ends before the other begins, in x or in y. The granted
            // sizes count here, which may exceed the requested ones.
            for (const auto* other : used)
                ASSERT_TRUE(e->PosX >= other->PosX + other->Width || other->PosX >= e->PosX + e->Width ||
                            e->PosY >= other->PosY + other->Height || other->PosY >= e->PosY + e->Height)
                    << placeOf(e) << " over " << placeOf(other);
            used.push_back(e);
        }
        // Two times out of three a random place is given back, so the page keeps filling up and
        // breaking into pieces of mixed sizes.
        if (!used.empty() && next(3)) {
            const size_t gone = next(uint32_t(used.size()));
            page.deallocate(used[gone]);
            used.erase(used.begin() + long(gone));
        }
    }
}

TEST(MergedTex, ImagesShareAPageMoveWhenItIsFullAndGiveTheirPlacesBack) {
    engine::World world;
    engine::Resources::open(LocalServer::world() / "packaged.bundle"); // the placeholder
    // Locals are destroyed in reverse order, and tall and another are still allocated when the
    // manager goes.
    Image a, b, tall, another;                                         // they outlive the manager
    int loads = 0;
    Manager manager(64, 3, 5, 1, [&](const std::string& name) {
        loads++;
        return name == "tall" ? plain(40, 32, {255, 0, 0}) : plain(20, 8, {0, 255, 0});
    });
    // Two users of one name cause one load and get the same place on the same page.
    manager.allocObj({{"small", &a}, {"small", &b}});
    EXPECT_EQ(loads, 1);
    EXPECT_EQ(a.part.page, b.part.page);
    EXPECT_EQ(a.part.uvOffset, b.part.uvOffset);
    EXPECT_FLOAT_EQ(a.part.uvScale.x, 20 / 64.f);
    manager.allocObj({"tall", &tall});
    // Turns the offset from page units into texels and goes on to the middle of the image, where
    // the page must be red.
    const engine::Vector2 at = tall.part.uvOffset * 64 + tall.part.size * 0.5f;
    EXPECT_EQ(tall.part.page->texel(int(at.x), int(at.y)), (engine::Colour{1, 0, 0, 1}));
    manager.allocObj({"another", &another});
    // The place belongs to the name and stays until its last user is gone, so b still holds it
    // after this.
    manager.deallocObj(&a);
    EXPECT_TRUE(manager.isAlreadyAllocated(base::hashName("small")));
    manager.deallocObj(&b);
    EXPECT_FALSE(manager.isAlreadyAllocated(base::hashName("small")));
    // Announced first, because the error logged by the second release of b would otherwise fail
    // the test.
    expectError("the object is already removed or not allocated!");
    manager.deallocObj(&b);
}

TEST(GroundGridMesh, RoadsGoOnWhereTheyMeet) {
    using Grid = Sub::Mesh::GroundGridMesh;
    engine::World world;
    engine::Object* object = engine::Object::create("ground");
    object->add<Sub::Mesh::TiledMesh>();
    auto* grid = object->add<Grid>();
    grid->setup(4, 4, 1);
    grid->add(0, 0);
    EXPECT_EQ(Grid::getChipId(grid->getFlag(0, 0)), 15);
    grid->add(1, 0);
    // 2301 is 0x8FD: the neighbour at 1,0 has cleared the bit 0x02 of the low byte. With the block
    // of four below it becomes 2265, or 0x8D9, where 0x04 and 0x20 are cleared too.
    EXPECT_EQ(grid->getFlag(0, 0), 2301);
    EXPECT_EQ(Grid::getChipId(grid->getFlag(1, 0)), 7);
    // Five cells from -3 on end at 1, so only 0 and 1 are within the grid in each direction.
    grid->fill(-3, -3, 5, 5, true); // two by two of it lie inside
    EXPECT_EQ(grid->getFlag(0, 0), 2265);
    EXPECT_EQ(Grid::getChipId(grid->getFlag(0, 0)), 9);
    grid->remove(1, 1);
    EXPECT_EQ(grid->getFlag(1, 1), Grid::All);
    EXPECT_EQ(grid->getFlag(9, 9), Grid::All);
    // Corners count where the road goes on beside them.
    const int chips[][2] = {{0x10, 16}, {0x14, 37}, {0x1C, 45}, {0x21, 31},
                            {0x43, 43}, {0xC2, 36}, {0xF0, 30}, {0xFF, 15}};
    for (const auto& [flags, chip] : chips) EXPECT_EQ(Grid::getChipId(Grid::Active | flags), chip) << flags;
}
