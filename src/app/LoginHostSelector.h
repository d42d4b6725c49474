#pragma once
#include "app/BootLogin.h"

namespace Boot {

// Starts the client in two halves: the login scene chooses the environment, the title logs in.
class LoginHostSelector : public Login {
public:
    engine::Stream<bool> login();
    void login(Observer observer, const std::string& debugLoginId) override; // only notes the choice
    bool IsDebugLogin() const { return !debugLoginId_.empty(); }

private:
    bool isHostSelected_ = false;
    std::string debugLoginId_;
};

}
