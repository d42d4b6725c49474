/*
 * Fetches the lists of files for the revisions in use and answers from them which files exist, how
 * big they are and which are missing. setupAsync sorts out what to fetch, setup downloads it and
 * deletes outdated lists, and setupImp puts the results in place and notes their revisions in
 * Preferences, where the next set-up finds them. Look-ups read the three accessors and find
 * nothing before that. Set-up and search share disposable_, so starting one ends the other. For
 * plain files a copy of the last list is kept as well, to tell what has changed.
 */
#include "assets/AssetDataBase.h"
#include "app/AccountHolder.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "assets/AssetDataBaseUpdaterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/StoredFiles.h"
#include "base/Codec.h"
#include "core/Diagnostics.h"
#include "engine/files/Preferences.h"

namespace IO {

using engine::Stream;
using engine::Unit;
namespace Preferences = engine::Preferences;

// Members are initialised in the order of their declaration, so BaseURL and URL must stay declared
// before the names taken from them. An url ending in "/rev" with revision 12 gives the URL ending
// in "/rev.12" and the Name "rev.12", the form that oldManifests builds again.
AssetDataBase::UpdateParam::UpdateParam(const std::string& url, int rev, std::string filename)
    : BaseURL(url),
      URL(url + "." + std::to_string(rev)),
      BaseName(Loader::getFileName(BaseURL)),
      Name(Loader::getFileName(URL)),
      Revision(rev),
      FileName(std::move(filename)) {}

// Index 0 is the list itself, higher ones are its updates: "mrev_0", "mrev_1".
static std::string keyOf(const char* base, size_t index = 0) { return base + std::to_string(index); }

// Folders are dropped, so two names with the same last part share one stored file.
static std::string storedPath(std::string_view name) {
    return AppInfo::DiskPath() + "/" + std::string(Loader::getFileName(name));
}

static Stream<Unit> deleteFiles(const std::vector<std::string>& paths) {
    if (paths.empty()) return Stream<Unit>::value({});
    return Stream<Unit>::onPool([paths] {
        for (const std::string& path : paths) DownLoader::removeFile(path);
        return Unit();
    });
}

void AssetDataBase::Dispose() {
    // Ends a running set-up or search first, as its last step would fill the accessors again.
    std::exchange(disposable_, {}).dispose();
    internalBaseData_ = externalData_ = externalExtData_ = nullptr;
}

// --- set-up

bool AssetDataBase::IsValid() const { return internalBaseData_ || externalData_ || externalExtData_; }

Stream<float> AssetDataBase::setupDefaultAsync() {
    // The updater is asked only on subscription, not when the stream is made.
    return Stream<float>::defer([this] { return Configs::AssetDataBaseUpdater()->update(this); });
}

Stream<float> AssetDataBase::setupAsync(UpdateParam internalParam, UpdateParam externalParam,
                                        UpdateParam externalExtParam, std::vector<UpdateParam> updateParams) {
    // The running set-up ends at this call, even if nobody subscribes to the new stream.
    std::exchange(disposable_, {}).dispose();
    Lists lists{std::move(internalParam), std::move(externalParam), std::move(externalExtParam), {}, {}};
    // Updates override entries of the internal list, so without that list they are dropped.
    if (lists.internal.IsValid()) lists.updates = std::move(updateParams);
    std::erase_if(lists.updates, [](const UpdateParam& list) { return !list.IsValid(); });

    std::vector<UpdateParam> all = lists.updates;
    all.insert(all.end(), {lists.internal, lists.external, lists.externalExt});
    for (const UpdateParam& list : all) {
        // Several updates may come from one list: two files renewed by "rev.13" mean one download,
        // and setupImp finds it for both by its URL.
        auto isSame = [&list](const UpdateParam& other) { return other.URL == list.URL; };
        if (list.IsValid() && std::none_of(lists.toFetch.begin(), lists.toFetch.end(), isSame))
            lists.toFetch.push_back(list);
    }
    // Holding the subscription in disposable_ lets the next call or Dispose end this one. The
    // stream keeps a bare `this`, so the database must outlive it.
    return Stream<float>::create(
        [this, lists](engine::Observer<float> observer) { return disposable_ = setup(lists).subscribe(observer); });
}

// Lists of revisions that nobody needs any more.
static std::vector<std::string> oldManifests(const AssetDataBase::UpdateParam& list, const char* key,
                                             const char* fileBase,
                                             const std::vector<AssetDataBase::UpdateParam>& updates = {}) {
    std::vector<std::string> paths;
    if (!list.IsValid()) return paths;
    // Slot 0 has the revision of the list at the last set-up, slot i that of its update i. If slot
    // 0 says 11 and the list is now at 12, "rev.11" goes, unless one of the present updates has
    // revision 11.
    for (size_t i = 0; i <= updates.size(); i++) {
        if (!Preferences::has(keyOf(key, i))) continue;
        int revision = Preferences::getInt(keyOf(key, i));
        bool isCurrent = revision == list.Revision || std::any_of(updates.begin(), updates.end(), [&](const auto& u) {
                             return u.Revision == revision;
                         });
        if (!isCurrent) paths.push_back(storedPath(fileBase + std::to_string(revision)));
    }
    return paths;
}

// One that can't be read is fetched once more.
static Stream<AssetDataBase::Accessor> fetch(const AssetDataBase::UpdateParam& list, Loader::StatusPtr status,
                                             bool isForce) {
    using Accessors = Stream<AssetDataBase::Accessor>;
    return AsyncAssetLoader::downloadBinaryAssetAsync(list.URL, status, isForce)
        .flatMap([list, isForce](const base::Bytes& bytes) {
            auto accessor = std::make_shared<AssetBundleManifestAccessor>(bytes, list.Revision);
            if (accessor->IsReadable()) return Accessors::value(accessor);
            // The unreadable file is removed under its name with the revision, before the second
            // try. That one runs with isForce set, so another failure ends in the error below and
            // the recursion goes no deeper.
            DownLoader::removeFile(storedPath(list.Name));
            if (isForce) return Accessors::error(std::runtime_error("broken manifest:" + list.Name));
            return fetch(list, nullptr, true);
        });
}

Stream<float> AssetDataBase::setup(const Lists& lists) {
    // With nothing to fetch, setupImp is skipped too: accessors and saved revisions stay as they
    // are.
    if (lists.toFetch.empty()) return Stream<float>::value(1);
    std::vector<Loader::StatusPtr> statuses;
    std::vector<Stream<Accessor>> files;
    for (const UpdateParam& list : lists.toFetch) {
        statuses.push_back(std::make_shared<Loader::DownLoadStatus>());
        files.push_back(fetch(list, statuses.back(), false));
    }
    // Must be worked out before setupImp runs, because that overwrites the saved revisions with
    // the new ones.
    std::vector<std::string> old =
        oldManifests(lists.internal, MANIFEST_VERSION_REV_KEY_BASE, MANIFEST_NAME_REV_FILE_BASE, lists.updates);
    for (auto& path : oldManifests(lists.external, MANIFEST_VERSION_COMM_KEY_BASE, MANIFEST_NAME_COMM_KEY_BASE))
        old.push_back(path);
    // The name base serves as the key here as well; setupImp writes the revision under it for this
    // purpose.
    for (auto& path : oldManifests(lists.externalExt, MANIFEST_NAME_COMM_EXT_KEY_BASE, MANIFEST_NAME_COMM_EXT_KEY_BASE))
        old.push_back(path);

    // Carries the fetched lists to the last step, since the stream between them has no values of
    // its own.
    auto accessors = std::make_shared<std::vector<Accessor>>();
    auto fetched = deleteFiles(old)
                       .flatMap([files](Unit) { return engine::whenAll(files); })
                       .flatMap([accessors](const std::vector<Accessor>& all) {
                           *accessors = all;
                           // Gives no value but still ends, so that the merged stream shows
                           // progress alone and is over only when the lists are there.
                           return Stream<float>::empty();
                       });
    // The mean of the downloads: one finished and one at half make 1.5 / 2 = 0.75.
    return Loader::getProgress(statuses)
        .map([count = statuses.size()](double sum) { return float(sum / double(count)); })
        .merge(fetched)
        .concat(Stream<float>::defer([this, lists, accessors] {
            // Deferred, as accessors is still empty while this chain is being built.
            setupImp(lists, *accessors);
            return Stream<float>::value(1);
        }));
}

Stream<bool> AssetDataBase::renewAsync() {
    std::vector<Stream<base::Bytes>> lists;
    for (const auto& [url, accessor] : fetched_)
        lists.push_back(AsyncAssetLoader::downloadBinaryAssetAsync(url, nullptr, true));
    // The lists in use are copied into `before`, so a set-up in the meantime can't shift the
    // comparison. It goes by position, downloads being asked for in the order of fetched_. Nothing
    // here replaces an accessor.
    return engine::whenAll(lists).map([before = fetched_](const std::vector<base::Bytes>& now) {
        return !std::equal(now.begin(), now.end(), before.begin(), before.end(),
                           [](const base::Bytes& bytes, const auto& list) { return bytes == list.second->Bytes(); });
    });
}

void AssetDataBase::setupImp(const Lists& lists, const std::vector<Accessor>& accessors) {
    fetched_.clear();
    // accessors[i] belongs to toFetch[i]; both must keep the same order.
    for (size_t i = 0; i < accessors.size(); i++) fetched_.emplace_back(lists.toFetch[i].URL, accessors[i]);
    auto accessorOf = [&](const UpdateParam& list) {
        for (size_t i = 0; i < accessors.size(); i++)
            if (lists.toFetch[i].URL == list.URL) return accessors[i];
        return Accessor();
    };
    // A list with revision 0 is passed over, and an accessor from an earlier set-up then stays.
    if (lists.external.IsValid()) {
        Preferences::setInt(keyOf(MANIFEST_VERSION_COMM_KEY_BASE), lists.external.Revision);
        Preferences::setInt(keyOf(MANIFEST_NAME_COMM_KEY_BASE), lists.external.Revision);
        externalData_ = accessorOf(lists.external);
    }
    if (lists.externalExt.IsValid()) {
        Preferences::setInt(keyOf(MANIFEST_VERSION_COMM_EXT_KEY_BASE), lists.externalExt.Revision);
        Preferences::setInt(keyOf(MANIFEST_NAME_COMM_EXT_KEY_BASE), lists.externalExt.Revision);
        externalExtData_ = accessorOf(lists.externalExt);
    }
    if (lists.internal.IsValid()) {
        Preferences::setInt(keyOf(MANIFEST_VERSION_REV_KEY_BASE), lists.internal.Revision);
        internalBaseData_ = accessorOf(lists.internal);
        for (size_t i = 0; i < lists.updates.size(); i++) {
            const UpdateParam& update = lists.updates[i];
            // Slot 0 is the internal list's, so the first update goes to "mrev_1", the second to
            // "mrev_2".
            Preferences::setInt(keyOf(MANIFEST_VERSION_REV_KEY_BASE, i + 1), update.Revision);
            // Not null: setupAsync has put each valid update into toFetch. Just the entry for
            // FileName is taken over; the rest of the update's list has no effect, and if the
            // entry is missing, the internal one stands.
            std::optional<Param> param = accessorOf(update)->getParam(update.FileName);
            if (param && param->IsValid)
                internalBaseData_->setOverride(update.FileName, *param);
            else
                Diagnostics::Error::warn("file not found:" + update.FileName);
        }
    }
    Preferences::save(); // else the files of these revisions would be forgotten, and stay
}

// --- look-ups

const AssetDataBase::Accessor& AssetDataBase::accessorOf(ParameterType type) const {
    static const Accessor none;
    // Indexed by ParameterType, so the order must follow the enum. The reference returned points
    // at the member itself and shows another list after the next set-up.
    const Accessor* all[] = {&none, &internalBaseData_, &externalData_, &externalExtData_};
    if (size_t(type) >= std::size(all)) throw std::invalid_argument("no such list of assets");
    return *all[size_t(type)];
}

std::optional<AssetDataBase::Param> AssetDataBase::getParam(ParameterType type, const std::string& name) const {
    const Accessor& accessor = accessorOf(type);
    std::optional<Param> param = accessor ? accessor->getParam(name) : std::nullopt;
    // An entry marked as not valid counts as absent, which lets getParamDetail go on to the next
    // list.
    return param && param->IsValid ? param : std::nullopt;
}

std::pair<AssetDataBase::ParameterType, std::optional<AssetDataBase::Param>>
AssetDataBase::getParamDetail(const std::string& name) const {
    for (ParameterType type : {ParameterType::Internal, ParameterType::External, ParameterType::ExternalExt})
        if (std::optional<Param> param = getParam(type, name)) return {type, param};
    return {ParameterType::None, std::nullopt};
}

int64_t AssetDataBase::getAssetBytes(int downloadType) const {
    int64_t bytes = 0;
    // Counts what is already stored too, and leaves plain files out.
    for (const Accessor& accessor : {internalBaseData_, externalData_})
        if (accessor) bytes += accessor->getTotalSize(downloadType);
    return bytes;
}

static Stream<std::vector<AssetDataBase::Files>> missingOf(const std::vector<AssetDataBase::Accessor>& accessors,
                                                           int downloadType, bool isUpdateOnly) {
    // Deferred, so that each subscription looks anew at what is stored. The accessors are held by
    // copy and must not be null.
    return Stream<std::vector<AssetDataBase::Files>>::defer([=] {
        std::vector<Stream<AssetDataBase::Files>> lists;
        for (const auto& accessor : accessors)
            lists.push_back(accessor->createUncachedListAsync(downloadType, isUpdateOnly));
        return engine::whenAll(lists);
    });
}

Stream<int64_t> AssetDataBase::getAssetBytesAsync(int downloadType) const {
    std::vector<Accessor> accessors{internalBaseData_, externalData_};
    std::erase(accessors, nullptr);
    return missingOf(accessors, downloadType, false).flatMap([](const std::vector<Files>& lists) {
        std::vector<Stream<int64_t>> sums;
        for (const Files& list : lists) {
            int64_t bytes = 0;
            for (const auto& [name, param] : list) bytes += param->FileSize;
            sums.push_back(Stream<int64_t>::value(bytes));
        }
        // Sums come one by one, internal before external: 300 and 200 bytes missing in the first
        // and nothing in the second give 500, then 0. A list that isn't set up gives no value.
        return engine::concat(sums);
    });
}

Stream<base::OrderedMap<AssetDataBase::ParameterType, AssetDataBase::Files>>
AssetDataBase::createUncachedListAsync(std::vector<ParameterType> types, int downloadType, bool isUpdateOnly) {
    using Missing = base::OrderedMap<ParameterType, Files>;
    if (types.empty()) types = {ParameterType::Internal, ParameterType::External};
    std::vector<Accessor> accessors;
    std::vector<ParameterType> asked;
    for (ParameterType type : types) {
        // Thrown at the call itself, not sent through the stream.
        if (type == ParameterType::ExternalExt) throw std::invalid_argument("plain files have a list of their own");
        if (!accessorOf(type)) continue;
        accessors.push_back(accessorOf(type));
        // Grows in step with accessors, so that asked[i] names the type of lists[i]. Types without
        // a list are missing from the result.
        asked.push_back(type);
    }
    std::exchange(disposable_, {}).dispose();
    auto missing = missingOf(accessors, downloadType, isUpdateOnly).map([asked](const std::vector<Files>& lists) {
        Missing all;
        for (size_t i = 0; i < lists.size(); i++) all.set(asked[i], lists[i]);
        return all;
    });
    return Stream<Missing>::create(
        [this, missing](engine::Observer<Missing> observer) { return disposable_ = missing.subscribe(observer); });
}

// --- plain files

AssetDataBase::Files AssetDataBase::getExternalExtParams(int downloadType) const {
    return externalExtData_ ? externalExtData_->getParams(downloadType) : Files();
}

void AssetDataBase::saveExternalExtDataBackup() const {
    // externalExtData_ must be set; deleteUpdateExternalExt checks it before both calls. The list
    // is binary, so it is saved as Base64 text.
    Preferences::setText(keyOf(MANIFEST_DATA_COMM_EXT_KEY_BASE), base::toBase64(externalExtData_->Bytes()));
    Preferences::setInt(keyOf(MANIFEST_VERSION_DATA_COMM_EXT_KEY_BASE), externalExtData_->Revision());
    Preferences::save(); // else a killed process would install the same files again
}

Stream<Unit> AssetDataBase::deleteUpdateExternalExt() {
    const Stream<Unit> nothing = Stream<Unit>::value({});
    if (!externalExtData_) return nothing;
    std::string saved = Preferences::getText(keyOf(MANIFEST_DATA_COMM_EXT_KEY_BASE));
    AssetBundleManifestAccessor before;
    try {
        // The 0 is no real revision; the saved one is compared by its own key further down. Text
        // that can't be decoded leaves `before` without a list, which is treated like no copy at
        // all.
        before.setup(base::fromBase64(saved), 0);
    } catch (const base::CodecError&) {
    }
    if (saved.empty() || !before.IsReadable()) {
        // Nothing to compare with: the present list becomes the starting point and no file is
        // deleted.
        saveExternalExtDataBackup();
        return nothing;
    }
    if (Preferences::getInt(keyOf(MANIFEST_VERSION_DATA_COMM_EXT_KEY_BASE)) == externalExtData_->Revision())
        return nothing;
    // The copy is renewed after the deletion. If the process ends in between, the old copy is
    // still there and the same difference is deleted next time. Dispose may have run meanwhile,
    // hence the second check for null.
    return deleteExternalExtFiles(externalExtData_->diffList(before)).map([this](Unit) {
        if (externalExtData_) saveExternalExtDataBackup();
        return Unit();
    });
}

// They are stored under their bare names, and beside them lies the account.
Stream<Unit> AssetDataBase::deleteExternalExtFiles(const Files& list) const {
    std::vector<std::string> paths;
    for (const auto& [name, param] : list) {
        std::string path = storedPath(name);
        // Only last parts are compared, as the folders of a listed name don't count on disk. An
        // entry named like the account's file is left out, so a list can't delete the account.
        if (Loader::getFileName(path) != Loader::getFileName(Config::AccountHolder::storagePath()))
            paths.push_back(std::move(path));
    }
    return deleteFiles(paths);
}

}
