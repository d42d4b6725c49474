#pragma once
#include "engine/Subscription.h"
#include "gfx/PropertyBlockBinder.h"

namespace engine {
class Object;
}

// The light on an enemy's model: a white flash when it is hit, and darkness that falls when it breaks.
class EnemyAmbientCtrl {
public:
    explicit EnemyAmbientCtrl(engine::Object* enemy);

    void flash();
    void breakdown(float rate, float time); // to that light, 1 at first
    void update();                          // what was asked for begins here
    void stop();

private:
    void play();
    void show(Core::Mesh::PropertyBlockBinder& binder, float value);

    Core::Mesh::PropertyBlockBinder light_{"_AmbientLight"}, color_{"_AmbientColor"};
    Core::Mesh::PropertyBlockBinder::Renderers renderers_;
    engine::Serial running_;
    bool isDirty_ = false, isPlay_ = false, isBreakdown_ = false;
    float breakDowntime_ = 2, breakedownPrev_ = 1, breakedownNext_ = 1;
};
