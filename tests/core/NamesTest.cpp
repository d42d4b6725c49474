#include "core/Attribute.h"
#include "core/CounterTrigger.h"
#include "core/GearType.h"
#include "core/StrId.h"
#include "core/StringUtil.h"
#include "engine/Math.h"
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

TEST(Attribute, KnowsItsFamilies) {
    using Common::Attribute;
    struct Case {
        uint8_t value;
        bool exists, isFirst, isSecond;
        int base;
        const char *name, *first, *second;
    } cases[] = {
        {3, true, true, false, 3, "Beam", "be", "no"},     {4, true, false, true, 0, "Normal", "bl", "no"},
        {7, true, false, true, 3, "Fire", "bl", "fi"},     {11, true, false, true, 7, "Theory", "bl", "te"},
        {12, false, false, false, 0, nullptr, "bl", "no"}, {255, true, false, false, 0, "Nothing", "bl", "no"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(Attribute::isExist(c.value), c.exists) << int(c.value);
        EXPECT_EQ(Attribute::isFirstAttribute(c.value), c.isFirst) << int(c.value);
        EXPECT_EQ(Attribute::isSecondAttribute(c.value), c.isSecond) << int(c.value);
        EXPECT_EQ(Attribute::getAttributeBase_0(c.value), c.base) << int(c.value);
        EXPECT_EQ(Attribute::toString(c.value), c.name ? std::optional<std::string_view>(c.name) : std::nullopt);
        EXPECT_EQ(Attribute::get1stExtensions(c.value), c.first);
        EXPECT_EQ(Attribute::get2ndExtensions(c.value), c.second);
    }
    EXPECT_EQ(Attribute::SecondHelper::getStrong(Attribute::Light), Attribute::Nothing);
    EXPECT_EQ(Attribute::SecondHelper::getStrong(Attribute::Thunder), Attribute::Gravity);
    auto flags = Attribute::FirstFlagHelper::parse(10.7f);
    EXPECT_TRUE(Attribute::FirstFlagHelper::contains(flags, Attribute::Beam));
    EXPECT_FALSE(Attribute::FirstFlagHelper::contains(flags, Attribute::Blow));
    EXPECT_EQ(Common::GearTypeHelper::fromWeaponType(1, 3), Common::GearType::WC_SPR);
    EXPECT_EQ(Common::GearTypeHelper::getPart(Common::GearType::EL_LEG2), 3);
}

TEST(StringUtil, WritesNumbersAndFlattensTexts) {
    EXPECT_EQ(StringUtil::toZenkakuNumber(1234, 0), "１，２３４");
    EXPECT_EQ(StringUtil::toZenkakuNumber(7, 3), "００７");
    EXPECT_EQ(StringUtil::toZenkakuNumber(-5, 1), "-５");
    EXPECT_EQ(StringUtil::getPlusMinusNumber(0), "+0");
    EXPECT_EQ(StringUtil::getPlusMinusNumber(-5), "-5");
    EXPECT_EQ(StringUtil::getColorTag({1, 0.5f, 0, 1}), "RGBA(1,0.5,0,1)");
    EXPECT_EQ(StringUtil::removeLineBreak("a\r\nb\nc"), "abc");
    EXPECT_FALSE(StringUtil::isEscape(32) || StringUtil::isEscape(-1) || StringUtil::isEscape(6));
    std::string list = "1,2,";
    StringUtil::removeOverflowSplitCode(list, ',');
    StringUtil::removeOverflowSplitCode(list, ',');
    EXPECT_EQ(list, "1,2");
}
