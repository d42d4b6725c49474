#include "screens/minigames/defense/Stage.h"
#include "core/Diagnostics.h"
#include "engine/Object.h"

DATA_ASSET(Defense::BlastSequence)
DATA_ASSET(Defense::EnemyCurveData)
DATA_ASSET(Defense::WaveData)
DATA_ASSET(Defense::StageData)
DATA_ASSET(Defense::AssetData)

namespace Defense {

void BlastSequence::BlastDisp::fields(engine::Fields& f) {
    f("position", position);
    f("filpX", filpX);
    f("filpY", filpY);
    f("isBig", isBig);
}
void BlastSequence::Item::fields(engine::Fields& f) {
    f("time", time);
    f("infos", infos);
}
void EnemyCurveData::fields(engine::Fields& f) {
    f("duration", duration);
    f("timeScale", timeScale);
    f("curveX", curveX);
    f("curveY", curveY);
    f("invertX", invertX);
    f("invertY", invertY);
    f("invertXIfRightPosition", invertXIfRightPosition);
}
void EnemyData::fields(engine::Fields& f) {
    f("enemyId", enemyId);
    f("type", type);
    f("blastSequence", blastSequence);
    f("speed", speed);
    f("hp", hp);
    f("debris", debris);
    f("score", score);
    f("spawnCount", spawnCount);
    f("hitEffect", hitEffect);
    f("destroyEffect", destroyEffect);
    f("curveData", curveData);
}
void WaveData::Line::fields(engine::Fields& f) {
    f("startAt", startAt);
    f("enemyType", enemyType);
    f("xpos", xpos);
    f("dir", dir);
    f("speed", speed);
}
void StageData::fields(engine::Fields& f) {
    f("isGunnerReborn", isGunnerReborn);
    f("isCityReborn", isCityReborn);
    f("CityBounus", CityBounus);
    f("enemyList_", enemyList_);
    f("waveList_", waveList_);
    f("clearMessage_", clearMessage_);
}
void AssetData::BgmInfo::fields(engine::Fields& f) {
    f("titleBgm", titleBgm);
    f("mainBgm", mainBgm);
    f("gameoverBgm", gameoverBgm);
}
void AssetData::SeList::fields(engine::Fields& f) {
    f("playerShot", playerShot);
    f("missileAppear", missileAppear);
    f("blast", blast);
    f("baseBroken", baseBroken);
    f("hitShot", hitShot);
    f("waveClear", waveClear);
}
void AssetData::fields(engine::Fields& f) {
    f("designResolution", designResolution);
    f("spawnUfoMinY", spawnUfoMinY);
    f("spawnUfoMaxY", spawnUfoMaxY);
    f("enemyScreenRectMargin", enemyScreenRectMargin);
    f("enemyDamageTime", enemyDamageTime);
    f("enemyDamageColor", enemyDamageColor);
    f("enemyDamageColorRatio", enemyDamageColorRatio);
    f("bgmInfo", bgmInfo);
    f("seList", seList);
    f("prefix", prefix);
    f("resourceList", resourceList);
}

engine::Object* AssetData::getResource(const std::string& id) const {
    for (engine::Object* known : resourceList)
        if (known && known->name() == prefix + id) return known;
    Diagnostics::Error::stop("指定のリソースが見つからない: " + id);
    return nullptr;
}

}
