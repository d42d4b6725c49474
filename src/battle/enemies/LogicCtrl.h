#pragma once
#include "engine/Ref.h"
#include <string>

class ActionCtrlBase;
class LogicPerson;
namespace engine {
class Object;
}

// Decides for one unit: follows its decision logic and starts the actions that this chooses.
class LogicCtrl {
public:
    LogicCtrl(engine::Object* unitRoot, LogicPerson* person);
    ~LogicCtrl();
    LogicCtrl(const LogicCtrl&) = delete;

    // The name of the action that began, or "".
    std::string Update(ActionCtrlBase* actionCtrl);
    void requestResetSection() { hasResetSection_ = true; } // after the next step it begins anew
    LogicPerson* Person() const { return logicPerson_; }

private:
    engine::Ref<LogicPerson> logicPerson_;
    bool hasResetSection_ = false;
};
