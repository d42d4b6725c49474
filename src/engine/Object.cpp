#include "engine/Object.h"
#include "base/Log.h"
#include "engine/Asset.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/Subscription.h"
#include "engine/World.h"
#include <deque>

namespace engine {

// ---- Components

Component::Component() = default;
Component::~Component() = default;

Transform* Component::transform() const { return object_->transform(); }
const std::string& Component::name() const { return object_->name(); }
bool Component::isActiveAndEnabled() const { return isEnabled() && object_ && object_->isActiveInHierarchy(); }

void Component::setEnabled(bool on) {
    if (on == isEnabled()) return;
    flags_ = on ? flags_ | Enabled : flags_ & ~Enabled;
    if (object_ && !object_->isTemplate()) World::Instance().bring(*this);
}

// ---- Layers

namespace {
const std::string layerNames[32] = {"Default",      "TransparentFX", "IgnoreRaycast",  "",        "Water",
                                    "UI",           "UIForeground",  "Player",         "",        "",
                                    "PlayerBullet", "PlayerGimmick", "PlayerPushBack", "Enemy",   "EnemyBullet",
                                    "EnemyGimmick", "CommonBullet",  "CommonGimmick",  "PushBack"};
}

int Layers::named(std::string_view name) {
    for (int i = 0; i < 32; ++i) {
        if (!name.empty() && layerNames[i] == name) return i;
    }
    return -1;
}

const std::string& Layers::name(int layer) { return layerNames[layer >= 0 && layer < 32 ? layer : 31]; }

LayerMask Layers::mask(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    for (std::string_view name : names) {
        if (int layer = named(name); layer >= 0) mask.bits |= int32_t(1u << layer);
    }
    return mask;
}

// ---- Objects

Object::Object(std::string name, bool isTemplate) : name_(std::move(name)), template_(isTemplate) {
    transform_ = new RectTransform();
    transform_->object_ = this;
    transform_->class_ = &ClassInfo::of<Transform>();
    components_.push_back(transform_);
    World& world = World::Instance();
    ++world.objects_;
    if (!template_) world.learnName(*this);
}

Object::~Object() = default;

Object* Object::create(std::string name, Transform* parent) {
    World& world = World::Instance();
    auto* object = new Object(std::move(name), world.makingTemplates_ || (parent && parent->object()->template_));
    if (parent) {
        object->layer_ = parent->object()->layer_;
        object->transform_->setParent(parent, false);
        return object;
    }
    if (object->template_) return object;
    world.roots_.push_back(object);
    std::vector<Object*> changed;
    object->refreshActive(true, changed);
    world.settle(changed);
    return object;
}

Object* Object::createRect(std::string name, Transform* parent) {
    Object* object = create(std::move(name), parent);
    object->makeRect();
    return object;
}

void Object::makeRect() {
    if (transform_->rect_) return;
    Vector3 place = transform_->position_;
    transform_->rect_ = std::make_unique<Transform::RectData>();
    transform_->class_ = &ClassInfo::of<RectTransform>();
    transform_->settleRect();
    transform_->setLocalPosition(place);
}

void Object::setName(std::string name) {
    if (nameSlot_ >= 0) World::Instance().forgetName(*this);
    name_ = std::move(name);
    if (!template_ && !gone_) World::Instance().learnName(*this);
}

void Object::setLayer(int layer) {
    if (layer >= 0 && layer < 32) layer_ = layer;
}

void Object::setLayerOfBranch(int layer) {
    setLayer(layer);
    for (Transform* child : transform_->children()) child->object()->setLayerOfBranch(layer);
}

bool Object::isDying() const {
    for (const Object* o = this; o; o = o->parent()) {
        if (o->dying_ || o->gone_) return true;
    }
    return false;
}

RectTransform* Object::rect() const { return transform_->asRect(); }
RectTransform* Object::asRect(Component* c) {
    return c == c->object()->transform_ ? c->object()->transform_->asRect() : nullptr;
}

Object* Object::parent() const { return transform_->parent_ ? transform_->parent_->object_ : nullptr; }
bool Object::parentIsActive() const { return !parent() || parent()->activeHere_; }

void Object::setActive(bool active) {
    if (active_ == active) return;
    active_ = active;
    if (template_ || gone_) return;
    std::vector<Object*> changed;
    refreshActive(parentIsActive(), changed);
    World::Instance().settle(changed);
}

// Sets the flags of the whole branch first; then each component is brought to what holds at its turn.
void Object::refreshActive(bool parentActive, std::vector<Object*>& changed) {
    bool here = active_ && parentActive && !template_ && !gone_;
    if (here == activeHere_) return;
    activeHere_ = here;
    inactive_ += !here;
    changed.push_back(this);
    for (Transform* child : transform_->children_) child->object_->refreshActive(here, changed);
}

Component* Object::place(const ClassInfo& type) {
    for (auto need : type.needs) {
        if (!get(*need()->type)) addComponent(*need());
    }
    if (*type.type == typeid(RectTransform) || *type.type == typeid(Transform)) {
        if (*type.type == typeid(RectTransform)) makeRect();
        return transform_;
    }
    if (!type.make) throw std::logic_error("no object can carry " + type.name);
    auto* component = static_cast<Component*>(type.make());
    component->object_ = this;
    component->class_ = &type;
    components_.push_back(component);
    if (!template_) World::Instance().live(*component);
    return component;
}

Component* Object::addComponent(const ClassInfo& type) {
    if (gone_) throw NullReference("a component for a destroyed object");
    Component* component = place(type);
    if (component != transform_ && activeHere_) World::Instance().settle({this});
    return component;
}

Component* Object::get(const std::type_info& type) const {
    if (type == typeid(Transform)) return transform_;
    if (type == typeid(RectTransform)) return rect();
    for (Component* c : components_) {
        if (c->class_->isA(type)) return c;
    }
    return nullptr;
}

Component* Object::get(std::string_view className) const {
    const ClassInfo* info = ClassInfo::find(className);
    return info ? get(*info->type) : nullptr;
}

bool Object::visitBranch(bool inactiveToo, bool (*seen)(void*, Object&), void* context) const {
    if (!inactiveToo && !active_) return false;
    if (seen(context, const_cast<Object&>(*this))) return true;
    // A visitor may change the children.
    std::vector<Ref<Transform>> children(transform_->children_.begin(), transform_->children_.end());
    for (auto& child : children) {
        if (child && child->object_->visitBranch(inactiveToo, seen, context)) return true;
    }
    return false;
}

Object* Object::findDeep(std::string_view name) const {
    for (Transform* child : transform_->children_) {
        if (child->object_->name_ == name) return child->object_;
        if (Object* found = child->object_->findDeep(name)) return found;
    }
    return nullptr;
}

Object* Object::findBroad(std::string_view name) const {
    std::deque<const Object*> next{this};
    for (; !next.empty(); next.pop_front()) {
        for (Transform* child : next.front()->transform_->children_) {
            if (child->object_->name_ == name) return child->object_;
            next.push_back(child->object_);
        }
    }
    return nullptr;
}

Object* Object::findPath(std::string_view path) const {
    Transform* found = transform_->find(path);
    return found ? found->object_ : nullptr;
}

namespace {
// Where an object stands among all: the root's place, then the sibling's at each level.
std::vector<int> placeOf(const Object* o, const std::vector<Object*>& roots) {
    std::vector<int> place;
    for (; o->parent(); o = o->parent()) place.push_back(o->transform()->siblingIndex());
    place.push_back(int(std::find(roots.begin(), roots.end(), o) - roots.begin()));
    std::reverse(place.begin(), place.end());
    return place;
}
}

Object* Object::find(std::string_view name) {
    World& world = World::Instance();
    auto named = world.names_.find(std::string(name));
    if (named == world.names_.end()) return nullptr;
    Object* best = nullptr;
    std::vector<int> bestPlace;
    for (Object* o : named->second) {
        if (!o->activeHere_) continue;
        if (!best) {
            best = o;
            continue;
        }
        if (bestPlace.empty()) bestPlace = placeOf(best, world.roots_);
        if (auto place = placeOf(o, world.roots_); place < bestPlace) best = o, bestPlace = std::move(place);
    }
    return best;
}

std::vector<Component*> Object::findComponents(const std::type_info& type) {
    World& world = World::Instance();
    std::vector<Component*> found;
    for (auto& [info, components] : world.living_) {
        if (components.empty() || !info->isA(type)) continue;
        for (Component* c : components) {
            if (c->object_->activeHere_) found.push_back(c);
        }
    }
    if (found.size() < 2) return found;
    std::vector<std::pair<std::vector<int>, Component*>> placed;
    for (Component* c : found) {
        auto place = placeOf(c->object_, world.roots_);
        auto& own = c->object_->components_;
        place.push_back(int(std::find(own.begin(), own.end(), c) - own.begin()) - 1000000); // before the children's
        placed.emplace_back(std::move(place), c);
    }
    std::sort(placed.begin(), placed.end());
    for (size_t i = 0; i < found.size(); ++i) found[i] = placed[i].second;
    return found;
}

void Object::keepOverScenes() { transform_->root()->object_->persistent_ = true; }

void Object::tell(void (Component::*hook)()) {
    for (Component* c : std::vector(components_)) {
        if ((c->flags_ & Component::Created) && !(c->flags_ & Component::Gone))
            guarded(c->class_->name, [&] { (c->*hook)(); });
    }
}

void Object::collect(std::vector<Object*>& branch) {
    branch.push_back(this);
    for (Transform* child : transform_->children_) child->object_->collect(branch);
}

// ---- Destroying

void destroy(Target* target) {
    if (!target || target->isDestroyed()) return;
    World& world = World::Instance();
    if (auto* object = dynamic_cast<Object*>(target)) {
        if (object->dying_) return;
        object->dying_ = true;
        world.dying_.push_back(target->anchor());
        target->anchor()->pin();
    } else if (auto* component = dynamic_cast<Component*>(target)) {
        if (component->flags_ & Component::Dying) return;
        component->flags_ |= Component::Dying;
        world.dying_.push_back(target->anchor());
        target->anchor()->pin();
    } else {
        destroyNow(target);
    }
}

void destroyNow(Target* target) {
    if (!target || target->isDestroyed()) return;
    World& world = World::Instance();
    auto bury = [](Target* t) {
        Anchor* anchor = t->anchor();
        releaseOwned(*anchor);
        anchor->target = nullptr;
        ++Anchor::deaths;
        anchor->unpin();
    };
    if (auto* component = dynamic_cast<Component*>(target)) {
        if (component->flags_ & Component::Gone) return;
        Object* object = component->object_;
        if (component == object->transform_) return destroyNow(object);
        component->flags_ &= ~Component::Enabled;
        if (!object->template_) world.bring(*component);
        component->flags_ |= Component::Gone;
        std::erase(object->components_, component);
        if (component->flags_ & Component::Created) guarded(component->class_->name, [&] { component->destroyed(); });
        component->stopRoutines();
        if (!object->template_) world.die(*component);
        return bury(component);
    }
    auto* root = dynamic_cast<Object*>(target);
    if (!root) {
        auto* asset = dynamic_cast<Asset*>(target);
        if (!asset || !asset->isShared()) bury(target);
        return;
    }
    if (root->gone_) return;

    // Hooks may add to the branch; what they add goes as well.
    std::vector<Object*> branch;
    size_t seen = 0;
    for (;;) {
        branch.clear();
        root->collect(branch);
        std::erase_if(branch, [](Object* o) { return o->gone_; });
        if (branch.empty() || ++seen > 100) break;
        std::vector<Component*> components;
        for (Object* o : branch) {
            o->gone_ = true;
            o->activeHere_ = false;
            components.insert(components.end(), o->components_.begin(), o->components_.end());
        }
        for (Component* c : components) {
            if (!(c->flags_ & Component::Gone) && !root->template_) world.bring(*c);
        }
        for (Component* c : components) {
            if (c->flags_ & Component::Gone) continue;
            c->flags_ |= Component::Gone;
            if (c->flags_ & Component::Created) guarded(c->class_->name, [&] { c->destroyed(); });
        }
    }

    branch.clear();
    root->collect(branch);
    if (Transform* parent = root->transform_->parent_) {
        std::erase(parent->children_, root->transform_);
        root->transform_->parent_ = nullptr;
        parent->object_->tell(&Component::childrenChanged);
    } else {
        std::erase(world.roots_, root);
    }
    for (Object* o : branch) {
        for (Component* c : o->components_) {
            c->stopRoutines();
            if (!o->template_) world.die(*c);
        }
        if (o->nameSlot_ >= 0) world.forgetName(*o);
        --world.objects_;
    }
    for (Object* o : branch) {
        for (Component* c : o->components_) bury(c);
        bury(o);
    }
}

// ---- Copying

struct FieldList final : Fields {
    std::vector<std::pair<void*, const FieldType*>> all;
    void field(const char*, void* value, const FieldType& type, const FieldNote&) override {
        all.emplace_back(value, &type);
    }
};

struct Copier {
    std::unordered_map<const Target*, Target*> copies;
    std::vector<std::pair<Component*, Component*>> components;

    Object* branch(const Object* from, bool isTemplate) {
        auto* to = new Object(from->name_, isTemplate);
        to->layer_ = from->layer_;
        to->active_ = from->active_;
        copies[from] = to;
        Transform *a = from->transform_, *b = to->transform_;
        b->position_ = a->position_;
        b->rotation_ = a->rotation_;
        b->scale_ = a->scale_;
        b->flags_ = (a->flags_ & Component::Enabled) | (b->flags_ & ~Component::Enabled);
        if (a->rect_) {
            b->rect_ = std::make_unique<Transform::RectData>(*a->rect_);
            b->class_ = a->class_;
        }
        copies[a] = b;
        for (Component* c : from->components_) {
            if (c == a || !c->class_->make) continue;
            auto* copy = static_cast<Component*>(c->class_->make());
            copy->object_ = to;
            copy->class_ = c->class_;
            copy->flags_ = c->flags_ & (Component::Enabled | Component::Hidden);
            to->components_.push_back(copy);
            if (!isTemplate) World::Instance().live(*copy);
            copies[c] = copy;
            components.emplace_back(c, copy);
        }
        for (Transform* child : a->children_) {
            if (child->object_->dying_) continue;
            Object* copy = branch(child->object_, isTemplate);
            copy->transform_->parent_ = b;
            b->children_.push_back(copy->transform_);
        }
        return to;
    }

    void redirect(void* value, const FieldType& type) {
        if (type.kind == FieldKind::Reference) {
            Target* target = type.target(value);
            if (!target) return;
            if (auto it = copies.find(target); it != copies.end()) type.refer(value, it->second);
        } else if (type.kind == FieldKind::List) {
            const FieldType& element = type.element();
            if (element.kind < FieldKind::Reference) return;
            for (size_t i = 0, n = type.count(value); i < n; ++i) redirect(type.at(value, i), element);
        } else if (type.kind == FieldKind::Record) {
            FieldList list;
            type.fields(value, list);
            for (auto& [v, t] : list.all) redirect(v, *t);
        }
    }

    void fields() {
        FieldList from, to;
        for (auto& [a, b] : components) {
            from.all.clear();
            to.all.clear();
            a->fields(from);
            b->fields(to);
            for (size_t i = 0; i < from.all.size() && i < to.all.size(); ++i) {
                const FieldType& type = *to.all[i].second;
                type.assign(to.all[i].first, from.all[i].first);
                if (type.kind >= FieldKind::Reference) redirect(to.all[i].first, type);
            }
        }
        for (auto& [a, b] : components) guarded(b->class_->name, [b = b] { b->loaded(); });
    }
};

Object* instantiate(const Object* original, Transform* parent, bool keepWorldPlace) {
    if (!original || original->isDestroyed()) throw NullReference("a copy of nothing");
    World& world = World::Instance();
    bool isTemplate = world.makingTemplates_ || (parent && parent->object()->template_);
    Copier copier;
    Object* copy = copier.branch(original, isTemplate);
    copier.fields();
    Transform* t = copy->transform_;
    if (keepWorldPlace) t->setPlace(original->transform_->position(), original->transform_->rotation());
    if (parent) {
        t->setParent(parent, keepWorldPlace);
        return copy;
    }
    t->settleRect();
    if (isTemplate) return copy;
    world.roots_.push_back(copy);
    std::vector<Object*> changed;
    copy->refreshActive(true, changed);
    world.settle(changed);
    return copy;
}

Component* instantiateOf(const Component* original, Transform* parent, bool keepWorldPlace) {
    if (!original || original->isDestroyed()) throw NullReference("a copy of nothing");
    const auto& own = original->object()->components();
    size_t index = size_t(std::find(own.begin(), own.end(), original) - own.begin());
    // Its own `created` hook may destroy the copy or take components away, so it is named beforehand.
    Object* copy = instantiate(original->object(), parent, keepWorldPlace);
    if (index < copy->components().size() && &copy->components()[index]->classInfo() == &original->classInfo())
        return copy->components()[index];
    return copy->get(*original->classInfo().type);
}

}
