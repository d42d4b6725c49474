/*
 * Makes and destroys the objects that carry services, keeps one service root, and pauses, resumes
 * or stops what runs in the world. Services attached to the root hang below its object. Pausing
 * and resuming work as a pair through the phase, the saved time scale and the list of disabled
 * components.
 */
#include "core/ServiceLocatorRoot.h"
#include "core/ServiceLocator.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"

using engine::Component;
using engine::Object;

Component* detail::makeService(const engine::ClassInfo& type) {
    Object* object = Object::create(type.simpleName);
    object->keepOverScenes();
    return object->addComponent(type);
}

void detail::attachToServiceRoot(Component* service) {
    // `Instance` makes the root if there is none yet.
    if (service) service->transform()->setParent(ServiceLocator<ServiceLocatorRoot>::Instance()->transform(), false);
}

void detail::destroyServiceObject(Component* service) { engine::destroy(service->object()); }

static engine::World::AtEnd services_g{[] {
    ServiceLocatorClassCollection::release();
    // The root isn't in the collection, so it is cleared by itself, after the services.
    ServiceLocator<ServiceLocatorRoot>::clear();
}};

void ServiceLocatorRoot::created() {
    isShuttingDown_g = false;
    // The newest root wins.
    destroyOthers();
}

void ServiceLocatorRoot::appQuit() {
    isShuttingDown_g = true;
    destroyOthers();
}

void ServiceLocatorRoot::destroyed() {
    // The root may go while the game is paused, which would leave time at 0.
    engine::Time::setTimeScale(1);
    if (!isShuttingDown_g) engine::guarded("releasing the services", ServiceLocatorClassCollection::release);
}

void ServiceLocatorRoot::destroyOthers() {
    for (auto* root : Object::findAll<ServiceLocatorRoot>())
        if (root != this) engine::destroy(root->object());
}

void ServiceLocatorRoot::pause() {
    // A second pause would save the 0 set below as the scale to return to.
    if (playPhase_ != PlayPhase::Play) return;
    playPhase_ = PlayPhase::Pause;
    timeScale_ = engine::Time::timeScale();
    engine::Time::setTimeScale(0);
    for (Component* component : Object::findComponents(typeid(Component))) {
        const bool isExempt = !component->classInfo().scripted || component->isHidden();
        // What is disabled already isn't listed, so `play` won't enable it.
        if (isExempt || !component->isEnabled() || dynamic_cast<ServiceLocatorRoot*>(component)) continue;
        pauseObjectsList_.push_back(component);
        component->setEnabled(false);
    }
}

void ServiceLocatorRoot::play() {
    if (playPhase_ != PlayPhase::Pause) return;
    // While components are being enabled, a call to `pause` or `play` from one of them returns at
    // once.
    playPhase_ = PlayPhase::Busy;
    for (auto& component : std::exchange(pauseObjectsList_, {}))
        if (component) component->setEnabled(true);
    engine::Time::setTimeScale(timeScale_);
    playPhase_ = PlayPhase::Play;
}

void ServiceLocatorRoot::stop() {
    for (Object* root : std::vector(engine::World::Instance().roots())) {
        // Leaves the service root and what hangs below it running.
        if (root->get<ServiceLocatorRoot>()) continue;
        // Iterates over copies, so changes to the lists during the calls don't disturb the loops.
        for (auto* child : std::vector(root->transform()->children())) child->object()->setActive(false);
        root->setActive(true);
    }
}
