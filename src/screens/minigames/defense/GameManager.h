#pragma once
#include "core/FSMBase.h"
#include "math/Xorshift.h"
#include "screens/minigames/defense/Enemies.h"
#include "screens/minigames/defense/View.h"

namespace Defense {

class BulletManager;
class InputManager;

// A game from its first wave to its last city.
class GameManager : public engine::Component {
public:
    bool isRunning = false; // a wave
    bool isGameOver = false, isExitGame = false;
    bool isFastLoop = false; // nobody is left who could do anything: the rest runs six times as fast

    static engine::Ref<GameManager> Instance();
    void init(StageData* stage);
    ObjectId createObjectId() { return {++nextObjectId_}; }
    void addScore(int points);
    int getCityBounus() const { return stageData_ ? stageData_->CityBounus : 0; }
    std::string getNowWaveClearMessage() const;
    engine::Rect ScreenRect() const; // the field
    engine::Rect EnemyRect() const;  // with what lies around it

    PMath::Xorshift& Random() { return random_; }
    EffectManager& EffectMan() const { return *effectMan_; }
    BulletManager& BulletMan() const { return *bulletMan_; }
    BlastWindManager& BlastMan() const { return *blastMan_; }
    MissileLine& MissileMan() const { return *missileMan_; }
    EnemySpawner& EnemySpawn() const { return *enemySpawner_; }
    GameUI& GameUi() const { return *gameUI_; }

    void created() override;
    void eachUpdate() override { state_.update(); }
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    int stateMain(int signal);
    int stateWaveClear(int signal);
    int stateCheckNext(int signal);
    int stateStartWave(int signal);
    int stateResult(int signal);
    int stateGameOver(int signal);
    int stateQuit(int signal);
    template <int (GameManager::*state)(int)>
    void go() {
        state_.transition(StateMachineBase::FSMBase::state<state>(this));
    }
    int end(int signal, GameUI::GameMode mode);
    void sweep();
    bool isLastWave() const { return enemySpawner_->WaveIndex() + 1 >= enemySpawner_->WaveMax(); }

    engine::Ref<EffectManager> effectMan_;
    engine::Ref<BulletManager> bulletMan_;
    engine::Ref<BlastWindManager> blastMan_;
    engine::Ref<MissileLine> missileMan_;
    engine::Ref<EnemySpawner> enemySpawner_;
    engine::Ref<GameUI> gameUI_;
    engine::Ref<ScoreManager> scoreMan_;
    engine::Ref<InputManager> inputMan_;
    engine::Ref<StageData> stageData_;
    PMath::Xorshift random_;
    int nextObjectId_ = 0;
    StateMachineBase::FSMBase state_;
    float stateTime_ = 0;
};

}
