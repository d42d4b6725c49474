// Sets the lists of asset files up twice, one after the other, and asks what isn't stored yet.
#include "app/Configs.h"
#include "assets/AssetDataBaseUpdaterBase.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/Loader.h"
#include "core/ComponentEx.h"

class AssetBundleManifestTest : public ComponentEx {
public:
    void started() override { start(loadTwice()); }

private:
    // With three files that are renewed by a list of their own.
    class AssetDataBaseUpdater : public IO::AssetDataBaseUpdaterBase {
        std::vector<UpdateParam> getUpdateParameterList() override {
            const int revision = Configs::InternalAssetVersion();
            const std::string url = Configs::AssetPathConverter()->convertManifestPath(INTERNAL_NAME, revision, true);
            std::vector<UpdateParam> list;
            for (const char* name : {"tableAssets", "scriptAssets", "battleAssets"})
                list.emplace_back(url, revision,
                                  "jp/assets/scene/" + IO::Loader::getHashFileName(name) +
                                      IO::AssetPathConverterBase::EXTENSION_NAME);
            return list;
        }
    };

    engine::Routine loadTwice() {
        co_await load();
        co_await load();
    }
    engine::Routine load() {
        IO::AssetDataBase dataBase;
        AssetDataBaseUpdater updater;
        co_await updater.update(&dataBase);
        co_await dataBase.createUncachedListAsync({}, 0, false);
        dataBase.Dispose();
    }
};

COMPONENT(AssetBundleManifestTest)
