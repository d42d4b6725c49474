#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonPlayer.h"
#include "tests/Errors.h"
#include "tests/user/World.h"
#include "user/AgeAuthority.h"
#include <gmock/gmock.h>

using namespace UserData;
using namespace WebApi::Decoder;
using base::DateTime;
using base::Value;
using testing::ElementsAre;

namespace {

// The server's clock shows 1000 seconds, until the test moves it on.
class Stores : public testing::Test {
protected:
    Stores() {
        engine::device().now = [] { return DateTime::min(); };
        now_ = Timer::ServerClock::refreshAndGetLastClientTime(); // it never runs backwards
        engine::device().now = [this] { return now_; };
        Timer::ServerClock::reset();
        Timer::ServerClock::update(1000);
    }
    ~Stores() override {
        engine::device() = device_;
        Timer::ServerClock::reset();
    }
    void clockShows(int64_t seconds) {
        now_ = now_ + base::TimeSpan::ofSeconds(seconds - Timer::ServerClock::CurrentUTS());
    }

    World world;

private:
    engine::Device device_ = engine::device();
    DateTime now_;
};

TEST_F(Stores, TicketsAreGoneAtTheirSecond) {
    ExpItems items;
    items.add({1, id("ticket"), 1010});
    items.add({2, id("ticket"), 1011});
    items.add({2, id("ticket"), 1012});
    clockShows(1009);
    EXPECT_EQ(items.getAmount(id("ticket")), 3);
    int walked = 0;
    for (auto pieces : items) {
        clockShows(1010);
        for (auto& piece : pieces) walked += items.getAmount(piece.cid) > 0; // drops the first while we walk
    }
    EXPECT_EQ(walked, 3);
    EXPECT_EQ(items.getAmount(id("ticket")), 2);
    items.tryRemove(2);
    items.tryRemove(9);
    EXPECT_EQ((*items.begin())[0].expireAt, 1012);
    clockShows(1012);
    EXPECT_FALSE(items.begin() != nullptr); // also when nobody has asked for an amount
    EXPECT_EQ(items.getAmount(id("cake")), 0);
}

TEST_F(Stores, FestaIsOpenThenOnlyItsShop) {
    Festa festa;
    EXPECT_FALSE(festa.IsOpening());
    Value data =
        Value::map({{"festa_id", "summer"}, {"start_at", 1010}, {"distribution_end_at", 1020}, {"end_at", 1030}});
    festa.update(CommonFestaType(data));
    std::string phases; // second by second, or nearly
    for (int second : {1009, 1010, 1019, 1020, 1029, 1030}) {
        clockShows(second);
        phases += festa.IsOpening() ? 'o' : festa.IsShopOnlyTime() ? 's' : '-';
        EXPECT_EQ(festa.needShowAdvCharaNow(), festa.IsOpening());
    }
    EXPECT_EQ(phases, "-ooss-");
    EXPECT_EQ(festa.RawData().EndAt(), 1030);
    festa.update(CommonFestaType(data.without("distribution_end_at")));
    EXPECT_FALSE(festa.IsShopOnlyTime());
    festa.update({});
    EXPECT_FALSE(festa.RawData());
}

TEST_F(Stores, AnalysisSlotsOpenASecondAfterTheyAreReady) {
    AnalyzeSlots slots;
    auto order = [](int index, int64_t readyAt, int status = 1) {
        return CommonAnalyzeOrderType(
            Value::map({{"order_index", index}, {"ready_at", readyAt}, {"remain_count", 0}, {"status", status}}));
    };
    EXPECT_FALSE(slots.CanAnalyze());
    slots.refresh(order(2, 1010));
    EXPECT_TRUE(slots.isOpen(0));
    slots.refresh(order(0, 1010));
    slots.refresh(order(1, 1020));
    EXPECT_FALSE(slots.CanAnalyze());
    clockShows(1010);
    EXPECT_FALSE(slots.isOpen(2));
    EXPECT_EQ(slots.endAt(2), 1010);
    clockShows(1011);
    EXPECT_TRUE(slots.isOpen(2));
    EXPECT_EQ(slots.endAt(2), 0);
    slots.refresh(order(1, 1020, 0));
    EXPECT_TRUE(slots.isOpen(1));
    EXPECT_EQ(slots.endAt(3), -1);
    slots.refresh(order(-1, 1020));
    slots.refresh(order(64, 1020));
    EXPECT_EQ(slots.endAt(3), -1);
}

TEST_F(Stores, SideJobsEndWithTheirFirstTask) {
    auto task = [](int number, int status, int64_t readyAt) {
        return Value::map({{"arbeit_task_id", "sweep"},
                           {"task_work_id", number},
                           {"assigned_unit_ids", Value::list({"ako_01"})},
                           {"result_code", 2},
                           {"score", 5},
                           {"status_code", status},
                           {"task_ready_at", readyAt}});
    };
    Value progress = Value::map({{"arbeit_project_id", "cafe"},
                                 {"pooled_unit_ids", Value::list({})},
                                 {"status_code", 1},
                                 {"last_inspection_status_code", 1},
                                 {"tasks", Value::list({task(1, 1, 1000), task(2, 1, 900), task(3, 2, 800)})}});
    ArbeitData data;
    data.reset(CommonArbeitProgressType(progress));
    EXPECT_EQ(data.progressData.EndAt(), 900);
    EXPECT_TRUE(data.progressData.IsWorking());
    EXPECT_FALSE(data.progressData.IsEnableMidRwd());
    EXPECT_TRUE(data.progressData.IsEnableCompRwd());
    EXPECT_EQ(data.progressData.Tasks().at(3).Result(), ArbeitData::TaskData::ResultType::VeryGood);
    data.reset(CommonArbeitProgressType(progress.with("tasks", Value::list({task(3, 2, 800)}))));
    EXPECT_EQ(data.progressData.PrjId(), id("cafe"));
    EXPECT_FALSE(data.progressData.IsWorking());

    auto reset = [&](std::initializer_list<std::pair<const char*, int>> projects) {
        std::vector<Value> list;
        for (auto& [name, amount] : projects)
            list.push_back(Value::map({{"arbeit_project_id", name}, {"amount", amount}}));
        data.reset(WebApi::Records<CommonArbeitProjectType>(Value(list)));
    };
    reset({{"cafe", 2}, {"shop", 1}});
    reset({{"cafe", 0}, {"shop", 3}, {"bar", 0}});
    EXPECT_EQ(data.Projects().Keys(), std::vector{id("shop")});
    EXPECT_EQ(data.Projects()[id("shop")].Amount(), 3);
}

TEST_F(Stores, TutorialStepsAreOneChain) {
    TutorialData tutorial;
    auto progress = [](const char* main, std::vector<Value> flags) {
        return CommonTutorialProgressType(
            Value::map({{"main_id", main}, {"frontier_id", "fro_init"}, {"flags", flags}}));
    };
    EXPECT_EQ(tutorial.CurMainProg(), nullptr);
    tutorial.reset(progress("main_quest", {7}));
    const TutorialData::IProgInfo* quest = tutorial.CurMainProg();
    tutorial.reset(progress("main_intro", {}));
    EXPECT_EQ(tutorial.CurMainProg()->Next(), quest);
    EXPECT_EQ(tutorial.CurMainProg()->compare("main_quest"), -10);
    EXPECT_EQ(quest->Next(), nullptr);
    EXPECT_TRUE(tutorial.isFinishedFlag("seen_gacha")); // stays, though the second answer lacks it
    EXPECT_FALSE(tutorial.isFinishedFlag("seen_home"));
    EXPECT_FALSE(tutorial.isFinishedFlag("seen_nothing"));
    EXPECT_THROW(tutorial.finishFlag("seen_nothing"), std::out_of_range);

    tutorial.advanceMainNext();
    EXPECT_EQ(tutorial.CurMainProg(), quest);
    expectError("next prog is not found");
    tutorial.advanceMainNext();
    EXPECT_EQ(tutorial.CurMainProg(), nullptr);
    expectError("invalid step id:main_nowhere");
    tutorial.reset(progress("main_nowhere", {8}));
    EXPECT_FALSE(tutorial.isFinishedFlag("seen_home"));
}

TEST_F(Stores, BirthdaysAreDaysInJapan) {
    User user;
    EXPECT_EQ(User::convDateTimeFormat(1990, 5, 7), "1990-05-07T00:00:00+0000");
    EXPECT_EQ(user.getBirthday(), std::nullopt);
    user.setBirthday(1990, 5, 7);
    EXPECT_EQ(user.getBirthday()->text("yyyy/MM/dd HH:mm zzz"), "1990/05/07 00:00 +09:00");

    const char* key = "USER_FREE_BIRTHDAY";
    engine::Preferences::erase(key);
    EXPECT_EQ(user.getFreeBirthday().text("yyyy/MM/dd HH:mm zzz"), "2001/02/03 00:00 +09:00");
    EXPECT_EQ(engine::Preferences::getText(key), "2001-02-03T00:00:00+0000");
    user.setFreeBirthday(1999, 12, 31);
    EXPECT_EQ(user.getFreeBirthday().text("yyyy/MM/dd"), "1999/12/31");
    engine::Preferences::setText(key, "soon");
    EXPECT_EQ(user.getFreeBirthday().text("yyyy/MM/dd zzz"), "2001/02/03 +09:00");
    EXPECT_EQ(engine::Preferences::getText(key), "soon");
    engine::Preferences::erase(key);
}

TEST_F(Stores, AgesReachUpToTheNextBand) {
    EXPECT_EQ(AgeAuthority::getAuthority(-1).chargeLimit, 0);
    EXPECT_FALSE(AgeAuthority::getAuthority(-1).charge);
    EXPECT_EQ(AgeAuthority::getAuthority(15).chargeLimit, 5000);
    EXPECT_EQ(AgeAuthority::getAuthority(16).chargeLimit, 20000);
    EXPECT_EQ(AgeAuthority::getAuthority(19).chargeLimit, 20000);
    EXPECT_TRUE(AgeAuthority::getAuthority(45).community);
}

}
