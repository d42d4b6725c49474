#include "screens/home/analyze/Dealer.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/time/ServerClock.h"
#include "engine/animation/Animator.h"
#include "net/webapi/records/CommonEvent.h"
#include "screens/catalog/CatalogIcon.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::HomeTop::AnalyzeWin {

COMPONENT(DealerInfo)
COMPONENT(AnalyzerSoundPlayer)

using Timer::ServerClock;

// --- an order

DealerOrderModel::DealerOrderModel(const Order& order)
    : OrderIndex(int(order.OrderIndex())),
      RemainCount(int(order.RemainCount())),
      DealerStatus(DealerState(order.Status())),
      ReadyAt(order.ReadyAt()) {}

void DealerOrderModel::reset(const Order& order) {
    if (order.OrderIndex() == OrderIndex) *this = DealerOrderModel(order);
}

void DealerOrderModel::setState(DealerState state) {
    DealerStatus = state;
    if (state == DealerState::Ready) ReadyAt = 0;
}

// --- a dealer

void DealerInfo::fields(engine::Fields& f) {
    f("remain_", remain_);
    f("timer_", timer_);
    f("btn_", btn_);
    f("cubeIcon_", cubeIcon_);
    f("chargePanel_", chargePanel_);
    f("cupsulAnim_", cupsulAnim_);
    f("cubeAnim_", cubeAnim_, "loop");
    f("timeShortBtn_", timeShortBtn_);
}

void DealerInfo::setup(int index, Model model, TexMngr* texMngr) {
    index_ = index;
    model_ = std::move(model);
    if (!cubeIcon_->IsInitialized()) cubeIcon_->setup(texMngr);
    releaseCube();
    if (Status() == State::Ready) endCharge();
}

bool DealerInfo::isEmpty() const {
    return model_ && model_->DealerStatus != State::Waiting && model_->ReadyAt <= ServerClock::CurrentUTS();
}

void DealerInfo::update() {
    if (IsFirst || !model_) return;
    const bool isBusy = model_->ReadyAt > 0 && model_->ReadyAt > ServerClock::CurrentUTS();
    switch (model_->DealerStatus) {
    case State::Waiting:
        if (!isBusy) {
            model_->setState(State::Ready);
            return endCharge();
        }
        btn_->setInteractable(false);
        timer_->setText(timerText(model_->ReadyAt - ServerClock::CurrentUTS()));
        continueCharge();
        break;
    case State::Ready:
        if (isBusy) return model_->setState(State::Waiting);
        btn_->setInteractable(cubeUid_.value != 0);
        notStartAnalyze();
        break;
    default: return;
    }
    timeShortBtn_->object()->setActive(isBusy);
    for (const auto& label : {remain_, timer_}) label->object()->setActive(isBusy);
    chargePanel_->setActive(isBusy);
}

std::string DealerInfo::timerText(int64_t seconds) {
    if (seconds < 3600)
        return base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_ORDER_REMAIN_TIME_MIN"), (seconds + 59) / 60);
    const int64_t minutes = seconds / 60 + 1;
    return base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_ORDER_REMAIN_TIME_HOUR_MIN"), minutes / 60,
                        minutes % 60);
}

// --- its cube

void DealerInfo::setCube(base::Hash uid) {
    cubeIcon_->object()->setActive(true); // an empty one would lie there as a dark square
    cubeIcon_->load(uid);
    cubeUid_ = uid;
    cubeAnim_->play("loop");
}

void DealerInfo::releaseCube() {
    cubeIcon_->release();
    cubeIcon_->object()->setActive(false);
    cubeUid_ = {};
}

void DealerInfo::reset() {
    if (model_) model_->setState(State::Ready);
    releaseCube();
    endCharge();
}

void DealerInfo::reset(const DealerOrderModel::Order& order) {
    if (model_ && order.OrderIndex() == index_) model_->reset(order);
}

void DealerInfo::halfAlphaCube() {
    if (cubeUid_.value) cubeAnim_->setTrigger("ToHalf");
}

void DealerInfo::startAnalyze(int position) {
    engine::timer(position * 0.2).bindTo(*this).subscribe([this](int64_t) {
        cupsulAnim_->setFlag("StartAnalyze", true);
        alphaCube();
    });
}

void DealerInfo::alphaCube() {
    cubeAnim_->setTrigger("ToAlpha");
    const auto isOver = [anim = cubeAnim_] {
        return !anim || (anim->current().is("ToAlpha") && anim->current().time >= 0.99);
    };
    engine::track<engine::Unit>(rxHandle_, engine::untilTrue(isOver).bindTo(*this),
                                [this](engine::Unit) { releaseCube(); });
}

void DealerInfo::endCharge() { cupsulAnim_->setFlag("EndCharge", true); }
void DealerInfo::continueCharge() { cupsulAnim_->setFlag("EndCharge", false); }
void DealerInfo::notStartAnalyze() { cupsulAnim_->setFlag("StartAnalyze", false); }

void DealerInfo::forceDisable() {
    chargePanel_->setActive(false);
    timeShortBtn_->object()->setActive(false);
    for (const auto& label : {remain_, timer_}) label->object()->setActive(false);
}

void AnalyzerSoundPlayer::playSE() { ::Sound::Player::playSE("relic_machine_open_close"); }
void AnalyzerSoundPlayer::fields(engine::Fields& f) { f.operation<&AnalyzerSoundPlayer::playSE>("playSE", this); }

}
