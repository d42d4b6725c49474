#include "sound/BarragedSePlayer.h"
#include "engine/Time.h"
#include "sound/Player.h"

namespace Sound {

void BarragedSePlayer::play(bool forcePlay) {
    if (!forcePlay && waitTime_ > 0)
        isReserved_ = true;
    else
        playCore();
}

void BarragedSePlayer::playCore() {
    isReserved_ = false;
    Player::playSE(seName_);
    waitTime_ = playableTimeMargin_;
}

void BarragedSePlayer::update() {
    waitTime_ -= engine::Time::fixedDelta();
    if (isReserved_ && waitTime_ <= 0) playCore();
}

}
