/*
 * Checks how numbers are read, written in general form, put into patterns and converted to
 * integers. The tests of texts run twice, under the "C" locale and under one with a decimal comma
 * that the suite compiles for itself, and expect the same results. The locale belongs to the whole
 * process, so it is set before a test and put back after it.
 */
#include "base/Convert.h"
#include "base/Format.h"
#include <clocale>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <tuple>

namespace {

// Under a locale whose decimal mark is a comma everything must read and look the same. Few machines have one, so we
// make it, with the letters, too: those that localedef would look for come with a package of their own.
class Numbers : public testing::TestWithParam<const char*> {
protected:
    // Runs once before the tests of the suite; the folder and LOCPATH must be ready before SetUp
    // asks for "comma".
    static void SetUpTestSuite() {
        folder_g = std::filesystem::temp_directory_path() / "corvanthe-locales-XXXXXX";
        // mkdtemp replaces the six X in the text itself, so folder_g holds the real path from here
        // on.
        ASSERT_NE(mkdtemp(folder_g.data()), nullptr);
        std::ofstream(folder_g + "/letters") << R"(<code_set_name> ANSI_X3.4-1968
<comment_char> %
<escape_char> /
CHARMAP
<U0000>..<U007F> /x00 ASCII
END CHARMAP
)";
        std::ofstream(folder_g + "/numbers") << R"(comment_char %
escape_char /
LC_CTYPE
END LC_CTYPE
LC_NUMERIC
decimal_point ","
thousands_sep "."
grouping 3;3
END LC_NUMERIC
)";
        // It warns of all that the locale doesn't tell, and gives 1 for that.
        const std::string make = " && localedef --no-archive -c --quiet -f ./letters -i ./numbers ./comma 2>/dev/null";
        // The exit code says nothing useful, as warnings alone make it 1. If no locale came out,
        // setlocale in SetUp returns null and the test fails there.
        std::ignore = std::system(("cd " + folder_g + make).c_str());
        // glibc looks for compiled locales in this folder, so "comma" is found without being
        // installed.
        setenv("LOCPATH", folder_g.c_str(), 1);
    }
    static void TearDownTestSuite() {
        unsetenv("LOCPATH");
        std::filesystem::remove_all(folder_g);
    }
    void SetUp() override {
        ASSERT_NE(std::setlocale(LC_ALL, GetParam()), nullptr);
        // Makes sure that the comma is really in force; otherwise the second round would merely
        // repeat the first.
        EXPECT_EQ(std::localeconv()->decimal_point, std::string(GetParam() == std::string("C") ? "." : ","));
    }
    // Tests that follow in the same process would otherwise inherit the comma.
    void TearDown() override { std::setlocale(LC_ALL, "C"); }

    static inline std::string folder_g;
};
INSTANTIATE_TEST_SUITE_P(Locale, Numbers, testing::Values("C", "comma"));

// Puts the parsed value, or the kind of refusal, into one text so that a table can hold both. The
// value goes through toText, so a float shows at most seven significant digits: 2147483648 comes
// back as 2.147484E+09.
template <typename T>
std::string outcome(const char* text) {
    try {
        return base::toText(base::parse<T>(text));
    } catch (const base::NumberFormatError&) {
        return "format";
    } catch (const base::NumberOverflow&) {
        return "overflow";
    }
}

TEST_P(Numbers, AreReadFromTexts) {
    struct Case {
        const char *text, *int32, *byte, *int64, *single, *dbl;
    } cases[] = {
        {"42", "42", "42", "42", "42", "42"},
        {" \t+42\n", "42", "42", "42", "42", "42"},
        {"-1", "-1", "overflow", "-1", "-1", "-1"},
        {"300", "300", "overflow", "300", "300", "300"},
        {"2147483648", "overflow", "overflow", "2147483648", "2.147484E+09", "2147483648"},
        {"-9223372036854775808", "overflow", "overflow", "-9223372036854775808", "-9.223372E+18",
         "-9.22337203685478E+18"},
        {"9223372036854775808", "overflow", "overflow", "overflow", "9.223372E+18", "9.22337203685478E+18"},
        {"4.5", "format", "format", "format", "4.5", "4.5"},
        {"1,000.5", "format", "format", "format", "1000.5", "1000.5"},
        {"1e3", "format", "format", "format", "1000", "1000"},
        {"1e400", "format", "format", "format", "overflow", "overflow"},
        {"1e39", "format", "format", "format", "overflow", "1E+39"},
        {"1e-400", "format", "format", "format", "0", "0"},
        {".5", "format", "format", "format", "0.5", "0.5"},
        {"-Infinity", "format", "format", "format", "-Infinity", "-Infinity"},
        {"NaN", "format", "format", "format", "NaN", "NaN"},
        {"", "format", "format", "format", "format", "format"},
        {"-", "format", "format", "format", "format", "format"},
        {"0x10", "format", "format", "format", "format", "format"},
        {"1 2", "format", "format", "format", "format", "format"},
        {"1e", "format", "format", "format", "format", "format"},
        {"inf", "format", "format", "format", "format", "format"},
    };
    // Integers accept only plain digits with a sign and blanks around them: 1e3 is a format error
    // for them although its value is whole, while 300 is well formed and overflows a byte. For a
    // float 1e39 is too large and for a double it is not; 1e-400 quietly becomes 0. The forms 0x10
    // and inf, which strtod would take, are refused.
    for (auto& c : cases) {
        EXPECT_EQ(outcome<int32_t>(c.text), c.int32) << c.text;
        EXPECT_EQ(outcome<uint8_t>(c.text), c.byte) << c.text;
        EXPECT_EQ(outcome<int64_t>(c.text), c.int64) << c.text;
        EXPECT_EQ(outcome<float>(c.text), c.single) << c.text;
        EXPECT_EQ(outcome<double>(c.text), c.dbl) << c.text;
    }
}

TEST_P(Numbers, AreWrittenInGeneralForm) {
    std::pair<double, const char*> cases[] = {
        {0.1, "0.1"},        {0.1 + 0.2, "0.3"}, {1e14, "100000000000000"}, {1e15, "1E+15"},
        {1.5e20, "1.5E+20"}, {0.00001, "1E-05"}, {0.0001, "0.0001"},        {-12, "-12"},
        {1e100, "1E+100"},   {0, "0"},           {123.456, "123.456"},      {1 / 3., "0.333333333333333"},
    };
    // A double is rounded to 15 significant digits, which turns 0.1 + 0.2 into 0.3. The exponent
    // appears from 1e15 upwards and below 0.0001.
    for (auto& [value, text] : cases) EXPECT_EQ(base::toText(value), text);
    EXPECT_EQ(base::toText(0.1f), "0.1");
    // Seven digits are kept for a float, and 16777216 has eight, so it is rounded and gets an
    // exponent.
    EXPECT_EQ(base::toText(16777216.f), "1.677722E+07");
}

TEST_P(Numbers, FillPatterns) {
    struct Case {
        const char* pattern;
        base::FormatArg arg;
        const char* text;
    } cases[] = {
        {"face_{0:D3}", 7, "face_007"},
        {"{0:D02}", -7, "-07"},
        {"{0:D2}", 1234, "1234"},
        {"{0:x2}", 10, "0a"},
        {"{0:X2}", -1, "FFFFFFFF"},
        {"{0:N0}", 1234567, "1,234,567"},
        {"{0:N0}", -999, "-999"},
        {"{0:F1}", 0.25, "0.3"},
        {"{0:00000}", 42, "00042"},
        {"{0:#,0}", 1234567, "1,234,567"},
        {"{0:#,0}", 0, "0"},
        {"{0:0.##}", 2.675, "2.68"},
        {"{0:0.##}", 2.0, "2"},
        {"{0:0.00}", 0.005f, "0.01"},
        {"{0:0.0}", 9.96, "10.0"},
        {"{0:#.#}", 0.0, ""},
        {"{0:+#;-#;-}", 5, "+5"},
        {"{0:+#;-#;-}", -5, "-5"},
        {"{0:+#;-#;-}", 0, "-"},
        {"{0:0'%'}", 12, "12%"},
        {"{0:00}:{0}", 5, "05:5"},
        {"[{0,4}]", "あb", "[  あb]"},
        {"[{0,-4}]", 12, "[12  ]"},
        {"{{{0}}}", 1, "{1}"},
        {"{0", 1, "{0"},
        {"{1} {0}", 1, "{1} 1"},
        {"{x} } {-1} {0}", 1, "{x} } {-1} 1"},
        {"{0:D2}", "text", "text"},
    };
    // D counts digits without the sign, so -7 gives -07. Halves are rounded away from zero by
    // their decimal look: 2.675 becomes 2.68 although the stored double lies slightly below. Three
    // sections stand for positive, negative and zero. Widths count characters, not bytes, so "あb"
    // gets two blanks to fill four. Placeholders that are broken or have no argument stay as they
    // are, and a number format leaves a text alone.
    for (auto& c : cases) EXPECT_EQ(base::format(c.pattern, c.arg), c.text) << c.pattern;
    // An optional without a value is written as nothing, and the rest of the pattern stays.
    EXPECT_EQ(base::format("{0}_{1}", std::optional<std::string>(), 1.5f), "_1.5");
}

// A plain C++ cast of NaN or of a value out of range is undefined, so these functions fix the
// result: the nearest limit of the type, or 0 for NaN.
TEST(Convert, FloatsToIntegersSaturate) {
    double nan = std::nan("");
    struct Case {
        double value;
        int32_t i32;
        uint32_t u32;
        int64_t i64, nearest;
    } cases[] = {
        {2.9, 2, 2, 2, 3},
        {-2.9, -2, 0, -2, -3},
        {2.5, 2, 2, 2, 2},
        {3.5, 3, 3, 3, 4},
        {-0.5, 0, 0, 0, 0},
        {3e9, INT32_MAX, 3000000000, 3000000000, 3000000000},
        {1e30, INT32_MAX, UINT32_MAX, INT64_MAX, INT64_MAX},
        {-1e30, INT32_MIN, 0, INT64_MIN, INT64_MIN},
        {nan, 0, 0, 0, 0},
    };
    // toInteger cuts towards zero, so -2.9 gives -2, and 0 for an unsigned type. toNearest sends
    // halves to the even neighbour: 2.5 becomes 2 but 3.5 becomes 4.
    for (auto& c : cases) {
        EXPECT_EQ(base::toInteger<int32_t>(c.value), c.i32) << c.value;
        EXPECT_EQ(base::toInteger<uint32_t>(c.value), c.u32) << c.value;
        EXPECT_EQ(base::toInteger<int64_t>(c.value), c.i64) << c.value;
        EXPECT_EQ(base::toNearest<int64_t>(c.value), c.nearest) << c.value;
    }
    // INT32_MAX has no exact float; the nearest one is this 2147483648, already one too large. A
    // range check in floats has to count it as outside.
    EXPECT_EQ(base::toInteger<int32_t>(2147483648.f), INT32_MAX);
    // Wraps instead of saturating: 300 - 256 = 44.
    EXPECT_EQ(base::lowBits<uint8_t>(300), 44);
}

}
