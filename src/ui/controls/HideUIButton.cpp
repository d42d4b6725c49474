#include "ui/controls/HideUIButton.h"
#include "engine/widgets/Canvas.h"
#include "ui/controls/UIButtonEx.h"

namespace Common::HideUIButton {

COMPONENT(Button)
COMPONENT(Body)

constexpr float LongAgo = 99999;

// --- the arrow

void Button::StateImg::fields(engine::Fields& f) {
    f("animCG", animCG);
    f("animTrans", animTrans);
}

void Button::fields(engine::Fields& f) {
    f("rawBtn_", rawBtn_);
    f("rootCG_", rootCG_);
    f("scalingAC_", scalingAC_);
    f("alphaAC_", alphaAC_);
    f("animTLen_", animTLen_);
    f("nonBlockTLen_", nonBlockTLen_);
    f("stateImgs_", stateImgs_, 2);
}

void Button::setup(State first, std::function<void(State)> onTapped) {
    curState_ = first;
    stateTCnt_ = LongAgo;
    for (size_t i = 0; i < stateImgs_.size(); i++)
        for (auto& group : stateImgs_[i].animCG) group->setAlpha(i == size_t(first) ? 1 : 0);
    rawBtn_->onClick.add([this, onTapped] { onTapped(curState_); });
}

void Button::setState(State next) {
    if (next == curState_) return;
    curState_ = next;
    stateTCnt_ = 0;
}

void Button::update(float dt) {
    stateTCnt_ += dt;
    const float t = stateTCnt_ / animTLen_;
    for (size_t i = 0; i < stateImgs_.size(); i++) {
        const float u = i == size_t(curState_) ? 1 - t : t;
        for (auto& group : stateImgs_[i].animCG) group->setAlpha(alphaAC_.evaluate(u));
        if (stateImgs_[i].animTrans) stateImgs_[i].animTrans->setLocalScale({1, scalingAC_.evaluate(u), 1});
    }
    rootCG_->setTakesHits(stateTCnt_ > nonBlockTLen_);
}

// --- what it moves

void Body::AnimParam::fields(engine::Fields& f) {
    f("alphaAC", alphaAC);
    f("posAC", posAC);
    f("timeLen", timeLen);
}

void Body::fields(engine::Fields& f) {
    f("opAnimCG_", opAnimCG_);
    f("visAnimCG_", visAnimCG_);
    f("opAnimTrans_", opAnimTrans_);
    f("visAnimTrans_", visAnimTrans_);
    f("button_", button_);
    f("openAnimPrm_", openAnimPrm_);
    f("closeAnimPrm_", closeAnimPrm_);
    f("showAnimPrm_", showAnimPrm_);
    f("hideAnimPrm_", hideAnimPrm_);
}

void Body::setup(std::function<void(OpeningState)> onTapped) {
    button_->setup(Button::State::UpArrow, [this, onTapped](Button::State) {
        transOpState(curOpState_ == OpeningState::Opened ? OpeningState::Closed : OpeningState::Opened);
        if (onTapped) onTapped(curOpState_);
    });
    for (engine::CanvasGroup* group : {opAnimCG_.get(), visAnimCG_.get()}) {
        if (!group) continue;
        group->setAlpha(0);
        group->setTakesHits(false);
    }
}

void Body::transOpState(OpeningState next) {
    button_->setState(next == OpeningState::Opened ? Button::State::DownArrow : Button::State::UpArrow);
    curOpState_ = next;
    opStTimeCnt_ = 0;
}
void Body::setOpState(OpeningState state, bool isImmediate) {
    if (state == curOpState_) return;
    transOpState(state);
    if (isImmediate) opStTimeCnt_ = LongAgo;
}

void Body::transVisState(bool vis) {
    visible_ = vis;
    visStTimeCnt_ = 0;
}
void Body::setVisible(bool vis, bool isImmediate) {
    if (vis == visible_) return;
    transVisState(vis);
    if (isImmediate) visStTimeCnt_ = LongAgo;
}

void Body::update(float dt) {
    opStTimeCnt_ += dt;
    const bool isOpen = curOpState_ == OpeningState::Opened;
    const AnimParam& opening = isOpen ? openAnimPrm_ : closeAnimPrm_;
    const float t = opStTimeCnt_ / opening.timeLen, a = opening.posAC.evaluate(t);
    if (opAnimCG_) {
        opAnimCG_->setAlpha(opening.alphaAC.evaluate(t));
        opAnimCG_->setTakesHits(isOpen && t > 1);
    }

    visStTimeCnt_ += dt;
    const AnimParam& showing = visible_ ? showAnimPrm_ : hideAnimPrm_;
    const float t2 = visStTimeCnt_ / showing.timeLen, b = showing.posAC.evaluate(t2);
    visAnimCG_->setAlpha(showing.alphaAC.evaluate(t2));
    visAnimCG_->setTakesHits(visible_ && t2 > 1);

    if (opAnimTrans_) opAnimTrans_->setAnchoredPosition({0, a});
    visAnimTrans_->setAnchoredPosition({0, std::min(a, b)});
    button_->update(dt);
}

}
