#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// A kind of funnel: how long it stays, how it moves in each of its phases, and what it fires.
struct FunnelParams {
    static std::shared_ptr<const FunnelParams> getFunnelParams(int idx); // null: there is no such funnel

    float time = 0; // that it lives
    int count = 99; // shots
    std::string shotId;
    int openType = 0, chaseType = 0, shootType = 0, exitType = 0;
    std::vector<float> openValues, chaseValues, shootValues, exitValues; // by type
    bool skipShotPhase = false;                                          // it shoots while it chases
    float shotInterval = 0;
    uint8_t decoyType = 0, decoyHpType = 0;
    float decoyValue = 0;
    std::string openEffectId, exitEffectId, exitSeId;
    std::vector<int8_t> commandList; // in turn
    std::vector<float> offsets;      // of its places, three for each
    std::vector<std::string> nodes;  // of its owner, for those that keep to one
    bool keepWorldUp = false;        // its parts stay upright
};
