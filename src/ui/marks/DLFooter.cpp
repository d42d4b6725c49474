/*
 * Shows running downloads as a row of elements. Handler hears of each new download and asks Body
 * for a Charger, which Body gets from a reused or new Elem; progress is written to the Charger,
 * and its disposal tells the Elem that the download is over. Each frame Handler updates Body,
 * which places the elements from left to right and updates them. An Elem goes from Hidden through
 * FadeIn, Loading, Idle and FadeOut back to Hidden, and then returns to the free list.
 */
#include "ui/marks/DLFooter.h"
#include "assets/Loader.h"
#include "core/ServiceLocator.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "ui/marks/HandlerBody.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include <cmath>

namespace Common::DLFooter {

using Diagnostics::Error;

COMPONENT(LoadingCircle)
COMPONENT(Elem)
COMPONENT(Body)
COMPONENT(Handler)

// --- the circle

void LoadingCircle::AnimParam::fields(engine::Fields& f) {
    f("rootCG", rootCG);
    f("posRoot", posRoot);
    f("alphaAnim", alphaAnim);
    f("posAnim", posAnim);
}

void LoadingCircle::fields(engine::Fields& f) {
    f("cycleAP_", cycleAP_);
    f("checkAP_", checkAP_);
}

void LoadingCircle::setIsLoading(bool isLoading) {
    // Elem repeats this call on every idle frame; without the return the check mark's animation
    // would keep starting again.
    if (isLoading == isLoading_) return;
    isLoading_ = isLoading;
    stateTCnt_ = 0;
}

void LoadingCircle::update(float dt) {
    stateTCnt_ += dt;
    cycleAP_.rootCG->setAlpha(isLoading_ ? 1 : 0);
    checkAP_.rootCG->setAlpha(isLoading_ ? 0 : checkAP_.alphaAnim.evaluate(stateTCnt_));
    if (isLoading_)
        cycleAP_.posRoot->setLocalAngles({0, 0, cycleAP_.posAnim.evaluate(stateTCnt_)});
    else
        checkAP_.posRoot->setAnchoredPosition({0, checkAP_.posAnim.evaluate(stateTCnt_)});
}

// --- one download

Elem::Charger::~Charger() {
    // Elem keeps plain pointers to its chargers, and only Dispose takes them out, so one destroyed
    // earlier would leave a dangling pointer.
    if (!isDisposed_) Error::stop("not disposed");
}

void Elem::Charger::Dispose() {
    // Marked before anything else, so a second call can't add maxValue twice.
    if (std::exchange(isDisposed_, true)) return Error::warn("this is already disposed!");
    if (!parent_) return;
    // Counts the full size, whatever was loaded, so the total doesn't drop: with chargers of 100
    // and 50, ending the first leaves 100 + 50.
    parent_->btmValue_ += maxValue;
    std::erase(parent_->chargers_, this);
}

void Elem::FadeAnimParam::fields(engine::Fields& f) {
    f("tLen_", tLen_);
    f("widthCv_", widthCv_);
    f("rootAlphaCv_", rootAlphaCv_);
    f("bodyAlphaCv_", bodyAlphaCv_);
}

void Elem::fields(engine::Fields& f) {
    f("ldCircle_", ldCircle_);
    f("labelCur_", labelCur_);
    f("labelMax_", labelMax_);
    f("animRootCG_", animRootCG_);
    f("animBodyCG_", animBodyCG_);
    f("animRT_", animRT_);
    f("fadeInAP_", fadeInAP_);
    f("fadeOutAP_", fadeOutAP_);
    f("idleTLen_", idleTLen_);
    f("idleCheckMkT_", idleCheckMkT_);
    f("posXFadingHL_", posXFadingHL_);
    f("widthBottom_", widthBottom_);
    f("minWidth_", minWidth_);
}

void Elem::created() { animRootCG_->setAlpha(0); }

Elem::ChargerPtr Elem::beginCharge(int64_t maxValue) {
    auto charger = std::make_shared<Charger>(*this, maxValue);
    chargers_.push_back(charger.get());
    return charger;
}

void Elem::update(float dt) {
    // A hidden element doesn't glide; FadeIn puts it straight on its target.
    if (curState_ != State::Hidden)
        posX_ = engine::lerp(tgtPosX, posX_, PMath::Statics::calcRateByHalfLife(posXFadingHL_, dt));
    stateTCnt_ += dt;
    switch (curState_) {
    case State::Hidden:
        if (!chargers_.empty()) trans(State::FadeIn);
        break;
    case State::FadeIn:
        if (stateTCnt_ > fadeInAP_.tLen_) {
            // A download that ended during the fade-in skips Idle and the check mark.
            trans(chargers_.empty() ? State::Hidden : State::Loading);
            break;
        }
        showSums();
        setFadeAnim(fadeInAP_, stateTCnt_ / fadeInAP_.tLen_);
        break;
    case State::Loading:
        if (chargers_.empty()) {
            trans(State::Idle);
            break;
        }
        showSums();
        // The start of the fade-out curves is also the look at rest. Setting it every frame lets
        // the width follow the label.
        setFadeAnim(fadeOutAP_, 0);
        break;
    case State::Idle:
        if (!chargers_.empty()) {
            trans(State::Loading);
        } else if (stateTCnt_ > idleTLen_) {
            trans(State::FadeOut);
        } else {
            // Until then the circle goes on turning, though the download is over.
            if (stateTCnt_ > idleCheckMkT_) ldCircle_->setIsLoading(false);
            setFadeAnim(fadeOutAP_, 0);
        }
        break;
    case State::FadeOut:
        if (stateTCnt_ > fadeOutAP_.tLen_)
            trans(State::Hidden);
        else
            setFadeAnim(fadeOutAP_, stateTCnt_ / fadeOutAP_.tLen_);
        break;
    }
    animRT_->setAnchoredPosition({posX_, 0});
    ldCircle_->update(dt);
}

// Enters a state and restarts its clock. Entering FadeIn also begins a new count, so sums of an
// earlier use don't carry over.
void Elem::trans(State next) {
    curState_ = next;
    stateTCnt_ = 0;
    if (next == State::Hidden) return animRootCG_->setAlpha(0);
    if (next != State::Idle) ldCircle_->setIsLoading(next != State::FadeOut); // the check mark comes a little later
    setFadeAnim(next == State::FadeIn ? fadeInAP_ : fadeOutAP_, 0);
    // Ends on equal numbers, such as 120 of 120, as chargers_ is empty by now and btmValue_ holds
    // it all.
    if (next == State::Idle) setLabelVal(btmValue_, btmValue_, false);
    if (next != State::FadeIn) return;
    btmValue_ = 0;
    int64_t total = 0;
    for (const Charger* charger : chargers_) total += charger->maxValue;
    setLabelVal(0, total, true);
    posX_ = tgtPosX;
}

void Elem::showSums() {
    int64_t current = btmValue_, total = btmValue_;
    for (const Charger* charger : chargers_) {
        current += charger->curValue;
        total += charger->maxValue;
    }
    setLabelVal(current, total, false);
}

void Elem::setLabelVal(int64_t current, int64_t total, bool isImmediate) {
    // Gives the current number as many digits as the total: 950 gives 1 + int(2.97) = 3, and 1000
    // gives 4. A total of 0 is kept from the logarithm.
    if (labelMax_->Value() != double(total))
        labelCur_->NumericText()->setDigitNum(total > 0 ? 1 + int(std::log10(double(total))) : 1, 0);
    labelCur_->setTargetValue(current, isImmediate);
    labelMax_->setValue(double(total), true);
}

float Elem::getCoreWidth() const {
    const engine::RectTransform& label = *labelMax_->rectTransform();
    // Room for two numbers, measured by the total's label: a bottom of 100 and a label 40 wide at
    // scale 0.5 make 140.
    return std::max(minWidth_, widthBottom_ + 2 * label.size().x * label.localScale().x);
}

float Elem::getWidth() const {
    if (curState_ == State::Hidden) return 0;
    // Full width is taken from the first frame of FadeIn; only FadeOut gives it back gradually, so
    // that those to the right close up.
    const float shrunk = curState_ == State::FadeOut ? fadeOutAP_.widthCv_.evaluate(stateTCnt_ / fadeOutAP_.tLen_) : 1;
    return getCoreWidth() * shrunk;
}

void Elem::setFadeAnim(const FadeAnimParam& param, float t) {
    animRootCG_->setAlpha(param.rootAlphaCv_.evaluate(t));
    animBodyCG_->setAlpha(param.bodyAlphaCv_.evaluate(t));
    animRT_->setSize({getCoreWidth() * param.widthCv_.evaluate(t), animRT_->size().y});
}

// --- the row

void Body::fields(engine::Fields& f) { f("elemPrefab_", elemPrefab_); }

Elem::ChargerPtr Body::beginCharge(int64_t maxValue) {
    if (free_.empty()) free_.push_back(engine::instantiate(elemPrefab_.get(), transform()));
    Elem* elem = free_.back();
    free_.pop_back();
    // Read before the push, or the element would be placed after itself.
    const Elem* before = active_.empty() ? nullptr : active_.back().get();
    active_.push_back(elem);
    Elem::ChargerPtr charger = elem->beginCharge(maxValue);
    elem->tgtPosX = before ? before->PosX() + before->getWidth() : 0;
    // Leaves Hidden at once, which needs the charger and the target set above. Otherwise its width
    // would still be 0, and a download starting in the same frame would get no room beside it.
    elem->update(0);
    return charger;
}

void Body::update(float dt) {
    // Comes before the active ones, so an element freed below isn't updated twice in a frame.
    for (auto& elem : free_) elem->update(dt);
    float x = 0;
    for (auto& elem : active_) {
        elem->tgtPosX = x;
        elem->update(dt);
        // Asked after the update, so the next element follows this frame's width.
        x += elem->getWidth();
        if (elem->CurState() == Elem::State::Hidden) free_.push_back(elem);
    }
    // The same condition as in the loop, so each element leaves one list exactly when it joins the
    // other; erasing inside the loop would break the iteration.
    std::erase_if(active_, [](const auto& elem) { return elem->CurState() == Elem::State::Hidden; });
}

// --- what it hears of

void Handler::fields(engine::Fields& f) { f("prefab_", prefab_); }

// Ends with its download, or with the loader that drops it at the game's end.
struct Charge {
    explicit Charge(Elem::ChargerPtr charger) : charger(std::move(charger)) {}
    // A copy would dispose the same charger a second time.
    Charge(const Charge&) = delete;
    ~Charge() { end(); }
    void end() {
        // Emptied first, so the end of the stream and the destructor can both call this and only
        // one disposes.
        if (const auto ended = std::exchange(charger, nullptr)) ended->Dispose();
    }
    Elem::ChargerPtr charger;
};

void Handler::started() {
    body_ = makeBody(*this, prefab_);
    if (!body_) return;
    using Download = IO::Loader::FileDownloadHandler;
    ServiceLocator<IO::Loader>::Instance()->OnNewFileDownloadAsObservable().bindTo(*this).subscribe(
        [this](const Download& download) {
            // It begins with this call, whatever becomes of the display.
            const engine::Stream<float> progress = download.runAsObservable();
            // Rounded to thousands of bytes, at least 1: 1499 gives 1, 1500 gives 2, and 200 gives
            // 1 instead of 0.
            const int64_t size = download.Size, total = std::max<int64_t>((size + 500) / 1000, 1);
            if (!body_) return;
            // Shared by both callbacks below, so the charger is disposed at the latest when the
            // last of them is dropped.
            const auto charge = std::make_shared<Charge>(body_->beginCharge(total));
            auto show = [charge, size, total](float share) {
                const int64_t loaded = (int64_t(double(share) * double(size)) + 500) / 1000;
                // Progress that comes after the end finds no charger and is ignored. The clamp
                // shows at least 1 and never more than the total.
                if (charge->charger) charge->charger->curValue = std::clamp<int64_t>(loaded, 1, total);
            };
            // One that fails ends like any other; the loader tells the player.
            progress.finally([charge] { charge->end(); }).subscribe(show, [](std::exception_ptr) {});
        });
}

void Handler::eachUpdate() {
    if (body_) body_->update(Timer::Statics::unscaledFixedDeltaT(2, false));
}

}
