#include "core/FSMBase.h"
#include <gtest/gtest.h>

using StateMachineBase::FSMBase;
using Signal = FSMBase::Signal;

namespace {

struct Other {
    virtual ~Other() = default;
    int unused = 0;
};

// Writes down every signal; `plan` runs inside the handler.
struct Door : Other {
    int onOpen(int signal) { return heard("open", signal); }
    int onShut(int signal) { return heard("shut", signal); }
    int heard(std::string state, int signal) {
        state += std::to_string(signal);
        log += state + " ";
        if (auto found = plan.find(state); found != plan.end()) {
            auto act = std::move(found->second);
            plan.erase(found);
            act();
        }
        return signal * 2;
    }
    std::string take() { return std::exchange(log, ""); }

    FSMBase::State open = FSMBase::state<&Door::onOpen>(this), shut = FSMBase::state<&Door::onShut>(this);
    std::unique_ptr<FSMBase> fsm = std::make_unique<FSMBase>();
    std::map<std::string, std::function<void()>> plan;
    std::string log;
};

}

TEST(FSMBase, SignalsInOrder) {
    Door door, otherDoor;
    EXPECT_EQ(door.fsm->update(), -2);
    EXPECT_EQ(door.fsm->call(7), 7);
    EXPECT_FALSE(door.fsm->IsStateChange());

    door.fsm->transition(door.open);
    EXPECT_EQ(door.take(), "open-3 ");
    EXPECT_TRUE(door.fsm->IsStateChange());
    EXPECT_TRUE(door.fsm->equals(FSMBase::state<&Door::onOpen>(&door)));
    EXPECT_FALSE(door.fsm->equals(door.shut));
    EXPECT_FALSE(door.fsm->equals(otherDoor.open));
    EXPECT_EQ(door.fsm->update(), -4);
    EXPECT_FALSE(door.fsm->IsStateChange());
    EXPECT_EQ(door.fsm->call(5), 10);
    door.fsm->transition(door.open);
    EXPECT_EQ(door.take(), "open-2 open5 open-1 open-3 ");

    door.plan["open-2"] = [&] { door.fsm->transition(door.shut); };
    EXPECT_EQ(door.fsm->update(), -4); // the old state's answer
    EXPECT_TRUE(door.fsm->IsStateChange());
    door.plan["open-3"] = [&] { door.fsm->transition(door.shut); };
    door.fsm->transition(door.open);
    EXPECT_EQ(door.take(), "open-2 open-1 shut-3 shut-1 open-3 open-1 shut-3 ");
    EXPECT_TRUE(door.fsm->equals(door.shut));

    int ended = 0;
    door.fsm->registerExitCallback([&] { ended += 100; });
    door.fsm->registerExitCallback([&] { ++ended; });
    door.fsm->exit();
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(door.take(), "shut-1 ");
    EXPECT_EQ(door.fsm->call(3), 3);
}

TEST(FSMBase, AHandlerMayDropTheMachine) {
    for (std::string when : {"open-3", "open-2", "open-1", "exit"}) {
        Door door;
        auto drop = [&] { door.fsm.reset(); };
        if (when == "open-3") door.plan[when] = drop;
        door.fsm->transition(door.open);
        door.plan[when] = drop;
        if (when == "open-2") door.fsm->update();
        if (when == "open-1") door.fsm->exit();
        if (when == "exit") {
            door.fsm->registerExitCallback([&door, keeps = std::string(100, 'x')] {
                door.fsm.reset();
                EXPECT_EQ(keeps.size(), 100u);
            });
            door.fsm->exit();
        }
        EXPECT_FALSE(door.fsm) << when;
    }
}
