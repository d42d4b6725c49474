#pragma once
#include <string>
#include <unordered_map>

// How much of what a guest's device tells of its hits the host believes. Each packet has the sum since the last one, so
// a single number says little; but nobody does more in a second than the best gear. What isn't used is saved up for
// some seconds, since packets come late, and then all at once.
class HitAllowance {
public:
    // The strongest character with the strongest weapon takes 2,000 a second from the giant, with all her skills and
    // the element that he fears, and 22,000 within her best five seconds.
    static constexpr float PerSecond = 6000, Seconds = 5;

    float take(const std::string& sender, float damage, double now); // so much of it counts
    void clear() { accounts_.clear(); }

private:
    struct Account {
        float left = PerSecond * Seconds;
        double since = 0;
    };
    std::unordered_map<std::string, Account> accounts_;
};
