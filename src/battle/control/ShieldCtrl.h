/*
 * Brings commands and collisions together on one shield. Command methods such as breakShield send
 * a ShieldCtrlSignal number into state_, and the state methods take their signal as the same plain
 * int. Contacts, whether new or lasting, go through onHit. The hit points are shared by both
 * sides, and resetParam refills them without sending a signal, so it leaves the state as it was.
 */
#pragma once
#include "battle/bullets/HitResponseObject.h"
#include "core/FSMBase.h"
#include "engine/physics/Contacts.h"
#include <memory>

class CollidedAngleCheckData;
class CollisionAttribute;
class UnitBattleParam;
namespace BattleUI {
// The fixed int type lets showDamage take this enum by value here; the full definition must keep
// the same type.
enum class UIDamageType : int;
}
namespace Common {
class EffectBody;
}

namespace UnitCtrl {

// A shield that a skill puts up: takes hits with hit points of its own, and covers its owner's front.
class ShieldCtrl : public engine::Component, public HitResponseObject, public engine::TouchListener {
public:
    struct ShieldCtrlSignal {
        static constexpr int WAIT = 1, PROTECT = 2, BROKEN = 3, REPAIR = 4, RESET = 5;
    };

    ShieldCtrl();
    ~ShieldCtrl() override;
    void setup(UnitBase* owner, const std::string& shieldId);
    void protectShield() { state_.call(ShieldCtrlSignal::PROTECT); }
    void breakShield() { state_.call(ShieldCtrlSignal::BROKEN); }
    void repairShield() { state_.call(ShieldCtrlSignal::REPAIR); }
    void resetShield() { state_.call(ShieldCtrlSignal::RESET); }
    bool IsBroken();
    void resetParam() { hitPoint_ = maxHitPoint_; }
    void release();

    bool hit(BulletBase* bullet, AdditionalInfo& additionalInfo) override;
    UnitBase* getOwnerUnit() override { return owner_; }
    // The group id comes from this component and not from owner_, which getOwnerUnit reports
    // separately.
    int getHitGroupId() override { return instanceId(); }
    bool isOwner() override { return true; }
    bool isLinkUnit() override { return false; }
    void contactBegins(const engine::Contact& contact) override { onHit(contact); }
    void contactStays(const engine::Contact& contact) override { onHit(contact); }

    void eachUpdate() override;
    void destroyed() override;

private:
    void onHit(const engine::Contact& contact);
    int initState(int signal);
    int waitState(int signal);
    int protectState(int signal);
    int brokenState(int signal);
    void setupParam();
    void createShield();
    void setVisible(bool visible);
    void showDamage(float damage, UnitBase* triggerUnit, BattleUI::UIDamageType kind);
    void playBulletEffect(BulletBase* bullet, const AdditionalInfo& additionalInfo);

    StateMachineBase::FSMBase state_;
    engine::Ref<UnitBase> owner_;
    engine::Ref<engine::Transform> mainEffParent_;
    engine::Ref<Common::EffectBody> mainEffBody_;
    std::string enterEffId_, exitEffId_, shieldId_;
    bool isMainEffVisible_ = false, isOwnerUnitReceiver_ = false;
    std::shared_ptr<UnitBattleParam> battleParam_;
    uint32_t damageShowSeed_ = 0;
    std::shared_ptr<CollidedAngleCheckData> collidedAngleData_;
    // Both hit point fields start at 0, so resetParam refills the shield only once maxHitPoint_
    // has been set.
    float maxHitPoint_ = 0, hitPoint_ = 0, damageCutRatio_ = 0, absorbRatio_ = 0, invincibleAngle_ = 0;
};

}
