#pragma once
#include "base/OrderedMap.h"
#include "core/FSMBase.h"
#include "engine/Component.h"
#include <deque>

namespace MsgPackTable {
class Ctalk_ConditionTableAccessorBase;
}
using Ctalk_ConditionTableAccessor = MsgPackTable::Ctalk_ConditionTableAccessorBase;

// The short scenes that characters play during an area. A stage's table says which, and when.
class CommunicateTalk : public engine::Component {
public:
    void setup(const std::string& conditionFile); // "": the stage has none
    void setupArea(int area);
    void clearArea();
    void clearStage(); // it begins anew: what was still to be said is about enemies who are back
    bool IsSetup() const { return isSetup_; }
    bool IsRunning() const { return isRunning_; }
    bool IsExitQueue() const { return !talkQueue_.empty() || isRunning_; }

    CommunicateTalk();
    ~CommunicateTalk() override;
    void created() override;
    void eachUpdate() override;

private:
    struct Talk {
        std::string id, file, label;
    };
    bool isDue(const Talk& talk) const;
    bool executeTalk();
    int phaseWait(int signal);
    int phaseMain(int signal);

    std::unique_ptr<Ctalk_ConditionTableAccessor> commTable_;
    bool isSetup_ = false, isReady_ = false, isExecute_ = false, isRunning_ = false;
    std::vector<Talk> activeList_; // wait for their time
    std::deque<Talk> talkQueue_;   // the first one plays
    StateMachineBase::FSMBase state_;
    float waitTimer_ = 0;
};
