#pragma once
#include <array>
#include <string>
#include <unordered_map>
#include <vector>

// How much comes from each member, second by second: how good the line is, and who has fallen silent.
class RecieveCounter {
public:
    static constexpr int KICK_TIME = 15;
    static inline int LateTime_g = 60; // that others wait for somebody after the last one has come

    void clear();
    void addMember(const std::string& member);
    void removeMember(const std::string& member) { nowList_.erase(member); }
    void addCounter(const std::string& member, int size);
    void addDisposeCounter(const std::string& member);
    void update(bool isCheckFreeze); // each frame. The host removes who is silent, or keeps all others waiting

    // Of the last full second.
    static int DispIndex() { return 1 - NowIndex_g; }
    int getReceiveCount(const std::string& member) const;
    int getDisposeCount(const std::string& member) const;
    int getReceiveMaxSize(const std::string& member) const; // -1: no member
    int getFreezeSec(const std::string& member) const;      // in a row without a sound; -1: no member
    int getStability(const std::string& member) const;      // 0 nothing comes … 3 all does

private:
    static constexpr int WORK_COUNT = 2;
    struct FreezeInfo {
        std::array<int, WORK_COUNT> dispose_{}, counter_{}, size_{}; // this second's, and the last one's
        int freezeSec_ = 0;
        bool isKicking = false;
    };
    const FreezeInfo* find(const std::string& member) const;
    void kick(const std::string& member);

    static inline int NowIndex_g = 0;
    std::unordered_map<std::string, FreezeInfo> nowList_;
    std::vector<std::string> awaited_;
    int lateSec_ = 0;
    float timer_ = 0;
};
