#include "app/Suppression.h"
#include "core/EventBus.h"
#include "core/ServiceLocatorRoot.h"
#include "core/time/ServerClock.h"
#include "engine/World.h"
#include "net/webapi/records/Server.h"
#include <gtest/gtest.h>

using base::Value;
using Mode = Common::Suppression::Mode;

TEST(Suppression, HoldsInsideItsWindowOnly) {
    engine::World world;
    Timer::ServerClock::reset();
    Timer::ServerClock::update(1'000'000);
    auto answer = [](std::vector<Value> statuses) {
        return WebApi::Decoder::Api::Server::MaintenanceStatus(
            Value::map({{"result", Value::map({{"statuses", Value(std::move(statuses))}})}}));
    };
    auto record = [](int target, int64_t from, int64_t until) {
        return Value::map({{"target", target}, {"start_at", from}, {"end_plan_at", until}, {"message", "m"}});
    };
    const int64_t now = Timer::ServerClock::CurrentUTS();
    auto suppression = Common::Suppression::Instance();
    EXPECT_TRUE(Common::Suppression::isEnablePlayStage_g);
    EXPECT_TRUE(suppression->update(answer({record(13, now, now + 60), record(2, now - 9, now),
                                            record(9, now - 9, now + 9), record(9, now + 60, now + 90)})));
    EXPECT_FALSE(suppression->isEnable(Mode::Laboratory));
    EXPECT_TRUE(suppression->isEnable(Mode::Gacha));    // just over
    EXPECT_TRUE(suppression->isEnable(Mode::ArmaList)); // the last record counts
    EXPECT_FALSE(suppression->update({}));
    EXPECT_FALSE(suppression->isEnable(Mode::Laboratory));
    suppression->update(answer({}));
    EXPECT_TRUE(suppression->isEnable(Mode::Laboratory));
    ServiceLocator<ServiceLocatorRoot>::clear();
    Timer::ServerClock::reset();
}

namespace {
struct Opened {};
struct Closed {};
struct Listener {
    using Handles = EventBus::Events<Opened>;
    void on(const Opened&) { heard++; }
    int heard = 0;
};
}

TEST(EventBus, BringsEventsToTheirHandlers) {
    EventBus bus;
    bus.post<Opened>(nullptr);
    Listener listener;
    bus.register_(&listener);
    bus.register_(&listener);
    Opened opened;
    Closed closed;
    bus.post(&opened);
    bus.post(&closed);
    bus.unregister(&listener);
    bus.post(&opened);
    EXPECT_EQ(listener.heard, 3);
    EXPECT_THROW(bus.post<Closed>(nullptr), std::invalid_argument);
}
