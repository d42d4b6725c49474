#include "tests/server/Device.h"

using base::Value;

namespace {

// What comes with time: the daily login, and side jobs.
class Days : public testing::Test {
protected:
    Days() : server(LocalServer::beside()), device(server) { device.create(); }
    Value call(const std::string& path, const Value& request = Value::map()) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    LocalServer server;
    Device device;
};

TEST_F(Days, GreetsOnceADayFromTheSecondOneOn) {
    EXPECT_FALSE(call("home/top").contains("event_progresses")) << "a newcomer has nothing to close";
    server.command("clock +1d");
    const Value second = call("home/top");
    ASSERT_TRUE(second.contains("event_progresses"));
    const Value& event = second["event_progresses"][0];
    EXPECT_EQ(event["event_progress"]["detail"]["user_progress"].asInt(), 1);
    EXPECT_EQ(second["resource"]["gold"].asInt64(), 5000 + event["event_rewards"][0]["amount"].asInt64());
    EXPECT_FALSE(call("home/top").contains("event_progresses")) << "the same day";
    server.command("clock +2d");
    EXPECT_EQ(call("home/top")["event_progresses"][0]["event_progress"]["detail"]["user_progress"].asInt(), 2);
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Days, PaysSideJobsWhenTheyAreDone) {
    Value progress = call("arbeit/start_project", Value::map({{"arbeit_project_id", "prj_market"}}))["arbeit_progress"];
    const Value& task = progress["tasks"][0];
    const Value element = Value::map({{"task_work_id", task["task_work_id"]},
                                      {"arbeit_task_id", task["arbeit_task_id"]},
                                      {"unit_ids", Value::list({"cbase_007_01"})}});
    const Value request = Value::map({{"arbeit_task_elements", Value::list({element})}});
    progress = call("arbeit/start_task", request)["arbeit_progress"];
    EXPECT_EQ(progress["tasks"][0]["status_code"].asInt(), 1);
    EXPECT_TRUE(call("arbeit/end_task")["rewards"].size() == 0) << "it isn't over";

    server.command("clock +2h");
    const Value done = call("arbeit/end_task");
    EXPECT_EQ(done["arbeit_progress"]["tasks"][0]["result_code"].asInt(), 1);
    EXPECT_EQ(done["rewards"][0]["amount"].asInt(), 400);
    EXPECT_TRUE(call("arbeit/end_task")["rewards"].size() == 0) << "it is paid once";
    EXPECT_TRUE(call("arbeit/end_project")["rewards"].size() == 0) << "two tasks are left";
    EXPECT_TRUE(server.errors().empty());
}

}
