#pragma once
#include <deque>
#include <string>

namespace Common::GachaPtWin {

// Keeps account of the gacha points that came in since they were last shown, and why.
class Manager {
public:
    struct Stroke {
        std::string factorStr; // in the player's language
        int amount;
    };

    void init();                               // begins with the points that the player has
    void record(const std::string& factorStr); // what nobody has explained so far
    void record(const std::string& factorStr, int amount);

    const std::deque<Stroke>& Records() const { return records_; }

private:
    int lastGachaPt_ = 0;
    std::deque<Stroke> records_;
};

}
