#pragma once
#include "app/AppInfo.h"
#include "core/ComponentEx.h"
#include "core/ServiceLocator.h"
#include "engine/Routine.h"
#include "net/webapi/wire/QuestKind.h"

namespace engine {
class Camera;
}
class BattleStartSetting;
namespace TexClusterForImage {
class ManagerRoot;
}

// The root of the game scene. Sets everything up once, then leads the game through its phases (pages, battle, mini
// game) one step a frame. Between two phases memory is given back, and nothing else runs.
class Game : public ComponentEx {
public:
    static engine::Ref<Game> Instance() { return ServiceLocator<Game>::InstanceOrNull(); }
    static TexClusterForImage::ManagerRoot* TexManager(); // made on first use; null without a game
    static base::Hash FirstTipsId() { return base::hashName("tut0"); }
    static bool IsLowMemory() { return AppInfo::SystemMemorySizeType() < AppInfo::MemorySizeType::Hi; }

    engine::Camera* UICamera() const { return uiCamera_; }
    engine::Transform* SafeAreaRect() const { return safeAreaRect_; }
    std::string OperationalMessage; // of the last maintenance status

    // What developers want battles to begin with.
    struct DebugStartData {
        bool levelSelectEnabled = false, playerNoDeadEnabled = false, gotoBattle = false;
        int partyIndex = -1, supporterIndex = 0, questType = WebApi::QuestKind::SingleQuest;
        std::string stageCode = "stage_story_02_01_0_1";
        int areaNo = 1, zakoLevel = -1, bossLevel = -1, zakoRound = -1, bossRound = -1;
        int PartyIndex() const { return std::max(partyIndex, 0); }
    };
    DebugStartData& DStartData() { return debugStartData_; }

    // Each ends the present phase; of several in one frame the last counts. The pages begin on the one that is named.
    void createForceTutorial();
    void createHomeTopPage();
    void createForceTopQuestTopPage();
    void createForceTopUpdatePage();
    void createForceTopBattleStartingPage();
    void createForceTopMultiTopPage();
    void createForceTutorialStageResultPage();
    void createForceTopSingleStageResultPage();
    void createForceTopMultiStageResultPage();
    void createBattle(); // with the user status's battle setting; nothing where there is none
    void requestFunction(engine::Routine function);
    void destroyPages() {}

    void requestMemoryRefresh(); // before anything else goes on
    static engine::Stream<engine::Unit> gcCollectAsObservable();
    static void gcCollect(); // in the next frame
    static void setTutorialStatusForce();

    void created() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void appPause(bool isPause) override;
    void appQuit() override;
    void fields(engine::Fields& f) override;

protected:
    void begin(engine::Routine firstPhase);

private:
    engine::Routine setup();
    void takeOver(const base::Value& property);
    void applySettings();
    void beginPages();
    bool step(engine::Routine& routine);

    engine::Routine phaseHomePage();
    engine::Routine phaseBattle();
    engine::Routine phaseMiniGame(int stageType); // GameMiniGame.cpp
    engine::Routine leavePages();
    void makeRoomForBattle(const BattleStartSetting& setting);
    engine::Routine memoryFresh();
    engine::Routine unloadResources();

    DebugStartData debugStartData_;
    engine::Ref<engine::Object> mainCamera_;
    engine::Ref<engine::Object> vexilHeader_;
    engine::Ref<engine::Camera> uiCamera_;
    engine::Ref<engine::Transform> safeAreaRect_;
    std::unique_ptr<TexClusterForImage::ManagerRoot> texManager_;
    engine::Routine memoryFunction_, mainFunction_, requestFunction_;
    bool isExecute_ = false; // the present phase is to go on
    bool isPause_ = false;

public:
    Game();
    ~Game() override;
};
