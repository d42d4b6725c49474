#include "core/CounterTrigger.h"
#include "core/GearType.h"
#include "core/StrId.h"
#include <gmock/gmock.h>

TEST(StrId, NothingHasTheIdZero) {
    static_assert(StrId::cnv("none").value == 0 && StrId::cnv("").value == 0);
    static_assert(StrId::cnv("abc").value == 0x352441C2);
    base::Hash none = base::hashName("none"), None = base::hashName("None");
    EXPECT_EQ(StrId::cnv("None"), None);
    EXPECT_EQ(StrId::cnv(" none"), base::hashName(" none"));
    EXPECT_EQ(StrId::cnv(none), base::Hash{});
    EXPECT_EQ(StrId::cnv(None), None);
    EXPECT_EQ(StrId::cnv(std::optional<std::string>()), base::Hash{});
    EXPECT_THAT(StrId::cnv(std::vector<std::string>{"None", "none"}), testing::ElementsAre(None, base::Hash{}));
    EXPECT_FALSE(StrId::cnv(std::optional<std::vector<base::Hash>>()));
}

TEST(CounterTrigger, NotifiesWheneverTheTargetIsWritten) {
    int calls = 0;
    CounterTrigger two(2, [&] { calls++; });
    for (auto [written, expected] : {std::pair{1, 0}, {2, 1}, {2, 2}, {3, 2}}) {
        two.Reference(written);
        EXPECT_EQ(calls, expected);
    }
}

TEST(GearType, JoinsPartAndWeapon) {
    EXPECT_EQ(Common::GearTypeHelper::fromWeaponType(1, 3), Common::GearType::WC_SPR);
    EXPECT_EQ(Common::GearTypeHelper::getPart(Common::GearType::EL_LEG2), 3);
}
