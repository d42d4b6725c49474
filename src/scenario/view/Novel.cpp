/*
 * Runs a page of text that grows by paragraphs. Novel wraps a message in an ElemInfo and pushes it
 * to the ScrollHolder, which dims the paragraph that was newest, adds the new one and starts
 * writing it out. Meanwhile the holder keeps easing the view to the end, and a short tap or
 * endVisAnim() completes the writing at once. Elem objects are reused for other paragraphs, so
 * Elem::reset() has to clear the routines, progress, alpha and marks left by the former one.
 */
#include "scenario/view/Novel.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Text.h"
#include "math/NTweener.h"
#include "scenario/MessageSetting.h"
#include "scenario/Util.h"
#include "scenario/view/RubyableText.h"
#include "ui/UIImageEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Scenario::TextSystem {

COMPONENT(Novel)

namespace NovelHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

using engine::nextFrame, engine::Routine;

static float frameStep() { return Timer::Statics::fixedDeltaT(2, false); }

// --- a paragraph

void Elem::fields(engine::Fields& f) {
    f("root_", root_);
    f("text_", text_);
    f("animator_", animator_);
    f("rootCG_", rootCG_);
    f("animCharPerSec_", animCharPerSec_);
    f("fadeAlphaSec_", fadeAlphaSec_);
    f("fadeAlphaMin_", fadeAlphaMin_);
    f("widthMargin_", widthMargin_);
    f("pIcon_", pIcon_);
}

NextIcons& Elem::marks() const { return *pIcon_; }

void Elem::reset(Lists::HolderBase& parent, const Lists::Entry& info) {
    const auto paragraph = std::static_pointer_cast<ElemInfo>(info);
    text_->setText(paragraph->msg);
    if (paragraph->msgSpeed > 0) animCharPerSec_ = paragraph->msgSpeed;
    // Measured after setText(), since the height is that of the new text. Despite its name,
    // widthMargin_ is added to the height.
    root_->setSize({root_->size().x, text_->calcPreferredSize().y + widthMargin_});
    ElementBase::reset(parent, info);
    pIcon_->reset();
    fading_.stop();
    writing_.stop();
    animator_->setProgress(1); // the object may have been left half written
    rootCG_->setAlpha(static_cast<ScrollHolder&>(parent).isCurrentElem(paragraph->id) ? 1 : fadeAlphaMin_);
}

void Elem::onFreed() {
    text_->setText("");
    ElementBase::onFreed();
}

// pushBack() calls this unforced for the paragraph that was newest until now, which fades, and
// forced for older ones, which are just written out. The alpha check keeps a dim paragraph from
// fading again.
void Elem::playFade(bool force) {
    if (force) return finish(false);
    if (fadeAlphaMin_ >= rootCG_->alpha()) return;
    fading_.stop();
    fading_ = start(fade());
}

Routine Elem::fade() {
    for (float t = 0; t < fadeAlphaSec_; co_await nextFrame()) {
        // Time moves on before the alpha is set, so the last step reaches exactly fadeAlphaMin_.
        t += frameStep();
        rootCG_->setAlpha(PMath::NTweener::easeInOutQuad(1, fadeAlphaMin_, engine::clamp01(t / fadeAlphaSec_)));
    }
}

void Elem::playEscapement() {
    // Counted in UTF-16 units rather than UTF-8 bytes: 45 units at 10 a second take 4.5 seconds.
    const auto length = float(base::toUtf16(Util::convColorTag(text_->text())).size());
    writing_.stop();
    writing_ = start(write(length / animCharPerSec_));
}

Routine Elem::write(float seconds) {
    for (float t = 0; t < seconds; co_await nextFrame()) {
        animator_->setProgress(t / seconds);
        t += frameStep();
    }
    // The loop sets the progress before it adds the time, so it ends short of 1. This line also
    // covers an empty text, for which the loop, and with it the division, is skipped.
    animator_->setProgress(1);
}

void Elem::finish(bool force) {
    // Forced, the paragraph is an older one and jumps to the end of its fade; the newest keeps its
    // alpha.
    if (force) {
        rootCG_->setAlpha(fadeAlphaMin_);
        fading_.stop();
    }
    writing_.stop();
    animator_->setProgress(1);
}

// --- the page

void ScrollHolder::fields(engine::Fields& f) {
    HolderBase::fields(f);
    f("elem_", elem_);
}

int ScrollHolder::newest() const {
    // Stays -1 on an empty page, below the ids that addMsg() gives.
    int id = -1;
    for (auto* each = lastElemData(); each; each = each->PrevElem()) id = std::max(id, infoOf(each)->id);
    return id;
}

static Elem& paragraph(Lists::ElemBaseInnerTrick* elem) { return *static_cast<Elem*>(elem); }

Elem* ScrollHolder::lastElem() const {
    return lastElemData() ? static_cast<Elem*>(lastElemData()->ElemObj()) : nullptr;
}

void ScrollHolder::pushBack(const Info& info) {
    // Taken before the new paragraph is added, so it names the one that was newest until now.
    const int id = newest();
    for (auto* each : AllActiveElemObj()) paragraph(each).playFade(paragraph(each).Info()->id != id);
    HolderBaseT::pushBack(info);
    if (Elem* last = lastElem()) last->playEscapement();
}

bool ScrollHolder::isPlaying() const {
    const auto shown = AllActiveElemObj();
    return std::any_of(shown.begin(), shown.end(), [](auto* each) { return paragraph(each).isPlaying(); });
}

void ScrollHolder::forceFinish() const {
    const int id = newest();
    for (auto* each : AllActiveElemObj()) paragraph(each).finish(paragraph(each).Info()->id != id);
}

void ScrollHolder::eachUpdate() {
    HolderBase::eachUpdate();
    // A step of 0.05 seconds adds 0.2, so a round takes five frames. Each step eases on from the
    // present position, and since the rounds repeat, a paragraph added at any time is scrolled to.
    scrollValue_ += std::min(frameStep() / SCROLL_SEC, 1.f);
    resetViewPos(PMath::NTweener::easeOutCirc(ViewPos(), 1, std::min(scrollValue_, 1.f)));
    if (scrollValue_ >= 0.9999f) scrollValue_ = 0;
}

}

// --- the whole

void Novel::fields(engine::Fields& f) {
    Base::fields(f);
    f("holder_", holder_);
}

void Novel::setMessageSetting(const MessageSetting& setting) { messageSpeed_ = setting.msgSetting.messageSpeed; }

void Novel::addMsg(base::Hash, const std::string& msg) {
    holder_->pushBack(
        std::make_shared<NovelHolder::ElemInfo>(NovelHolder::ElemInfo{holder_->ElemNum(), msg, messageSpeed_}));
}

void Novel::addStamp(base::Hash, const std::string&, engine::Vector2) {
    Diagnostics::Error::stop("addStamp Novelではスタンプをサポートしていません。");
}

void Novel::remove(int index) {
    // An index outside the list is ignored, which lets removeLast() pass -1 on an empty page.
    if (index >= 0 && index < holder_->ElemNum()) holder_->remove(holder_->infoOf(holder_->elemDataAt(index)));
}

void Novel::setInputEnabled(bool enabled) {
    Base::setInputEnabled(enabled);
    if (auto* area = holder_->get<::UI::UIImageEx>()) area->setForceCutoffRaycast(!enabled);
}

void Novel::rateProgress(float rate) {
    // The marks sit on the last paragraph; while that has no object in view, the call is dropped.
    if (auto* last = holder_->lastElem()) last->marks().setAutoIconProgress(rate);
}
void Novel::showProgress(bool isShown, bool isAuto) {
    if (auto* last = holder_->lastElem()) last->marks().show(isShown, isAuto);
}
void Novel::resetProgress() {
    if (auto* last = holder_->lastElem()) last->marks().reset();
}

void Novel::eachUpdate() {
    fInput_.update(InsideChecker() && InsideChecker()->IsPointerInside());
    if (fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap) holder_->forceFinish();
}

}
