#pragma once
#include "engine/Math.h"
#include <array>
#include <string>

// What two taps make of a drive: how much power, how well the spin met the wind, and how the ball flies for it.
namespace Scenario::MiniGame::TapAction::DrivingContest {

constexpr int PLAY_COUNT = 3;

// One drive: what the script asks of the player, and what came of it.
struct PlayPrm {
    static constexpr int GAUGE_RANGE_COUNT = 3, SPIN_MARKER_COUNT = 3;
    using Drives = std::array<PlayPrm, PLAY_COUNT>;

    float BaseValue = 0;          // the score of a perfect drive
    float PowerGaugeSpeed = 0;    // seconds from empty to full
    float CriticalValue = 0;      // the power that the critical spot gives
    engine::Vector2 CriticalSpot; // from and to, both included
    float SpinTarget = 0;
    float SpinGaugeSpeed = 0;                                  // seconds from one end to the other
    std::array<engine::Vector2, GAUGE_RANGE_COUNT> GaugeRange; // from and to, of the power's grades
    std::array<engine::Vector2, SPIN_MARKER_COUNT> SpinMarker; // centre and radius
    std::array<bool, SPIN_MARKER_COUNT> VisibleSpinMarker{};
    float PowerValue = 0, SpinValue = 0;
    bool IsPowerHighRank = false;
    float Score = 0;
    float Evaluation = -1; // below 0: not yet played
    std::string ShotVoiceId;

    void setup(float baseValue, float powerTime, float criticalValue, engine::Vector2 criticalSpot, float spinTarget,
               float spinTime);
    void reset();
    float setPowerValue(float gauge);
    int calcPowerGaugeRank(float gauge);      // -1: none; 3: the critical spot
    int calcSpinGaugeRank(float gauge) const; // -1: none
    float getSpinDiff() const;                // 1 where it meets the target
    float calcScore();

    static float getMaxScore(const Drives& drives);
    static float getMaxEvaluation(const Drives& drives);
    static float getSpin2WindDirRad(float spin); // from left to right
    static float getSpin2WindDirDeg(float spin);
};

// From which evaluation on a drive has which rank. Below that of rank 1 it is a miss.
class ScoreEvaluation {
public:
    void setup(int rank, float threshold); // others than 0 to 4 are nobody's
    int getRank(float evaluation) const;

private:
    std::array<float, 5> thresholdList_{};
};

// How the ball flies, by rank.
struct EffectPrm {
    struct Flight {
        float ElevationAngle = 20, InitialVelocity = 200;
        float Drag = 6; // seconds in which the way ahead loses half its speed
        float WindPower = 50;
        float MeasureTime = 7; // in which the score counts up
        float LifeTime = 5;    // of the ball
    };
    Flight flight; // the present one
    float AzimuthAngle = 0;
    bool isFore = false; // it goes anywhere

    void setupFixedPrm(float azimuthMax) { azimuthAngleMax_ = azimuthMax; }
    bool setupShotPrm(int index, const Flight& flight); // of rank index + 1; false: there is none
    void setupPlayPrm(const PlayPrm& drive, int rank);
    static float ForeScore();

private:
    std::array<Flight, 4> flights_{Flight{20, 100}, Flight{}, Flight{}, Flight{20, 300}};
    float azimuthAngleMax_ = 10;
};

}
