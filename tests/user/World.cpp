#include "tests/user/World.h"
#include "core/StrId.h"
#include "net/webapi/records/User.h"
#include "tables/gear/Armament_DefaultTableAccessor.h"
#include "tests/tools/TestParameters.h"
#include "user/Unit.h"
#include <regex>

using base::Value;

static std::string withIds(const std::string& text) {
    static const std::regex name("@([a-z0-9_]+)");
    std::string out;
    std::sregex_iterator at(text.begin(), text.end(), name), end;
    size_t done = 0;
    for (; at != end; ++at) {
        out += text.substr(done, static_cast<size_t>(at->position()) - done) +
               std::to_string(StrId::cnv(at->str(1)).value);
        done = static_cast<size_t>(at->position() + at->length());
    }
    return out + text.substr(done);
}

std::shared_ptr<UserData::Chara> inSlot(UserData::PlayerParty::Mode mode, int party, int slot) {
    return UserStatus::Instance()->partySetting.getParty(mode, party)->getPlayerSetting(slot)->Character();
}

void World::add(const std::string& table, const std::string& rows) { tables_.add(table, withIds(rows)); }

World::World() {
    useTestParameters();
    SingletonClassCollection::release();
    const std::string eight = "[10,10,10,10,10,10,10,10]", most = "[90,90,90,90,90,90,90,90]";
    const std::string grows = R"("hpMin":100,"hpMax":900,"longAtkMin":10,"longAtkMax":90,"shortAtkMin":20,
        "shortAtkMax":100,"defMin":1,"defMax":9,"spdMin":5,"spdMax":5,"longAttrMin":)" +
                              eight + R"(,"longAttrMax":)" + most + R"(,"shortAttrMin":)" + eight +
                              R"(,"shortAttrMax":)" + most;
    auto chara = [&](const std::string& id, const std::string& actress, const std::string& more = "") {
        return "\"" + id + "\":{\"id\":\"" + id + "\",\"actressId\":@" + actress + ",\"exActressId\":@ex_" + actress +
               R"(,"defaultCostume":@uniform,"spSkillIds":[@strike,@shower],"passiveSkills":["early","","late","early"],
                   "passiveSkillsOpenLevel":[1,1,20,50],"maxLv":80,"gradeupPowUpRate":50,"costLimit":20,"gradeupLimit":2,
                   "armaSeriesId":@arma_series_000,"armaDefaultId":@adef,"gradeupBonusPatternType":"bonus",)" +
               grows + more + "}";
    };
    add("chara_base", "{" + chara("ako_01", "ako") + "," + chara("umi_01", "umi") + "," +
                          chara("witch_01", "ako", ",\"armaSeriesId\":@arma_series_010") + "}");
    add("chara_skills", R"({"early":{"catalogIds":["guard"]},"late":{"catalogIds":["haste","other"]}})");
    add("bonus", R"({"1":{"gradeupCount":1,"costCapacityBonus":3,"spPointMaxBonusPercent":10,"spStockBonusPercent":5},
                     "2":{"gradeupCount":2,"costCapacityBonus":6,"spPointMaxBonusPercent":20,"spStockBonusPercent":9}})");

    auto piece = [&](const std::string& id, int category, const std::string& more) {
        return "\"" + id + "\":{\"id\":\"" + id + "\",\"category\":" + std::to_string(category) +
               R"(,"armaSeriesId":@arma_series_000,"gradeupType":1,"cost":4,"maxLv":50,"qualityType":@steel,
                   "spPoint":12.9,)" +
               grows + more + "}";
    };
    const std::string isDefault = ",\"isDefault\":true", isWitch = ",\"armaSeriesId\":@arma_series_010";
    add("weapon_base", "{" + piece("fist", 1, isDefault) + "," + piece("sling", 2, isDefault) + "," +
                           piece("wand", 1, isDefault + isWitch) + "," + piece("orb", 2, isDefault + isWitch) + "," +
                           piece("sword", 1, ",\"hpMax\":600") + "," + piece("rifle", 2, "") + "," +
                           piece("broom", 2, isWitch) + "," + piece("stick", 1, ",\"maxLv\":1") + "}");
    add("equipment_base", "{" + piece("sleeve", 1, isDefault) + "," + piece("boot", 2, isDefault) + "," +
                              piece("glove", 1, isDefault + isWitch) + "," + piece("sock", 2, isDefault + isWitch) +
                              "," + piece("shield", 1, "") + "," + piece("skates", 2, "") + "}");
    const std::string tens = "[10,10,10,10,10,10,10,10]";
    const std::string gradeup = R"({"g":{"id":"g","targetGradeupType":1,"targetRarity":1,"gradeupHp":10,"gradeupDef":0,
        "gradeupSpd":0,"gradeupLongAtk":10,"gradeupLongAttr":)" +
                                tens + R"(,"gradeupShortAtk":10,"gradeupShortAttr":)" + tens + "}}";
    add("weapon_gradeup", gradeup);
    add("equipment_gradeup", gradeup);
    add("quality_growth_types", R"({"steel":{"name":"steel_growth"}})");
    add("steel_growth", R"({"3":{"hp":7,"spd":1,"def":1,"longAtk":1,"longAttr":[1,1,1,1,1,1,1,1],"shortAtk":1,
                                 "shortAttr":[1,1]}})");
    add("armament_default", R"({"adef":{"id":"adef","combatMirel":@fist,"shootingMirel":@sling,"armMirel":@sleeve,
        "legMirel":@boot,"combatWitch":@wand,"shootingWitch":@orb,"armWitch":@glove,"legWitch":@sock}})");
    add("armament_exchange_limit", R"({"sword":{"id":"sword","exchangeGroupId":@blades}})");
    add("accessory_base",
        R"({"hat":{"regionMask":1,"attachmentId":@a_hat},"ribbon":{"regionMask":3,"attachmentId":@a_r},
        "watch":{"regionMask":4,"attachmentId":@a_watch}})");

    std::string catalog;
    auto items = [&](int type, std::initializer_list<const char*> ids) {
        for (std::string id : ids) {
            catalog += (catalog.empty() ? "{\"" : ",\"") + id + "\":{\"id\":\"" + id +
                       "\",\"type\":" + std::to_string(type) + ",\"rare\":1}";
        }
    };
    items(10, {"gold", "gem", "energy", "gacha_point"});
    items(15, {"coin"});
    items(30, {"ako_01", "umi_01", "witch_01"});
    items(50, {"fist", "wand", "sword", "stick"});
    items(55, {"sling", "orb", "rifle", "broom"});
    items(70, {"sleeve", "glove", "shield"});
    items(75, {"boot", "sock", "skates"});
    items(100, {"uniform", "dress"});
    items(110, {"hat", "ribbon", "watch"});
    items(120, {"card"});
    items(130, {"cake"});
    items(150, {"cube"});
    items(160, {"hero"});
    items(190, {"iron"});
    items(200, {"ticket"});
    items(220, {"festa_pt"});
    add("catalog", catalog + "}");

    add("defines", R"({"accessoryCostLimit":{"value":3},"cfgDefaultBirthday":{"value":"2001/02/03"},
        "gachaEndOfSsn":{"value":"2030/01/01"},"aprilFoolEventStart":{"value":"2030/04/01"},
        "aprilFoolEventEnd":{"value":"2030/04/02"},"battleScoreReasonFastBreak":{"value":[]},
        "analyzeBulkBonus":{"value":[]},"actressPointScalesByRarity":{"value":[]},
        "tutorialGachaLotCountByRarity":{"value":[]}})");
    add("tutorial_progress",
        R"({"main_intro":{"stepIndex":10,"next":@main_quest},"main_quest":{"stepIndex":20,"next":0},
        "fro_init":{"stepIndex":1,"next":0}})");
    add("tutorial_flag", R"({"seen_gacha":{"flagId":7,"onServer":false},"seen_home":{"flagId":8,"onServer":true}})");
    add("gacha_pt_factor", R"({"0":{"name":"GPF_REST"},"100":{"name":"GPF_WIN"},"1300":{"name":"GPF_NAMED"}})");
    add("stage_mission", R"({"fast":{"name":"MISSION_FAST"}})");
    add("unlock_item", R"({"shop":{"rewardToastMessage":"SHOP_OPEN"}})");
    add("festa", R"({"summer":{"enableFestaReward":true}})");
    add("age_limit", R"({"a":{"fromAge":0,"toAge":15,"community":false,"charge":true,"chargeLimit":5000},
        "b":{"fromAge":20,"toAge":99,"community":true,"charge":true,"chargeLimit":0},
        "c":{"fromAge":16,"toAge":18,"community":true,"charge":true,"chargeLimit":20000}})");
}

World::~World() { SingletonClassCollection::release(); }

// The keys stand in the order of the lists, as the server sends them.
static Value piece(int level, std::vector<Value::Entry> before, std::vector<Value::Entry> after) {
    std::vector<Value::Entry> all{{"atk", 5}, {"def", 5}};
    auto add = [&](std::vector<Value::Entry> entries) { all.insert(all.end(), entries.begin(), entries.end()); };
    add(before);
    add({{"equipped_unit_id", ""},
         {"exp", 0},
         {"gradeup_count", 0},
         {"hp", 5},
         {"is_favorite", false},
         {"level", level},
         {"memoca_slots", Value::list({"card", ""})},
         {"passive_skills", Value::list({"sharp"})},
         {"quality", 0},
         {"spd", 5}});
    add(after);
    return Value::map(all);
}

Value World::weapon(int64_t number, const std::string& id, int level) {
    return piece(level, {}, {{"weapon_id", id}, {"weapon_number", number}});
}

Value World::equipment(int64_t number, const std::string& id, int level) {
    return piece(level, {{"equipment_id", id}, {"equipment_number", number}}, {});
}

Value World::unit(const std::string& id, int64_t wepShort, int64_t wepLong, int64_t arm, int64_t leg) {
    return Value::map({{"unit_id", id},
                       {"level", 5},
                       {"exp", 12},
                       {"gradeup_count", 1},
                       {"created_at", 1000},
                       {"passive_skills", Value::list({"guard"})},
                       {"combat_weapon_number", wepShort},
                       {"shooting_weapon_number", wepLong},
                       {"arm_number", arm},
                       {"leg_number", leg},
                       {"costume_id", "dress"},
                       {"accessory_ids", Value::list({"hat", "watch"})},
                       {"accessory0_id", "hat"},
                       {"accessory1_id", "watch"}});
}

static Value party(int number, const std::string& type, std::vector<Value> units) {
    std::vector<Value> slots;
    for (Value& unit : units) slots.push_back(Value::map({{"unit_id", unit}}));
    return Value::map({{"party_number", number}, {"party_type", type}, {"slots", slots}});
}

static Value actress(const std::string& id) {
    return Value::map({{"actress_id", id}, {"actress_point", 3}, {"love_point", 4}, {"favorite_time", 0}});
}

Value World::property() {
    auto list = [](auto... values) { return Value::list({values...}); };
    return Value::map(
        {{"resource", Value::map({{"energy", 50}, {"gacha_point", 7}, {"gem", 300}, {"gold", 1000}})},
         {"max_resource", Value::map({{"energy", 99}, {"gold", 5000}})},
         {"weapons", list(weapon(1, "sword"), weapon(2, "rifle"), weapon(3, "broom"), weapon(0, "rifle"))},
         {"equipments", list(equipment(5, "shield"), equipment(6, "skates"))},
         {"capacities", Value::map({{"accessory", 10},
                                    {"armament", 100},
                                    {"armament_extension", 200},
                                    {"costume", 10},
                                    {"cube", 30},
                                    {"memoca", 40},
                                    {"memoca_extension", 50}})},
         {"accessories", list("hat", "watch", "hat")},
         {"costumes", list("uniform")},
         {"actresses", list(actress("ako"), actress("umi"))},
         {"units", list(unit("ako_01", 1, 2), unit("umi_01"))},
         {"parties", Value::map({{"0", list(party(0, "normal", {"ako_01", "umi_01", "", "ako_01", "umi_01"}))},
                                 {"1", list(party(2, "multi", {"umi_01"}))}})},
         {"items",
          list(Value::map({{"item_id", "cake"}, {"amount", 2}}), Value::map({{"item_id", "iron"}, {"amount", 5}}))},
         {"memocas", list(Value::map({{"memoca_id", "card"}, {"amount", 3}}))},
         {"tutorial_progress", Value::map({{"main_id", "main_intro"},
                                           {"main_step", 1},
                                           {"frontier_id", "fro_init"},
                                           {"frontier_step", 1},
                                           {"flags", list(8)}})}});
}

void World::load(const Value& property) {
    UserStatus::Instance()->updateUserParams(WebApi::Decoder::Api::User::GetProperty::ResultType(property));
}
