/*
 * Runs through the prizes, each shown once its title and stage are loaded and the fade is over,
 * and left by a tap, by a key or after a time. loadNext starts the loading, update polls and calls
 * showNext or advance, and waitShowNext_ tells which of the two is due. The view ends through
 * onComplete_ with the index of the prize it stopped at, after the last one or on skip. The
 * results must not be empty.
 */
#include "screens/gacha/movie/ViewMovie.h"
#include "engine/animation/Animator.h"
#include "screens/gacha/movie/MovieStage.h"
#include "screens/gacha/movie/TitleFxPlane.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Pages::Frame::GachaTop::SubPages::Movie {

COMPONENT(ViewMovie)

constexpr float SKIP_WAIT_TLEN = 1, AUTO_SKIP_TLEN = 8, AUTO_SKIP_FO_DELAY = 1.5f;

void ViewMovie::fields(engine::Fields& f) {
    f("uiAnim_", uiAnim_, "Idle*; NextVis:; SkipVis:");
    f("skipBtn_", skipBtn_);
    f("fullScPIC_", fullScPIC_);
    f("titleFxPlane_", titleFxPlane_);
}

void ViewMovie::show(Main* parent, TexClusterForImage::ManagerRoot* texMngr, Stage* stage, ResultInfos results,
                     OnComplete onComplete) {
    showCore(parent, texMngr, stage, std::move(results));
    onComplete_ = std::move(onComplete);
    // Has to precede loadNext, whose preload picks among the plates made here.
    titleFxPlane_->setup();
    skipBtn_->onClick.add([this] { skip(); });
    resultIdx_ = 0;
    loadNext(0);
}

void ViewMovie::loadNext(int idx) {
    const ResultInfo& next = (*results_)[size_t(idx)];
    titleFxPlane_->preload(next).bindTo(*this).subscribe();
    stage_->load(next.stageName, next.bgImgName, next.movieChara);
}

void ViewMovie::update(float dt) {
    fInput_.update(fullScPIC_->IsPointerInside());
    // Runs only in the main part. By the constants above, the title shows after 1 second and goes
    // at 7.5, taps count from 1 on, and after 9 the view goes on by itself.
    skipWaitTCnt_ = waitShowNext_ || !stage_->IsPlayEnded() ? 0 : skipWaitTCnt_ + dt;
    const bool mayGoOn = skipWaitTCnt_ > SKIP_WAIT_TLEN;
    uiAnim_->setFlag("NextVis", mayGoOn);
    uiAnim_->setFlag("SkipVis", !mayGoOn || resultIdx_ + 1 < count());
    if (mayGoOn && skipWaitTCnt_ < SKIP_WAIT_TLEN + AUTO_SKIP_TLEN - AUTO_SKIP_FO_DELAY)
        titleFxPlane_->show();
    else
        titleFxPlane_->hide();

    const bool isTapped = (fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap) ||
                          InputSystem::SystemButtonListener::isNextKeyTapped(*fullScPIC_->object());
    if (!waitShowNext_ && mayGoOn && (isTapped || skipWaitTCnt_ > SKIP_WAIT_TLEN + AUTO_SKIP_TLEN)) {
        if (isTapped) Sound::Player::playSE("button_positive");
        advance();
        if (isOver_) return;
    }
    if (waitShowNext_ && !parent_->isLdFadeIsRunning() && titleFxPlane_->IsLoaded && stage_->IsLoaded()) showNext();
}

void ViewMovie::advance() {
    // Comes before resultIdx_ and waitShowNext_ change, as it reads both; it is silent if the
    // sound was already played for this prize.
    sglPlayCaptureSE();
    skipWaitTCnt_ = 0;
    if (resultIdx_ + 1 < count()) {
        resultIdx_++;
        parent_->playLdFadeOut(Main::Cover::WhiteIcon);
        waitShowNext_ = true;
        return;
    }
    isOver_ = true;
    onComplete_(resultIdx_);
}

void ViewMovie::showNext() {
    parent_->playLdFadeIn();
    waitShowNext_ = false;
    // Frees the title's slot before the loadNext below fills it again a frame later.
    titleFxPlane_->prepareShow();
    stage_->play(isFirstWait_ ? Stage::AnimType::Full : Stage::AnimType::MainOnly);
    if (!isFirstWait_) {
        Sound::Player::playSE(CatalogTableAccessor::rarityOf(shown().prizeInfo.mainCat.cId) >= 3
                                  ? "p_get_character_rarity"
                                  : "p_get_character");
    }
    isFirstWait_ = false;
    if (resultIdx_ + 1 < count())
        engine::oneFrame().bindTo(*this).subscribe([this, next = resultIdx_ + 1](engine::Unit) { loadNext(next); });
}

void ViewMovie::skip() {
    // Ignored while the next prize is awaited, and after the end, so that a skip can't complete
    // the view twice.
    if (waitShowNext_ || isOver_) return;
    stage_->forceIntroEnd();
    sglPlayCaptureSE();
    sglPlayCaptureVoice();
    isOver_ = true;
    onComplete_(std::min(resultIdx_, count() - 1));
}

void ViewMovie::sglPlayCaptureSE() {
    if (waitShowNext_ || lastPlaySeIdx_ == resultIdx_) return;
    lastPlaySeIdx_ = resultIdx_;
    Main::playCaptureSE(shown().prizeInfo.mainCat.cId);
}

void ViewMovie::sglPlayCaptureVoice() {
    if (waitShowNext_ || lastPlayVoiceIdx_ == resultIdx_) return;
    lastPlayVoiceIdx_ = resultIdx_;
    parent_->playCaptureVoice(shown().voiceInfo);
}

}
