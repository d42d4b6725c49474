/*
 * Plays one glow at a time: a new play disposes the stop handle of the last, as Dispose does.
 */
#include "battle/control/UnitTransAmCtrl.h"
#include "battle/cameras/UnitShiningCtrl.h"

void UnitTransAmCtrl::setup(Common::Avatar::MirelAvatarProvider* provider) {
    if (!provider) return;
    shiningCtrl_ = std::make_shared<UnitShiningCtrl>();
    shiningCtrl_->setup(provider);
}

engine::Stream<engine::Unit> UnitTransAmCtrl::play(engine::Colour colour, StopHandle stop) {
    if (!shiningCtrl_) return engine::Stream<engine::Unit>::value({});
    if (running_) running_->Dispose();
    running_ = stop;
    return shiningCtrl_->play(colour, true, std::move(stop));
}

void UnitTransAmCtrl::Dispose() {
    // running_ is emptied first, so a nested Dispose finds nothing to end.
    if (auto running = std::exchange(running_, nullptr)) running->Dispose();
}
