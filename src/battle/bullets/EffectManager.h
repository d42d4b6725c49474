#pragma once
#include "base/OrderedMap.h"
#include "core/containers/GameObjPool.h"
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Stream.h"
#include <set>

class EnemyEffect;
namespace Common {
class EffectBody;
}
namespace engine {
class Renderer;
}

// The effects of a battle, kept ready by name.
class EffectManager : public engine::Component {
public:
    static constexpr int UpdateOrder = 7; // after the bullets, and where a film shows her
    using EffectBody = Common::EffectBody;
    using Vector3 = engine::Vector3;
    using Quaternion = engine::Quaternion;
    using Transform = engine::Transform;
    using Initializer = std::function<void(EffectBody&)>;

    static EffectManager* Instance(); // null outside of battles

    // --- kept ready

    void setup(); // what every battle needs
    // At least so many copies. `initializeInstance` gets each that is made for this request.
    void requestCreateEffectTemplate(const std::string& id, int cacheSize, Initializer initializeInstance = nullptr);
    bool isLoadRequestComplete() const { return requestEndStreams_.empty(); }

    // --- played

    // Below the parent's place, or at the manager. Null: there is no such effect. With all copies out, the oldest one
    // ends for this.
    engine::Object* playOneShot(const std::string& id, Transform* parent, Vector3 position, Quaternion rotation,
                                Vector3 scale);
    // Placed, but not played. Null: none is free.
    EffectBody* create(const std::string& id, Transform* parent, Vector3 position, Quaternion rotation, Vector3 scale);
    void free(const std::string& id, EffectBody* body);
    void freeAll(bool isActivityChange = true);
    void stopAll();
    std::shared_ptr<EnemyEffect> getEnemyEffect(const std::string& effectId); // null without a row

    // --- of shots: one a frame for each node

    struct MuzzleFlashInfo {
        std::string id;
        Vector3 position, lookAt; // a direction
        Vector3 scale = Vector3::one();
    };
    struct CartridgeInfo {
        int kind = 0;
        Vector3 position, direction;
        float force = 0;
    };
    void requestMuzzleFlashEffect(const Transform* node, const MuzzleFlashInfo& info);
    void requestCartridgeEffect(const Transform* node, const CartridgeInfo& info);

    // --- while a cut plays, all others are hidden and stand still

    struct PauseData {
        std::vector<engine::Ref<EffectBody>> excludePauseBodies; // that go on
        std::vector<engine::Ref<EffectBody>> pushedPauseBodies;
        std::vector<engine::Ref<engine::Renderer>> pushedPauseRenderers;
    };
    void pushPauseEffect(PauseData& data);
    void popPauseEffect(PauseData& data);

    EffectManager();
    ~EffectManager() override;
    void created() override;
    void eachUpdate() override;
    void eachLateUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Pool = Container::GameObjPool<EffectBody>;
    struct Place;
    void load(const std::string& id, int cacheSize, const Initializer& initializeInstance);
    std::shared_ptr<Pool> createPool(const std::string& id, const engine::Object& source);
    void endRequest(const std::string& id);
    EffectBody* alloc(const std::string& id, bool isForceRecovery);
    EffectBody* take(const std::string& id, const Place& place, bool isForceRecovery);
    template <class F>
    void eachActive(F&& act);

    engine::Ref<engine::Object> root_;
    engine::Ref<Transform> rootTransform_; // of all pools
    base::OrderedMap<std::string, std::shared_ptr<Pool>> bodyPool_;
    base::OrderedMap<std::string, engine::Subject<engine::Unit>> requestEndStreams_; // of loads that run
    std::set<std::string> isFlexible_;                                               // pools that grow by themselves
    std::set<std::string> missing_;                                                  // templates that nobody has
    std::vector<engine::Ref<engine::Component>> active_;                             // scratch
    base::OrderedMap<int, MuzzleFlashInfo> muzzleFlashList_;                         // by node, as is the next
    base::OrderedMap<int, CartridgeInfo> cartridgeInfoList_;
    PauseData* pushPauseData_ = nullptr;
    base::OrderedMap<std::string, std::shared_ptr<EnemyEffect>> enemyEffectCache_;
};
