#include "battle/control/PlayerUnitDemoMove.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/units/UnitBase.h"
#include "engine/Time.h"
#include "engine/Transform.h"

COMPONENT(PlayerUnitDemoMove)

void PlayerUnitDemoMove::fields(engine::Fields& f) { f("target_", target_); }

void PlayerUnitDemoMove::play() {
    if (target_) start(playMain());
}

engine::Routine PlayerUnitDemoMove::playMain() {
    constexpr float seconds = 2;
    auto move = [this](engine::Vector3 direction) {
        if (target_ && target_->MoveCtrl()) target_->MoveCtrl()->requestMove(direction, 1);
    };
    for (float time = 0; target_ && time <= seconds; time += engine::Time::delta()) {
        move(target_->transform()->forward() * 0.8f);
        co_await engine::nextFrame();
    }
    move({});
}

void PlayerUnitDemoMove::eachUpdate() {
    if (isEnd_) engine::destroy(this);
}
