/*
 * Binds functions of various shapes to a binder and calls them by name through the mediator, as
 * scripts do. Script is the fixture: call turns an answer into a text, and where the function is a
 * routine it leaves it in waiting, for wait to step to its end. The tests cover the keys that
 * binding gives out, groups that are added and removed, and functions that remove themselves while
 * they run.
 */
#include "script/FunctionCallMediator.h"
#include <gtest/gtest.h>

using namespace FunctionUtil;
using base::Value;

namespace {

// Calls as the interpreter does: asks first, hands over its ten values, steps what waits.
struct Script : testing::Test {
    Script() { mediator.Functions(root); }

    std::string call(std::string_view name, std::vector<ScrArg> args = {}) {
        int count = static_cast<int>(args.size());
        if (!mediator.isExist(name, count)) return "none";
        for (int i = 0; i < count; ++i) ten[i].copy(args[i]);
        // Stays "nothing" if the callback isn't called or gets a null value, while "object" stands
        // for a value without a text form.
        std::string result = "nothing";
        auto answer = mediator.call(name, ten, count, waiting, [&](const ScrArg* value) {
            if (value) result = value->text().value_or("object");
        });
        if (answer != FunctionCallMediator::ResultRunning) return result;
        // Overwrites the arguments while the routine waits, so one that still read them from here
        // would give a wrong result.
        for (auto& arg : ten) arg.I64(-1); // used again meanwhile
        return "waits";
    }
    std::string wait() {
        // Counts the last step too, the one that returns false. For twice that is two frames, the
        // yielded value and the end, so 4.
        int steps = 1;
        while (waiting.step()) ++steps;
        std::string result = ScrArg::toScrArg(waiting.result()).text().value_or("object");
        // Emptied for the next call, which uses the same member.
        waiting = {};
        return result + " after " + std::to_string(steps);
    }

    std::shared_ptr<FunctionBinder> root = std::make_shared<FunctionBinder>();
    FunctionCallMediatorUseFunctions mediator;
    std::vector<ScrArg> ten{FunctionBinder::MaxArgNum};
    WaitingCall waiting;
};

engine::Routine twice(ScrArg value) {
    co_await engine::nextFrame();
    co_await engine::nextFrame();
    co_yield Value(value.I32() * 2);
}

engine::Routine onlyWaits() { co_await engine::nextFrame(); }

}

TEST_F(Script, EachShapeHasItsOwnFunction) {
    // A key is 1 or 0 for with or without a result, then the number of arguments, then T for typed
    // functions or E for those bound with bindSAE, then the name. The same name can thus be bound
    // once for each shape.
    EXPECT_EQ(root->bindSA("playSE", [](const ScrArg&) { return ScrArg::ret("one"); }), "11playSE");
    EXPECT_EQ(root->bindSA("playSE", [](const ScrArg&, const ScrArg&) { return ScrArg::ret("two"); }), "12playSE");
    EXPECT_EQ(root->bindSA("playSE", [](const ScrArg&) {}), "01playSE");
    // The key 11playSE is taken, so nothing is bound and the first function stays, as the call
    // below shows.
    EXPECT_EQ(root->bindSA("playSE", [](const ScrArg&) { return ScrArg::ret("other"); }), std::nullopt);
    EXPECT_EQ(root->bindSA("show", [](const ScrArg&, const ScrArg&) {}), "02show");
    // With neither arguments nor result it gets the T even through bindSA.
    EXPECT_EQ(root->bindSA("confirm", [] {}), "00Tconfirm");
    EXPECT_EQ(root->bindSA("none", [] { return static_cast<const ScrArg*>(nullptr); }), "10none");
    EXPECT_EQ(root->bindSAE("twice", [](ScrArg value) { return twice(std::move(value)); }), "11Etwice");
    EXPECT_EQ(root->bind("add", [](int a, int b) { return a + b; }), "12Tadd");
    EXPECT_EQ(root->bind("say", [](const std::string&) {}), "01Tsay");
    EXPECT_EQ(root->bind("ten", [](int a, int, int, int, int, int, int, int, int, int b) { return a + b; }), "110Tten");
    EXPECT_EQ(root->bind("typedWait", [](int) { return onlyWaits(); }), "11TtypedWait");

    EXPECT_EQ(call("playSE", {ScrArg(1)}), "one"); // the one with a result comes first
    EXPECT_EQ(call("playSE", {ScrArg(1), ScrArg(2)}), "two");
    EXPECT_EQ(call("playSE"), "none");
    EXPECT_EQ(call("PlaySE", {ScrArg(1)}), "none");
    // A function without a result still answers 0, unlike one that returns null, which answers
    // nothing.
    EXPECT_EQ(call("show", {ScrArg(1), ScrArg(2)}), "0");
    EXPECT_EQ(call("confirm"), "0");
    EXPECT_EQ(call("none"), "nothing");
    // Typed arguments are converted: "12" becomes 12 and 2.9 is cut to 2, so 14.
    EXPECT_EQ(call("add", {ScrArg("12"), ScrArg(2.9)}), "14");
    EXPECT_EQ(call("ten", std::vector<ScrArg>(10, ScrArg(3))), "6");
    EXPECT_EQ(call("twice", {ScrArg(21)}), "waits");
    EXPECT_EQ(wait(), "42 after 4");
    EXPECT_EQ(call("typedWait", {ScrArg(1)}), "waits");
    EXPECT_EQ(wait(), "0 after 2");

    ScrArg object;
    object.Obj(Value::list({}));
    EXPECT_EQ(call("add", {ScrArg(1), object}), "nothing"); // as if there had been no result
    // Without a result to leave out, the argument that can't be converted throws.
    EXPECT_THROW(call("say", {object}), ArgumentError);
    EXPECT_EQ(FunctionCallMediator().call("add", ten, 2, waiting, nullptr), FunctionCallMediator::ResultFinish);
    mediator.Functions(nullptr);
    EXPECT_EQ(call("confirm"), "none");
}

TEST_F(Script, GroupsComeAndGo) {
    // Each group has one function named alike in all groups and one of its own, to tell whose
    // answer comes.
    auto binder = [](const char* answer) {
        auto out = std::make_unique<FunctionBinder>();
        out->bindSA("shared", [answer] { return ScrArg::ret(answer); });
        out->bindSA(std::string("only") + answer, [answer] { return ScrArg::ret(answer); });
        return out;
    };
    root->bindSA("root", [] { return ScrArg::ret("root"); });
    // The binder is gone at the end of this line, so root has to keep the functions itself.
    root->regist("Quiz", *binder("Quiz"));
    root->regist("Shooting", *binder("Shooting"));
    root->regist("Quiz", *binder("Again")); // refused
    EXPECT_EQ(call("shared"), "Quiz");
    EXPECT_EQ(call("onlyAgain"), "none");
    root->unbindFromSubBinderName("Quiz");
    // Shooting's shared was left out when it was added, since Quiz held that key then.
    EXPECT_EQ(call("shared"), "none"); // the other group's doesn't come back
    EXPECT_EQ(call("onlyQuiz"), "none");
    EXPECT_EQ(call("onlyShooting"), "Shooting");
    EXPECT_EQ(call("root"), "root");
    root->unbind("root");
    EXPECT_EQ(call("root"), "root"); // it takes the whole key
    root->unbind("10root");
    EXPECT_EQ(call("root"), "none");
    root->clear();
    // clear removes the functions but not the knowledge of the group's name, so this is refused
    // until the name is unbound below.
    root->regist("Shooting", *binder("Late"));
    EXPECT_EQ(call("onlyLate"), "none");
    root->unbindFromSubBinderName("Shooting");
    root->regist("Shooting", *binder("Late"));
    EXPECT_EQ(call("onlyLate"), "Late");
}

TEST_F(Script, AFunctionMayRemoveItsGroup) {
    auto group = std::make_unique<FunctionBinder>();
    // The text is read after the group is gone, so the running function must be kept alive until
    // it returns. A hundred characters don't fit inside the string object itself. root is held as
    // a plain pointer, since a shared one would make root own itself.
    group->bindSA("leave", [root = root.get(), text = std::string(100, 'x')](const ScrArg&) {
        root->unbindFromSubBinderName("group");
        return ScrArg::ret(static_cast<int64_t>(text.size()));
    });
    group->bindSAE("leaveLater", [text = std::make_shared<std::string>("still here")] {
        // The text is passed as a parameter because a coroutine copies its parameters into its
        // frame, while the captures of a lambda go with the lambda.
        return [](std::shared_ptr<std::string> text) -> engine::Routine {
            co_await engine::nextFrame();
            co_yield Value(*text);
        }(text);
    });
    root->regist("group", *group);
    // From here on root's copies have to do without the original.
    group.reset();
    EXPECT_EQ(call("leaveLater"), "waits");
    EXPECT_EQ(call("leave", {ScrArg(1)}), "100");
    EXPECT_EQ(call("leave", {ScrArg(1)}), "none");
    // The routine began before leave removed the group, and it still has its text.
    EXPECT_EQ(wait(), "still here after 3");
}
