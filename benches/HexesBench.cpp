/*
 * Times how long HexGround takes to rebuild its map, against filling four Irrlicht mesh buffers by
 * hand. Both sides read the same MapData, and the materials of the ground are set before the first
 * build.
 */
#include "benches/Bench.h"
#include "engine/World.h"
#include "engine/drawing/Material.h"
#include "tests/screens/frontier/PlainGround.h"
#include <irrlicht/CMeshBuffer.h>

using namespace engine;
using namespace Pages::Frame::QuestTop::SubPages::FrontierMap;

namespace {

// The same shapes in Irrlicht's mesh buffers, one for each material.
struct Buffers {
    irr::scene::SMeshBuffer base, side, face, labels;

    static void add(irr::scene::SMeshBuffer& to, Vector3 middle, std::span<const Vector3> corners,
                    std::span<const int> triangles) {
        // Triangles count from the shape's own first corner, so the offset must be read before the
        // corners are added. For the second hexagon first is 6, and 0, 2, 1 becomes 6, 8, 7. The
        // largest buffers reach 2,500 * 6 = 15,000 vertices, which fits the 16-bit indices.
        const irr::u32 first = to.Vertices.size();
        for (const int each : triangles) to.Indices.push_back(irr::u16(first + irr::u32(each)));
        for (const Vector3 corner : corners) {
            const Vector3 at = middle + corner;
            // The normal points straight up, and corners from -1 to 1 map to texture coordinates
            // from 0 to 1.
            to.Vertices.push_back({at.x, at.y, at.z, 0, 1, 0, irr::video::SColor(255, 255, 255, 255),
                                   0.5f + corner.x / 2, 0.5f + corner.z / 2});
        }
    }
    void build(const MapData& map) {
        // The four corners of point all lie at zero, so a label costs four vertices and six
        // indices but covers no area.
        static constexpr Vector3 hexagon[]{{1, 0, 0},  {0.5f, 0, 0.866f},   {-0.5f, 0, 0.866f},
                                           {-1, 0, 0}, {-0.5f, 0, -0.866f}, {0.5f, 0, -0.866f}},
            point[4]{};
        static constexpr int ofHexagon[]{0, 2, 1, 0, 3, 2, 0, 5, 3, 5, 4, 3}, ofPoint[]{0, 1, 2, 2, 1, 3};
        for (auto* buffer : {&base, &side, &face, &labels}) {
            // set_used(0) empties the arrays but keeps their memory, so later runs don't allocate
            // again.
            buffer->Vertices.set_used(0);
            buffer->Indices.set_used(0);
        }
        for (const HexPtr& hex : map.hexes) {
            const Vector3 middle = map.grid.place(hex->cell);
            for (auto* buffer : {&base, &side, &face}) add(*buffer, middle, hexagon, ofHexagon);
            add(labels, middle, point, ofPoint);
        }
        for (auto* buffer : {&base, &side, &face, &labels}) buffer->recalculateBoundingBox();
    }
};

}

// A map of 50 by 50 hexes, built anew as after each step of the player: a base, two plates and a label each.
BENCH(hexes) {
    World world;
    MapData map;
    map.grid = {50, 50};
    for (int i = 0; i < 2500; i++) {
        auto hex = std::make_shared<HexData>();
        hex->cell = {i / 50, i % 50};
        hex->status = HexData::Status::UnLock;
        hex->type = HexData::Type::Enemy;
        hex->buffs = std::make_shared<BuffData>(std::vector<base::Hash>());
        map.hexes.push_back(std::move(hex));
    }
    const Ref<Ground::VisInfoSetList> looks = new Ground::VisInfoSetList;
    // Walks the fields of looks and fills only the one called "enemy_". The value comes as a void
    // pointer, so the cast is right only while that field is a VisInfoSet.
    struct Enemies : Fields {
        void field(const char* name, void* value, const FieldType&, const FieldNote&) override {
            if (std::string_view(name) != "enemy_") return;
            auto& look = *static_cast<Ground::VisInfoSet*>(value);
            look.cellVis_.layers_.resize(2);
            for (auto& layer : look.cellVis_.layers_) layer.mat_ = Material::named("Engine/Sprite");
            look.labelMat_ = Material::named("Engine/Sprite");
        }
    } enemies;
    looks->fields(enemies);

    HexGround* ground = plainGround(looks);
    fieldOf<Ground::VisInfo>(*ground, "baseCVI_").layers_.resize(1);
    fieldOf<Ground::VisInfo>(*ground, "baseCVI_").layers_[0].mat_ = Material::named("Engine/Sprite");
    Buffers theirs;
    bench::compare("hexes", [&] { ground->build(map); }, {{"Irrlicht", [&] { theirs.build(map); }}});
}
