/*
 * Runs a gauge from the earlier points to the current ones and then presents the tickets they
 * bought. setup() fills the window, eachUpdate() advances the time and calls show(), and at the
 * end of the run end() either finishes at once or starts a CaptureFx that reports back when it has
 * faded out. Until that finish sets isEnd_, close() merely hurries the gauge; afterwards it tells
 * the caller and closes. RecordHolder supplies the rows that name the causes.
 */
#include "screens/shop/GachaPtWindow.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/widgets/Canvas.h"
#include "math/NTweener.h"
#include "sound/Player.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/GaugeBar.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/marks/ResourceBar.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/FullscreenWindow.h"
#include <cmath>

namespace Sub::UI::FastScrollHolder {
ENUM_NAMES(HolderBase::ScrollDirectionType, {"Horizontal", 0}, {"Vertical", 1})
ENUM_NAMES(HolderBase::PivotType, {"Top", 0}, {"Center", 1}, {"Bottom", 2})
ENUM_NAMES(HolderBase::BlanckElementAlignType, {"TopXTopY", 0}, {"TopXBottomY", 1}, {"BottomXTopY", 2},
           {"BottomXBottomY", 3})
}

namespace Common::GachaPtWin {

COMPONENT(CaptureFx)
COMPONENT(Body)

using PMath::NTweener;
using Sub::UI::SimpleWindow::SimpleWindow;

// Prefers the first fullscreen frame and falls back to the page's window root when there is none.
static engine::RectTransform* rootOfWindows() {
    const auto& frames = FullscreenWindow::RootFrame::AllRoots();
    return frames.empty() ? Pages::FramePageController::WindowRoot() : frames.front()->rectTransform();
}

// --- the tickets

void CaptureFx::fields(engine::Fields& f) {
    f("mainPIC_", mainPIC_);
    // eachUpdate() sets the flag End and waits for the state Hidden by name, so a renaming here
    // has to be made there as well.
    f("mainAnim_", mainAnim_, "FadeIn > Idle*; End?: FadeOut > Hidden");
    f("amountLbl_", amountLbl_);
    f("descLbl_", descLbl_);
}

void CaptureFx::setup(int amount, std::optional<base::DateTime> expireAt, std::function<void()> onComplete) {
    amountLbl_->setText(std::to_string(amount));
    // Stays empty without an expiry date, which also clears whatever text the label had.
    std::string text;
    if (expireAt) {
        const base::DateTime end = Timer::Statics::getJPTime(*expireAt);
        text = base::format(Configs::getMessageStr("SYSTEM_MSG_GPTWIN_EXPIRE"), end.year(), end.month(), end.day(),
                            end.hour(), end.minute());
    }
    descLbl_->setText(text);
    onComplete_ = std::move(onComplete);
}

void CaptureFx::eachUpdate() {
    constexpr float TapBlockTime = 1;
    timeCnt_ += Timer::Statics::fixedDeltaT(2, false);
    // Touches within the first second are ignored, and so are keys below. A tap meant to hurry the
    // gauge therefore can't dismiss the tickets before they have been seen.
    fingerInput_.update(timeCnt_ > TapBlockTime && mainPIC_->IsPointerInside());
    const bool isKeyTap = InputSystem::SystemButtonListener::isNextKeyTapped(*mainPIC_->object());
    if (fingerInput_.IsLastTapped || (timeCnt_ > TapBlockTime && isKeyTap)) mainAnim_->setFlag("End", true);
    // A tap only starts the fade-out. The callback and the destruction wait until the animation
    // has reached its last state.
    if (!mainAnim_->current(0).is("Hidden")) return;
    // Emptied before the call, so the callback can't run a second time.
    if (auto complete = std::exchange(onComplete_, nullptr)) complete();
    engine::destroy(object());
}

// --- a cause

namespace RecordHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

void Elem::fields(engine::Fields& f) {
    f("factorLbl_", factorLbl_);
    f("amountLbl_", amountLbl_);
    f("rootCG_", rootCG_);
    f("labelDefScl_", labelDefScl_);
    f("labelMaxW_", labelMaxW_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) {
    ElementBase::reset(parent, info);
    const Manager::Stroke& stroke = Info()->stroke;
    factorLbl_->setText(stroke.factorStr);
    // Measured after the text is set, since the scale depends on it. With a default scale of 1 and
    // a limit of 100, a text 200 wide is shrunk to 0.5. Shorter texts get the default scale back,
    // so no earlier shrinking carries over to them.
    const float width = factorLbl_->calcPreferredSize().x;
    const float scale = labelDefScl_ * (width > labelMaxW_ ? labelMaxW_ / width : 1);
    factorLbl_->transform()->setLocalScale({scale, scale, scale});
    // An amount of 0 comes from the stroke that tryOpenWindow() adds when there was no new gain;
    // it gets a message instead of a number.
    amountLbl_->setText(stroke.amount ? std::to_string(stroke.amount)
                                      : Configs::getMessageStr("SYSTEM_MSG_GPTWIN_NO_AMOUNT"));
}

void Elem::setPotisionVisRate(float rate) { rootCG_->setAlpha(rate); }

void ScrollHolder::fields(engine::Fields& f) {
    HolderBaseT::fields(f);
    f("elementTemplate_", elementTemplate_);
    f("scrollDirection_", scrollDirection_);
    f("pivot_", pivot_);
    f("blankElementAlign_", blankElementAlign_);
    f("scrollbar_", scrollbar_);
    f("isToggleVisScrollbarHandleOnly_", isToggleVisScrollbarHandleOnly_);
}

}

// --- the window

void Body::fields(engine::Fields& f) {
    f("closeBtn_", closeBtn_);
    f("detailBtn_", detailBtn_);
    f("holder_", holder_);
    f("descLbl_", descLbl_);
    f("gauge_", gauge_);
    f("reachedFx_", reachedFx_);
    f("gpMaxLbl_", gpMaxLbl_);
    f("gpCurLbl_", gpCurLbl_);
    f("gaugeBeginSe_", gaugeBeginSe_);
    f("gaugeReachedSe_", gaugeReachedSe_);
    f("captureFx_", captureFx_);
}

void Body::create(TexClusterForImage::ManagerRoot*, const std::vector<Manager::Stroke>& records, const Points& points,
                  std::function<void()> onClose) {
    // The back button takes the same way as the close button, so it too hurries a running gauge
    // before it closes anything.
    auto back = [](SimpleWindow* window) {
        if (auto* body = dynamic_cast<Body*>(window->Body())) body->close();
    };
    SimpleWindow::create<Body>(
        rootOfWindows(), "GachaPtWindow",
        {.size = engine::Vector2(), .backButtonCallback = back, .showCloseButton = false, .showBodyFrame = false},
        [=](Body* body) { body->setup(records, points, onClose); });
}

void Body::setup(const std::vector<Manager::Stroke>& records, const Points& points, std::function<void()> onClose) {
    root_ = rootOfWindows();
    points_ = points;
    onClose_ = std::move(onClose);
    // Kept at 1 or more because it is a divisor here and in eachUpdate(), show() and end().
    price_ = std::max(Singleton<DefinesTableAccessor>::Instance()->gachaTicketPrice, 1);
    closeBtn_->onClick.add([this] { close(); });
    confirmBy(closeBtn_);
    detailBtn_->onClick.add([] { ResourceBar::openExpiry(ResourceBar::GachaTicket); });
    // Each stroke goes to the front, so the one recorded last leads the list.
    for (const Manager::Stroke& stroke : records)
        holder_->pushFront(std::make_shared<RecordHolder::ElemInfo>(RecordHolder::ElemInfo{stroke}));
    // Capped because the earlier points may already exceed the price.
    gauge_->setValue(std::min(float(points.first) / float(price_), 1.f));
    gpMaxLbl_->setValue(price_);
    gpCurLbl_->setValue(points.first);
    // The points missing for the next ticket: 130 points at a price of 100 leave 70, and exactly
    // 200 leave the full 100. The text stays hidden until the run is over.
    descLbl_->setText(base::format(Configs::getMessageStr("SYSTEM_MSG_GPTWIN_DESC"), price_ - points.last % price_));
    descLbl_->object()->setActive(false);
    ::Sound::Player::playSE(gaugeBeginSe_);
}

// Seconds the run takes. Above one price the length grows with the gain: 40 points give 0.9 s, 100
// or more the full 1.5 s.
float Body::AnimTLen() const {
    constexpr float Longest = 1.5f, Shortest = 0.5f;
    if (points_.last <= price_) return Longest;
    return std::lerp(Shortest, Longest, std::clamp(float(points_.last - points_.first) / 100, 0.f, 1.f));
}

void Body::eachUpdate() {
    const float length = AnimTLen();
    // Once the time is used up nothing more happens here, which makes end() run a single time.
    if (!onClose_ || animTCnt_ >= length) return;
    auto valueNow = [&] {
        return std::min(
            NTweener::easeInOutQuint(float(points_.first), float(points_.last), std::min(animTCnt_ / length, 1.f)),
            float(points_.last));
    };
    const int before = int(valueNow() + 0.5f);
    // The huge step ends the run in this very frame. As the time is clamped in valueNow(), the
    // value lands on the last points, and the check below still notices a ticket reached by the
    // jump.
    animTCnt_ += forceBoost_ ? 100000 : Timer::Statics::fixedDeltaT(2, false);
    const float now = valueNow();
    // Compares whole tickets before and after the step: going from 95 to 104 at a price of 100
    // moves from 0 to 1 and plays the effect. Passing several multiples in one frame plays it
    // once.
    if (int(now + 0.5f) / price_ != before / price_) {
        if (reachedFx_) reachedFx_->play();
        ::Sound::Player::playSE(gaugeReachedSe_);
    }
    show(now);
    if (animTCnt_ >= length) end();
}

void Body::show(float value) {
    // Shows the points within the current ticket: 104 at a price of 100 reads 4. Adding price_
    // first keeps a slightly negative value from giving a negative remainder.
    gpCurLbl_->setValue((int(value + 0.5f) + price_) % price_);
    gauge_->setValue(std::fmod(value, float(price_)) / float(price_));
}

void Body::end() {
    // The ticket effect hangs below root_ and may outlive this window, so its callback is bound to
    // the window's life.
    auto finish = engine::whileAlive(*this, [this] {
        descLbl_->object()->setActive(true);
        isEnd_ = true;
    });
    // Reaching the price exactly already counts as one ticket, and 250 points at 100 make two.
    // isEnd_ stays false while the effect plays, so close() can't remove the window under it.
    if (points_.last < price_) return finish();
    CaptureFx* fx = engine::instantiate(captureFx_.get(), root_.get()); // not below a window that was opened meanwhile
    fx->object()->setActive(true);
    fx->setup(points_.last / price_, points_.expireAt, finish);
}

void Body::close() {
    if (!isEnd_) {
        forceBoost_ = true;
        return;
    }
    // Taken out before the call, so closing again can't report twice.
    if (auto told = std::exchange(onClose_, nullptr)) told();
    BodyBase::close();
}

}
