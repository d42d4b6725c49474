#pragma once
#include <deque>
#include <functional>
#include <string>

// Gacha points, which come with almost everything. When there are enough of them, they turn into tickets.
namespace Common::GachaPtWin {

// Keeps account of the points that came in since they were last shown, and why.
class Manager {
public:
    struct Stroke {
        std::string factorStr; // in the player's language
        int amount;
    };
    using OnComplete = std::function<void(bool isShown)>;

    void init();                               // begins with the points that the player has
    void record(const std::string& factorStr); // what nobody has explained so far
    void record(const std::string& factorStr, int amount);
    void tryOpenWindow(OnComplete onComplete); // shows what was recorded, and turns points into tickets

    const std::deque<Stroke>& Records() const { return records_; }

private:
    void exchange(const std::vector<Stroke>& strokes, int first, int last, const OnComplete& onComplete);

    int lastGachaPt_ = 0;
    std::deque<Stroke> records_;
};

}
