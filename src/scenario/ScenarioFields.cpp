// Scripts may write any field of any component, by its place in the scenes and its name.
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "engine/Object.h"
#include "scenario/ScriptFunctions.h"

namespace Scenario {

using base::Value;
using engine::Component, engine::Object;

// "a/b" from the top, "*/a/b" anywhere below something.
static bool isAt(const Object& object, const std::vector<std::string>& path) {
    // The path is compared from its end upwards, so most objects drop out on their own name.
    if (object.name() != path.back()) return false;
    // How many names of the path are still to be found above the object.
    size_t matched = path.size() - 1;
    for (const Object* above = object.parent(); above; above = above->parent()) {
        if (matched == 1 && path.front() == "*") return true;
        // All names are used up but something still lies above, so "a/b" does not match x/a/b.
        if (matched == 0 || above->name() != path[matched - 1]) return false;
        --matched;
    }
    return matched == 0;
}

static Component* getMachComponent(const std::string& scenePath, const std::string& typeName) {
    const auto path = base::split(scenePath, "/");
    const auto* type = engine::ClassInfo::find(typeName);
    if (!type || type->name != typeName) return nullptr; // its full name counts
    // Only components of exactly this class count, not of one derived from it. If several lie at
    // the same path, the first one found is taken.
    for (Component* each : Object::findComponents(*type->type))
        if (&each->classInfo() == type && isAt(*each->object(), path)) return each;
    return nullptr;
}

// A path leads on through references. What lies in a value is found, but only a copy of that would be written.
static bool setField(Component* component, const std::string& path, const Value& value) {
    // With "target.size" the first name must be a reference to another component, and size is then
    // written there.
    const auto names = base::split(path, ".");
    // Ends when a reference leads to nothing or to something that is no component. The index stays
    // in range, because the last name returns from inside.
    for (size_t i = 0; component; ++i) {
        const auto field = engine::findField(*component, names[i]);
        if (i + 1 == names.size()) {
            if (!engine::writeField(field, value)) return false;
            component->animationApplied(); // it shows
            return true;
        }
        if (!field.value) return false;
        // Counts as found though nothing is written, so setRawField gives no warning.
        if (field.type->kind != engine::FieldKind::Reference) return true;
        component = dynamic_cast<Component*>(field.type->target(field.value));
    }
    return false;
}

static void setRawField(const ScrArg& path, const ScrArg& type, const ScrArg& field, const Value& value) {
    // A missing string is read as an empty one, which then fails in the lookups below and is
    // reported there.
    const auto text = [](const ScrArg& arg) { return arg.Str().value_or(""); };
    Component* component = getMachComponent(text(path), text(type));
    if (!component) return Diagnostics::Error::warn("invalid comp Path:" + text(type));
    if (!setField(component, text(field), value)) Diagnostics::Error::warn("invalid field name:" + text(field));
}

void ScriptFunctions::bindFields(Binder& binder) {
    // These setters differ only in how they read their last argument, so one table of name and
    // reader binds them all.
    const std::pair<const char*, Value (*)(const ScrArg& arg)> kinds[] = {
        {"setRawFieldInt", [](const ScrArg& arg) { return Value(arg.I32()); }},
        {"setRawFieldUInt", [](const ScrArg& arg) { return Value(arg.UI32()); }},
        {"setRawFieldLong", [](const ScrArg& arg) { return Value(arg.I64()); }},
        {"setRawFieldFloat", [](const ScrArg& arg) { return Value(arg.F()); }},
        {"setRawFieldDouble", [](const ScrArg& arg) { return Value(arg.Dbl()); }},
        {"setRawFieldStr", [](const ScrArg& arg) { return Value(text(arg)); }},
        {"setRawFieldBool", [](const ScrArg& arg) { return Value(arg.Bool()); }},
        {"setRawFieldObj", [](const ScrArg& arg) { return arg.Obj(); }},
    };
    for (const auto& [name, read] : kinds)
        binder.bindSA(name, [read](const ScrArg& path, const ScrArg& type, const ScrArg& field, const ScrArg& value) {
            setRawField(path, type, field, read(value));
        });
    binder.bindSA("setRawFieldVector2",
                  [](const ScrArg& path, const ScrArg& type, const ScrArg& field, const ScrArg& x, const ScrArg& y) {
                      // The numbers travel as one list, in the order of the arguments; writeField
                      // has to fit it to the field.
                      setRawField(path, type, field, Value::list({x.F(), y.F()}));
                  });
    binder.bindSA("setRawFieldVector3",
                  [](const ScrArg& path, const ScrArg& type, const ScrArg& field, const ScrArg& x, const ScrArg& y,
                     const ScrArg& z) { setRawField(path, type, field, Value::list({x.F(), y.F(), z.F()})); });
    // Three names for one and the same call: the field's own type, not the verb, tells what the
    // four numbers are.
    for (const char* name : {"setRawFieldVector4", "setRawFieldQuaternion", "setRawFieldColor"})
        binder.bindSA(name, [](const ScrArg& path, const ScrArg& type, const ScrArg& field, const ScrArg& x,
                               const ScrArg& y, const ScrArg& z, const ScrArg& w) {
            setRawField(path, type, field, Value::list({x.F(), y.F(), z.F(), w.F()}));
        });
}

}
