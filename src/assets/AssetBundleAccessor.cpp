/*
 * Turns a short asset name and a wanted class into a path within one open bundle and passes the
 * load on to the operator. Set-up first indexes the bundle's paths by lower-case file name, then
 * creates the operator; before that and after Unload() loads find no bundle. The index outlives
 * the operator, so name lookups still answer after closing. Holders are counted by hand, and when
 * the last one goes the bundle is closed, after running loads have ended.
 */
#include "assets/AssetBundleAccessor.h"
#include "base/Text.h"
#include "core/ComponentEx.h"
#include "core/Diagnostics.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/AnimatorController.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Shader.h"
#include "engine/drawing/Texture.h"
#include "engine/files/DataAsset.h"
#include "engine/sound/AudioClip.h"
#include "engine/widgets/Font.h"

namespace IO {

using engine::Ref;
using engine::Stream;
using engine::Target;
using engine::Unit;

namespace {

using Kinds = std::vector<const std::type_info*>;

// Takes the extension in lower case with its dot; null means that the index leaves such files out.
// A file counts as each class in its row, so a .png can be asked for as a texture, a sprite or a
// plain Target.
const Kinds* kindsOf(std::string_view extension) {
    static const std::map<std::string, Kinds, std::less<>> extensionOfTypes_g = [] {
        const std::pair<std::vector<const char*>, Kinds> table[] = {
            {{".mp3", ".ogg", ".wav"}, {&typeid(engine::AudioClip)}},
            {{".png", ".tga"}, {&typeid(engine::Texture2D), &typeid(engine::Sprite), &typeid(Target)}},
            {{".template"}, {&typeid(engine::Object), &typeid(ComponentEx), &typeid(engine::Component)}},
            {{".txt", ".html", ".htm", ".xml", ".bytes", ".json", ".csv", ".yaml", ".fnt"},
             {&typeid(engine::TextAsset)}},
            {{".asset"}, {&typeid(engine::DataAsset), &typeid(Target)}},
            {{".shader"}, {&typeid(engine::Shader)}},
            {{".controller"}, {&typeid(engine::AnimatorController)}},
            {{".anim"}, {&typeid(engine::AnimationClip)}},
            {{".cubemap"}, {&typeid(engine::Texture2D)}},
            {{".mat"}, {&typeid(engine::Material)}},
            {{".otf", ".ttf"}, {&typeid(engine::Font)}},
        };
        std::map<std::string, Kinds, std::less<>> kinds;
        for (const auto& [extensions, types] : table)
            for (const char* each : extensions) kinds[each] = types;
        return kinds;
    }();
    auto found = extensionOfTypes_g.find(extension);
    return found == extensionOfTypes_g.end() ? nullptr : &found->second;
}

// The first base class, or Target when ClassInfo doesn't know the type or lists no base, so a
// lookup has a second class to try in any case.
const std::type_info* parentOf(const std::type_info& type) {
    const engine::ClassInfo* info = engine::ClassInfo::find(type);
    std::vector<const std::type_info*> bases;
    if (info) bases = info->bases();
    return bases.empty() ? &typeid(Target) : bases.front();
}

}

// --- set-up

void AssetBundleAccessor::setup(Ref<engine::Bundle> bundle) {
    if (!bundle) return Diagnostics::Error::stop("AssetBundleAccessor.setup() AssetBundle is null");
    collectAssetNamesGroup(bundle->paths());
    op_ = std::make_unique<AssetBundleOperator>(std::move(bundle));
}

Stream<Unit> AssetBundleAccessor::setupAsync(Ref<engine::Bundle> bundle, bool isForceSync) {
    if (!bundle) {
        Diagnostics::Error::stop("AssetBundleAccessor.setupAsync() AssetBundle is null");
        return engine::unit();
    }
    // The bundle passed to a second call is dropped; the first one stays in use until Unload()
    // clears the subject.
    if (asyncSubject_) return asyncSubject_->stream();
    engine::OneShotSubject<Unit> ready = asyncSubject_.emplace();
    auto tell = [ready] {
        ready.next({});
        ready.complete();
    };
    constexpr size_t atOnce = 16;
    // Counted before setup() takes the bundle. With 16 paths the signal comes at once, with 17 a
    // frame later unless isForceSync is set.
    size_t count = bundle->paths().size();
    setup(std::move(bundle)); // here, since others may be handed this accessor before the signal comes
    if (count <= atOnce || isForceSync)
        tell();
    else
        setupTask_ = engine::oneFrame().subscribe([tell](Unit) { tell(); });
    return ready.stream();
}

Stream<Unit> AssetBundleAccessor::setupAsync() {
    if (asyncSubject_) return asyncSubject_->stream();
    const char* message = "AssetBundleAccessor.setupAsync() Subject is null";
    Diagnostics::Error::stop(message);
    return Stream<Unit>::error(std::runtime_error(message));
}

void AssetBundleAccessor::Unload(bool unloadAllLoadedObjects) {
    // The delayed signal is dropped first, so it can't announce a closed bundle.
    std::exchange(setupTask_, {}).dispose();
    if (auto op = std::move(op_)) op->Unload(unloadAllLoadedObjects);
    // Taken out before it is completed: a listener that calls setupAsync() in answer starts a new
    // set-up instead of getting the old stream. Those still waiting get an end without a unit.
    if (auto waiting = std::exchange(asyncSubject_, std::nullopt)) waiting->complete();
}

// Who leaves before his asset has come leaves its load behind, which still reads.
void AssetBundleAccessor::letGo() {
    if (--holders_ > 0) return;
    if (!IsLoading()) return Dispose();
    // The captured pointer keeps the accessor alive while its loads finish. shared_from_this()
    // needs the accessor to be owned by a shared_ptr.
    engine::untilTrue([self = shared_from_this()] {
        return !self->IsLoading();
    }).subscribe([self = shared_from_this()](Unit) {
        // Someone may have called hold() during the wait, which brings the count from 0 back to 1,
        // and then the bundle has to stay open.
        if (self->holders_ <= 0) self->Dispose();
    });
}

// --- names

void AssetBundleAccessor::collectAssetNamesGroup(const std::vector<std::string>& names) {
    pathOfTypes_ = {};
    for (const std::string& path : names) {
        std::string_view file = Loader::getFileName(path);
        size_t dot = file.rfind('.');
        // "chara/Face.PNG" is filed under "face" with three places, one for each class of .png.
        // Only the last dot counts: "a.b.txt" becomes "a.b".
        const Kinds* kinds = dot == file.npos ? nullptr : kindsOf(base::toLower(file.substr(dot)));
        if (!kinds) continue;
        auto& places = pathOfTypes_[base::toLower(file.substr(0, dot))];
        for (const std::type_info* type : *kinds) places.push_back({type, path});
    }
}

const std::vector<AssetBundleAccessor::Place>* AssetBundleAccessor::find(const std::string& name) const {
    return pathOfTypes_.find(base::toLower(name));
}

// Tries the class itself, then its parent, and failing both takes the first file of that name. A
// name that isn't in the index comes back in lower case, so a full path like "Chara/Face.png" goes
// through as "chara/face.png".
std::string AssetBundleAccessor::getPathOfType(const std::string& name, AssetType type) const {
    const std::vector<Place>* places = find(name);
    if (!places) return base::toLower(name);
    for (const std::type_info* wanted : {&type, parentOf(type)})
        for (const Place& place : *places)
            if (*place.type == *wanted) return place.path;
    return places->front().path;
}

std::string AssetBundleAccessor::getPath(const std::string& name) const {
    const std::vector<Place>* places = find(name);
    return places ? places->front().path : base::toLower(name);
}

// Only the exact class counts, without the parent step, and two files of one name give that name
// twice.
std::vector<std::string> AssetBundleAccessor::getNamesOfType(AssetType type) const {
    std::vector<std::string> names;
    for (const auto& [name, places] : pathOfTypes_)
        for (const Place& place : places)
            if (*place.type == type) names.push_back(name);
    return names;
}

bool AssetBundleAccessor::Contains(const std::string& name) const { return find(name); }

std::string AssetBundleAccessor::dumpPaths() const {
    std::string text;
    for (const auto& [name, places] : pathOfTypes_)
        for (const Place& place : places) text += place.path + " : " + engine::ClassInfo::nameOf(*place.type) + "\n";
    return text;
}

// --- loads

template <class T>
static Stream<T> notReady() {
    return Stream<T>::error(std::runtime_error("the bundle isn't open"));
}

engine::Subscription AssetBundleAccessor::loadAsync(const std::string& name, AssetType type,
                                                    AssetBundleOperator::Callback callback,
                                                    Loader::StatusPtr status) const {
    // With no open bundle the callback isn't called; the stream versions below report an error
    // instead.
    if (!op_) return {};
    return op_->loadAsync(getPathOfType(name, type), type, std::move(callback), std::move(status));
}

Stream<Ref<Target>> AssetBundleAccessor::loadAsync(const std::string& name, AssetType type,
                                                   Loader::StatusPtr status) const {
    if (!op_) return notReady<Ref<Target>>();
    return op_->loadAsync(getPathOfType(name, type), type, std::move(status));
}

Stream<AssetList> AssetBundleAccessor::loadAllAsync(AssetType type, Loader::StatusPtr status) const {
    return op_ ? op_->loadAllAsync(type, std::move(status)) : notReady<AssetList>();
}

Stream<AssetList> AssetBundleAccessor::loadAssetWithSubAssetsAsync(const std::string& name, AssetType type,
                                                                   Loader::StatusPtr status) const {
    if (!op_) return notReady<AssetList>();
    return op_->loadAssetWithSubAssetsAsync(getPathOfType(name, type), type, std::move(status));
}

}
