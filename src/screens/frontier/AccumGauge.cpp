/*
 * Shows collected points as two bars and a percentage, and draws the moving wave at a bar's end.
 * refresh() sets the state at once or fills a new gauge, while rise() adds points with an
 * animation. Both just set the start value, the target and a clock, from which eachUpdate() works
 * out the bars every frame. refresh() must come before rise(), which divides by the needed points.
 */
#include "screens/frontier/AccumGauge.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "screens/frontier/BallFx.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/RectTransTransformer.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/WebViewManager.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(AccumGauge)
COMPONENT(GaugeWave)

constexpr float BarLength = 0.5f, LongAgo = 1000;

void AccumGauge::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("gaugeMain_", gaugeMain_);
    f("gaugeAdd_", gaugeAdd_);
    f("ballDstPos_", ballDstPos_);
    f("ballFx_", ballFx_);
    f("perLbl_", perLbl_);
    f("upPerLbl_", upPerLbl_);
    f("helpBtn_", helpBtn_);
}

void AccumGauge::started() {
    helpBtn_->onClick.add([] { WebView::Manager::create("fro_accum", nullptr); });
}

// Another gauge fills from its beginning.
void AccumGauge::refresh(int64_t points, int64_t needed) {
    // For a new gauge the clock starts at 0: the bright bar is at its target already and the main
    // one takes half a second. LongAgo puts both at the end.
    const bool isNew = float(needed) != valMax_;
    valTgt_ = float(points);
    valVis_ = isNew ? 0 : valTgt_;
    animTCnt_ = isNew ? 0 : LongAgo;
    valMax_ = float(needed);
}

void AccumGauge::rise(int64_t by, std::optional<Source> from) {
    // The old target becomes the start, so 40 points and 10 more run from 40 to 50, even if an
    // earlier rise hasn't finished.
    valVis_ = std::exchange(valTgt_, valTgt_ + float(by));
    animTCnt_ = -BarLength;
    upPerLbl_->setText("+" + std::to_string(int(std::nearbyint(float(by) * 100 / valMax_))) + "%");
    anim_->setTrigger("GaugeUp");
    if (!from) return;
    Sound::Player::delayPlaySE(0.6f, "p_fro_accum_gauge_get_ball");
    // More points send more balls, within 5 to 16: 1 point gives 5, 20 give 9, and 48 or more give
    // 16.
    ballFx_->show(std::clamp(int(by) / 4 + 4, 5, 16), from->eye, from->place,
                  [goal = ::UI::RectTransTransformer(ballDstPos_.get())] { return goal.localToScreen({}); });
}

// Neither nothing nor all of it is told before it is so.
static int percentOf(float share, bool isFull) {
    if (share < 0.0000001f || isFull) return isFull ? 100 : 0;
    // 99.6 % stays at 99 and 0.1 % shows as 1.
    return std::clamp(int(std::nearbyint(share * 100)), 1, 99);
}

void AccumGauge::eachUpdate() {
    if (valMax_ <= 0) return;
    animTCnt_ += engine::Time::delta();
    const auto share = [this](float time) {
        const float t = engine::clamp01(time / BarLength);
        return engine::lerp(valVis_, valTgt_, t * t * (3 - 2 * t)) / valMax_;
    };
    // The bright bar is BarLength ahead. At -0.25 it is halfway while the main one still waits at
    // the start; from 0 on the main one follows.
    const float main = share(animTCnt_), add = share(animTCnt_ + BarLength);
    gaugeMain_->object()->setActive(main > 0); // else its wave would be seen
    gaugeMain_->setAnchors({0, 0}, {std::min(main, 1.f), 1});
    gaugeAdd_->setAnchors({0, 0}, {std::min(add, 1.f), 1});
    // Half a point of tolerance absorbs float rounding: 199.6 of 200 is full, 199.4 isn't.
    const bool isFull = valMax_ <= add * valMax_ + 0.5f;
    anim_->setFlag("GaugeMax", isFull);
    perLbl_->setText(std::to_string(percentOf(add, isFull)) + "%");
}

void GaugeWave::fields(engine::Fields& f) {
    Graphic::fields(f);
    f("waveCnt_", waveCnt_);
    f("divNum_", divNum_);
    f("spd_", spd_);
}

void GaugeWave::fillMesh(engine::MeshFill& fill) {
    const engine::Rect rect = pixelAdjustedRect();
    // Wrapped while still a double, so that the wave stays smooth after a long running time.
    const auto phase = float(std::fmod(engine::Time::fixedTime() * spd_, 6.283185307));
    for (int i = 0; i <= divNum_; i++) {
        // Each row has a left and a right point; 10 divisions make 11 rows and 20 triangles. The
        // max() avoids dividing by zero when there are no divisions.
        const float part = float(i) / float(std::max(divNum_, 1)), y = rect.min().y + part * rect.size().y;
        const float out = std::sin(phase + part * waveCnt_ * 3.1415927f) * 0.5f + 0.5f;
        fill.add({rect.min().x, y}, colour());
        fill.add({rect.min().x + rect.size().x * out, y}, colour());
    }
    for (int j = 0; j < divNum_; j++) {
        fill.triangle(2 * j, 2 * j + 1, 2 * j + 2);
        fill.triangle(2 * j + 2, 2 * j + 1, 2 * j + 3);
    }
}

}
