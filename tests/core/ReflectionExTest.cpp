#include "core/ReflectionEx.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>

using namespace ReflectionEx;

namespace {

struct Door {
    bool open(const std::string& key, int turns) { return ++calls, key == "gold" && turns == 2; }
    void slam() { ++calls; }
    int calls = 0;
};

}

TEST(ReflectionEx, TestsTheTypesOfUntypedCalls) {
    Door door;
    MethodCacheRet<bool, const std::string&, int> open(&door, &Door::open);
    EXPECT_TRUE(open.invoke("gold", 2));
    EXPECT_TRUE(std::any_cast<bool>(open.invokeAny({std::string("gold"), 2})));
    expectError("");
    EXPECT_FALSE(open.invokeAny({std::string("gold"), 2.0}).has_value());
    EXPECT_EQ(door.calls, 2);
    EXPECT_FALSE(MethodCacheVoid(&door, &Door::slam).invokeAny({}).has_value());
    EXPECT_EQ(door.calls, 3);
}
