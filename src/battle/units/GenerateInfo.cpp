/*
 * Fills the order for a group of enemies from the row of the wave table that a hash names. Two of
 * the constructors go through setup, and the one that takes a WaveGroup also writes the group id
 * it found back into that group. WaveManager and its table must exist before either runs.
 */
#include "battle/units/GenerateInfo.h"
#include "battle/areas/SplineModes.h"
#include "battle/areas/WaveGroup.h"
#include "battle/areas/WaveManager.h"
#include "battle/areas/WavePlacement.h"
#include "tables/battle/Wave_DataTableAccessor.h"

GenerateGroupInfo::GenerateGroupInfo() = default;
GenerateGroupInfo::GenerateGroupInfo(base::Hash hash, int level, int round) { setup(hash, level, round); }
// The parameter hides the member and is already moved from when the body runs, hence this->group.
GenerateGroupInfo::GenerateGroupInfo(std::shared_ptr<WaveGroup> group, int level, int round) : group(std::move(group)) {
    setup(this->group->groupIdHash, level, round);
    this->group->groupId = groupId;
}

bool GenerateGroupInfo::setup(base::Hash hash, int level, int round) {
    WaveManager& waves = *WaveManager::Instance();
    const Wave_DataTableAccessor& table = *waves.WaveTable();
    spline = waves.getBezierSpline(table.getSpline(hash));
    groupId = table.getKeyFromHash(hash).value_or("");
    formId = table.getFormation(hash);
    enemyId = table.getEnemy(hash);
    this->level = level;
    this->round = round;
    this->hash = hash;
    // Without an enemy the fields set above are kept, but the rest, such as actions and speed,
    // stay as they were.
    if (enemyId.empty()) return false;

    actions.clear();
    for (uint8_t action : table.getActions(hash)) actions.push_back(action);
    logic = table.getLogic(hash);
    wait = table.getInterval(hash);
    delay = table.getAppearDelay(hash);
    speed = table.getSpeed(hash);
    const auto turn = table.getAngle(hash), place = table.getPosition(hash);
    angles = {turn[0], turn[1], 0};
    position = {place[0], place[1], place[2]};
    placement = WavePlacement(int(table.getPlacement(hash)));
    interpolation = SplineWalkerInterpolation(int(table.getType(hash)));
    exclusions = int(table.getExclusions(hash));
    legionId = int(table.getLegionId(hash));
    shotApproveNumber = int(table.getShotApproveCount(hash));
    demoType = EnemyDemoTypeHelper::fromWarning(table.getWarning(hash));
    playSpawnFade = true;
    playSpawnFadeSeconds = 2.5f;
    generateType = EnemyGenerateType::Normal;
    return true;
}
