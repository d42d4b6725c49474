#include "battle/areas/TimeLimitBoss.h"
#include "battle/Battle.h"
#include "battle/ProgressManager.h"

void TimeLimitBoss::update(float delta) {
    if (!isEnable_ || !isStarted_ || nowTime <= 0) return;
    nowTime -= delta;
    if (nowTime > 0) return;
    nowTime = 0;
    onTimeUp();
}

void TimeLimitBoss::onTimeUp() { Battle::Instance()->ProgressMan()->IsRequestBossEscape(true); }
