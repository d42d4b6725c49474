#include "engine/TemplateMaker.h"
#include "engine/Object.h"
#include "engine/RectTransform.h"
#include "engine/World.h"
#include <cctype>
#include <cstring>

namespace engine {

using base::Value;

namespace {

constexpr float Width = 640, Edge = 24, Gap = 8, Indent = 16;
constexpr int Depth = 4; // of components in components

struct Node {
    std::string name, path; // path: from the root, "" for itself
    float height = 0;
    std::vector<std::pair<std::string, Value::Map>> components = {};
    std::vector<std::unique_ptr<Node>> children = {};
    bool isLeaf = false; // a widget whose children lie over it

    Node& add(std::string child) {
        auto isTaken = [&](const std::string& wanted) {
            return std::any_of(children.begin(), children.end(), [&](auto& c) { return c->name == wanted; });
        };
        std::string unique = child;
        for (int i = 2; isTaken(unique); i++) unique = child + std::to_string(i);
        children.push_back(std::make_unique<Node>(Node{unique, path.empty() ? unique : path + "/" + unique}));
        return *children.back();
    }
    Value::Map& component(const std::string& name) { return components.emplace_back(name, Value::Map()).second; }
    bool has(const std::string& component) const {
        return std::any_of(components.begin(), components.end(), [&](auto& c) { return c.first == component; });
    }
};

// "agreeBtn_" → "agree btn": what stands on a widget that nobody has named.
std::string wordsOf(const std::string& field) {
    std::string words;
    for (char c : field) {
        if (c == '_') continue;
        if (isupper(static_cast<unsigned char>(c)) && !words.empty() && words.back() != ' ') words += ' ';
        words += char(tolower(static_cast<unsigned char>(c)));
    }
    return words;
}

// The engine's own widgets are known by name: their code needn't be there for one that isn't used.
bool isA(const ClassInfo& info, const char* name) {
    const ClassInfo* other = ClassInfo::find(name);
    return other && info.isA(*other->type);
}

// What can be made in the place of a base class or an interface.
const ClassInfo* concrete(const std::type_info& type) {
    const ClassInfo* own = ClassInfo::find(type);
    if (own && own->make) return own;
    const ClassInfo* best = nullptr;
    for (const ClassInfo* info : ClassInfo::all())
        if (info->make && info->isA(typeid(Component)) && info->isA(type) && (!best || info->name < best->name))
            best = info;
    return best;
}

class Maker {
public:
    explicit Maker(const TextForm::Theme& theme) : theme_(theme) {}

    void fill(Node& node, const ClassInfo& info);

    Value themed(const char* name, Value otherwise) const {
        const Value* value = theme_.find(name);
        return value ? *value : otherwise;
    }
    void addText(Node& node, const std::string& text, const char* alignment) {
        Value::Map& fields = node.component("Text");
        fields.set("text", text);
        fields.set("fontSize", themed("small", 22));
        fields.set("color", themed("text", Value::list({1, 1, 1, 1})));
        fields.set("alignment", alignment);
        fields.set("raycastTarget", false);
    }

private:
    friend class Collector;
    const TextForm::Theme& theme_;
    std::vector<const ClassInfo*> stack_;
};

// Asks a component for its fields, and gives each what it refers to.
class Collector final : public Fields {
public:
    Collector(Maker& maker, Node& node, const ClassInfo& owner, Value::Map& values)
        : maker_(maker), node_(node), owner_(owner), values_(values) {}

    // First of all: whether an animator has to stand on the component's own object.
    struct Calls final : Fields {
        bool any = false;
        void field(const char*, void*, const FieldType&, const FieldNote& note) override {
            any |= note.states && strchr(note.states, '(');
        }
    };
    void look(Component& component) {
        Calls calls;
        component.fields(calls);
        ownCalls_ = calls.any;
    }

    void field(const char* name, void* value, const FieldType& type, const FieldNote& note) override {
        if (Value made = make(name, value, type, note); !made.isNull()) values_.set(name, made);
    }
    // Code may wait for what a clip calls without having a field for the animator.
    void operation(const char* name, void*, Invoke, const FieldNote& note) override {
        const ClassInfo* info = note.states ? ClassInfo::find("Animator") : nullptr;
        if (info && !node_.has(info->name)) animator(name, *info, note);
    }

private:
    Value make(const std::string& name, void* value, const FieldType& type, const FieldNote& note) {
        if (type.kind == FieldKind::Reference) return reference(name, *type.type, note);
        if (type.kind == FieldKind::Record) {
            Value::Map record;
            Collector inner(maker_, node_, owner_, record);
            type.fields(value, inner);
            return record.empty() ? Value() : Value(record);
        }
        if (type.kind != FieldKind::List || type.element().kind < FieldKind::Reference) return {};
        if (type.count(value) == 0) type.resize(value, size_t(std::max(note.entries, 0)));
        std::vector<Value> list;
        bool isAny = false;
        for (size_t i = 0, n = type.count(value); i < n; i++) {
            list.push_back(make(name + std::to_string(i + 1), type.at(value, i), type.element(), note));
            isAny |= !list.back().isNull();
            if (list.back().isNull() && type.element().kind == FieldKind::Record) list.back() = Value::map();
        }
        return isAny || type.element().kind == FieldKind::Record ? Value(list) : Value();
    }

    Value reference(const std::string& name, const std::type_info& type, const FieldNote& note) {
        std::string childName = name.substr(0, name.find_last_not_of('_') + 1);
        if (type == typeid(Object) || type == typeid(Transform) || type == typeid(RectTransform))
            return node_.add(childName).path;
        const ClassInfo* info = concrete(type);
        if (!info || !info->isA(typeid(Component))) return {};      // an asset: nobody can guess which
        for (const char* one : {"Camera", "Canvas", "EventSystem"}) // there is one of each already
            if (isA(*info, one)) return {};
        if (isA(*info, "Animator")) return animator(childName, *info, note);
        if (std::count(maker_.stack_.begin(), maker_.stack_.end(), info) || maker_.stack_.size() > Depth) return {};
        Node& child = node_.add(childName);
        maker_.fill(child, *info);
        return child.path;
    }

    // It moves what it hangs on, so the first one hangs on the component's own object.
    Value animator(const std::string& name, const ClassInfo& info, const FieldNote& note) {
        // Only components beside an animator hear what its clips call.
        const bool calls = note.states && strchr(note.states, '(');
        const bool isOwn = !node_.has(info.name) && (calls || !ownCalls_);
        Node& node = isOwn ? node_ : node_.add(name);
        node.component("CanvasGroup");
        Value::Map& fields = node.component(info.name);
        const char* states = note.states ? note.states : "Main";
        fields.set("controller", Value::map({{"line", states}, {"component", owner_.name}, {"group", true}}));
        fields.set("unscaledTime", true); // windows open in a paused game too
        return node.path.empty() ? "." : node.path;
    }

    Maker& maker_;
    Node& node_;
    const ClassInfo& owner_;
    Value::Map& values_;
    bool ownCalls_ = false;
};

void Maker::fill(Node& node, const ClassInfo& info) {
    std::string label = wordsOf(node.name);
    if (isA(info, "Text")) {
        addText(node, label, "MiddleLeft");
        node.components.back().first = info.name;
        node.height = 36;
        return;
    }
    if (isA(info, "Graphic")) {
        Value::Map& fields = node.component(info.name);
        fields.set("color", themed("panelEdge", Value::list({1, 1, 1, 0.25})));
        fields.set("raycastTarget", false);
        node.height = 48;
        return;
    }
    bool isPressed = isA(info, "Selectable");
    if (isPressed) {
        Value::Map& look = node.component("Image");
        look.set("color", themed("button", Value::list({0.2, 0.4, 0.7, 1})));
        addText(node.add("Label"), label, "MiddleCentre");
        node.height = 56;
        node.isLeaf = true;
    }

    // The class tells its fields on an object of its own, which goes again.
    stack_.push_back(&info);
    Value::Map values;
    Object* sample = Object::create("sample");
    if (Component* component = sample->addComponent(info)) {
        Collector collector(*this, node, info, values);
        collector.look(*component);
        component->fields(collector);
    }
    destroyNow(sample);
    stack_.pop_back();
    node.component(info.name) = values;
}

// From the top down; a node is as high as what lies in it.
float measure(Node& node) {
    float inner = 0;
    if (!node.isLeaf)
        for (auto& child : node.children) inner += measure(*child) + Gap;
    return node.height = std::max(node.height, inner > 0 ? inner + Gap : 8);
}

Value treeOf(const Node& node, float top, bool isRoot, bool isOver) {
    Value::Map fields;
    if (isOver) {
        fields.set("margin", Value::list({0, 0, 0, 0}));
    } else if (isRoot) {
        fields.set("size", Value::list({Width, node.height + 2 * Edge}));
    } else {
        fields.set("anchors", Value::list({0, 1, 1, 1}));
        fields.set("pivot", Value::list({0.5, 1}));
        fields.set("position", Value::list({0, -top}));
        fields.set("size", Value::list({-2 * Indent, node.height}));
    }
    std::vector<Value> components, children;
    for (const auto& [name, values] : node.components)
        components.push_back(values.empty() ? Value::map({{"name", name}})
                                            : Value::map({{"name", name}, {"fields", values}}));
    float at = isRoot ? Edge : Gap;
    for (const auto& child : node.children) {
        children.push_back(treeOf(*child, at, false, node.isLeaf));
        at += child->height + Gap;
    }
    Value::Map tree{{"name", node.name}, {"fields", fields}};
    if (!components.empty()) tree.set("components", components);
    if (!children.empty()) tree.set("children", children);
    return tree;
}

}

Value TemplateMaker::make(const std::string& name, const std::string& className) const {
    const ClassInfo* info = ClassInfo::find(className);
    if (!info || !info->make) throw std::runtime_error("there is no component \"" + className + "\"");
    World::MakingTemplates making;
    Maker maker(theme_);
    Node root{name, ""};
    if (!isA(*info, "Graphic") && !isA(*info, "Selectable")) {
        Value::Map& panel = root.component("Image");
        panel.set("color", maker.themed("panel", Value::list({0, 0, 0, 0.8})));
    }
    maker.fill(root, *info);
    measure(root);
    return treeOf(root, 0, true, false);
}

}
