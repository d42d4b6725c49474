/*
 * Moves widgets among three lists: `actives` are out, `standbys` wait switched on but out of
 * sight, `frees` are switched off. New and returned widgets go to `standbys`; `alloc` takes from
 * there first and from `frees` only when it is empty. `modifyStanby` moves what exceeds the
 * standby capacity on to `frees`.
 */
#include "core/containers/GameObjPoolUI.h"
#include "engine/Transform.h"

namespace Container {

using engine::Object;

void UIObjectPool::setupCore(int standby, engine::Transform* parent) {
    // Has to come first: it destroys the old root and sets both capacities to 0.
    clear();
    root = makePoolRoot("SceneObjectPoolUI." + type_.info().simpleName, parent);
    standbyCapacity = standby;
}

void UIObjectPool::addCapacity(int addSize, const Object* src, const Initializer& initializer) {
    capacity += addSize;
    for (int i = 0; i < addSize; i++) make(src, initializer);
}

engine::Stream<engine::Unit> UIObjectPool::addCapacityAsync(int addSize, const Object* src, Initializer initializer) {
    static constexpr int batch = 16;
    capacity += addSize;
    auto rest = std::make_shared<int>(addSize);
    // For 40 objects there are 40 / 16 + 1 = 3 turns, making 16, 16 and 8. For 32 the third turn
    // makes none.
    return engine::range(0, addSize / batch + 1)
        .onePerFrame()
        .doOnValue([weak = weak_from_this(), rest, source = engine::Ref<const Object>(src),
                    initializer = std::move(initializer)](int) {
            // The stream doesn't keep the pool alive; once it is gone, the remaining turns make
            // nothing.
            auto self = weak.lock();
            for (int i = std::min(batch, *rest); self && i > 0; i--) self->make(source, initializer);
            *rest = std::max(*rest - batch, 0);
        })
        .then([] { return engine::unit(); });
}

void UIObjectPool::make(const Object* src, const Initializer& initializer) {
    // `capacity` has already grown by the whole call: 5 objects added to 10 all get the number 15.
    const std::string number = std::to_string(capacity);
    Component* element;
    if (src) {
        Object* object = engine::instantiate(src, root);
        object->setName(src->name() + "_" + number);
        element = type_.find(*object);
    } else {
        element = Object::create(number)->addComponent(type_.info());
    }
    element->transform()->setLocalPosition(invisiblePos);
    if (initializer) initializer(*element);
    standbys.push_back(element);
}

engine::Component* UIObjectPool::alloc(bool isChangeActive) {
    List& from = standbys.empty() ? frees : standbys;
    if (from.empty()) return nullptr;
    // The last one in the list goes out first, which is the one that came back latest.
    actives.splice(actives.end(), from, std::prev(from.end()));
    Component* element = actives.back();
    if (!element) return nullptr;
    if (isChangeActive) element->object()->setActive(true);
    element->transform()->setLocalPosition({});
    return element;
}

void UIObjectPool::free(Component* val) {
    auto found = std::find_if(actives.begin(), actives.end(), [&](auto& element) { return element.get() == val; });
    // Null, or a widget that isn't out, is ignored, so freeing twice does nothing. Null needs its
    // own test, as it would match an entry whose object is destroyed.
    if (!val || found == actives.end()) return;
    standbys.splice(standbys.end(), actives, found);
    val->transform()->setLocalPosition(invisiblePos);
    modifyStanby();
}

void UIObjectPool::modifyStanby() {
    for (int surplus = int(standbys.size()) - standbyCapacity; surplus > 0; surplus--) {
        // Taken from the back: with a full standby list, the widget just returned is the one
        // switched off.
        if (Component* element = standbys.back()) element->object()->setActive(false);
        frees.splice(frees.end(), standbys, std::prev(standbys.end()));
    }
}

void UIObjectPool::clear() {
    // Widgets that are still out are destroyed as well.
    for (List* list : {&actives, &standbys, &frees}) {
        for (auto& element : *list)
            if (element) engine::destroy(element->object());
        list->clear();
    }
    if (root) engine::destroy(root->object());
    root = nullptr;
    capacity = standbyCapacity = 0;
}

}
