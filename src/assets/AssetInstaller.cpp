/*
 * Finds out which listed files are missing, downloads them and can empty the storage folder.
 * setupAsync must have finished before installAsync, because it leaves the missing files in
 * uncachedList_, which the installation works through and then drops. The streams hold the
 * installer through `self` if a shared pointer owns it.
 */
#include "assets/AssetInstaller.h"
#include "app/AccountHolder.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/Diagnostics.h"
#include "engine/files/Files.h"

namespace IO {

using engine::Stream;
using engine::Unit;

// --- what is missing

Stream<float> AssetInstaller::setupAsync(AssetDataBase& database, std::vector<ParameterType> types, int downloadType,
                                         bool isUpdateOnly) {
    Stream<float> lists = database.IsValid() ? Stream<float>::value(1) : database.setupDefaultAsync();
    // Deferred until the lists are there, else the search would find none. The 1 from the lists
    // comes before the search, so only the end of the stream tells that the missing files are
    // known. The database is held by reference and must outlive the stream.
    return lists.concat(Stream<float>::defer([=, this, &database, self = weak_from_this().lock()] {
        return database.createUncachedListAsync(types, downloadType, isUpdateOnly)
            .map([this, self](const Missing& missing) {
                setUncachedList(missing);
                return 1.f;
            });
    }));
}

void AssetInstaller::setUncachedList(Missing missing) {
    UncachedAssetsSize = 0;
    for (const auto& [type, files] : missing)
        for (const auto& [name, param] : files) UncachedAssetsSize += param->FileSize;
    // Moved last, as the sum above still reads it.
    uncachedList_ = std::move(missing);
}

int AssetInstaller::UncachedAssetsCount() const {
    size_t count = 0;
    if (uncachedList_)
        for (const auto& [type, files] : *uncachedList_) count += files.size();
    return int(count);
}

// --- installation

Stream<double> AssetInstaller::installAsync() {
    const double count = UncachedAssetsCount();
    // Also true before a set-up and after a finished installation, so uncachedList_ may be read
    // below.
    if (count == 0) {
        Diagnostics::Error::stop("");
        return Stream<double>::value(0);
    }
    std::vector<Loader::StatusPtr> statuses;
    std::vector<Stream<std::string>> installs;
    for (const auto& [type, files] : *uncachedList_)
        for (const auto& [name, param] : files) {
            std::string address = Configs::AssetPathConverter()->convertManifestAssetBundlePath(
                name, *param, type == ParameterType::Internal);
            statuses.push_back(std::make_shared<Loader::DownLoadStatus>());
            installs.push_back(AsyncAssetLoader::installAssetAsync(address, statuses.back(), false, param));
        }
    auto files =
        engine::whenAll(installs).flatMap([](const std::vector<std::string>&) { return Stream<double>::empty(); });
    // Progress is a sum over files, not a share: three done and one at half give 3.5, and the last
    // value is the count.
    return Loader::getProgress(statuses).merge(files).concat(
        Stream<double>::defer([this, count, self = weak_from_this().lock()] {
            // Dropped only after the installs have ended; count was taken earlier because the list
            // is gone now.
            uncachedList_.reset();
            return Stream<double>::value(count);
        }));
}

// --- removal

// The first file that can't be removed ends it, without a word. Accounts that were set aside stay.
void AssetInstaller::deleteAllAssets(const std::string& folder) {
    for (const auto& entry : engine::Files::list(folder))
        if (!entry.isFolder && entry.name.find(Config::AccountHolder::OldFile) == std::string::npos &&
            !engine::Files::remove(folder + "/" + entry.name))
            return;
}

Stream<Unit> AssetInstaller::deleteAllAssetsAsync(const std::string& folder) {
    // Takes just a copy of the folder's name, so the work doesn't depend on the installer.
    return Stream<Unit>::onPool([folder] {
        deleteAllAssets(folder);
        return Unit();
    });
}

// Bundles lie there too: there is no other cache of them.
void AssetInstaller::uninstall() { deleteAllAssets(AppInfo::DiskPath()); }
// The fetched lists go as well, being stored in this folder; their revisions in Preferences stay.
Stream<Unit> AssetInstaller::uninstallAsync() { return deleteAllAssetsAsync(AppInfo::DiskPath()); }

}
