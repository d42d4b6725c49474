/*
 * Plays the effects that follow an improvement and tells the caller when they are over. The Effect
 * classes fill their own labels or icons and then pass on to Base::create, whose stream emits the
 * data once a press has triggered Out and the animator's current state has reached time 1.
 * UpgFxRoot is reused instead: after setup, each play call shows it again, and it ends by itself
 * or by its skip button, both through finish.
 */
#include "screens/catalog/levelup/Effect.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "screens/catalog/CatalogIcon.h"
#include "sound/Player.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/PageRoot.h"
#include "ui/text/NumericText.h"
#include "user/BaseWithLvData.h"

namespace Common::LvUpUpgWindow {

namespace Effect {

COMPONENT(Strengthen)
COMPONENT(Inheritance)
COMPONENT(Remodel)

// --- what all do

void Base::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("btn_", btn_);
}

void Base::created() { anim_ = get<engine::Animator>(); }

void Base::finish() { anim_->setTrigger("Out"); }

Ended Base::create(TexManager* texMngr, Data data) {
    icon_->setup(texMngr);
    icon_->load(data.get());
    const engine::Ref<Base> self(this);
    return Ended::create([self, data](engine::Observer<Data> told) {
        const auto isGoing = std::make_shared<bool>(false);
        self->btn_->onClick.add([self, isGoing] {
            // The flag is shared with the frame check below; the exchange lets only the first
            // press trigger Out.
            if (!std::exchange(*isGoing, true)) self->finish();
        });
        return self->UpdateAsObservable().subscribe([self, isGoing, told, data](engine::Unit) mutable {
            if (self && InputSystem::SystemButtonListener::isNextKeyTapped(*self->btn_->object()))
                self->btn_->forcePress();
            // This can hold on several frames in a row, so data may be emitted more than once;
            // LvUpWin takes only the first.
            if (*isGoing && self && self->anim_->current().time >= 1) told.next(data);
        });
    });
}

// --- a level

void Strengthen::fields(engine::Fields& f) {
    Base::fields(f);
    f("lv_", lv_);
}

Ended Strengthen::create(TexManager* texMngr, Data data) {
    // level refers into data, so it is read before data is moved away. Lv 40 of 40 shows red, 39
    // of 40 black.
    const UserData::LvData& level = data->LvData();
    lv_->setValue(level.Lv(), true);
    lv_->setColour(level.Lv() < level.MaxLv() ? engine::Colour::black() : engine::Colour{1, 0, 0, 1});
    return Base::create(texMngr, std::move(data));
}

// --- what was handed on

void Inheritance::fields(engine::Fields& f) {
    Strengthen::fields(f);
    f("quality_", quality_);
    f.operation<&Inheritance::playJingle>("playJingle", this);
}

void Inheritance::playJingle() { ::Sound::Player::playSE("jgl_get_treasure"); }

Ended Inheritance::create(TexManager* texMngr, Data data, bool isLvUp, bool isQualityUp) {
    quality_->setValue(data->LvData().Quality());
    lv_->object()->parent()->setActive(isLvUp); // each has a ground of its own
    quality_->object()->parent()->setActive(isQualityUp);
    return Strengthen::create(texMngr, std::move(data));
}

// --- what it has become

void Remodel::fields(engine::Fields& f) {
    Base::fields(f);
    f("before_", before_);
}

Ended Remodel::create(TexManager* texMngr, Data after, const Data& before) {
    before_->setup(texMngr);
    before_->load(before.get());
    return Base::create(texMngr, std::move(after));
}

}

// --- a grade-up

COMPONENT(UpgFxRoot)

void UpgFxRoot::fields(engine::Fields& f) {
    f("animator_", animator_, "Idle, Play > Idle");
    f("skipBtn_", skipBtn_);
    f("playingRoot_", playingRoot_);
    f("endSeName_", endSeName_);
}

void UpgFxRoot::setup() {
    skipBtn_->onClick.add([this] { finish(); });
    if (const auto& roots = Pages::PageRoot::AllPageRoots(); !roots.empty())
        transform()->setParent(roots.front()->transform()->parent(), false);
    setPlayingRootVisCore(false);
}

void UpgFxRoot::play(std::function<void()> onFinish) {
    onFinish_ = std::move(onFinish);
    setPlayingRootVisCore(true);
    isPlaying_ = true;
}

// The order differs by direction: showing activates the root before Play starts, hiding sets Idle
// before the root is deactivated.
void UpgFxRoot::setPlayingRootVisCore(bool visible) {
    playingRoot_->setForceDisabled(!visible);
    if (visible) playingRoot_->object()->setActive(true);
    animator_->play(visible ? "Play" : "Idle", 0, 0);
    if (!visible) playingRoot_->object()->setActive(false);
}

void UpgFxRoot::eachUpdate() {
    // Play runs on into Idle, so finding Idle while isPlaying_ is set means the effect has ended.
    if (isPlaying_ && animator_->current().name == engine::NameId("Idle")) finish();
}

void UpgFxRoot::finish() {
    // A skip and the natural end both come here; the flag lets one of them through, and a call
    // while nothing plays does nothing.
    if (!std::exchange(isPlaying_, false)) return;
    if (!endSeName_.empty()) ::Sound::Player::playSE(endSeName_);
    setPlayingRootVisCore(false);
    // The root is hidden and onFinish_ emptied before the call, so the callback may call play
    // again without its new callback being lost.
    if (const auto told = std::exchange(onFinish_, nullptr)) told();
}

}
