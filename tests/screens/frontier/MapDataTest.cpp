/*
 * Builds maps from small tables and a server's list of hexes, then checks the size of the grid and
 * which hex ends up in which cell.
 */
#include "screens/frontier/HexData.h"
#include "tests/Errors.h"
#include "tests/tables/TableBundle.h"
#include <gtest/gtest.h>

using namespace Pages::Frame::QuestTop::SubPages::FrontierMap;
using base::Value;

// Columns keep their height, a place belongs to the hex that is told last, and what lies outside is left out.
TEST(FrontierMap, EachHexGetsAPlace) {
    TableBundle tables;
    tables.add("map_hex",
               R"({"1": {"x": 3, "y": 1}, "2": {"x": 7, "y": 4}, "3": {"x": 3, "y": 1}, "4": {"x": -1, "y": 2}})");
    tables.add("hex_type", R"({"normal": {"code": 5}})");
    tables.add("frontier_map", R"({"map": {"bgm": ""}})");
    const auto hex = [](int number) { return Value::map({{"hex_id", number}, {"status", 40}}); };
    const auto build = [](const Value& hexes) {
        MapData map;
        map.build(WebApi::Decoder::CommonFrontierType(
                      Value::map({{"frontier_id", "fro"}, {"map_id", "map"}, {"map_items", Value::list({})}})),
                  WebApi::Records<WebApi::Decoder::CommonFrontierHexType>(hexes));
        return map;
    };
    const MapData map = build(Value::list({hex(1), hex(2), hex(3)}));
    EXPECT_EQ(map.frontierId, "fro");
    // Hexes 1 and 3 share {3, 1} and hex 2 is at {7, 4}. Rows are shifted by 1, the smallest y,
    // but columns only by 2, so that odd ones stay odd: 3 becomes 1 and 7 becomes 5. That leaves
    // column 0 empty and makes 7 - 2 + 1 = 6 columns.
    EXPECT_EQ(map.grid.columns, 6);
    EXPECT_EQ(map.grid.rows, 4);
    ASSERT_EQ(map.hexes.size(), 2u);
    EXPECT_EQ(map.at({1, 0})->number, 3);
    EXPECT_EQ(map.at({5, 3})->number, 2);

    expectError("hex 4 lies outside map");
    EXPECT_EQ(build(Value::list({hex(1), hex(4)})).hexes.size(), 1u);
}
