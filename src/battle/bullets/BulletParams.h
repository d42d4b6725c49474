#pragma once
#include "base/Hash.h"
#include "battle/bullets/BulletTypes.h"
#include "battle/bullets/KnockBackType.h"
#include "core/MathUtil.h"
#include <memory>
#include <string>
#include <vector>

// How a bullet flies. Distances are of a frame at 60 a second, times are seconds. Each flight has its own copy.
struct BulletBallistics {
    BulletType typeId{};
    float speed = 0; // of a satellite: rounds a second
    float accel = 0, accelStart = 0, speedMax = 999;
    float lifeTime = 0;
    float rangeMax = 999;
    float rangeMin = 0; // nearer targets aren't aimed at

    // Homing.
    float correctRatio = 0, correctAdd = 0, correctMax = 0;
    float correctStart = 0, correctTime = 0;
    float correctEndRange = 0, correctAngleMax = 0;

    // What a hit loses with the way, as shares of the range.
    float decayStartRatio = 0, decayMaxRatio = 0;
    float decayBSTStartRatio = 0, decayBSTEndRatio = 0, decayBSTMaxRatio = 0;
};

// A kind of bullet, as one attribute fires it. All bullets of the kind share it, and nobody changes it.
class BulletParams : public BulletBallistics {
public:
    using GroupType = BulletGroupType;
    using EventDirType = BulletEventDirType;
    using CartridgeType = BulletCartridgeType;
    using Vector3 = engine::Vector3;

    static std::shared_ptr<const BulletParams> getBulletParams(const std::string& id, int attribute); // null: no row
    static void setupBallisticsParams(base::Hash ballisticsId, BulletParams& params);
    static void overrideBulletEffectSet(const std::string& effectSetId, int attribute, BulletParams& params);

    // Both attributes of an attack as one number, first × 1000 + second. The plain second one is stored as 255. 0:
    // none.
    static int convAttribute(int first, int second);
    static constexpr int convAttribute1st(int attribute) { return attribute / 1000; }
    static constexpr int convAttribute2nd(int attribute) { return attribute % 1000; }
    float calcRange() const { return speed * 60 * lifeTime + lifeTime * 0.5f * (lifeTime * accel); }

    std::string bulletId;
    int usage = 0; // who fires it: 0 the players' side, 1 enemies, 2 both
    GroupType groupId{};
    bool contactAttack = false; // the hit of a melee attack

    std::string effectId; // the template that is seen, and the name of its pool
    std::string muzzleEffectId, endLifeTimeEffectId, hitEffectId;
    Vector3 effectScale = Vector3::one(), muzzleEffectScale = Vector3::one();
    Vector3 endLifeTimeEffectScale = Vector3::one(), hitEffectScale = Vector3::one();
    std::vector<base::Hash> muzzleSeIds, hitSeIds;
    float collisionRadius2 = 0;
    float angle = 0; // rolls so far each frame

    float damageRatio = 0;
    KnockBackType knockBackType{};
    float knockBackForce = 0, blowOutTime = 0, blowOutForce = 0;
    bool hitDelete = false;         // ends with its first hit
    bool hitCountExclusion = false; // its hits don't spoil a perfect result
    float hitDelay = 0;             // before it can hit the same target again
    int hitCountMax = 0;            // for each target; 0: no limit
    std::vector<float> hitStop;     // seconds, and the speed of animations meanwhile
    float spDampRatio = 0, spDampResetTime = 0;
    std::vector<float> shakeParams;

    BulletEventType eventType{};
    EventDirType eventDirType{};
    std::string eventBulletId; // that it fires in its turn, or the events of a shot
    base::Hash eventBulletSeId;
    int skillEventType = 0; // not 0: its owner gets these skills when it ends
    std::vector<base::Hash> skillEventIds;

    uint8_t attribute1st = 0, attribute2nd = 4;
    std::string badStatusWreak;

    bool satelliteAttach = false; // the middle of its orbit follows the node
    std::string satelliteNode;
    Vector3 satelliteOffset, satelliteAxis = Vector3::forward();
    float satelliteRadius = 0; // of an orthogonal bullet: how far ahead of its target it looks
    float satelliteAngleStart = 0;

    float scaleEaseTime = 0;
    MathUtil::EaseType scaleEaseType{};
    Vector3 scaleEaseValue, scaleEaseStartValue, scaleEaseEndValue;

    SetoffType setoffType_{};
    engine::Vector2 setoffValues_; // its radius and length
    SetoffDeleteType setoffDeleteType_{};

    CartridgeType cartridgeType{};
    std::vector<float> cartridgeParams; // its kind, and the force that throws it out
};
