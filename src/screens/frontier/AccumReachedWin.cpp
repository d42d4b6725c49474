/*
 * Lets the player pick one bonus when the gauge is full, and passes on the bonus that follows.
 * show() asks the server for the offer and opens a window with choices, either one for each party
 * member plus a random one, or a list of items. A tap on a choice leads through ask() and
 * resolve() to the server, then to the reward window. After that the closing animation calls
 * _AnimEv_WinClosed(), which destroys the window and hands bonus_ to whoever waits. The party
 * number and the index of the choice are what the server gets, so the order of the icons matters.
 */
#include "screens/frontier/AccumReachedWin.h"
#include "base/Format.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "engine/Routine.h"
#include "engine/animation/Animator.h"
#include "net/webapi/caller/Frontier.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/ScrollHolders.h"
#include "screens/frontier/Shared.h"
#include "screens/party/PartyEditManager.h"
#include "screens/shop/RewardWin.h"
#include "sound/Player.h"
#include "tables/frontier/Frontier_Accum_Bonus_Pattern_DetailTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Chara.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(AccumChoice)
COMPONENT(AccumReachedWin)

using base::Hash;
using PartyTop::PartyEditManager;

// --- one of them

void AccumChoice::fields(engine::Fields& f) {
    f("name_", name_);
    f("insideChecker_", insideChecker_);
    f("btn_", btn_);
    f("image_", image_);
    f("reward_", reward_);
    f("question_", question_);
    f("noImage_", noImage_);
}

// Covers four looks: an empty place, a closed one, an open one and the random one, which shows a
// question mark in place of its picture. Empty and closed places both end in close(), so they
// answer a tap with the negative sound alone.
void AccumChoice::setup(TexClusterForImage::ManagerRoot* texManager, const Told& told, std::function<void()> onTap) {
    texManager_ = texManager;
    told_ = told;
    onTap_ = std::move(onTap);
    const bool isThere = told.id != Hash();
    name_->setText(told.name);
    noImage_->setActive(!isThere);
    question_->setActive(told.isRandom);
    image_->object()->setActive(isThere && !told.isRandom);
    if (isThere && !told.isRandom) {
        image_->setup(texManager);
        image_->load(told.id);
        if (image_->Body) image_->Body->isValid = told.isOpen;
    }
    reward_->object()->setActive(told.reward != Hash());
    if (told.reward != Hash()) {
        reward_->setup(texManager);
        reward_->load(told.reward);
    }
    if (!isThere || !told.isOpen) close();
}

void AccumChoice::close() {
    // This flag is what stops a choice: eachUpdate() reads the finger itself and not the button's
    // click, so switching off the button wouldn't be enough.
    told_.isOpen = false;
    btn_->setInteractable(false);
}

void AccumChoice::eachUpdate() {
    fingerInput_.update(insideChecker_->IsPointerInsideLast());
    if (fingerInput_.IsLastTapped && fingerInput_.LastTappedParam.isShortTap) {
        ::Sound::Player::playSE(told_.isOpen ? "button_positive" : "button_negative");
        if (told_.isOpen) onTap_();
    } else if (fingerInput_.IsLastDragged && fingerInput_.LastDraggedParam.isCompHoldFirst && told_.isOpen) {
        showDetail();
    }
}

void AccumChoice::showDetail() {
    if (told_.isRandom) return; // nobody knows yet
    // The hold that brought up the details is dropped from button and finger alike, so that its
    // release doesn't count as a tap and choose something.
    btn_->pressReset();
    fingerInput_.reset();
    // A party member's entry explains the cube it would give; an item has no separate reward and
    // explains itself.
    Common::CatalogHolder::ScrollHoldersRoot::showElemDetailWin(
        texManager_,
        std::make_shared<Common::CatalogHolder::ElemInfo>(told_.reward == Hash() ? told_.id : told_.reward));
}

// --- all of them

void AccumReachedWin::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_);
    f("fxPIC_", fxPIC_);
    f("charaRoot_", charaRoot_);
    f("otherRoot_", otherRoot_);
    f("charaIcon_", charaIcon_);
    f("icon_", icon_);
    f("charaBackShell_", charaBackShell_);
    // The animation reaches the function by this name, so the two have to be changed together.
    // Without that call the window would stay and its caller would wait on.
    f.operation<&AccumReachedWin::_AnimEv_WinClosed>("_AnimEv_WinClosed", this);
}

engine::Stream<AccumReachedWin::Bonus> AccumReachedWin::show(const engine::Ref<ComponentEx>& page,
                                                             const engine::Ref<AccumReachedWin>& prefab,
                                                             TexClusterForImage::ManagerRoot* texManager,
                                                             const Bonus& bonus) {
    // Captured by value, because the parameters are references and the routine can start and run
    // after show() has returned.
    return engine::Stream<Bonus>::fromRoutine([=](engine::Observer<Bonus> observer, engine::CancelFlag) {
        return open(page, prefab, texManager, bonus, observer);
    });
}

// The parameters are values for the same reason: a coroutine keeps copies of them across its
// waits, whereas references could dangle after the first one.
engine::Routine AccumReachedWin::open(engine::Ref<ComponentEx> page, engine::Ref<AccumReachedWin> prefab,
                                      TexClusterForImage::ManagerRoot* texManager, Bonus bonus,
                                      engine::Observer<Bonus> observer) {
    // Read once and kept in party_, so that resolve() names the same party as this request even if
    // another one is being shown by then.
    const int party = PartyEditManager::Instance()->showingNormalPartyIdx;
    const auto answer = co_await connecting(WebApi::Caller::api_frontier_get_accum_bonus({{"party_number", party}}));
    const Offer offer = answer.Result().Detail();
    if (!page) co_return;
    if (!offer || !prefab) {
        // With nothing to choose from, the caller gets its own bonus back and can go on; it isn't
        // left waiting.
        observer.yield(bonus);
        co_return;
    }
    AccumReachedWin* window = engine::instantiate(prefab.get(), FramePageController::WindowRoot());
    window->texManager_ = texManager;
    window->party_ = party;
    window->bonus_ = bonus;
    window->onComplete_ = [observer](const Bonus& next) { observer.yield(next); };
    constexpr int cubesOfParty = 10;
    const bool isOfParty = offer.AccumBonus().PatternCode() == cubesOfParty;
    window->charaRoot_->setActive(isOfParty);
    window->otherRoot_->setActive(!isOfParty);
    window->charaBackShell_->object()->setActive(isOfParty);
    if (isOfParty)
        window->offerCubes(offer);
    else
        window->offerItems(offer);
    // Whoever waits for this goes on when the window has gone.
    const engine::Ref<AccumReachedWin> shown(window);
    // The routine stays until the window is gone. If the page goes first, the window is destroyed
    // here, since it hangs from the window root and not from the page; onComplete_ isn't called
    // then.
    co_await engine::until([shown, page] { return !shown || !page; });
    if (shown) engine::destroy(shown->object());
}

void AccumReachedWin::offerCubes(const Offer& offer) {
    // Cubes are matched to party members by unit id and not by position, since a member may have
    // none.
    std::vector<std::pair<Hash, Hash>> cubes; // whose, and which
    if (const auto told = offer.PartyPrivateCubes())
        for (const auto cube : told) cubes.emplace_back(StrId::cnv(cube.UnitId()), StrId::cnv(cube.PrivateCube()));
    // The last icon is the random choice and the ones before it are party slots. With five icons,
    // slots 0 to 3 belong to the party and index 4 is the random one. charaIcon_ must not be
    // empty.
    const int anybody = int(charaIcon_.size()) - 1;
    for (int i = 0; i < anybody; i++) {
        const auto unit = PartyEditManager::Instance()->getPartySlot(UserData::PlayerParty::Mode::Normal, party_, i);
        const Hash id = unit && unit->Character() ? unit->Character()->Id() : Hash();
        const auto cube = std::ranges::find(cubes, id, &std::pair<Hash, Hash>::first);
        // An empty slot has the id Hash(), which must not be matched with a cube whose unit is
        // missing.
        const bool hasCube = id != Hash() && cube != cubes.end();
        const std::string name = id != Hash() ? CatalogTableAccessor::nameOf(id) : ""; // nobody stands there
        charaIcon_[size_t(i)]->setup(
            texManager_, {.id = id, .reward = hasCube ? cube->second : Hash(), .name = name, .isOpen = hasCube},
            [=, this] { ask("P_QUESTTOP_MSG_FRONTIER_ACCUMU_BONUS_CHARA", name, i); });
    }
    const Hash cube = StrId::cnv(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_ACCUMU_BONUS_RANDOM_SHELL"));
    charaBackShell_->setup(texManager_);
    charaBackShell_->load(cube);
    // An entry beyond the party's places belongs to the random choice: with four places, a fifth
    // cube is cubes[4], and with four cubes or fewer there is none.
    const Hash told = int(cubes.size()) > anybody ? cubes[size_t(anybody)].second : Hash();
    const std::string name = Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_ACCUMU_BONUS_RANDOM");
    charaIcon_.back()->setup(texManager_, {.id = cube, .reward = told, .name = name, .isRandom = true},
                             [=, this] { ask("P_QUESTTOP_MSG_FRONTIER_ACCUMU_BONUS_SSHELL", name, anybody); });
}

void AccumReachedWin::offerItems(const Offer& offer) {
    const auto& patterns = *Singleton<Frontier_Accum_Bonus_Pattern_DetailTableAccessor>::Instance();
    const auto ids = patterns.getCatalogIds(std::to_string(offer.AccumBonus().PatternCode()));
    constexpr float column = 134; // they stand in the middle
    // The row is as wide as the icons in use: three give 134 * 3 - 6 = 396. The count is limited
    // to the icons that exist, as in the loop below.
    otherRoot_->rect()->setWidth(column * float(std::min(ids.Count(), int(icon_.size()))) - 6);
    for (int i = 0; i < int(icon_.size()); i++) {
        const auto& icon = icon_[size_t(i)];
        icon->object()->setActive(i < ids.Count());
        if (i >= ids.Count()) continue;
        const Hash id = StrId::cnv(ids[i]);
        const std::string name = CatalogTableAccessor::nameOf(id);
        // The position in the pattern's list is also the index that the server gets.
        icon->setup(texManager_, {.id = id, .name = name},
                    [=, this] { ask("P_QUESTTOP_MSG_FRONTIER_ACCUMU_BONUS_SSHELL", name, i); });
    }
}

void AccumReachedWin::eachUpdate() {
    // The picture in front waits for a short tap or the "next" key, then goes away and lets the
    // window open. A long press does nothing.
    fingerInput_.update(fxPIC_->IsPointerInside());
    const bool isTapped = fingerInput_.IsLastTapped && fingerInput_.LastTappedParam.isShortTap;
    if (!isTapped && !InputSystem::SystemButtonListener::isNextKeyTapped(*fxPIC_->object())) return;
    mainAnim_->setFlag("WindowOpen", true);
    fxPIC_->object()->setActive(false);
}

void AccumReachedWin::ask(const char* question, const std::string& name, int index) {
    using Sub::UI::SimpleWindow::SimpleDialog;
    using Shape = SimpleDialog::ButtonInfo::ShapeType;
    // Either answer closes the dialog, but just "yes" reaches resolve(). The dialog hangs from the
    // window root and can outlast this window, hence the Ref and its test.
    auto* asked = SimpleDialog::create(FramePageController::WindowRoot(), "",
                                       base::format(Configs::getMessageStr(question), name),
                                       {{Configs::getMessageStr("SYSTEM_MSG_DIALOG_NO"),
                                         [](SimpleDialog*) { return true; }, Shape::Negative, true, "button_negative"},
                                        {Configs::getMessageStr("SYSTEM_MSG_DIALOG_YES"),
                                         [self = engine::Ref<AccumReachedWin>(this), index](SimpleDialog*) {
                                             if (self) self->resolve(index);
                                             return true;
                                         },
                                         Shape::Positive, true, "p_fro_accum_confirm_se"}});
    asked->wantClick();
}

void AccumReachedWin::resolve(int index) {
    const auto mark = ::Common::showLoading(::Common::LoadingEffect::Type::ConnectingDark);
    WebApi::Caller::api_frontier_resolve_accum_bonus({{"party_number", party_}, {"reward_index", index}})
        .finally([mark] { mark->end(); })
        .bindTo(*this)
        .subscribe([this, mark](const WebApi::Decoder::Api::Frontier::ResolveAccumBonus& answer) {
            // Ended here already, so that it doesn't lie over the reward window. finally() calls
            // end() once more, so that has to bear being called twice.
            mark->end();
            const auto given = answer.Result().Detail();
            // Starts the closing animation, at whose end _AnimEv_WinClosed() is called. The reward
            // window calls this later, when this window may no longer exist, so it is tied to its
            // life.
            const auto leave = engine::whileAlive(*this, [this] { mainAnim_->setFlag("Visible", false); });
            for (const auto* choices : {&charaIcon_, &icon_})
                for (const auto& choice : *choices) choice->close();
            if (!given) return leave();
            // Must be set before leave() can run, as the closing hands bonus_ on. Without details
            // the bonus from open() stays in it.
            bonus_ = given.AccumBonus();
            UserStatus::Instance()->updateUserParams(given.Inventory(), given.Resource(), {});
            Common::RewardWin::Body::createForFrontierAccumuBonus(texManager_, given.Rewards(), leave);
        });
}

void AccumReachedWin::_AnimEv_WinClosed() {
    // Both are moved or copied to locals first, so nothing is read from the window after
    // destroy(). The exchange also makes a repeated call of the event harmless to the caller, who
    // gets just one value.
    const auto complete = std::exchange(onComplete_, nullptr);
    const Bonus next = bonus_;
    engine::destroy(object());
    if (complete) complete(next);
}

}
