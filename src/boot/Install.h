#pragma once
#include "app/NextInstall.h"
#include "core/ComponentEx.h"
#include "core/time/ProgressValue.h"

class InstallScreen;

// The scene "install": finds out what to install, asks the player, brings all of it to the device, opens what the game
// always needs, and leads on to the game. Whatever interrupts it, the next start goes on where it was.
class Install : public ComponentEx {
public:
    static constexpr const char* NEXT_SCENE_NAME = "game";

    using InstallType = NextInstall::InstallType;
    enum class InstallSizeType { MIN, MIDDLE, MAX };

    static bool IsFirstInstall();
    static bool IsAssetUpdateCheck(); // the player's option
    static InstallType getNextInstallType();
    static void deleteInstallSkipFlag(); // the next installation is a first one again, where the option is on

    // Removes all that was downloaded. The account stays.
    static void uninstall();
    static engine::Stream<engine::Unit> uninstallAsync();

    void started() override;
    void fields(engine::Fields& f) override;

private:
    static constexpr const char* FULL_INSTALL_SKIP_FALG_KEY = "FULL_INSTALL_SKIP_FALG_KEY";
    static constexpr const char* INSTALL_TYPE_KEY = "INSTALL_TYPE_KEY";
    static constexpr const char* COMMON_ASSET_INSTALL_VERSION_KEY = "COMMON_ASSET_INSTALL_VERSION_KEY";
    static constexpr int ALL_TYPES = 3; // as a download type: everything

    engine::Routine process();
    engine::Routine prepare();
    engine::Routine installFlow(InstallType type);
    engine::Routine firstInstall();
    engine::Routine deffInstall(bool isUpdateOnly);
    engine::Routine loadInternalFiles();
    // Up to a download type; without `isInternalOnly` from all lists.
    engine::Routine installFiles(int downloadType, bool isUpdateOnly, bool isInternalOnly = false);
    engine::Routine setupInstaller(int downloadType, bool isUpdateOnly, bool isInternalOnly);
    engine::Routine loadResidentAssets(std::shared_ptr<Timer::ProgressValue> progress, double done);
    engine::Routine checkLackOfDiskSpace(int64_t bytes);
    engine::Routine transitionSceneProcess();

    engine::Ref<InstallScreen> installScreen_;
    std::vector<int64_t> installSize_; // of the three download types, once it is known
};
