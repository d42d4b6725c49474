#include "screens/minigames/golf/Drives.h"
#include "engine/Random.h"
#include <algorithm>
#include <cmath>

namespace Scenario::MiniGame::TapAction::DrivingContest {

using engine::Random;

constexpr float Pi = 3.1415927f, Degrees = 57.29578f;

void PlayPrm::setup(float baseValue, float powerTime, float criticalValue, engine::Vector2 criticalSpot,
                    float spinTarget, float spinTime) {
    BaseValue = baseValue;
    PowerGaugeSpeed = powerTime;
    CriticalValue = criticalValue;
    CriticalSpot = criticalSpot;
    SpinTarget = spinTarget;
    SpinGaugeSpeed = spinTime;
    reset();
}
void PlayPrm::reset() {
    Score = PowerValue = SpinValue = 0;
    IsPowerHighRank = false;
}

static bool isCritical(const PlayPrm& drive, float gauge) {
    return drive.CriticalSpot.x <= gauge && gauge <= drive.CriticalSpot.y;
}

float PlayPrm::setPowerValue(float gauge) { return PowerValue = isCritical(*this, gauge) ? CriticalValue : gauge; }

int PlayPrm::calcPowerGaugeRank(float gauge) {
    int grade = -1;
    for (int i = 0; i < GAUGE_RANGE_COUNT; ++i)
        if (GaugeRange[size_t(i)].x < gauge && gauge <= GaugeRange[size_t(i)].y) grade = i;
    if (isCritical(*this, gauge)) grade = GAUGE_RANGE_COUNT;
    IsPowerHighRank = grade >= 2;
    return grade;
}

int PlayPrm::calcSpinGaugeRank(float gauge) const {
    int grade = -1;
    for (int i = 0; i < SPIN_MARKER_COUNT; ++i) {
        const auto [centre, radius] = SpinMarker[size_t(i)];
        if (centre - radius < gauge && gauge <= centre + radius) grade = i;
    }
    return grade;
}

float PlayPrm::getSpinDiff() const { return 1 - std::abs(SpinTarget - SpinValue); }
float PlayPrm::calcScore() {
    Evaluation = PowerValue * getSpinDiff();
    return Score = BaseValue * Evaluation;
}

float PlayPrm::getMaxScore(const Drives& drives) { return std::ranges::max(drives, {}, &PlayPrm::Score).Score; }
float PlayPrm::getMaxEvaluation(const Drives& drives) {
    return std::ranges::max(drives, {}, &PlayPrm::Evaluation).Evaluation;
}
float PlayPrm::getSpin2WindDirRad(float spin) { return spin * Pi - Pi / 2; }
float PlayPrm::getSpin2WindDirDeg(float spin) { return spin * Pi * Degrees - 90; }

// --- ranks

void ScoreEvaluation::setup(int rank, float threshold) {
    if (rank >= 0 && rank < int(thresholdList_.size())) thresholdList_[size_t(rank)] = threshold;
}
int ScoreEvaluation::getRank(float evaluation) const {
    for (int rank = int(thresholdList_.size()) - 1; rank > 0; --rank)
        if (evaluation >= thresholdList_[size_t(rank)]) return rank;
    return 0;
}

// --- flights

bool EffectPrm::setupShotPrm(int index, const Flight& told) {
    if (index < 0 || index >= int(flights_.size())) return false;
    flights_[size_t(index)] = told;
    return true;
}

void EffectPrm::setupPlayPrm(const PlayPrm& drive, int rank) {
    isFore = rank == 0;
    if (!isFore) {
        flight = flights_.at(size_t(rank - 1));
        AzimuthAngle = azimuthAngleMax_ * PlayPrm::getSpin2WindDirDeg(drive.SpinValue) / 90;
        return;
    }
    const float up = Random::range(20.f, 27.f);
    const float aside = Random::range(27.f, 30.f);
    AzimuthAngle = Random::range(0, 2) == 1 ? -aside : aside;
    flight = {up, Random::range(100.f, 200.f), 6, 50, 3, 1};
}

float EffectPrm::ForeScore() { return Random::range(100.f, 200.f); }

}
