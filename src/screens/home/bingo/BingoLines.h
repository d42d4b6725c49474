#pragma once
#include <map>
#include <vector>

namespace Pages::Frame::HomeTop::BingoWin {

enum class MissionState { NotYet, Done, Recieved }; // Done: since the player looked last
enum class SearchMode { Down, Right, RightDown, LeftDown };

// The lines of a square card. Its cells count column by column, from the upper left one on.
class BingoLines {
public:
    struct Line {
        int start = 0;
        SearchMode mode{};
        bool operator==(const Line&) const = default;
    };
    using Cells = std::vector<int>; // of a card: 1 for each one that is achieved

    explicit BingoLines(int row);
    int Row() const { return row_; }
    const std::vector<Line>& all() const { return lines_; }
    int step(SearchMode mode) const;
    int cell(const Line& line, int k) const { return line.start + k * step(line.mode); }

    bool checkLine(const Cells& reach, const Line& line) const { return sum(reach, line) == row_; }
    int countLine(const Cells& reach) const;
    std::vector<int> reachCells(const Cells& reach) const; // each would complete a line
    // The complete lines through these cells, each once.
    std::vector<Line> linesThrough(const Cells& reach, const std::vector<int>& cells) const;
    // What is drawn: old lines for `Recieved`, and for `Done` those that have just been completed.
    std::vector<Line> linesOf(const std::vector<MissionState>& states, MissionState state) const;

private:
    int sum(const Cells& reach, const Line& line) const;
    int row_;
    std::vector<Line> lines_;
};

}
