/*
 * Checks the sizes shown before an install and the tests that tell whether it can go ahead. Sizes
 * are rounded up, so the text never promises less than the real amount; the tester answers through
 * a callback with one result per case.
 */
#include "boot/InstallSelectDialog.h"
#include "boot/ReasonablenessTester.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "launcher/LocalServer.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

TEST(InstallDialogTest, SizesAreRoundedUp) {
    engine::World world;
    useTestParameters();
    engine::Resources::open(LocalServer::world() / "packaged.bundle");
    auto sizeText = InstallSelectDialog::getSizeText;
    EXPECT_EQ(sizeText(0), "0MB");
    EXPECT_EQ(sizeText(10 << 20), "10MB");
    EXPECT_EQ(sizeText((10 << 20) + 1), "11MB");
    // The unit is chosen before rounding: one byte short of a gigabyte is still counted in
    // megabytes and rounds up to 1024.
    EXPECT_EQ(sizeText((1 << 30) - 1), "1024MB");
    EXPECT_EQ(sizeText(1 << 30), "1GB");
    EXPECT_EQ(sizeText(1342177280), "1.25GB");
    // One byte more than 1.5GB rounds up in the third decimal; 1.25GB above is exact and stays.
    EXPECT_EQ(sizeText(1610612737), "1.501GB");
}

TEST(ReasonablenessTesterTest, TellsWhetherTheBytesFitInTheOrderOfTheCases) {
    using Case = ReasonablenessTester::TestCase;
    engine::World world;
    auto results = [&](ReasonablenessTester::TestCases cases) {
        std::optional<ReasonablenessTester::Results> all;
        ReasonablenessTester::test(cases, [&](const auto& r) { all = r; });
        world.frames(5);
        return all.value();
    };
    EXPECT_TRUE(results({}).empty());
    // Asked in one order and answered in that of the enum.
    EXPECT_EQ(results({{Case::NetworkConnection, nullptr}, {Case::LackOfDiskSpace, int64_t(1)}}),
              (ReasonablenessTester::Results{{Case::LackOfDiskSpace, true}, {Case::NetworkConnection, true}}));
    EXPECT_FALSE(results({{Case::LackOfDiskSpace, std::numeric_limits<int64_t>::max()}})[0].second);
    EXPECT_FALSE(results({{Case::LackOfDiskSpace, 1}})[0].second) << "not an int64";
}
