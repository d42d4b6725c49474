#pragma once
#include "engine/Object.h"
#include "engine/Ref.h"
#include "engine/drawing/ParticleSystem.h"
#include <unordered_map>

namespace engine {
class Animator;
class Camera;
}
namespace engine {
enum class Orientation;
}
class UnitBase;

// What battle units and the scenario player share.
class Util {
public:
    using Object = engine::Object;
    using Transform = engine::Transform;
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;

    // Data files leave a value at its marker where the default is to stay.
    static const std::string& getStringOrDefault(const std::string& targetValue, const std::string& defaultValue) {
        return targetValue.empty() ? defaultValue : targetValue;
    }
    static uint32_t getUintOrDefault(uint32_t targetValue, uint32_t defaultValue, uint32_t invalidValue) {
        return targetValue == invalidValue ? defaultValue : targetValue;
    }
    static uint8_t getByteOrDefault(uint8_t targetValue, uint8_t defaultValue, uint8_t invalidValue) {
        return targetValue == invalidValue ? defaultValue : targetValue;
    }
    static float getFloatOrDefault(float targetValue, float defaultValue, float invalidValue) {
        return targetValue == invalidValue ? defaultValue : targetValue;
    }
    template <class T>
    static const std::vector<T>& getListOrDefault(const std::vector<T>& targetValue,
                                                  const std::vector<T>& defaultValue) {
        return targetValue.empty() ? defaultValue : targetValue;
    }

    // Never the node itself. The first one visits each subtree before the next sibling, the last one level by level.
    static Transform* FindChildTrans(Transform* parent, std::string_view name);
    static Transform* FindChildTransOrParent(Transform* parent, std::string_view name);
    static Object* FindChildObjectRecursive(Transform* root, std::string_view name);

    // Of the whole branch. What lies on an ignored layer stays there.
    static void ChangeLayer(Object* obj, int layer, engine::LayerMask ignoreLayer = {});

    // Both start the copy's particles, and answer null where it has none. Without a parent the place is the world's.
    static engine::ParticleSystem* createParticle(const engine::Ref<Object>& source, Transform* parent,
                                                  Vector3 position, engine::Quaternion rotation);
    static engine::ParticleSystem* CreateOneShotParticle(const engine::Ref<Object>& source, Transform* parent);

    static void playAnim(engine::Animator& anim, float nt, int layer); // the present state again, from there
    static bool isAnimEnd(engine::Animator& anim, int layer);

    // Lets the screen turn with the device, or holds it upright, whatever the default was.
    static void setScreenRotation(bool enable, engine::Orientation defaultOrientation);

    static Vector3 arrayToVector3(const std::vector<float>& ary); // missing entries are 0
    static Vector2 arrayToVector2(const std::vector<float>& ary) { return arrayToVector3(ary).xy(); }
    static constexpr float sin(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
    static constexpr float cos(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
    // Where a target lies, seen from above: `cos` falls to 0 at the side, `sin` is above 0 to the right. Both end at 0
    // and 1.
    static void getSinCos(const engine::Camera& camera, Vector3 pos, float& sin, float& cos);
    // A point on the way of a target at `ep` that moves by `ev`, for a shot from `pp` with speed `ps`. It takes the
    // angle between the two in degrees, but its sine and cosine as if they were radians.
    static Vector3 calcDeviationPosition(Vector3 pp, float ps, Vector3 ep, Vector3 ev, float es);

    struct Tables {
        struct Single {
            // The missions of the running battle and whether they are done; false where there are none.
            static bool getMissions(std::vector<std::string>& texts, std::vector<bool>& clear);
        };
    };

    class CountMonitor; // for developers: debug/UtilDebugAids.h
    class FPSCounter;
    class IncRect;

    // The nodes of a unit by name, searched for once.
    class NodeCache {
    public:
        using Nodes = std::unordered_map<std::string, engine::Ref<Transform>>;

        explicit NodeCache(std::string rootName = "") : rootName_(std::move(rootName)) {}

        // A missing node is `parent` or null, and is searched for again the next time; only "root" is remembered.
        Transform* getNode(UnitBase* unit, Transform* parent, const std::string& nodeName, bool useDefault);
        void addNode(UnitBase* unit, Transform* parent, const std::string& nodeName) {
            getNode(unit, parent, nodeName, true);
        }
        void addNodes(UnitBase* unit, Transform* parent, const std::vector<std::string>& nodeList);
        void addNodesNotUseDefault(UnitBase* unit, Transform* parent, const std::vector<std::string>& nodeList);
        const Nodes& getList() const { return nodeList_; }

    private:
        Nodes nodeList_;
        std::string rootName_; // under which the parent itself is asked for
    };
};
