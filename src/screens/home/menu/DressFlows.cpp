// What the player does with the character in front of her.
#include "app/Configs.h"
#include "app/Game.h"
#include "app/RegularGarbageCollector.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Unit.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/Unit.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/strip/BtmCatHolder.h"
#include "screens/home/MainPage.h"
#include "screens/home/cameras/DressView.h"
#include "screens/home/menu/DressHeader.h"
#include "screens/home/menu/Root.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "screens/shop/RewardWin.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/scenario/Actress_ScenarioTableAccessor.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/Toast.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::Menu {

using base::Hash;
using engine::Unit;
using EventId = Scenario::ScenarioPlayerHome::EventId;
using Motion = Scenario::AvatarAnimCtrl::HomeCtrl::Motion;

static void play(const char* sound) { ::Sound::Player::playSE(sound); }
static std::string keyOf(Hash id) { return Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(id); }

// Does something only while the stage is under a DressView camera. With no stage or another camera
// control the cast gives null. player() itself must exist.
void Root::avoidEntrance() {
    const auto* stage = player()->TheaterStage();
    if (auto* camera = dynamic_cast<CameraCtrl::DressView*>(stage ? stage->cameraCtrl() : nullptr))
        camera->avoidEntrance();
}

Common::UI::BtmCatHolder::Root& Root::strip() const { return *catSelecter_->Body(); }

// Undoes what opening a list did: the menu comes back, and the header shows again whom it showed
// last, without counting her love points up from zero.
void Root::closeList() {
    wantDressMenu(true);
    dressHeader_->reshow();
}

void Root::endDressView() {
    if (!isAllowed()) return;
    stopScenes();
    player()->setEvent(EventId::Invelid);
    play("button_close");
    wantDressMenu(false);
    dressHeader_->hide();
    avoidEntrance();
    // The top menu is asked for only when Parent calls back, so neither menu is wanted in between.
    Parent->onCloseDressView([this] { wantTopMenu(true); });
}

void Root::scenario() {
    play("button_confirm");
    // Without a player the list opens with an empty id.
    FramePageController::transScenaListPage(player() ? player()->getFocusCbaseId() : Hash(),
                                            Frame::ArmamentTop::BackPage::HomeDresser);
}

// --- presents

void Root::present() {
    if (!isAllowed() || !focused()) return;
    play("button_positive");
    wantDressMenu(false);
    // chara is captured when the strip opens, so the present goes to her even if the focus has
    // moved by the time it is given. The header isn't hidden here, unlike for costumes, so it can
    // show her love points rising.
    strip().showPresent(
        focused()->Id(), [this, chara = focused()](Hash itemId, int amount) { givePresent(chara, itemId, amount); },
        [this] { wantDressMenu(true); });
}

// Counts on the present events following one another in the enum: reaction 2 becomes Present0 + 2.
// A number outside 0 to 2 is logged and treated as 0.
static EventId reactionOf(int64_t reaction) {
    if (reaction >= 0 && reaction <= 2) return EventId(int(EventId::Present0) + int(reaction));
    Diagnostics::Error::warn("invalid reaction id:" + std::to_string(reaction));
    return EventId::Present0;
}

static void tellScenarios(const WebApi::Decoder::Api::Unit::Present::ResultType& result) {
    // A missing list counts as an empty one. Otherwise each opened scenario gets a toast of its
    // own.
    for (const auto& id : result.OpenScenarioIds().value_or(std::vector<std::optional<std::string>>())) {
        // The table gives a message key, not the title itself, hence the second getMessageStr
        // below.
        const std::string name = Singleton<Actress_ScenarioTableAccessor>::Instance()->getName(id.value_or(""));
        Common::Toast::Root::show(
            Common::Toast::Mode::Gorgeous,
            base::format(Configs::getMessageStr("SYSTEM_MSG_TST_GET_SENARIO"), Configs::getMessageStr(name)), true);
    }
}

// What it brings is hers also when the player has left home meanwhile.
void Root::givePresent(CharaPtr chara, Hash itemId, int amount) {
    // The menu returns at once and doesn't wait for the answer.
    wantDressMenu(true);
    // The answer may come when this Root is gone, so the callback holds a Ref that it can test,
    // and doesn't capture this. Whatever concerns the user's data goes through UserStatus and
    // needs no Root.
    const auto take = [self = engine::Ref<Root>(this), texMngr = info_.texMngr,
                       chara](const WebApi::Decoder::Api::Unit::Present& answer) {
        const auto result = answer.Result();
        const auto user = UserStatus::Instance();
        const auto* actress = user->actressList.find(chara->ActressId());
        // The answer gives the new total, not the gain; if it gives none, the points stay. LPView
        // reads the same actress in each update and works out the rise by itself.
        if (actress && result.Actress()) (*actress)->setLP(result.Actress().LovePoint().value_or((*actress)->LP()));
        tellScenarios(result);
        // Her reaction comes last: after the reward window if there are rewards, otherwise
        // straight away. It is skipped if the page or the player is gone.
        const auto finish = [self, reaction = result.Reaction()] {
            if (self && self->player()) self->player()->setEvent(reactionOf(reaction));
        };
        const auto rewards = result.LovePointRewardIds();
        if (!rewards || rewards.empty())
            finish();
        else
            Common::RewardWin::Body::createForActressTitle(texMngr, rewards, finish, nullptr,
                                                           Common::Toast::Mode::Gorgeous);
        user->updateUserParams(result.Inventory(), {}, {});
    };
    WebApi::Caller::api_unit_present({{"unit_id", keyOf(chara->Id())}, {"item_id", keyOf(itemId)}, {"amount", amount}},
                                     Common::connecting(take));
}

// --- costumes

void Root::costume() {
    const CharaPtr chara = focused();
    if (!isAllowed() || !chara) return;
    play("button_positive");
    wantDressMenu(false);
    dressHeader_->hide();
    // The handle keeps one reload, so a newer one takes the place of one still running. What is
    // passed as then runs when the reload has completed.
    const auto reload = [this, chara](std::function<void()> then) {
        engine::track<Unit>(cosChangeHandle_, reloadChara(chara).bindTo(*this), {}, {}, std::move(then));
    };
    // The first callback rebuilds her after a change. The second closes the list and, if something
    // changed, plays the event and passes the gear to sendModified. The third rebuilds her first,
    // and closes the list only when that is done.
    strip().showCostume(
        chara,
        [reload](const auto&, bool isChanged) {
            if (isChanged) reload(nullptr);
        },
        [this, chara](bool isChanged) {
            closeList();
            if (!isChanged) return;
            player()->setEvent(EventId::PutonDress);
            ::Common::Gear::sendModified(*chara);
        },
        [this, reload](bool isChanged) { isChanged ? reload([this] { closeList(); }) : closeList(); });
}

// --- another character

void Root::character() {
    const CharaPtr chara = focused();
    if (!isAllowed() || !chara) return;
    play("button_positive");
    wantDressMenu(false);
    dressHeader_->hide();
    // A choice goes to changeCharacter, which brings menu and header back itself at its end. The
    // other callback does so through closeList.
    strip().showCharacter(
        chara->Id(), [this](CharaPtr next) { changeCharacter(std::move(next)); }, [this] { closeList(); });
}

// She leaves, and the next one comes in.
void Root::changeCharacter(CharaPtr next) {
    // Stays off until the new avatar has stopped moving, and is switched on again just before
    // Focus2 is set.
    player()->setScriptEventEnabled(false);
    const CharaPtr before = focused();
    // Compares the actress, not the character: another character of the same actress counts as a
    // change of costume, and nobody walks out. If nobody was in focus, it counts as someone else.
    const bool isOther = !before || before->ActressId() != next->ActressId();
    if (isOther) avoidEntrance();
    // Looks the focused avatar up at each call, because it is replaced in between: the one made
    // invalid is the old one, the one made valid at the end is the new one.
    const auto setValid = [manager = homeManager_](bool isValid) {
        auto* home = manager ? manager->HomePlayer() : nullptr;
        if (home && home->FocusAvatarCtrl()) home->FocusAvatarCtrl()->setValid(isValid);
    };
    setValid(false);
    // One step after another: the old avatar leaves, the new one is built and enters, its motion
    // ends, then menu, header and events return. The entrance is handed to reloadChara so that it
    // comes after the switch of avatars.
    const Step change = waitCharaWalking(false, isOther)
                            .flatMap([=, this](Unit) { return reloadChara(next, waitCharaWalking(true, isOther)); })
                            .flatMap([this](Unit) {
                                // The wait also ends when the player or the avatar is gone, which
                                // would otherwise never report the end of a motion.
                                return engine::untilTrue([home = engine::Ref<Scenario::ScenarioPlayerHome>(player())] {
                                    return !home || !home->FocusAvatarCtrl() || !home->FocusAvatarCtrl()->isInMotion();
                                });
                            })
                            .flatMap([this](Unit) {
                                wantDressMenu(true);
                                dressHeader_->show(player()->getFocusCbaseId());
                                player()->setScriptEventEnabled(true);
                                player()->setEvent(EventId::Focus2);
                                // Leaves one frame between setting Focus2 and making the avatar
                                // valid in finally.
                                return engine::oneFrame();
                            })
                            .finally([setValid] { setValid(true); });
    engine::track(cosChangeHandle_, change.bindTo(*this));
}

Root::Step Root::waitCharaWalking(bool isIn, bool isChange) {
    // For another actress this is FrameOut with 2 seconds, then FrameIn with 0.15. For the same
    // one it is ChangeCostume with 1.25, then None with 0.15. The step waits for the time alone,
    // not for the motion to finish.
    const Motion motion =
        isChange ? (isIn ? Motion::FrameIn : Motion::FrameOut) : (isIn ? Motion::None : Motion::ChangeCostume);
    const double seconds = isIn ? 0.15 : isChange ? 2 : 1.25;
    // Deferred, so the motion starts when the step is run and not when it is built. The entrance
    // is built before the new avatar exists, and would otherwise play on the old one.
    return Step::defer([this, motion, seconds] {
        player()->transFocusAvatarMotion(motion);
        return engine::timer(seconds).asUnit();
    });
}

// Behind the curtain, and not before half a second has gone by.
Root::Step Root::reloadChara(CharaPtr chara, Step endProcess) {
    return Step::defer([this, chara, endProcess] {
        // Tells the later steps whether an avatar is being made at all. It is shared because they
        // run after this function has returned, and each run gets its own.
        const auto hasBegun = std::make_shared<bool>(false);
        const auto made = Step::create([this, chara, hasBegun](engine::Observer<Unit> observer) {
            *hasBegun = player()->createDresserAvatar(
                {chara->Id(), chara->CostumeId(), chara->getAvatarAttachments()}, [observer] { observer.yield({}); },
                0.5f);
            // If nothing was begun, no callback will come, so the step yields by itself. Without
            // that whenAll would wait for ever.
            if (*hasBegun)
                Parent->onChangeCosBegin();
            else
                observer.yield({});
            return engine::Subscription();
        });
        // The slower of the two decides: an avatar ready after 0.2 seconds is held until 0.5, one
        // that takes 1.3 goes on at 1.3.
        return engine::whenAll(made, engine::timer(0.5))
            .asUnit()
            .flatMap([this, hasBegun, endProcess](Unit) {
                // The switch comes before endProcess, so a walk that follows moves the new avatar.
                if (*hasBegun) player()->switchDresserAvatar();
                return endProcess;
            })
            .doOnValue([this, hasBegun](Unit) {
                // Sent only if onChangeCosBegin was, so that Parent gets the two as a pair.
                if (*hasBegun) Parent->onChangeCosEnd();
                RegularGarbageCollector::unloadResources().subscribe();
            });
    });
}

}
