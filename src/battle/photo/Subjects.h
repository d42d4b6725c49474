#pragma once
#include "avatar/HipGuard.h"
#include "engine/Ref.h"
#include <vector>

class EnemyBase;
namespace engine {
class Camera;
class Object;
class Renderer;
}

namespace BattleSnapMode {

// The renderers of a subject, which vanish while the camera is inside it. One that was off stays off.
class Visibility {
public:
    explicit Visibility(const engine::Object& root);
    Visibility(const Visibility&) = delete;
    ~Visibility() { setVis(true); }
    void setVis(bool vis);

private:
    std::vector<std::pair<engine::Ref<engine::Renderer>, bool>> rndrEnableCache_;
    bool avtVis_ = true;
};

// A character of the party.
class Avatar {
public:
    static constexpr float AVT_VIS_MIN_LEN = 0.9f;

    explicit Avatar(const Common::Avatar::MirelAvatarProvider& provider);
    void update(const engine::Camera& camera, engine::Vector3 centre);
    bool IsHipVis() const { return isHipVis_; } // then it has to be covered
    const Common::Avatar::HipGuard::HipSquare& CurHipSq() const { return guard_.CurHipSquare; }

    // Whether somebody with her hip there can be seen from here, while the camera turns around the centre.
    static bool isSeen(engine::Vector3 camera, engine::Vector3 centre, engine::Vector3 hip, float near);

private:
    Common::Avatar::HipGuard guard_;
    Visibility visibility_;
    bool isHipVis_ = false;
};

class BossNode {
public:
    static constexpr float VIS_MIN_LEN = 2.8f; // the camera keeps out of a sphere

    explicit BossNode(const ::EnemyBase& target);
    void update(const engine::Camera& camera);

    static bool calcIsCamInside(const engine::Camera& camera, engine::Vector3 boss);

private:
    engine::Ref<const engine::Object> target_;
    Visibility visibility_;
};

}
