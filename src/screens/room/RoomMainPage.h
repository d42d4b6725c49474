#pragma once
#include "net/webapi/records/CommonPlayer.h"
#include "screens/quest/BattleReadyCheck.h"
#include "screens/quest/briefing/AreaHolder.h"
#include "screens/room/BattleRoomController.h"
#include "screens/room/RoomPlayerList.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/PageBase.h"

namespace Common::AnalyzeButton {
class Handler;
}

namespace Pages::Frame::BattleRoom {

namespace Chat {
class RootBase;
}

// Declares that the player is ready, and takes it back.
class SubmitBtn : public ComponentEx {
public:
    void setup(std::function<void(bool isReady)> onTapped, std::function<void()> onDisTapped,
               BattleRoomController& ctrl);
    void setEnabled(bool enabled) { collider_->setActive(enabled); }
    void setAlone(bool isAlone);   // then her battle begins at once
    void update(bool battleReady); // each frame
    void fields(engine::Fields& f) override;

private:
    static constexpr float WAIT_SEC = 1; // after a tap none counts for so long
    bool takeTap();
    void refreshVis();

    engine::Ref<::UI::UIButtonEx> body_;
    engine::Ref<engine::Object> collider_, readyVisObj_, notReadyVisObj_;
    float waitSec_ = 0;
    BattleRoomController* ctrl_ = nullptr;
};

struct MainPageOpenParam : PageBase::OpenParamBase {
    using Lobby = WebApi::Decoder::CommonLobbyType;
    const QuestTop::QuestType* questType = nullptr;
    base::Hash sectionId;
    std::optional<Lobby> lobbyInfo;                                // none: the room from before
    std::optional<BattleRoomController::Setting> roomSetting = {}; // of the one who has made it
    bool isViewReward = false, isAlreadyJoined = false;            // after a battle

    static std::shared_ptr<MainPageOpenParam> of(const Lobby& lobby);
    static std::shared_ptr<MainPageOpenParam> afterBattle();
};

void enter(const WebApi::Decoder::CommonLobbyType& lobby); // from any page

// Where up to four players meet before a battle. When all are ready it begins for all of them.
class MainPage : public PageBase {
public:
    using SyncStatus = BattleRoomController::SyncStatus;
    enum class DisconnectType { Error, Leave, Maintaince };

    void setup() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Members = PlayerList::ScrollHolder;
    using QuestType = QuestTop::QuestType;

    static BattleRoomController& ctrl();
    bool canStay(const MainPageOpenParam& param);
    void setupRoom(const MainPageOpenParam& param);
    void setupButtons();
    void playMusic() const;
    void joined();
    engine::Stream<engine::Unit> showRewards();
    void refreshLobby();
    void refreshLobbyInfoUI(const std::string& comment);
    void refreshStageUI(const QuestType& questType, const std::string& sectionKey);
    void setBtnInteractable(bool active);
    void takeRoomSetting();

    void evaluateBattleReady();
    void tapReady(bool isReady);
    void switchReady();
    void askAgain();
    engine::Routine gotoBattle();
    std::shared_ptr<BattleStartSetting> makeSetting() const;

    void leave();
    void leaveRoom();
    void onDisconnect(DisconnectType type, bool openDialog);

    // --- members
    void updateMemberListHolder();
    void resetRoomMember();
    bool isOwnerThere() const;
    std::function<void()> announcing(SyncStatus status); // tells the others; what it gives, that it is over
    void changeChara();
    void userSelect(const Members::Info& info);
    void invite(const std::vector<int64_t>& userIds);

    // --- the host's
    void changeCondition();
    void changeQuest();
    void sendQuest(const QuestType* questType, base::Hash sectionId);

    engine::Ref<QuestTop::SubPages::StoryBriefing::AreaHolder::ScrollHolder> areaHolder_;
    engine::Ref<::UI::UIButtonEx> changeConditionBtn_, changeQuestBtn_;
    engine::Ref<Members> list_;
    engine::Ref<::UI::UITextEx> roomName_, stageName_, roomComment_;
    engine::Ref<::UI::UIButtonEx> roomOutButton_;
    engine::Ref<SubmitBtn> submitBtn_;
    engine::Ref<Chat::RootBase> chat_;
    engine::Ref<Common::AnalyzeButton::Handler> analyzeBtn_;
    engine::Ref<::UI::UIButtonEx> roomMemberButton_, cuttingButton_; // for whoever looks for a fault; else inactive

    QuestTop::BattleReadyCheck::Result readyCheck_;
    bool firstChecked_ = false, isJoined_ = false, toBattle_ = false, isDisconnected_ = false;
    bool wantsReady_ = false; // has said so before that check
    bool isAlone_ = true;     // in a room of her own
    bool hasRewards_ = false; // that she hasn't seen yet
    engine::Serial refreshUIDisp_, memberWatch_, leaving_;
    Common::LoadingMarkPtr outRoomEffect_;
    engine::Subject<engine::Unit> callApiUpdateLobbyInfo_;
};

}
