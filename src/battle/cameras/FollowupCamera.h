#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include <string>
#include <vector>

// One camera move: its keys, and how it shakes. Templates have it at their root.
class FollowupCamera : public engine::Component {
public:
    struct ShakeData {
        float beginTime = 0, shakeTime = 0;
        float beginRate = 1, endRate = 0;                   // its strength
        engine::Vector3 shakePower, cycleBegin, cycleSpeed; // half cycles per second
        void fields(engine::Fields& f);
    };
    struct FollowupData {
        float time = 0;
        bool isFixed = false;  // keeps these values until the next key
        bool isAttach = false; // stands relative to the unit instead of the place that the caller names
        engine::Vector3 offset, dir,
            angles;             // what it looks at; where it stands from there; turns around it, and a roll
        float lookLerp = 1;     // how much of the way it turns in a 60th of a second
        std::string targetNode; // which node it looks at. "": the unit; "@origin": none
        void fields(engine::Fields& f);
    };

    engine::Vector3 shakeAt(float time) const;
    void fields(engine::Fields& f) override;

    float fadeinTime = 0.2f, fadeinWait = 0; // how a boss's demo uncovers the screen
    std::vector<ShakeData> shakeList;
    std::vector<FollowupData> followList; // by time
};
