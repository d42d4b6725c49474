/*
 * Shows the grading pages one at a time, slides their panel in and out and moves the picture out
 * of its way. After setup(), begin() hands each page the effect, camera or manager it works on,
 * and update() then runs every page, not just the one shown, and tells whether the picture
 * changed. The open buttons' callbacks only set the slide's clock to 0; place() derives the layout
 * from that clock and Visible(). Without high resolution rendering the panel stays off, and
 * begin() and update() do nothing.
 */
#include "battle/photo/editor/Manager.h"
#include "battle/photo/CamRTMngr.h"
#include "battle/photo/Root.h"
#include "engine/widgets/Canvas.h"
#include "platform/FileExporter.h"
#include "ui/controls/HideUIButton.h"
#include "ui/controls/TwoStateBtn.h"
#include "ui/controls/UIButtonEx.h"

COMPONENT(BattleSnapMode::PostFx::UI::Manager)

namespace BattleSnapMode::PostFx::UI {

void Manager::fields(engine::Fields& f) {
    f("innerRT_", innerRT_);
    f("outerRT_", outerRT_);
    f("rtImg_", rtImg_);
    f("tPosInner_", tPosInner_);
    f("bPosInner_", bPosInner_);
    f("leftBtn_", leftBtn_);
    f("rightBtn_", rightBtn_);
    f("resetBtn_", resetBtn_);
    f("captureBtn_", captureBtn_);
    f("openBtn0_", openBtn0_);
    f("openBtn1_", openBtn1_);
    f("brightness_", brightness_);
    f("hsModify_", hsModify_);
    f("bloom_", bloom_);
    f("highPassFilter_", highPassFilter_);
    f("vignette_", vignette_);
    f("minCol_", minCol_);
    f("maxCol_", maxCol_);
    f("filmGrain_", filmGrain_);
    f("posture_", posture_);
    f("other_", other_);
    f("fadeInCurve_", fadeInCurve_);
    f("fadeOutCurve_", fadeOutCurve_);
    f("fadeInTLen_", fadeInTLen_);
    f("fadeOutTLen_", fadeOutTLen_);
    f("fadePosLenOuter_", fadePosLenOuter_);
    f("rootCgInner_", rootCgInner_);
}

template <class Button>
static bool isUsed(const engine::Ref<Button>& button) {
    return button && button->object()->isActive();
}

// Meant to be called once, since it adds listeners to the buttons. The panel, switched off in
// created(), is switched on here, and off again at the end if high resolution rendering isn't
// enabled.
void Manager::setup(std::function<void()> onCaptureBtn) {
    object()->setActive(true);
    // This is the order of paging. begin() shows brightness_ as page 0, so it has to stay first.
    uiList_ = {brightness_, hsModify_, bloom_,     highPassFilter_, vignette_,
               minCol_,     maxCol_,   filmGrain_, posture_,        other_};
    for (Base* page : uiList_) page->setup();
    leftBtn_->onClick.add([this] { turn(-1); });
    rightBtn_->onClick.add([this] { turn(1); });
    resetBtn_->onClick.add([this] { resetAll(); });
    if (isUsed(openBtn0_)) {
        openBtn0_->setup([this](auto) { animTCnt_ = 0; });
        openBtn0_->setVisible(true, true);
    }
    if (isUsed(openBtn1_)) openBtn1_->setup(false, [this](bool) { animTCnt_ = 0; });
    const bool canDrawLarge = Root::EnableHighResoRend();
    if (canDrawLarge && Common::FileExporter::isSupportted())
        captureBtn_->onClick.add(std::move(onCaptureBtn));
    else
        captureBtn_->object()->setActive(false);
    if (canDrawLarge) return;
    if (openBtn0_) openBtn0_->object()->setActive(false);
    if (openBtn1_) openBtn1_->object()->setActive(false);
    object()->setActive(false);
}

// At either end nothing happens; the pages don't wrap round. The old and the new page get the same
// direction.
void Manager::turn(int by) {
    const int next = currentIdx_ + by;
    if (next < 0 || next >= int(uiList_.size())) return;
    uiList_[size_t(currentIdx_)]->hide(by < 0, false);
    currentIdx_ = next;
    uiList_[size_t(currentIdx_)]->show(by < 0, false);
    refreshLRBtn();
}

void Manager::refreshLRBtn() {
    leftBtn_->setInteractable(currentIdx_ > 0);
    rightBtn_->setInteractable(currentIdx_ + 1 < int(uiList_.size()));
}

// Afterwards the controls agree with what they control, so the pages need not report a change.
// isReset_ makes the next update() ask for a new picture all the same.
void Manager::resetAll() {
    for (Base* page : uiList_) page->reset();
    resetBtn_->setInteractable(false);
    isReset_ = true;
}

void Manager::begin(BattleSnapMode::CamRTMngr* camRTMngr, BattleSnapMode::CameraCtrl* camCtrl) {
    if (!Root::EnableHighResoRend()) return;
    const PostFx::Manager& effects = *camRTMngr->PostFx();
    brightness_->begin(effects.Brightness());
    hsModify_->begin(effects.HSModify());
    bloom_->begin(effects.Bloom());
    highPassFilter_->begin(effects.HighPassFilter());
    vignette_->begin(effects.Vignette());
    // These two pages edit one and the same effect.
    minCol_->begin(effects.MinMaxCol());
    maxCol_->begin(effects.MinMaxCol());
    filmGrain_->begin(effects.FilmGrain());
    posture_->begin(camCtrl);
    other_->begin(camRTMngr);
    currentIdx_ = 0;
    // Comes after the pages' begin(), because beginCore() hides a page.
    brightness_->show(true, true);
    refreshLRBtn();
    if (isUsed(openBtn0_)) openBtn0_->setOpState(Common::HideUIButton::Body::OpeningState::Closed, true);
    if (isUsed(openBtn1_)) openBtn1_->setVal(false, false, false);
    // Far beyond the usual slide lengths, so place() takes the slide as finished and the panel
    // starts at its closed end.
    animTCnt_ = 999999;
}

// openBtn0_ is asked first. With neither button in use the panel counts as closed.
bool Manager::Visible() const {
    if (isUsed(openBtn0_)) return openBtn0_->CurOpState() == Common::HideUIButton::Body::OpeningState::Opened;
    return isUsed(openBtn1_) && openBtn1_->Current();
}

bool Manager::isWide() const { return rtImg_->size().x > 2 * outerRT_->size().x; }

void Manager::place(float dt) {
    const bool isOpen = Visible();
    const float t = animTCnt_ / (isOpen ? fadeInTLen_ : fadeOutTLen_);
    // From t = 1 on the rate is exactly 1 or 0, whatever value the curve ends on.
    const float rate = t >= 1 ? float(isOpen) : (isOpen ? fadeInCurve_ : fadeOutCurve_).evaluate(t);
    const float low = bPosInner_->position().y, high = tPosInner_->position().y;
    const float outer = fadePosLenOuter_ * engine::clamp01(rate);
    // Added after t is taken, so a slide's first frame shows the start of the curve.
    animTCnt_ += dt;
    engine::Vector3 inner = innerRT_->position(); // only its height: the canvas stands anywhere
    inner.y = low + (high - low) * engine::clamp01(rate);
    innerRT_->setPosition(inner);
    // A wide picture stays as it is, with the panel in its corner. Otherwise all of it lies above the panel.
    const float width = outerRT_->size().x, raised = isWide() ? 0 : outer;
    for (const auto& part : {innerRT_, outerRT_}) {
        const float side = isWide() ? 1 : 0.5f;
        // Beside a wide picture both parts hang on the right edge, moved in by half the panel's
        // width; otherwise they are centred.
        part->setAnchors({side, 0}, {side, 0});
        part->setAnchoredPosition({isWide() ? -width / 2 : 0, part->anchoredPosition().y});
    }
    outerRT_->setAnchoredPosition({outerRT_->anchoredPosition().x, outer});
    rtImg_->setAnchoredPosition({0, raised * 0.5f});
    // The picture shrinks by the raised height and moves up by half of it. At 720 high and raised
    // by 320 it is scaled to 400 / 720, about 0.56, and moved up 160, which keeps its top edge in
    // place if it scales about its middle. max() keeps the scale above 0 for a picture lower than
    // that.
    rtImg_->setLocalScale(engine::Vector3::one() * (1 - raised / std::max(raised + 1, rtImg_->size().y)));
    // A closing panel stays visible until its slide is over.
    rootCgInner_->setAlpha(isOpen || animTCnt_ < fadeOutTLen_ ? 1 : 0);
}

bool Manager::update(float dt) {
    if (!Root::EnableHighResoRend()) return false;
    bool isChanged = false;
    // With |= each page is updated even after one has reported a change; a short-circuiting ||
    // would skip the rest.
    for (Base* page : uiList_) isChanged |= page->update();
    // Tested before isReset_ joins in, so resetAll() alone doesn't enable the button again.
    if (isChanged) resetBtn_->setInteractable(true);
    place(dt);
    if (isUsed(openBtn0_)) openBtn0_->update(dt);
    // The single | clears isReset_ even when a page has changed; otherwise the picture would be
    // drawn once more in the next frame.
    return isChanged | std::exchange(isReset_, false);
}

void Manager::end() {
    for (Base* page : uiList_) page->end();
}

}
