#include "screens/home/menu/Root.h"
#include "app/Configs.h"
#include "app/Suppression.h"
#include "core/StrId.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/records/Matching.h"
#include "net/webapi/records/Server.h"
#include "screens/catalog/strip/BtmCatHolder.h"
#include "screens/home/MainPage.h"
#include "screens/home/analyze/AnalyzeWindow.h"
#include "screens/home/bingo/BingoWin.h"
#include "screens/home/menu/DressHeader.h"
#include "screens/home/menu/DressMenu.h"
#include "screens/home/menu/TopMenu.h"
#include "screens/home/profile/CfgMenu.h"
#include "screens/home/scene/HomePlayers.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "screens/missions/MissionWin.h"
#include "screens/party/PartyEditManager.h"
#include "screens/quest/JoinStatus.h"
#include "screens/room/RoomMainPage.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/HideUIButton.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::Menu {

COMPONENT(Root)

using base::Hash;
using Common::Suppression;
using HideUI = Common::HideUIButton::Body::OpeningState;

void Root::fields(engine::Fields& f) {
    f("btnPrefab_", btnPrefab_);
    f("topMenu_", topMenu_);
    f("dressMenu_", dressMenu_);
    f("catSelecter_", catSelecter_);
    f("topHeader_", topHeader_);
    f("dressHeader_", dressHeader_);
    f("hideBtn_", hideBtn_);
}

static void playSound(const char* sound) { ::Sound::Player::playSE(sound); }

// --- what is behind the menu

Scenario::ScenarioPlayerHome* Root::player() const { return homeManager_ ? homeManager_->HomePlayer() : nullptr; }

Root::CharaPtr Root::focused() const {
    const auto* chara = player() ? UserStatus::Instance()->characterList.find(player()->getFocusCbaseId()) : nullptr;
    return chara ? *chara : nullptr;
}

bool Root::isAllowed() const {
    const bool isAllowed = player() && player()->isAllowOperation();
    if (!isAllowed) playSound("button_negative");
    return isAllowed;
}

void Root::stopScenes() {
    if (!homeManager_) return;
    homeManager_->ScenarioPlayer()->stopAndRequestClear(false);
    homeManager_->HomeGamePlayer()->stopAndRequestClear(false);
}

// --- set-up

void Root::setup(const SetupInfo& info) {
    info_ = info;
    Parent = info.parent;
    homeManager_ = info.homeManager;
    setupTopMenu();
    dressMenu_->setup(this, {.end = [this] { endDressView(); },
                             .present = [this] { present(); },
                             .costume = [this] { costume(); },
                             .scenario = [this] { scenario(); },
                             .chara = [this] { character(); }});
    catSelecter_->setup(info.texMngr);
    strip().setBGMode(Common::UI::BtmCatHolder::Root::BGMode::Home);
    setupTopHeader();
    dressHeader_->setup(info.texMngr);
    setAnalyzeAlert();
    if (!hideBtn_) return;
    if (!Lessons::isLearning()) {
        hideBtn_->setup([](HideUI) {});
        hideBtn_->setOpState(HideUI::Opened, true);
    } else {
        engine::destroy(hideBtn_->object());
        hideBtn_ = nullptr;
    }
}

void Root::setupTopMenu() {
    const Counts& n = info_.counts;
    const auto leave = [this](bool isLeaving) {
        if (isLeaving) wantTopMenu(false);
    };
    const auto go = [leave](auto trans) {
        return [leave, trans] {
            playSound("button_confirm");
            leave(trans());
        };
    };
    const auto open = [this](void (Root::*act)()) {
        return [this, act] {
            playSound("button_confirm");
            (this->*act)();
        };
    };
    topMenu_->setup(this, btnPrefab_,
                    {{{go([] { return FramePageController::transQuestPage(false, false); }), n.story},
                      {open(&Root::onTappedMulti), n.multi},
                      {go([] { return FramePageController::transPartyTopPage(); }), n.party},
                      {open(&Root::onTappedAnalyze), n.analyze},
                      {go([] { return FramePageController::transGachaPage({}, false); }), n.gacha},
                      {open(&Root::onTappedMenu), n.config + n.help + n.friends + n.inbox + n.item}}});
    topMenu_->setBtnStatChngCb(TopMenu::Analyze, [this] { setAnalyzeAlert(); });
}

void Root::setupTopHeader() {
    std::vector<Hash> unread;
    if (Lessons::isAt("main_1stCommu"))
        unread = {StrId::cnv("actress_005_001")};
    else if (player())
        unread = player()->UnreadScenarioActress().value_or(std::vector<Hash>());
    const auto openMissions = [this](TopHeader::Refresh refresh) {
        Common::MissionWin::Body::show(info_.texMngr,
                                       [self = engine::Ref<Root>(this), refresh](Common::MissionWin::Body* window) {
                                           refresh(window->TotalAmount());
                                           if (!self) return;
                                           self->info_.counts.mission = window->TotalAmount();
                                           self->setAnalyzeAlert();
                                       });
    };
    const auto openBingo = [this](TopHeader::Refresh refresh) {
        BingoWin::Body::create(info_.texMngr, [self = engine::Ref<Root>(this), refresh](auto*, bool isBingoClose) {
            refresh(0);
            if (!self) return;
            self->setAnalyzeAlert();
            self->setBingoVisible(!isBingoClose);
            UserStatus::Instance()->setBingoOpen(!isBingoClose);
        });
    };
    topHeader_->setup({.texMngr = info_.texMngr,
                       .onDressBtn = [this] { openDressView(); },
                       .inviteNum = info_.counts.invite,
                       .onInviteBtn = BattleRoom::enter,
                       .missionNum = info_.counts.mission,
                       .onMissionBtn = openMissions,
                       .bingoNum = info_.counts.bingo,
                       .onBingoBtn = openBingo,
                       .bannerList = info_.bannerList,
                       .onBannerChange =
                           [this](Hash banner) {
                               if (player()) player()->changeBanner(banner);
                           },
                       .unreadScenarioActress = std::move(unread),
                       .festaData = info_.fesData});
}

void Root::destroyed() { cosChangeHandle_ = nullptr; }

// --- frames

void Root::begin(bool isTopView) {
    wantTopMenu(isTopView);
    wantDressMenu(!isTopView);
    dressHeader_->begin(isTopView, player() ? player()->getFocusCbaseId() : Hash());
}

void Root::update(float dt) {
    if (hideBtn_) {
        hideBtn_->setVisible(dressMenu_->vis1, false);
        hideBtn_->update(dt);
    }
    const bool isOpened = !hideBtn_ || hideBtn_->CurOpState() == HideUI::Opened;
    topMenu_->vis2 = !isAwaited;
    topMenu_->update(dt);
    dressMenu_->vis2 = isOpened && !isAwaited;
    dressMenu_->update(dt);
    catSelecter_->update();
    const auto* scene = homeManager_ ? homeManager_->ScenarioPlayer() : nullptr;
    topHeader_->update(dt, TopMenuVis() && !(scene && scene->isUIVisibled()));
    dressHeader_->update(dt, !isOpened);
}

bool Root::TopMenuVis() const { return topMenu_->Visible(); }
bool Root::DressMenuVis() const { return dressMenu_->Visible(); }
bool Root::IsHideMode() const { return hideBtn_ && hideBtn_->Visible() && hideBtn_->CurOpState() == HideUI::Closed; }
void Root::wantTopMenu(bool isWanted) { topMenu_->vis1 = isWanted; }
void Root::wantDressMenu(bool isWanted) { dressMenu_->vis1 = isWanted; }

// --- the top menu

void Root::onTappedMulti() {
    const auto openQuests = [self = engine::Ref<Root>(this)] {
        if (FramePageController::transQuestPage(true, false) && self) self->wantTopMenu(false);
    };
    if (!info_.isRejoinRobby) return openQuests();
    WebApi::Caller::api_matching_inquiry_rejoinable_lobby().bindTo(*this).subscribe(
        Common::connecting([this, openQuests](const WebApi::Decoder::Api::Matching::InquiryRejoinableLobby& answer) {
            answer.Result().State() == 0 ? rejoinRobby() : openQuests();
        }));
}

void Root::rejoinRobby() {
    using Answer = WebApi::Decoder::Api::Matching::RejoinLobby;
    using Status = QuestTop::ReJoinStatus;
    Sub::UI::SimpleWindow::SimpleDialog::onYes(*this, {Configs::getMessageStr("SYSTEM_MSG_ROOM_REJOIN")}, [this] {
        WebApi::Caller::api_matching_rejoin_lobby(
            {{"party_number", PartyTop::PartyEditManager::Instance()->showingNormalPartyIdx}})
            .bindTo(*this)
            .subscribe(Common::connecting([](const Answer& answer) {
                const auto result = answer.Result();
                if (!Status::isSucress(result.State())) return Status::openErrorWin(result.State());
                BattleRoom::enter(result.Lobby());
            }));
    });
}

void Root::onTappedAnalyze() {
    if (Suppression::Instance()->isEnable(Suppression::Mode::Analyze))
        return AnalyzeWin::AnalyzeWindow::create(
            info_.texMngr, engine::whileAlive(*this, [this](auto*) { setAnalyzeAlert(); }), false);
    const auto* record = Suppression::Instance()->getParam(Suppression::Mode::Analyze);
    const std::string told = record ? record->Message().value_or("") : "";
    Common::Toast::Root::show(Common::Toast::Mode::Normal,
                              told.empty() ? Configs::getMessageStr("SYSTEM_MSG_SPR_ANA") : told, false);
}

void Root::onTappedMenu() {
    const engine::Ref<Root> self(this);
    const Counts& n = info_.counts;
    CfgMenu::Body::create(
        Parent, info_.texMngr,
        [self](int inbox, int friends) {
            if (!self) return;
            self->info_.counts.inbox = inbox;
            self->info_.counts.friends = friends;
            self->setAnalyzeAlert();
        },
        [self](int amount, int missions) {
            if (!self) return;
            self->topMenu_->setBtnAlert(TopMenu::MenuBtn, amount);
            self->info_.counts.mission = missions;
            self->topHeader_->setMissionNum(missions);
        },
        {.item = n.item, .inbox = n.inbox, .friends = n.friends, .mission = n.mission, .help = n.help});
}

// Cubes that could be analysed now.
void Root::setAnalyzeAlert() {
    const auto user = UserStatus::Instance();
    int cubes = 0;
    if (user->analyzeSlots.CanAnalyze())
        for (const auto& item : user->itemList) {
            if (CatalogTableAccessor::categoryOf(item.id) == CatalogTableAccessor::Category::Cube)
                cubes += int(item.amount);
        }
    topMenu_->setBtnAlert(TopMenu::Analyze, cubes);
}

void Root::openDressView() {
    if (!isAllowed()) return;
    playSound("button_confirm");
    stopScenes();
    wantTopMenu(false);
    Parent->onOpenDressView([this] {
        wantDressMenu(true);
        dressHeader_->show(player()->getFocusCbaseId());
    });
}

}
