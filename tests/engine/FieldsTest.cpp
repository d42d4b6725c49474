/*
 * Writes JSON into fields found by path and reads them back, or expects a refusal. The struct All
 * names its members in its fields method; findField resolves a dotted path through it, writeField
 * changes the member, and readField gives the value that is compared as text.
 */
#include "engine/Fields.h"
#include "base/Json.h"
#include "base/Value.h"
#include "engine/Curve.h"
#include "engine/Gradient.h"
#include "engine/Math.h"
#include "engine/Object.h"
#include "tests/engine/ReadField.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

// The gap between 0 and 7 shows that names map to values, not to places in the list.
enum class Side : uint8_t { Left, Right = 7 };
// The pointer is never read: its type alone picks the overload for Side.
std::span<const base::EnumName> enumNamesOf(Side*) {
    static constexpr base::EnumName names[] = {{"Left", 0}, {"Right", 7}};
    return names;
}

struct Point {
    float x = 1;
    std::string label = "p";
    void fields(Fields& f) {
        f("x", x);
        f("label", label);
    }
};

struct All {
    bool flag = false;
    int8_t small = 0;
    uint8_t byte = 0;
    int64_t large = 0;
    uint64_t largest = 0;
    double precise = 0;
    std::string text;
    Side side = Side::Left;
    LayerMask mask;
    Vector3 place;
    Quaternion turn;
    Colour colour;
    Colour32 bytes;
    Curve curve;
    // Two elements, so points.1 can be found and points.2 can't.
    std::vector<Point> points{2};
    int fixed[3] = {};
    // Starts as null, yet writing owned.label has to succeed, so a Point must be made on the way.
    std::unique_ptr<Point> owned;

    void fields(Fields& f) {
        f("flag", flag);
        f("small", small);
        f("byte", byte);
        f("large", large);
        f("largest", largest);
        f("precise", precise);
        f("text", text);
        // The old name still finds the field, as the case with edge shows.
        f("side_", side, FieldNote::formerly("edge"));
        f("mask", mask);
        f("place", place);
        f("turn", turn);
        f("colour", colour);
        f("bytes", bytes);
        f("curve", curve);
        f("points", points);
        f("fixed", fixed);
        f("owned", owned);
    }
};

}

// Numbers must fit exactly: 2.0 goes into an int8_t, 2.5 and 128 don't. A short list for a fixed
// array leaves the rest at its default, so [1, 2] becomes [1,2,0]. An unknown layer name is
// skipped.
TEST(Fields, AreWrittenAndReadByName) {
    const struct {
        const char *path, *written, *read; // no `read`: refused
    } cases[] = {
        {"flag", "true", "true"},
        {"flag", "1", nullptr},
        {"small", "-128", "-128"},
        {"small", "128", nullptr},
        {"small", "2.0", "2"},
        {"small", "2.5", nullptr},
        {"small", "1e300", nullptr},
        {"byte", "255", "255"},
        {"byte", "-1", nullptr},
        {"large", "-9223372036854775808", "-9223372036854775808"},
        {"largest", "-1", nullptr},
        {"precise", "0.1", "0.1"},
        {"text", "\"ä\"", "\"ä\""},
        {"text", "5", nullptr},
        {"side_", "\"Right\"", "7"},
        {"edge", "7", "7"},
        {"side_", "\"Up\"", nullptr},
        {"mask", "[\"UI\", \"no layer\"]", "32"},
        {"place", "[1, 2, 3]", "[1.0,2.0,3.0]"},
        {"place", "[1, \"2\", 3]", nullptr},
        {"place.y", "5", "5.0"},
        {"place.w", "5", nullptr},
        {"turn", "[0, 0, 0]", "[0.0,0.0,0.0,1.0]"},
        {"colour.g", "0.5", "0.5"},
        {"bytes", "[1, 0, 1]", "[1.0,0.0,1.0,1.0]"},
        {"bytes.g", "1", "1.0"},
        {"bytes.x", "1", nullptr},
        {"curve", "\"no curve\"", nullptr},
        {"points.1.x", "4", "4.0"},
        {"points.2.x", "4", nullptr},
        {"points", "[{\"label\": \"a\"}]", "[{\"x\":1.0,\"label\":\"a\"}]"},
        {"points", "[{\"nothing\": 1}]", nullptr},
        {"fixed", "[1, 2]", "[1,2,0]"},
        {"fixed", "[1, 2, 3, 4]", nullptr},
        {"owned.label", "\"new\"", "\"new\""},
        {"nothing", "1", nullptr},
        {"text.x", "1", nullptr},
    };
    for (const auto& c : cases) {
        // A fresh object each time, so no case sees another's writes.
        All all;
        const FieldPath field = findField(all, c.path);
        // A path that leads nowhere, like nothing, must be refused here as well.
        EXPECT_EQ(writeField(field, base::readJson(c.written)), c.read != nullptr) << c.path << " = " << c.written;
        if (c.read) EXPECT_EQ(base::writeJson(readField(field)), c.read) << c.path << " = " << c.written;
    }
}
