#pragma once
#include "core/FSMBase.h"
#include "engine/Stream.h"
#include "engine/files/DataAsset.h"
#include "screens/minigames/shooting/Units.h"

namespace Shooting {

// A part of a wave: who comes, where and when. Its component lies on an object template of its own.
class PatternBase : public engine::Component {
public:
    virtual int getEnemyCount() const = 0; // what is left of it; 0: it is over
    virtual void begin() = 0;
    virtual void end() {}
    virtual void update(float dt) = 0;
};

struct WaveCommandData {
    bool active = true;
    float timer = 0; // neighbours with the same one begin together
    std::string waveName, commandArg;
    bool xinvert = false, yinvert = false;
    engine::Vector3 pos;
    void fields(engine::Fields& f);
};

// What comes in which order.
class WaveFlowData : public engine::DataAsset {
public:
    std::vector<WaveCommandData> commandData;
    void fields(engine::Fields& f) override;

private:
    std::string comments;
};

// Begins the next group of patterns when the last one is over.
class WaveFlowCtrl {
public:
    using Create = std::function<PatternBase*(const WaveCommandData&)>; // null: there is none
    void setup(WaveFlowData* flow, Create create);
    void begin();
    void end();
    void update(float dt);

private:
    void beginGroup();

    engine::Ref<WaveFlowData> flow_;
    Create create_;
    std::vector<engine::Ref<PatternBase>> activeList_;
    size_t patternIndex_ = 0;
    bool isBegin_ = false;
};

class WaveManager : public ComponentEx {
public:
    engine::Stream<engine::Unit> setup(); // when all patterns are there
    void begin();
    void update(float dt);
    void stop();
    void onGameOver() { flowCtrl_.end(); }
    const std::vector<engine::Ref<Unit::ModelInfoEnemy>>& EnemyList() const { return enemyInfoDummy_; }
    int enemyFindIndex(const std::string& name) const; // -1: nobody
    Unit::ModelInfoEnemy* enemy(int index) const;      // null: nobody
    void fields(engine::Fields& f) override;

private:
    engine::Object* patternNamed(const std::string& name) const; // null: there is none
    PatternBase* createPattern(const WaveCommandData& command);

    engine::Ref<WaveFlowData> flowData_;
    std::vector<engine::Ref<Unit::ModelInfoEnemy>> enemyInfoDummy_;
    std::vector<engine::Ref<engine::Object>> patterncache_;
    WaveFlowCtrl flowCtrl_;
    bool isBegan_ = false;
};

}
