#pragma once
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/widgets/Gui.h"
#include <functional>

namespace Common::Network {

class PvPMatchingUtility;

// A panel for developers that looks for another player and joins her.
class DebugAutoMatching : public engine::Component {
public:
    static constexpr const char* DEBUG_GROUP_KEY_NAME = "DEBUG_GROUP_KEY_NAME";

    void setup(std::function<void(PvPMatchingUtility&)> success, std::function<void()> failed);
    void startMaching();
    void back();
    void clear();
    void onGUI(); // its owner calls it from `immediateGui`

    DebugAutoMatching();
    ~DebugAutoMatching() override;
    void created() override;
    void eachUpdate() override;
    void destroyed() override;

private:
    engine::Routine join(std::string groupName);
    void beginJoin(const std::string& groupName);

    std::unique_ptr<PvPMatchingUtility> matchingUtility_; // none once a join has failed: a new panel begins anew
    std::function<void(PvPMatchingUtility&)> successEvent_;
    std::function<void()> failedEvent_;
    engine::GuiStyle guiStyle_;
    std::string status_ = "Status", groupName_;
    engine::Run taskHandle_;
    bool isInitialized_ = false, isRunnning_ = false;
};

}
