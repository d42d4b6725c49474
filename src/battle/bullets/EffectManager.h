#pragma once
#include "base/OrderedMap.h"
#include "engine/Component.h"

class EnemyEffect;
namespace Common {
class EffectBody;
}

// The effects of a battle, kept ready by name.
class EffectManager : public engine::Component {
public:
    static EffectManager* Instance() { return instance_g; }

    // Placed below the parent, or below the manager, but not played. Null: none is free.
    Common::EffectBody* create(const std::string& id, engine::Transform* parent, engine::Vector3 position,
                               engine::Quaternion rotation, engine::Vector3 scale);
    engine::Object* playOneShot(const std::string& id, engine::Transform* parent, engine::Vector3 position,
                                engine::Quaternion rotation, engine::Vector3 scale);
    void requestCreateEffectTemplate(const std::string&, int /*cacheSize*/) {}
    bool isLoadRequestComplete() const { return true; }
    void setup() {}
    void stopAll() {}
    void freeAll(bool = true) {}
    std::shared_ptr<EnemyEffect> getEnemyEffect(const std::string& effectId); // null without a row

    void created() override { instance_g = this; }

private:
    static inline engine::Ref<EffectManager> instance_g;
    base::OrderedMap<std::string, std::shared_ptr<EnemyEffect>> enemyEffects_;
};
