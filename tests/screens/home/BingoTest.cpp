/*
 * Checks the lines of a bingo card: how many there are, which cells they cross, which are complete
 * and which are new. A line is a first cell and a direction, and cells are numbered down the
 * columns.
 */
#include "screens/home/bingo/BingoLines.h"
#include <gtest/gtest.h>

using namespace Pages::Frame::HomeTop::BingoWin;
using Line = BingoLines::Line;
using Lines = std::vector<Line>;

namespace {

constexpr MissionState No = MissionState::NotYet, New = MissionState::Done, Old = MissionState::Recieved;

TEST(Bingo, ACardHasAllItsLines) {
    for (const int row : {3, 5}) {
        const BingoLines card(row);
        EXPECT_EQ(card.all().size(), size_t(2 * row + 2));
        const BingoLines::Cells full(size_t(row * row), 1), none(size_t(row * row), 0);
        EXPECT_EQ(card.countLine(full), 2 * row + 2);
        EXPECT_EQ(card.countLine(none), 0);
        for (const Line& line : card.all())
            for (int k = 0; k < row; ++k) {
                EXPECT_GE(card.cell(line, k), 0);
                EXPECT_LT(card.cell(line, k), row * row);
            }
    }
}

// Columns: 0 1 2 | 3 4 5 | 6 7 8.
TEST(Bingo, KnowsWhichCellWouldCompleteALine) {
    const BingoLines card(3);
    EXPECT_EQ(card.reachCells({1, 1, 0, 0, 0, 0, 0, 0, 0}), std::vector<int>{2});
    EXPECT_EQ(card.reachCells({1, 0, 0, 0, 0, 0, 0, 0, 1}), std::vector<int>{4});
    EXPECT_EQ(card.reachCells({0, 0, 1, 0, 1, 0, 0, 0, 0}), std::vector<int>{6}) << "up to the right";
    EXPECT_TRUE(card.reachCells({1, 1, 1, 0, 0, 0, 0, 0, 0}).empty()) << "complete";
}

TEST(Bingo, TellsEachNewLineOnce) {
    const BingoLines card(3);
    const BingoLines::Cells reach{1, 1, 1, 0, 1, 0, 1, 0, 0}; // the first column and one diagonal
    // Cells 0 and 1 lie on the same full column, which is told once. Cell 2 is also on the
    // diagonal 6, 4, 2. Cell 5 is not filled, so no line through it is complete.
    EXPECT_EQ(card.linesThrough(reach, {0, 1}), (Lines{{0, SearchMode::Down}}));
    EXPECT_EQ(card.linesThrough(reach, {2}), (Lines{{0, SearchMode::Down}, {6, SearchMode::LeftDown}}));
    EXPECT_TRUE(card.linesThrough(reach, {5}).empty());
}

TEST(Bingo, DrawsOldLinesFirst) {
    const BingoLines card(3);
    const std::vector<MissionState> states{Old, Old, Old, New, Old, No, New, Old, No};
    // A line is old if all its cells are, like 1, 4, 7.
    EXPECT_EQ(card.linesOf(states, Old), (Lines{{1, SearchMode::Right}, {0, SearchMode::Down}}));
    // One new cell makes a complete line new: 0, 3, 6 has two, and 6, 4, 2 only one.
    EXPECT_EQ(card.linesOf(states, New), (Lines{{0, SearchMode::Right}, {6, SearchMode::LeftDown}}));
    EXPECT_TRUE(card.linesOf(states, No).empty());
}

}
