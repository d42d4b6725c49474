#pragma once
#include "screens/minigames/shooting/Boss.h"
#include "screens/minigames/shooting/Spline2D.h"
#include "screens/minigames/shooting/Waves.h"

namespace Shooting {

// Groups, each with its own place and beat.
class PatternNormal : public PatternBase {
public:
    bool xinvert = false, yinvert = false; // mirrors all groups

    int getEnemyCount() const override { return activeCount_; }
    void begin() override;
    void end() override { groupWorkList_.clear(); }
    void update(float dt) override;
    void fields(engine::Fields& f) override;

private:
    struct EnemyGroupData {
        std::string enemyName;
        int createEnemyNum = 0;
        std::vector<engine::Vector2> startPos; // of the first, the second … and the last one of all others
        float delaySec = 0, waitSec = 0;       // before the first, and between them
        bool xinvert = false, yinvert = false;
        void fields(engine::Fields& f);
    };
    struct EnemyGroupWork {
        Unit::ModelInfoEnemy* enemy;
        float nowT;
        int remain;
    };
    std::vector<EnemyGroupData> groupDataList_;
    std::vector<EnemyGroupWork> groupWorkList_;
    int activeCount_ = 0;
};

// The boss, and beside it somebody with a gift, as long as the player can use one.
class PatternBoss : public PatternBase {
public:
    int getEnemyCount() const override { return boss_ ? 1 : 0; }
    void begin() override;
    void update(float dt) override;
    void fields(engine::Fields& f) override;

private:
    struct EnemyGroupData {
        std::string enemyName;
        float delaySec = 0, waitSec = 0; // after one is gone, and before the first
        float defaultXpos = 0;
        void fields(engine::Fields& f);
    };
    engine::Ref<Boss::Body> boss_;
    std::vector<EnemyGroupData> itemEnemy_;
    float itemEnemyWait_ = 0;
    int itemEnemyCreateCount_ = 0, itemEnemyCount_ = 0;
};

// Starts the clock.
class PatternFuncStart : public PatternBase {
public:
    int getEnemyCount() const override { return isEnd_ ? 0 : 1; }
    void begin() override;
    void update(float dt) override;
    void fields(engine::Fields& f) override { f("waitSec", waitSec); }

private:
    float waitSec = 0, t_ = 0;
    bool isEnd_ = false;
};

class PatternWait : public PatternBase {
public:
    int getEnemyCount() const override { return t_ > 0 ? 1 : 0; }
    void begin() override { t_ = WaitSec; }
    void update(float dt) override { t_ = std::max(t_ - dt, 0.f); }
    void fields(engine::Fields& f) override { f("WaitSec", WaitSec); }

private:
    float WaitSec = 0, t_ = 0;
};

// One at each child's place.
class PatternPelling01 : public PatternBase {
public:
    int getEnemyCount() const override { return int(putData_.size()) - deadCount_; }
    void begin() override;
    void update(float dt) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Unit::ModelInfoEnemy> enemyInfo;
    float delay = 0, t_ = 0;
    std::vector<engine::Vector2> putData_;
    size_t index_ = 0;
    int deadCount_ = 0;
};

// From the side where the player isn't.
class PatternOtherSide : public PatternBase {
public:
    int getEnemyCount() const override { return isActive_ ? count_ - goneCount_ : 0; }
    void begin() override;
    void end() override { isActive_ = false; }
    void update(float dt) override;
    void fields(engine::Fields& f) override;

private:
    int enemyListIndex_ = 0, count_ = 0;
    float basePosY_ = 7;
    engine::Vector2 randomPos_{1, 1}, center_;
    float delay_ = 0, interval_ = 0.1f, time_ = 0;
    int curIndex_ = 0, goneCount_ = 0;
    bool isActive_ = false;
};

// So many of each a second, for ever.
class PatternRandom : public PatternBase {
public:
    int getEnemyCount() const override { return 1; }
    void begin() override { t_ = 0; }
    void update(float dt) override;
    void fields(engine::Fields& f) override { f("dummySpawnRate_", dummySpawnRate_); }

private:
    std::vector<float> dummySpawnRate_{25, 1};
    float t_ = 0;
};

// A formation on its way.
class PatternSpline : public PatternBase {
public:
    int getEnemyCount() const override;
    void begin() override;
    void end() override { ctrlBases_.clear(); }
    void update(float dt) override;
    void fields(engine::Fields& f) override;

private:
    void place();

    engine::Ref<BezierSpline2D> spline2D_;
    engine::Ref<Unit::ModelInfoEnemy> modelInfoEnemy_;
    float speedOrTime_ = 1;
    SplineWalkerInterpolation interpolation_ = SplineWalkerInterpolation::Speed;
    engine::Ref<Formation2D> formation2D_;
    std::vector<engine::Transform*> members_;
    std::vector<Unit::ControllerEnemy*> ctrlBases_; // null: she is gone
};

}
