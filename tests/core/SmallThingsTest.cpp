#include "core/DisposableHelper.h"
#include "core/ScopeFunctions.h"
#include "core/SetPropertyUtility.h"
#include "core/animation/AnimationLatch.h"
#include "core/containers/LinqExtensions.h"
#include "core/containers/ObjectCache.h"
#include "core/containers/TemporaryArrayPtr.h"
#include "core/time/ActionRepeater.h"
#include "engine/Object.h"
#include "engine/Subscription.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "tests/Errors.h"
#include "tests/tools/TestParameters.h"
#include "ui/text/DayCounter.h"
#include <cmath>
#include <gtest/gtest.h>

TEST(SetPropertyUtility, StoresWhatDiffers) {
    using Set = Core::SetPropertyUtility;
    float number = NAN;
    EXPECT_TRUE(Set::SetStruct(number, NAN));
    EXPECT_TRUE(Set::SetStruct(number, 0));
    EXPECT_FALSE(Set::SetStruct(number, -0.f));
    engine::Vector3 place(1, 2, 3);
    EXPECT_FALSE(Set::SetStruct(place, {1.000001f, 2, 3}));
    EXPECT_EQ(place.x, 1);
    engine::Colour colour = engine::Colour::white();
    EXPECT_TRUE(Set::SetColor(colour, {1, 1, 0.999999f, 1}));
    std::optional<std::string> text;
    EXPECT_FALSE(Set::SetClass(text, std::nullopt));
    EXPECT_TRUE(Set::SetClass(text, ""));
}

TEST(Linq, CutsListsAndTexts) {
    std::vector<int> list{1, 2, 3, 4, 5};
    std::string out;
    for (auto chunk : System::Linq::Chunk(list, 2)) {
        for (int i : chunk) out += std::to_string(i);
        out += " ";
    }
    EXPECT_EQ(out, "12 34 5 ");
    auto broken = System::Linq::Chunk(list, 0);
    EXPECT_THROW(broken.begin(), std::invalid_argument);

    using Texts = std::vector<std::string>;
    EXPECT_EQ(System::Linq::SubstringAtCount("abcdefg", 3), (Texts{"abc", "def", "g"}));
    EXPECT_EQ(System::Linq::SubstringAtCount("あいう", 2), (Texts{"あい", "う"}));
    EXPECT_EQ(System::Linq::SubstringAtCount("a\xF0\x9F\x98\x80z", 2), (Texts{"a\xF0\x9F\x98\x80", "z"}));
    EXPECT_EQ(System::Linq::SubstringAtCount("abc", 0), Texts());
    EXPECT_EQ(System::ScopeFunctions::let(3, [](int i) { return i + 1; }), 4);
}

TEST(TemporaryArrayPtr, HasOneUserAtATime) {
    using Core::Memory::TemporaryArrayPtr;
    void* data = TemporaryArrayPtr::getPtr(10240);
    EXPECT_TRUE(data);
    for (int i = 0; i < 3; ++i) expectError("");
    EXPECT_EQ(TemporaryArrayPtr::getPtr(1), nullptr);
    TemporaryArrayPtr::free();
    EXPECT_EQ(TemporaryArrayPtr::getPtr(10241), nullptr);
    TemporaryArrayPtr::free();
    EXPECT_EQ(TemporaryArrayPtr::getPtr(1), data);
    TemporaryArrayPtr::free();
}

TEST(ActionRepeater, BlinksAndCarriesOver) {
    std::string heard;
    auto step = [&](const char* name) {
        return [&heard, name](float rate) { heard += name + std::to_string(std::lround(rate * 100)) + " "; };
    };
    Sub::ActionRepeater blink(2, {{1, step("a")}, {0.6f, step("b")}, {0.3f, step("c")}});
    for (const char* expected : {"a50 ", "a100 b0 ", "b83 ", "b100 c100 ", "a60 "}) {
        blink.update(0.5f);
        EXPECT_EQ(std::exchange(heard, ""), expected);
    }
    EXPECT_EQ(blink.RemainCycle(), 1);
    blink.addCycle(-5);
    EXPECT_TRUE(blink.IsRunning()); // to the end of this cycle
    blink.update(5);
    EXPECT_FALSE(blink.IsRunning());
    heard.clear();
    blink.update(5);
    EXPECT_EQ(heard, "");
    blink.addCycle(1);
    blink.update(0);
    EXPECT_TRUE(heard.starts_with("a"));

    heard.clear();
    Sub::ActionRepeater instant(2, {{-2, step("x")}, {0, nullptr}});
    instant.update(1);
    EXPECT_EQ(heard, "x100 ");
    instant.update(1);
    EXPECT_EQ(heard, "x100 x100 ");
    EXPECT_FALSE(instant.IsRunning());
}

TEST(DayCounter, ShowsTwoUnitsAtMost) {
    useTestParameters();
    for (std::string form : {"D", "DH", "H", "HM", "M", "MS", "S"}) {
        setTestMessage("SYSTEM_MSG_DAY_COUNTER_" + form, form + (form.size() > 1 ? " {0} {1}" : " {0}"));
    }
    using Sub::DayCounter;
    using enum DayCounter::Digit;
    using enum DayCounter::WordsMode;
    struct Case {
        int64_t seconds;
        DayCounter::Digit smallest;
        DayCounter::WordsMode words;
        const char* text;
    } cases[] = {
        {3725, Second, AlwaysMaxWords, "HM 1 2"},
        {-3725, Second, AlwaysMaxWords, "HM 1 2"},
        {3725, Second, Always1Word, "H 1"},
        {3600, Second, FixShortLength, "H 1"},
        {3600, Second, AlwaysMaxWords, "HM 1 0"},
        {3725, Hour, AlwaysMaxWords, "H 1"},
        {45, Minute, AlwaysMaxWords, "M 0"},
        {45, Second, AlwaysMaxWords, "S 45"},
        {45, Day, AlwaysMaxWords, "D 0"},
        {90061, Second, AlwaysMaxWords, "DH 1 1"},
        {90061, Day, AlwaysMaxWords, "D 1"},
        {8640000, Second, AlwaysMaxWords, "D 100"},
        {8639999, Second, AlwaysMaxWords, "DH 99 23"},
        {INT64_MIN, Second, AlwaysMaxWords, "D 106751991167300"},
    };
    for (auto& c : cases) EXPECT_EQ(DayCounter::convert(c.seconds, c.smallest, c.words), c.text) << c.seconds;
    EXPECT_EQ(DayCounter::convert(base::TimeSpan{595'000'000}, Second, AlwaysMaxWords), "MS 1 0");
}

TEST(DisposableHelper, EndsWhatIsThere) {
    struct Thing {
        void Dispose() { ++ended; }
        int ended = 0;
    } thing;
    Thing* pointer = &thing;
    int ended = 0;
    auto subscription = engine::Subscription::onDispose([&] { ++ended; });
    for (int i = 0; i < 2; ++i) {
        Core::DisposableHelper::disposeAndNullSafe(pointer);
        Core::DisposableHelper::disposeAndNullSafe(subscription);
    }
    EXPECT_EQ(thing.ended + ended, 2);
    EXPECT_FALSE(pointer || subscription);
}

TEST(ObjectCache, MakesEachObjectOnce) {
    int made = 0, released = 0;
    Container::ObjectCache<std::shared_ptr<std::string>> cache(
        [&](const std::string& name) { return made++, std::make_shared<std::string>(name); },
        [&](auto&) { released++; });
    EXPECT_EQ(*cache["a"], "a");
    EXPECT_EQ(cache["a"], cache["a"]);
    cache["b"];
    EXPECT_EQ(made, 2);
    cache.clear();
    EXPECT_EQ(released, 2);
    EXPECT_EQ(*cache["a"], "a");
    EXPECT_EQ(made, 3);
}

TEST(AnimationLatch, HoldsTheRotationThatItFound) {
    engine::World world;
    auto* arm = engine::Object::create("arm");
    const auto bent = engine::Quaternion::euler({0, 30, 0});
    arm->transform()->setLocalRotation(bent);
    arm->add<AnimationLatch>();
    arm->transform()->setLocalRotation({});
    world.frame();
    EXPECT_NEAR(arm->transform()->localRotation().y, bent.y, 1e-6f);
}
