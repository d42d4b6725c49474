/*
 * Draws a plain scene and checks which changes the comparison of pictures reports and which it
 * forgives. The second test goes through the files around it: the stored copy, the next one to
 * take over and a picture for looking at both.
 */
#include "engine/machine/Likeness.h"
#include "engine/files/Files.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

// A screen with a girl before a wall: a dress, a thin ribbon and hair whose edge is soft.
Picture screen(int dress = 60, int breath = 0, int ribbon = 40) {
    Picture whole(720, 1280);
    for (int y = 0; y < whole.height; ++y)
        for (int x = 0; x < whole.width; ++x) {
            const bool isDress = x > 300 && x < 420 && y > 400 && y < 560;
            // With the default values the ribbon fills 11 rows of 319 pixels, 3509 of 921600 or
            // about 0.4 %.
            const bool isRibbon = y > 600 + breath && y < 612 + breath && x > 200 && x < 520;
            const int shade = isDress ? dress : isRibbon ? ribbon : 200;
            std::fill_n(whole.at(x, y), 3, uint8_t(shade));
            whole.at(x, y)[3] = 255;
        }
    return quarter(whole);
}

}

TEST(Likeness, FindsWhatIsSmallInAPicture) {
    EXPECT_EQ(screen().width, 180);
    EXPECT_EQ(differenceOf(screen(), screen()), "");
    EXPECT_EQ(differenceOf(screen(75), screen()), "") << "another driver draws a little otherwise";
    EXPECT_EQ(differenceOf(screen(60, 1), screen()), "") << "she breathes";
    // Shade 200 is that of the wall. The place is told in pixels of the whole screen, not of the
    // quarter: rows 401 to 559 lie about 720 to 880 from the other edge, which holds the 760.
    EXPECT_EQ(differenceOf(screen(200), screen()), "100 % differ round 360, 760 from the top left") << "no dress";
    EXPECT_NE(differenceOf(screen(60, 0, 200), screen()), "") << "no ribbon, which is 0.4 % of the screen";
    EXPECT_EQ(differenceOf(quarter(Picture(1920, 1080)), screen()), "it is 1920 x 1080 and was 720 x 1280");
}

TEST(Likeness, KeepsTheNextCopyOfWhatDiffers) {
    const std::string folder = Files::persistentPath() + "/likeness/", next = folder + "next.png";
    const auto compare = [&](const Picture& now) {
        // Removed first, so that its existence afterwards speaks for this call alone: it is there
        // exactly when something was told.
        Files::remove(next);
        const std::string told = compareWithCopy(now, folder + "copy.png", next, folder + "both.png");
        EXPECT_EQ(Files::exists(next), !told.empty());
        return told;
    };
    EXPECT_EQ(compare(screen()), "there is no copy of it yet");
    Files::write(folder + "copy.png", *Files::read(next)); // as somebody takes it over
    EXPECT_EQ(compare(screen()), "");
    EXPECT_FALSE(Files::exists(folder + "both.png"));
    EXPECT_NE(compare(screen(200)), "");
    // Three pictures of 180 with two gaps of 4 between them: 548.
    EXPECT_EQ(readPicture(*Files::read(folder + "both.png")).width, 3 * 180 + 2 * 4);
    Files::write(folder + "copy.png", "");
    EXPECT_EQ(compare(screen()), "its copy can't be read: no picture: only 0 bytes");
}
