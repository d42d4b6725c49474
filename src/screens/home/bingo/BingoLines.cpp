#include "screens/home/bingo/BingoLines.h"
#include <algorithm>

namespace Pages::Frame::HomeTop::BingoWin {

BingoLines::BingoLines(int row) : row_(row) {
    for (int i = 0; i < row; ++i) lines_.push_back({i, SearchMode::Right});
    for (int i = 0; i < row; ++i) lines_.push_back({i * row, SearchMode::Down});
    lines_.push_back({0, SearchMode::RightDown});
    lines_.push_back({row * (row - 1), SearchMode::LeftDown});
}

int BingoLines::step(SearchMode mode) const {
    switch (mode) {
    case SearchMode::Down: return 1;
    case SearchMode::Right: return row_;
    case SearchMode::RightDown: return row_ + 1;
    default: return 1 - row_;
    }
}

int BingoLines::sum(const Cells& reach, const Line& line) const {
    int total = 0;
    for (int k = 0; k < row_; ++k) total += reach[size_t(cell(line, k))];
    return total;
}

int BingoLines::countLine(const Cells& reach) const {
    return int(std::ranges::count_if(lines_, [&](const Line& line) { return checkLine(reach, line); }));
}

std::vector<int> BingoLines::reachCells(const Cells& reach) const {
    std::vector<int> cells;
    for (const Line& line : lines_)
        for (int k = 0; k < row_ && sum(reach, line) == row_ - 1; ++k)
            if (!reach[size_t(cell(line, k))]) cells.push_back(cell(line, k));
    return cells;
}

std::vector<BingoLines::Line> BingoLines::linesThrough(const Cells& reach, const std::vector<int>& cells) const {
    std::vector<Line> found;
    for (const int wanted : cells)
        for (const Line& line : lines_) {
            bool isOnIt = false;
            for (int k = 0; k < row_; ++k) isOnIt |= cell(line, k) == wanted;
            if (isOnIt && checkLine(reach, line) && !std::ranges::count(found, line)) found.push_back(line);
        }
    return found;
}

std::vector<BingoLines::Line> BingoLines::linesOf(const std::vector<MissionState>& states, MissionState state) const {
    std::vector<Line> found;
    for (const Line& line : lines_) {
        int fitting = 0, old = 0;
        for (int k = 0; k < row_; ++k) {
            const MissionState each = states[size_t(cell(line, k))];
            old += each == MissionState::Recieved;
            fitting += each == MissionState::Recieved || each == state;
        }
        if (state != MissionState::NotYet && fitting == row_ && (old != row_ || state != MissionState::Done))
            found.push_back(line);
    }
    return found;
}

}
