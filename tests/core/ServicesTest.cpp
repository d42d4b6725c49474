#include "core/ComponentEx.h"
#include "core/RxEx.h"
#include "core/ServiceLocatorRoot.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "tests/Errors.h"
#include <gmock/gmock.h>

using engine::Object;
using engine::Unit;

namespace {
struct Toaster : ComponentEx {
    int updates = 0;
    void eachUpdate() override { updates++; }
};
}

TEST(ServiceLocator, MakesServicesBelowTheRootAndLetsThemGoWithIt) {
    engine::World world;
    EXPECT_EQ(ServiceLocator<Toaster>::InstanceOrNull(), nullptr);
    engine::Ref<Toaster> made = ServiceLocator<Toaster>::Instance();
    EXPECT_EQ(made->name(), "Toaster");
    EXPECT_EQ(made->object()->parent(), Object::find("ServiceLocatorRoot"));
    EXPECT_EQ(ServiceLocatorClassCollection::Count(), 1);

    ServiceLocator<ServiceLocatorRoot>::clear();
    world.frame();
    EXPECT_FALSE(made);
    EXPECT_FALSE(ServiceLocator<Toaster>::Valid());
    EXPECT_EQ(ServiceLocatorClassCollection::Count(), 0);
}

TEST(ServiceLocator, AComponentThatRegisteredItselfIsNotDestroyed) {
    engine::World world;
    engine::Ref<Toaster> own = Object::create("Mine")->add<Toaster>();
    int released = 0;
    ServiceLocator<Toaster>::set(own, false, [&] { released++; });
    EXPECT_EQ(ServiceLocator<Toaster>::Instance(), own);
    ServiceLocator<Toaster>::clear();
    world.frame();
    EXPECT_TRUE(own);
    EXPECT_EQ(released, 1);

    ServiceLocator<Toaster>::set(own, false, [&] { released++; });
    engine::destroyNow(own->object());
    EXPECT_TRUE(ServiceLocator<Toaster>::Valid());
    EXPECT_EQ(ServiceLocator<Toaster>::Instance(), nullptr);
    ServiceLocator<Toaster>::clear();
    ServiceLocator<Toaster>::clear();
    EXPECT_EQ(released, 3);
    ServiceLocator<Toaster>::set(nullptr);
    ServiceLocator<Toaster>::clear();
}

TEST(ServiceLocatorRoot, FreezesWhatRunsAndThawsJustThat) {
    engine::World world;
    auto make = [](const char* name) { return Object::create(name)->add<Toaster>(); };
    Toaster *runs = make("runs"), *off = make("off");
    off->setEnabled(false);
    engine::Time::setTimeScale(0.0001f);
    auto root = ServiceLocator<ServiceLocatorRoot>::Instance();
    root->play(); // without a pause: nothing
    root->pause();
    root->pause();
    Toaster* dialog = make("dialog");
    world.frames(3);
    EXPECT_EQ(runs->updates, 0);
    EXPECT_EQ(dialog->updates, 3);
    EXPECT_EQ(engine::Time::timeScale(), 0);
    root->play();
    world.frame();
    EXPECT_EQ(runs->updates, 1);
    EXPECT_FALSE(off->isEnabled());
    EXPECT_FLOAT_EQ(engine::Time::timeScale(), 0.0001f); // a battle's own pause goes on
    ServiceLocator<ServiceLocatorRoot>::clear();
}

namespace {
struct ClearsItself {
    int value = 5;
    int use() {
        Singleton<ClearsItself>::clear();
        return value;
    }
};
}

TEST(Singleton, MayClearItselfFromItsOwnMethod) {
    engine::World world;
    EXPECT_EQ(Singleton<ClearsItself>::Instance()->use(), 5);
    world.frame();
    EXPECT_FALSE(Singleton<ClearsItself>::Valid());
}

TEST(AppTime, SendsAtItsOwnPace) {
    struct Case {
        float frame;
        std::vector<int> sends;
    } cases[] = {{1.0f / 60, {8, 16, 24}}, {0.1f, {2, 4, 6}}};
    for (auto& c : cases) {
        Common::AppTime::SendInterval interval;
        std::vector<int> sends;
        for (int frame = 1; sends.size() < 3; frame++) {
            interval.update(c.frame, 0.125f);
            if (interval.isSendTime_) sends.push_back(frame);
        }
        EXPECT_EQ(sends, c.sends);
    }
}

TEST(AppTime, StandsStillInAPause) {
    engine::World world;
    auto clock = Common::AppTime::Instance();
    std::vector<bool> heard;
    clock->OnPauseAsObservable().subscribe([&](bool paused) { heard.push_back(paused); });
    clock->init();
    world.frames(60);
    EXPECT_NEAR(clock->PlayTime(), 1, 0.001);
    EXPECT_NEAR(Common::AppTime::DeltaRatio(), 1, 0.001);
    clock->pause();
    world.frames(8);
    EXPECT_EQ(Common::AppTime::DeltaRatio(), 0);
    EXPECT_NEAR(clock->PlayTime(), 1, 0.001);
    clock->play();
    clock->resetDeltaRatio();
    world.frame(1.0 / 30);
    EXPECT_NEAR(Common::AppTime::DeltaRatio(), 2, 0.001);
    EXPECT_THAT(heard, testing::ElementsAre(false, true, false));
    EXPECT_EQ(Common::AppTime::calcDisplayTime(125.9f), "02:05");
    ServiceLocator<ServiceLocatorRoot>::clear();
}

TEST(RxEx, MakesStreamsOfCallbacks) {
    engine::World world;
    int disposed = 0, values = 0, ends = 0;
    std::function<void(int)> done;
    auto later = RxEx::makeFromCB<int>([&](std::function<void(int)> d) { done = d; }, [&] { disposed++; });
    auto count = [&](auto& stream) { return stream.subscribe([&](auto&) { values++; }, {}, [&] { ends++; }); };
    count(later).dispose();
    done(1);
    EXPECT_THAT((std::vector{disposed, values, ends}), testing::ElementsAre(1, 0, 0));
    count(later);
    done(1);
    EXPECT_THAT((std::vector{disposed, values, ends}), testing::ElementsAre(2, 1, 1));

    auto atOnce = RxEx::makeFromCB([](std::function<void()> d) { d(); });
    count(atOnce);
    EXPECT_THAT((std::vector{disposed, values, ends}), testing::ElementsAre(2, 2, 2));
}

TEST(RxEx, CleansUpHoweverAStreamStops) {
    engine::World world;
    struct Case {
        void (*act)(engine::Subject<int>&);
        int cleaned;
        int values;
    } cases[] = {
        {[](auto& s) { s.next(1), s.next(2); }, 1, 1},
        {[](auto&) {}, 1, 0},
        {[](auto& s) { s.complete(); }, 1, 0}, // nobody tells the subscriber, who waits until he gives up
        {[](auto& s) { s.fail(std::make_exception_ptr(std::runtime_error("broken"))); }, 2, 0},
    };
    expectError("broken");
    for (auto& c : cases) {
        engine::Subject<int> source;
        int cleaned = 0, values = 0;
        auto subscription = RxEx::fookStopStream<int>(source, [&] { cleaned++; }).subscribe([&](int) { values++; });
        c.act(source);
        subscription.dispose();
        EXPECT_EQ(cleaned, c.cleaned);
        EXPECT_EQ(values, c.values);
    }
}
