#include "screens/minigames/defense/GameManager.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/defense/Ground.h"
#include "screens/minigames/defense/Shots.h"

COMPONENT(Defense::GameManager)

namespace Defense {

using GameMode = GameUI::GameMode;
using Signal = StateMachineBase::FSMBase::Signal;

static engine::Ref<GameManager> manager;
engine::Ref<GameManager> GameManager::Instance() { return manager; }

void GameManager::created() { manager = this; }
void GameManager::destroyed() {
    if (manager == this) manager = nullptr;
}

void GameManager::fields(engine::Fields& f) {
    f("effectMan_", effectMan_);
    f("bulletMan_", bulletMan_);
    f("blastMan_", blastMan_);
    f("missileMan_", missileMan_);
    f("enemySpawner_", enemySpawner_);
    f("gameUI_", gameUI_);
    f("scoreMan_", scoreMan_);
    f("inputMan_", inputMan_);
}

void GameManager::sweep() {
    enemySpawner_->clear();
    blastMan_->clear();
    inputMan_->clear();
}

void GameManager::init(StageData* stage) {
    stageData_ = stage;
    isGameOver = isExitGame = false;
    bulletMan_->init();
    enemySpawner_->init(stage);
    scoreMan_->init();
    gameUI_->eraseCombo();
    sweep();
    Defense::playBGM(Defense::Instance()->assetData->bgmInfo.mainBgm);
    Defense::timeScale = 1;
    isFastLoop = false;
    random_.Seed(0); // each game is the same
    go<&GameManager::stateMain>();
}

void GameManager::addScore(int points) {
    if (!isFastLoop) scoreMan_->addScore(points);
}
std::string GameManager::getNowWaveClearMessage() const {
    const size_t wave = size_t(std::max(0, enemySpawner_->WaveIndex()));
    return stageData_ && wave < stageData_->clearMessage_.size() ? stageData_->clearMessage_[wave] : "OMEDETOU";
}

static engine::Rect around(engine::Vector2 size) { return {-size.x / 2, -size.y / 2, size.x, size.y}; }
engine::Rect GameManager::ScreenRect() const { return around(Defense::Instance()->assetData->designResolution); }
engine::Rect GameManager::EnemyRect() const {
    const AssetData& assets = *Defense::Instance()->assetData;
    return around(assets.designResolution + assets.enemyScreenRectMargin);
}

// --- its course

int GameManager::stateMain(int signal) {
    if (signal == Signal::ENTER) {
        gameUI_->requestGameMode(GameMode::Main);
        gameUI_->eraseCombo();
        enemySpawner_->requestStart();
        inputMan_->isEnable = isRunning = true;
    }
    if (signal == Signal::EXIT) isRunning = isFastLoop = false;
    if (signal != Signal::EXECUTE) return 0;
    if (inputMan_->IsQuitGame()) {
        go<&GameManager::stateGameOver>();
        return 0;
    }
    if ((bulletMan_->getGunnerCount() == 0 || bulletMan_->geCitiesCount() == 0) && Defense::timeScale < 6) {
        Defense::timeScale = 6;
        isFastLoop = true;
    }
    if (enemySpawner_->IsRunning() || enemySpawner_->EnemyCount() > 0 || blastMan_->BlastCount() > 0) return 0;
    bulletMan_->geCitiesCount() > 0 ? go<&GameManager::stateWaveClear>() : go<&GameManager::stateResult>();
    return 0;
}

int GameManager::stateWaveClear(int signal) {
    if (signal == Signal::ENTER) {
        Defense::timeScale = 1;
        inputMan_->isEnable = false;
        gameUI_->requestGameMode(GameMode::WaveClear);
        gameUI_->Waveclear().requestStartDisp();
        Defense::playSE(Defense::Instance()->assetData->seList.waveClear);
    }
    if (signal == Signal::EXECUTE && !gameUI_->Waveclear().IsRunning()) go<&GameManager::stateCheckNext>();
    return 0;
}

int GameManager::stateCheckNext(int signal) {
    if (signal == Signal::ENTER) {
        gameUI_->requestGameMode(GameMode::Wait);
        stateTime_ = 0.5f;
        Defense::Instance()->shakeDisplay();
        if (!isLastWave() && stageData_->isGunnerReborn) bulletMan_->AllGunnerReborn();
        if (!isLastWave() && stageData_->isCityReborn) bulletMan_->AllCityReborn();
    }
    if (signal == Signal::EXECUTE && (stateTime_ -= Defense::DeltaTime()) <= 0)
        isLastWave() ? go<&GameManager::stateResult>() : go<&GameManager::stateStartWave>();
    return 0;
}

int GameManager::stateStartWave(int signal) {
    if (signal == Signal::ENTER) {
        gameUI_->requestDispWaveStart(enemySpawner_->WaveIndex() + 2);
        stateTime_ = 2;
    }
    if (signal == Signal::EXECUTE && (stateTime_ -= Defense::DeltaTime()) <= 0) go<&GameManager::stateMain>();
    return 0;
}

int GameManager::stateResult(int signal) { return end(signal, GameMode::Result); }
int GameManager::stateGameOver(int signal) { return end(signal, GameMode::GameOver); }

int GameManager::end(int signal, GameMode mode) {
    constexpr int LastToLose = 3; // waves: nobody has to lift a finger for the first ones
    if (signal == Signal::ENTER) {
        Defense::record(scoreMan_->Score(), enemySpawner_->WaveIndex() >= LastToLose);
        Defense::timeScale = 1;
        gameUI_->requestGameMode(mode);
        inputMan_->isEnable = isRunning = false;
        isGameOver = true;
        stateTime_ = 0.5f;
        Defense::playBGM(Defense::Instance()->assetData->bgmInfo.gameoverBgm);
    }
    if (signal != Signal::EXECUTE) return 0;
    stateTime_ -= Defense::DeltaTime();
    if (stateTime_ <= 0 && inputMan_->IsShortTaped()) go<&GameManager::stateQuit>();
    return 0;
}

int GameManager::stateQuit(int signal) {
    if (signal == Signal::ENTER) {
        sweep();
        isExitGame = true;
    }
    return 0;
}

}
