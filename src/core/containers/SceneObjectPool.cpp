/*
 * Keeps scene objects under a root of its own and moves their components between a free and an
 * active list. A plain pool makes its stock during setup; the other kinds also make objects in
 * alloc, up to capacityMax_, and a Fake one destroys them again on free. places_ records for each
 * instance id the list node and whether it is in use, so lists and map have to change together.
 * Each setup begins with clear, which also destroys what is still in use.
 */
#include "core/containers/SceneObjectPool.h"
#include "engine/RectTransform.h"

namespace Container {

using engine::Object;
using engine::Stream;
using engine::Unit;

// Under a rect parent the root is a rect too, stretched; otherwise, or without a parent, it is an
// ordinary object.
engine::Transform* makePoolRoot(const std::string& name, engine::Transform* parent) {
    if (!parent || !parent->isRect()) return Object::create(name, parent)->transform();
    Object* root = Object::createRect(name, parent);
    root->rect()->stretch();
    return root->transform();
}

// Has to come first in every setup: clear resets src_, initializer_ and capacityMax_, so values
// set before it would be lost.
void SceneObjectPool::setupSetting(engine::Transform* parent) {
    clear();
    root_ = makePoolRoot("SceneObjectPool." + type_.info().simpleName, parent);
}

void SceneObjectPool::setup(int count, const Object* src, engine::Transform* parent, Initializer initializer) {
    // The other kinds ignore count and get the largest int as their ceiling.
    if (kind_ != Kind::Plain) return setupFlexible(INT32_MAX, src, parent, std::move(initializer));
    setupSetting(parent);
    addCapacity(count, src, initializer);
}

void SceneObjectPool::setupFlexible(int capacityMax, const Object* src, engine::Transform* parent,
                                    Initializer initializer) {
    setupSetting(parent);
    src_ = src;
    initializer_ = std::move(initializer);
    capacityMax_ = capacityMax;
    if (kind_ == Kind::Flexible) addCapacity(1, src_, initializer_);
}

Stream<Unit> SceneObjectPool::setupAsync(int count, const Object* src, engine::Transform* parent,
                                         Initializer initializer) {
    setupSetting(parent);
    src_ = src;
    initializer_ = std::move(initializer);
    capacityMax_ = count;
    const int first = kind_ == Kind::Plain ? count : kind_ == Kind::Flexible ? 1 : 0;
    // src_ and initializer_ are read when the deferred work starts, whereas `first` is fixed at
    // the call. Holding the pool weakly lets it die before then, and the stream is then empty.
    return Stream<Unit>::defer([weak = weak_from_this(), first] {
        auto self = weak.lock();
        return self ? self->addCapacityAsync(first, self->src_, self->initializer_).delayFrames(1)
                    : Stream<Unit>::empty();
    });
}

void SceneObjectPool::addCapacity(int addCount) {
    if (kind_ == Kind::Plain)
        addCapacity(addCount, src_, initializer_);
    else
        capacityMax_ += addCount;
}

void SceneObjectPool::addCapacity(int size, const Object* src, const Initializer& initializer) {
    reserved_ += size;
    for (int i = 0; i < size; i++) make(src, initializer);
}

Stream<Unit> SceneObjectPool::addCapacityAsync(int size, const Object* src, Initializer initializer) {
    static constexpr int batch = 32;
    reserved_ += size;
    // Shared, so that copies of the callback count down the same remainder.
    auto rest = std::make_shared<int>(size);
    auto make = [weak = weak_from_this(), source = engine::Ref<const Object>(src),
                 initializer = std::move(initializer)](int count) {
        auto self = weak.lock();
        for (int i = 0; self && i < count; i++) self->make(source, initializer);
    };
    // Spreads the work over frames: a size of 70 asks for 70 / 32 + 1 = 3 rounds, which make 32,
    // 32 and 6. For a multiple of 32 the last round has nothing left to make.
    return engine::range(0, size / batch + 1)
        .onePerFrame()
        .doOnValue([rest, make](int) {
            make(std::min(batch, *rest));
            *rest = std::max(*rest - batch, 0);
        })
        .then([weak = weak_from_this(), make] { // some may have gone out meanwhile
            // With 40 reserved and 37 free, 3 more are made; zero or less makes none.
            if (auto self = weak.lock()) make(self->reserved_ - int(self->freeList_.size()));
            return engine::unit();
        });
}

void SceneObjectPool::make(const Object* src, const Initializer& initializer) {
    const std::string number = std::to_string(allocationSize_);
    Object* object;
    Component* element;
    if (src) {
        object = engine::instantiate(src, root_);
        object->setName(src->name() + "_" + number);
        element = type_.find(*object);
    } else {
        object = Object::create(number, root_);
        element = object->addComponent(type_.info());
    }
    // Switched off before the initializer runs, which therefore gets an inactive object.
    object->setActive(false);
    if (initializer) initializer(*element);
    freeList_.push_back(element);
    // The stored iterator stays valid when splice moves the node to the other list, so free needs
    // no search.
    places_[element->instanceId()] = {std::prev(freeList_.end()), false};
    allocationSize_++;
}

engine::Component* SceneObjectPool::alloc(bool isActivityChange) {
    // With capacityMax_ at 3 and three objects out, a fourth request makes nothing and gets null.
    if (kind_ != Kind::Plain && freeList_.empty() && allocationSize_ < capacityMax_) addCapacity(1, src_, initializer_);
    if (freeList_.empty()) return nullptr;
    // Takes the one freed last and appends it, which keeps activeList_ in the order of handing
    // out.
    activeList_.splice(activeList_.end(), freeList_, std::prev(freeList_.end()));
    const engine::Ref<Component>& element = activeList_.back();
    places_[element.instanceId()].isActive = true;
    if (element && isActivityChange) element->object()->setActive(true);
    return element;
}

void SceneObjectPool::free(Component* val, bool isActivityChange) {
    if (!val) return;
    auto place = places_.find(val->instanceId());
    // Ignores a component that isn't from this pool or is already free, so a second free changes
    // nothing.
    if (place == places_.end() || !place->second.isActive) return;
    if (kind_ == Kind::Fake) {
        activeList_.erase(place->second.node);
        places_.erase(place);
        // Lowering the count makes room under capacityMax_ for the next alloc.
        allocationSize_ = std::max(allocationSize_ - 1, 0);
        engine::destroy(val->object());
        return;
    }
    place->second.isActive = false;
    freeList_.splice(freeList_.end(), activeList_, place->second.node);
    if (isActivityChange) val->object()->setActive(false);
}

void SceneObjectPool::freeActiveFirst(const Component* except) {
    // The front is the one handed out longest ago. The loop must end with the free, which takes
    // the current node out of activeList_.
    for (const auto& element : activeList_)
        if (element && element != except) return free(element, true);
}

void SceneObjectPool::freeAll(bool isActivityChange) {
    // Walks a copy, because free takes nodes out of activeList_.
    for (const auto& element : std::vector(activeList_.begin(), activeList_.end())) free(element, isActivityChange);
    if (kind_ == Kind::Plain || !root_) return;
    // Pools of the other kinds don't keep their stock here: the root's children are destroyed and
    // the count returns to 0, so the next alloc makes a new object.
    for (auto* child : root_->children()) engine::destroy(child->object());
    freeList_.clear();
    places_.clear();
    allocationSize_ = 0;
}

void SceneObjectPool::clear() {
    // Destroys element by element, which also reaches objects that no longer hang under root_.
    for (const List* list : {&activeList_, &freeList_})
        for (const auto& element : *list)
            if (element) engine::destroy(element->object());
    activeList_.clear();
    freeList_.clear();
    places_.clear();
    if (root_) engine::destroy(root_->object());
    root_ = nullptr;
    src_ = nullptr;
    initializer_ = nullptr;
    allocationSize_ = capacityMax_ = 0;
}

}
