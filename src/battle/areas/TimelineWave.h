#pragma once
#include "battle/areas/SplineModes.h"
#include "battle/areas/WavePlacement.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <array>

class BezierSpline;
class EnemyActionCtrl;
class SplineWalker;
class UnitActionData;
enum class UnitActionCategory : int16_t;

// For who designs stages: one row of a wave table, on an object that is named after the row. It can be written to the
// table and played at once, without a battle.
class TimelineWave : public ComponentEx {
public:
    const std::string& description() const { return description_; }
    const std::string& condition() const { return condition_; }
    const std::string& enemyId() const { return enemyId_; }
    int legionId() const { return legionId_; }
    WavePlacement wavePlacement() const { return wavePlacement_; }
    float spawnTime() const { return spawnTime_; }
    engine::Vector3 offsetPosition() const { return offsetPosition_; }
    engine::Vector2 offsetAngles() const { return offsetAngles_; }
    int exclusions() const { return exclusions_; }
    std::vector<int> triggers() const { return triggers_; }
    std::vector<int> triggerIds() const { return triggers_.empty() ? std::vector{0} : triggers_; }
    std::string warning() const { return warning_.empty() ? "none" : warning_; }
    int id() const; // 0: the object's name is no number

    // On the timeline, which runs ahead of the object.
    float spawnDistance() const { return spawnTime_ * scrlSpeed; }
    engine::Vector3 spawnPosition() const;
    float scrlSpeed = 0;

    base::Value ToJson() const;
    std::string ToPHP() const;
    std::string ToPHPHash() const;

    // --- the preview

    void PlaySimulate(engine::Object* enemyBase, engine::Transform* unitFolder, engine::Transform* player,
                      engine::Transform* camera);
    void StopSimulate(); // also by itself, once all enemies are gone
    void update();       // once a frame
    bool isSpawned() const { return instSplineWalker_; }
    SplineWalker* splineWalker() const { return instSplineWalker_; } // the formation
    bool playCategoryAction(int index, UnitActionCategory category); // false: there is none
    bool request = false;

    struct ShotGizmo {
        engine::Vector3 position;
        engine::Quaternion rotation;
        float time = 1; // that it is still to be seen
    };

    TimelineWave();
    ~TimelineWave() override;
    void fields(engine::Fields& f) override;

private:
    void addMember(int index, engine::Object* enemyBase, engine::Transform* unitFolder);
    void followFormation();
    void playNext(int index);
    bool updateMember(int index, float before); // false: it is gone

    std::string description_ = "wave", enemyId_, condition_ = "waitStartSignal", decideFunc_, defeatFunc_,
                bgmName_ = "none", warning_ = "none";
    engine::Ref<engine::Object> model_;
    engine::Ref<BezierSpline> bezierSpline_;
    engine::Ref<SplineWalker> splineWalker_;
    SplineWalkerInterpolation interpolation_{};
    WavePlacement wavePlacement_{};
    std::array<engine::Ref<UnitActionData>, 4> actionDatas_; // by category
    engine::Vector3 offsetPosition_;
    engine::Vector2 offsetAngles_;
    int underLevel_ = -1, upperLevel_ = -1, logic_ = 0, shotApproveCount_ = 0, legionId_ = 0;
    float spawnTime_ = 0, delayTime_ = 0, speed_ = 0;
    std::array<int, 4> actions_{};
    std::vector<std::string> decideArg_;
    std::vector<int> triggers_;
    bool exclusions_ = false;

    engine::Ref<SplineWalker> instSplineWalker_;
    engine::Ref<BezierSpline> instBezierSpline_;
    std::vector<std::shared_ptr<EnemyActionCtrl>> enemyActionCtrls_; // one for each place of the formation
    std::vector<UnitActionCategory> actionCategories_;               // Max: it has played all
    std::vector<ShotGizmo> shotGizmos_;
    float time_ = 0;
};

// The waves of an area, as its children.
class TimelineArea : public ComponentEx {
public:
    float scrlSpeed() const { return scrlSpeed_; }
    engine::Transform* player() const { return player_; }
    engine::Transform* camera() const { return camera_; }
    const std::string& description() const { return description_; }
    std::vector<engine::Ref<TimelineWave>> waves() const;

    base::Value ToJson() const; // as the table is stored
    std::string ToPHP() const;  // for the server

    void fields(engine::Fields& f) override;

    float time = 0, startTime = 0;
    std::vector<engine::Ref<TimelineWave>> selectedWaves;

private:
    float scrlSpeed_ = 0;
    engine::Ref<engine::Transform> player_, camera_; // stand for those of the battle
    std::string description_;
};

// What tools keep beside an area.
struct TimelineAreaData {
    std::map<std::string, base::Value> waveDatas;
};
