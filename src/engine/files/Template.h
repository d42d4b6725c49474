#pragma once
#include "engine/Object.h"
#include "engine/files/DataAsset.h"
#include <functional>

namespace base {
class Value;
}

namespace engine {

// Makes objects from the trees that TextForm reads and the packer stores. Object templates are such objects, and so is
// what a scene holds.
//
// Beside its components an object has these fields:
//     active = false   layer = UIForeground
//     template = pieces/Button    (begins as a copy of that template. A line below it that names one of the copy's
//     objects means that one, and says what is different there)
//     position = (x, y, z)   rotation = (x, y, z)   scale = 2 or (x, y, z)
// and, where it or its parent is a rectangle, `position`, `size`, `margin`, `anchor`, `anchors` and `pivot`:
// docs/widgets.md tells what each of them does.
// The outermost rectangle is on the layer UI unless it is told another, and what lies below has the layer of its
// parent.
//
// A reference is a path from the component's own object or from the root ("Panel/Begin"; "." for a template's root, in
// a scene for the own object), the name of an object somewhere below that, or the path of an asset. An animator's
// controller can be written in its place, as components write it:
//     @Animator  controller = {line = "Visible?: Hidden; on: FadeIn > Idle*", group = true}
class TemplateReader {
public:
    // An asset that a reference of this class can hold, by its path or as a map that describes it; null where there is
    // none.
    using FindAsset = std::function<Target*(const base::Value& asset, const std::type_info& type)>;
    // What doesn't fit is told with its place, "Window/Panel UI.Image color", and left out.
    using Fault = std::function<void(const std::string& place, const std::string& what)>;
    TemplateReader(FindAsset find, Fault fault) : find_(std::move(find)), fault_(std::move(fault)) {}

    // Below `parent`, or as a root. Runs `loaded`; other hooks run when and if the world wants them.
    Object* read(const base::Value& tree, Transform* parent = nullptr);
    // The children become roots, and references begin with a root's name.
    std::vector<Object*> readScene(const base::Value& tree);
    // A data asset: "@Class" at the left, with its fields. Null where there is no such class.
    DataAsset* readData(const base::Value& tree, const std::string& name);

private:
    struct Pending {
        Component* component;
        const base::Value* fields;
    };

    void finish();
    Object* build(const base::Value& tree, Transform* parent, Object* known = nullptr);
    void buildChildren(const base::Value& tree, Object& object, bool isCopy);
    Object* copyOf(const base::Value& path, const std::string& name, Transform* parent);
    void place(Object& object, const base::Value& fields);
    void fill(const Pending& pending);
    void fill(void (*list)(void*, Fields&), void* owner, const base::Value& values, const std::string& place);
    void write(const FieldPath& field, const base::Value& value, const std::string& place);
    bool isAmbiguous(std::string_view name) const;
    Target* target(const base::Value& named, const std::type_info& type) const;

    FindAsset find_;
    Fault fault_;
    Object* root_ = nullptr;          // of a template
    std::vector<Object*> roots_ = {}; // of a scene
    std::vector<Pending> pending_;
    Object* owner_ = nullptr; // whose component is being filled
};

}
