#pragma once
#include "engine/Component.h"
#include <vector>

// Carries the services that were made on demand; with it they go. Freezes the game under an error dialog.
class ServiceLocatorRoot : public engine::Component {
public:
    // Time stands, and every scripted component that is on is switched off. What is made in between runs.
    void pause();
    void play(); // as it was before
    void stop();

    void created() override; // the newest root survives
    void appQuit() override;
    void destroyed() override;

private:
    enum class PlayPhase { Play, Pause, Busy };
    void destroyOthers();

    std::vector<engine::Ref<engine::Component>> pauseObjectsList_;
    PlayPhase playPhase_ = PlayPhase::Play;
    float timeScale_ = 1; // that `pause` found
    static inline bool isShuttingDown_g = false;
};
