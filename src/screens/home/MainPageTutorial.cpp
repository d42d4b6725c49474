// The first steps in the game, as far as they lead through home. A lesson ends at the button that leads on; who comes
// back before it is over begins it again.
#include "app/Game.h"
#include "app/RegularGarbageCollector.h"
#include "app/Suppression.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/widgets/EventSystem.h"
#include "gfx/textures/TexClusterForImage.h"
#include "screens/home/Curtain.h"
#include "screens/home/MainPage.h"
#include "screens/home/menu/Root.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "screens/tutorial/TutorialMask.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/TransitionFade.h"
#include "ui/pages/VexilHeader.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop {

using base::hashName;
using Common::Suppression;
using engine::Unit;
using Guide = Common::TutorialMask::Root;
using Mode = Guide::Mode;
using Next = Guide::Next;
using Step = MainPage::Step;
using Seen = Common::TutorialMask::Target;

// --- what lessons are made of

constexpr const char* StripSubmit = "Submit"; // the button of the strip

static Guide& guide() { return *Guide::Instance(); }

static Next hint(std::string chara, Guide::Texts keys) {
    return [=](Unit) { return guide().showHitokoe_OLD(chara, keys); };
}
// At the button of that name, or the one below it.
static Step arrow(const std::string& name, const std::string& key, bool flip = true, Mode mode = Mode::OnlyArrow) {
    return Step::defer([=] {
        const Seen button = Seen::find(name).get<::UI::UIButtonEx>();
        return guide().showArrow(button, key, flip, mode);
    });
}
static Next pause(double seconds, Step then) {
    return guide().blockWaitSt(seconds, [then] { return then; });
}
static Next pause(double seconds) { return guide().blockWaitSt(seconds); }

// Nothing can be pressed before there is an object of that name.
static Next untilThere(std::string name) {
    return [name](Unit) {
        return Step::defer([name] {
            const auto mark = Common::showLoading(Common::LoadingEffect::Type::Clear);
            return engine::untilTrue([name] { return Seen::find(name).GameObj() != nullptr; }).finally([mark] {
                mark->end();
            });
        });
    };
}

// What is pressed while a call waits for its answer would be lost.
static Step untilHeard() {
    return engine::untilTrue([] {
        const auto* events = engine::EventSystem::current();
        return !events || !events->isBlocked();
    });
}

// Words that stay until the player has done something.
static Step describe(std::string key, std::function<bool()> isDone) {
    return Step::defer([=] {
        const auto words = std::make_shared<engine::Single>();
        words->set(guide().showArrow(key).subscribe());
        return engine::untilTrue(isDone).doOnValue([](Unit) { guide().forceHideAll(); }).finally([words] {
            words->dispose();
        });
    });
}

Step MainPage::untilOperable() const {
    return Step::defer([stage = homeStageManager_] {
        const auto mark = Common::showLoading(Common::LoadingEffect::Type::Loading);
        return engine::untilTrue([stage] { return stage && stage->HomePlayer()->isAllowOperation(); }).finally([mark] {
            mark->end();
        });
    });
}

// What somebody says would lie over the closed curtain.
Step MainPage::untilStageIsSeen() const {
    return Step::defer([curtain = curtain_] {
        const auto mark = Common::showLoading(Common::LoadingEffect::Type::Clear);
        return engine::untilTrue([curtain] { return !curtain || !curtain->visible; }).finally([mark] { mark->end(); });
    });
}

Step MainPage::untilDressMenu() const {
    return engine::untilTrue([menu = menuRoot_] { return menu && menu->DressMenuVis(); });
}

// The arrow waits with the player while she loads.
Step MainPage::watchLoads(const Step& arrow) const {
    return Step::defer([arrow, stage = homeStageManager_] {
        const auto mark = std::make_shared<Common::LoadingMarkPtr>();
        const auto watch = std::make_shared<engine::Single>();
        watch->set(engine::everyUpdate().subscribe([mark, stage](Unit) {
            const bool isReady = !stage || stage->HomePlayer()->isAllowOperation();
            if (isReady) mark->reset();
            if (!isReady && !*mark) *mark = Common::showLoading(Common::LoadingEffect::Type::Clear);
        }));
        return arrow.finally([mark, watch] {
            watch->dispose();
            mark->reset();
        });
    });
}

// --- which one

MainPage::Lesson MainPage::dueLesson() { return Lessons::isLearning() ? Lesson::Main : dueWelcome(); }

// To a page that has just opened.
MainPage::Lesson MainPage::dueWelcome() {
    const auto isEnabled = [](Suppression::Mode mode) { return Suppression::Instance()->isEnable(mode); };
    const bool isLaboratoryNew = Lessons::hasLearned("labo_top_unlock") && !Lessons::hasLearned("labo_top_welcome") &&
                                 isEnabled(Suppression::Mode::Party) && isEnabled(Suppression::Mode::Laboratory);
    const bool isGachaNew = Lessons::hasLearned("gacha_ssn_unlock") && !Lessons::hasLearned("gacha_ssn_welcome1") &&
                            isEnabled(Suppression::Mode::Gacha);
    return isLaboratoryNew ? Lesson::LaboratoryWelcome : isGachaNew ? Lesson::GachaWelcome : Lesson::None;
}

void MainPage::beginLesson(Lesson lesson, bool isDressView) {
    playStage(isDressView);
    setupMenu({}, {});
    bgActive_ = true;
    Common::UniversalFader::TransitionFade::Instance().fadeIn(
        engine::whileAlive(*this, [this, isDressView] { menuRoot_->begin(!isDressView); }));
    if (Game::IsLowMemory() && Game::TexManager()) Game::TexManager()->unloadUnused();
    if (!Guide::Instance()) return;
    RegularGarbageCollector::unloadResources()
        .flatMap(pause(1))
        .flatMap([this](Unit) { return untilStageIsSeen(); })
        .flatMap([this, lesson](Unit) { return lessonOf(lesson); })
        .bindTo(*this)
        .subscribe();
}

Step MainPage::lessonOf(Lesson lesson) {
    if (lesson == Lesson::LaboratoryWelcome) return forcusMenuBtn4Tuto("btn_tm_party", "MAINTENANCE_ARW_30_1", true);
    if (lesson == Lesson::Main) return mainLesson();
    if (lesson == Lesson::None) return Step::empty();
    return hint("cbase_004_01", {"GACHA_SSN_UNLOCK_KOE_10_1"})({})
        .flatMap(pause(0.5, forcusMenuBtn4Tuto("btn_tm_gacha", "GACHA_SSN_UNLOCK_ARW_10_1", true)))
        .doOnValue([](Unit) { UserStatus::Instance()->tutorialData.finishFlag("gacha_ssn_welcome1"); });
}

Step MainPage::mainLesson() {
    const auto leadTo = [this](const char* chara, Guide::Texts words, const char* button, const char* key) {
        return hint(chara, words)({}).flatMap(pause(0.5, forcusMenuBtn4Tuto(button, key, false)));
    };
    if (Lessons::isAt("main_dressChg")) return dressLesson();
    if (Lessons::isAt("main_armaChg"))
        return pause(0.5, forcusMenuBtn4Tuto("btn_tm_party", "MAIN_GOTO_PARTY", false))({});
    if (Lessons::isAt("main_1stQuest"))
        return leadTo("cbase_006_01", {"MAIN_KOE_200_10_1", "MAIN_KOE_200_10_2"}, "btn_tm_story", "MAIN_GOTO_QUEST");
    if (Lessons::isAt("main_1stPresent")) return presentLesson();
    if (Lessons::isAt("main_1stCommu")) return scenarioLesson();
    if (Lessons::isAt("main_1stPartyEdit"))
        return leadTo("cbase_004_01", {"MAIN_KOE_400_10_1", "MAIN_KOE_400_10_2"}, "btn_tm_party",
                      "MAIN_GOTO_PARTY_EDIT");
    if (Lessons::isAt("main_3rdBtl"))
        return leadTo("cbase_006_01", {"MAIN_KOE_400_20_1"}, "btn_tm_story", "MAIN_GOTO_QUEST");
    if (Lessons::isAt("main_armamentEnhance") || Lessons::isAt("main_unitEnhance"))
        return leadTo("cbase_004_01", {"MAIN_KOE_500_10_1", "MAIN_KOE_500_10_2"}, "btn_tm_party",
                      "MAIN_GOTO_PARTY_STRENGTHEN");
    const Step gacha = forcusMenuBtn4Tuto("btn_tm_gacha", "MAIN_GOTO_GACHA", false);
    if (Lessons::isAt("main_viewGacha")) return gacha;
    if (!Lessons::isAt("main_gachaTicket")) return lessonOf(dueWelcome()); // this step belongs to another page
    return hint("cbase_006_04", {"MAIN_KOE_600_10_1", "MAIN_KOE_600_10_2"})({})
        .doOnValue([](Unit) { guide().advanceMainTutoStep().subscribe(); })
        .flatMap(pause(0.5))
        .flatMap([gacha](Unit) { return gacha; });
}

// --- the longer ones

static bool isAkoDressed() {
    const auto* ako = UserStatus::Instance()->characterList.find(hashName("cbase_005_01"));
    return ako && (*ako)->CostumeId() == hashName("chr1_005_01_001");
}

Step MainPage::dressLesson() {
    if (auto header = Common::VexilHeader::Root::Instance()) {
        header->IsVisible = false;
        header->IsVisible = true;
    }
    const auto await = [this](bool isAwaited) { return [this, isAwaited](Unit) { menuRoot_->isAwaited = isAwaited; }; };
    const auto submit = [](Unit) { // the lesson presses it, when the server knows
        if (auto* button = Seen::find<::UI::UIButtonEx>(StripSubmit).Comp()) {
            button->setTappedSE("");
            button->forcePress();
        }
    };
    return untilOperable()
        .flatMap(hint("cbase_004_01", {"MAIN_KOE_100_05_1"}))
        .flatMap(pause(0.5, watchLoads(arrow("toDressBtn", "MAIN_GOTO_DRESSER"))))
        .flatMap([this](Unit) { return untilDressMenu(); })
        .flatMap(pause(0.5, watchLoads(arrow("dressupButton", "MAIN_DRESSER_SELECT_DRESSCHANGE"))))
        .flatMap(pause(0.5, describe("MAIN_DRESSER_SELECT_DRESS", isAkoDressed)))
        .flatMap(pause(0.5))
        .flatMap([this](Unit) { return untilStageIsSeen(); })
        .flatMap(untilThere(StripSubmit))
        .flatMap([](Unit) { return untilHeard(); }) // the server is told how she looks now
        .flatMap(
            [](Unit) { return arrow(StripSubmit, "MAIN_DRESSER_SELECT_DRESS_DECIDE", true, Mode::BlockAndNotTellTgt); })
        .flatMap([this](Unit) {
            ::Sound::Player::playSE("button_positive"); // now, and not when the lesson presses it
            loadingIcon(true);
            return guide().advanceMainTutoStep();
        })
        .doOnValue([this, submit](Unit) {
            loadingIcon(false);
            submit({});
        })
        .doOnValue(await(true))
        .flatMap(pause(4.5))
        .flatMap(hint("cbase_004_01", {"MAIN_KOE_700_10_1"}))
        .doOnValue(await(false))
        .flatMap(pause(0.5, arrow("backButton", "MAIN_DRESSER_SELECT_BACK")))
        .doOnValue(await(true))
        .flatMap(pause(4))
        .doOnValue(await(false))
        .flatMap(pause(0.5, forcusMenuBtn4Tuto("btn_tm_party", "MAIN_GOTO_PARTY", false)));
}

static bool isSubmitReady() {
    const auto* button = Seen::find<::UI::UIButtonEx>(StripSubmit).Comp();
    return button && button->isInteractable();
}

Step MainPage::presentLesson() {
    return untilOperable()
        .flatMap(hint("cbase_004_01", {"MAIN_KOE_300_10_1"}))
        .flatMap(pause(0.5, arrow("toDressBtn", "MAIN_GOTO_PRESENT")))
        .flatMap([this](Unit) { return untilDressMenu(); })
        .flatMap(pause(0.5, arrow("presentButton", "MAIN_DRESSER_SELECT_PRESENT")))
        .flatMap(pause(0.5))
        .flatMap(untilThere(StripSubmit))
        .flatMap([](Unit) { return describe("MAIN_DRESSER_SELECT_PRESENTITEM", isSubmitReady); })
        .flatMap(pause(0.5, arrow(StripSubmit, "MAIN_DRESSER_SELECT_PRESENT_DECIDE", true, Mode::Block)))
        .flatMap(pause(0.5))
        .flatMap(untilThere("SubmitBtn")) // of the window that asks how many
        .flatMap([](Unit) { return arrow("SubmitBtn", "MAIN_DRESSER_SELECT_PRESENT_AMOUNT", true, Mode::Block); })
        .doOnValue([this](Unit) {
            menuRoot_->hideDressMenu();
            UserStatus::Instance()->tutorialData.advanceMainNext();
        })
        .flatMap(pause(5.5))
        .flatMap(hint("cbase_005_01", {"MAIN_KOE_700_20_1", "MAIN_KOE_700_20_2"}))
        .doOnValue([this](Unit) { menuRoot_->showDressMenu(); })
        .flatMap(pause(0.5, arrow("scenarioButton", "MAIN_ARW_700_20_1")));
}

Step MainPage::scenarioLesson() {
    menuRoot_->setScenaAlertInfo({StrId::cnv("cbase_005_01"), 1});
    return arrow("toScenarioBtn", "MAIN_GOTO_OPEN_SELECT_ACTRESS", false)
        .flatMap(pause(1))
        .flatMap(untilThere("charaEntry"))
        .flatMap([](Unit) { return arrow("charaEntry", "MAIN_GOTO_SCENARIO", true, Mode::Block); });
}

}
