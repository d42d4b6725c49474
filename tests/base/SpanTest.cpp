/*
 * Checks that a span such as +7d is turned into seconds, here 7 * 86400 = 604800, and that text
 * without a sign, digits or a known unit gives no value.
 */
#include "base/Span.h"
#include <gtest/gtest.h>

TEST(Span, IsASignANumberAndAUnit) {
    const struct {
        const char* text;
        // Empty where the text is no span, which differs from the 0 of a valid +0d.
        std::optional<int64_t> seconds;
    } cases[] = {{"+7d", 604800},
                 {"-30m", -1800},
                 {"+12h", 43200},
                 {"+10s", 10},
                 {"+0d", 0},
                 {"+999999999d", 86399999913600},
                 {"+1000000000d", {}}, // on a calendar there is no such day
                 {"7d", {}},
                 {"+d", {}},
                 {"+7", {}},
                 {"+-7d", {}},
                 {"+7 d", {}},
                 {"+7w", {}},
                 {"", {}}};
    for (const auto& [text, seconds] : cases) EXPECT_EQ(base::spanOf(text), seconds) << text;
}
