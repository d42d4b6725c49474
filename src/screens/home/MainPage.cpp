#include "screens/home/MainPage.h"
#include "app/Game.h"
#include "app/RegularGarbageCollector.h"
#include "core/Diagnostics.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Home.h"
#include "platform/Native.h"
#include "screens/home/Curtain.h"
#include "screens/home/cameras/CamAutoFocusSim.h"
#include "screens/home/cameras/CameraCtrl.h"
#include "screens/home/display/CameraHUD.h"
#include "screens/home/menu/MenuBase.h"
#include "screens/home/menu/Root.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "screens/tutorial/TutorialMask.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/covers/TransitionFade.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/VexilHeader.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop {

using base::Hash, base::hashName;
using Common::UniversalFader::TransitionFade;
using engine::Unit;
using EventId = Scenario::ScenarioPlayerHome::EventId;
using Motion = Scenario::AvatarAnimCtrl::HomeCtrl::Motion;

COMPONENT(MainPage)

void MainPage::fields(engine::Fields& f) {
    f("mainScriptName_", mainScriptName_);
    f("layouterRoot_", layouterRoot_);
    f("comuRoot_", comuRoot_);
    f("homegameRoot_", homegameRoot_);
    f("menuRoot_", menuRoot_);
    f("camHud_", camHud_);
    f("camAutoFocus_", camAutoFocus_);
    f("curtain_", curtain_);
    f("loadingIcon_", loadingIcon_);
    f("iPrm_", iPrm_);
    f("sysBtnLstnr_", sysBtnLstnr_);
    f("collider_", collider_);
}
void MainPage::IntervalParam::fields(engine::Fields& f) {
    f("hiddenAfterDelay", hiddenAfterDelay);
    f("hiddenBeforeDelay", hiddenBeforeDelay);
    f("showAfterDelay", showAfterDelay);
    f("showBeforeDelay", showBeforeDelay);
}

// --- coming home

void MainPage::setup() {
    collider_->setActive(false);
    Common::UniversalFader::Tips::cacheClear();
    TransitionFade::cacheClear();
    homeStageManager_ = Scenario::Home::HomeStageManager::setup();
    const auto* param = OpenParam<MainPageOpenParam>();
    const bool isDressView = param && param->isDressView && !homeStageManager_->isForceReset();
    dressFirstCostume();
    if (auto header = Common::VexilHeader::Root::Instance()) header->IsVisible = true;

    if (const Lesson lesson = dueLesson(); lesson != Lesson::None) {
        beginLesson(lesson, isDressView);
    } else {
        engine::whenAll(RegularGarbageCollector::unloadResources(), WebApi::Caller::api_home_top())
            .bindTo(*this)
            .subscribe(
                [this, isDressView](const auto& answers) { showHome(std::get<1>(answers).Result(), isDressView); });
    }
    camHud_->setup(homeStageManager_->HomePlayer());
    camAutoFocus_->setup(homeStageManager_->HomePlayer());
}

// Until the player has learned to dress her, Ako wears what she came in.
void MainPage::dressFirstCostume() const {
    const auto user = UserStatus::Instance();
    const auto* ako = user->characterList.find(hashName("cbase_005_01"));
    if (ako && Lessons::isUntil("main_dressChg")) (*ako)->setCostume(hashName("chr1_005_10_001"));
}

void MainPage::playStage(bool isDressView) {
    homeStageManager_->play(mainScriptName_, layouterRoot_->object(), this, isDressView);
}

// The marks on the buttons count what the server tells, and what the player hasn't looked at.
struct Badges {
    std::unordered_map<int64_t, int> byCategory;
    explicit Badges(const MainPage::Info& info) {
        for (const auto badge : info.Badges()) byCategory[badge.Category()] = int(badge.Value());
    }
    int operator[](int64_t category) const {
        const auto found = byCategory.find(category);
        if (found != byCategory.end()) return found->second;
        Diagnostics::Error::warn("invalid badge category:" + std::to_string(category));
        return 0;
    }
};

static int newPartsOfParties() {
    const auto user = UserStatus::Instance();
    const auto isNew = [&](Hash id) { return user->newMarkData.isNew(id) ? 1 : 0; };
    int count = 0;
    for (auto& [id, chara] : user->characterList) count += isNew(id);
    const auto isNewPiece = [&](const auto& entry) { return isNew(entry.second->Id()) > 0; };
    count += int(user->weaponList.findAll(isNewPiece).size() + user->equipmentList.findAll(isNewPiece).size());
    for (const auto& card : user->memocaList) count += isNew(card.id);
    return count;
}

static int newItems() {
    const auto user = UserStatus::Instance();
    int count = 0;
    for (const auto& item : user->itemList) {
        const auto* line = CatalogTableAccessor::lineOf(item.id);
        if (line && line->category != CatalogTableAccessor::Category::Cube && user->newMarkData.isNew(item.id)) ++count;
    }
    return count;
}

Menu::Counts MainPage::countNews(const Info& info) const {
    const Badges badges(info);
    return {.story = badges[43],
            .multi = badges[44],
            .party = newPartsOfParties(),
            .gacha = badges[70],
            .item = newItems(),
            .inbox = badges[11],
            .friends = badges[12] << 16 | badges[14],
            .mission = badges[13],
            .help = badges[15],
            .invite = badges[60],
            .bingo = badges[16]};
}

void MainPage::setupMenu(const Info& info, const Menu::Counts& counts) {
    Menu::Root::SetupInfo menu{
        .parent = this, .texMngr = Game::TexManager(), .homeManager = homeStageManager_.get(), .counts = counts};
    if (info) {
        menu.bannerList = info.Banners();
        menu.isRejoinRobby = info.HasRejoinableLobby();
        menu.fesData = info.Festa();
    }
    menuRoot_->setup(menu);
}

static Menu::TopHeader::Root::ScenaAlertInfo unreadOf(const MainPage::Info& info) {
    const auto unread = info.UnreadScenarios();
    if (unread.empty()) return {};
    const Hash actress = StrId::cnv((*unread.begin()).ActressId());
    Hash her;
    for (auto& [id, chara] : UserStatus::Instance()->characterList)
        if (!her.value && chara->ActressId() == actress) her = id;
    return {her, int(unread.size())};
}

static engine::Routine told(engine::Routine windows, engine::Observer<Unit> observer) {
    co_await std::move(windows);
    observer.complete();
}

// The fade calls back at once where nothing covers the screen: the menu has to be ready before.
void MainPage::showHome(const Info& info, bool isDressView) {
    const auto user = UserStatus::Instance();
    homeInfo_ = info;
    user->festa.update(info.Festa());
    playStage(isDressView);
    if (info.EventAnnounce()) user->setEventAnnouce(info.EventAnnounce());
    const Menu::Counts counts = countNews(info); // what comes with the answer isn't counted yet
    user->updateUserParams(info.Inventory(), info.Resource(), {});
    setupMenu(info, counts);
    menuRoot_->setScenaAlertInfo(unreadOf(info));
    user->setBingoOpen(bool(info.BingoInfo()));
    menuRoot_->setBingoVisible(bool(info.BingoInfo()));
    bgActive_ = true;
    TransitionFade::Instance().fadeIn([self = engine::Ref<MainPage>(this), isDressView] {
        if (!self) return;
        const auto windows = Step::fromRoutine([self](engine::Observer<Unit> observer, engine::CancelFlag) {
            return told(self->windowStream(), observer);
        });
        const auto begin = [self, isDressView] { // also when one of them has failed
            self->collider_->setActive(false);
            self->menuRoot_->begin(!isDressView);
        };
        engine::track<Unit>(
            self->windowStrm_, windows.bindTo(*self), {}, [begin](std::exception_ptr) { begin(); }, begin);
    });
}

std::optional<std::vector<Hash>> MainPage::UnreadScenarioActress() const {
    if (!homeInfo_) return std::nullopt;
    std::vector<Hash> actresses;
    for (const auto unread : homeInfo_.UnreadScenarios()) actresses.push_back(StrId::cnv(unread.ActressId()));
    return actresses;
}

void MainPage::destroyed() {
    windowStrm_ = nullptr;
    tutorialWin_ = nullptr;
    if (homeStageManager_) homeStageManager_->stop();
    dViewChangeHandle_ = nullptr;
    loadIconDispose_ = nullptr;
}

// --- frames

void MainPage::eachUpdate() {
    if (!bgActive_ || FramePageController::IsTrans()) return;
    loadingIcon_->update();
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    auto* player = homeStageManager_ ? homeStageManager_->HomePlayer() : nullptr;
    if (player) player->touch();
    menuRoot_->update(dt);
    camHud_->forceHide = menuRoot_->IsHideMode();
    camHud_->forceStop = camAutoFocus_->forceStop = curtain_->visible;
    const auto* stage = player ? player->TheaterStage() : nullptr;
    if (auto* camera = dynamic_cast<CameraCtrl::Base*>(stage ? stage->cameraCtrl() : nullptr))
        camera->updateCameraHUD(dt, *camHud_);
    camAutoFocus_->update(dt);
    if (menuRoot_->TopMenuVis() && sysBtnLstnr_ && sysBtnLstnr_->IsEscapeKeyTapped(false)) Native::applicationQuit();
}

void MainPage::curtainCtrl(bool open) { curtain_->visible = !open; }

void MainPage::loadingIcon(bool show) {
    if (show)
        loadIconDispose_ = loadingIcon_->show();
    else
        loadIconDispose_ = nullptr;
}

MainPage::Step MainPage::forcusMenuBtn4Tuto(const std::string& btnName, const std::string& msgId, bool isBlock) {
    using namespace Common::TutorialMask;
    return Step::defer([=] {
        const auto button = Common::TutorialMask::Target::find<Menu::Button>(btnName);
        auto* flip = button.Comp() ? button.Comp()->getInChildren<::UI::UIFlipButton>() : nullptr;
        return Common::TutorialMask::Root::Instance()->showArrow(flip, msgId, true,
                                                                 isBlock ? Arrow::Mode::Block : Arrow::Mode::OnlyArrow);
    });
}

// --- the dress view

MainPage::Step MainPage::frameIOStrm(bool isIn) {
    return Step::defer([this, isIn] {
        homeStageManager_->HomePlayer()->transFocusAvatarMotion(isIn ? Motion::FrameIn : Motion::FrameOut);
        return engine::timer(isIn ? iPrm_.showBeforeDelay : iPrm_.hiddenAfterDelay).flatMap([this, isIn](int64_t) {
            curtain_->visible = !isIn;
            return engine::timer(isIn ? iPrm_.showAfterDelay : iPrm_.hiddenBeforeDelay).asUnit();
        });
    });
}

// `change` acts while nothing can be seen.
static MainPage::Step behindCurtain(const MainPage::Step& out, const MainPage::Step& in,
                                    engine::Ref<Scenario::ScenarioPlayerHome> player,
                                    void (Scenario::ScenarioPlayerHome::*change)()) {
    player->setScriptEventEnabled(false);
    return out
        .flatMap([=](Unit) {
            (player.get()->*change)();
            return in;
        })
        .doOnValue([player](Unit) { player->setScriptEventEnabled(true); });
}

void MainPage::onOpenDressView(Done onChanged) {
    auto* player = homeStageManager_->HomePlayer();
    const Step change =
        behindCurtain(frameIOStrm(false), frameIOStrm(true), player, &Scenario::ScenarioPlayerHome::openDresserView);
    engine::track<Unit>(dViewChangeHandle_, change.bindTo(*this), {}, {}, [player, onChanged] {
        player->setEvent(EventId::Focus2);
        onChanged();
    });
}

void MainPage::onCloseDressView(Done onChanged) {
    const Step change = behindCurtain(frameIOStrm(false), frameIOStrm(true), homeStageManager_->HomePlayer(),
                                      &Scenario::ScenarioPlayerHome::closeDresserView);
    engine::track<Unit>(dViewChangeHandle_, change.bindTo(*this), {}, {}, onChanged);
}

// A change that is over soon shows no icon.
void MainPage::onChangeCosBegin() {
    curtain_->visible = true;
    const auto icon = std::make_shared<engine::Single>();
    const engine::Subscription soon =
        engine::timer(0.4).bindTo(*this).subscribe([this, icon](int64_t) { icon->set(loadingIcon_->show()); });
    loadIconDispose_ = engine::Subscription::onDispose([soon, icon] {
        soon.dispose();
        icon->dispose();
    });
}

void MainPage::onChangeCosEnd() {
    curtain_->visible = false;
    loadIconDispose_ = nullptr;
}

}
