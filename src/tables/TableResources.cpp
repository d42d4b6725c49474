/*
 * Finds the bytes of a table in one of three places, the bundle, the packaged resources or a loose
 * folder, and parses them as JSON or opens them as MessagePack. `isBundleMode` makes that choice
 * anew for each read. `setupAsync` has to finish before bundle reads find anything, because they
 * go through the shared `tableAssets_g`; `clear` takes it away again. The blocking loads catch
 * errors and call the notifiers, while the async ones leave errors to their stream.
 */
#include "tables/TableResources.h"
#include "app/Configs.h"
#include "assets/AssetBundleAccessor.h"
#include "assets/AssetCache.h"
#include "base/Json.h"
#include "base/MsgPack.h"
#include "core/ServiceLocator.h"
#include "engine/Stream.h"
#include "engine/files/Bundle.h"
#include "engine/files/Files.h"
#include "tables/JsonToTable.h"
#include "tables/ParameterTable.h"

TableResources::Source TableResources::tableAssets_g;
float TableResources::progress_g = 0;
std::vector<TableResources::ErrorNotifer> TableResources::errorNotifer_g;

static constexpr const char* GROUP_NAME = "TableResources";
static constexpr const char* TABLE_FILE_PATH_NAME = "assets/scene/binaryTableAssets.bundle";

namespace {

// Tables come from the bundle and from what is packaged with the client, unless a developer reads loose files.
bool isBundleMode(bool isResources) {
    // `IsInitialized` is asked before the other settings, so a load that comes before the
    // configuration uses the bundle. Loose files need all of it: `isResources` false,
    // configuration ready, bundle load off and target `Local`.
    return isResources || !Configs::IsInitialized() || Configs::IsAssetBundleTableLoad() ||
           Configs::TableLoadTarget() != Configs::LoadTarget::Local;
}

// Names come from servers and from other tables, so none may lead out of the folder.
std::optional<base::Bytes> readLoose(std::string folder, const std::string& name) {
    constexpr std::string_view scheme = "file://";
    if (folder.starts_with(scheme)) folder.erase(0, scheme.size());
    if (name.find_first_of("/\\") != name.npos || name.find("..") != name.npos) return std::nullopt;
    return engine::Files::read(folder + name);
}

}

void TableResources::addErrorNotifer(ErrorNotifer notifer) { errorNotifer_g.push_back(std::move(notifer)); }

void TableResources::notifyError(const std::string& name) {
    // Runs over a copy, so a notifier can add another one without upsetting the loop; the new one
    // hears of the next error.
    for (auto& notify : std::vector(errorNotifer_g)) notify(name, "sheet exception");
}

void TableResources::setTableAssets(Source bundle) {
    tableAssets_g = std::move(bundle);
    progress_g = 1;
}

engine::Stream<float> TableResources::setupAsync() {
    if (tableAssets_g) return engine::Stream<float>::value(1);
    clear();
    if (!isBundleMode(false)) {
        // Loose files need no opening, so the tables count as loaded although `tableAssets_g`
        // stays empty.
        progress_g = 1;
        return engine::Stream<float>::value(1);
    }
    // `IsLoaded` compares with exactly 1, so a finished download is held at 0.99 until the source
    // is set: 1 without a source gives 0.99, with one it gives 1.
    return openBundle().doOnValue([](float progress) { progress_g = tableAssets_g ? 1 : std::min(progress, 0.99f); });
}

engine::Stream<float> TableResources::openBundle() {
    return engine::Stream<float>::create([](engine::Observer<float> observer) {
        observer.next(0);
        auto status = std::make_shared<IO::Loader::DownLoadStatus>();
        engine::Subscription progress =
            status->OnUpdateAsObservable().subscribe([observer](float value) { observer.next(value); });
        auto onLoaded = [observer](const std::string&, const IO::LoadedValue&) {
            auto bundle = ServiceLocator<IO::AssetCache>::Instance()->getCache(GROUP_NAME, TABLE_FILE_PATH_NAME);
            // The source captures `bundle` and so holds on to it until `clear` or another
            // `setTableAssets` replaces the source. It has to be set before the final 1 goes out,
            // since the progress step in `setupAsync` looks at it.
            setTableAssets([bundle](const std::string& name) -> std::optional<base::Bytes> {
                auto file = bundle->LoadAsset<engine::TextAsset>(name);
                return file ? std::optional(file->bytes()) : std::nullopt;
            });
            observer.yield(1);
        };
        ServiceLocator<IO::Loader>::Instance()->load(GROUP_NAME, TABLE_FILE_PATH_NAME, onLoaded, status, true);
        // Whoever unsubscribes from the stream ends this subscription, and with it the forwarding
        // of progress.
        return progress;
    });
}

void TableResources::clear() {
    progress_g = 0;
    // The source is emptied before the unload, so reads no longer reach the bundle. Where there
    // was none, nothing is unloaded.
    if (!std::exchange(tableAssets_g, nullptr)) return;
    if (auto loader = ServiceLocator<IO::Loader>::InstanceOrNull()) loader->unload(GROUP_NAME);
}

// The packaged file serves where the first one is missing or no map; then a missing one is a table without rows.
base::Value TableResources::parse(std::optional<base::Bytes> text, std::optional<base::Bytes> packaged) {
    for (const auto& file : {text, packaged}) {
        base::Value root = file ? base::readJson(std::string(base::textOf(*file))) : base::Value();
        if (root.isMap()) return root;
    }
    // Reached when neither file gave a map. A packaged file that is there but holds something else
    // is an error; in loose mode there is no packaged file, so a missing text gives an empty map.
    if (packaged) throw std::runtime_error("no table");
    return base::Value::map();
}

base::Value TableResources::load(const std::string& name, bool isResources) {
    try {
        return parse(readText(name, isResources), readPackaged(name, isResources));
    } catch (const std::exception&) {
        notifyError(name);
        return {};
    }
}

engine::Stream<base::Value> TableResources::loadAsync(const std::string& name, bool isResources) {
    // Both files are read at subscription, before the pool takes over. The other thread gets only
    // their bytes and doesn't touch `tableAssets_g` or the configuration.
    return engine::Stream<base::Value>::defer([=] {
        return engine::Stream<base::Value>::onPool(
            [text = readText(name, isResources), packaged = readPackaged(name, isResources)] {
                return parse(text, packaged);
            });
    });
}

std::shared_ptr<const ParameterTable::Handle> TableResources::load2(const std::string& name, bool isResources) {
    try {
        return open(read(name, isResources));
    } catch (const std::exception&) {
        notifyError(name);
        return nullptr;
    }
}

engine::Stream<std::shared_ptr<const ParameterTable::Handle>> TableResources::load2Async(const std::string& name,
                                                                                         bool isResources) {
    using Files = engine::Stream<std::shared_ptr<const ParameterTable::Handle>>;
    return Files::defer([=] { return Files::onPool([file = read(name, isResources)] { return open(file); }); });
}

std::optional<base::Bytes> TableResources::readText(const std::string& name, bool isResources) {
    // In bundle mode JSON and MessagePack tables are looked up under the same plain name; loose
    // ones differ in folder and ending, ".txt" here and ".bytes" in `read`.
    return isBundleMode(isResources) ? read(name, isResources) : readLoose(Configs::JsonFilePath(), name + ".txt");
}

std::optional<base::Bytes> TableResources::readPackaged(const std::string& name, bool isResources) {
    // Stays null for loose files, so a packaged table never hides that a loose one is missing.
    engine::Ref<engine::TextAsset> file;
    if (isBundleMode(isResources)) file = engine::Resources::load<engine::TextAsset>("tables/" + name);
    return file ? std::optional(file->bytes()) : std::nullopt;
}

std::optional<base::Bytes> TableResources::read(const std::string& name, bool isResources) {
    if (!isBundleMode(isResources)) return readLoose(Configs::MsgpackFilePath(), name + ".bytes");
    // Without a source this gives none: `load` can still use the packaged file, but `load2` has no
    // such fallback and reports an error.
    return tableAssets_g ? tableAssets_g(name) : std::nullopt;
}

std::shared_ptr<const ParameterTable::Handle> TableResources::open(std::optional<base::Bytes> file) {
    if (!file) throw std::runtime_error("no such table file");
    return std::make_shared<ParameterTable::Handle>(std::move(*file));
}

base::Bytes TableResources::convertJsonToMessagePack(const std::string& asset) {
    return MsgPack::JsonTablePacker::Pack(JsonToTable::convert(JsonToTable::read(asset)));
}
