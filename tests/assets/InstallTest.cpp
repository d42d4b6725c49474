#include "assets/AssetCache.h"
#include "assets/AssetDataBase.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Texture.h"
#include "tables/Chara_BaseTableAccessor.h"
#include "tables/TableResources.h"
#include "tests/assets/AssetWorld.h"
#include <gmock/gmock.h>

using engine::Ref;
using engine::Texture2D;
using IO::AsyncAssetLoader;

namespace {

struct Install : AssetWorld {
    Install() { drawPicture("red"); }
    void drawPicture(const std::string& colour) {
        write("bundles/chr3_1001/chr3_1001.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"8\" "
                                                 "height=\"4\"><rect width=\"8\" height=\"4\" fill=\"" +
                                                     colour + "\"/></svg>");
    }
    Ref<Texture2D> picture() {
        std::string path = Configs::AssetPathConverter()->convertAssetBundlePath("chr3_1001");
        return run(AsyncAssetLoader::loadAssetBundleAssetAsync<Texture2D>(path, "chr3_1001"));
    }
    static IO::AssetDataBase& dataBase() { return *Singleton<IO::AssetDataBase>::Instance(); }
    static void openTables() { EXPECT_EQ(run(TableResources::setupAsync()), 1); }
};

}

TEST_F(Install, FirstStartFetchesAndTheSecondHasAll) {
    begin();
    EXPECT_EQ(run(dataBase().setupDefaultAsync()), 1);
    Ref<Texture2D> shown = picture();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->width(), 8);
    openTables();
    EXPECT_GE(Singleton<Chara_BaseTableAccessor>::Instance()->Count(), 3);
    EXPECT_EQ(requests().size(), 5); // three lists, the picture and the tables
    shown = nullptr;

    restart();
    run(dataBase().setupDefaultAsync());
    EXPECT_TRUE(picture());
    openTables();
    EXPECT_THAT(requests(), testing::IsEmpty());
}
