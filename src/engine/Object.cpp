/*
 * Builds, switches, searches, copies and destroys the tree of objects and the components they
 * carry. The World singleton keeps the indexes beside it, such as names, living components and
 * counts, and they have to change together with an object's flags. Switching sets the flags of a
 * whole branch first and lets the world settle the components afterwards, because hooks run there
 * and may change the tree again. destroy only marks and queues objects and components; destroyNow
 * and World::destroyAll do the work. References see a dead target through its anchor, which is
 * emptied at the very end.
 */
#include "engine/Object.h"
#include "base/Log.h"
#include "engine/Asset.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/Scratch.h"
#include "engine/Subscription.h"
#include "engine/World.h"
#include <deque>

namespace engine {

// --- Components

Component::Component() = default;

// What outlives its object in a routine may still ask for name and transform. So a component keeps the memory of its
// transform, and that keeps the object's.
void Component::attach(Object* object, const ClassInfo& type) {
    object_ = object;
    class_ = &type;
    Target* kept = object->transform_;
    // The transform cannot hold itself, so it pins the object. The chain is component, transform,
    // object.
    if (kept == this) kept = object;
    kept->anchor()->pin();
}
Component::~Component() {
    // A component that was never attached holds no pin. Otherwise this gives back the very pin
    // that attach took, so transform_ must not change in between.
    if (!object_) return;
    Target* kept = object_->transform_;
    if (kept == this) kept = object_;
    kept->anchor()->unpin();
}

Transform* Component::transform() const { return object_->transform(); }
const std::string& Component::name() const { return object_->name(); }
// isEnabled is the component's own switch; the object's state takes in everything above it.
bool Component::isActiveAndEnabled() const { return isEnabled() && object_ && object_->isActiveInHierarchy(); }

void Component::setEnabled(bool on) {
    if (on == isEnabled()) return;
    flags_ = on ? flags_ | Enabled : flags_ & ~Enabled;
    // Templates do not live, so for them the flag is only stored, and copies take it over.
    if (object_ && !object_->isTemplate()) World::Instance().bring(*this);
}

// --- Layers

namespace {
// The index is the layer's number: "Water" is 4, "PushBack" 18. Empty entries, and those from 19
// on, are layers without a name.
const std::string layerNames[32] = {"Default",      "TransparentFX", "IgnoreRaycast",  "",        "Water",
                                    "UI",           "UIForeground",  "Player",         "",        "",
                                    "PlayerBullet", "PlayerGimmick", "PlayerPushBack", "Enemy",   "EnemyBullet",
                                    "EnemyGimmick", "CommonBullet",  "CommonGimmick",  "PushBack"};
}

int Layers::named(std::string_view name) {
    for (int i = 0; i < 32; ++i) {
        // Without the check for empty, an empty name would match the first unnamed layer, 3.
        if (!name.empty() && layerNames[i] == name) return i;
    }
    return -1;
}

LayerMask Layers::mask(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    for (std::string_view name : names) {
        // Unknown names are left out of the mask. "Water" and "UI" set bits 4 and 5, which makes
        // 48. The shift is unsigned because layer 31 reaches the sign bit.
        if (int layer = named(name); layer >= 0) mask.bits |= int32_t(1u << layer);
    }
    return mask;
}

// --- Objects

Object::Object(std::string name, bool isTemplate) : name_(std::move(name)), template_(isTemplate) {
    // Allocated as a RectTransform from the start but registered as a plain Transform. So makeRect
    // can turn it into a rect later while pointers to it stay valid.
    transform_ = new RectTransform();
    transform_->attach(this, ClassInfo::of<Transform>());
    components_.push_back(transform_);
    World& world = World::Instance();
    // Counts templates as well; destroyAll takes one off for each object.
    ++world.objects_;
}

Object::~Object() = default;

Object* Object::create(std::string name, Transform* parent) {
    World& world = World::Instance();
    // Asks for closed_, not gone_: while a parent's destroy hooks run it may still get children,
    // and destroyAll picks those up in its next round.
    if (parent && parent->object()->closed_) throw NullReference("a destroyed parent");
    // Whatever is made below a template is a template too.
    auto* object = new Object(std::move(name), world.makingTemplates_ || (parent && parent->object()->template_));
    if (parent) object->layer_ = parent->object()->layer_;
    // Must come before enter, which reads the parent's state.
    object->transform_->link(parent);
    object->enter();
    return object;
}

// What has just been put into the tree comes to life.
void Object::enter() {
    // Templates get no hooks and never become active.
    if (template_) return;
    if (Object* above = parent()) above->tell(ChildrenChanged, &Component::childrenChanged);
    std::vector<Object*> changed;
    refreshActive(parentIsActive(), changed);
    World::Instance().settle(changed);
}

Object* Object::createRect(std::string name, Transform* parent) {
    Object* object = create(std::move(name), parent);
    object->makeRect();
    return object;
}

void Object::makeRect() {
    // A second call changes nothing.
    if (transform_->rect_) return;
    // Remembered here and put back through the setter once the rect data is there, so that the
    // object stays where it was.
    Vector3 place = transform_->position_;
    transform_->rect_ = std::make_unique<Transform::RectData>();
    transform_->class_ = &ClassInfo::of<RectTransform>();
    transform_->settleRect();
    transform_->setLocalPosition(place);
}

void Object::setName(std::string name) {
    if (name == name_) return;
    World& world = World::Instance();
    // The index goes by name, so the old entry has to go while name_ still holds it.
    world.forgetName(*this);
    name_ = std::move(name);
    // Only active objects are listed under their names.
    if (activeHere_) world.learnName(*this);
}

void Object::setLayer(int layer) {
    // A number outside 0 to 31 is ignored and the old layer stays.
    if (layer >= 0 && layer < 32) layer_ = layer;
}

// Overwrites the layers that objects below have of their own.
void Object::setLayerOfBranch(int layer) {
    setLayer(layer);
    for (Transform* child : transform_->children()) child->object()->setLayerOfBranch(layer);
}

bool Object::isDying() const {
    // destroy queues what it marks, so with an empty queue no ancestor can be marked and the climb
    // is spared.
    if (gone_ || World::Instance().dying_.empty()) return gone_; // as good as always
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
// A root counts as lying below something active.
bool Object::parentIsActive() const { return !parent() || parent()->activeHere_; }

void Object::setActive(bool active) {
    if (active_ == active) return;
    // Kept even for templates and the dead; a copy of a template starts with this value.
    active_ = active;
    if (template_ || gone_) return;
    const Scratch<Object*> changed; // pooled objects come and go all the time
    refreshActive(parentIsActive(), *changed);
    World::Instance().settle(*changed);
}

// Sets the flags of the whole branch first; then each component is brought to what holds at its turn.
void Object::refreshActive(bool parentActive, std::vector<Object*>& changed) {
    bool here = active_ && parentActive && !template_ && !gone_;
    // What lies below depends on this object through here alone, so an unchanged state ends the
    // walk. When a parent goes off, a child that was off already is not reported.
    if (here == activeHere_) return;
    setActiveHere(here);
    // Parents come into the list before their children.
    changed.push_back(this);
    for (Transform* child : transform_->children_) child->object_->refreshActive(here, changed);
}

void Object::setActiveHere(bool here) {
    if (here == activeHere_) return;
    activeHere_ = here;
    inactive_ += !here;
    World& world = World::Instance();
    if (here)
        world.learnName(*this);
    else
        world.leaveName(*this);
    for (Component* c : components_) {
        // The transform is not entered among the living components.
        if (c == transform_) continue;
        if (here)
            world.live(*c);
        else
            world.die(*c);
    }
}

Component* Object::place(const ClassInfo& type) {
    // Required components are added first, through addComponent, so they are settled before this
    // one is even made.
    for (auto need : type.needs) {
        if (!get(*need()->type)) addComponent(*need());
    }
    // An object has a single transform. Asking for one returns it, and asking for a RectTransform
    // converts it.
    if (*type.type == typeid(RectTransform) || *type.type == typeid(Transform)) {
        if (*type.type == typeid(RectTransform)) makeRect();
        return transform_;
    }
    if (!type.make) throw std::logic_error("no object can carry " + type.name);
    auto* component = static_cast<Component*>(type.make());
    // Has to come before live, which is handed a component that knows its object and class.
    attach(*component, type);
    if (activeHere_) World::Instance().live(*component);
    return component;
}

void Object::attach(Component& component, const ClassInfo& type) {
    component.attach(this, type);
    components_.push_back(&component);
    // The constructor puts the transform in without this count, which is why destroyAll subtracts
    // one less than the list holds.
    if (!template_) ++World::Instance().components_;
}

Component* Object::addComponent(const ClassInfo& type) {
    if (closed_) throw NullReference("a component for a destroyed object");
    Component* component = place(type);
    // Only the new one: where this is called from a hook, the others' turn is still to come.
    if (component != transform_ && activeHere_) World::Instance().settle(std::vector{component});
    return component;
}

Component* Object::get(const std::type_info& type) const {
    if (type == typeid(Transform)) return transform_;
    if (type == typeid(RectTransform)) return rect();
    for (Component* c : components_) {
        // Derived classes match too; with several matches the one added first wins.
        if (c->class_->isA(type)) return c;
    }
    return nullptr;
}

Component* Object::get(std::string_view className) const {
    const ClassInfo* info = ClassInfo::find(className);
    // An unknown class name and a missing component both give null.
    return info ? get(*info->type) : nullptr;
}

bool Object::visitBranch(bool inactiveToo, bool (*seen)(void*, Object&), void* context) const {
    // Asks for the object's own switch, not the state inherited from above: a walk may start below
    // an inactive parent.
    if (!inactiveToo && !active_) return false;
    // The first true ends the whole walk and is passed up to the caller.
    if (seen(context, const_cast<Object&>(*this))) return true;
    // A visitor may change the children: then it goes on behind the one that it has just seen.
    const std::vector<Transform*>& children = transform_->children_;
    for (size_t i = 0; i < children.size(); ++i) {
        Transform* child = children[i];
        if (child->object_->visitBranch(inactiveToo, seen, context)) return true;
        if (i < children.size() && children[i] == child) continue;
        auto now = std::find(children.begin(), children.end(), child);
        // If the child was removed, its successor has moved into slot i, so i steps back to meet
        // the loop's ++i. At 0 that wraps round and comes back to 0.
        i = now == children.end() ? i - 1 : size_t(now - children.begin());
    }
    return false;
}

// Depth first and without this object itself; inactive ones are found too. With children B and X,
// where B has an X of its own, this finds the one in B, while findBroad finds the direct child.
Object* Object::findDeep(std::string_view name) const {
    for (Transform* child : transform_->children_) {
        if (child->object_->name_ == name) return child->object_;
        if (Object* found = child->object_->findDeep(name)) return found;
    }
    return nullptr;
}

// Level by level, so the match nearest to this object wins.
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

// By the order of the roots, then depth first.
bool Object::isBefore(const Object& other) const {
    const Transform *a = transform_, *b = other.transform_;
    // Becomes the depth of this object minus that of the other. The deeper side then climbs until
    // both are level.
    int up = 0;
    for (const Transform* t = a->parent_; t; t = t->parent_) ++up;
    for (const Transform* t = b->parent_; t; t = t->parent_) --up;
    const bool deeper = up > 0;
    for (; up > 0; --up) a = a->parent_;
    for (; up < 0; ++up) b = b->parent_;
    // The one above comes first; an object is not before itself.
    if (a == b) return !deeper && this != &other; // one lies below the other
    while (a->parent_ != b->parent_) a = a->parent_, b = b->parent_;
    // Here both have the same parent, or none at all when they belong to different roots.
    return a->siblingIndex() < b->siblingIndex();
}

Object* Object::find(std::string_view name) {
    World& world = World::Instance();
    auto named = world.names_.find(name);
    if (named == world.names_.end()) return nullptr;
    Object* first = nullptr;
    // Several active objects may share the name. Taking the first in the tree makes the answer
    // independent of the order in which they became active.
    for (Object* o : named->second.active) {
        if (!first || o->isBefore(*first)) first = o;
    }
    return first;
}

namespace {
bool comesBefore(const Component* a, const Component* b) {
    // Components of one object keep the order in which they were added.
    if (a->object() != b->object()) return a->object()->isBefore(*b->object());
    const auto& own = a->object()->components();
    return std::find(own.begin(), own.end(), a) < std::find(own.begin(), own.end(), b);
}
}

Component* Object::findComponent(const std::type_info& type) {
    World& world = World::Instance();
    Component* first = nullptr;
    for (int number : world.classesOf(type)) {
        // Sees living components only, so nothing on inactive objects or templates. One pass for
        // the smallest is enough; nothing is sorted.
        for (Component* c : world.living_[size_t(number)]) {
            if (!first || comesBefore(c, first)) first = c;
        }
    }
    return first;
}

std::vector<Component*> Object::findComponents(const std::type_info& type) {
    World& world = World::Instance();
    std::vector<Component*> found;
    int classes = 0;
    for (int number : world.classesOf(type)) {
        auto& all = world.living_[size_t(number)];
        if (!std::is_sorted(all.begin(), all.end(), comesBefore)) { // mostly it still is since the last time
            // Sorts the world's own list, not a copy, so that the next call finds it in order.
            std::sort(all.begin(), all.end(), comesBefore);
            // slot_ is a component's index in this list and would point at another one after
            // sorting.
            for (size_t i = 0; i < all.size(); ++i) all[i]->slot_ = int32_t(i);
        }
        found.insert(found.end(), all.begin(), all.end());
        classes += !all.empty();
    }
    // Each class's list is sorted by itself, but several put one behind the other are not.
    if (classes > 1) std::sort(found.begin(), found.end(), comesBefore);
    return found;
}

// Marks the root, so the whole tree this object belongs to stays.
void Object::keepOverScenes() { transform_->root()->object_->persistent_ = true; }

void Object::tell(Hook which, void (Component::*hook)()) {
    // Collected first, because a hook may add or remove components and so upset a walk over
    // components_.
    std::vector<Component*> listeners;
    for (Component* c : components_) {
        if (c->class_->hooks & which) listeners.push_back(c);
    }
    for (Component* c : listeners) {
        // Checked at each one's turn: an earlier hook may have ended a later listener.
        if ((c->flags_ & Component::Created) && !(c->flags_ & Component::Gone))
            guarded(c->class_->name, [&] { (c->*hook)(); });
    }
}

// Appends this object and all below it, parents first.
void Object::collect(std::vector<Object*>& branch) {
    branch.push_back(this);
    for (Transform* child : transform_->children_) child->object_->collect(branch);
}

// --- Destroying

void destroy(Target* target) {
    if (!target || target->isDestroyed()) return;
    World& world = World::Instance();
    if (auto* object = dynamic_cast<Object*>(target)) {
        // A second call must not queue and pin it again.
        if (object->dying_) return;
        object->dying_ = true;
        world.dying_.push_back(target->anchor());
        // The queue's own pin, which keeps the memory until its turn comes.
        target->anchor()->pin();
    } else if (auto* component = dynamic_cast<Component*>(target)) {
        if (component->flags_ & Component::Dying) return;
        component->flags_ |= Component::Dying;
        world.dying_.push_back(target->anchor());
        target->anchor()->pin();
    } else {
        // Neither object nor component: no hooks to wait for, so it goes at once.
        destroyNow(target);
    }
}

namespace {
void bury(Target* t) {
    Anchor* anchor = t->anchor();
    releaseOwned(*anchor);
    // From here on the target counts as destroyed for whoever looks through the anchor.
    anchor->target = nullptr;
    ++Anchor::deaths;
    // Last, since nothing may hold the memory after this.
    anchor->unpin();
}
}

void destroyNow(Target* target) {
    if (!target || target->isDestroyed()) return;
    World& world = World::Instance();
    if (auto* component = dynamic_cast<Component*>(target)) {
        // A hook that destroys its own component again ends here.
        if (component->flags_ & Component::Gone) return;
        Object* object = component->object_;
        // An object cannot be without its transform, so destroying that takes the whole object.
        if (component == object->transform_) return destroyNow(object);
        component->flags_ &= ~Component::Enabled;
        // With Enabled cleared, this lets the component go through being switched off before its
        // destroyed hook. Gone is set only afterwards.
        if (!object->template_) world.bring(*component);
        component->flags_ |= Component::Gone;
        // Done before the hook, so a search on the object no longer finds it there.
        std::erase(object->components_, component);
        world.die(*component);
        if (!object->template_) --world.components_;
        // What was never created gets no destroyed hook either.
        if (component->flags_ & Component::Created) guarded(component->class_->name, [&] { component->destroyed(); });
        component->stopRoutines();
        bury(component);
    } else if (auto* object = dynamic_cast<Object*>(target)) {
        world.destroyAll({object});
    } else {
        auto* asset = dynamic_cast<Asset*>(target);
        // Shared assets stay, as others may be using them.
        if (!asset || !asset->isShared()) bury(target);
    }
}

void World::destroyAll(const std::vector<Object*>& roots) {
    std::vector<Object*> going;
    for (Object* root : roots) {
        // Roots that are on their way out already are skipped, so a hook that destroys them again
        // does no harm.
        if (!root->gone_) going.push_back(root);
    }
    if (going.empty()) return;

    std::vector<Object*> branch;
    auto gather = [&] {
        branch.clear();
        for (Object* root : going) root->collect(branch);
    };
    // Hooks may hang more below: that goes as well.
    for (int round = 0; round < 100; ++round) {
        gather();
        // Later rounds handle only what hooks have added since. The loop ends when nothing new is
        // found, and after 100 rounds at the latest.
        std::erase_if(branch, [](Object* o) { return o->gone_; });
        if (branch.empty()) break;
        std::vector<Component*> components;
        for (Object* o : branch) {
            // Set for the whole branch, together with the inactive state, before the first hook
            // runs; refreshActive cannot bring such an object back.
            o->gone_ = true;
            o->setActiveHere(false);
            components.insert(components.end(), o->components_.begin(), o->components_.end());
        }
        for (Component* c : components) {
            // All components are switched off before any of this round gets its destroyed hook.
            if (!(c->flags_ & Component::Gone) && !c->object_->template_) bring(*c);
        }
        for (Component* c : components) {
            // A hook may have destroyed this one by itself in the meantime.
            if (c->flags_ & Component::Gone) continue;
            c->flags_ |= Component::Gone;
            if (c->flags_ & Component::Created) guarded(c->class_->name, [&] { c->destroyed(); });
        }
    }

    gather();
    // From now on create and addComponent throw for these objects, so the branch can grow no more.
    for (Object* o : branch) o->gone_ = o->closed_ = true;
    for (size_t i = going.size(); i-- > 0;) {
        Transform* top = going[i]->transform_;
        // Read before unlink, because the parent has to be told after the child has left.
        Transform* parent = top->parent_;
        top->unlink();
        if (parent) parent->object_->tell(ChildrenChanged, &Component::childrenChanged);
    }
    for (Object* o : branch) {
        for (Component* c : o->components_) {
            c->flags_ |= Component::Gone;
            c->stopRoutines();
        }
        // The transform was never counted: a list of four takes three off.
        if (!o->template_) components_ -= o->components_.size() - 1;
        forgetName(*o);
        --objects_;
    }
    for (Object* o : branch) {
        // Components first, then the object that they pointed to.
        for (Component* c : o->components_) bury(c);
        bury(o);
    }
    for (Object* o : branch) {
        o->transform_->parent_ = nullptr;
        o->transform_->children_.clear();
    }
}

// --- Copying

struct FieldList final : Fields {
    // Where each field lies and what type it has, in the order in which the component reports
    // them. That order is what pairs the fields of an original with those of its copy.
    std::vector<std::pair<void*, const FieldType*>> all;
    void field(const char*, void* value, const FieldType& type, const FieldNote&) override {
        all.emplace_back(value, &type);
    }
};

struct Copier {
    // From each original to its copy, for objects, transforms and components alike.
    std::unordered_map<const Target*, Target*> copies;
    std::vector<std::pair<Component*, Component*>> components;

    Object* make(const Object* original, Transform* parent, bool keepWorldPlace);

    // Builds only the tree and empty components. Their fields follow when the whole branch exists,
    // since a reference may point to something copied later.
    Object* branch(const Object* from, bool isTemplate) {
        auto* to = new Object(from->name_, isTemplate);
        to->layer_ = from->layer_;
        to->active_ = from->active_;
        copies[from] = to;
        Transform *a = from->transform_, *b = to->transform_;
        b->position_ = a->position_;
        b->rotation_ = a->rotation_;
        b->scale_ = a->scale_;
        // Takes over whether it is enabled; the other flags stay as the new transform got them.
        b->flags_ = (a->flags_ & Component::Enabled) | (b->flags_ & ~Component::Enabled);
        if (a->rect_) {
            b->rect_ = std::make_unique<Transform::RectData>(*a->rect_);
            b->class_ = a->class_;
        }
        copies[a] = b;
        for (Component* c : from->components_) {
            // The new object has its transform already, and a class without make cannot be built.
            if (c == a || !c->class_->make) continue;
            auto* copy = static_cast<Component*>(c->class_->make());
            to->attach(*copy, *c->class_);
            // Only these two are taken over. Created, Dying and Gone belong to the original's
            // life; the copy starts its own.
            copy->flags_ = c->flags_ & (Component::Enabled | Component::Hidden);
            copies[c] = copy;
            components.emplace_back(c, copy);
        }
        for (Transform* child : a->children_) {
            // Children already marked by destroy are left out.
            if (child->object_->dying_) continue;
            Object* copy = branch(child->object_, isTemplate);
            // Joined directly, not through link, since the copy is not in the world yet.
            copy->transform_->parent_ = b;
            b->children_.push_back(copy->transform_);
        }
        return to;
    }

    void redirect(void* value, const FieldType& type) {
        if (type.kind == FieldKind::Reference) {
            Target* target = type.target(value);
            if (!target) return;
            // A reference to something inside the branch moves to its copy; one to something
            // outside goes on pointing there. A button that refers to its own label gets the new
            // label, but shares the sound asset.
            if (auto it = copies.find(target); it != copies.end()) type.refer(value, it->second);
        } else if (type.kind == FieldKind::List) {
            const FieldType& element = type.element();
            // Kinds before Reference cannot hold one, so long lists of plain numbers are passed
            // over.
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
            // Paired by position, so a component has to report the same fields in the same order
            // for both. If one list is shorter, the rest keeps its defaults.
            for (size_t i = 0; i < from.all.size() && i < to.all.size(); ++i) {
                const FieldType& type = *to.all[i].second;
                // First the value as it is, then redirect works on the copy's own field, so the
                // original is left alone.
                type.assign(to.all[i].first, from.all[i].first);
                if (type.kind >= FieldKind::Reference) redirect(to.all[i].first, type);
            }
        }
    }
    void loaded() {
        // Runs after all fields are filled, so a hook can rely on the other copied components
        // having theirs.
        for (auto& [a, b] : components) guarded(b->class_->name, [b = b] { b->loaded(); });
    }
};

Object* Copier::make(const Object* original, Transform* parent, bool keepWorldPlace) {
    if (!original || original->isDestroyed()) throw NullReference("a copy of nothing");
    if (parent && parent->object()->closed_) throw NullReference("a destroyed parent");
    World& world = World::Instance();
    bool isTemplate = world.makingTemplates_ || (parent && parent->object()->template_);
    Object* copy = branch(original, isTemplate);
    // Before link and the hooks, which then see complete components.
    fields();
    Transform* t = copy->transform_;
    t->link(parent);
    // Needs the new parent, so it follows link. Without it the copy keeps the original's local
    // place and may appear elsewhere in the world.
    if (keepWorldPlace) {
        const Transform* like = original->transform_;
        t->keepPlace(like->position(), like->rotation(), like->scale());
    }
    // Comes before enter, so components are loaded before activation reaches them.
    loaded();
    copy->enter();
    return copy;
}

Object* instantiate(const Object* original, Transform* parent, bool keepWorldPlace) {
    return Copier().make(original, parent, keepWorldPlace);
}

Component* instantiateOf(const Component* original, Transform* parent, bool keepWorldPlace) {
    // Checked here too, as the original is asked for its object before make can check.
    if (!original || original->isDestroyed()) throw NullReference("a copy of nothing");
    Copier copier;
    copier.make(original->object(), parent, keepWorldPlace);
    auto copy = copier.copies.find(original);
    // Null when the component itself was not copied, for instance because its class has no make.
    return copy == copier.copies.end() ? nullptr : static_cast<Component*>(copy->second);
}

}
