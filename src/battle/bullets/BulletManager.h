#pragma once
#include "engine/Component.h"
#include "engine/Stream.h"
#include <string>

class BulletBase;
class BulletParams;
class SetoffCollider;
class UnitBase;
enum class CollisionAttributeType : int;

// The bullets of a battle, kept ready by kind.
class BulletManager : public engine::Component {
public:
    static BulletManager* Instance() { return instance_g; } // null outside of battles

    void requestCreatePoolEnemy(const std::string&, int) {}
    void requestCreatePool(UnitBase*, const std::string&, int, int, int) {}
    void requestCreatePoolFunnel(UnitBase*, const std::string&, int, int) {}
    bool isExistBulletTemplate(const std::string&, int) const { return false; }
    BulletParams* getBulletParams(const std::string&, int) { return nullptr; }
    void setNeedFixRequestCreatePool() {}
    bool isLoadRequestComplete() const { return true; }
    using Bullets = std::vector<engine::Ref<BulletBase>>;
    const Bullets& getActiveBulletList(CollisionAttributeType) const { return bullets_; } // of one side
    void freeAll(bool = true) {}

    // Pools are full at once.
    using Done = engine::Stream<engine::Unit>;
    void fixRequestCreatePool() {}
    void executeCreatePool() {}
    void setupShellPtcl() {}
    void removeShellPtcl() {}
    Done setupColliderPool(int) { return Done::value({}); }
    Done setupSetoffColliderPool(int) { return Done::value({}); }
    SetoffCollider* allocSetoffCollider() { return nullptr; } // null: none is free
    int BulletColliderPoolSizeMax() const { return 0; }

    void created() override { instance_g = this; }

private:
    Bullets bullets_;
    static inline engine::Ref<BulletManager> instance_g;
};
