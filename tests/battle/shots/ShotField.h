#pragma once
#include "battle/shots/ShotCtrl.h"
#include "tests/battle/Field.h"
#include <vector>

// A character with shots of a test's own.
class ShotField : public Field {
protected:
    // The events of "pshot_test" by command and number: {"1_1", R"("eventType": 5, "eventTiming": 0.5)"}.
    using Rows = std::vector<std::pair<std::string, std::string>>;
    void give(const Rows& events);
    // Runs a command and writes down how it ends: "." complete, "!" broken off.
    void exec(int command, uint16_t flag = 0);

    UnitBase* unit = nullptr;
    std::shared_ptr<ShotCtrl> shots;
    std::string log;
};
