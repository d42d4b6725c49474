#pragma once
#include "sound/Player.h"
#include <string>

namespace Sound {

// Plays a sound that is asked for again and again, such as the ticks of a wheel, at most once in `spacing` seconds; the
// last one asked for meanwhile still comes.
class BarragedSePlayer {
public:
    BarragedSePlayer(std::string name, float spacing) : name_(std::move(name)), spacing_(spacing) {}
    void play(bool isForced = false) {
        isReserved_ = true;
        if (isForced || left_ <= 0) now();
    }
    void update(float deltaT) {
        left_ -= deltaT;
        if (isReserved_ && left_ <= 0) now();
    }

private:
    void now() {
        isReserved_ = false;
        left_ = spacing_;
        Player::playSE(name_);
    }
    std::string name_;
    float spacing_, left_ = 0;
    bool isReserved_ = false;
};

}
