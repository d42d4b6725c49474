#pragma once
#include "app/GameRestarter.h"
#include <optional>

namespace Restart {

class Dialog;

// A restarter that lets pages finish their set-up before it stops anything, and that also begins anew after a day in
// the background.
class Caller : public GameRestarter {
public:
    void onWWWError(const std::string& url, const std::string& inError, int status) override; // goes by the text
    void notify(std::string msg, const std::string& error, ErrorType errorType) override;
    void transitionRestart() override;

    void started() override {} // nobody reports to it by itself
    void appPause(bool paused) override;

private:
    static constexpr int64_t RESTART_TIME = 86400; // seconds

    void showDialog(const std::string& msg);

    engine::Ref<Dialog> dialog_;
    std::optional<int64_t> pausedAt_;
};

}
