#pragma once
#include "engine/Component.h"
#include "net/realtime/ObjId.h"

class UnitBase;

// On a boss: the host tells the others of its hit points and actions.
class SynchronizedBoss : public engine::Component {
public:
    ObjId uid;

    void setup(const ObjId& objId, UnitBase* unitBase);
    void updateHitpoints();

    void eachUpdate() override;

private:
    engine::Ref<UnitBase> unitBase_;
    bool isSetup_ = false;
};
