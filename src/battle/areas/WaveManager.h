#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "battle/areas/EnemyGroupFlagStatus.h"
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Routine.h"
#include <array>
#include <deque>
#include <functional>
#include <map>
#include <span>

namespace MsgPackTable {
class Wave_DataTableAccessorBase;
}
using Wave_DataTableAccessor = MsgPackTable::Wave_DataTableAccessorBase;
class BattleAreaInfo;
class BuffDistributor;
class DropItemPlan;
class ObjId;
class SPSkillSpawnManager;
class UnitBase;
class VMediumCtrl;
class WaveGroup;
enum class EnemyDestroyMode : int;
enum class WavePlacement : int;
namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonDropElementType;
}
}

// A formation or a path that the area has loaded.
struct FormationData {
    engine::Ref<engine::Object> go; // inactive; null until it has come, or where there is none
    bool isFinished = false;
};
using SplineData = FormationData;

// The enemies of an area. Each row of its wave table is a group, which comes when its condition holds:
// waiting -> to be checked -> to be made -> in play -> dead.
class WaveManager : public engine::Component {
public:
    static constexpr int UpdateOrder = -30;
    static constexpr int PLAYER_MAX = 4;

    enum class GroupStatus : int { Wait, WakeUp, Active, Dead };
    using Drops = WebApi::Records<WebApi::Decoder::CommonDropElementType>;

    static WaveManager* Instance() { return instance_g.get(); } // null outside of battles

    // --- one area after another

    void clear();
    void setup(const BattleAreaInfo* areaInfo); // it stays with its owner
    bool IsReady() const { return isReady_; }
    void startWaveBattle() { isStarted_ = isRunningWave_ = true; }
    bool IsStarted() const { return isStarted_; }
    bool IsRunningWave() const { return isRunningWave_; }
    bool IsRunning() const { return isRunning_; } // a group is being made
    bool IsClearedBattle() const { return isCleared_; }
    void IsClearedBattle(bool value) { isCleared_ = value; }
    void requestRetry() { isRunningWave_ = false; }
    void onContinueWindowClose(bool isContinue); // of a lost battle

    int NowArea() const { return nowArea_; } // from 1
    const std::string& NowWaveFileName() const { return nowWaveFileName_; }
    const Wave_DataTableAccessor* WaveTable() const { return waveTable_.get(); } // null before the first area

    // --- groups

    GroupStatus getGroupStatus(base::Hash groupHash) const; // Wait for one that the area hasn't
    void setGroupStatus(base::Hash groupHash, GroupStatus status);
    std::string getEnemyCode(base::Hash groupHash) const;
    bool isLastWave() const { return checkList_.empty(); }
    bool checkAllDead() const { return checkList_.empty() && addList_.empty() && runningList_.empty(); }
    bool IsClearWave(int wave) const;
    const std::string& ScriptEnemyGroup() const { return scriptEnemyGroup_; } // which group the script calls
    void ScriptEnemyGroup(std::string group) { scriptEnemyGroup_ = std::move(group); }

    static bool isRandomBossAreaQuest(const Wave_DataTableAccessor* table, base::Hash key);
    static bool isRandomBossEnter(const Wave_DataTableAccessor* table, base::Hash key);

    // --- where things stand

    static void transformPlacement(engine::Transform* node, engine::Vector3 offsetPosition,
                                   engine::Vector3 offsetAngles, WavePlacement placement, engine::Transform* player,
                                   engine::Transform* camera);
    void setPlayerStartParam(); // puts the players there
    engine::Vector3 getPlayerPos(int index) const;
    engine::Quaternion getPlayerRot(int index) const;

    void addFormationData(const std::string& name);
    const FormationData* getFormationData(const std::string& name) const; // null: nobody has asked for it
    const SplineData* getSplineData(const std::string& name) const;
    engine::Object* getBezierSpline(const std::string& name) const;

    // --- who falls, and what that brings

    void onDestroyCallback(const ObjId& id); // a unit dies
    struct Defeat {
        std::string groupId;
        UnitBase* unit = nullptr;
        EnemyDestroyMode mode{};
        bool isContact = false;          // struck down, not shot
        UnitBase* perpetrator = nullptr; // who did it
        bool isCallParent = false;       // it left with its parent
    };
    void sendDefeat(const Defeat& defeat); // an enemy leaves play
    void setDropPlan(const Drops& plans);
    void createSpPoint(engine::Vector3 position, int count, float points); // without seeds the player has them at once
    void destroyAllSpPoints();
    bool HasActiveSpSkill() const;

    bool hasVMedium() const;
    VMediumCtrl* VMedium() const; // null: the area has none
    void setVMediumBossAppear();

    // --- alerts and music

    bool IsWarning() const { return isWarning_; }
    void IsWarning(bool value) { isWarning_ = value; }
    void requestEmergencyAlert();
    void requestTargetDestruction();
    const std::string& StartBgmId() const;
    bool requestStartBgm(const std::string& bgmId); // "": the area's own
    void reRequestBgm() { requestStartBgm_ = true; }
    const std::string& RequestStartBGMId() const { return requestStartBgmId_; }

    // --- with others

    void updateFlags();
    void IsUpdate(bool value) { isUpdate_ = value; } // the host's groups have come
    ::BuffDistributor* BuffDistributor() const { return buffDistributor_.get(); }
    ::SPSkillSpawnManager* SPSkillSpawnManager() const { return spSkillSpawnMan_; }
    float AreaRandom() const { return areaRandom_; } // 0 to 1: which boss comes
    void AreaRandom(float value) { areaRandom_ = value; }

    WaveManager();
    ~WaveManager() override;
    void created() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    // A row of the wave table that takes part in the area, with all that a frame needs of it.
    struct Group {
        using Condition = bool (WaveManager::*)(const Group&);
        base::Hash hash;
        std::string id;
        int slot = 0;                              // of its status: the place of its row
        Condition mayBeChecked = nullptr;          // while it waits
        Condition condition = nullptr;             // null: it never comes by itself
        Condition decide = nullptr;                // null: nothing else is asked
        void (WaveManager::*defeat)(const Group&); // when the whole group has fallen; may be null
        std::vector<int> triggers;                 // signals, legions or groups, by their numbers
        std::vector<base::Hash> triggerGroups;     // the same as groups
        int legionId = 0;
        bool isFirstWave = false, isStartGimmick = false, isRandomBoss = false, isRandomBossChoice = false;
        bool isDefeatRate = false; // its end changes who may come as the random boss
        int members = 0;           // who have to fall
    };
    using Groups = std::vector<const Group*>;
    using Hashes = std::vector<base::Hash>;

    // One step a frame, through all areas.
    engine::Routine lead();
    bool waveStep(); // true: nobody is left, and nobody is to come
    void calcFirstWave();

    void setupTable();
    void createEnemyList();
    std::span<const base::Hash> rows() const; // of the table, as many as can take part
    Group readGroup(base::Hash hash, int slot) const;
    int levelOf(const std::string& enemyId) const; // 0 without one
    bool isWithinLevel(base::Hash hash, int level) const;
    const Group* find(base::Hash hash) const;
    GroupStatus statusOf(const Group& group) const { return GroupStatus(nowStatus_->getStatus(group.slot)); }
    void setStatus(const Group& group, GroupStatus status) { nowStatus_->setStatus(group.slot, int(status)); }

    void calcNextGroupList();
    void checkNextGroup();
    const Group* calcAddGroup(const Group* group);
    void eraseRandomBossList();
    void checkWaveEnd();
    void showFailed();

    // --- before an area

    engine::Routine loadDataFiles();
    using Forms = base::OrderedMap<std::string, FormationData>;
    void loadForm(Forms WaveManager::* list, const std::string& name);
    void preloadModels(std::vector<std::string> enemyIds, const std::map<std::string, int>& humanoids);
    static base::OrderedMap<std::string, int> SearchEnemyChildIds(const std::vector<std::string>& enemyIds);
    void setupVMedium(base::Hash row);
    void clearDataFiles();
    void waveAnalyze();
    float calcEnemyHp(const std::string& enemyId, int level, int depth) const;
    void calcStartParams();

    // --- making groups

    engine::Routine createGroups(bool isGimmick);
    void createEnemeyGroup(const Group& group, std::function<void()> callback);

    // --- conditions, and what follows from the end of a group

    bool checkScriptSignal(const Group& group);
    bool checkTriggerGroup(const Group& group);
    bool checkTriggerLegion(const Group& group);
    bool funcWaitScriptSignal(const Group& group);
    bool funcCheckDestroyAll(const Group&) { return isNobodyLeft(); }
    bool funcCheckDestroyGroup(const Group& group);
    bool funcCheckDestroyLegion(const Group& group);
    bool funcCheckDestroyLegionFix(const Group& group);
    bool funcCheckDestroyRandom(const Group& group);
    bool calcRandomRate(const Group& group);
    bool enableAuraSky(const Group& group);
    void disableAuraSky(const Group& group);
    void setVcolonyRate(const Group& group);
    void addVcolonyRate(const Group& group);
    float rateOf(const Group& group) const;
    void defeatAddRateBoss(const Group& group);

    bool isNobodyLeft() const; // whom one has to wait for
    bool isDestroyed(const Group& group) const;
    bool isLastMember(const Group& group, const ObjId& id) const;
    bool isLegionDestroyed(int legionId) const;

    void createDropItems(const std::string& groupId, int index, bool isAllDestroy);
    void addSkillPoint(engine::Vector3 position, bool isContact);
    engine::Routine emergencyAlert();
    engine::Routine targetDestruction();
    void synchronize();
    void checkUpdate();

    static inline engine::Ref<WaveManager> instance_g;
    engine::Ref<::SPSkillSpawnManager> spSkillSpawnMan_;
    engine::Routine lead_;
    const BattleAreaInfo* areaInfo_ = nullptr;
    int areaSerial_ = 0; // counts the areas and retries: groups of an older one come too late
    std::unique_ptr<Wave_DataTableAccessor> waveTable_;
    std::string nowWaveFileName_;
    base::OrderedMap<std::string, FormationData> formationList_;
    base::OrderedMap<std::string, SplineData> splineList_;
    std::shared_ptr<EnemyGroupFlagStatus> nowStatus_; // shared with what the host sends
    std::deque<Group> groups_;                        // in the order of the table
    std::vector<const Group*> slots_;                 // by status; null: it takes no part
    Groups waitingList_, checkList_, addList_, runningList_, deleteList_;
    std::vector<std::shared_ptr<WaveGroup>> activeGroups_; // not all of whose members have left
    std::vector<engine::Ref<UnitBase>> reported_;          // who has left already

    int nowArea_ = 0, zakoLevel_ = 1, bossLevel_ = 1, zakoRound_ = 1, bossRound_ = 1;
    bool isLoaded_ = false, isReady_ = false, isStarted_ = false, isRunningWave_ = false;
    bool isCleared_ = false, isRunning_ = false, isWarning_ = false, isUpdate_ = false;
    std::string scriptEnemyGroup_;

    // Who comes as the random boss.
    Hashes randomBosses_;
    std::map<std::string, std::vector<float>> addRateBossList_; // by the boss's row
    int fewestChosen_ = 0;                                      // members, of those who may come
    float areaRandom_ = 0;
    int chosenBoss_ = -1, fixedLegion_ = -1; // on the host
    uint8_t rateChanges_ = 0, lastRateChanges_ = 0;

    bool isExistPlayerPos_ = false;
    std::array<engine::Vector3, PLAYER_MAX> playerPosOffset_;
    std::array<engine::Quaternion, PLAYER_MAX> playerRotOffset_;

    std::string mapBgmId_, bgmId_, requestStartBgmId_;
    bool requestStartBgm_ = false;

    std::unique_ptr<DropItemPlan> dropItemPlan_;
    std::unique_ptr<::BuffDistributor> buffDistributor_;
    std::unique_ptr<VMediumCtrl> vmedium_;
};
