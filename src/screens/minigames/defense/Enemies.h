#pragma once
#include "screens/minigames/defense/Blasts.h"
#include <set>

namespace engine {
class Renderer;
struct Contact;
}

namespace Defense {

// Comes down in its own way, splits perhaps, and bursts when it has taken enough.
class Enemy : public engine::Component {
public:
    EnemyData data;
    ObjectId objectId;

    void setup(ObjectId id, int splits, engine::Vector2 direction, const Enemy* parent, int wave, float speed);
    void setupOption(float speed);
    engine::Vector2 getVisibleSize() const;
    void eachUpdate() override;
    void fields(engine::Fields& f) override { f("data", data); }

private:
    void move(float dt); // may end it
    void fall(float dt);
    void fly(float dt);
    void sway(float dt);
    void curve(float dt);
    void leaveBelow();
    void split(float dt);
    void paint();
    void onHit(const engine::Contact& contact);
    void die(int step);

    float hp_ = 0, speed_ = 0, moveSpeed_ = 0;
    engine::Vector2 direction_{0, -1}, startPos_;
    float time_ = 0, downStartTime_ = 0, spentTime_ = 0;
    int spawnRestCount_ = 0, wave_ = 0;
    float spawnStartTime_ = 2, spawnInterval_ = 1, spawnIntervalTime_ = 0;
    engine::Ref<engine::Renderer> renderer_;
    float damageTime_ = 0;
    std::set<ObjectId> hitIdList_; // the groups that have hit it already
};

// Starts the waves. All enemies hang below it.
class EnemySpawner : public engine::Component {
public:
    void init(StageData* stage);
    void clear();
    bool requestStart(); // the next wave; false: this one still runs
    Enemy* createEnemy(const std::string& id, engine::Vector2 position, engine::Vector2 direction, const Enemy* parent,
                       int wave, int splits);
    int WaveMax() const { return stageData_ ? int(stageData_->waveList_.size()) : 0; }
    int WaveIndex() const { return waveIndex_; }
    bool IsRunning() const { return isRunning_; }
    int EnemyCount() const; // those that burst at this moment included
    void eachUpdate() override;

private:
    void spawn(const WaveData::Line& line);

    engine::Ref<StageData> stageData_;
    int waveIndex_ = -1;
    bool isRunning_ = false;
    size_t lineIndex_ = 0;
    float waveTime_ = 0;
};

}
