/*
 * Turns trees of values into objects with components, or into data assets. For objects it works in
 * two passes: `build` makes the whole hierarchy, places each object and queues the fields of its
 * components in `pending_`; `finish` then fills them all and calls `loaded` on each. So a
 * reference can name an object that comes later in the tree. `target` resolves such names from the
 * owner outwards, through `root_` or `roots_`, and at last through `find_`. Mistakes in the
 * content go to `fault_` with the place they are at, and reading goes on with the rest.
 */
#include "engine/files/Template.h"
#include "base/Value.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/widgets/Graphic.h"

namespace engine {

using base::Value;

namespace {

std::string pathOf(const Object* object) {
    return object->parent() ? pathOf(object->parent()) + "/" + object->name() : object->name();
}

std::string placeOf(const Component* component) {
    return pathOf(component->object()) + " " + component->classInfo().name;
}

// Completes the message of `write`, such as "wants a number, not …". Kinds without a case of their
// own are described as whole numbers.
const char* wantedBy(const FieldType& type) {
    using enum FieldKind;
    switch (type.kind) {
    case Bool: return "true or false";
    case Float:
    case Double: return "a number";
    case Text: return "a text";
    case Enumeration: return "one of its names or a number";
    case LayerMask: return "a list of layers";
    case Vector2: return "(x, y)";
    case Vector3: return "(x, y, z)";
    case Vector4:
    case Rect: return "four numbers";
    case Quaternion: return "(x, y, z) in degrees";
    case Colour:
    case Colour32: return "a colour";
    case Curve: return "a curve, in quotes";
    case Gradient: return "a gradient, in quotes";
    case Reference: return "a name";
    case Record: return "{name = value, …}";
    case List: return "a list";
    default: return "a whole number that fits";
    }
}

// Picks one field out of those an owner lists. The owner calls `field` for each of its members,
// and the first whose present or former name matches is kept, as a pointer to the member itself. A
// renamed field is thus still found under its old name.
struct FindMember final : Fields {
    std::string_view wanted;
    FieldPath found;
    void field(const char* name, void* value, const FieldType& type, const FieldNote& note) override {
        if (!found.value && (wanted == name || (note.former && wanted == note.former))) found = {value, &type, -1};
    }
};

// Numbers of a vector; false where the value is none.
template <size_t N>
bool numbers(const Value& value, float (&to)[N], size_t least = N) {
    // With `least` 2 and room for three, (4, 5) sets two numbers and leaves the third as the
    // caller had it, so callers that use it zero it first. A refused list may already have
    // overwritten some.
    if (!value.isList() || value.size() < least || value.size() > N) return false;
    for (size_t i = 0; i < value.size(); i++) {
        if (!value[i].isNumber()) return false;
        to[i] = value[i].asFloat();
    }
    return true;
}

}

Object* TemplateReader::read(const Value& tree, Transform* parent) {
    // `root_` has to be set before `finish`, because references are looked up from it.
    root_ = build(tree, parent);
    finish();
    return root_;
}

std::vector<Object*> TemplateReader::readScene(const Value& tree) {
    if (const Value* roots = tree.find("children"))
        for (const Value& root : roots->asList()) roots_.push_back(build(root, nullptr));
    finish();
    return roots_;
}

void TemplateReader::finish() {
    // Two loops, so that `loaded` of one component can rely on the fields of all the others in
    // this tree.
    for (const Pending& pending : pending_) fill(pending);
    for (const Pending& pending : pending_) guarded(placeOf(pending.component), [&] { pending.component->loaded(); });
}

Object* TemplateReader::copyOf(const Value& path, const std::string& name, Transform* parent) {
    Target* original = path.isText() ? find_(path, typeid(Object)) : nullptr;
    auto* found = dynamic_cast<Object*>(original);
    // After a null from here `build` makes a plain object under the same name, so the fields and
    // children written below it are still read.
    if (!found) {
        fault_(name, "there is no template \"" + (path.isText() ? std::string(path.asText()) : "") + "\"");
        return nullptr;
    }
    Object* copy = instantiate(found, parent);
    copy->setName(name);
    return copy;
}

// `known`: what a copied template has brought under this name.
Object* TemplateReader::build(const Value& tree, Transform* parent, Object* known) {
    // Static because `pending_` keeps pointers to it. The other pointers there lead into the tree
    // itself, which has to stay unchanged until `finish` is done.
    static const Value none = Value::map();
    std::string name(tree["name"].asText());
    const Value* own = tree.find("fields");
    const Value& fields = own ? *own : none;

    Object* object = known;
    const Value* path = fields.find("template");
    if (path && known)
        fault_(pathOf(known) + " template", "is there already, from the copied template: give this one another name");
    else if (path)
        object = copyOf(*path, name, parent);
    // True for a fresh copy and also for an object inside one that this tree adds to. Both keep
    // their layer, and their children are matched by name.
    const bool isCopy = object;
    // An object is a rect if its parent is one, or if any field is given that only a rect
    // understands. A root with a "size" is therefore one too.
    bool isRect = parent && parent->isRect();
    for (const char* field : {"size", "anchor", "anchors", "margin", "pivot"}) isRect |= fields.contains(field);
    if (!object) {
        object = isRect ? Object::createRect(name, parent) : Object::create(name, parent);
        if (isRect) object->rect()->setAnchoredPosition({0, 0}); // also where the parent's pivot isn't its middle
        if (isRect && !fields.contains("size")) object->rect()->stretch();
    }
    place(*object, fields);

    if (const Value* components = tree.find("components"))
        for (const Value& component : components->asList()) {
            std::string className(component["name"].asText());
            const ClassInfo* type = ClassInfo::find(className);
            if (!type || !type->make) {
                fault_(pathOf(object) + " " + className, "there is no such component");
                continue;
            }
            // One that came with another or with the template is that same one.
            Component* known = nullptr;
            for (Component* c : object->components())
                if (&c->classInfo() == type) known = c;
            // A component that is already in `pending_` was claimed by an earlier line. Two lines
            // of one class on a new object thus make two components, while the first line for a
            // copied one changes that one.
            bool isTold = std::any_of(pending_.begin(), pending_.end(),
                                      [&](const Pending& pending) { return pending.component == known; });
            Component* made = known && !isTold ? known : object->addComponent(*type);
            const Value* values = component.find("fields");
            // Queued even without fields, so that `loaded` is called for it too.
            pending_.push_back({made, values ? values : &none});
        }
    // Applies to the topmost rect of a new branch; a layer that was written or came with a copy is
    // kept.
    if (object->rect() && !isCopy && !(parent && parent->isRect()) && !fields.contains("layer"))
        object->setLayer(Layers::named("UI"));
    buildChildren(tree, *object, isCopy);
    return object;
}

void TemplateReader::buildChildren(const Value& tree, Object& object, bool isCopy) {
    const Value* children = tree.find("children");
    if (!children) return;
    std::vector<Object*> copied;
    // Collected before anything is built, since `build` adds new children to this same transform
    // and those must not be taken for copied ones.
    if (isCopy)
        for (Transform* child : object.transform()->children()) copied.push_back(child->object());
    for (const Value& child : children->asList()) {
        // Two lines of one name mean two objects.
        auto known = std::find_if(copied.begin(), copied.end(),
                                  [&](Object* each) { return each && child["name"].asText() == each->name(); });
        // Taking the match out of `copied` lets it be used once. If the template brings one "Icon"
        // and the tree has two, the first changes the copied one and the second becomes a new
        // object.
        build(child, object.transform(), known == copied.end() ? nullptr : std::exchange(*known, nullptr));
    }
}

void TemplateReader::place(Object& object, const Value& fields) {
    RectTransform* rect = object.rect();
    Transform& transform = *object.transform();
    float v[4] = {0, 0, 0, 0};
    // The anchors come first: positions and sizes are told from them.
    if (rect) {
        if (const Value* anchor = fields.find("anchor"); anchor && numbers(*anchor, v, 2))
            rect->setAnchors({v[0], v[1]}, {v[0], v[1]});
        if (const Value* anchors = fields.find("anchors"); anchors && numbers(*anchors, v))
            rect->setAnchors({v[0], v[1]}, {v[2], v[3]});
        // A margin is the distance from the parent's edges, so without written anchors they go to
        // its corners.
        if (fields.contains("margin") && !fields.contains("anchor") && !fields.contains("anchors"))
            rect->setAnchors({0, 0}, {1, 1}); // whatever a copied template has
        if (const Value* pivot = fields.find("pivot"); pivot && numbers(*pivot, v, 2)) rect->setPivot({v[0], v[1]});
    }
    // The second pass goes through all fields, also those already applied above, so that wrong
    // values and unknown names are reported.
    for (auto [key, value] : fields.asMap()) {
        std::string_view name = key.text();
        float n[3] = {0, 0, 0}, four[4];
        bool fits = true;
        if (name == "active") {
            if ((fits = value.isBool())) object.setActive(value.asBool());
        } else if (name == "layer") {
            int layer = value.isText() ? Layers::named(value.asText()) : value.isInteger() ? value.asInt() : -1;
            if ((fits = layer >= 0)) object.setLayerOfBranch(layer);
        } else if (name == "position") {
            // For a plain transform (3, 4) becomes (3, 4, 0); a rect ignores a third number.
            if ((fits = numbers(value, n, 2)))
                rect ? rect->setAnchoredPosition({n[0], n[1]}) : transform.setLocalPosition({n[0], n[1], n[2]});
        } else if (name == "rotation") {
            // A single number turns around z, the usual case in a flat picture.
            if (value.isNumber())
                transform.setLocalAngles({0, 0, value.asFloat()});
            else if ((fits = numbers(value, n)))
                transform.setLocalAngles({n[0], n[1], n[2]});
        } else if (name == "scale") {
            if (value.isNumber())
                transform.setLocalScale({value.asFloat(), value.asFloat(), value.asFloat()});
            else if ((fits = numbers(value, n)))
                transform.setLocalScale({n[0], n[1], n[2]});
        } else if (name == "size") {
            if ((fits = rect && numbers(value, n, 2))) rect->setSizeDelta({n[0], n[1]});
        } else if (name == "margin") {
            // The order is left, bottom, right, top. (10, 20, 30, 40) gives the offsets (10, 20)
            // and (-30, -40): the last two are negated so that a positive margin always points
            // inwards.
            if ((fits = rect && numbers(value, four))) {
                rect->setOffsetMin({four[0], four[1]});
                rect->setOffsetMax({-four[2], -four[3]});
            }
        } else if (name == "anchor" || name == "pivot") {
            // The first pass has applied these; here only their form is checked. On an object
            // without a rect they are reported.
            fits = rect && numbers(value, n, 2);
        } else if (name == "anchors") {
            fits = rect && numbers(value, four);
        } else if (name != "template") {
            fault_(pathOf(&object) + " " + std::string(name), "an object has no such field");
        }
        if (!fits) fault_(pathOf(&object) + " " + std::string(name), "can't be " + value.describe());
    }
}

void TemplateReader::fill(const Pending& pending) {
    Component& component = *pending.component;
    Value values = *pending.fields;
    // "enabled" belongs to every component and isn't among its listed fields, so it is taken out
    // of a copy of the values. If it isn't true or false it stays in and is looked up like any
    // other field.
    if (const Value* enabled = values.find("enabled"); enabled && enabled->isBool()) {
        component.setEnabled(enabled->asBool());
        values = values.without("enabled");
    }
    // Names in the fields below are looked up from this object first.
    owner_ = component.object();
    fill([](void* owner, Fields& f) { static_cast<Component*>(owner)->fields(f); }, &component, values,
         placeOf(&component));
}

// `list` shows the owner's fields to a visitor, which lets components and data assets share this
// code. It runs once for each written name; members that nobody names keep their values.
void TemplateReader::fill(void (*list)(void*, Fields&), void* owner, const Value& values, const std::string& place) {
    for (auto [key, value] : values.asMap()) {
        std::string name = key.string();
        FindMember finder;
        finder.wanted = name;
        list(owner, finder);
        if (finder.found.value)
            write(finder.found, value, place + " " + name);
        else
            fault_(place, "has no field \"" + name + "\"");
    }
}

DataAsset* TemplateReader::readData(const Value& tree, const std::string& name) {
    std::string className(tree["name"].asText());
    const ClassInfo* type = ClassInfo::find(className);
    // Components are turned away before `make`, as they are made through an object.
    Target* made = type && type->make && !type->isA(typeid(Component)) ? type->make() : nullptr;
    auto* data = dynamic_cast<DataAsset*>(made);
    if (!data) {
        fault_(className, "there is no such kind of data");
        return nullptr;
    }
    data->setName(name);
    if (const Value* values = tree.find("fields"))
        fill([](void* owner, Fields& f) { static_cast<DataAsset*>(owner)->fields(f); }, data, *values, className);
    // Data has no second pass: its fields are filled by now, and `loaded` follows at once, also
    // where none were written.
    guarded(className, [&] { data->loaded(); });
    return data;
}

// Writes one value and calls itself for the elements of lists and the members of records. `place`
// grows on the way, as in "items.2.name", so a report names the exact spot.
void TemplateReader::write(const FieldPath& field, const Value& value, const std::string& place) {
    const FieldType& type = *field.type;
    if (type.kind == FieldKind::Reference && (value.isText() || value.isMap())) {
        Target* found = nullptr;
        try {
            found = target(value, *type.type);
        } catch (const std::exception& error) { // a controller that is told in place
            return fault_(place, error.what());
        }
        // An ambiguous name is reported, but the object that was found is still assigned.
        if (found && value.isText() && isAmbiguous(value.asText()))
            fault_(place, value.describe() + " names more than one object: write the path to it");
        if (!found || !type.refer(field.value, found))
            fault_(place, value.describe() + " names no " + ClassInfo::nameOf(*type.type));
    } else if (type.kind == FieldKind::List && value.isList()) {
        type.resize(field.value, value.size());
        // Asked again because a list may refuse to grow. Five values for a list that holds three
        // give one report, and the first three are written.
        size_t count = type.count(field.value);
        if (count < value.size()) fault_(place, "takes " + std::to_string(count) + " at most");
        for (size_t i = 0; i < std::min(count, value.size()); i++)
            write({type.at(field.value, i), &type.element(), -1}, value[i], place + "." + std::to_string(i));
    } else if (type.kind == FieldKind::Record && value.isMap()) {
        for (auto [key, member] : value.asMap()) {
            FindMember finder;
            std::string name = key.string();
            finder.wanted = name;
            type.fields(field.value, finder);
            if (finder.found.value)
                write(finder.found, member, place + "." + name);
            else
                fault_(place, "has no field \"" + name + "\"");
        }
    } else if (!writeField(field, value)) {
        fault_(place, std::string("wants ") + wantedBy(type) + ", not " + value.describe());
    }
}

// A bare name finds an object anywhere below, so there has to be one only.
bool TemplateReader::isAmbiguous(std::string_view name) const {
    // These are the cases in which `target` finds the object by an exact path, without a deep
    // search. How many others share the name doesn't matter then.
    if (name.find('/') != name.npos || (root_ && (name == "." || root_->findPath(name)))) return false;
    if (owner_ && owner_->findPath(name)) return false;
    int count = 0;
    auto look = [&](Object& object) {
        count += object.name() == name;
        return false;
    };
    if (root_) root_->visit(true, look);
    for (Object* root : roots_) {
        // `target` prefers a root of this name to anything nested, so there is no doubt.
        if (root->name() == name) return false;
        root->visit(true, look);
    }
    return count > 1;
}

// A reference that takes any component means what the object is for: its picture, not its transform.
static Component* componentFor(const Object& object, const std::type_info& type, std::string_view called) {
    if (!called.empty()) { // "lens@Bloom"
        const auto& all = object.components();
        const auto at =
            std::find_if(all.begin(), all.end(), [&](Component* c) { return c->classInfo().name == called; });
        return at == all.end() ? nullptr : *at;
    }
    if (type != typeid(Component)) return object.get(type);
    // With a transform, a CanvasRenderer and a picture this returns the picture. An object that
    // has nothing else gives its transform.
    for (Component* each : object.components())
        if (each != object.transform() && typeid(*each) != typeid(CanvasRenderer)) return each;
    return object.transform();
}

Target* TemplateReader::target(const Value& named, const std::type_info& type) const {
    if (!named.isText()) return find_(named, type);
    std::string_view path = named.asText(), called;
    if (const size_t at = path.find('@'); at != path.npos) {
        called = path.substr(at + 1);
        path = path.substr(0, at);
    }
    // "." is the root while a template is read, and the owner itself where there is no single
    // root, as in a scene.
    Object* object = !owner_ ? nullptr : path != "." ? owner_->findPath(path) : root_ ? nullptr : owner_;
    if (object && type == typeid(Object)) return object;
    // If the nearby object lacks the wanted component, the search goes on from the roots instead
    // of failing.
    if (Component* component = object ? componentFor(*object, type, called) : nullptr) return component;
    object = nullptr;
    if (root_) {
        object = path == "." ? root_ : root_->findPath(path);
        // Only a bare name is searched for at any depth; one with a slash has to match as a path.
        if (!object && path.find('/') == path.npos) object = root_->findDeep(path);
    }
    // Without a slash this is the whole length. "Canvas/Panel/Ok" picks the root "Canvas" and
    // follows "Panel/Ok" from there.
    size_t slash = std::min(path.find('/'), path.size());
    for (Object* root : roots_)
        if (!object && root->name() == path.substr(0, slash))
            object = slash == path.size() ? root : root->findPath(path.substr(slash + 1));
    // A loop of its own, so that every root is compared by name before the search goes below any
    // of them.
    for (Object* root : roots_)
        if (!object && slash == path.size()) object = root->findDeep(path);
    if (object && type == typeid(Object)) return object;
    if (Component* component = object ? componentFor(*object, type, called) : nullptr) return component;
    // The last resort gets the name as it was written, with its "@" part.
    return find_(named, type);
}

}
