/*
 * Runs the hangar page. setup chooses a character, builds the stage around her and connects the
 * UI's callbacks to stage and page; after that eachUpdate passes the UI's choices to the stage and
 * the stage's camera state to the HUD. Another character, or a change to the same one, goes
 * through changeChara, which keeps the loading mark up until the stage calls back. In the gear
 * lesson the coroutine guide runs beside these updates, watches gear and list, and leaves through
 * pageBack.
 */
#include "screens/hangar/MainPage.h"
#include "app/Game.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "screens/catalog/Gear.h"
#include "screens/hangar/Stage.h"
#include "screens/hangar/UIRoot.h"
#include "screens/hangar/hud/Display.h"
#include "screens/tutorial/TutorialMask.h"
#include "sound/Player.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/TransitionFade.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/BackKeyChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/OnWideScreens.h"
#include "ui/pages/VexilHeader.h"
#include "ui/pages/WayBack.h"
#include "ui/windows/SimpleWindow.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/Unit.h"
#include "user/UserStatus.h"
#include <algorithm>
#include <array>

namespace Pages::Frame::Hanger {

COMPONENT(MainPage)

using Mask = ::Common::TutorialMask::Root;

void MainPage::fields(engine::Fields& f) {
    f("cameraPIC_", cameraPIC_);
    f("stageTemplate_", stageTemplate_);
    f("stageRoot_", stageRoot_);
    f("uiRoot_", uiRoot_);
    f("fxHUD_", fxHUD_);
    f("mainAnim_", mainAnim_, "Panel");
    f("sysBtnLstnr_", sysBtnLstnr_);
    f("plateVis4Anim_", plateVis4Anim_);
}

// Where nobody is chosen, the first of those at home comes.
static std::shared_ptr<UserData::Chara> shownAtFirst(base::Hash id) {
    // Each step here can come up empty, and then the result is null. setup and guide test chara_
    // for that before they touch her.
    const auto status = UserStatus::Instance();
    if (const auto* chosen = status->characterList.find(id)) return *chosen;
    const auto party = status->partySetting.getParty(UserData::PlayerParty::Mode::Favorite, 0);
    const auto first = party ? party->getPlayerSetting(0) : nullptr;
    return first ? first->Character() : nullptr;
}

void MainPage::setup() {
    // The local default stands in when the page was opened without parameters, so param is not
    // null below. It may point into this call, so it must not be kept.
    const MainPageOpenParam atFirst({}, {}), *param = OpenParam<MainPageOpenParam>();
    if (!param) param = &atFirst;
    backType_ = param->pageBackType;
    chara_ = shownAtFirst(param->charaId);
    // Four nulls go in as her gear, matching the four pieces that guide() waits for.
    if (Lessons::isAt("main_armaChg") && chara_) chara_->forceSetArma4Tuto(nullptr, nullptr, nullptr, nullptr);

    stage_ = engine::instantiate(stageTemplate_.get(), stageRoot_.get());
    fxHUD_->setup();
    // The mark goes up before the stage is set up, because a callback given there takes it down.
    // The other way round, a load that ended at once would leave it showing.
    fxHUD_->showLoadingMark();
    stage_->setup([this] { return cameraPIC_->IsPointerInside(); }, chara_,
                  [this] {
                      fxHUD_->hideLoadingMark();
                      fxHUD_->showBlockOne(0);
                      fxHUD_->showBlockOne(0);
                  },
                  [this] { popBlocks(); });
    setupUI();

    ::Common::UniversalFader::TransitionFade::Instance().fadeIn(
        engine::whileAlive(*this, [this] { mainAnim_->setFlag("Visible", true); }));
    if (const auto header = ::Common::VexilHeader::Root::Instance()) header->IsVisible = false;
    ::Sound::Player::stopBGM(0.5f);
    // The new music waits a second after the old one was told to stop. The timer is bound to the
    // page, so it goes when the page does.
    engine::timer(1).bindTo(*this).subscribe([](int64_t) { ::Sound::Player::playBGM("bgm_hanger_page"); });
    // Until this is set eachUpdate does nothing, as stage_ and uiRoot_ aren't ready. The guide
    // starts after it, since its loops wait for a UI that moves on only through eachUpdate.
    isInitialized_ = true;
    if (Lessons::isAt("main_armaChg")) start(guide());
}

// Changed gear takes the same way as a new character: onChangeData loads chara_ again, with
// nothing to run afterwards. The lambdas hold a bare this, so they must not be called once the
// page is gone.
void MainPage::setupUI() {
    uiRoot_->setup(Game::TexManager(), chara_,
                   {.onTappedBack = [this] { pageBack(); },
                    .onChangeData = [this] { changeChara(chara_, nullptr); },
                    .onChangeChara =
                        [this](base::Hash id, std::function<void()> onLoaded) {
                            changeChara(UserStatus::Instance()->characterList.at(id), std::move(onLoaded));
                        },
                    .onSubmit = [] {},
                    .onTappedSklEA = [this] { stage_->toggleArmSkAnim(); },
                    .onTappedSklEL = [this] { stage_->toggleLegSkAnim(); },
                    .onTappedPlnVis = [this] { stage_->playAvtOneShotGlitch(); }});
}

// chara_ changes at once, but the figure on the stage follows only when the callback comes. Code
// that runs in between already sees the new character.
void MainPage::changeChara(const CharaPtr& chara, std::function<void()> onLoaded) {
    chara_ = chara;
    fxHUD_->showLoadingMark();
    stage_->changeChara(chara, [this, onLoaded = std::move(onLoaded)] {
        fxHUD_->hideLoadingMark();
        if (onLoaded) onLoaded();
    });
}

void MainPage::popBlocks() {
    const double now = engine::Time::fixedTime();
    // Lets one burst through per second: after one at 10.0, a call at 10.8 is dropped and one at
    // 11.1 runs. A dropped call leaves lastBlockTime_ alone, so a steady stream of calls can't
    // hold back the next burst.
    if (now - lastBlockTime_ <= 1) return;
    lastBlockTime_ = now;
    fxHUD_->showBlockOne(0);
    fxHUD_->showBlockOne(0.2f);
}

void MainPage::eachUpdate() {
    if (!isInitialized_) return;
    const engine::Ref<MainPage> self(this);
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    uiRoot_->update(dt);
    // pageBack runs only if the key was tapped. Where it refuses, there is no sound and no report,
    // and the frame goes on as usual.
    if (sysBtnLstnr_->IsEscapeKeyTapped(true) && pageBack()) {
        ::Common::BackKeyChecker::tellBackKeyProcIsDone();
        ::Sound::Player::playSE("button_negative");
        return;
    }
    if (!self) return;
    using Category = CatalogTableAccessor::Category;
    const auto selected = uiRoot_->SelCategory();
    // With no list open the optional equals neither category, so the binding falls back to
    // Default.
    stage_->setAvtMotBind(selected == Category::WeaponL   ? Avatar::MotBindMode::WepL
                          : selected == Category::WeaponS ? Avatar::MotBindMode::WepS
                                                          : Avatar::MotBindMode::Default);
    stage_->plateVis = plateVis4Anim_ && uiRoot_->PlateVis();
    stage_->showsFeet = selected == Category::EquipL;
    stage_->update(dt, selected && !OnWideScreens::isWide()); // there the list hides nothing of her
    // The HUD comes after the stage's update so that it reads this frame's camera, not the last
    // one's.
    fxHUD_->LowViewWarnVis(stage_->IsLookedUpAt());
    fxHUD_->update(dt, selected.has_value(), stage_->CamLRot());
}

bool MainPage::pageBack() {
    if (Lessons::isAt("main_armaChg")) return false;
    // This step overrides backType_ and leads to the tutorial page, with the header left as it is.
    if (Lessons::isAt("main_2ndBtl")) {
        if (auto* mask = Mask::Instance()) mask->forceHideAll();
        FramePageController::transTutorialPage();
        return true;
    }
    if (const auto header = ::Common::VexilHeader::Root::Instance()) header->IsVisible = true;
    switch (backType_) {
    case PageBackType::CharaList:
        orHome(FramePageController::transCharaListPage(true, ArmamentTop::BackPage::Party));
        return true;
    case PageBackType::Party: orHome(FramePageController::transPartyTopPage()); return true;
    default:
        // Home arrives here too, so it is kept out of the warning. An unknown value still leads
        // home and leaves nobody stuck.
        if (backType_ != PageBackType::Home) Diagnostics::Error::warn("invalid page back type");
        FramePageController::transHomePage(false);
        return true;
    }
}

// --- a newcomer's first gear

static std::array<bool, 4> wornKinds(const UserData::Chara& chara) {
    const auto pieces = ::Common::Gear::allPieces(chara);
    std::array<bool, 4> worn{};
    // Writes one flag per piece without checking the room, so allPieces must not give more than
    // four.
    std::ranges::transform(pieces, worn.begin(), [](const auto& piece) { return piece != nullptr; });
    return worn;
}

// What she has nothing of comes by itself: the strip's tabs stand in the order of her gear.
static void showKind(const std::array<bool, 4>& worn) {
    // With {true, false, true, false} the first gap is at 1, so tab 1 is tapped. If nothing is
    // missing, or no tab is found, nothing happens.
    const auto missing = std::ranges::find(worn, false);
    auto* tabs = ::Common::TutorialMask::Target::find<::Common::UI::TabButton::Root>().Comp();
    if (tabs && missing != worn.end()) tabs->tap(int(missing - worn.begin()));
}

engine::Routine MainPage::guide() {
    using ::Common::TutorialMask::Target;
    Mask* mask = Mask::Instance();
    if (!mask || !chara_) co_return;
    const auto pointAt = [mask](const char* name, const char* words) {
        return mask->showArrow(Target::find(name), std::string(words), true, Mask::Mode::OnlyArrow);
    };
    uiRoot_->showMenu(false); // before it can be used
    co_await mask->blockWaitSt(4)({});
    co_await mask->showHitokoe_OLD("cbase_004_01", "MAIN_KOE_100_20_1");
    uiRoot_->showMenu(true);
    co_await mask->blockWaitSt(0.5)({});
    uiRoot_->setPlateVis(false);
    // She may cancel the list, or a question about whose gear it is, and begin again.
    const auto isReady = [this] {
        return chara_->WepLong() && chara_->WepShort() && chara_->ArmEquip() && chara_->LegEquip();
    };
    // Goes round until all four pieces are on and the list is closed. Closing it early brings her
    // back to the first arrow.
    while (!isReady() || uiRoot_->SelCategory()) {
        // Skipped if the list is still open from the last round, as when a piece came off again
        // after all four were on.
        if (!uiRoot_->SelCategory()) co_await pointAt("btnArma", "MAIN_HANGER_SELECT_GEAR");
        const auto explain = [mask] { return mask->showArrow("MAIN_HANGER_SELECT_GEAR2").subscribe(); };
        engine::Subscription words = explain();
        bool hasWindow = false; // they would lie over it
        for (auto worn = wornKinds(*chara_); !isReady() && uiRoot_->SelCategory();) {
            co_await engine::nextFrame();
            const bool isOpen = Sub::UI::SimpleWindow::SimpleWindow::WindowCount() > 0;
            // exchange stores the new state and gives back the old, so this acts only in the frame
            // where a window opens or closes: the words go, or come anew.
            if (std::exchange(hasWindow, isOpen) != isOpen) {
                isOpen ? mask->forceHideAll() : void(words = explain());
            }
            const auto before = std::exchange(worn, wornKinds(*chara_));
            // Only the kinds are compared, so swapping one long weapon for another moves nothing.
            // From {true, false, false, false} to {true, true, false, false} is a change, and
            // showKind then opens tab 2.
            if (worn == before || isReady()) continue;
            co_await engine::timer(0.6).asUnit(); // she looks at what she has put on
            showKind(worn);
        }
        words.dispose();
        mask->forceHideAll();
        // The loop above also ends when she closes the list, and then there is no button to point
        // at.
        if (uiRoot_->SelCategory()) co_await pointAt("Submit", "MAIN_HANGER_SELECT_DECIDE");
        while (isReady() && uiRoot_->SelCategory()) co_await engine::nextFrame();
    }
    uiRoot_->showMenu(false); // it can't be used any more
    {
        const auto connecting = ::Common::showLoading(::Common::LoadingEffect::Type::Connecting);
        // Waits for both, so the mark stays at least a second: a step that takes 0.2 seconds shows
        // it for 1, one that takes 3 shows it for 3.
        co_await engine::whenAll(mask->advanceMainTutoStep(), engine::timer(1).asUnit());
        connecting->end();
    }
    co_await mask->showHitokoe_OLD("cbase_004_01", "MAIN_KOE_100_30_1");
    co_await mask->blockWaitSt(0.1)({});
    // pageBack refuses during the gear lesson, so the step has to be advanced before this.
    pageBack();
}

}
