#pragma once
#include "assets/AssetDataBase.h"

namespace IO {

// Brings the bundles of the lists to the device that aren't there yet. Reached as a Singleton: what is missing is
// looked up once, and counts until it is installed or the instance is cleared.
class AssetInstaller : public std::enable_shared_from_this<AssetInstaller> {
public:
    using ParameterType = AssetDataBase::ParameterType;
    using Missing = base::OrderedMap<ParameterType, AssetDataBase::Files>;

    // Looks up what is missing, of the given lists or of all. The lists themselves are fetched where they aren't there.
    engine::Stream<float> setupAsync(AssetDataBase& database, std::vector<ParameterType> types, int downloadType,
                                     bool isUpdateOnly);
    // Progress from 0 to the number of bundles. After an error the same ones count as missing.
    engine::Stream<double> installAsync();

    void setUncachedList(Missing missing);
    int UncachedAssetsCount() const;
    bool HasUncachedAssets() const { return UncachedAssetsCount() > 0; }
    int64_t UncachedAssetsSize = 0; // bytes; also after they were installed

    // Removes all that is installed: every file in the persistent folder, among them the account's.
    static void uninstall();
    static engine::Stream<engine::Unit> uninstallAsync();
    static void deleteAllAssets(const std::string& folder);
    static engine::Stream<engine::Unit> deleteAllAssetsAsync(const std::string& folder);

private:
    std::optional<Missing> uncachedList_;
};

}
