#include "assets/AssetInstaller.h"
#include "core/Singleton.h"
#include "tests/Errors.h"
#include "tests/assets/AssetWorld.h"
#include <gmock/gmock.h>

using IO::AssetInstaller;

namespace {

struct AssetInstallerTest : AssetWorld {
    static AssetInstaller& installer() { return *Singleton<AssetInstaller>::Instance(); }
    static void look(int downloadType, std::vector<AssetInstaller::ParameterType> types = {}) {
        run(installer().setupAsync(*Singleton<IO::AssetDataBase>::Instance(), types, downloadType, false));
    }
};

}

TEST_F(AssetInstallerTest, InstallsWhatIsMissingAndRemovesAll) {
    begin();
    look(1, {AssetInstaller::ParameterType::Internal});
    const int least = installer().UncachedAssetsCount();
    look(3);
    const int count = installer().UncachedAssetsCount();
    EXPECT_GT(least, 0);
    EXPECT_GT(count, least);
    EXPECT_GT(installer().UncachedAssetsSize, 0);
    requests();

    std::vector<double> progress;
    run(installer().installAsync().doOnValue([&](double done) { progress.push_back(done); }));
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    EXPECT_EQ(progress.back(), count);
    EXPECT_FALSE(installer().HasUncachedAssets());
    EXPECT_EQ(requests().size(), size_t(count));
    look(3);
    EXPECT_FALSE(installer().HasUncachedAssets());

    run(AssetInstaller::uninstallAsync());
    EXPECT_THAT(stored(), testing::IsEmpty());
    look(3);
    EXPECT_EQ(installer().UncachedAssetsCount(), count);
}

TEST_F(AssetInstallerTest, WithoutAListThereIsNothingToInstall) {
    begin();
    expectError("");
    EXPECT_EQ(run(installer().installAsync()), 0);
}
