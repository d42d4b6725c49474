#pragma once
#include "engine/Component.h"

class UnitBase;

// Lets developers' tools find the unit on its object.
class UnitParamDrawer : public engine::Component {
public:
    UnitBase* Target() const { return target_; }
    void created() override;

private:
    engine::Ref<UnitBase> target_;
};
