/*
 * Runs a timed game from the title to its end and settles what happens between ships, bullets and
 * items. A state machine switches between title and play; entering play empties the pools, sends
 * the player out and starts the waves, and running out of time or the retry button leads back to
 * the title. Each frame goes from input and state through waves, clock and movement to hits,
 * deaths and pickups, which work on the positions just reached. Score, clock and the player
 * pointer are shared with the enemies and waves, and setup must come before the first update.
 */
#include "screens/minigames/shooting/GameManager.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "screens/minigames/shooting/Shooting.h"
#include "screens/minigames/shooting/Waves.h"
#include "ui/input/FingerInput.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include <cmath>

COMPONENT(Shooting::ScoreManager)
COMPONENT(Shooting::TimeManager)
COMPONENT(Shooting::ExitBtn)
COMPONENT(Shooting::GameManager)

namespace Shooting {

using engine::Vector2;
using Game = ::Shooting::Shooting;
using FSM = StateMachineBase::FSMBase;

// --- the score

void ScoreManager::fields(engine::Fields& f) { f("scoreLabel_", scoreLabel_); }
// The high score isn't touched, so it lasts from run to run.
void ScoreManager::clear() {
    powupLevel = deadCount = 0;
    score_ = 0;
    isGameOver_ = false;
    if (scoreLabel_) scoreLabel_->setTargetValue(0, true);
}
void ScoreManager::addScore(uint32_t amount) {
    // Closed from the end of one run until clear opens the next, so late points can't change a
    // result already reported.
    if (isGameOver_) return;
    score_ += amount;
    if (scoreLabel_) scoreLabel_->setTargetValue(int64_t(score_));
}
void ScoreManager::onGameOver() {
    isGameOver_ = true;
    highScore_ = std::max(highScore_, score_);
    // The best of the runs is handed out, not the last: after 500 and then 300 it is still 500.
    Game::score = highScore_;
}

// --- the clock

void TimeManager::fields(engine::Fields& f) {
    f("minLabel_", minLabel_);
    f("secLabel_", secLabel_);
}
void TimeManager::setTimeValue(int seconds, bool isImmediate) {
    showingTime_ = seconds;
    // 90 seconds are shown as 1 and 30.
    if (minLabel_) minLabel_->setValue(seconds / 60, isImmediate);
    if (secLabel_) secLabel_->setValue(seconds % 60, isImmediate);
}
void TimeManager::setTimer(float seconds) {
    time_ = seconds;
    // Sets the time without starting the clock. Rounding up shows a begun second in full.
    setTimeValue(int(std::ceil(seconds)), true);
}
void TimeManager::stop(bool isReset) {
    isStarted_ = false;
    // This also makes IsTimeOver true, so a new run has to set the timer before the time is
    // checked.
    if (isReset) setTimer(0);
}
void TimeManager::update(float dt) {
    if (!isStarted_ || time_ <= 0) return;
    time_ -= dt;
    // 0.4 seconds left still count as 1, so zero is only reached when the time is really up. The
    // floor at 0 covers a frame that goes past it.
    const int seconds = std::max(0, int(std::ceil(time_)));
    // The labels are written only when the whole second changes, not in each frame.
    if (seconds != showingTime_) setTimeValue(seconds, false);
    if (seconds == 0) isStarted_ = false;
}

// --- a button

bool ExitBtn::update(const InputSystem::FingerInput& finger) {
    if (!object()->isActiveInHierarchy() || !finger.IsLastTapped || !finger.LastTappedParam.isShortTap) return false;
    // Made at the first tap, and kept for later ones.
    if (!rtt_) rtt_.emplace(rectTransform());
    Vector2 size, offset;
    rtt_->getSizeAndOffsetPosOfScreen(size, offset);
    // What counts is where the finger came down, measured from the rectangle's corner; the edges
    // themselves are outside.
    const Vector2 at = finger.LastTappedParam.beginPos - offset;
    return at.x > 0 && at.y > 0 && at.x < size.x && at.y < size.y;
}

// --- a run

GameManager* GameManager::Instance() {
    const auto running = Game::Instance();
    // Null when no game is running, so callers outside of one must check.
    return running ? running->Manager() : nullptr;
}

void GameManager::fields(engine::Fields& f) {
    f("timeSecond_", timeSecond_);
    f("titleBgm_", titleBgm_);
    f("gameBgm_", gameBgm_);
    f("scoreMan_", scoreMan_);
    f("timeMan_", timeMan_);
    f("bossMan_", bossMan_);
    f("unitMan_", unitMan_);
    f("bulletMan_", bulletMan_);
    f("itemMan_", itemMan_);
    f("waveMan_", waveMan_);
    f("fxMan_", fxMan_);
    f("fxPtcMan_", fxPtcMan_);
    f("background_", background_);
    f("playerUnitInfo_", playerUnitInfo_);
    f("retryBtn_", retryBtn_);
}

// Prepares the pools and the background once; runs later only empty the pools. The returned stream
// comes from the waves.
engine::Stream<engine::Unit> GameManager::setup(OnGameOver onGameOver, std::function<void()> onRetry) {
    onGameOver_ = std::move(onGameOver);
    onRetry_ = std::move(onRetry);
    retryBtn_->setShown(false);
    state_.transition(FSM::state<&GameManager::stateTitle>(this));
    scoreMan_->clear();
    timeMan_->stop(true);
    for (ParticleBase::Manager* pool :
         std::initializer_list<ParticleBase::Manager*>{unitMan_, bulletMan_, itemMan_, fxMan_, fxPtcMan_})
        pool->setup();
    background_->setup();
    return waveMan_->setup();
}

int GameManager::stateTitle(int signal) {
    if (signal == FSM::Signal::ENTER) {
        Game::playBGM(Game::titleBgm.empty() ? titleBgm_ : Game::titleBgm);
        // A start asked for before the title is entered is dropped, and each run needs a new
        // beginGame.
        isStarted_ = false;
    }
    if (signal == FSM::Signal::EXECUTE && isStarted_) state_.transition(FSM::state<&GameManager::statePlay>(this));
    return 0;
}

int GameManager::statePlay(int signal) {
    if (signal == FSM::Signal::ENTER) beginRun();
    if (signal == FSM::Signal::EXIT) retryBtn_->setShown(false);
    if (signal == Signal::RetryButtonDown) onRetryButtonDown();
    // The clock is updated after the state, so the frame in which it reaches zero still counts its
    // hits and pickups, and the run ends in the next.
    if (signal == FSM::Signal::EXECUTE && timeMan_->IsTimeOver()) {
        Game::isPlayed = true;
        Game::stopAllSE();
        Game::stopBGM();
        dismissPlayer();
        GameOver();
    }
    return 0;
}

// The pools are emptied before the sortie, since the player's ship is itself in one of them. The
// timer must be set before the time is checked, or its old zero would end the run at once. The
// waves begin last, as patterns such as PatternOtherSide look for the player when they begin.
void GameManager::beginRun() {
    for (ParticleBase::Manager* pool :
         std::initializer_list<ParticleBase::Manager*>{unitMan_, bulletMan_, itemMan_, fxMan_, fxPtcMan_})
        pool->removeAll();
    bossMan_->removeAll();
    scoreMan_->clear();
    timeMan_->setTimer(timeSecond_);
    Game::playBGM(Game::gameBgm.empty() ? gameBgm_ : Game::gameBgm);
    sortie(0);
    waveMan_->begin();
    retryBtn_->setShown(true);
}

void GameManager::sortie(float delaySec) {
    // If no ship could be spawned the cast gives null, so users of player_ have to check it.
    player_ = dynamic_cast<Unit::ControllerPlayer*>(unitMan_->spawn(*playerUnitInfo_, {0, -3}, delaySec));
}
void GameManager::dismissPlayer() {
    // The pointer is cleared before the ship is freed, so nothing called on the way finds a player
    // that is going. A second call does nothing.
    if (auto* player = std::exchange(player_, nullptr)) player->Target().attachMeFree();
}

// The high score must be brought up to date before the callback reads it, and the callback comes
// last, once the waves have been told and the title is on its way.
void GameManager::GameOver() {
    scoreMan_->onGameOver();
    waveMan_->onGameOver();
    state_.transition(FSM::state<&GameManager::stateTitle>(this));
    if (onGameOver_) onGameOver_(scoreMan_->Score(), scoreMan_->HighScore());
}
// A run given up this way doesn't reach ScoreManager::onGameOver, so it leaves the high score as
// it was.
void GameManager::onRetryButtonDown() {
    Game::stopAllSE();
    Game::stopBGM();
    timeMan_->stop(true);
    waveMan_->stop();
    dismissPlayer();
    state_.transition(FSM::state<&GameManager::stateTitle>(this));
    if (onRetry_) onRetry_();
}

void GameManager::update(float dt, const InputSystem::FingerInput& finger) {
    if (retryBtn_->update(finger)) state_.call(Signal::RetryButtonDown);
    state_.update();
    waveMan_->update(dt);
    timeMan_->update(dt);
    bossMan_->update(dt);
    for (ParticleBase::Manager* pool :
         std::initializer_list<ParticleBase::Manager*>{unitMan_, bulletMan_, itemMan_, fxMan_, fxPtcMan_})
        pool->update(dt);
    background_->update(dt, *Game::Instance()->DisplayManager());
    // Hits only take hit points; the dead are removed afterwards in one place, so one killed by
    // several bullets is scored once.
    hitUnits(dt);
    buryUnits();
    pickItems();
}

// --- who hits whom

static bool isWithin(Vector2 way, float reach) { return way.lengthSquared() <= reach * reach; }

void GameManager::spray(const Bullet::ElemNode& bullet) {
    // Bullets whose model names no such effect leave nothing.
    if (const auto* sparks = bullet.info->ColFx()) sparks->spawn(*fxPtcMan_, bullet.pos, bullet.v, 1.5f);
}

void GameManager::hitUnits(float dt) {
    for (Unit::ElemNode* unit = unitMan_->ActiveNodes(); unit; unit = unit->next()) {
        const auto* player = dynamic_cast<Unit::ControllerPlayer*>(unit->controller.get());
        // While the player can't be hit, bullets fly through and aren't used up.
        if (player && player->isNoHit) continue;
        const auto* enemy = dynamic_cast<Unit::ModelInfoEnemy*>(unit->info);
        if (enemy && player_ && !player_->isNoHit) {
            const float reach = enemy->colRadius + player_->Info().colRadius;
            if ((unit->pos - player_->Pos()).lengthSquared() < reach * reach)
                player_->Target().damage(enemy->AtkPower() * dt);
        }
        for (Bullet::ElemNode* bullet = bulletMan_->ActiveNodes(); bullet;) {
            // Read before the bullet may be freed, as freeing takes it out of the list being
            // walked.
            Bullet::ElemNode* next = bullet->next();
            // Each side's bullets only meet the other side.
            if (bullet->isPlayers != (player != nullptr) &&
                isWithin(unit->pos - bullet->pos, unit->info->colRadius + bullet->info->colRadius)) {
                unit->damage(bullet->info->Power());
                spray(*bullet);
                bullet->attachMeFree();
            }
            bullet = next;
        }
    }
}

// Those behind the player wait for the next frame.
void GameManager::buryUnits() {
    for (Unit::ElemNode* unit = unitMan_->ActiveNodes(); unit;) {
        Unit::ElemNode* next = unit->next();
        if (unit->hp <= 0) {
            if (auto* effect = unit->info->DeathFx()) fxMan_->spawn(*effect, unit->pos);
            if (player_ && unit == &player_->Target()) {
                dismissPlayer();
                ++scoreMan_->deadCount;
                // The new ship goes into the very list being walked, so the walk ends here. It
                // comes after a second's delay, and the power-ups stay.
                return sortie(1);
            }
            // Place and model are taken while the node is still this unit's, and it is freed last.
            const Vector2 where = unit->pos;
            const auto* enemy = dynamic_cast<Unit::ModelInfoEnemy*>(unit->info);
            unit->notifyKilledByPlayer();
            // Only units with an enemy's model drop items and give points.
            if (enemy) {
                enemy->ItemDropInfo().spawn(*itemMan_, where);
                scoreMan_->addScore(enemy->score);
            }
            unit->attachMeFree();
        }
        unit = next;
    }
}

// A ship that isn't there yet would lose what it picks up with its sortie.
void GameManager::pickItems() {
    if (!player_ || player_->IsWaiting()) return;
    for (Item::ElemNode* item = itemMan_->ActiveNodes(); item;) {
        Item::ElemNode* next = item->next();
        const Item::ModelInfo& info = *item->info;
        if (isWithin(player_->Pos() - item->pos, info.colRadius + player_->Info().colRadius)) {
            if (info.Mode() == Item::ModelInfo::ModeType::SpdUp)
                Diagnostics::Error::stop("invalid item type:SpdUp");
            else
                scoreMan_->addScore(info.score);
            // A power-up raises the level on top of its score. There is no upper limit here;
            // PatternBoss compares the level with the player's PowerUpNum before it sends more.
            if (info.Mode() == Item::ModelInfo::ModeType::PowUp) ++scoreMan_->powupLevel;
            Game::playSE(info.seName);
            if (info.PickFx()) fxPtcMan_->spawn(*info.PickFx(), player_->Pos());
            item->attachMeFree();
        }
        item = next;
    }
}

}
