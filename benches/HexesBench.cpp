#include "benches/Bench.h"
#include "engine/Material.h"
#include "engine/World.h"
#include "screens/frontier/HexGround.h"
#include "screens/frontier/MatFaderCtrl.h"
#include "screens/frontier/StatueMdl.h"
#include "screens/frontier/VisInfoSetList.h"
#include "tests/FieldOf.h"

using namespace engine;
using namespace Pages::Frame::QuestTop::SubPages::FrontierMap;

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

    auto* ground = Object::create("Ground")->add<HexGround>();
    const auto part = [&]<class T>(const char* name, Ref<T>) {
        fieldOf<Ref<T>>(*ground, name) = Object::create(name)->add<T>();
    };
    for (const char* name : {"cMeshBase_", "cMeshUpper_", "cMeshSearch_"}) part(name, Ref<Ground::CellMesh>());
    for (const char* name : {"statues_", "statuesKeyHint_"}) part(name, Ref<Ground::StatueMdl::Root>());
    part("nMesh_", Ref<Ground::NetMesh>());
    part("lMesh_", Ref<Ground::LabelMesh>());
    part("siMesh_", Ref<Ground::StIconMesh>());
    part("matFaderCtrl_", Ref<Ground::MatFaderCtrl>());
    fieldOf<Ref<Ground::VisInfoSetList>>(*ground, "visInfos_") = looks;
    fieldOf<Ground::VisInfo>(*ground, "baseCVI_").layers_.resize(1);
    fieldOf<Ground::VisInfo>(*ground, "baseCVI_").layers_[0].mat_ = Material::named("Engine/Sprite");
    bench::measure("hexes", [&] { ground->build(map); });
}
