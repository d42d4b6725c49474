#pragma once
#include "engine/Curve.h"
#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/files/DataAsset.h"

// What comes down on the cities, and when.
namespace Defense {

// Names what can hit enemies, or all that belongs to one burst.
struct ObjectId {
    int value = 0;
    auto operator<=>(const ObjectId&) const = default;
};

// How something bursts: winds at their places, one after the other.
class BlastSequence : public engine::DataAsset {
public:
    struct BlastDisp {
        engine::Vector2 position;
        bool filpX = false, filpY = false, isBig = false;
        void fields(engine::Fields& f);
    };
    struct Item {
        float time = 0; // seconds after the burst
        std::vector<BlastDisp> infos;
        void fields(engine::Fields& f);
    };
    std::vector<Item> items;
    void fields(engine::Fields& f) override { f("items", items); }
};

enum class EnemyType { Fall, UFO, Boss, Bomb, Straight };
ENUM_NAMES(EnemyType, {"Fall", 0}, {"UFO", 1}, {"Boss", 2}, {"Bomb", 3}, {"Straight", 4})

class EnemyCurveData : public engine::DataAsset {
public:
    float duration = 1, timeScale = 1;
    engine::Curve curveX, curveY; // from where it began
    bool invertX = false, invertY = false, invertXIfRightPosition = true;
    void fields(engine::Fields& f) override;
};

struct EnemyData {
    std::string enemyId;
    EnemyType type = EnemyType::Fall;
    engine::Ref<BlastSequence> blastSequence;
    float speed = 64;
    float hp = 0;
    float debris = 0.35f; // seconds for which it lies there
    int score = 0;
    int spawnCount = -1; // so many split off from it
    std::string hitEffect, destroyEffect;
    engine::Ref<EnemyCurveData> curveData; // in place of its type's motion
    void fields(engine::Fields& f);
};

class WaveData : public engine::DataAsset {
public:
    struct Line {
        float startAt = 0;
        int enemyType = 0; // of the stage's list; below 0: nobody
        float xpos = -1;   // -1: anywhere; a saucer's height
        engine::Vector2 dir{0, -1};
        float speed = 64;
        void fields(engine::Fields& f);
    };
    std::vector<Line> lineData_;
    void fields(engine::Fields& f) override { f("lineData_", lineData_); }
};

class StageData : public engine::DataAsset {
public:
    bool isGunnerReborn = true, isCityReborn = true; // before each wave
    int CityBounus = 1000;
    std::vector<std::string> enemyList_{"ene_001_01", "ene_001_02", "ene_001_03", "",           "",
                                        "",           "",           "",           "",           "ene_003_01",
                                        "ene_004_01", "ene_005_01", "ene_006_01", "ene_007_01", "ene_008_01"};
    std::vector<engine::Ref<WaveData>> waveList_;
    std::vector<std::string> clearMessage_; // of each wave
    void fields(engine::Fields& f) override;
};

// Sizes, colours, sounds and templates.
class AssetData : public engine::DataAsset {
public:
    struct BgmInfo {
        std::string titleBgm, mainBgm, gameoverBgm;
        void fields(engine::Fields& f);
    };
    struct SeList {
        std::string playerShot, missileAppear, blast, baseBroken, hitShot, waveClear;
        void fields(engine::Fields& f);
    };
    engine::Vector2 designResolution{342, 608};
    float spawnUfoMinY = 240, spawnUfoMaxY = 608;
    engine::Vector2 enemyScreenRectMargin{16, 16};
    float enemyDamageTime = 0.1f, enemyDamageColorRatio = 1;
    engine::Colour enemyDamageColor{0, 0, 0, 1};
    BgmInfo bgmInfo;
    SeList seList;

    engine::Object* getResource(const std::string& id) const; // null: there is none, and that is reported
    void fields(engine::Fields& f) override;

private:
    std::string prefix = "sgm_0004_";
    std::vector<engine::Ref<engine::Object>> resourceList;
};

}
