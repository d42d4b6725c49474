/*
 * Turns arrows, a character's words, waits and progress into steps that a screen chains with
 * flatMap. Making a step for an arrow or words already creates them and hides the former ones of
 * that kind; subscribing sets them up with the callback that gives the value, and ending the
 * subscription hides them. So such a step is to be made when its turn comes, inside flatMap, not
 * in advance. Flags are finished and progress is advanced on making, too.
 */
#include "screens/tutorial/TutorialMask.h"
#include "app/Game.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/User.h"
#include "screens/tutorial/Hitokoe.h"
#include "sound/Player.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/home/Tutorial_HitokoeTableAccessor.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/covers/LoadingMark.h"
#include "ui/lists/FastScrollHolder.h"
#include "user/UserStatus.h"

namespace Common::TutorialMask {

COMPONENT(Root)

using engine::Ref;
using engine::Unit;
using Step = Root::Step;

static Step done() { return Step::value({}); }
static auto hints() { return Singleton<Tutorial_HitokoeTableAccessor>::Instance(); }
static UserData::TutorialData& progress() { return UserStatus::Instance()->tutorialData; }

void Root::fields(engine::Fields& f) {
    f("arrowPrefab_", arrowPrefab_);
    f("hitokoePrefab_", hitokoePrefab_);
    f("scHitokoePrefab_", scHitokoePrefab_);
}

// --- arrows

// The arrow is there at once, and learns where to point when somebody waits for it.
Step Root::point(std::function<void(Arrow&, std::function<void()>)> setup) {
    if (arrow_) arrow_->hide();
    arrow_ = engine::instantiate(arrowPrefab_.get(), rectTransform());
    // The callbacks hold this arrow itself, since arrow_ may have passed to a newer one by the
    // time they run.
    return RxEx::makeFromCB(
        [arrow = arrow_, setup = std::move(setup)](std::function<void()> onFinish) {
            if (arrow) setup(*arrow, std::move(onFinish));
        },
        [self = Ref<Root>(this), arrow = arrow_] {
            // If B has replaced A, the end of A's step finds B in arrow_ and leaves it there; it
            // just hides A.
            if (self && self->arrow_.get() == arrow.get()) self->arrow_ = nullptr;
            if (arrow) arrow->hide();
        });
}

template <class T>
static auto pointing(const T& target, const Root::Desc& desc, bool hFlip, Root::Mode mode) {
    return [=](Arrow& arrow, std::function<void()> onFinish) {
        arrow.setup(target, {.desc = desc, .hFlip = hFlip, .mode = mode, .onFinish = std::move(onFinish)});
    };
}
// Preferred for pointers. The target is held as a Ref, since it can go between the making of the
// step and its subscription.
template <class T>
static auto pointing(T* target, const Root::Desc& desc, bool hFlip, Root::Mode mode) {
    return [=, target = Ref<T>(target)](Arrow& arrow, std::function<void()> onFinish) {
        arrow.setup(target.get(), {.desc = desc, .hFlip = hFlip, .mode = mode, .onFinish = std::move(onFinish)});
    };
}

Step Root::showArrow(const Target& target, const Desc& desc, bool hFlip, Mode mode) {
    return point(pointing(target, desc, hFlip, mode));
}
Step Root::showArrow(::UI::UIFlipButton* target, const Desc& desc, bool hFlip, Mode mode) {
    return point(pointing(target, desc, hFlip, mode));
}
Step Root::showArrow(Common::UI::TabButton::Elem* target, const Desc& desc, bool hFlip, Mode mode) {
    return point(pointing(target, desc, hFlip, mode));
}
Step Root::showArrow(Sub::UI::FastScrollHolder::ElemBaseInnerTrick* target, const Desc& desc, bool hFlip, Mode mode) {
    return point(pointing(target, desc, hFlip, mode));
}
Step Root::showArrow(const std::string& desc) {
    // The callback is dropped, so this step gives no value and a flatMap behind it doesn't run.
    return point([desc](Arrow& arrow, const std::function<void()>&) { arrow.setup(desc); });
}

// --- words of a character. They go when nobody waits for their end any more.

template <class Hint>
static std::function<void()> hiding(const Ref<Hint>& hint) {
    return [hint] {
        if (hint) hint->hide();
    };
}

Step Root::showHitokoe(const std::string& iconName, const Texts& msgLst) {
    if (hitokoe_) hitokoe_->hide();
    // Comes after the hide: an empty list takes the former words away and goes on at once.
    if (msgLst.empty()) return done();
    hitokoe_ = engine::instantiate(hitokoePrefab_.get(), rectTransform());
    return RxEx::makeFromCB(
        [hint = hitokoe_, iconName, msgLst](std::function<void()> onClosed) {
            if (!hint) return onClosed();
            hint->setup(Game::TexManager(), iconName, msgLst, std::move(onClosed));
        },
        hiding(hitokoe_));
}

Step Root::showHitokoe(base::Hash id) {
    if (!hints()->containsKeyHash(id)) return done();
    // The flag is finished as soon as the step is made, not when the words are closed. A finished
    // row also leaves out its successors: if A goes on with B and A's flag is finished, B isn't
    // shown.
    if (const base::Hash flag = hints()->getTutoFlagId(id); flag.value) {
        if (progress().isFinishedFlag(flag)) return done();
        progress().finishFlag(flag);
    }
    const std::string scenario = hints()->getScenarioId(id);
    const Step step = scenario.empty() ? showHitokoe(hints()->getIcon(id), hints()->getMessage(id).toArray())
                                       : playHitokoeScript(scenario, hints()->getScenarioLabel(id));
    const base::Hash next = hints()->getNextId(id);
    if (!next.value) return step;
    // The next row is made after this one was closed, so its flag isn't touched before. If Root
    // has gone, the chain ends without a value.
    return step.flatMap(
        [self = Ref<Root>(this), next](Unit) { return self ? self->showHitokoe(next) : Step::empty(); });
}

static std::string iconOf(const std::string& charaId) {
    return Singleton<Chara_BaseTableAccessor>::Instance()->getIcon2(base::hashName(charaId));
}
static Root::Texts tutorialTexts(Root::Texts ids) {
    for (std::string& id : ids) id = "TUTO_MSG_" + id;
    return ids;
}

Step Root::showHitokoe_OLD(const std::string& charaId, const Texts& msgLst) {
    return showHitokoe(iconOf(charaId), tutorialTexts(msgLst));
}

Step Root::playHitokoeScript(const std::string& scriptName, const std::string& scriptLabel) {
    if (scHitokoe_) scHitokoe_->hide();
    scHitokoe_ = engine::instantiate(scHitokoePrefab_.get(), rectTransform());
    return RxEx::makeFromCB(
        [hint = scHitokoe_, scriptName, scriptLabel](std::function<void()> onClosed) {
            if (hint) hint->setup(Game::TexManager(), scriptName, scriptLabel, std::move(onClosed));
        },
        hiding(scHitokoe_));
}

Step Root::showHitokoeWithArrow(const std::string& iconName, const Texts& msgLst, const Target& target, bool) {
    const Step hint = showHitokoe(iconName, msgLst);
    // Subscribed here, not with the returned step: the arrow points from now on, and that step
    // takes it away. So the step has to be subscribed.
    const engine::Subscription arrow = showArrow(target, std::nullopt, false, Mode::OnlyArrow).subscribe();
    // On the value the arrow goes before the chain's next step can show its own; finally does it
    // when the subscription ends earlier.
    return hint.doOnValue([arrow](Unit) { arrow.dispose(); }).finally([arrow] { arrow.dispose(); });
}
Step Root::showHitokoeWithArrow_OLD(const std::string& charaId, const Texts& msgLst, const Target& target, bool hFlip) {
    return showHitokoeWithArrow(iconOf(charaId), tutorialTexts(msgLst), target, hFlip);
}

void Root::forceHideAll() {
    if (arrow_) arrow_->hide();
    if (hitokoe_) hitokoe_->hide();
    if (scHitokoe_) scHitokoe_->hide();
}

// --- waits

Root::Next Root::blockWait(const Step& wait, Next proc) {
    return [wait, proc = std::move(proc)](Unit) {
        // Deferred, so the mark goes up when the wait is subscribed, not when it is made; each
        // subscription gets its own.
        const Step held = Step::defer([wait] {
            const auto mark = showLoading(LoadingEffect::Type::Clear);
            return wait.doOnValue([mark](Unit) { mark->end(); }).finally([mark] { mark->end(); });
        });
        // The mark has ended before proc runs, so it doesn't cover what proc shows. Without proc
        // the step gives the value of the wait.
        return proc ? held.flatMap(proc) : held;
    };
}

Step Root::whenThere(std::function<bool()> isThere) {
    // Asked on each update until the first yes; the stream ends there, so what follows runs once.
    return UpdateAsObservable().where([isThere = std::move(isThere)](Unit) { return isThere(); }).first();
}

// --- the player's progress. The server's answer counts also when nobody waits any more.

template <class Answer>
static std::function<void(const Answer&)> taking(std::function<void()> then) {
    return [then = std::move(then)](const Answer& answer) {
        // The stock is updated before the callback runs, so the next step already sees the new
        // amounts.
        UserStatus::Instance()->updateUserParams(answer.Result().Inventory(), WebApi::Decoder::CommonResourceType(),
                                                 WebApi::Decoder::CommonMaxResourceType());
        then();
    };
}

Step Root::advanceMainTutoStep() {
    progress().advanceMainNext();
    return RxEx::makeFromCB([](std::function<void()> then) {
        // Read at the subscription, after the advance above, so the new step is sent and not the
        // finished one. Without a current step nothing is sent and the chain goes on.
        const auto* step = progress().CurMainProg();
        if (!step) return then();
        WebApi::Caller::api_user_set_tutorial_step(
            {{"step", step->StepIdx()}}, taking<WebApi::Decoder::Api::User::SetTutorialStep>(std::move(then)));
    });
}

Step Root::advanceFroTutoStep() {
    progress().advanceFroNext();
    return RxEx::makeFromCB([](std::function<void()> then) {
        const auto* step = progress().CurFroProg();
        if (!step) return then();
        WebApi::Caller::api_user_set_frontier_tutorial_step(
            {{"step", step->StepIdx()}}, taking<WebApi::Decoder::Api::User::SetFrontierTutorialStep>(std::move(then)));
    });
}

// --- why a button can't be pressed

void Root::setDisblBtnHitokoe(::UI::UIButtonEx* btn, base::Hash hitokoeId) {
    btn->OnClickDisabled.add(whileAlive(*this, [this, btn, hitokoeId] {
        if (!hints()->containsKeyHash(hitokoeId)) return;
        // The flag is shared with showHitokoe of the same id: once shown there, the row is silent
        // here. The first tap uses it up. Scenario and successor of the row play no part.
        if (const base::Hash flag = hints()->getTutoFlagId(hitokoeId); flag.value) {
            if (progress().isFinishedFlag(flag)) return;
            progress().finishFlag(flag);
        }
        explain(*btn, hints()->getIcon(hitokoeId), hints()->getMessage(hitokoeId).toArray());
    }));
}

void Root::setDisblBtnHitokoe(::UI::UIButtonEx* btn, const std::string& iconName, const Texts& msgLst) {
    // Each call adds a handler and removes none; set twice, the button would explain itself twice
    // per tap.
    btn->OnClickDisabled.add(whileAlive(*this, [=, this] { explain(*btn, iconName, msgLst); }));
}

// Whoever leaves the button's page takes the words along.
void Root::explain(const ::UI::UIButtonEx& btn, const std::string& iconName, const Texts& msgLst) {
    Sound::Player::playSE("button_disable");
    // The call with {} makes the step. showHitokoe runs after 0.3 seconds, so former words stay
    // until then; if Root or the button goes first, the wait ends and nothing is shown.
    blockWaitSt(0.3, [=, this] { return showHitokoe(iconName, msgLst); })({}).bindTo(*this).bindTo(btn).subscribe();
}

}
