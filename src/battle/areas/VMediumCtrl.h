#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"

namespace Common::Fx::VColony {
class Root;
}
namespace engine {
class Animator;
}

// The great core of some stages. It breaks open bit by bit, with the enemies or with single waves.
class VMediumCtrl {
public:
    void clear() { *this = {}; }
    void update();
    void updateInnerCamera();
    void calcUIPhase();
    void requestUpdateRate(float rate, bool isDamage); // never less than before
    void requestAddRate(float rate, bool isDamage);
    void setSmallDamage();
    void setZScale(float scale);

    engine::Ref<Common::Fx::VColony::Root> root;
    engine::Ref<engine::Animator> anim; // null: the area has none
    engine::Vector3 pos;
    float zScale = 0.04f;
    bool isAuto = false;          // it follows the enemies that have fallen
    float UIPhase = 0, phase = 0; // 0 to 1: of the gauge, of the core
    bool isInnerCamera = false;   // it is to be seen
    engine::Vector3 viewportPoint;

private:
    float lastPhase_ = 0, addRate_ = 0;
};
