/*
 * Checks how a task rates the characters assigned to it and which result that promises. Each test
 * sets small tables, decodes a record into TaskData and wraps it in an ElemInfo, then assigns and
 * removes characters and looks at the outcome after each step. The record already names some
 * characters, so the rating has to be right before the first assign().
 */
#include "screens/missions/arbeit/TaskRows.h"
#include "net/webapi/records/CommonEvent.h"
#include "tests/tables/GameTables.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

using base::hashName;
using base::Value;
using Common::Arbeit::Window::SubPages::TaskList::TaskHolder::ElemInfo;
using Result = UserData::ArbeitData::TaskData::ResultType;

// Three places, and a talent that is asked for twice.
TEST(ArbeitTask, CountsTalentsAndMovesTheOthersUp) {
    useTestParameters();
    GameTables tables;
    tables.set("arbeit_aptitude", R"({"lift": {"taskPoint": 10}, "cook": {"taskPoint": 5}})");
    tables.set("arbeit_chara_aptitude", R"({"a": {"aptitudes": ["lift"]}, "b": {"aptitudes": ["cook"]}, "c": {}})");
    tables.set("arbeit_task", R"({"carry": {"assignCount": 3, "aptitudes": ["lift", "lift", "cook"],
        "requiredScoreForSuccess": 5, "requiredScoreForGreatSuccess": 25}})");
    const Value record = Value::map({{"arbeit_task_id", "carry"},
                                     {"assigned_unit_ids", Value::list({"b"})},
                                     {"status_code", 0},
                                     {"result_code", 0},
                                     {"score", 0},
                                     {"task_work_id", 7}});
    ElemInfo task(UserData::ArbeitData::TaskData{WebApi::Decoder::CommonArbeitTaskType(record)});
    const auto a = hashName("a"), b = hashName("b"), c = hashName("c");
    // Only b is there, and her "cook" is worth 5. The task requires 5, so reaching the limit is
    // enough.
    EXPECT_EQ(task.result(), Result::Good) << "exactly what is asked for";

    EXPECT_TRUE(task.assign(c));
    // The task asks for "lift" twice, so a brings 2 * 10. With the 5 from b that makes 25, just
    // the limit for great success; c has no talents and adds nothing.
    EXPECT_TRUE(task.assign(a));
    EXPECT_FALSE(task.assign(a)) << "all places are taken";
    EXPECT_EQ(task.AptScore, 25);
    EXPECT_EQ(task.result(), Result::VeryGood);

    // c leaves the middle place, and a moves up from place 2 to 1. Her mark in goodCharaApt moves
    // with her, and the place left empty reads false.
    EXPECT_EQ(task.unassignByIdx(1), c);
    EXPECT_EQ(task.assigned(), (std::vector{b, a}));
    EXPECT_EQ(task.goodCharaApt, (std::vector{true, true, false}));
    // Two are left, so place 2 is empty: the answer is an empty hash and nobody is removed.
    EXPECT_EQ(task.unassignByIdx(2), base::Hash());
    task.unassign(b);
    task.unassign(a);
    EXPECT_EQ(task.AptScore, 0);
    EXPECT_FALSE(task.result()) << "nobody does it";
}

TEST(ArbeitTask, WhoGetOnWellDoItBetter) {
    useTestParameters();
    GameTables tables;
    tables.set("chara_base", R"({"a": {"actressId": "ako"}, "m": {"actressId": "mio"}, "s": {"actressId": "sena"}})");
    tables.set("arbeit_combo", R"({"1": {"actressIds": ["ako", "mio"], "handLowerLimit": 2}})");
    tables.set("arbeit_task", R"({"carry": {"assignCount": 3, "requiredScoreForSuccess": 10,
        "requiredScoreForGreatSuccess": 20}})");
    const Value record = Value::map({{"arbeit_task_id", "carry"},
                                     {"assigned_unit_ids", Value::list({"a", "s"})},
                                     {"status_code", 0},
                                     {"result_code", 0},
                                     {"score", 0},
                                     {"task_work_id", 7}});
    ElemInfo task(UserData::ArbeitData::TaskData{WebApi::Decoder::CommonArbeitTaskType(record)});
    EXPECT_EQ(task.result(), Result::Failer);
    // This task asks for no talents, so the change comes from the pair: ako and mio are the two
    // that the combo needs. Sena belongs to no combo and doesn't disturb it.
    task.assign(hashName("m"));
    EXPECT_EQ(task.result(), Result::Good);
    // Without ako the pair is broken, and the result falls back at once.
    task.unassign(hashName("a"));
    EXPECT_EQ(task.result(), Result::Failer);
}
