#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "battle/units/BattleLockonTargetInfo.h"
#include "battle/units/GenerateInfo.h"
#include "battle/units/UnitType.h"
#include "core/ComponentEx.h"
#include "engine/Routine.h"
#include "engine/Stream.h"
#include "math/Xorshift.h"
#include <deque>
#include <optional>
#include <unordered_map>

class BattleLockonInterestService;
class DecoyManager;
class EnemyParams;
class LogicPerson;
class ObjId;
class ShotEventCache;
class TargetBase;
class UnitActionData;
class UnitActionOrderParamCache;
struct BattleLockonInterest;
struct SupportInfo;
namespace UserData {
class Unit;
}
namespace engine {
class Camera;
}

// Who searches, and from where.
struct BattleLockonOwnerInfo {
    UnitType unitType{};
    engine::Vector3 position;
    float limit = 0; // how far it reaches
    uint8_t attribute2nd = 0;
    std::shared_ptr<const BattleLockonInterest> interest; // null: the near ones, by chance
};

// All units of a battle: makes them, finds them and takes them away. Lists change in its own update only, so everybody
// may walk them while units die.
class UnitManager : public engine::Component {
public:
    static constexpr int UpdateOrder = -20; // after those who make waves, before all units

    using Type = UnitType;
    using GenerateEnemyInfo = ::GenerateEnemyInfo;
    using GenerateGroupInfo = ::GenerateGroupInfo;
    using Units = std::vector<engine::Ref<UnitBase>>;
    using Targets = std::vector<engine::Ref<TargetBase>>;

    static UnitManager* Instance() { return instance_g; } // null outside of battles
    static UnitBase* currentPlayer() { return instance_g ? instance_g->getCurrentPlayer() : nullptr; }

    UnitManager();
    ~UnitManager() override;
    engine::Stream<engine::Unit> setup(); // loads what every battle needs

    static float AreaTime();

    // --- who is there

    void addUnitBase(Type type, UnitBase* unit, int index = -1); // players by their slot
    void removeUnit(UnitBase* unit);
    void removeUnitList(Type type);                          // enemies or gimmicks
    void removeAllUnit();                                    // both; players stay
    Units getList(Type type) const;                          // enemies; for all others the players
    const Units& getEnemyList() const { return enemyList_; } // the living
    int getEnemyListCount() const { return int(enemyList_.size()); }
    const Units& getGimmickList() const { return gimmickList_; }
    Units getPlayerList() const;
    int getPlayerListCount() const { return int(playerList_.size()); }
    UnitBase* getPlayer(int slot) const;
    UnitBase* getPlayer(const ObjId& objId) const;
    int getPlayerIndex(const UnitBase* unit) const; // her place in the party
    Units getPlayerSortList() const;                // by slot
    void getPlayerSortList(Units& outList) const;
    UnitBase* getCurrentPlayer() const { return currentPlayer_; } // whom the player controls
    bool isCurrentPlayer(const UnitBase* unit) const { return currentPlayer_ == unit; }
    void setCurrentPlayer(UnitBase* unit) { currentPlayer_ = unit; }
    void setCurrentPlayer(int slot);
    Units& TemporaryUnitBaseList() { return temporaryUnitBaseList_; } // lent until somebody else wants it
    Targets& TemporaryTargetBaseList() { return temporaryTargetBaseList_; }
    void addDeadunitLog(const std::string& objId);

    bool isAllDeadPlayerUnit() const; // supporters don't count
    bool isAllDeadPlayerEscortClient() const;
    bool checkAlivePlayer();
    bool checkAlivePlayerOnline() { return !isAllDeadPlayerUnit(); }
    bool checkAlivePlayerOffline(); // sends the next one where the current one has fallen
    int getNextAlivePlayerIndex() const;
    int getAlivePlayerNum(bool ignoreSupporter) const;
    void requestGameOver();
    void setAreaMode(int) {}

    // --- the player's own units

    using GeneratePlayerCallback = std::function<void(UnitBase*)>;
    struct GeneratePlayerInfo {
        std::shared_ptr<UserData::Unit> playerSetting;
        engine::Vector3 position;
        engine::Quaternion rotation;
        bool isCurrent = false; // the one to begin with
        bool isLocal = true;    // false: another player's
        bool isTutorial = false, isAssistance = false;
        std::string objId;
    };
    void generatePlayer(const GeneratePlayerInfo& info, GeneratePlayerCallback callback); // null: she can't be made

    void requestChangePlayer(int slot, bool isDead);
    void changePlayer(int slot, bool isImmediate, bool isSkipReserve);
    void changePlayerNextUnitSetup(int prevIndex, int slot);
    void instantlyChangePlayer();
    bool isExecChangePlayer() const { return isExecChangePlayer_; }
    void resurrectPlayer(int slot); // below 0: all
    void registSupportUnit(UnitBase* unit) { supportUnit_ = unit; }
    void enableSupportUnit();
    bool isResidentSupport() const;
    const SupportInfo* getSupportInfo() const;
    UnitBase* getSupporter() const;

    void setActivePlayerObjects(bool active);
    void startupPlayerUnits();
    void disableCtrlPlayerUnit();
    void enableCtrlPlayerUnit();
    void abortPlayerUnitAction();
    void onClearAreaPlayerUnit();
    void onFinishAreaEnd();
    void resetAreaChangePlayerUnit();
    void onSingleModeContinue();
    void resetGameRetryPlayerUnit();

    // --- targets

    void addTargetBase(Type type, TargetBase* target);
    void addTargetBase(Type type, const Targets& targets);
    void removeTargetBase(Type type, const TargetBase* target); // not while somebody walks the list
    const Targets& getTargetList(Type selfType) const;          // whom that side aims at
    const Targets& getPlayerTargetList() const { return playerTargetList_; }
    int EnemyTargetCount() const { return int(enemyTargetList_.size()); }
    Targets allocTargetList();
    void freeTargetList(Targets list);

    struct SearchFilter {
        const Targets* ignoreList = nullptr;
        bool checkPrimary = false, checkLockable = false, checkInnerCamera = false, checkHide = false;
    };
    const Targets& getSearchList(const Targets& targets, const SearchFilter& filter); // until the next search
    TargetBase* findTargetNear(Type side, engine::Vector3 position, float limit, float& distance,
                               const SearchFilter& filter);
    TargetBase* findTargetNear(const BattleLockonOwnerInfo& info, float& distance, const SearchFilter& filter);
    static TargetBase* findTargetNear(const Targets& candidates, engine::Vector3 position, float limit,
                                      float& distance);
    struct PlayerSearch {
        Type side = Type::Player;
        engine::Vector3 position, lockedPosition;
        float lockedDistance = 0, limit = 0;
    };
    TargetBase* findTargetForPlayer(engine::Camera& camera, const PlayerSearch& search, float& distance,
                                    SearchFilter filter); // what she sees, and means
    TargetBase* findEnemyTarget(const std::string& id) const;
    TargetBase* findPlayerTarget(const std::string& id) const;
    int getAboutEnableLockTarget(Type side, bool isInnerCamera) const; // 0, 1, or 2 for more
    bool hasEnableLockEnemy() const;
    int countEnemyInRange(engine::Vector3 centre, float range) const;
    static float calcSqrDist(engine::Vector3 position, const TargetBase* target);
    static float calcSqrDist(engine::Vector3 from, engine::Vector3 to) { return (to - from).lengthSquared(); }
    static float calcPlaneAngle(engine::Vector3 basePosition, engine::Vector3 from, engine::Quaternion inverseRotation);
    float PresentTargetCheckSqr() const { return presentTargetCheckRadius_ * presentTargetCheckRadius_; }
    float NextEnemyCheckSqr() const { return nextEnemyCheckRadius_ * nextEnemyCheckRadius_; }

    // Whom enemies choose. An empty target: nobody.
    BattleLockonTargetInfo findTargetForEnemy(const Targets& candidates, const BattleLockonOwnerInfo& info);
    BattleLockonTargetInfo findTargetTrend(const Targets& candidates, engine::Vector3 position, float limit,
                                           float trend);
    static int getTrendIndex(int count, float trend, PMath::Xorshift& rand, std::vector<float>& weights);
    static bool isEnemyTarget(const UnitBase* player);
    Units& findAlivePlayers(Units& outList) const;
    Targets& findAlivePlayerTargets(Targets& outList) const;
    Targets& findAlivePlayerTargetsWithShuffle(Targets& outList); // begins with another one each time

    BattleLockonInterestService* InterestService() const { return interestService_.get(); }
    PMath::Xorshift& Rand() { return rand_; }

    DecoyManager* DecoyMan() const { return decoyManager_.get(); }
    int addDecoy(UnitBase* owner, TargetBase* target); // its id; 0: refused
    void removeDecoy(UnitBase* owner, int decoyId, TargetBase* target);
    TargetBase* findDecoy(UnitBase* owner) const;

    // --- what enemies are made of, kept for the whole battle

    template <class T>
    using LoadCallback = std::function<void(T*)>;
    using LoadEnemyCallback = std::function<void(const std::string&)>;
    using ActionOrders = std::vector<std::unique_ptr<UnitActionOrderParamCache>>;
    std::shared_ptr<EnemyParams> getEnemyParams(const std::string& enemyId);
    base::Hash getAttributeSetIdFromEnemyType(const EnemyParams& params) const;
    // Null until it is loaded. Only who asks first is called back.
    LogicPerson* getLogicPerson(const std::string& key, LoadCallback<LogicPerson> callback = {},
                                std::optional<int> attribute2nd = {});
    UnitActionData* getUnitAction(const std::string& key, LoadCallback<UnitActionData> callback = {},
                                  std::optional<int> attribute2nd = {});
    engine::Stream<engine::Ref<UnitActionData>> getEnemyActionAsObservable(const std::string& key);
    const ActionOrders* getActionOrderParamCaches(const std::string& actionName) const; // null: never loaded
    bool isLoadingLogicOrAction() const { return loadUnitLogicOrActionCount > 0; }
    bool isCompleteAction() const; // no special skill and no supporter is at work
    void loadEnemyActions(const EnemyParams& params);
    void loadEnemyInfos(const std::string& enemyId);
    void readyEnemyBase(const std::string& enemyId, LoadEnemyCallback callback, bool withTemplate);
    static engine::Object* getEnemyTemplate(const std::string& enemyId);
    engine::Routine loadAsyncEnemyTemplate(std::string modelId, int count, LoadEnemyCallback callback);
    ShotEventCache& shotEventCache() { return *shotEventCache_; }
    void debugClearCache();

    base::Hash BossAttributeSetID, EnemyAttributeSetID; // set them before the first enemy is asked for
    float MovableHeight = 10, MovableRadius = 50;       // of the area that units keep to
    float MovableFloor = -1e9f;                         // below it the map's ground would hide them

    // --- enemies and groups

    using GenerateEnemyCallback = std::function<void(UnitBase*)>;
    using GenerateGroupCallback = std::function<void(std::shared_ptr<WaveGroup>)>;
    void generateEnemy(GenerateEnemyInfo info, GenerateEnemyCallback callback);
    void generateGroup(GenerateGroupInfo info, GenerateGroupCallback callback);
    void generateGroup(std::shared_ptr<WaveGroup> group, int level, int round, GenerateGroupCallback callback);
    void transformPlacement(engine::Transform* transform, engine::Vector3 position, engine::Vector3 angles,
                            WavePlacement placement) const;
    void addEnemyUnitBase(const EnemyParams& params, UnitBase* unit);

    Units getEnemyGroup(const std::string& groupId) const;
    Units& getEnemyGroup(const std::string& groupId, Units& outList) const;
    Units getDeadOrAliveEnemyGroup(const std::string& groupId) const;
    Units& getDeadOrAliveEnemyGroup(const std::string& groupId, Units& outList) const;
    Units getEnemyLegion(int legionId) const;
    Units& getEnemyLegion(int legionId, Units& outList) const;
    void removeEnemy(const std::string& objId, EnemyDestroyMode mode);
    void removeGroup(const std::string& groupId); // with the next update; the last request of a frame counts
    bool checkExistEnemy() const;                 // true where nobody has to be waited for
    bool checkExistEnemy(base::Hash) const { return checkExistEnemy(); }
    bool checkExistEnemy(const std::string&) const { return checkExistEnemy(); }
    UnitBase* getEnemy(const ObjId& objId) const;
    struct BossStatus {
        std::string id;
        bool fromHost = false;
        std::vector<float> hitPoints;
        std::string lockTarget;
        int logicAction = 0, logicIncrement = 0;
        bool syncTransform = false;
        engine::Vector3 position;
        engine::Quaternion rotation;
    };
    void updateBossStatus(const BossStatus& status); // of another player

    void created() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;

    bool isCheckAlivePlayer = false; // tells the area when all players have fallen
    static inline bool enemyPause_g = false, enemyAttackDisable_g = false;
    static inline bool isTimeSaving_g = false; // a group comes: the next one waits for its time
    static constexpr int ENEMY_DEPTH_MAX = 4;
    static constexpr float BASE_EVAL = 0.001f;

    class GenerateEnemyCtrl;
    class GenerateGroupCtrl;

private:
    struct PriorityScore {
        TargetBase* targetBase;
        float playerDistSqr;
        float screenScore;     // 1 where she looks
        float targetDistScore; // from what is locked now
        float angleScore;      // above or below her
    };
    struct ShotPreload;
    static engine::Camera* battleCamera();

    void updateGenerate();
    void removeRequested();
    void updateTargetList();
    void removeRequestedGroup();
    void tellAllDead();
    void collectCandidates(const Targets& candidates, engine::Vector3 position, float limit);

    engine::Routine setupMain(engine::Observer<engine::Unit> observer);
    template <class T>
    engine::Routine loadAsset(std::string key, std::function<void(T*)> callback);
    void loadNecessaryObjectsForAction(const ActionOrders& orders);
    void preloadShotEvents(const std::string& shotId, int command, ShotPreload& preload);
    void generateEnemyOrNull(GenerateEnemyInfo info, GenerateEnemyCallback callback);

    void eachPlayer(auto&& action);
    void eachMainCtrl(auto&& action);
    engine::Routine changePlayerMain(int slot, bool isDead);
    engine::Routine waitExitMotion();
    engine::Routine generatePlayerMain(GeneratePlayerInfo info, GeneratePlayerCallback callback);
    void setupPlayer(UnitBase& unit, const GeneratePlayerInfo& info);
    void setupPlayerParams(UnitBase& unit, const GeneratePlayerInfo& info);
    void setupPlayerGear(UnitBase& unit, const GeneratePlayerInfo& info);
    void setupPlayerBody(UnitBase& unit, const GeneratePlayerInfo& info);
    static void setupBarrier(UnitBase& unit, const UserData::Unit& setting);

    static inline engine::Ref<UnitManager> instance_g;

    base::OrderedMap<int, engine::Ref<UnitBase>> playerList_;
    Units deadOrAliveEnemyList_, enemyList_, removeList_, gimmickList_;
    bool removeEnemies_ = false, removeGimmick_ = false; // with the next update
    std::optional<std::string> removedGroup_;
    engine::Ref<UnitBase> currentPlayer_, prevPlayer_, supportUnit_;
    Targets playerTargetList_, enemyTargetList_, tmpEnemyTargetList_;
    Units temporaryUnitBaseList_;
    Targets temporaryTargetBaseList_;
    std::vector<Targets> targetListPool_;
    std::deque<std::string> deadunitLog_;
    bool exit_ = false; // all have fallen, and it is told

    bool isExecChangePlayer_ = false;
    engine::Run changePlayerRun_;
    int nextChangePlayerId_ = -1;
    float onDeadChangePlayerWait_ = 0.5f, changePlayerTimeOut_ = 2;

    std::unique_ptr<BattleLockonInterestService> interestService_;
    std::unique_ptr<DecoyManager> decoyManager_;
    std::shared_ptr<ShotEventCache> shotEventCache_;
    PMath::Xorshift rand_;
    std::vector<PriorityScore> priorityScores_;
    std::vector<BattleLockonTargetInfo> targetBuffer_;
    std::vector<float> evalBuffer_;
    int findAlivePlayerTargetsNextShiftCount_ = 0;
    float presentTargetCheckRadius_ = 12, nextEnemyCheckRadius_ = 12, checkAngle_ = 10;
    engine::Vector2 vpCenter_{0.5f, 0.7f}; // where she looks

    engine::Ref<engine::Object> enemyBaseTemplate_;
    std::unordered_map<std::string, std::shared_ptr<EnemyParams>> enemyParamList_;
    std::unordered_map<std::string, engine::Ref<LogicPerson>> logicPersonList_; // null while it loads
    std::unordered_map<std::string, engine::Ref<UnitActionData>> unitActionList_;
    std::unordered_map<std::string, ActionOrders> unitActionCacheList_;
    int loadUnitLogicOrActionCount = 0;
    std::vector<std::unique_ptr<GenerateEnemyCtrl>> generateEnemyCtrls_;
    std::vector<std::unique_ptr<GenerateGroupCtrl>> generateGroupCtrls_;
};
