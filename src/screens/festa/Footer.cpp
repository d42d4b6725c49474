/*
 * Eases the strip's height and alpha towards the state held in visible, a little with each late
 * update, or at once through setVisImmediate.
 */
#include "screens/festa/Footer.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"

namespace Pages::Frame::QuestTop::SubPages::FestaTop {

COMPONENT(Footer)

constexpr float HalfLife = 0.1f, HiddenPlace = -120;

void Footer::fields(engine::Fields& f) { f("mainCG_", mainCG_); }

void Footer::setVisImmediate(bool vis) {
    visible = vis;
    place(0);
}

void Footer::eachLateUpdate() {
    place(PMath::Statics::calcRateByHalfLife(HalfLife, Timer::Statics::fixedDeltaT(2, false)));
}

// The rate is the share of the way that stays: 0 lands on the target, 0.5 takes a shown strip from
// -120 to -60.
void Footer::place(float rate) {
    const engine::Vector2 at = rectTransform()->anchoredPosition();
    rectTransform()->setAnchoredPosition({at.x, engine::lerp(visible ? 0 : HiddenPlace, at.y, rate)});
    // Follows the target and not the alpha, so a strip that is still fading out takes no more
    // taps.
    mainCG_->setTakesHits(visible);
    mainCG_->setAlpha(engine::lerp(visible ? 1 : 0, mainCG_->alpha(), rate));
}

}
