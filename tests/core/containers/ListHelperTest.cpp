/*
 * Checks the helpers for lists, dictionaries, comparers, tuples and number texts against small
 * values worked out by hand. Random picks mostly go through Draws, which replays prepared numbers
 * and records the ranges asked for, so a test sees both the result and how the helper draws. The
 * one shuffle that uses the engine's generator is seeded instead.
 */
#include "core/containers/ListHelper.h"
#include "core/Extensions.h"
#include "core/Statics.h"
#include "core/containers/DictionaryHelper.h"
#include "core/containers/LambdaComparer.h"
#include "core/containers/StaticArray.h"
#include "core/containers/Tuple.h"
#include <gmock/gmock.h>

using Container::ListHelper;
using testing::ElementsAre;

namespace {
struct Draws {
    std::vector<int> numbers;
    std::vector<std::pair<int, int>> asked;
    int range(int min, int max) {
        asked.emplace_back(min, max);
        // The call just recorded picks the number, so `numbers` needs an entry for each draw.
        return numbers[asked.size() - 1];
    }
};
}

TEST(ListHelper, ShiftsRoundTheEnd) {
    // Positive shifts move towards the end. On four elements 5 acts as 1, and -1 sends the first
    // element to the back.
    struct Case {
        int shift;
        std::vector<char> result;
    } cases[] = {
        {1, {'d', 'a', 'b', 'c'}}, {-1, {'b', 'c', 'd', 'a'}}, {5, {'d', 'a', 'b', 'c'}}, {4, {'a', 'b', 'c', 'd'}}};
    for (auto& c : cases) {
        std::vector<char> list{'a', 'b', 'c', 'd'};
        ListHelper::circularShift(list, c.shift);
        EXPECT_EQ(list, c.result) << c.shift;
    }
}

TEST(ListHelper, PicksByWeight) {
    // The weights add up to 4, so the draw is from 0 to 3. The running totals are 0, 3 and 4: a
    // draw of 0 passes over the entry without weight, 2 still lies below 3, and 3 falls to the
    // last entry.
    std::vector<int> weights{0, 3, 1};
    auto weight = [](int w, int) { return w; };
    for (auto [drawn, index] : {std::pair{0, 1}, {2, 1}, {3, 2}}) {
        Draws draws{{drawn}, {}};
        EXPECT_EQ(ListHelper::findIndexByWeightAndRandom(weights, draws, weight), index);
        EXPECT_THAT(draws.asked, ElementsAre(std::pair(0, 3)));
    }
    Draws none{{-1}, {}};
    EXPECT_EQ(ListHelper::findByWeightAndRandom(std::vector{0, 0}, none, weight, 7), 7);
    EXPECT_EQ(ListHelper::findByWeightAndRandom(std::vector<int>{}, none, weight, 7), 7);
    // One draw for both calls together: one of the two lists falls back to 7 without asking.
    EXPECT_EQ(none.asked.size(), 1u);
}

TEST(ListHelper, DrawsOverTheWholeListToShuffle) {
    std::vector<int> list{1, 2, 3};
    // The result fits swapping place 0 with 2, giving 3, 2, 1, and then place 1 with 0, giving 2,
    // 3, 1. Both draws span the whole list.
    Draws draws{{2, 0}, {}};
    ListHelper::shuffle(list, draws);
    EXPECT_THAT(draws.asked, ElementsAre(std::pair(0, 2), std::pair(0, 2)));
    EXPECT_THAT(list, ElementsAre(2, 3, 1));
}

TEST(ListHelper, SearchesAndFilters) {
    std::vector<int> list{1, 2, 3, 4}, other;
    auto even = [](int v) { return v % 2 == 0; };
    ListHelper::findAll(list, other, even);
    EXPECT_THAT(other, ElementsAre(2, 4));
    // A list can't be its own target here; filter is the call that works in place.
    EXPECT_THROW(ListHelper::findAll(list, list, even), std::invalid_argument);
    ListHelper::filter(list, even);
    EXPECT_EQ(list, other);
    EXPECT_EQ(ListHelper::find(list, 4, [](int a, int b) { return a == b; }), 4);
    EXPECT_EQ(ListHelper::lastOrElse(std::vector<int>{}, 9), 9);
    EXPECT_EQ(Container::DictionaryHelper::getOrElse(std::map<int, int>{{1, 2}}, 3, 9), 9);
}

TEST(LambdaComparer, MakesKeysEqual) {
    Container::LambdaComparer<int> lastDigit([](int a, int b) { return a % 10 == b % 10; });
    // The same comparer serves as hash and as equality, and a hash map finds equal keys only if
    // their hashes agree too. 12 and 2 share their last digit.
    std::unordered_map<int, int, Container::LambdaComparer<int>, Container::LambdaComparer<int>> map(8, lastDigit,
                                                                                                     lastDigit);
    map[12] = 1;
    EXPECT_EQ(map[2], 1);
}

TEST(Statics, ShufflesInPlace) {
    std::vector<int> list{1, 2, 3, 4, 5, 6, 7, 8};
    const std::vector<int> before = list;
    engine::Random::seed(3);
    Container::Statics::shuffle(list);
    EXPECT_NE(list, before);
    EXPECT_TRUE(std::is_permutation(list.begin(), list.end(), before.begin()));
}

TEST(StaticArray, NeverGrows) {
    StaticArray<int> array(2);
    EXPECT_TRUE(array.add(5) && array.add(6));
    EXPECT_FALSE(array.add(7));
    array.remove();
    // The slot behind the last element is cleared, though iteration already stops before it.
    EXPECT_EQ(array[1], 0);
    EXPECT_THAT(std::vector(array.begin(), array.end()), ElementsAre(5));
    array.resize(0);
    EXPECT_EQ(array.Count, 0);
    EXPECT_FALSE(StaticArray<int>().add(1));
}

TEST(Tuple, IsOneRecordForAllWhoHoldIt) {
    Container::Tuple<int, std::string, float> tuple(1, "a", 2.5f), other = tuple;
    other->item2 = "b";
    EXPECT_EQ(tuple->item2, "b");
    // The items are equal but the records are not the same one, so the tuples differ.
    EXPECT_NE(tuple, (Container::Tuple<int, std::string, float>(1, "b", 2.5f)));
    Container::TupleSt<int, int> value{1, 2}, copy = value;
    copy.item1 = 3;
    EXPECT_EQ(value.item1, 1);
}

TEST(Extensions, WriteNumbersInARow) {
    EXPECT_EQ(Extensions::Join(Extensions::ToStrings({0.5f, -2, 1e10f}), ", "), "0.5, -2, 1E+10");
    EXPECT_EQ(Extensions::Join({}, ","), "");
}
