// The small world of the tests, with as many kinds of armaments as a long-time player has.
#include "tests/tools/TestParameters.h"
#include "tests/user/World.cpp"

#include "base/MsgPack.h"
#include "benches/Bench.h"
#include <msgpack.hpp>
#include <nlohmann/json.hpp>

static std::string nameOf(const char* kind, int i) {
    return std::string(kind) + "_005_" + std::to_string(100 + i % 450);
}

static void addArmaments(World& world) {
    std::string weapons, equipments, catalog;
    const std::string eight = "[10,20,30,40,50,60,70,80]";
    auto row = [&](const std::string& id, int category) {
        return "\"" + id + "\":{\"id\":\"" + id + "\",\"category\":" + std::to_string(category) +
               R"(,"armaSeriesId":@arma_series_000,"gradeupType":1,"cost":4,"maxLv":50,"qualityType":@steel,
                   "hpMin":100,"hpMax":900,"longAtkMin":10,"longAtkMax":90,"shortAtkMin":20,"shortAtkMax":100,
                   "defMin":1,"defMax":9,"spdMin":5,"spdMax":9,"longAttrMin":)" +
               eight + R"(,"longAttrMax":)" + eight + R"(,"shortAttrMin":)" + eight + R"(,"shortAttrMax":)" + eight +
               "},";
    };
    auto item = [](const std::string& id, int type) {
        return "\"" + id + "\":{\"id\":\"" + id + "\",\"type\":" + std::to_string(type) + ",\"rare\":1},";
    };
    for (int i = 0; i < 450; ++i) {
        weapons += row(nameOf("wep", i), 1 + i % 2);
        equipments += row(nameOf("eqp", i), 1 + i % 2);
        catalog += item(nameOf("wep", i), 50 + i % 2 * 5) + item(nameOf("eqp", i), 70 + i % 2 * 5);
    }
    auto table = [](std::string rows) { return "{" + rows.substr(0, rows.size() - 1) + "}"; };
    world.add("weapon_base", table(weapons));
    world.add("equipment_base", table(equipments));
    world.add("catalog", table(catalog));
}

static Value owned(Value piece, int i) {
    return piece.with("atk", 120 + i % 300)
        .with("def", 40 + i % 90)
        .with("hp", 500 + i % 400)
        .with("spd", i % 50)
        .with("exp", i * 37)
        .with("gradeup_count", i % 5)
        .with("quality", i % 4 ? 0 : 3)
        .with("equipped_unit_id", i % 50 ? "" : "cbase_005_01")
        .with("passive_skills", Value::list({"psv_attack_up_001", "psv_guard_up_002"}))
        .with("memoca_slots", Value::list({i % 3 ? "" : "memoca_0012", ""}));
}

// From the bytes of a property answer to a filled state with all its levels, beside libraries that only read the bytes.
BENCH(webapi_state) {
    World world;
    addArmaments(world);
    std::vector<Value> weapons, equipments;
    for (int i = 0; i < 10000; ++i) {
        weapons.push_back(owned(World::weapon(700000000000 + i, nameOf("wep", i), 1 + i % 50), i));
        equipments.push_back(owned(World::equipment(800000000000 + i, nameOf("eqp", i), 1 + i % 50), i));
    }
    Value answer = Value::map(
        {{"result_code", 0},
         {"server_time", 1700000000},
         {"result", Value::map({{"parties", Value::map()}, {"weapons", weapons}, {"equipments", equipments}})}});
    base::Bytes packed = MsgPack::JsonTablePacker::Pack(answer);
    auto ours = [&] {
        WebApi::Decoder::Api::User::GetProperty property(MsgPack::JsonTablePacker::UnpackHashtable(packed));
        UserStatus::Instance()->updateUserParams(property.Result());
    };
    ours();
    if (UserStatus::Instance()->weaponList.Count() != 10000) throw std::runtime_error("the state isn't filled");
    auto bytes = reinterpret_cast<const char*>(packed.data());
    bench::compare("webapi-state", ours,
                   {{"msgpack-cxx", [&] { bench::keep(msgpack::unpack(bytes, packed.size())); }}});
    // Apart from the other: what it frees costs whoever allocates next.
    bench::compare("webapi-state-json", ours,
                   {{"nlohmann-json", [&] { bench::keep(nlohmann::json::from_msgpack(packed)); }}});
}
