#pragma once
#include "base/Hash.h"
#include "battle/enemies/EnemyBaseTypes.h"
#include "battle/enemies/EnemyDemoType.h"
#include "engine/Math.h"
#include "engine/Object.h"
#include <memory>
#include <string>
#include <vector>

class FormCtrl;
class UnitBase;
class WaveGroup;
enum class SplineWalkerInterpolation : int;
enum class WavePlacement : int;

// Asks the registry for one enemy.
struct GenerateEnemyInfo {
    engine::Ref<UnitBase> ownerUnit; // who summons it
    engine::Ref<FormCtrl> formCtrl;
    std::string enemyId;
    int level = 1, round = 1;
    engine::Vector3 position;
    std::string groupId = "-1"; // a decimal number
    int index = -1;             // in its group; -1: the next running number
    EnemyNodeType nodeType = EnemyNodeType::None;
    engine::Ref<engine::Transform> traceNode; // which it keeps to
    float speed = 0;
    float wait = 0;
    bool onPath = false;
    std::vector<int> actions{-1, -1, -1, -1}; // by UnitActionCategory
    int logic = -1;
    int exclusions = 0, legionId = 0;
    EnemyDemoType demoType = EnemyDemoType::None;
    float createTime = 0; // when it appears, on the area's clock
    bool playSpawnFade = true;
    float playSpawnFadeSeconds = 2.5f;
    EnemyGenerateType generateType = EnemyGenerateType::Normal;
};

// Asks the registry for a formation full of enemies.
struct GenerateGroupInfo {
    GenerateGroupInfo();
    GenerateGroupInfo(base::Hash hash, int level, int round);
    GenerateGroupInfo(std::shared_ptr<WaveGroup> group, int level, int round);
    bool setup(base::Hash hash, int level, int round); // from a row of the stage's wave table; false: it has no enemy

    engine::Ref<engine::Object> spline; // the path that they move along
    engine::Ref<engine::Object> parent; // which they follow
    std::string formAttachNode;         // a node below it
    std::string groupId;
    std::string formId;
    std::string enemyId; // "": nobody comes
    int level = 1, round = 1;
    std::vector<int> actions;
    int logic = 0;
    float wait = 0;  // from now until the first comes
    float delay = 0; // from one to the next
    float speed = 0;
    engine::Vector3 angles, position;
    WavePlacement placement{};
    SplineWalkerInterpolation interpolation{};
    int exclusions = 0, legionId = 0;
    int index1st = 0;
    int shotApproveNumber = 0; // how many may shoot at once
    EnemyDemoType demoType = EnemyDemoType::None;
    bool playSpawnFade = true;
    float playSpawnFadeSeconds = 2.5f;
    std::shared_ptr<WaveGroup> group;
    base::Hash hash;
    EnemyGenerateType generateType = EnemyGenerateType::Normal;
};
