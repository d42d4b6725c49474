/*
 * Checks how written orders of a unit's action become typed values and a playing sequence. Orders
 * are created from plain texts, sorted by UnitActionData, and read through a
 * UnitActionOrderParamCache, which falls back on the table's defaults for the order's type. The
 * table and the parsing helpers are then checked on their own, because a default that can't be
 * parsed would show up only when some order leaves that value out.
 */
#include "battle/enemies/UnitActionData.h"
#include "base/Value.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/enemies/UnitActionOrderParamTable.h"
#include "battle/enemies/UnitActionUtility.h"
#include "tests/engine/ReadField.h"
#include <cmath>
#include <gtest/gtest.h>

using engine::Vector3;
using K = UnitActionOrderParamKey;
using Pairs = std::vector<UnitActionOrderParamPair>;

namespace {

UnitActionOrder orderAt(float time, const char* type, Pairs params = {}) {
    return UnitActionOrder::create({.invokeTime = time, .type = type, .orderParams = std::move(params)});
}

TEST(UnitActionData, PlaysRoundsAsWrittenAndTheRestByTime) {
    // Each list in played holds places in written. Equal times keep their written order, so times
    // 2, 1, 1 play as 1, 2, 0. A RoundIsolation stays where it is and splits the list: in the
    // fourth case only the orders 1 and 2 between the two of them change places, and their times 9
    // and 0 don't matter. NAN plays before all numbers.
    struct {
        std::vector<std::pair<const char*, float>> written;
        std::vector<int> played;
    } cases[] = {
        {{}, {}},
        {{{"Shoot", 2}, {"Shoot", 1}, {"Shoot", 1}}, {1, 2, 0}},
        {{{"Shoot", 3}, {"RoundIsolation", 5}, {"Shoot", 0}}, {0, 1, 2}},
        {{{"RoundIsolation", 9}, {"Shoot", 2}, {"Shoot", 1}, {"RoundIsolation", 0}, {"Shoot", 0}}, {0, 2, 1, 3, 4}},
        {{{"Shoot", 1}, {"Shoot", NAN}, {"Shoot", 0}}, {1, 2, 0}},
    };
    for (auto& c : cases) {
        std::vector<UnitActionOrder> orders;
        for (auto [type, time] : c.written) orders.push_back(orderAt(time, type));
        auto action = UnitActionData::create(1, 0, false, false, "", orders);
        // The list starts with a null entry that must be gone after sorting, as what was in it
        // before doesn't count.
        std::vector<UnitActionOrder*> sorted{nullptr};
        action->getSortedOrders(sorted);
        std::vector<int> played;
        // The difference of pointers is the order's place, which holds only because the sorted
        // pointers lead into the action's own orders and not into the local vector.
        for (UnitActionOrder* order : sorted) played.push_back(int(order - action->Orders().data()));
        EXPECT_EQ(played, c.played);
    }
}

TEST(UnitActionOrder, ReadsUnknownWordsAsNothingAndAsTime) {
    // Neither word is known. The type is also read back as a field, where it is "Undef" and no
    // longer the written "Shot".
    UnitActionOrder order = UnitActionOrder::create({.invoke = "Later", .type = "Shot"});
    EXPECT_EQ(order.Type(), UnitActionType::Undef);
    EXPECT_EQ(order.Invoke(), UnitActionInvokeType::Time);
    EXPECT_EQ(engine::readField(engine::findField(order, "type")).asText(), "Undef");
}

TEST(UnitActionOrderParamCache, HoldsWhatTheOrderSaysOrTheDefaultOfItsType) {
    UnitActionOrder plain = orderAt(0, "MovePosition");
    const UnitActionOrderParamCache defaults(plain, nullptr);
    EXPECT_EQ(defaults.getOrderParamAsEnum<UnitActionAxisType>(K::AxisType), UnitActionAxisType::XYZ);
    EXPECT_EQ(defaults.getOrderParamAsVector3(K::Position), Vector3());
    EXPECT_FALSE(defaults.getOrderParamAsString(K::NodeName)) << "a text that is left out is missing, not empty";
    EXPECT_EQ(defaults.text(K::NodeName), "");

    // Each parameter is odd in its own way: the blank middle part of the position reads as 0,
    // "fast" is no number and gives the default 0.2, and the blanks around "false" do no harm.
    UnitActionOrder moved = orderAt(0, "MoveTracking",
                                    {{K::Position, "1, ,3"},
                                     {K::Interpolation, "fast"},
                                     {K::CrueChainFlag, " false "},
                                     {K::TargetType, "Move"},
                                     {K::TargetType, "Look"},
                                     {K::NodeName, ""}});
    const UnitActionOrderParamCache cache(moved, nullptr);
    EXPECT_EQ(cache.getOrderParamAsVector3(K::Position), Vector3(1, 0, 3));
    EXPECT_EQ(cache.getOrderParamAsFloat(K::Interpolation), 0.2f);
    EXPECT_FALSE(cache.getOrderParamAsBool(K::CrueChainFlag));
    EXPECT_EQ(cache.getOrderParamAsEnum(K::TargetType), 2) << "the first one counts";
    // Written but empty is a value, unlike the name that was left out above.
    EXPECT_EQ(cache.getOrderParamAsString(K::NodeName), "");
    // The overload for int counts from the first text key, so K::String has to be taken off.
    EXPECT_EQ(cache.getOrderParamAsString(int(K::NodeName) - int(K::String)), "");

    UnitActionOrder trail = orderAt(
        0, "EffectTrailSetup",
        {{K::NormalColor, "FF000080"}, {K::InterpolateCurve, "0,0,2,0,0,0,0,1,1,0,0"}, {K::NormalGradient, "0,2,1"}});
    const UnitActionOrderParamCache look(trail, nullptr);
    // The last two hex digits are the alpha: 80 is 128, so 128 / 255.
    EXPECT_EQ(look.getOrderParamAsColor(K::NormalColor), engine::Colour(1, 0, 0, 128 / 255.f));
    EXPECT_EQ(look.getOrderParamAsAnimationCurve(K::InterpolateCurve)->count(), 2);
    // A gradient that breaks off is still an object, only without colours; one that isn't written
    // at all is null.
    EXPECT_TRUE(look.getOrderParamAsGradient(K::NormalGradient)->colourKeys().empty()) << "cut short";
    EXPECT_FALSE(look.getOrderParamAsGradient(K::Gradient));

    // An order of this type has no Speed to read as an int, and the error names the key. A plain
    // index beyond the values is another kind of error.
    try {
        cache.getOrderParamAsInt(K::Speed);
        FAIL();
    } catch (const std::invalid_argument& error) {
        EXPECT_STREQ(error.what(), "key: Speed");
    }
    EXPECT_THROW(cache.getOrderParamAsInt(14), std::out_of_range);
}

TEST(UnitActionOrderParamCache, AddsTheElementToEffectsThatAskForIt) {
    const UnitActionOrderParamCache::Info fire{7};
    // The ending "fi" needs both the flag and an element; with either missing the name stays
    // "glow".
    for (auto [flag, info, name] :
         {std::tuple{"True", &fire, "glowfi"}, {"False", &fire, "glow"}, {"True", nullptr, "glow"}}) {
        UnitActionOrder order = orderAt(0, "Effect", {{K::EffectName, "glow"}, {K::AttributeFlag, flag}});
        EXPECT_EQ(UnitActionOrderParamCache(order, info).text(K::EffectName), name);
    }
}

TEST(UnitActionOrderParamTable, EveryDefaultCanBeRead) {
    const auto& infos = UnitActionOrderParamTable::actionInfos_g();
    // Stops the test here if the table is too short, since the lines below index it by type.
    ASSERT_GT(infos.size(), size_t(UnitActionType::LimitGauge));
    for (size_t type = 0; type < infos.size(); ++type)
        for (const auto& value : infos[type].values)
            if (!value.members().empty()) {
                EXPECT_NO_THROW(UnitActionUtility::enumStringToInt(value.members(), value.init)) << type;
            }
    EXPECT_TRUE(infos[size_t(UnitActionType::Charge)].values.empty());
    EXPECT_STREQ(infos[size_t(UnitActionType::LimitGauge)].getValueInfo(K::TargetIndex)->init, "0");
    EXPECT_FALSE(infos[size_t(UnitActionType::LimitGauge)].containsKey(K::Speed));
}

TEST(UnitActionUtility, BringsAnglesIntoOneTurn) {
    // Whole turns are taken off or added: 540 - 360 = 180, -190 + 360 = 170, 725 - 720 = 5. Both
    // -180 and 180 are kept, although they are the same direction.
    for (auto [angle, clamped] :
         {std::pair{540.f, 180.f}, {-190.f, 170.f}, {725.f, 5.f}, {-180.f, -180.f}, {180.f, 180.f}})
        EXPECT_FLOAT_EQ(UnitActionUtility::clampAngle(angle), clamped) << angle;
    EXPECT_TRUE(std::isnan(UnitActionUtility::clampAngle(NAN)));
    const base::EnumName flags[] = {{"A", 1}, {"B", 2}};
    // Names joined by a comma combine their bits: 1 and 2 give 3.
    EXPECT_EQ(UnitActionUtility::enumStringToInt(flags, "A, B"), 3);
    EXPECT_THROW(UnitActionUtility::enumStringToInt(flags, "C"), std::invalid_argument);
}

}
