#pragma once
#include "assets/AssetBundleManifestAccessor.h"
#include "base/OrderedMap.h"
#include "engine/Stream.h"

namespace IO {

// Which files the asset server has, from the lists of the revisions in use: the game's own bundles, those that are
// fetched when they are needed, and plain files such as music. Reached as a Singleton.
class AssetDataBase {
public:
    using Param = AssetBundleManifestAccessor::Param;
    using Files = AssetBundleManifestAccessor::Files;
    using Accessor = std::shared_ptr<AssetBundleManifestAccessor>;
    enum class ParameterType { None, Internal, External, ExternalExt };

    // Names one list.
    struct UpdateParam {
        UpdateParam() = default;
        UpdateParam(const std::string& url, int rev, std::string filename);

        std::string BaseURL, URL;   // without the revision and with it
        std::string BaseName, Name; // their last parts
        int Revision = 0;           // 0: not used
        std::string FileName;       // of an update: the one file whose entry it renews

        bool IsValid() const { return Revision != 0; }
    };

    static constexpr const char* MANIFEST_VERSION_REV_KEY_BASE = "mrev_";
    static constexpr const char* MANIFEST_VERSION_COMM_KEY_BASE = "mcom_";
    static constexpr const char* MANIFEST_VERSION_COMM_EXT_KEY_BASE = "mcex_";
    static constexpr const char* MANIFEST_DATA_COMM_EXT_KEY_BASE = "mcex_bin_";
    static constexpr const char* MANIFEST_VERSION_DATA_COMM_EXT_KEY_BASE = "mcex_rev_";
    static constexpr const char* MANIFEST_NAME_REV_FILE_BASE = "rev.";
    static constexpr const char* MANIFEST_NAME_COMM_KEY_BASE = "common.";
    static constexpr const char* MANIFEST_NAME_COMM_EXT_KEY_BASE = "common-ext.";

    ~AssetDataBase() { Dispose(); }
    bool IsValid() const;

    // Fetches the lists; progress from 0 to 1. One set-up or search runs at a time: the next one ends it.
    engine::Stream<float> setupDefaultAsync(); // the lists that the configuration names
    engine::Stream<float> setupAsync(UpdateParam internalParam, UpdateParam externalParam, UpdateParam externalExtParam,
                                     std::vector<UpdateParam> updateParams);

    // Fetches them anew, for a file that can't be had as they say. True: they say something else now, from the next
    // set-up on.
    engine::Stream<bool> renewAsync();

    // What the lists say of a stored name ("jp/assets/scene/1243….bundle"), the game's own first.
    std::optional<Param> getParam(const std::string& name) const { return getParamDetail(name).second; }
    std::optional<Param> getParam(ParameterType type, const std::string& name) const;
    std::pair<ParameterType, std::optional<Param>> getParamDetail(const std::string& name) const;

    // Bundles up to a level: all bytes, and what is still missing.
    int64_t getAssetBytes(int downloadType) const;
    engine::Stream<int64_t> getAssetBytesAsync(int downloadType) const; // a value for each list
    engine::Stream<base::OrderedMap<ParameterType, Files>> createUncachedListAsync(std::vector<ParameterType> types,
                                                                                   int downloadType, bool isUpdateOnly);

    // Plain files. What has changed since the last time is deleted, so that it is installed anew.
    Files getExternalExtParams(int downloadType) const;
    engine::Stream<engine::Unit> deleteUpdateExternalExt();
    void saveExternalExtDataBackup() const;
    engine::Stream<engine::Unit> deleteExternalExtFiles(const Files& list) const;

    void Dispose();

private:
    struct Lists {
        UpdateParam internal, external, externalExt;
        std::vector<UpdateParam> updates;
        std::vector<UpdateParam> toFetch; // each address once
    };
    const Accessor& accessorOf(ParameterType type) const;
    engine::Stream<float> setup(const Lists& lists);
    void setupImp(const Lists& lists, const std::vector<Accessor>& accessors);

    Accessor internalBaseData_, externalData_, externalExtData_;
    std::vector<std::pair<std::string, Accessor>> fetched_; // by address
    engine::Subscription disposable_;
};

}
