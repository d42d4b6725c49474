#pragma once
#include "avatar/LiveCameraUIObject.h"

// One that stays on the enemy at whom the player aims.
class LiveCameraUILockOnObject : public LiveCameraUIObject {
public:
    void update(float dt) override;
};
