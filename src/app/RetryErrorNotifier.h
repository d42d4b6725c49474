#pragma once
#include "core/FSMBase.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include <optional>
#include <string>

class GameRestarterDialog;

// For trouble that passes: the network is gone, a request timed out, the disk is full. The game stands still under a
// dialog, and who has called tries again after the press.
class RetryErrorNotifier : public engine::Component {
public:
    // Stepped by its caller, once a frame; at its end he tries again.
    engine::Routine onError(bool isDisconnect, std::optional<std::string> errorMsg);

    void started() override;
    void destroyed() override;

private:
    void createErrorDialog(std::string msg);
    void onClick();
    int wait(int signal);

    std::unique_ptr<StateMachineBase::FSMBase> state_;
    engine::Ref<GameRestarterDialog> dialog_;
};
