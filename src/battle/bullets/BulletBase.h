#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "battle/bullets/KnockBackType.h"
#include "battle/bullets/ShotCauseType.h"
#include "battle/units/BulletAttackParams.h"
#include "engine/Component.h"
#include "engine/Math.h"
#include <functional>

class BulletParams;
class UnitBase;
namespace UnitCtrl::Skill {
struct SkillBuffBulletParams;
}

// One bullet, or one blow of a melee attack.
class BulletBase : public engine::Component {
public:
    using ShotCauseType = ::ShotCauseType;
    using KnockBackType = ::KnockBackType;
    struct ShakeParams {
        float time = 0, wait = 0;
        engine::Vector2 vector;
    };

    UnitBase* getOwnerUnit() const { return ownerUnit_; }
    void setOwnerUnit(UnitBase* owner);
    ShotCauseType ShotCause() const { return shotCause_; }
    void ShotCause(ShotCauseType cause) { shotCause_ = cause; }
    bool isContactAttack() const { return isContactAttack_; }
    int Attribute1st() const { return attackParams_.attr1st; }
    int Attribute2nd() const { return attribute2nd_; }
    const BulletAttackParams& getBulletAttackParams() const { return attackParams_; }
    BulletParams* getBulletParams() const { return nullptr; } // null: none
    const UnitCtrl::Skill::SkillBuffBulletParams* BuffBulletParams() const { return nullptr; }
    static bool isEventShot(int eventType) { return eventType >= 10 && eventType <= 12; }

    int evShotId = 0;
    int ShotCauseAttribute() const { return 0; }
    bool isFinish() const { return false; }
    float getSpeed() const { return 0; } // units in a frame
    int GroupId() const { return 0; }
    float getDamageRatio() const { return attackParams_.ratio; }
    float calcDecayBulletDamageRatio() const { return 1; }
    using WreakList = base::OrderedMap<std::string, float>; // of ailments, by status id
    const std::string& BadStatusWreak() const { return badStatusWreak_; }
    const WreakList& BadstatusWreakListAdd() const { return wreakListAdd_; }
    const WreakList& BadstatusWreakListDamageRatioAdd() const { return wreakListDamageRatioAdd_; }
    float calcDecayBadstatusRatio() const { return 1; }
    float getBlowOutTime() const { return 0; }
    float getBlowOutForce() const { return 0; }
    float getSkillPointRatio(UnitBase*) const { return 1; }
    const std::vector<float>& getHitStop() const { return hitStop_; } // seconds, and the speed of animations meanwhile
    ShakeParams getShakeParams() const { return {}; }
    const std::string& getHitEffectId() const { return hitEffectId_; }
    engine::Vector3 getHitEffectScale() const { return engine::Vector3::one(); }
    const std::vector<base::Hash>& getHitSeIds() const { return hitSeIds_; }

    KnockBackType getKnockBackType() const { return knockBackType_; }
    float getKnockBackForce() const { return knockBackForce_; }
    engine::Vector3 getPosition() const;
    engine::Vector3 getDirection() const;
    engine::Vector3 getHitDirectionBase() const { return getPosition(); }

    std::function<void(BulletBase*, UnitBase* target, float damage, engine::Vector3 hitPosition)> addDamageCallback;

protected:
    engine::Ref<UnitBase> ownerUnit_;
    ShotCauseType shotCause_{};
    bool isContactAttack_ = false;
    int attribute2nd_ = 0;
    BulletAttackParams attackParams_;
    KnockBackType knockBackType_{};
    float knockBackForce_ = 0;
    std::string hitEffectId_;
    std::vector<base::Hash> hitSeIds_;
    std::vector<float> hitStop_;
    std::string badStatusWreak_;
    WreakList wreakListAdd_, wreakListDamageRatioAdd_;
};
