#pragma once
#include "battle/shots/FunnelChase.h"
#include "battle/shots/FunnelExit.h"
#include "battle/shots/FunnelOpen.h"
#include "battle/shots/FunnelParams.h"
#include "battle/shots/FunnelShoot.h"
#include "battle/shots/ShotDefine.h"
#include "engine/Routine.h"
#include "gfx/effects/EffectBodyBinder.h"

class CollisionAttribute;
struct AdditionalInfo;
namespace Common::Avatar {
class TemplateSkinMeshs;
}
namespace engine {
class SphereCollider;
}

// Who has launched a funnel, from where, and as which of several.
struct FunnelLaunch {
    engine::Ref<UnitBase> owner;
    std::string effectId; // its look, and the name of its pool
    int funnelId = 0;
    std::shared_ptr<const FunnelParams> params;
    engine::Vector3 dir;
    int deriveCommandId = 0; // of its owner
    engine::Ref<engine::Transform> node;
    int index = 0;
};

enum class FunnelState : uint8_t { None, Open, Chase, Shoot, Exit };

// What is needed to make a funnel again.
struct FunnelBackupParams {
    FunnelLaunch launch;
    engine::Ref<UnitBase> currentUnit;
    engine::Vector3 position;
    engine::Quaternion rotation;
    FunnelState state{};
    float processTime = 0;
    int shotCount = 0;
};

// A small craft that fights for its owner, out of a pool for each launch: it opens, flies to its place, shoots and
// leaves. It carries a unit of its own. A decoy can be aimed at and hit.
class FunnelCtrl : public Common::EffectBodyBinder {
public:
    using State = FunnelState;
    using FunnelParams = ::FunnelParams;
    using BackupParams = FunnelBackupParams;
    using Vector3 = engine::Vector3;
    enum class DecoyType : uint8_t { None, Self, All }; // Self: the same one for all players
    enum class DecoyHpType : uint8_t { Hp, Count, OwnerHp };
    static constexpr float SyncTimeOutSec = 0.5f;

    // --- whose it is; the default where nobody's

    static UnitBase* getFunnelOwner(UnitBase* unit, UnitBase* defaultOwner);
    static UnitBase* getFunnelOwner(BulletBase* blt, UnitBase* defaultOwner);
    static UnitBase* getFunnelPlayerUnit(UnitBase* unit, UnitBase* defaultOwner);
    UnitBase* OwnerUnit() const { return launch_.owner; }
    UnitBase* CurrentUnit() const { return currentUnit_; } // that it follows
    UnitBase* FunnelUnit() const { return parentUnit_; }

    // --- launched

    static engine::Routine executeTrigger(ShotDefine::Trigger trigger);
    void ready(); // once, when it is made
    void setup(const FunnelLaunch& launch);
    using EffectBodyBinder::setup; // its look, and how it gets back to its pool
    void setRandomSeed(uint32_t seed);
    void setupComplete(); // it opens
    void reactivateFunnel(const FunnelBackupParams& backupParams);

    // --- it runs and ends

    void update();
    void transitState(State state, bool sync);
    void executeShotEvent(); // and tells when that is over
    void shoot();
    void updateChaseShot(); // at its interval
    void exit();
    void freePoolCallback();

    State getState() const { return state_; }
    const FunnelLaunch& getLaunch() const { return launch_; }
    const FunnelParams& getParams() const { return *launch_.params; }
    ShotCtrl* getShotCtrl() const { return shotCtrl_.get(); }
    TargetBase* getCurrentTarget() const; // of the unit that it follows
    Vector3 getStartPosition() const { return startPosition_; }
    int deriveCommandId() const { return launch_.deriveCommandId; }
    bool IsAltShotFunnel() const { return isAltShotFunnel_; }
    bool isExecuteShotEvent() const { return isExecuteShot_; }
    bool hasShotsLeft() const { return shotCount_ < getParams().count; }
    int getChaseCount() const { return chaseCount_; }
    void addChaseCount() { ++chaseCount_; }
    Vector3 getCurrentOffsetVector() const; // of its place among the others
    std::string getCurrentNodeName() const;
    static float getListValue(const std::vector<float>& values, int index, float defaultValue) {
        return index < int(values.size()) ? values[size_t(index)] : defaultValue;
    }

    void fade(float alpha);
    void playExitEffect();

    // --- the same decoys for all players: the host moves them

    Vector3 getSyncVector() const;
    void setSyncParams(State state, Vector3 position);
    void syncExit();

    FunnelCtrl();
    ~FunnelCtrl() override;
    void created() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    FunnelBase* phaseOf(State state);
    void change(State state);
    int getActiveShotCommand() const;
    bool isOver() const;
    void checkCurrentUnit();
    static bool isGuest(); // the host leads the decoys
    void keepUpright();

    void setupDecoy();
    void clearDecoy();
    void setupAttribute();
    void removeDecoy();
    float calcDamage(BulletBase* bullet, const AdditionalInfo& additionalInfo) const;

    engine::Ref<UnitBase> parentUnit_, currentUnit_;
    FunnelLaunch launch_;
    std::shared_ptr<ShotCtrl> shotCtrl_;
    FunnelOpen open_{*this};
    FunnelChase chase_{*this};
    FunnelShoot shoot_{*this};
    FunnelExit exit_{*this};
    State state_ = State::None;
    Vector3 startPosition_;
    float processTime_ = 0, shotTimer_ = 0;
    int chaseCount_ = 0, shotCount_ = 0;
    bool isExecuteShot_ = false, isAltShotFunnel_ = false;
    engine::Ref<Common::Avatar::TemplateSkinMeshs> skinMesh_;

    engine::Ref<TargetBase> targetBase_;
    engine::Ref<engine::SphereCollider> collider_;
    engine::Ref<CollisionAttribute> attribute_;
    float radius_ = 1;
    DecoyType decoyType_ = DecoyType::None;
    int decoyId_ = 0;
    float syncInterval_ = 0; // since the host has last said something
};
