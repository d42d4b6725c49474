#pragma once
#include "scenario/ScenarioPlayer.h"

namespace Scenario {

// Of the script viewer. It can run a scene through without anybody at the screen.
class ScenarioPlayerDebug : public ScenarioPlayer {
public:
    bool IsForceStream() const { return isForceStream_; } // every wait is over at once, and every choice made
    void IsForceStream(bool on) { isForceStream_ = on; }
    void ForceSelectIdx(int index) { forceSelectIdx_ = index; } // which one; 0 where there are fewer

protected:
    engine::Transform* RootTransform() const override;
    engine::Routine open() override;
    void unloadResources() override;
    bool isClick() override { return isForceStream_ || ScenarioPlayer::isClick(); }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    engine::Routine showSelectCommand() override;

private:
    engine::Routine decide();

    bool isForceStream_ = false;
    int forceSelectIdx_ = 0;
    float messageSpeed_ = 1;
};

}
