#include "core/SimpleHFSM.h"
#include "core/Diagnostics.h"
#include <gtest/gtest.h>

using namespace StateMachineBase::SimpleHFSM;

namespace {

struct Log {
    std::string text;
    std::map<std::string, std::function<void()>> plan; // runs inside a handler
    std::string take() { return std::exchange(text, ""); }
};

struct Drag {
    int way;
};
struct FarDrag : Drag {};

// A with C and D inside it, D with E inside it, and B beside A.
class Crowd : public SimpleMachine<Crowd, Log> {
public:
    using SimpleMachine::SimpleMachine;

    template <class ParentType = Crowd>
    struct Named : State<Named<ParentType>, ParentType> {
        Named(ParentType& parent, const char* name) : State<Named, ParentType>(parent), name(name) {}
        void handle(const Event& event) override {
            event.to(*this, &Named::onEnter, &Named::onExit, &Named::onTick, &Named::onDrag);
        }
        std::string nameOf(IState* state) { return state ? static_cast<Crowd&>(this->Root()).nameOf(state) : "-"; }
        void onEnter(const SignalEnter& s) { note("+" + std::string(name) + nameOf(s.SrcState) + nameOf(s.DstState)); }
        void onExit(const SignalExit& s) { note("-" + std::string(name) + nameOf(s.SrcState) + nameOf(s.DstState)); }
        void onTick(const SignalTick&) { note("t" + std::string(name)); }
        void onDrag(const Drag& drag) { note("d" + std::to_string(drag.way) + name); }
        void note(const std::string& what) {
            Log& log = this->Tgt();
            log.text += what + " ";
            if (auto found = log.plan.find(what); found != log.plan.end()) {
                auto act = std::move(found->second);
                log.plan.erase(found);
                act();
            }
        }
        const char* name;
    };
    std::string nameOf(IState* state) {
        return state == &a ? "A" : state == &b ? "B" : state == &c ? "C" : state == &d ? "D" : "E";
    }

    Named<> a{*this, "A"}, b{*this, "B"};
    Named<Named<>> c{a, "C"}, d{a, "D"};
    Named<Named<Named<>>> e{d, "E"};
};

}

TEST(SimpleHFSM, ExitsAndEntersAlongThePaths) {
    Log log;
    Crowd m(log), other(log);
    m.tick(1);
    EXPECT_EQ(log.take(), "");
    struct Step {
        IState& target;
        const char* expected;
    } steps[] = {
        {m.c, "+A-C +C-C "},
        {m.d, "-CCD +DCD "},
        {m.e, "+EDE "},                // below the last target: nothing is left
        {m.b, "-DEB -EEB -AEB +BEB "}, // children first, but each before its own
        {m.b, "-BBB +BBB "},
        {m.a, "-BBA +ABA +DBA +EBA "}, // what was active in it is so again
        {m.c, "+CAC "},
        {m.a, "-CCA -ACA +ACA +CCA "},
    };
    for (auto& step : steps) {
        m.transition(step.target);
        EXPECT_EQ(log.take(), step.expected) << m.nameOf(&step.target);
    }
    EXPECT_EQ(m.CurrentState(), &m.a);
    EXPECT_EQ(m.a.CurrentState(), &m.c);
    m.tick(1);
    m.processEvent(Drag{3});
    m.processEvent(FarDrag{}); // another type, though derived
    m.invProcessEvent(Drag{4});
    EXPECT_EQ(log.take(), "tA tC d3A d3C d4C d4A ");
    try {
        m.transition(other.a);
        ADD_FAILURE();
    } catch (const Diagnostics::SystemError& e) {
        EXPECT_STREQ(e.what(), "異なるMachineのStateが指定されました");
    }
    EXPECT_EQ(m.a.CurrentState(), &m.c);
}

TEST(SimpleHFSM, HandlersMayAskForTransitions) {
    Log log;
    Crowd m(log);
    log.plan["+A-C"] = [&] { m.c.transition(m.b); };
    m.transition(m.c);
    EXPECT_EQ(log.take(), "+A-C +C-C -CCB -ACB +BCB "); // after the one that runs
    m.transition(m.c);
    log.take();
    log.plan["tA"] = [&] { m.transition(m.b); };
    m.tick(1);
    EXPECT_EQ(log.take(), "tA -CCB -ACB +BCB tC "); // at once; the tick goes on where it was
    log.plan["-BBC"] = [] { throw std::runtime_error("x"); };
    EXPECT_THROW(m.transition(m.c), std::runtime_error);
    log.take();
    m.transition(m.b);
    EXPECT_NE(log.take(), "");
}

TEST(SimpleHFSM, HandlersMayDropTheMachine) {
    for (std::string when : {"+A-C", "+C-C", "tA", "tC", "-CCB", "-ACB"}) {
        Log log;
        auto m = std::make_unique<Crowd>(log);
        log.plan[when] = [&] { m.reset(); };
        m->transition(m->c);
        if (m) m->tick(1);
        if (m) m->transition(m->b);
        EXPECT_FALSE(m) << when;
        EXPECT_TRUE(log.text.ends_with(when + " "));
    }
}
