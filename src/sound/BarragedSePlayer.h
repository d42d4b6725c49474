#pragma once
#include <string>

namespace Sound {

// Plays a sound that is asked for again and again, such as the ticks of a wheel, at most once in `playableTimeMargin`
// seconds; the last one asked for meanwhile still comes.
class BarragedSePlayer {
public:
    BarragedSePlayer(std::string seName, float playableTimeMargin)
        : seName_(std::move(seName)), playableTimeMargin_(playableTimeMargin) {}
    void play(bool forcePlay = false);
    void update(); // once a frame

private:
    void playCore();

    std::string seName_;
    float playableTimeMargin_, waitTime_ = 0;
    bool isReserved_ = false;
};

}
