/*
 * Opens bundles, makes the assets in them on demand and decides when these go. Each `AssetKind`
 * registers itself; a load finds the entry, lets its kind read the bytes into a `Finish`, and runs
 * that on the main thread, where `keep` stores the result in the entry for later requests. While
 * it runs, `loading` tells `findAsset` where names are looked up first. Closing a bundle destroys
 * its assets or moves them to `orphans`, from where they go once reference counts show that nobody
 * uses them. `Resources` is the same for the one packaged bundle, which also supplies the scenes.
 */
#include "engine/files/Bundle.h"
#include "base/Log.h"
#include "base/MsgPack.h"
#include "base/Text.h"
#include "engine/Asset.h"
#include "engine/Object.h"
#include "engine/Report.h"
#include "engine/Stream.h"
#include "engine/World.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/ControllerLine.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/files/BundleFile.h"
#include "engine/files/Template.h"
#include <set>

namespace engine {

using base::Value;

namespace {

// A static inside the function, because kinds in other .cpp files register while globals are still
// being built, in no fixed order between files. The list exists by the first call.
std::vector<const AssetKind*>& kinds() {
    static std::vector<const AssetKind*> all;
    return all;
}

// Only a dot in the last part counts: "ui/a.b.png" becomes "ui/a.b", while "v1.2/title" stays
// whole.
std::string_view withoutExtension(std::string_view path) {
    size_t dot = path.rfind('.');
    return dot == path.npos || path.find('/', dot) != path.npos ? path : path.substr(0, dot);
}

bool fits(const std::type_info& made, const std::type_info& asked) {
    if (asked == typeid(Target) || made == asked) return true;
    if (asked == typeid(Texture)) return made == typeid(Texture2D); // textures are no classes that templates know
    const ClassInfo* info = ClassInfo::find(made);
    return info && info->isA(asked);
}

// Tells whether an entry of this kind may answer for the type. For a component class and
// "template" it asks again with `Object` and finds the template kind; whether the root really has
// that component is seen by `as` only after it is made.
const AssetKind* kindFor(std::string_view name, const std::type_info& type) {
    for (const AssetKind* kind : kinds())
        if (kind->name == name && fits(*kind->type, type)) return kind;
    // What a template has on its root and what class a data asset is shows when it is made.
    const ClassInfo* info = ClassInfo::find(type);
    // `Object` and `DataAsset` are what the calls below ask for, so stopping at them ends the
    // recursion.
    if (!info || type == typeid(Object) || type == typeid(DataAsset)) return nullptr;
    if (name == "template") return kindFor(name, typeid(Object));
    return name == "data" && info->isA(typeid(DataAsset)) ? kindFor(name, typeid(DataAsset)) : nullptr;
}

std::vector<Ref<Bundle>> openBundles;
// Made assets whose bundles are closed.
std::vector<Ref<Target>> orphans;
Ref<Bundle> packaged;
Ref<Bundle> loading; // whose asset is being made: what that names is looked for there first

// A template also answers as a component of its root.
Target* as(Target* made, const std::type_info& type) {
    if (fits(typeid(*made), type)) return made;
    auto* object = dynamic_cast<Object*>(made);
    return object ? object->get(type) : nullptr;
}

// How many references come from the template itself.
struct OwnReferences final : Fields {
    const std::set<const Anchor*>& branch;
    int count = 0;
    explicit OwnReferences(const std::set<const Anchor*>& branch) : branch(branch) {}

    // Lists and records are walked down to the references in them, so a reference in a list of
    // records counts too.
    void field(const char*, void* value, const FieldType& type, const FieldNote&) override { look(value, type); }
    void look(void* value, const FieldType& type) {
        if (type.kind == FieldKind::Reference) {
            Target* target = type.target(value);
            count += target && branch.contains(target->anchor());
        } else if (type.kind == FieldKind::List) {
            for (size_t i = 0, n = type.count(value); i < n; i++) look(type.at(value, i), type.element());
        } else if (type.kind == FieldKind::Record) {
            type.fields(value, *this);
        }
    }
};

// By anybody but the one reference that keeps it.
bool isUsed(const Target* asset) {
    // Callers must hold no `Ref` of their own, since it would count as a user.
    auto* object = dynamic_cast<const Object*>(asset);
    if (!object) return asset->anchor()->refs > 1;
    std::set<const Anchor*> branch;
    std::vector<Component*> components;
    object->visit(true, [&](Object& o) {
        branch.insert(o.anchor());
        for (Component* c : o.components()) {
            branch.insert(c->anchor());
            components.push_back(c);
        }
        return false;
    });
    OwnReferences own(branch);
    for (Component* c : components) c->fields(own);
    int references = 0;
    // Say a root is kept by its list and one of its components refers to a child: 2 references, 1
    // of them its own, and 2 > 1 + 1 is false, so it is unused. One more from outside makes it 3
    // and used. A reference that a component doesn't show in `fields` counts as foreign and keeps
    // the template alive.
    for (const Anchor* anchor : branch) references += anchor->refs;
    return references > own.count + 1;
}

}

Value AssetBytes::tree() const { return MsgPack::JsonTablePacker::UnpackHashtable({bytes.begin(), bytes.end()}); }

AssetKind::AssetKind(std::string name, const std::type_info& type, Read read)
    : name(std::move(name)), type(&type), read(std::move(read)) {
    // Kept by address, so a kind must stay where it is for as long as anything is loaded.
    kinds().push_back(this);
}

// Also what callers can only drop their claim to.
static void free(Target* made) {
    if (auto* asset = dynamic_cast<Asset*>(made)) asset->setShared(false);
    destroyNow(made);
}

// There can be several, as kinds of the same name may make different types from one file.
struct Bundle::Entry {
    AssetBytes from;
    std::string kind;
    std::vector<Ref<Target>> made = {}; // what it was asked for as
};

// `name_` is declared before `file_` and so is set first, while `file` still holds something.
// Swapping the two members would read the name from a pointer already moved away.
Bundle::Bundle(std::shared_ptr<const BundleFile> file) : name_(file->name()), file_(std::move(file)) {
    for (const BundleFile::Entry& entry : file_->entries()) {
        std::string_view name = withoutExtension(entry.path);
        // Without a slash `rfind` gives `npos`, and adding 1 wraps to 0, so the whole name is
        // taken.
        entries_.push_back(
            {{entry.path, std::string(name.substr(name.rfind('/') + 1)), entry.bytes, entry.settings}, entry.kind});
    }
}

Bundle::~Bundle() = default;

Ref<Bundle> Bundle::opened(std::shared_ptr<const BundleFile> file) {
    if (!file) return {};
    Ref<Bundle> bundle = new Bundle(std::move(file));
    openBundles.push_back(bundle);
    return bundle;
}

Ref<Bundle> Bundle::open(const std::string& file, uint32_t crc, size_t offset) {
    return opened(BundleFile::open(file, crc, offset));
}

Ref<Bundle> Bundle::open(base::Bytes bytes) { return opened(BundleFile::open(std::move(bytes))); }

RequestPtr<Ref<Bundle>> Bundle::openAsync(const std::string& file, uint32_t crc, size_t offset) {
    auto request = std::make_shared<Request<Ref<Bundle>>>();
    // `mutable` lets the request really be moved into the inner call; a const capture would be
    // copied, and the copy left here could die on the pool's thread.
    Dispatcher::postToPool([=]() mutable { // the check reads the whole file
        auto content = BundleFile::open(file, crc, offset);
        // What a request holds dies on the main thread, so it is handed on here and below.
        Dispatcher::postToMain([content, request = std::move(request)] { request->finish(opened(content)); });
    });
    return request;
}

const std::vector<Ref<Bundle>>& Bundle::all() { return openBundles; }

std::vector<std::string> Bundle::paths() const {
    std::vector<std::string> paths;
    for (const Entry& entry : entries_) paths.push_back(entry.from.path);
    return paths;
}

// A whole path wins over one that matches without its extension. Entries that can't give the type
// are passed over, so "ui/title" finds a picture or a text of that name depending on what is asked
// for. The pointer stays good as long as the bundle, as entries are added only in the constructor.
Bundle::Entry* Bundle::find(std::string_view path, const std::type_info& type) {
    std::string wanted = base::toLower(path);
    for (bool isWhole : {true, false})
        for (Entry& entry : entries_)
            if ((isWhole ? std::string_view(entry.from.path) : withoutExtension(entry.from.path)) == wanted &&
                kindFor(entry.kind, type))
                return &entry;
    return nullptr;
}

Ref<Target> Bundle::known(const Entry& entry, const std::type_info& type) {
    // An asset that was destroyed elsewhere leaves an empty reference here; it is skipped and the
    // asset is made again.
    for (const Ref<Target>& made : entry.made)
        if (Target* target = made ? as(made, type) : nullptr) return target;
    return {};
}

Ref<Target> Bundle::keep(Entry& entry, const std::type_info& type, const AssetKind::Finish& finish) {
    if (Ref<Target> made = known(entry, type)) return made; // two requests at once
    Ref<Target> made;
    // Making an asset may load others, from other bundles too, so the former value is put back
    // rather than null. This relies on `guarded` returning when `finish` throws.
    Ref<Bundle> before = std::exchange(loading, Ref<Bundle>(this));
    guarded(name_ + ": " + entry.from.path, [&] { made = finish(); });
    loading = before;
    if (!made) return {};
    if (auto* asset = dynamic_cast<Asset*>(made.get())) asset->setShared(true);
    entry.made.push_back(made);
    return as(made, type);
}

Ref<Target> Bundle::load(std::string_view path, const std::type_info& type) {
    Entry* entry = find(path, type);
    if (!entry) return {};
    if (Ref<Target> made = known(*entry, type)) return made;
    AssetKind::Finish finish;
    // `find` returned the entry only because `kindFor` has a kind for it, so that is not null
    // here.
    guarded(name_ + ": " + entry->from.path, [&] { finish = kindFor(entry->kind, type)->read(entry->from); });
    return finish ? keep(*entry, type, finish) : nullptr;
}

std::vector<Ref<Target>> Bundle::loadAll(const std::type_info& type) {
    std::vector<Ref<Target>> all;
    // Entries of other types, of unknown kinds or that can't be read give null and are left out.
    for (const std::string& path : paths())
        if (Ref<Target> asset = load(path, type)) all.push_back(asset);
    return all;
}

RequestPtr<Ref<Target>> Bundle::loadAsync(std::string path, const std::type_info& type) {
    auto request = std::make_shared<Request<Ref<Target>>>();
    Entry* entry = find(path, type);
    Ref<Target> made = entry ? known(*entry, type) : Ref<Target>();
    if (!entry || made) {
        // Even a result that is known at once comes through the main thread's queue, so callers
        // see the same order of events either way.
        Dispatcher::postToMain([=] { request->finish(made); });
        return request;
    }
    // The file stays mapped as long as somebody reads in it.
    Dispatcher::postToPool([=, &type, file = file_, from = entry->from, kind = kindFor(entry->kind, type),
                            bundle = std::make_shared<Ref<Bundle>>(this)]() mutable {
        // Only `read` runs on the pool. The `Finish` and the reference to the bundle sit behind
        // shared pointers that are moved on, so that their contents are neither copied nor
        // destroyed on this thread.
        auto finish = std::make_shared<AssetKind::Finish>();
        guarded(file->name() + ": " + from.path, [&] { *finish = kind->read(from); });
        Dispatcher::postToMain(
            [&type, path, request = std::move(request), finish = std::move(finish), bundle = std::move(bundle)] {
                Bundle* owner = *bundle;
                // Searched anew, because the bundle may have been closed meanwhile: its reference
                // is then empty, the old entry pointer would dangle, and the request ends with
                // null.
                Entry* entry = owner && *finish ? owner->find(path, type) : nullptr;
                request->finish(entry ? owner->keep(*entry, type, *finish) : nullptr);
            });
    });
    return request;
}

void Bundle::close(bool destroyAssets) {
    // Off the list first, so that `findAsset` no longer comes across a bundle whose assets are
    // going.
    std::erase_if(openBundles, [&](const Ref<Bundle>& bundle) { return bundle == this; });
    for (Entry& entry : entries_)
        for (Ref<Target>& made : std::exchange(entry.made, {}))
            if (destroyAssets)
                ::engine::free(made);
            else if (made)
                orphans.push_back(std::move(made));
    // Must be last, as no member may be touched after it.
    destroyNow(this);
}

void Bundle::unload(Ref<Target> asset) {
    Target* target = asset;
    const auto freeFrom = [&](std::vector<Ref<Target>>& assets) {
        const auto place =
            std::find_if(assets.begin(), assets.end(), [&](const auto& made) { return made.get() == target; });
        if (!target || place == assets.end()) return false;
        // Lets go of the caller's reference before counting, so that only the one in the list is
        // left to allow for. That one keeps `target` valid.
        asset = nullptr;
        // Found but still used: it stays in its list, and true ends the search.
        if (isUsed(target)) return true;
        ::engine::free(target);
        assets.erase(place);
        return true;
    };
    if (freeFrom(orphans)) return;
    for (const Ref<Bundle>& bundle : openBundles)
        for (Entry& entry : bundle->entries_)
            if (freeFrom(entry.made)) return;
}

RequestPtr<bool> Bundle::unloadUnused() {
    auto free = [](std::vector<Ref<Target>>& assets) {
        bool any = false;
        for (Ref<Target>& asset : assets)
            if (asset && !isUsed(asset)) {
                ::engine::free(asset);
                any = true;
            }
        // References to what was just freed read as null, which is how they are found here.
        std::erase_if(assets, [](const Ref<Target>& asset) { return !asset; });
        return any;
    };
    // What is freed may have been the last to use another.
    for (bool any = true; any;) {
        // If a template is the last to use a material in `orphans`, the first round frees the
        // template, the second the material, and a third finds nothing and ends the loop. Assets
        // that refer to each other keep each other alive.
        any = free(orphans);
        for (const Ref<Bundle>& bundle : openBundles)
            for (Entry& entry : bundle->entries_) any |= free(entry.made);
    }
    auto request = std::make_shared<Request<bool>>();
    Dispatcher::postToMain([request] { request->finish(true); });
    return request;
}

// Runs over copies, since `close` takes each bundle off the list being walked. The packaged bundle
// is in that list as well, so only its reference remains to be dropped.
static const World::AtEnd closeAll{[] {
    for (const Ref<Bundle>& bundle : std::vector(openBundles)) bundle->close(true);
    for (const Ref<Target>& asset : std::exchange(orphans, {})) free(asset);
    packaged = nullptr;
}};

Ref<Bundle> Resources::bundle() { return packaged; }

Ref<Target> Resources::load(std::string_view path, const std::type_info& type) {
    return packaged ? packaged->load(path, type) : nullptr;
}

RequestPtr<Ref<Target>> Resources::loadAsync(std::string path, const std::type_info& type) {
    return packaged->loadAsync(std::move(path), type);
}

// --- What templates and scenes name

namespace {

// Without a "line" there is no controller; the other two keep their defaults when absent. Each
// call makes a new one, even for equal maps.
Target* controllerFrom(const Value& map) {
    const Value *line = map.find("line"), *component = map.find("component"), *group = map.find("group");
    if (!line) return nullptr;
    ControllerLineOptions options;
    if (component) options.component = component->asText();
    if (group) options.canvasGroup = group->asBool();
    auto data = std::make_shared<const ControllerData>(controllerFromLine(line->asText(), options));
    orphans.emplace_back(new AnimatorController(data)); // goes when nobody uses it
    // Only `orphans` refers to it yet, so the caller must take a reference before `unloadUnused`
    // runs next.
    return orphans.back();
}

}

Target* findAsset(const Value& named, const std::type_info& type) {
    if (named.isMap() && type == typeid(Material)) {
        auto* material = new Material(Shader::find("Engine/Sprite"));
        orphans.emplace_back(material); // goes when nobody uses it
        // Read after it was handed to `orphans`, so that it has an owner even if reading throws.
        material->read(named);
        return material;
    }
    if (named.isMap()) return type == typeid(AnimatorController) ? controllerFrom(named) : nullptr;
    std::string_view path = named.asText();
    // Built-in shapes go before assets of the same path.
    if (type == typeid(Mesh))
        if (Mesh* shape = Mesh::named(path)) return shape;
    if (loading)
        if (Ref<Target> asset = loading->load(path, type)) return asset;
    if (Ref<Target> asset = Resources::load(path, type)) return asset;
    // A copy, because loading may run code that opens or closes bundles; one closed meanwhile
    // reads as null. The plain pointer returned stays valid because the bundle's entry keeps the
    // asset.
    for (const Ref<Bundle>& bundle : std::vector(openBundles))
        if (Ref<Target> asset = bundle ? bundle->load(path, type) : nullptr) return asset;
    return nullptr;
}

namespace {

TemplateReader reader() {
    return TemplateReader(
        findAsset, [](const std::string& place, const std::string& what) { base::logError(place + ": " + what); });
}

const AssetKind objectTemplate{"template", typeid(Object), [](const AssetBytes& from) -> AssetKind::Finish {
                                   return [tree = from.tree(), name = from.name]() -> Target* {
                                       // In force until the objects are made, so it must be a
                                       // named local: a temporary would end before `read` begins.
                                       World::MakingTemplates making;
                                       return reader().read(tree);
                                   };
                               }};

// A scene is stored as what it is made from.
class SceneAsset : public Target {
public:
    // Keeps the values and no objects, so the same scene can be made any number of times.
    explicit SceneAsset(Value tree) : tree(std::move(tree)) {}
    const Value tree;
};
const AssetKind scene{"scene", typeid(SceneAsset), [](const AssetBytes& from) -> AssetKind::Finish {
                          return [tree = from.tree()] { return new SceneAsset(tree); };
                      }};

Ref<SceneAsset> sceneNamed(const std::string& name) { return Resources::load<SceneAsset>("scenes/" + name); }

const AssetKind data{"data", typeid(DataAsset), [](const AssetBytes& from) -> AssetKind::Finish {
                         return [tree = from.tree(), name = from.name] { return reader().readData(tree, name); };
                     }};

const AssetKind text{"text", typeid(TextAsset), [](const AssetBytes& from) -> AssetKind::Finish {
                         // The bytes are copied, as those in `from` are only a view of the
                         // bundle's file, and the text may outlive it.
                         return [name = from.name, bytes = base::Bytes(from.bytes.begin(), from.bytes.end())] {
                             return new TextAsset(name, bytes);
                         };
                     }};

}

void Resources::open(const std::string& file) {
    packaged = Bundle::open(file);
    if (!packaged) throw std::runtime_error("can't read " + file);
    // Scenes come from the packaged bundle alone: "title" is looked up as "scenes/title". The
    // second function expects a name to which the first has said yes.
    World::setSceneSource({[](const std::string& name) { return sceneNamed(name) != nullptr; },
                           [](const std::string& name) { reader().readScene(sceneNamed(name)->tree); }});
}

}
