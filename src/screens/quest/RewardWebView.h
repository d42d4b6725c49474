#pragma once
#include <cstdint>
#include <string>

namespace Pages::Frame::QuestTop {

enum class Difficulty : int32_t;

// Pages of the server that tell what a stage can bring.
struct RewardWebView {
    static void open(const std::string& secId, int questType, Difficulty difficulty);
    static void open(const std::string& mapId, int64_t hexId); // of the frontier
};

}
