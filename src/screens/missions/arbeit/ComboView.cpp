/*
 * Animates two things on a task row: the names of the combos its characters form, and the speech
 * bubble of a character who has just been chosen. Both are driven by update with the frame's time
 * and the current character ids, compare these with what they saw last, and start a fade only on a
 * difference. CurveParam turns a clock into height and alpha for both. Combo names are pooled and
 * move between an active and a free list, while the bubbles share one static reference so that an
 * older one gives way to the newest.
 */
#include "screens/missions/arbeit/ComboView.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "tables/MessageTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/missions/Arbeit_Chara_AptitudeTableAccessor.h"
#include "tables/missions/Arbeit_ComboTableAccessor.h"
#include "ui/marks/HandlerBody.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include <algorithm>

namespace Common::Arbeit::Window::SubPages::TaskList::TaskHolder {

using base::Hash;

// Begins is just below zero, so a clock that has not yet advanced can be told by its sign; Over
// lies far beyond the default fade times and means finished.
constexpr float Begins = -0.000001f, Over = 99999; // of animation clocks

void CurveParam::fields(engine::Fields& f) {
    f("posCurve", posCurve);
    f("alphaCurve", alphaCurve);
    f("tLen", tLen);
}

void CurveParam::apply(float seconds, engine::RectTransform& place, engine::CanvasGroup& group) const {
    // A length of zero counts as finished at once and avoids a division by zero. With tLen 0.25,
    // 0.125 seconds give a share of 0.5.
    const float share = tLen > 0 ? std::clamp(seconds / tLen, 0.f, 1.f) : 1;
    place.setAnchoredPosition({place.anchoredPosition().x, posCurve.evaluate(share)});
    group.setAlpha(alphaCurve.evaluate(share));
}

static void rest(engine::RectTransform& place, engine::CanvasGroup& group, float alpha) {
    place.setAnchoredPosition({place.anchoredPosition().x, 0});
    group.setAlpha(alpha);
}

// --- combos

namespace ComboView {

COMPONENT(Elem)
COMPONENT(Counter)
COMPONENT(Root)

void Elem::fields(engine::Fields& f) {
    f("label_", label_);
    f("activeRoot_", activeRoot_);
    f("animRT_", animRT_);
    f("animCG_", animCG_);
    f("fadeInPrm_", fadeInPrm_);
    f("fadeOutPrm_", fadeOutPrm_);
    f("spanY_", spanY_);
    f("easeYHL", easeYHL);
}

void Elem::created() { activeRoot_->setActive(false); }

void Elem::show(Hash comboId) {
    if (comboId == ComboId) return;
    ComboId = comboId;
    animTCnt_ = Begins;
    animCG_->setAlpha(0);
    activeRoot_->setActive(true);
    label_->setText(Configs::getMessageStr(Singleton<Arbeit_ComboTableAccessor>::Instance()->getName(comboId)));
}

void Elem::hide() {
    if (ComboId == Hash()) return;
    // The id is cleared at once, but the element stays in the active list until its fade-out ends.
    ComboId = {};
    animTCnt_ = Begins;
}

void Elem::update(float dt, int place) {
    const float target = -float(place) * spanY_;
    // A negative clock with an id means it was just shown: rest becomes 0 and it jumps to its
    // place, as a reused element still stands where it was last. Otherwise rest is the part of the
    // way still left: from -50 to a target of -100, a rest of 0.5 gives -75.
    const bool isNew = animTCnt_ < 0 && ComboId != Hash();
    const float now = rectTransform()->anchoredPosition().y;
    const float rest = isNew ? 0 : PMath::Statics::calcRateByHalfLife(easeYHL, dt);
    rectTransform()->setAnchoredPosition({0, target + (now - target) * rest});
    animTCnt_ += dt;
    const CurveParam& fade = ComboId != Hash() ? fadeInPrm_ : fadeOutPrm_;
    if (animTCnt_ < fade.tLen) return fade.apply(std::max(animTCnt_, 0.f), *animRT_, *animCG_);
    // The qualifier is needed because the local float named rest hides the function.
    TaskHolder::rest(*animRT_, *animCG_, ComboId != Hash() ? 1 : 0);
    if (ComboId == Hash()) activeRoot_->setActive(false);
}

void Counter::fields(engine::Fields& f) { f("lbl_", lbl_); }

void Counter::update(int count) {
    // lastCnt_ starts at -1, so the first call sets the text even for a count of 0.
    if (std::exchange(lastCnt_, count) == count) return;
    const std::string words = MessageTableAccessor::getMessageOr("ARBEIT_MSG_COMBOS", "*役 {0}");
    lbl_->setText(count ? base::format(words, count) : "");
}

void Root::fields(engine::Fields& f) {
    f("elemTemplate_", elemTemplate_);
    f("comboCount_", comboCount_);
}

void Root::reset(const std::vector<Hash>& charaIds) {
    // The zero time step puts new names in place without waiting for a frame. The check inside
    // update then finds the same ids and does nothing.
    if (checkRefreshComboIds(charaIds)) update(0, charaIds);
}

bool Root::checkRefreshComboIds(const std::vector<Hash>& charaIds) {
    if (charaIds == charaIds_) return false;
    charaIds_ = charaIds;
    std::vector<Hash> actresses;
    // Zero ids are skipped, and combos are matched by actress id, not by character id.
    for (Hash id : charaIds)
        if (id != Hash()) actresses.push_back(Hash(Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(id)));
    const std::vector<Hash> matched = Singleton<Arbeit_ComboTableAccessor>::Instance()->solveMatchComboList(actresses);
    const std::vector<Hash> before = std::exchange(comboIds_, matched);
    // Only the difference is touched: from A, B to B, C, A fades out, B stays as it is and C fades
    // in.
    for (Hash id : before)
        if (!std::ranges::count(matched, id)) hideElem(id);
    for (Hash id : matched)
        if (!std::ranges::count(before, id)) showElem(id);
    return before != matched;
}

void Root::showElem(Hash comboId) {
    // A new element is made only when no rested one is left, and goes through the free list so
    // that both cases continue alike.
    if (freeList_.empty()) freeList_.push_back(engine::instantiate(elemTemplate_, transform()));
    activeList_.push_back(freeList_.back());
    freeList_.pop_back();
    activeList_.back()->show(comboId);
    activeList_.back()->transform()->setLast();
}

void Root::hideElem(Hash comboId) {
    const auto shown = std::ranges::find_if(activeList_, [&](const auto& elem) { return elem->ComboId == comboId; });
    if (shown == activeList_.end()) return Diagnostics::Error::warn("");
    (*shown)->hide();
}

void Root::update(float dt, const std::vector<Hash>& charaIds) {
    checkRefreshComboIds(charaIds);
    int place = 0;
    // An element that is leaving takes up no place, so the next one slides into it during the
    // fade: with the middle of three leaving, the places are 0, 1, 1.
    for (const auto& elem : activeList_) {
        elem->update(dt, place);
        if (elem->ComboId != Hash()) place++;
    }
    // The partition must be stable, since the list order decides the places. The finished ones are
    // copied to the free list before the erase drops them here.
    const auto over = std::ranges::stable_partition(activeList_, [](const auto& elem) { return elem->IsLiving(); });
    freeList_.insert(freeList_.end(), over.begin(), over.end());
    activeList_.erase(over.begin(), over.end());
    comboCount_->update(int(comboIds_.size()));
}

}

// --- what they say

namespace CharaHukidashi {

COMPONENT(Body)
COMPONENT(Handler)

static int openWindows() {
    const engine::RectTransform* root = Pages::FramePageController::WindowRoot();
    return root ? root->childCount() : 0;
}

void Body::fields(engine::Fields& f) {
    f("label_", label_);
    f("animRT_", animRT_);
    f("animCG_", animCG_);
    f("fadeInPrm_", fadeInPrm_);
    f("fadeOutPrm_", fadeOutPrm_);
    f("idleTLen_", idleTLen_);
}

// The baseline for update: only windows opened after this point hide the bubble.
void Body::created() { winCnt_ = openWindows(); }

// The character is noted as already seen, so one who was there from the start says nothing.
void Body::reset(Hash charaId) {
    charaId_ = charaId;
    vis_ = tgtVis_ = false;
    animTCnt_ = Over;
    animCG_->setAlpha(0);
}

void Body::update(float dt, Hash charaId, bool isGood, bool isRowSelected) {
    // The id is followed even while the row isn't selected, so selecting it later doesn't make her
    // speak about an old choice.
    if (charaId == Hash() || !isRowSelected) {
        charaId_ = charaId;
        tgtVis_ = false;
    } else if (std::exchange(charaId_, charaId) != charaId) {
        show(charaId, isGood);
    }
    if (!vis_ && animTCnt_ >= Over) return;
    animate(dt);
    // This must come after animate, which sets the alpha anew. The clock runs on, so a bubble
    // still showing returns when the window closes.
    if (openWindows() > winCnt_) animCG_->setAlpha(0);
}

void Body::show(Hash charaId, bool isGood) {
    lastVisHukidashi_g = this;
    // A bubble already in view only changes its text; one that is fading out starts to fade in
    // again.
    if (!vis_) animTCnt_ = 0;
    vis_ = tgtVis_ = true;
    const auto& lines = *Singleton<Arbeit_Chara_AptitudeTableAccessor>::Instance();
    label_->setText(
        Configs::getMessageStr(isGood ? lines.getAptitudeMatchMessage(charaId) : lines.getNormalMessage(charaId)));
}

void Body::animate(float dt) {
    animTCnt_ += dt;
    if (vis_) {
        // With a fade of 0.25 and an idle time of 1, it leaves after 1.25 seconds at the earliest,
        // and only once tgtVis_ is false; until then it stays.
        if (animTCnt_ < fadeInPrm_.tLen)
            fadeInPrm_.apply(animTCnt_, *animRT_, *animCG_);
        else if (animTCnt_ > fadeInPrm_.tLen + idleTLen_ && !tgtVis_)
            vis_ = false, animTCnt_ = 0;
        else
            rest(*animRT_, *animCG_, 1);
        if (lastVisHukidashi_g.get() != this) tgtVis_ = false;
        // If vis_ was cleared just above, control falls through and the fade-out begins in this
        // same frame.
        if (vis_) return;
    }
    if (animTCnt_ < fadeOutPrm_.tLen) return fadeOutPrm_.apply(animTCnt_, *animRT_, *animCG_);
    animCG_->setAlpha(0);
    animTCnt_ = Over;
}

void Handler::fields(engine::Fields& f) { f("prefab_", prefab_); }

void Handler::reset(Hash charaId) {
    // The body is made on the first reset and kept for later ones; until then update does nothing.
    if (!body_) body_ = makeBody(*this, prefab_);
    if (body_) body_->reset(charaId);
}

void Handler::update(float dt, Hash charaId, bool isGood, bool isRowSelected) {
    if (body_) body_->update(dt, charaId, isGood, isRowSelected);
}

}

}
