#pragma once
#include "battle/units/UnitManager.h"

class EnemyBase;
class SplineWalker;

// One enemy with its parts: their data is loaded, they are made unseen, and in time they come into play together.
class UnitManager::GenerateEnemyCtrl {
public:
    // Calls back with null when it can't be made.
    GenerateEnemyCtrl(UnitManager& units, GenerateEnemyInfo info, GenerateEnemyCallback callback)
        : um_(units), info_(std::move(info)), callback_(std::move(callback)) {}
    void begin();  // makes it at once if all is there
    bool update(); // true: it is done

private:
    void guard(void (GenerateEnemyCtrl::*step)());
    void load();
    void waitForLoads();
    void collectMissing(const EnemyParams& params, int depth);
    void generate();
    void generateChildren();
    void waitForTime();
    void activate();
    void fail(const std::string& why);

    struct Child {
        std::string enemyId;
        UnitBase* parent = nullptr;
        engine::Transform* node = nullptr; // null: it rides on its parent
        int depth = 1;
    };
    UnitBase* execGenerateEnemyChild(const Child& child);
    UnitBase* instantiate(const std::string& enemyId, engine::Object*& model);
    void addTargets(UnitBase& unit, const EnemyParams& params);

    enum { Loading, Waiting, Complete } state_ = Loading;
    UnitManager& um_;
    GenerateEnemyInfo info_;
    GenerateEnemyCallback callback_;
    std::shared_ptr<EnemyParams> enemyParams_;
    std::vector<std::string> loadingParts_;
    engine::Ref<UnitBase> unitBase_;
    bool waitOneFrame_ = true;
    Units enemies_; // itself first
    Targets targets_;
};

// A formation, and an enemy for each of its places.
class UnitManager::GenerateGroupCtrl {
public:
    GenerateGroupCtrl(UnitManager& units, GenerateGroupInfo info, GenerateGroupCallback callback)
        : um_(units), info_(std::move(info)), callback_(std::move(callback)) {}
    void begin();
    bool update(); // true: it is done

private:
    void createFormation();
    void waitForTime();
    void createEnemies();
    void deliver(UnitBase* unit);
    void waitForMembers();
    void complete(std::shared_ptr<WaveGroup> group);
    void guard(void (GenerateGroupCtrl::*step)());

    enum { Waiting, Creating, Complete } state_ = Waiting;
    UnitManager& um_;
    GenerateGroupInfo info_;
    GenerateGroupCallback callback_;
    std::shared_ptr<WaveGroup> group_;
    engine::Ref<engine::Object> form_; // null: nobody comes
    engine::Ref<FormCtrl> formCtrl_;
    engine::Ref<SplineWalker> walker_;
    Units members_;
    float createTime_ = 0;
    size_t places_ = 0, counter_ = 0;
};
