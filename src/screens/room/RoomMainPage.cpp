#include "screens/room/RoomMainPage.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "app/Suppression.h"
#include "battle/Battle.h"
#include "battle/BattleResult.h"
#include "battle/BattleStartSetting.h"
#include "battle/EndBattleData.h"
#include "battle/sync/RoomNotices.h"
#include "battle/sync/SyncStatusContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/records/Matching.h"
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "screens/catalog/detail/CharaDetailWin.h"
#include "screens/home/analyze/AnalyzeButton.h"
#include "screens/room/RoomChat.h"
#include "screens/shop/GachaPtWin.h"
#include "screens/shop/RewardWin.h"
#include "sound/Player.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/TransitionFade.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/VexilHeader.h"
#include "ui/pages/WayBack.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/TimeG.h"
#include "ui/windows/Toast.h"
#include "user/Unit.h"
#include "user/User.h"
#include "user/UserStatus.h"

namespace Pages::Frame::BattleRoom {

COMPONENT(SubmitBtn)
COMPONENT(MainPage)

using base::Hash;
using engine::Unit;
using Sub::UI::SimpleWindow::SimpleDialog;
using namespace WebApi::Decoder::Api::Matching;

// --- the button

void SubmitBtn::fields(engine::Fields& f) {
    f("body_", body_);
    f("collider_", collider_);
    f("readyVisObj_", readyVisObj_);
    f("notReadyVisObj_", notReadyVisObj_);
}

void SubmitBtn::setup(std::function<void(bool isReady)> onTapped, std::function<void()> onDisTapped,
                      BattleRoomController& ctrl) {
    ctrl_ = &ctrl;
    body_->onClick.add([this, onTapped] {
        if (!takeTap()) return;
        ::Sound::Player::playSE(ctrl_->IsReady() ? "button_negative" : "button_positive");
        onTapped(ctrl_->IsReady());
    });
    body_->OnClickDisabled.add([this, onDisTapped] {
        if (!takeTap()) return;
        ::Sound::Player::playSE("button_negative");
        onDisTapped();
    });
    setEnabled(true);
    refreshVis();
}

void SubmitBtn::setAlone(bool isAlone) {
    notReadyVisObj_->get<::UI::UITextEx>()->setText(
        Configs::getMessageStr(isAlone ? "P_QUESTTOP_MSG_MULTI_ROOM_READY_ALONE" : "P_QUESTTOP_MSG_MULTI_ROOM_READY"));
}

bool SubmitBtn::takeTap() {
    if (waitSec_ > 0) return false;
    waitSec_ = WAIT_SEC;
    return true;
}

void SubmitBtn::update(bool battleReady) {
    if (waitSec_ > 0) waitSec_ -= engine::Time::delta();
    body_->setInteractable(battleReady);
    refreshVis();
}

void SubmitBtn::refreshVis() {
    const bool isReady = ctrl_ && ctrl_->IsReady();
    readyVisObj_->setActive(isReady);
    notReadyVisObj_->setActive(!isReady);
}

// --- the ways to the page

std::shared_ptr<MainPageOpenParam> MainPageOpenParam::of(const Lobby& lobby) {
    auto param = std::make_shared<MainPageOpenParam>();
    param->questType = QuestTop::QuestType::getFromIndex(lobby.QuestType());
    param->sectionId = StrId::cnv(lobby.SectionId());
    param->lobbyInfo = lobby;
    return param;
}

std::shared_ptr<MainPageOpenParam> MainPageOpenParam::afterBattle() {
    const auto ctrl = Singleton<BattleRoomController>::Instance();
    auto param = std::make_shared<MainPageOpenParam>();
    param->questType = ctrl->Quest();
    param->sectionId = ctrl->SectionId();
    param->isViewReward = param->isAlreadyJoined = true;
    return param;
}

void enter(const WebApi::Decoder::CommonLobbyType& lobby) {
    using Controller = FramePageController;
    Controller::manualTrans(PageType::BattleRoom_MainPage, {Controller::Mode::Multi}, Controller::Trans::None,
                            MainPageOpenParam::of(lobby), {"SYSTEM_MSG_SPR_QUE_MLT"});
}

// --- the page

BattleRoomController& MainPage::ctrl() { return *Singleton<BattleRoomController>::Instance(); }

void MainPage::fields(engine::Fields& f) {
    f("areaHolder_", areaHolder_);
    f("changeConditionBtn_", changeConditionBtn_);
    f("changeQuestBtn_", changeQuestBtn_);
    f("list_", list_);
    f("roomName_", roomName_);
    f("stageName_", stageName_);
    f("roomComment_", roomComment_);
    f("roomOutButton_", roomOutButton_);
    f("submitBtn_", submitBtn_);
    f("chat_", chat_);
    f("analyzeBtn_", analyzeBtn_);
    f("roomMemberButton_", roomMemberButton_);
    f("cuttingButton_", cuttingButton_);
}

void MainPage::setup() {
    if (auto header = Common::VexilHeader::Root::Instance()) header->setTitle("");
    stageName_->setText("");
    roomComment_->setText("");
    if (auto* foreground = Foreground::Instance()) foreground->UniversalFader()->play(0, 0.25f, nullptr, true, true);
    Common::UniversalFader::TransitionFade::openUnivFade();
    const auto* param = OpenParam<MainPageOpenParam>();
    const std::shared_ptr<MainPageOpenParam> before = param ? nullptr : MainPageOpenParam::afterBattle();
    if (!param) param = before.get();
    hasRewards_ = param->isViewReward;
    if (!param->questType) return onDisconnect(DisconnectType::Error, true);

    ctrl().setup(param->questType, param->sectionId, param->lobbyInfo ? &*param->lobbyInfo : nullptr,
                 engine::whileAlive(*this, [this] { onDisconnect(DisconnectType::Error, true); }));
    if (param->roomSetting) ctrl().setRoomSetting(*param->roomSetting);
    playMusic();
    setupButtons();
    if (canStay(*param)) setupRoom(*param);
}

void MainPage::playMusic() const {
    const QuestType& type = *ctrl().Quest();
    const Hash chapter = type.SecTbl()->getChapterId(ctrl().SectionId());
    const std::string music = type.ChapTbl()->getBgm(chapter);
    ::Sound::Player::playBGM(music.empty() ? "bgm_quest_page" : music);
}

bool MainPage::canStay(const MainPageOpenParam& param) {
    const auto* room = WebSocketServer::Instance();
    if (!room || !Synchronizer2::Instance() || (param.isAlreadyJoined && !room->IsInRoom()))
        return onDisconnect(DisconnectType::Error, true), false;
    if (Common::TimeG::ExpireChecker::isExpire(ctrl().ExpireAt())) {
        ctrl().leaveRoom().bindTo(*this).subscribe([this](const Unit&) {
            Common::TimeG::ExpireChecker::openEndedDiag(
                engine::whileAlive(*this, [this] { onDisconnect(DisconnectType::Error, false); }));
        });
        return false;
    }
    if (room->IsRequestRoomMaintaince() || !Common::Suppression::Instance()->isEnable(Common::Suppression::Mode::Multi))
        return onDisconnect(DisconnectType::Maintaince, true), false;
    return true;
}

void MainPage::setupRoom(const MainPageOpenParam& param) {
    Synchronizer2& players = *Synchronizer2::Instance();
    const QuestType& type = *ctrl().Quest();
    const std::string section = type.SecTbl()->getKeyFromHash(ctrl().SectionId()).value_or("");
    const bool isHost = ctrl().IsRoomHost();
    if (isHost) players.initRoomSetting(type.Index(), section);
    callApiUpdateLobbyInfo_.stream().debounce(0.2).delay(1).bindTo(*this).subscribe(
        [this](const Unit&) { refreshLobby(); });
    WebSocketServer::Instance()->setCallbackUpdateMemberUI([this] { resetRoomMember(); });
    players.setRecieveCallbackPlayerSetting([this] { updateMemberListHolder(); });
    players.registRecieveRoomInfoCallback([this, isHost] {
        if (!isHost) callApiUpdateLobbyInfo_.next({});
    });

    areaHolder_->setup(Game::TexManager(), [this](Members::WeakAttr weakAttr) { list_->tgtWeakAttr = weakAttr; });
    refreshLobbyInfoUI(ctrl().Comment());
    refreshStageUI(type, section);
    roomName_->setText(ctrl().Room());
    list_->setup(Game::TexManager(),
                 {.onTapped = [this](const Members::Info& info) { userSelect(info); },
                  .onChangeChara = [this] { changeChara(); },
                  .onDetailChara =
                      [this](const Members::Info& info) {
                          Common::DetailWin::Chara::Body::create(FramePageController::WindowRoot(),
                                                                 info->unit->Character(),
                                                                 announcing(SyncStatus::CharaDetail), info->isSelf);
                      },
                  .onDetailArma =
                      [this](const std::shared_ptr<UserData::Arma>& piece) {
                          Common::DetailWin::Armament::Body::create(FramePageController::WindowRoot(), piece,
                                                                    announcing(SyncStatus::CharaDetail));
                      }});
    list_->setTapEnabled(!ctrl().IsReady());
    submitBtn_->setup([this](bool isReady) { tapReady(isReady); },
                      [this] {
                          wantsReady_ = !firstChecked_ && !ctrl().IsRoomHost();
                          Common::Toast::tell(firstChecked_ ? "TOAST_MSG_BATTLE_ROOM_BATTLE"
                                                            : "TOAST_MSG_BATTLE_READY_EVALUATE");
                      },
                      ctrl());
    chat_->setup(ctrl());
    ctrl().joinRoom(engine::whileAlive(*this, [this] { joined(); }));
    showRewards().subscribe();
    if (param.isAlreadyJoined) {
        players.requestUpdatePlayerSetting();
        updateMemberListHolder();
    }
}

void MainPage::setupButtons() {
    const bool isHost = ctrl().IsRoomHost();
    changeConditionBtn_->object()->setActive(isHost);
    changeQuestBtn_->object()->setActive(isHost);
    changeConditionBtn_->onClick.add([this] { changeCondition(); });
    changeQuestBtn_->onClick.add([this] { changeQuest(); });
    roomMemberButton_->onClick.add([] { ctrl().getRoomMembers(); });
    cuttingButton_->onClick.add([] { ctrl().disconnect(); });
    roomOutButton_->onClick.add([this] { leave(); });
    submitBtn_->setAlone(isHost);
    roomOutButton_->setLabel(Configs::getMessageStr(isHost ? "P_QUESTTOP_MSG_MULTI_ROOM_DISSOLUTION_BTN_LBL"
                                                           : "P_QUESTTOP_MSG_MULTI_ROOM_LEAVING_BTN_LBL"));
    analyzeBtn_->holdsLesson = true; // others wait for her
    analyzeBtn_->setOnWindowOpen([] { ctrl().requestSyncMainStatus(SyncStatus::Analyze); });
    analyzeBtn_->setOnWindowClose(engine::whileAlive(*this, [this] {
        if (!isJoined_) return;
        ctrl().requestSyncMainStatus(SyncStatus::NotReady);
        evaluateBattleReady();
    }));
}

void MainPage::joined() {
    isJoined_ = true;
    setBtnInteractable(true);
    ctrl().requestSyncMainStatus(SyncStatus::NotReady);
    Synchronizer2::Instance()->requestUpdatePlayerSetting();
    if (ctrl().IsRoomHost())
        WebApi::Caller::api_matching_accept_lobby({{"lobby_id", ctrl().LobbyId()}}, [](const AcceptLobby&) {});
    resetRoomMember();
}

// Once, of the battle that she comes from.
engine::Stream<Unit> MainPage::showRewards() {
    const auto& result = UserStatus::Instance()->btlResult;
    if (!std::exchange(hasRewards_, false) || !result || !result->endBattle ||
        result->endBattle->clearRewardList.empty())
        return engine::Stream<Unit>::value({});
    const auto show = [rewards = result->endBattle->clearRewardList](std::function<void()> onClose) {
        Common::RewardWin::Body::createForStageClear(Game::TexManager(), rewards, std::move(onClose));
    };
    const auto showPoints = [](std::function<void()> onClose) {
        Singleton<Common::GachaPtWin::Manager>::Instance()->tryOpenWindow([onClose](bool) { onClose(); });
    };
    return Common::RewardWin::withoutTapsBefore(RxEx::makeFromCB(show)).then([showPoints] {
        return RxEx::makeFromCB(showPoints);
    });
}

void MainPage::destroyed() {
    if (auto* room = WebSocketServer::Instance()) room->setCallbackUpdateMemberUI(nullptr);
    if (auto* players = Synchronizer2::Instance()) {
        players->setRecieveCallbackPlayerSetting(nullptr);
        players->registRecieveRoomInfoCallback(nullptr);
    }
    PageBase::destroyed();
}

// --- what it shows of the lobby and the stage

void MainPage::refreshLobby() {
    WebApi::Caller::api_matching_describe_lobby({{"lobby_id", ctrl().LobbyId()}})
        .bindTo(*this)
        .subscribe([this](const DescribeLobby& answer) {
            const auto lobby = answer.Result().Lobby();
            if (!lobby) return;
            refreshLobbyInfoUI(lobby.Comment().value_or(""));
            ctrl().changeExpireAt(lobby.SectionExpireAt());
        });
}

void MainPage::refreshLobbyInfoUI(const std::string& comment) {
    roomComment_->setText(comment);
    ctrl().changeComment(comment);
}

void MainPage::refreshStageUI(const QuestType& questType, const std::string& sectionKey) {
    using namespace QuestTop::SubPages::StoryBriefing;
    stageName_->setText(Configs::getMessageStr(questType.SecTbl()->getName(sectionKey)));
    const std::string quest = questType.LvTbl()->getQuestId(questType.SecTbl()->getNormal(sectionKey));
    areaHolder_->removeAll();
    for (int area = 0; area < questType.StgTbl()->getAreaNum(quest); area++)
        areaHolder_->pushFront(std::make_shared<AreaHolder::ElemInfo>(
            AreaHolder::ElemInfo::Param{.questType = &questType,
                                        .playStatus = QuestTop::SubPages::StoryBriefing::OpenParam::PlayStatus::Played,
                                        .areaNo = area,
                                        .stageId = base::hashName(quest)}));
    areaHolder_->resetViewPos(1);
    areaHolder_->firstSelect();
}

void MainPage::setBtnInteractable(bool active) {
    analyzeBtn_->setInteractable(active);
    changeConditionBtn_->setInteractable(active);
    changeQuestBtn_->setInteractable(active);
    list_->setTapEnabled(active);
    roomOutButton_->setInteractable(active);
}

// --- each frame

void MainPage::eachUpdate() {
    if (!isJoined_) {
        if (isDisconnected_) return;
        ctrl().update();
        setBtnInteractable(false);
        submitBtn_->update(false);
        return;
    }
    const Synchronizer2& players = *Synchronizer2::Instance();
    const int ownSlot = Synchronizer2::BattlePlayerSlotNum(); // none when the room has just broken
    if (!firstChecked_ && ownSlot >= 1 && players.RoomPlayerSettings().at(size_t(ownSlot) - 1)) {
        firstChecked_ = true;
        evaluateBattleReady();
    }
    // By then it is known whether the others fight.
    if (firstChecked_ && wantsReady_ && players.RoomPlayerSettings().front()) {
        wantsReady_ = false;
        if (!players.IsInBattle() && !players.isPlayingBattleHost()) tapReady(false);
    }
    ctrl().update();
    if (!ctrl().IsError() && !WebSocketServer::Instance()->IsInRoom())
        return onDisconnect(outRoomEffect_ ? DisconnectType::Leave : DisconnectType::Error, true);
    if (ctrl().IsEnded() && !std::exchange(toBattle_, ctrl().IsEnded())) {
        ::Sound::Player::playSE("p_quest_multi_sortie_confirm");
        if (ctrl().IsRoomHost())
            WebApi::Caller::api_matching_refuse_lobby({{"lobby_id", ctrl().LobbyId()}}, [](const RefuseLobby&) {});
        start(gotoBattle());
    }
    submitBtn_->setEnabled(!ctrl().IsEnded());
    submitBtn_->update(firstChecked_ && !players.IsInBattle());
    chat_->update();
    takeRoomSetting();
}

// The quest that the host has chosen.
void MainPage::takeRoomSetting() {
    Synchronizer2& players = *Synchronizer2::Instance();
    if (!players.IsRecieveRoomSetting()) return;
    players.IsRecieveRoomSetting(false);
    const auto& setting = players.RecieveRoomSetting();
    const auto* type = QuestType::getFromIndex(int64_t(setting.questType));
    if (!type || !type->SecTbl()->containsKey(setting.sectionId)) // the old one stays
        return Diagnostics::Error::warn("the host has chosen an unknown quest: " + setting.sectionId);
    const Hash section = base::hashName(setting.sectionId);
    if (type == ctrl().Quest() && section == ctrl().SectionId()) return; // he tells it again to all who come
    ctrl().changeQuest(type, section);
    refreshStageUI(*type, setting.sectionId);
    refreshLobby(); // the quest's last day is another one
    if (!ctrl().IsRoomHost()) askAgain();
}

// --- being ready

// Of the party as it is now: the room hears of a changed one only later.
void MainPage::evaluateBattleReady() {
    if (!isJoined_) return;
    const auto party = UserStatus::Instance()->partySetting.getParty(UserData::PlayerParty::Mode::Normal, 0);
    readyCheck_ = QuestTop::BattleReadyCheck::evaluate(party ? party->getPlayerSetting(0) : nullptr);
}

void MainPage::tapReady(bool isReady) {
    wantsReady_ = false;
    if (isReady || readyCheck_.isReady) {
        readyCheck_.tryShowToast();
        return switchReady();
    }
    readyCheck_.requestErrorWindow(engine::whileAlive(*this, [this] { switchReady(); }), nullptr);
}

// The others hear of it with the next word that goes out: until then it counts as before.
void MainPage::switchReady() {
    const bool wasReady = ctrl().IsReady();
    ctrl().synchronize();
    setBtnInteractable(wasReady);
}

// Where she has agreed to something else: another quest, or a battle with others.
void MainPage::askAgain() {
    if (!ctrl().withdraw()) return;
    setBtnInteractable(true);
}

engine::Routine MainPage::gotoBattle() {
    const engine::Ref<MainPage> self(this);
    ::Sound::Player::stopBGM(1);
    co_await Foreground::Instance()->UniversalFader()->playAsStream(true, true);
    if (!self) co_return;
    if (isDisconnected_) { // the room has broken meanwhile: the player has to see that
        co_await Foreground::Instance()->UniversalFader()->playAsStream(false, true);
        co_return;
    }
    UserStatus::Instance()->battleSetting = makeSetting();
    WebSocketServer::Instance()->setCallbackUpdateMemberUI(nullptr);
    Game::Instance()->createBattle();
}

std::shared_ptr<BattleStartSetting> MainPage::makeSetting() const {
    const QuestType& type = *ctrl().Quest();
    const Hash section = ctrl().SectionId();
    const auto& players = *Synchronizer2::Instance();
    auto setting = std::make_shared<BattleStartSetting>();
    setting->isOnlineMode = true;
    setting->questType = type.Index();
    setting->questInfo = BattleStartSetting::QuestNmlInfo{type.SecTbl()->getKeyFromHash(section).value_or(""), 1};
    setting->sectionName = Configs::getMessageStr(type.SecTbl()->getName(section));
    const Hash chapter = type.SecTbl()->getChapterId(section);
    const std::string level = type.SecTbl()->getNormal(section);
    setting->stageCode = type.LvTbl()->getQuestId(level);
    setting->chapterName = Configs::getMessageStr(type.ChapTbl()->getName(chapter));
    setting->stageTable = type.StgTbl();
    setting->playerSettings.assign(players.RoomPlayerSettings().begin(), players.RoomPlayerSettings().end());
    setting->userInfos.assign(players.UserInfos().begin(), players.UserInfos().end());
    setting->perfectInfo.max = 5;
    return setting;
}

// --- leaving

void MainPage::leave() {
    outRoomEffect_ = Common::showLoading(Common::LoadingEffect::Type::Connecting);
    leaveRoom();
}

// Who has just withdrawn her "ready" counts as ready until the others have heard of it.
void MainPage::leaveRoom() {
    leaving_ = engine::untilTrue([] { return !ctrl().IsReady(); })
                   .flatMap([](const Unit&) { return ctrl().leaveRoom(); })
                   .subscribe([](const Unit&) {},
                              [this](std::exception_ptr) {
                                  onDisconnect(outRoomEffect_ ? DisconnectType::Leave : DisconnectType::Error, true);
                              });
}

// It would stay over the next page. What lies in front of all pages is a message that still wants to be read.
static void closeWhatIsOpen() {
    using Sub::UI::SimpleWindow::SimpleWindow;
    const auto open = engine::Object::findAll<SimpleWindow>();
    const std::vector<engine::Ref<SimpleWindow>> windows(open.begin(), open.end()); // some take others with them
    for (const auto& window : windows)
        if (window && !window->transform()->isBelow(Foreground::Instance()->FrontWindowRoot()))
            window->close(true, nullptr, false);
    const auto frames = Common::FullscreenWindow::RootFrame::AllRoots(); // each leaves the list
    for (auto* frame : frames) frame->close();
}

void MainPage::onDisconnect(DisconnectType type, bool openDialog) {
    readyCheck_.Dispose();
    outRoomEffect_ = nullptr;
    refreshUIDisp_ = nullptr;
    if (std::exchange(isDisconnected_, true)) return;
    const bool isHost = ctrl().IsRoomHost();
    const std::string error = Battle::getMultiDisconnectMessageId(); // before the room forgets why
    ctrl().reset();
    isJoined_ = false;
    const auto goOut = [] {
        closeWhatIsOpen();
        orHome(FramePageController::transQuestPage(true, true));
    };
    const std::string key = type == DisconnectType::Maintaince ? "P_QUESTTOP_MSG_MULTI_ROOM_MAINTENANCE"
                            : type == DisconnectType::Error    ? error
                            : isHost                           ? "P_QUESTTOP_MSG_MULTI_ROOM_DISSOLUTION"
                                                               : "P_QUESTTOP_MSG_MULTI_ROOM_LEAVE";
    // Who comes back to a closed room has won all the same.
    showRewards().bindTo(*this).subscribe([goOut, openDialog, key](const Unit&) {
        if (!openDialog) return goOut();
        SimpleDialog::tell({Configs::getMessageStr(key), "", Foreground::Instance()->FrontWindowRoot()}, goOut);
    });
}

}
