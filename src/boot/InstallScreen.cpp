#include "boot/InstallScreen.h"
#include "battle/EffectObject.h"
#include "boot/InstallDialog.h"
#include "boot/InstallInputModule.h"
#include "boot/InstallMessageText.h"
#include "boot/InstallSelectDialog.h"
#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "boot/ResumeSelector.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Image.h"
#include "math/Statics.h"
#include "ui/GaugeBar.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/text/NumericText.h"
#include "ui/windows/Snackbar.h"

COMPONENT(InstallScreen)

using engine::Observer;
using engine::Stream;
using engine::Subscription;
using engine::Unit;
using Title::ResourcesSimpleDialog;
using Title::ResourcesSound;

void InstallScreen::InfoUnit::fields(engine::Fields& f) {
    f("resumeObj", resumeObj);
    f("messageKey", messageKey);
}

void InstallScreen::fields(engine::Fields& f) {
    f("bar_", bar_);
    f("perView_", perView_);
    f("fileView_", fileView_);
    f("fileAllView_", fileAllView_);
    f("fileViewSlash_", fileViewSlash_);
    f("input_", input_);
    f("msgText_", msgText_);
    f("infoes_", infoes_);
    f("msgInterval_", msgInterval_);
    f("msgShowTime_", msgShowTime_);
    f("nextAnimDelay_", nextAnimDelay_);
    f("nextAnimMinInterval_", nextAnimMinInterval_);
    f("autoAdvanceTime_", autoAdvanceTime_);
    f("sysBtnListener_", sysBtnListener_);
    f("resumeSprites_", resumeSprites_);
    f("dialogParent_", dialogParent_);
}

void InstallScreen::created() {
    input_->registActionToLeft([this] { state_.call(SIGNAL_PREV); });
    input_->registActionToRight([this] { state_.call(SIGNAL_NEXT); });
    start(playMusic());
    backSnackMsg_ = ResourcesSimpleDialog::getMessageStr("INSTALL_NO_BACKKEY_MSG");
}

void InstallScreen::started() {
    for (InfoUnit& info : infoes_) {
        if (!info.resumeObj) continue;
        info.resumeObj->toEnd(1, -1);
        info.comment = ResourcesSimpleDialog::getMessageStr(info.messageKey);
    }
    bar_->setValue(0);
    for (auto& number : {perView_, fileView_, fileAllView_}) number->setValue(0, true);
}

void InstallScreen::destroyed() { sysBtnListener_ = nullptr; }

engine::Routine InstallScreen::playMusic() {
    ResourcesSound::setup();
    ResourcesSound::setVolume(false);
    co_await engine::until([] { return ResourcesSound::isReadyBgm("install"); });
    ResourcesSound::playBgm("install");
}

// --- progress

void InstallScreen::setupFileCounter(int allCount, int startCount) {
    fileValue_ = startCount;
    fileLimit_ = allCount;
    const bool isShown = allCount != 0;
    fileView_->setEnabled(isShown);
    fileAllView_->setEnabled(isShown);
    fileViewSlash_->setActive(isShown);
    if (!isShown) return;
    fileView_->setValue(startCount, true);
    fileAllView_->setValue(allCount, true);
}

void InstallScreen::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    const float old = PMath::Statics::calcRateByHalfLife(VALUE_HALF_LIFE, dt);
    showValue_ = old * showValue_ + (1 - old) * value_;
    if (showValue_ >= 99.9995f) showValue_ = 100;
    showValue_ = std::clamp(showValue_, 0.f, 100.f);
    bar_->setValue(showValue_ / 100);
    perView_->setValue(showValue_);
    fileView_->setValue(std::clamp(fileValue_, 0, fileLimit_));

    for (InfoUnit& info : infoes_)
        if (info.resumeObj) info.resumeObj->update(dt);
    timeCnt_ += dt;
    animTimeCnt_ += dt;
    state_.update();

    if (sysBtnListener_ && sysBtnListener_->IsEscapeKeyTapped(false)) {
        Common::Snackbar::Root::show(backSnackMsg_, false);
        ResourcesSound::playSe("negative");
    }
}

// --- pages

void InstallScreen::forceStart() {
    if (isRunning_) return;
    closeDialog();
    state_.transition(Fsm::state<&InstallScreen::onStart>(this));
    state_.call(SIGNAL_NEXT);
    isRunning_ = true;
}

int InstallScreen::onStart(int signal) {
    if (signal == Fsm::Signal::ENTER) timeCnt_ = 0;
    if (signal == SIGNAL_NEXT || signal == SIGNAL_PREV || (signal == Fsm::Signal::EXECUTE && timeCnt_ >= 1)) advance();
    return 0;
}

int InstallScreen::onAnim(int signal) {
    if (signal == Fsm::Signal::ENTER || (signal == Fsm::Signal::EXECUTE && !msgFlag_)) timeCnt_ = 0;
    if (signal == Fsm::Signal::EXECUTE && timeCnt_ >= msgInterval_)
        state_.transition(Fsm::state<&InstallScreen::onMessage>(this));
    if (signal == SIGNAL_NEXT) advance();
    if (signal == SIGNAL_PREV) retreat();
    return 0;
}

int InstallScreen::onMessage(int signal) {
    if (signal == Fsm::Signal::ENTER) {
        timeCnt_ = 0;
        if (InfoUnit* info = page(index_)) msgText_->show(info->comment, false);
    }
    if (signal == Fsm::Signal::EXECUTE && timeCnt_ >= msgShowTime_) msgText_->setVisible(false, false);
    if (signal == SIGNAL_NEXT || (signal == Fsm::Signal::EXECUTE && timeCnt_ >= autoAdvanceTime_)) advance();
    if (signal == SIGNAL_PREV) retreat();
    return 0;
}

InstallScreen::InfoUnit* InstallScreen::page(int index) {
    return index >= 0 && index < int(infoes_.size()) ? &infoes_[size_t(index)] : nullptr;
}

void InstallScreen::advance() { index_ = change(index_, 3, page(index_ + 1) ? index_ + 1 : 0, 0); }
void InstallScreen::retreat() { index_ = change(index_, 1, index_ > 0 ? index_ - 1 : int(infoes_.size()) - 1, 2); }

int InstallScreen::change(int current, int exitAnimation, int next, int entranceAnimation) {
    if (animTimeCnt_ < nextAnimMinInterval_) return current;
    InfoUnit *from = page(current), *to = page(next);
    auto onEntered = [this] { msgFlag_ = true; };
    if (from) {
        from->resumeObj->play(exitAnimation, [] {});
        if (to) to->resumeObj->play(entranceAnimation, -1, nextAnimDelay_, onEntered);
    } else {
        if (!to) return current;
        to->resumeObj->play(entranceAnimation, onEntered);
    }
    msgFlag_ = false;
    msgText_->setVisible(false, false);
    ResourcesSound::playSe("pages");
    animTimeCnt_ = 0;
    state_.transition(Fsm::state<&InstallScreen::onAnim>(this));
    return next;
}

Stream<Unit> InstallScreen::loadResume() { return ResumeSelector::load(resumeSprites_); }

// --- dialogs

void InstallScreen::closeDialog() {
    if (auto close = std::exchange(dialogClose_, nullptr)) close();
}

Subscription InstallScreen::closesDialog() {
    return Subscription::onDispose(engine::whileAlive(*this, [this] { closeDialog(); }));
}

Stream<bool> InstallScreen::openYesNoDialogAsync(const std::string& title) {
    return Stream<bool>::create([=, this](Observer<bool> observer) {
        dialogCallback_ = [observer](bool isYes) { observer.yield(isYes); };
        dialogClose_ = InstallDialog::create(dialogParent_, [this](bool isYes) { dialogFunc(isYes); }, title);
        return closesDialog();
    });
}

Stream<int> InstallScreen::openSelectDialogAsync(const std::vector<int64_t>& sizes) {
    return Stream<int>::create([=, this](Observer<int> observer) {
        selectDialogCallback_ = [observer](int choice) { observer.yield(choice); };
        dialogClose_ =
            InstallSelectDialog::create(dialogParent_, sizes, [this](int choice) { selectDialogFunc(choice); });
        return closesDialog();
    });
}

Stream<Unit> InstallScreen::openWaitTapDialogAsync(const std::string& text) {
    return Stream<Unit>::create([=, this](Observer<Unit> observer) {
        auto message = [](const char* key) { return ResourcesSimpleDialog::getMessageStr(key); };
        auto onOk = [observer](ResourcesSimpleDialog*) {
            observer.yield({});
            return true;
        };
        ResourcesSimpleDialog::createOk(dialogParent_, message("PREGAME_DIALOG_TITLE_CHECK"),
                                        text.empty() ? message("INSTALL_DIALOG_COMPLETE") : text, false, onOk, nullptr);
        return Subscription();
    });
}

// The pages begin after the first answer.
void InstallScreen::dialogFunc(bool isYes) {
    if (isRunning_) return;
    if (dialogCallback_) dialogCallback_(isYes);
    state_.transition(Fsm::state<&InstallScreen::onStart>(this));
}

void InstallScreen::selectDialogFunc(int choice) {
    if (isRunning_) return;
    if (selectDialogCallback_) selectDialogCallback_(choice);
    state_.transition(Fsm::state<&InstallScreen::onStart>(this));
}
