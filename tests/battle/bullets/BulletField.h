#pragma once
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "tests/battle/Field.h"

// A field on which bullets of a test's own fly and hit.
class BulletField : public Field {
protected:
    BulletField();
    ~BulletField() override;

    // By id: columns of the bullet, and of its flight.
    struct Kind {
        const char* id;
        std::string columns, flight;
    };
    void give(const std::vector<Kind>& kinds, int poolSize = 4); // 0: no pools of their own
    void load();
    BulletBase* fire(const char* id, engine::Vector3 from = {}, engine::Vector3 direction = {0, 0, 1},
                     TargetBase* target = nullptr);
    // A ball that bullets hit. Each hit is written down.
    UnitBase* addDummy(const char* name, engine::Vector3 at, float radius = 0.5f);

    BulletManager* bullets = nullptr;
    EffectManager* effects = nullptr;
    UnitBase* shooter = nullptr;
    std::string hits;
};
