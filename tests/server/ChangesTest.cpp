/*
 * Plays for a while, alters or removes rows of the server's tables, and checks that the account
 * still gets sensible answers. The first test sends a list of such edits through one loop of
 * logins; the others follow helpers, frontiers, festivals, side jobs, sales, missions and friends
 * one at a time. Most go the same way: calls or the owns command bring the account into some
 * state, pack() or takeOut() edits the tables, and the same question is asked again. Where
 * putBack() follows, the old state has to return, and no reward may be paid twice.
 */
#include "tests/server/Changes.h"
#include <functional>

using base::Value;

namespace {

// The names of all things that she has.
std::set<std::string> thingsIn(const Value& all) {
    // A block with a key lists records, of which the key's field is the name; one without a key
    // lists the names themselves.
    const std::pair<const char*, const char*> blocks[] = {
        {"units", "unit_id"},     {"weapons", "weapon_number"}, {"equipments", "equipment_number"},
        {"costumes", nullptr},    {"accessories", nullptr},     {"titles2", "title_id"},
        {"memocas", "memoca_id"}, {"items", "item_id"},         {"arbeit_projects", "arbeit_project_id"}};
    std::set<std::string> things;
    // The block's name goes in front, as in units "cbase_005_01", so that equal names or numbers
    // in two blocks stay two things. Amounts are not looked at.
    for (const auto& [block, key] : blocks)
        for (const Value& one : all[block].asList()) things.insert(block + (" " + (key ? one[key] : one).describe()));
    return things;
}

}

TEST_F(Changes, WhoPlaysGoesOnWithAllThatSheHad) {
    using Do = std::function<void()>;
    using Look = std::function<std::string(const Value&)>;
    // Makes a step that runs later, in the loop below. The pointer is captured by value, which is
    // enough because the callers pass string literals.
    const auto owns = [this](const char* blocks) {
        return [=, this] { server.command("owns " + std::string(blocks)); };
    };
    const auto gone = [this](const char* table, const char* id) { return [=, this] { takeOut(table, id); }; };
    // Puts on her what the cases then take away: weapon 1 is the sword fiw2_calm, and both
    // accessories and the costume have rows of their own.
    const Do dressed = [this] {
        call("unit/modify", Value::map({{"unit_id", "cbase_005_01"},
                                        {"combat_weapon_number", 1},
                                        {"shooting_weapon_number", 6},
                                        {"arm_number", 1},
                                        {"leg_number", 0},
                                        {"accessory_ids", Value::list({"acs2_scarf", "acs2_wings"})},
                                        {"costume_id", "chr1_005_02_001"}}));
    };
    // The row stays, but no longer fits the hand that holds it. The case expects the same as for a
    // sword that is gone: weapon number 0.
    const Do anotherPlace = [this] {
        pack("tables/weapon_base.json", [](const Value& rows) {
            return rows.with("fiw2_calm", rows["fiw2_calm"].with("category", 2)); // a gun now
        });
    };
    // Lets a lesson open something that it didn't open before. Her main_id has to stay where it
    // is, while her flags go from [] to [16].
    const Do earlier = [this] {
        pack("unlocks.json", [](const Value& all) { return all.with("main_3rdBtl", Value::list({"multi_unlock"})); });
    };
    // A reward at 900 points, for one who has 950 already. It holds 100 gold and a title; the case
    // expects the title to come at the next login, but the gold to stay at 5000.
    const Do moreTitles = [this] {
        pack("tables/actress_point_reward.json", [](const Value& rows) {
            return rows.with("fan_mio_900", Value::map({{"actressId", "actress_006_001"},
                                                        {"pointType", 0},
                                                        {"targetValue", 900},
                                                        {"catalogIds", Value::list({"gold", "ttl_festival"})},
                                                        {"amounts", Value::list({100, 1})}}));
        });
    };
    // The row is still there but says nothing. Such a skill drops out of the list and the others
    // move up, unlike a lost accessory, which leaves an empty text in its place.
    const Do forgotten = [this] {
        pack("tables/chara_skills.json", [](const Value& rows) { return rows.with("skill_last_stand", Value::map()); });
    };
    // Looks at the first unit only, the one that dressed has changed.
    const auto worn = [](const char* place) -> Look {
        return [=](const Value& all) { return all["units"][0][place].describe(); };
    };
    // Writes the members of five parties in a row, with a stroke after each party. An empty place
    // reads none, so it shows whether somebody has moved up or only left a gap.
    const Look parties = [](const Value& all) {
        std::string slots;
        for (const size_t party : {0, 1, 2, 3, 7})
            slots += text(all["parties"]["any"][party]["slots"], "unit_id") + "/";
        // Shortens each cbase_005_01 to 005_01. The search begins anew after every cut, until none
        // is left.
        for (size_t at; (at = slots.find("cbase_")) != slots.npos;) slots.erase(at, 6);
        return slots;
    };
    const Look cards = [](const Value& all) { return all["weapons"][2]["memoca_slots"].describe(); };
    const Look title = [](const Value& all) { return all["profile"]["title_id"].describe(); };
    // The whole block is absent when she has no side job, so that is asked first.
    const Look work = [](const Value& all) {
        return all.contains("arbeit_progress") ? all["arbeit_progress"]["arbeit_project_id"].describe() : "none";
    };
    // Main lesson, flags, frontier lesson and the number of expiring items, written without gaps.
    // In the case of the lost main lesson the end goes from 1 to 11: she moves on to
    // main_gachaTicket and gets ten items on the way.
    const Look lessons = [](const Value& all) {
        const Value& progress = all["tutorial_progress"];
        return progress["main_id"].describe() + progress["flags"].describe() + progress["frontier_id"].describe() +
               std::to_string(all["expiration_items"].size());
    };
    // The gold stands behind the titles to show whether a reward has paid more than it should.
    const Look titles = [](const Value& all) {
        return text(all["titles2"], "title_id") + " " + all["resource"]["gold"].describe();
    };

    // One case: before brings the new account into a state, change edits the tables, and look
    // turns the answer of a login into a text, which must equal was before the edit and is after
    // it.
    const struct {
        const char* what;
        Do before, change;
        Look look;
        const char *was, *is;
    } cases[] = {
        {"a dress", dressed, gone("costume_base", "chr1_005_02_001"), worn("costume_id"), "\"chr1_005_02_001\"",
         "\"none\""},
        {"a sword", dressed, gone("weapon_base", "fiw2_calm"), worn("combat_weapon_number"), "1", "0"},
        {"what a sword is", dressed, anotherPlace, worn("combat_weapon_number"), "1", "0"},
        {"a scarf", dressed, gone("accessory_base", "acs2_scarf"), worn("accessory_ids"),
         R"(["acs2_scarf", "acs2_wings"])", R"(["", "acs2_wings"])"},
        {"what a skill is", [] {}, forgotten, worn("passive_skills"),
         R"(["skill_last_stand", "chara_ako", "good_sword", "good_rifle"])",
         R"(["chara_ako", "good_sword", "good_rifle"])"},
        {"a card", [] {}, gone("memoca", "itm3_photo"), cards, R"(["itm3_photo", "none"])", R"(["none", "none"])"},
        {"who leads", [] {}, gone("chara_base", "cbase_005_01"), parties,
         "005_01 006_01 007_01/006_04 007_01 004_01/005_05 none none/none none none/005_01/",
         "006_01 none 007_01/006_04 007_01 004_01/005_05 none none/none none none/006_01/"},
        {"what only the catalogue lacks", [] {}, gone("catalog", "cbase_005_01"), parties,
         "005_01 006_01 007_01/006_04 007_01 004_01/005_05 none none/none none none/005_01/",
         "006_01 none 007_01/006_04 007_01 004_01/005_05 none none/none none none/006_01/"},
        {"a title", [this] { call("user/set_title", Value::map({{"title_id", "ttl_first_fire"}})); },
         gone("title_base", "ttl_first_fire"), title, "\"ttl_first_fire\"", "\"none\""},
        {"a side job", [this] { call("arbeit/start_project", Value::map({{"arbeit_project_id", "prj_market"}})); },
         gone("arbeit_project", "prj_market"), work, "\"prj_market\"", "none"},
        {"a lesson",
         owns(R"({"tutorial_progress": {"main_id": "main_unitEnhance", "main_step": 1500, "frontier_id": "fro_intro",)"
              R"( "frontier_step": 30, "flags": []}})"),
         gone("tutorial_progress", "main_unitEnhance"), lessons, R"("main_unitEnhance"[]"fro_intro"1)",
         R"("main_gachaTicket"[]"fro_intro"11)"},
        {"a frontier's lesson",
         owns(R"({"tutorial_progress": {"frontier_id": "fro_3rdHex", "frontier_step": 300, "flags": [1, 14, 16, 7]}})"),
         gone("tutorial_progress", "fro_3rdHex"), lessons, R"("main_finish"[1, 14, 16, 7]"fro_3rdHex"1)",
         R"("main_finish"[1, 14, 16, 7, 5, 3]"fro_4thHex"1)"},
        {"when something opens",
         owns(R"({"tutorial_progress": {"main_id": "main_unitEnhance", "main_step": 1500, "frontier_id": "fro_intro",)"
              R"( "frontier_step": 30, "flags": []}})"),
         earlier, lessons, R"("main_unitEnhance"[]"fro_intro"1)", R"("main_unitEnhance"[16]"fro_intro"1)"},
        {"what her points bring",
         owns(
             R"({"actresses": [{"actress_id": "actress_006_001", "actress_point": 950, "favorite_time": 0, "love_point": 0}]})"),
         moreTitles, titles, "ttl_first_fire ttl_mio_fan1 ttl_mio_fan2 5000",
         "ttl_first_fire ttl_mio_fan1 ttl_mio_fan2 ttl_festival 5000"},
    };
    for (const auto& [what, before, change, look, was, is] : cases) {
        SCOPED_TRACE(what);
        // Each case has a new player, so that nothing owned or worn in the one before can play a
        // part.
        begin();
        before();
        const Value first = logIn();
        EXPECT_EQ(look(first), was);
        // A login may itself put things right. The second one shows that nothing was left to do
        // before the edit, so that whatever differs later comes from the edit.
        EXPECT_EQ(logIn(), first) << "all is in order";
        change();
        const Value after = logIn();
        EXPECT_EQ(look(after), is);
        EXPECT_EQ(logIn(), after) << "nothing comes twice";
        putBack();
        // Both sets are sorted, as includes() needs. She may have more than at first, such as the
        // gifts of a lesson that was passed over, but no name may be lost. What she wears is not
        // compared here.
        EXPECT_TRUE(std::ranges::includes(thingsIn(logIn()), thingsIn(first))) << "nothing is missing";
    }
}

// One that was made before there were frontiers.
TEST_F(Changes, AnAccountWithoutAKeyIsLeftAloneThere) {
    expected = "tutorial_progress.frontier_";
    // The block is cleared first because owns keeps the keys that it isn't given: in the case of
    // the frontier's lesson above, main_id is still there though only other keys were set. Without
    // this line her frontier_id would remain.
    server.command(R"(owns {"tutorial_progress": null})");
    server.command(
        R"(owns {"tutorial_progress": {"main_id": "main_finish", "main_step": 2000, "flags": [14, 1, 16]}})");
    takeOut("tutorial_progress", "fro_finish");
    const Value progress = logIn()["tutorial_progress"];
    EXPECT_FALSE(progress.contains("frontier_id"));
    // The three flags are those given above; none is added for a frontier that she has no record
    // of.
    EXPECT_EQ(progress["flags"].size(), 3u);
}

// Her lesson is gone, and so is what the next one gives, so she can't be moved on. The login must
// still succeed and leave her where she was, with no more than an error in the server's list.
TEST_F(Changes, AWrongRowKeepsNobodyOut) {
    expected = "her lessons is left out";
    server.command(R"(owns {"tutorial_progress": {"main_id": "main_unitEnhance", "main_step": 1500}})");
    takeOut("tutorial_progress", "main_unitEnhance");
    takeOut("tutorial_progress", "ticket_001_01"); // the next one's gift
    EXPECT_EQ(logIn()["tutorial_progress"]["main_id"].asText(), "main_unitEnhance");
    // TearDown() only forgives the expected error and doesn't ask for it, so its presence is
    // checked here.
    EXPECT_FALSE(server.errors().empty());
}

// Her player may not have been here since.
TEST_F(Changes, AHelperComesInWhatThereIs) {
    // Kept before begin() puts another player's device in place of this one.
    const int owner = device->user;
    call("unit/modify", Value::map({{"unit_id", "cbase_005_01"},
                                    {"combat_weapon_number", 1},
                                    {"shooting_weapon_number", 6},
                                    {"arm_number", 0},
                                    {"leg_number", 0},
                                    {"costume_id", "chr1_005_02_001"}}));
    // From here on a second player asks. The owner doesn't log in again, so the answer itself has
    // to leave out what is gone, without a login of hers to put it right.
    begin();
    const auto helper = [&] {
        return call("user/get_other_user", Value::map({{"target_user_id", owner}}))["other_user"];
    };
    EXPECT_EQ(helper()["unit"]["costume_id"].asText(), "chr1_005_02_001");
    takeOut("costume_base", "chr1_005_02_001");
    takeOut("weapon_base", "fiw2_calm");
    EXPECT_EQ(helper()["unit"]["costume_id"].asText(), "none");
    EXPECT_EQ(helper()["unit"]["combat_weapon_number"].asInt(), 0);
    // Only now does the unit herself go. Until then the costume and the weapon fell back to none
    // and 0 on the same unit.
    takeOut("chara_base", "cbase_005_01");
    EXPECT_EQ(helper()["unit"]["unit_id"].asText(), "cbase_006_01") << "the next one whom she has";
}

TEST_F(Changes, AFrontierGoesOnWithWhatThereIs) {
    const auto at = [this](const char* path, int hex = 0) {
        return call(std::string("frontier/") + path, Value::map({{"frontier_id", "fro_std_001"}, {"hex_id", hex}}));
    };
    const auto top = [&] { return call("frontier/top", Value::map({{"frontier_id", "fro_std_001"}})); };
    // Gives 0 for a hex that the answer doesn't list, which none of the three states below equals.
    const auto statusOf = [&](int hex) {
        for (const Value& record : top()["hexes"].asList())
            if (record["hex_id"].asInt() == hex) return record["status"].asInt();
        return 0;
    };
    enum { Locked = 30, Open = 40, Cleared = 50 };
    // Takes the hex out of the map's own table alone; takeOut() would edit the catalogue too.
    const auto takeHex = [this](const char* hex) {
        pack("tables/fro_map_001_hex.json", [&](const Value& rows) { return rows.without(hex); });
    };
    // Taking hex 2 opens hex 7, which shows that the map has noted it.
    at("occupy_hex", 2);
    EXPECT_EQ(statusOf(7), Open);
    takeHex("2");
    // The hex is no longer listed, while hex 1 stays cleared. Her record of hex 2 must outlast its
    // absence, for it is cleared again as soon as the row is back.
    EXPECT_EQ(statusOf(2), 0);
    EXPECT_EQ(statusOf(1), Cleared);
    putBack();
    EXPECT_EQ(statusOf(2), Cleared);
    // The status is 1 for a hex that she already holds, where the first taking of one below gives
    // 0.
    EXPECT_EQ(at("occupy_hex", 2)["status"].asInt(), 1) << "its rewards come once";

    // Without its first map the frontier shows the second. Looking at it must not bind her to it,
    // so the first returns with her progress; the second round shows that the first one left no
    // trace either.
    for (int visit = 0; visit < 2; ++visit) {
        takeOut("frontier_map", "fro_map_001");
        EXPECT_EQ(top()["frontier"]["map_id"].asText(), "fro_map_002");
        putBack();
        EXPECT_EQ(statusOf(2), Cleared) << "she has done nothing on the other one";
    }
    takeOut("frontier_map", "fro_map_001");
    // Now she takes a hex on the second map, and that decides it: the return of the first one no
    // longer brings her back.
    EXPECT_EQ(at("occupy_hex", 3)["status"].asInt(), 0);
    putBack();
    EXPECT_EQ(top()["frontier"]["map_id"].asText(), "fro_map_002") << "she has left the first one";
    // Behind the last one there is nothing to do, until it comes back.
    const Value before = top();
    // With the second map gone too far ahead to go on from, she is shown the first again, with
    // status 3 and every hex cleared. This is for show only: once the second is back, the answer
    // equals the one from before.
    takeOut("frontier_map", "fro_map_002");
    const Value without = top();
    EXPECT_EQ(without["frontier"]["map_id"].asText(), "fro_map_001");
    EXPECT_EQ(without["frontier"]["status"].asInt(), 3);
    for (const Value& hex : without["hexes"].asList()) EXPECT_EQ(hex["status"].asInt(), Cleared);
    putBack();
    EXPECT_EQ(top(), before);
}

// Her record names the map, but not its place among the others, so no next map can be found when
// it goes. Only frontier/top may fail for that; the login and the home screen must answer as ever,
// and the map's return mends it all.
TEST_F(Changes, WhereSheStoodBeforeMapsHadPlacesOnlyHerFrontierFails) {
    server.command(R"(owns {"frontiers": {"fro_std_001": {"map": "fro_map_001", "cleared": [1, 2], "released": [], )"
                   R"("keys": [0, 0, 0, 0, 0, 0], "hours": {}}}})");
    takeOut("frontier_map", "fro_map_001");
    const Value frontier = Value::map({{"frontier_id", "fro_std_001"}});
    expected = "fro_map_001 is gone";
    // Goes to the device directly, because call() would fail the test on an answer that isn't a
    // success.
    EXPECT_EQ(device->call("api/v2/frontier/top", frontier).status, 500);
    logIn();
    call("home/top");
    putBack();
    EXPECT_EQ(call("frontier/top", frontier)["frontier"]["map_id"].asText(), "fro_map_001");
}

TEST_F(Changes, WhoHasBuiltMoreThanThereIsStandsAtTheLast) {
    const Value street = Value::map({{"festa_id", "festa_002"}}), festival = Value::map({{"festa_id", "festa_001"}});
    // One line for the whole street: the facilities in the order of the answer, then the product.
    const auto stands = [&] {
        const Value info = call("festa/get_info", street);
        return text(info["facilities"], "facility_id") + " " + std::string(info["product"]["product_id"].asText());
    };
    stands();
    // Gives her enough of everything for all the investments below, so that none fails for want of
    // material.
    server.command(
        R"(owns {"festa_resources": [{"festa_resource_id": "fep_lantern", "amount": 9000},)"
        R"( {"festa_resource_id": "fer_wood", "amount": 99}, {"festa_resource_id": "fer_paper", "amount": 99},)"
        R"( {"festa_resource_id": "fer_oil", "amount": 99}]})");
    // Seven investments bring the product to fes2_town_8, and one in each of two noodle houses
    // brings that facility to fes2_noodles_3.
    for (int step = 1; step < 8; ++step) call("buildfesta/invest_product", street);
    for (const char* house : {"fes2_noodles_1", "fes2_noodles_2"})
        call("buildfesta/invest_facility", street.with("facility_id", house));
    const std::string before = "fes2_noodles_3 fes2_radio_1 fes2_rings_1 fes2_beans_1 fes2_stars_1 fes2_town_8";
    EXPECT_EQ(stands(), before);
    // Edits one table for several ids at once and leaves the catalogue alone. The rows come by
    // value so that each removal can build on the last.
    const auto without = [this](const char* table, const std::vector<const char*>& ids) {
        pack(std::string("tables/") + table + ".json", [&](Value rows) {
            for (const char* id : ids) rows = rows.without(id);
            return rows;
        });
    };
    // Of the noodles only the third step goes, so she stands at the second. Of the radio all three
    // go, so it vanishes from the street. The product loses steps 7 and 8 and falls back to
    // fes2_town_6.
    without("festa_facility", {"fes2_noodles_3", "fes2_radio_1", "fes2_radio_2", "fes2_radio_3"});
    without("festa_product", {"fes2_town_7", "fes2_town_8"});
    EXPECT_EQ(stands(), "fes2_noodles_2 fes2_rings_1 fes2_beans_1 fes2_stars_1 fes2_town_6");
    // She stands at the last step that there is, so investing again is answered without an error
    // but brings nothing. It mustn't touch her record either: after putBack() she stands exactly
    // where she did before.
    EXPECT_EQ(call("buildfesta/invest_product", street)["rewards"].size(), 0u);
    EXPECT_EQ(call("buildfesta/invest_facility", street.with("facility_id", "fes2_noodles_2"))["rewards"].size(), 0u);
    putBack();
    EXPECT_EQ(stands(), before);

    server.command("clock +14d");
    call("festa/get_info", festival);
    server.command(R"(owns {"festa_resources": [{"festa_resource_id": "fep_light", "amount": 1000}]})");
    EXPECT_EQ(call("festa/receive_rewards", festival)["reward_array"].size(), 4u);
    // All four rewards are taken by now. The list is cut to its first, so she has received more
    // than it holds.
    pack("festas.json", [](const Value& all) {
        const Value& festa = all["festa_001"];
        return all.with("festa_001", festa.with("rewards", Value::list({festa["rewards"][0]})));
    });
    // A point of -1 says that no reward is left to come.
    EXPECT_EQ(call("festa/get_info", festival)["user_festa"]["next_reward"]["point"].asInt(), -1);
    putBack();
    // The three that were cut away are back, and she has had them already, so nothing is paid.
    EXPECT_EQ(call("festa/receive_rewards", festival)["reward_array"].size(), 0u);
}

TEST_F(Changes, ASideJobEndsWhateverItAsksFor) {
    const Value begun = call("arbeit/start_project", Value::map({{"arbeit_project_id", "prj_market"}}));
    // Starts the task at the given place with one unit, spoils a table while the task runs, and
    // tells whether it still ended. With a column, every row loses that column; with a null
    // column, every row goes.
    const auto endsWithout = [&](size_t place, const char* unit, const std::string& table, const char* column) {
        const Value& task = begun["arbeit_progress"]["tasks"][place];
        const Value element = Value::map({{"task_work_id", task["task_work_id"]},
                                          {"arbeit_task_id", task["arbeit_task_id"]},
                                          {"unit_ids", Value::list({unit})}});
        call("arbeit/start_task", Value::map({{"arbeit_task_elements", Value::list({element})}}));
        pack("tables/" + table + ".json", [&](Value rows) {
            for (auto [id, row] : Value(rows).asMap())
                rows = column ? rows.with(id.string(), row.without(column)) : rows.without(id.string());
            return rows;
        });
        // The clock moves and the task ends while the table is still spoiled; putting it back
        // sooner would test nothing.
        server.command("clock +2h");
        const Value ended = call("arbeit/end_task")["arbeit_progress"]["tasks"][place];
        putBack();
        return ended["status_code"].asInt() > task["status_code"].asInt() + 1; // it has run, and is over
    };
    // Both tasks belong to the one project begun above. The first runs without the aptitudes that
    // its rows ask for, the second without any row in the table of aptitudes.
    EXPECT_TRUE(endsWithout(0, "cbase_007_01", "arbeit_task", "aptitudes"));
    EXPECT_TRUE(endsWithout(1, "cbase_006_01", "arbeit_aptitude", nullptr));
}

TEST_F(Changes, ASideJobGoesOnWithoutATaskThatIsGone) {
    const auto start = [this] {
        return call("arbeit/start_project", Value::map({{"arbeit_project_id", "prj_market"}}))["arbeit_progress"];
    };
    const Value begun = start();
    std::vector<Value> elements;
    // Only the first two tasks are started, by two different units; task_carry is not among them.
    for (const size_t place : {0, 1}) {
        const Value& task = begun["tasks"][place];
        elements.push_back(Value::map({{"task_work_id", task["task_work_id"]},
                                       {"arbeit_task_id", task["arbeit_task_id"]},
                                       {"unit_ids", Value::list({place ? "cbase_006_01" : "cbase_007_01"})}}));
    }
    call("arbeit/start_task", Value::map({{"arbeit_task_elements", elements}}));
    server.command("clock +3h");
    // Removes the tasks' rows and logs in, and returns what the login then says of the side job.
    const auto without = [this](const std::vector<const char*>& tasks) {
        pack("tables/arbeit_task.json", [&](Value rows) {
            for (const char* task : tasks) rows = rows.without(task);
            return rows;
        });
        return logIn()["arbeit_progress"];
    };
    // A task that was never started leaves the list, and the two that were started stay in their
    // order.
    EXPECT_EQ(text(without({"task_carry"})["tasks"], "arbeit_task_id"), "task_stall task_cat");
    call("arbeit/end_task");
    // With task_cat gone too, only task_stall is left, and the project can be ended with its two
    // rewards.
    const Value ended = without({"task_cat"}); // the only one that was still to be done
    EXPECT_EQ(text(ended["tasks"], "arbeit_task_id"), "task_stall");
    EXPECT_EQ(call("arbeit/end_project")["rewards"].size(), 2u);

    putBack();
    takeOut("chara_base", "cbase_006_01");
    EXPECT_EQ(call("arbeit/abort_project")["arbeit_progress"]["tasks"].size(), 0u);
    // Gives her the project once more, so that it can be started again. The units offered for it
    // must not include the one whose row is gone.
    server.command(R"(owns {"arbeit_projects": [{"arbeit_project_id": "prj_market", "amount": 1}]})");
    EXPECT_FALSE(contains(start()["pooled_unit_ids"], "cbase_006_01"));
}

// Weapon 9 can't be sold while cbase_006_01 is there, because it is in use. Once her row is gone
// nobody wears it, and after a login the same request succeeds.
TEST_F(Changes, WhatAGirlWoreWhoIsGoneCanBeSold) {
    const Value piece = Value::map({{"weapon_numbers", Value::list({9})},
                                    {"equipment_numbers", Value::list({})},
                                    {"catalog_ids", Value::list({})}});
    expected = "is in use";
    EXPECT_EQ(device->call("api/v2/armament/sell", piece).status, 500);
    takeOut("chara_base", "cbase_006_01");
    logIn();
    call("armament/sell", piece);
}

TEST_F(Changes, ANewRowIsEarnedAndPaysNothingElseAgain) {
    // Nine hours are added before the division, so the number changes at midnight in Japan. At
    // 15:00 UTC on the first day of the epoch, 54000 + 32400 = 86400 gives day 1.
    const int64_t day = (time(nullptr) + 9 * 3600) / 86400; // in Japan
    server.command(R"(owns {"deeds": {"day": )" + std::to_string(day) +
                   R"(, "today": {"daily_clear": 1}, "ever": {"20": 40, "60": 100}}})");
    // Tries to end every mission on the list, done or not, and returns how many rewards came of
    // it.
    const auto missions = [&] {
        std::vector<Value> numbers;
        for (const Value& one : call("dailymission/get_missions")["missions"].asList())
            numbers.push_back(one["mission_number"]);
        const Value ended = call("dailymission/end_missions", Value::map({{"mission_numbers", numbers}}));
        return ended["received_rewards"].size();
    };
    EXPECT_NE(missions(), 0u);
    // Builds the table anew to put a row in front, which moves each of the old ones down by one
    // place. What has been paid must not be paid again because of that.
    pack("tables/daily_mission.json", [](const Value& rows) {
        Value::Map all;
        all.set("daily_first", rows["daily_clear"]);
        for (auto [id, row] : rows.asMap()) all.set(id.string(), row);
        return Value(all);
    });
    EXPECT_EQ(missions(), 0u);

    const auto cells = [&] { return call("home/bingo")["detail"]["mission_rewards"].size(); };
    cells();
    // The first cell of the card now asks for 5 of a new kind of deed, which is tied to number 20.
    // She has 40 of those from before, well over 5, and still no cell may be paid.
    pack("tables/bingo_mission_category.json",
         [](const Value& rows) { return rows.with("bingo_new", rows["bingo_clear"]); });
    pack("bingo.json", [](const Value& all) { return all.with("deeds", all["deeds"].with("bingo_new", 20)); });
    pack("tables/bingo_001_missions.json", [](const Value& rows) {
        return rows.with("1", rows["1"].with("categoryId", "bingo_new").with("values", Value::list({"5"})));
    });
    EXPECT_EQ(cells(), 0u) << "what she has done before doesn't count";

    server.command("clock +14d");
    const Value festival = Value::map({{"festa_id", "festa_001"}});
    // Takes whatever is due and writes the points of each reward with a space behind it, so the
    // text ends in one.
    const auto rewards = [&] {
        std::string points;
        for (const Value& one : call("festa/receive_rewards", festival)["reward_array"].asList())
            points += one["point"].describe() + " ";
        return points;
    };
    call("festa/get_info", festival);
    server.command(R"(owns {"festa_resources": [{"festa_resource_id": "fep_light", "amount": 350}]})");
    EXPECT_EQ(rewards(), "100 300 ");
    // Puts a reward for 50 points in front of the two that she has taken. If only their number
    // were remembered, 50 and 100 would pass for taken and 300 would be paid twice.
    pack("festas.json", [](const Value& all) {
        const Value& festa = all["festa_001"];
        std::vector<Value> more{Value::map({{"point", 50}, {"goods", Value::list({Value::list({"gold", 100})})}})};
        for (const Value& reward : festa["rewards"].asList()) more.push_back(reward);
        return all.with("festa_001", festa.with("rewards", more));
    });
    // The next reward is the new one, although 50 lies below the 100 and 300 that she has had.
    EXPECT_EQ(call("festa/get_info", festival)["user_festa"]["next_reward"]["point"].asInt(), 50);
    EXPECT_EQ(rewards(), "50 ");
}

TEST_F(Changes, FriendsStayWhoTheyAre) {
    // Returns the names of those whom she follows, in quotes and without gaps, and checks each
    // time that the count agrees with the list.
    const auto friends = [this] {
        std::string names;
        const Value all =
            call("user/get_follow", Value::map({{"page", 0}, {"per_page", 50}, {"sort_type", 0}, {"sort_order", 0}}));
        for (const Value& one : all["following"].asList()) names += one["profile"]["name"].describe();
        EXPECT_EQ(all["following_count"].asInt64(), all["following"].size()) << "who is gone takes no place";
        return names;
    };
    for (const int64_t id : {900'000'001, 900'000'003}) call("user/follow", Value::map({{"target_user_id", id}}));
    EXPECT_NE(friends().find("ハルカ"), std::string::npos);
    // Drops the first of the residents, whom she follows. The other one has to stay in her list,
    // under the right name, although everyone has moved up by one place.
    pack("residents.json", [](const Value& all) {
        const auto residents = all["residents"].asList();
        return all.with("residents", std::vector<Value>(residents.begin() + 1, residents.end()));
    });
    EXPECT_EQ(friends(), "\"Kei\"");
}
