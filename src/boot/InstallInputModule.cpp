#include "boot/InstallInputModule.h"
#include "core/time/TimerStatics.h"
#include "engine/machine/Screen.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

COMPONENT(InstallInputModule)

void InstallInputModule::fields(engine::Fields& f) { f("autoFlagTime_", autoFlagTime_); }

void InstallInputModule::created() { checker_ = get<UI::UIGraphicPointerInsideChecker>(); }

void InstallInputModule::turn(const std::vector<Action>& actions) {
    inputFlag_ = false;
    timeCnt_ = 0;
    for (const Action& action : actions) action();
}

void InstallInputModule::eachUpdate() {
    if (!inputFlag_) {
        timeCnt_ += Timer::Statics::fixedDeltaT(2, false);
        if (timeCnt_ < autoFlagTime_) return;
        inputFlag_ = true;
    }
    input_.update(checker_ && checker_->IsPointerInside());
    if (input_.IsLastTapped && input_.LastTappedParam.isShortTap)
        turn(input_.LastTappedParam.lastPos.x <= float(engine::Screen::width() / 2) ? toLeft_ : toRight_);
    if (!input_.IsLastDragged) return;
    const auto& drag = input_.LastDraggedParam;
    if (drag.isFirst) dragStartPos_ = drag.srcPos;
    const float way = drag.dstPos.x - dragStartPos_.x;
    if (std::abs(way) > SWIPE_LENGTH) turn(way < 0 ? toRight_ : toLeft_);
}
