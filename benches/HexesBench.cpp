#include "benches/Bench.h"
#include "engine/Renderer.h"
#include "engine/World.h"
#include "screens/frontier/HexGround.h"
#include "tests/FieldOf.h"

using namespace engine;
using namespace Pages::Frame::QuestTop::SubPages::FrontierMap;

// A map of 50 by 50 hexes, built anew as after each step of the player.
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
    auto* ground = Object::create("Ground")->add<HexGround>();
    for (const char* part : {"plates_", "marks_"}) {
        Object* object = Object::create(part);
        object->add<MeshFilter>();
        fieldOf<Ref<Object>>(*ground, part) = object;
    }
    bench::measure("hexes", [&] { ground->build(map); });
}
