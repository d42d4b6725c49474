#include "battle/Util.h"
#include "battle/Battle.h"
#include "battle/BattleStartSetting.h"
#include "battle/cameras/DynamicNodeManager.h"
#include "core/ServiceLocator.h"
#include "engine/Stream.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include <cmath>

using engine::Object;
using engine::ParticleSystem;
using engine::Transform;
using engine::Vector2;
using engine::Vector3;

Transform* Util::FindChildTrans(Transform* parent, std::string_view name) {
    for (Transform* child : parent->children()) {
        if (child->object()->name() == name) return child;
        if (Transform* found = FindChildTrans(child, name)) return found;
    }
    return nullptr;
}

Transform* Util::FindChildTransOrParent(Transform* parent, std::string_view name) {
    Transform* found = FindChildTrans(parent, name);
    return found ? found : parent;
}

Object* Util::FindChildObjectRecursive(Transform* root, std::string_view name) {
    std::vector<Transform*> level{root}, next;
    for (; !level.empty(); level = std::exchange(next, {})) {
        for (Transform* parent : level) {
            for (Transform* child : parent->children()) {
                if (child->object()->name() == name) return child->object();
                next.push_back(child);
            }
        }
    }
    return nullptr;
}

void Util::ChangeLayer(Object* obj, int layer, engine::LayerMask ignoreLayer) {
    if (!ignoreLayer.has(obj->layer())) obj->setLayer(layer);
    for (Transform* child : obj->transform()->children()) ChangeLayer(child->object(), layer, ignoreLayer);
}

ParticleSystem* Util::createParticle(const engine::Ref<Object>& source, Transform* parent, Vector3 position,
                                     engine::Quaternion rotation) {
    Object* copy = engine::instantiate(source);
    copy->transform()->setParent(parent, false);
    copy->transform()->setLocalPosition(position);
    copy->transform()->setLocalRotation(rotation);
    auto* particles = copy->get<ParticleSystem>();
    if (particles) particles->play();
    return particles;
}

ParticleSystem* Util::CreateOneShotParticle(const engine::Ref<Object>& source, Transform* parent) {
    ParticleSystem* particles = createParticle(source, parent, {}, {});
    if (!particles) return nullptr;
    particles->object()->setActive(true);
    engine::timer(particles->duration()).bindTo(particles).subscribe([particles](int64_t) {
        engine::destroy(particles->object());
    });
    return particles;
}

void Util::playAnim(engine::Animator& anim, float nt, int layer) { anim.play(anim.current(layer).name, layer, nt); }

bool Util::isAnimEnd(engine::Animator& anim, int layer) {
    return !anim.isInTransition(layer) && anim.current(layer).time >= 1;
}

void Util::setScreenRotation(bool enable, engine::Orientation) {
    using engine::Orientation, engine::Screen;
    if (enable) return Screen::setOrientation(Orientation::Automatic);
    if (Screen::width() > Screen::height()) Screen::setResolution(Screen::height(), Screen::width());
    Screen::setOrientation(Orientation::Portrait);
}

Vector3 Util::arrayToVector3(const std::vector<float>& ary) {
    Vector3 vector;
    for (int i = 0; i < 3 && i < int(ary.size()); i++) vector[i] = ary[i];
    return vector;
}

void Util::getSinCos(const engine::Camera& camera, Vector3 pos, float& sin, float& cos) {
    const Vector3 forward = camera.transform()->forward();
    const Vector3 delta = pos - camera.transform()->position();
    const Vector2 a = Vector2(forward.x, forward.z).normalized();
    const Vector2 b = Vector2(delta.x, delta.z).normalized();
    cos = std::clamp(Util::cos(a, b), 0.0f, 1.0f);
    sin = std::clamp(Util::sin(b, a), 0.0f, 1.0f);
}

Vector3 Util::calcDeviationPosition(Vector3 pp, float ps, Vector3 ep, Vector3 ev, float) {
    const Vector3 way = pp - ep;
    const float angle = engine::angle(way, ev);
    return ep + ev * (way.length() / (ps * ps * std::sin(angle) + std::cos(angle)));
}

bool Util::Tables::Single::getMissions(std::vector<std::string>& texts, std::vector<bool>& clear) {
    texts.clear();
    clear.clear();
    const Battle* battle = Battle::Instance();
    if (!battle || !battle->Setting() || !battle->Setting()->missions) return false;
    for (auto& mission : *battle->Setting()->missions) {
        texts.push_back(mission.text);
        clear.push_back(mission.isCleard);
    }
    return true;
}

// --- nodes

Transform* Util::NodeCache::getNode(UnitBase* unit, Transform* parent, const std::string& nodeName, bool useDefault) {
    // One that has gone with a part of her may have a successor.
    if (auto found = nodeList_.find(nodeName); found != nodeList_.end() && found->second) return found->second;
    Transform* node = nodeName == rootName_ ? parent : nullptr;
    auto dynamicNodes = ServiceLocator<BattleDynamicNode::DynamicNodeManager>::InstanceOrNull();
    if (!node && dynamicNodes) node = dynamicNodes->getNode(unit, nodeName);
    if (!node) node = FindChildTrans(parent, nodeName);
    const bool isFound = node;
    if (!node && useDefault) node = parent;
    if (isFound || nodeName == "root") nodeList_[nodeName] = node;
    return node;
}

void Util::NodeCache::addNodes(UnitBase* unit, Transform* parent, const std::vector<std::string>& nodeList) {
    for (const std::string& name : nodeList) getNode(unit, parent, name, true);
}

void Util::NodeCache::addNodesNotUseDefault(UnitBase* unit, Transform* parent,
                                            const std::vector<std::string>& nodeList) {
    for (const std::string& name : nodeList) getNode(unit, parent, name, false);
}
