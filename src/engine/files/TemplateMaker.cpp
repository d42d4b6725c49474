/*
 * Builds the tree of a template for a component class that has no written one. The class is put on
 * a sample object that tells its fields. A reference can become a child node, which is filled in
 * the same way, and the field then gets that node's path. The result is a tree of Node, whose
 * paths are fixed as soon as a node is added. After that measure() works out the heights from the
 * leaves up, and treeOf() turns the nodes into Values and places them by those heights, so the
 * three steps must run in this order.
 */
#include "engine/files/TemplateMaker.h"
#include "engine/Object.h"
#include "engine/RectTransform.h"
#include "engine/World.h"
#include <cctype>
#include <cstring>

namespace engine {

using base::Value;

namespace {

constexpr float Width = 640, Gap = 12, Indent = 16;
// A reference is followed while no more than this many classes are being filled. The root's class
// is the first of them, so up to five can lie in each other.
constexpr int Depth = 4; // of components in components

using Piece = TemplateMaker::Piece;

// One object of the template. Children are held by pointer, so a Node& and `column` stay good
// while others are added beside them.
struct Node {
    enum Lies {
        Below, // the one before it, as wide as its parent
        Over,  // its whole parent
        Alone, // with a size of its own
        There  // where the copied template has it
    };

    std::string name, path; // path: from the root, "" for itself
    Lies lies = Below;
    float height = 0;
    const Piece* piece = nullptr; // it is a copy of that template
    Node* column = nullptr;       // where the children go, when that isn't itself
    bool isActive = true;
    std::vector<std::pair<std::string, Value::Map>> components = {};
    std::vector<std::unique_ptr<Node>> children = {};

    Node& add(std::string child, Lies lies = Below) {
        auto isTaken = [&](const std::string& wanted) {
            return std::any_of(children.begin(), children.end(), [&](auto& c) { return c->name == wanted; });
        };
        // Equal names would share one path. A second "icon" becomes "icon2" and, where that is
        // taken too, "icon3".
        std::string unique = child;
        for (int i = 2; isTaken(unique); i++) unique = child + std::to_string(i);
        children.push_back(std::make_unique<Node>(Node{unique, path.empty() ? unique : path + "/" + unique, lies}));
        return *children.back();
    }
    // For a field's widget. What code makes copies of lies apart, where nobody sees it.
    Node& addFor(const std::string& field) {
        // Underscores at the end go, so "agreeBtn_" becomes "agreeBtn". In a numbered entry such
        // as "items_1" the underscore isn't at the end and stays.
        const std::string child = field.substr(0, field.find_last_not_of('_') + 1);
        // Without its first letter the word is found in "buttonPrefab" and in "prefab" alike.
        if (field.find("refab") == field.npos && field.find("emplate") == field.npos)
            return column ? column->add(child) : add(child, childrenLie);
        // The holder is known by being inactive, so a node gets one at most. It hangs on the node
        // itself and not in `column`, where it would scroll with the rest.
        auto apart = std::find_if(children.begin(), children.end(), [](auto& each) { return !each->isActive; });
        Node& templates = apart == children.end() ? add("Templates", Over) : **apart;
        templates.isActive = false;
        return templates.add(child, Alone);
    }
    // The returned map lies in a vector: fill it before the next component is added to the same
    // node.
    Value::Map& component(const std::string& name) { return components.emplace_back(name, Value::Map()).second; }
    bool has(const std::string& component) const {
        return std::any_of(components.begin(), components.end(), [&](auto& c) { return c.first == component; });
    }
    Lies childrenLie = Below;
};

// "agreeBtn_" → "agree btn": what stands on a widget that nobody has named.
std::string wordsOf(const std::string& field) {
    std::string words;
    for (char c : field) {
        if (c == '_') continue;
        // "HPBar" becomes "h p bar". The casts matter, since isupper() and tolower() aren't
        // defined for negative chars.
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

// A class counts as derived from itself, so a piece for a base class fits that class too.
bool isDerived(const ClassInfo& info, const std::string& base) {
    const auto bases = info.bases();
    return info.name == base ||
           std::any_of(bases.begin(), bases.end(), [&](auto* each) { return ClassInfo::nameOf(*each) == base; });
}

// What can be made in the place of a base class or an interface.
const ClassInfo* concrete(const std::type_info& type) {
    const ClassInfo* own = ClassInfo::find(type);
    if (own && own->make) return own;
    // Of several that fit, the first by name wins, so the choice doesn't depend on the order in
    // which all() lists them. Null where none fits.
    const ClassInfo* best = nullptr;
    for (const ClassInfo* info : ClassInfo::all())
        if (info->make && info->isA(typeid(Component)) && info->isA(type) && (!best || info->name < best->name))
            best = info;
    return best;
}

class Maker {
public:
    Maker(const TextForm::Theme& theme, const std::vector<Piece>& pieces) : theme_(theme), pieces_(pieces) {}

    void fill(Node& node, const ClassInfo& info);
    void addColumn(Node& root);
    // The first match in the order of the pieces wins, whatever the order of `uses`. Except for
    // widgets, a piece for a base class therefore hides a later one for a class derived from it.
    const Piece* pieceFor(const ClassInfo& info, std::initializer_list<Piece::Use> uses) const {
        for (const Piece& piece : pieces_)
            if (std::count(uses.begin(), uses.end(), piece.use) &&
                (piece.use == Piece::Widget ? info.name == piece.className : isDerived(info, piece.className)))
                return &piece;
        return nullptr;
    }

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
    const std::vector<Piece>& pieces_;
    // The classes being filled now, the root's first. fill() pushes and pops them, and
    // Collector::reference() looks here to know when to stop.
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
    // Has to run before the fields are collected: an animator that calls nothing may be listed
    // ahead of one that does, and must then leave the component's own object free.
    void look(Component& component) {
        Calls calls;
        component.fields(calls);
        ownCalls_ = calls.any;
    }

    void field(const char* name, void* value, const FieldType& type, const FieldNote& note) override {
        // What comes back as null isn't written, so the template says nothing about that field.
        if (Value made = make(name, value, type, note); !made.isNull()) values_.set(name, made);
    }
    // Code may wait for what a clip calls without having a field for the animator.
    void operation(const char* name, void*, Invoke, const FieldNote& note) override {
        // The path that animator() returns is dropped, as there is no field to hold it. A node
        // that has an animator already gets no second one here.
        const ClassInfo* info = note.states ? ClassInfo::find("Animator") : nullptr;
        if (info && !node_.has(info->name)) animator(name, *info, note);
    }

private:
    Value make(const std::string& name, void* value, const FieldType& type, const FieldNote& note) {
        if (type.kind == FieldKind::Reference) return reference(name, *type.type, note);
        if (type.kind == FieldKind::Record) {
            // References in a record make children of the same node, but their paths go into the
            // record's own map.
            Value::Map record;
            Collector inner(maker_, node_, owner_, record);
            type.fields(value, inner);
            return record.empty() ? Value() : Value(record);
        }
        // This leans on the order of FieldKind: a list whose elements are of a kind before
        // Reference is left alone.
        if (type.kind != FieldKind::List || type.element().kind < FieldKind::Reference) return {};
        // An empty list gets as many entries as its note asks for, and none where that number is
        // negative. Only the sample object is changed by this.
        if (type.count(value) == 0) type.resize(value, size_t(std::max(note.entries, 0)));
        std::vector<Value> list;
        bool isAny = false;
        for (size_t i = 0, n = type.count(value); i < n; i++) {
            // Entries count from 1: three of "tabs" look for "tabs1", "tabs2" and "tabs3".
            list.push_back(make(name + std::to_string(i + 1), type.at(value, i), type.element(), note));
            isAny |= !list.back().isNull();
            // A record with nothing to say still holds its place, so that those behind it keep
            // their index. Among references a null does the same.
            if (list.back().isNull() && type.element().kind == FieldKind::Record) list.back() = Value::map();
        }
        return isAny || type.element().kind == FieldKind::Record ? Value(list) : Value();
    }

    Value reference(const std::string& name, const std::type_info& type, const FieldNote& note) {
        if (note.entries == 0) return {}; // the code finds it itself
        for (const auto& [field, part] : node_.piece ? node_.piece->parts : decltype(Piece::parts)())
            if (field == name) return node_.path + "/" + part;
        // Such a child carries no component, and measure() makes it 8 high.
        if (type == typeid(Object) || type == typeid(Transform) || type == typeid(RectTransform))
            return node_.addFor(name).path;
        const ClassInfo* info = concrete(type);
        if (!info || !info->isA(typeid(Component))) return {};      // an asset: nobody can guess which
        for (const char* one : {"Camera", "Canvas", "EventSystem"}) // there is one of each already
            if (isA(*info, one)) return {};
        if (isA(*info, "Animator")) return animator(name, *info, note);
        // A class that refers to itself would otherwise be filled without end. The field stays
        // empty instead.
        if (std::count(maker_.stack_.begin(), maker_.stack_.end(), info) || maker_.stack_.size() > Depth) return {};
        // The node comes first, because the paths of what fill() puts below it begin with its own.
        Node& child = node_.addFor(name);
        maker_.fill(child, *info);
        return child.path;
    }

    // It moves what it hangs on, so the first one hangs on the component's own object.
    Value animator(const std::string& name, const ClassInfo& info, const FieldNote& note) {
        // Only components beside an animator hear what its clips call.
        const bool calls = note.states && strchr(note.states, '(');
        // Say the first of two animators has no call in its states and the second has one: the
        // first goes to a child and the second onto the component's own object. Where none of them
        // calls anything, the first one asked for gets that object.
        const bool isOwn = !node_.has(info.name) && (calls || !ownCalls_);
        Node& node = isOwn ? node_ : node_.addFor(name);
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

// The first three cases return before a sample is made, and a class that fits two of them is
// treated as the earlier one. What is left has its fields collected, which comes back here for the
// children.
void Maker::fill(Node& node, const ClassInfo& info) {
    std::string label = wordsOf(node.name);
    if (const Piece* piece = pieceFor(info, {Piece::Widget})) {
        node.piece = piece;
        node.height = piece->height;
        // Only the text is set on top of the copied template. For `There` place() writes nothing,
        // so the label stays where the template has it.
        if (isA(info, "Text"))
            node.component(info.name).set("text", label);
        else if (isA(info, "Button"))
            node.add("Label", Node::There).component(piece->labelClass).set("text", label);
        return;
    }
    if (isA(info, "Text")) {
        addText(node, label, "MiddleLeft");
        // addText() names the component "Text"; a class derived from it has to go in under its own
        // name.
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
    // There is no return here: the template is just the frame, and the fields of the class are
    // still to be filled.
    if (const Piece* piece = pieceFor(info, {Piece::List})) {
        node.piece = piece;
        node.height = piece->height;
    }
    bool isPressed = isA(info, "Selectable");
    if (isPressed) {
        Value::Map& look = node.component("Image");
        look.set("color", themed("button", Value::list({0.2, 0.4, 0.7, 1})));
        addText(node.add("Label", Node::Over), label, "MiddleCentre");
        node.height = 56;
        node.childrenLie = Node::Over;
    }

    // The class tells its fields on an object of its own, which goes again.
    stack_.push_back(&info);
    // Kept apart from the node's components, because an animator may add to those while the fields
    // are still being told, and that can move their maps.
    Value::Map values;
    Object* sample = Object::create("sample");
    // If the component can't be added, the node still names it, without fields.
    if (Component* component = sample->addComponent(info)) {
        Collector collector(*this, node, info, values);
        collector.look(*component);
        component->fields(collector);
    }
    destroyNow(sample);
    stack_.pop_back();
    node.component(info.name) = values;
}

// Between a screen and its widgets, so that the last of them can be reached.
void Maker::addColumn(Node& screen) {
    Node& view = screen.add("View", Node::Over);
    view.component("Image");
    view.component("Mask").set("showMaskGraphic", false);
    screen.column = &view.add("Column");
    Value::Map& scroll = view.component("ScrollRect");
    scroll.set("content", screen.column->path);
    scroll.set("horizontal", false);
}

// From the top down; a node is as high as what lies in it.
float measure(Node& node) {
    // Only children that lie Below take up room. Heights of 36 and 56 give (36 + 12) + (56 + 12) +
    // 12 = 128: a gap above, between and below them. A height set beforehand is the least that the
    // node gets.
    float inner = 0;
    for (auto& child : node.children) {
        const float height = measure(*child);
        if (child->lies == Node::Below) inner += height + Gap;
    }
    return node.height = std::max(node.height, inner > 0 ? inner + Gap : 8);
}

void place(Value::Map& fields, const Node& node, float top) {
    const float width = node.piece ? node.piece->width : 0;
    if (node.lies == Node::Alone) {
        fields.set("size", Value::list({width ? width : Width, node.height}));
    } else if (node.lies == Node::Over) {
        fields.set("margin", Value::list({0, 0, 0, 0}));
    } else if (node.lies == Node::Below) {
        // With a width the node stands in the middle of its parent. Without one it stretches, and
        // a width of -32 leaves 16 at either side. `top` counts downwards, hence the minus.
        fields.set("anchors", width ? Value::list({0.5, 1, 0.5, 1}) : Value::list({0, 1, 1, 1}));
        fields.set("pivot", Value::list({0.5, 1}));
        fields.set("position", Value::list({0, -top}));
        fields.set("size", Value::list({width ? width : -2 * Indent, node.height}));
    }
}

Value treeOf(const Node& node, float top = 0) {
    Value::Map fields;
    // A piece without a path still gives its height and width, but there is nothing to copy.
    if (node.piece && !node.piece->path.empty()) fields.set("template", node.piece->path);
    if (!node.isActive) fields.set("active", false);
    place(fields, node, top);
    std::vector<Value> components, children;
    for (const auto& [name, values] : node.components)
        components.push_back(values.empty() ? Value::map({{"name", name}})
                                            : Value::map({{"name", name}, {"fields", values}}));
    // This sum must go as in measure(): the first child starts at 12, and below one of 36 the next
    // starts at 12 + 36 + 12 = 60.
    float at = Gap;
    for (const auto& child : node.children) {
        children.push_back(treeOf(*child, at));
        if (child->lies == Node::Below) at += child->height + Gap;
    }
    Value::Map tree{{"name", node.name}};
    if (!fields.empty()) tree.set("fields", fields);
    if (!components.empty()) tree.set("components", components);
    if (!children.empty()) tree.set("children", children);
    return tree;
}

}

Value TemplateMaker::make(const std::string& name, const std::string& className) const {
    const ClassInfo* info = ClassInfo::find(className);
    if (!info || !info->make) throw std::runtime_error("there is no component \"" + className + "\"");
    // Lives until the end of the call, so that the sample objects are made and destroyed while it
    // is there.
    World::MakingTemplates making;
    Maker maker(theme_, pieces_);
    Node root{name, "", Node::Alone};
    if (const Piece* screen = maker.pieceFor(*info, {Piece::Screen, Piece::Layer})) {
        root.piece = screen;
        // A copied template has a place of its own; without a path the root takes its whole
        // parent.
        root.lies = screen->path.empty() ? Node::Over : Node::There;
        root.childrenLie = Node::Over;
        if (screen->use == Piece::Screen) maker.addColumn(root);
    } else if (!isA(*info, "Graphic") && !isA(*info, "Selectable")) {
        // Graphics and selectables don't come here, since fill() gives them something to show: a
        // selectable already gets its Image there.
        Value::Map& panel = root.component("Image");
        panel.set("color", maker.themed("panel", Value::list({0, 0, 0, 0.8})));
    }
    maker.fill(root, *info);
    measure(root);
    return treeOf(root);
}

}
