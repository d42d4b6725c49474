#pragma once
#include "base/Hash.h"
#include "engine/Math.h"
#include <optional>
#include <string>

namespace Scenario {

// How a message window shows one line.
struct WindowSetting {
    enum class TellerType { Normal, HandleName }; // which of her names

    struct AutoPosition { // the window moves there when the line begins
        engine::Vector3 dstPos, srcPos;
        std::string easeType;
        float sec = 0;
    };

    bool isMessageVisible = true;
    base::Hash balloonStyle;
    int balloonTaill = 0; // a bit for each tail
    base::Hash tellerId;  // 0: nobody
    bool isTellerVisible = true;
    TellerType tellerType = TellerType::Normal;
    float messageSpeed = 1;
    float fontSize = 1;   // a scale
    bool isStray = false; // stays when the next line opens another window
    std::optional<AutoPosition> autoPosition;
};

// A line of the backlog.
struct LogData {
    std::string rawMessage; // or the command that was chosen
    WindowSetting setting;
    bool isMessage = true;
};

}
