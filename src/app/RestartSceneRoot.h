#pragma once
#include "engine/Component.h"
#include "engine/Routine.h"
#include <string>

namespace Restart {

// The scene "restart": lets go of everything that the process holds, and begins again at the login.
class SceneRoot : public engine::Component {
public:
    static inline std::string NextSceneName_g;                       // for one restart; empty: "login"
    static void addStaticResetProcess(std::function<void()> action); // GameRestarter's is for errors alone
    static int RestartCount();

    void created() override;
    void started() override;

private:
    engine::Routine restart();

    std::string nextSceneName_;
};

}
