#include "boot/Install.h"
#include "app/AccountHolder.h"
#include "app/Configs.h"
#include "app/GameRestarter.h"
#include "app/GameRestarterDialog.h"
#include "app/RegularGarbageCollector.h"
#include "app/SceneChanger.h"
#include "app/SoundConfigsParameters.h"
#include "assets/AssetInstaller.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/DefaultAssetBundleCache.h"
#include "assets/SceneResources.h"
#include "avatar/AvatarAssetsCache.h"
#include "base/Format.h"
#include "base/Log.h"
#include "boot/InstallScreen.h"
#include "boot/ReasonablenessTester.h"
#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Pace.h"
#include "engine/Report.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "tables/GameTableStartup.h"
#include "tables/TableResources.h"
#include "ui/covers/Fader.h"
#include "ui/covers/LoadingMark.h"

COMPONENT(Install)

using engine::nextFrame;
using engine::Routine;
using engine::Stream;
using engine::Unit;
using IO::AssetDataBase;
using IO::AssetInstaller;
using Priority = IO::Loader::LoadingPriorityType;
using Title::ResourcesSimpleDialog;
using Title::ResourcesSound;
namespace Preferences = engine::Preferences;

void Install::fields(engine::Fields& f) { f("installScreen_", installScreen_); }

// --- what was chosen

// Each server environment has an installation of its own.
static std::string keyOf(const char* name) { return Configs::getConnectionSettingSaveKeyName(name); }

bool Install::IsFirstInstall() { return Preferences::getInt(keyOf(FULL_INSTALL_SKIP_FALG_KEY)) == 0; }
bool Install::IsAssetUpdateCheck() { return Preferences::getInt("OPTION_IsAssetUpdateCheck") == 1; }

void Install::deleteInstallSkipFlag() {
    if (IsAssetUpdateCheck()) Preferences::setInt(keyOf(FULL_INSTALL_SKIP_FALG_KEY), 0);
}

Install::InstallType Install::getNextInstallType() {
    if (IsFirstInstall()) return InstallType::First;
    const bool isNew = Configs::ExternalAssetVersion() != Preferences::getInt(keyOf(COMMON_ASSET_INSTALL_VERSION_KEY));
    const InstallType asked = NextInstall::installType_g;
    return asked == InstallType::Internal && IsAssetUpdateCheck() && isNew ? InstallType::Update : asked;
}

// --- removal

// The account's file lies among those that are removed.
static void restoreAccount() {
    auto account = Singleton<Config::AccountHolder>::Instance();
    if (account->HashAccount) account->save();
}

void Install::uninstall() {
    deleteInstallSkipFlag();
    AssetInstaller::uninstall();
    restoreAccount();
}

Stream<Unit> Install::uninstallAsync() {
    deleteInstallSkipFlag();
    auto restore = [] { engine::guarded("restoring the account's file", restoreAccount); };
    return AssetInstaller::uninstallAsync()
        .doOnValue([restore](Unit) { restore(); })
        .doOnError([restore](std::exception_ptr) { restore(); });
}

// --- the scene

namespace {

class SleeplessScreen {
public:
    SleeplessScreen() : before_(std::exchange(engine::device().sleepTimeout, -1)) {}
    SleeplessScreen(const SleeplessScreen&) = delete;
    ~SleeplessScreen() { engine::device().sleepTimeout = before_; }

private:
    int before_;
};

}

void Install::started() { start(process()); }

// What can't be listed or downloaded ends all of it here: nothing counts as installed, and the game begins again.
Routine Install::process() {
    try {
        co_await prepare();
        co_await installFlow(getNextInstallType());
    } catch (const std::exception& error) {
        base::logWarning(std::string("the installation has ended: ") + error.what());
        ServiceLocator<GameRestarter>::Instance()->notifyForce("");
        co_return;
    }
    co_await transitionSceneProcess();
}

// A fade stands for its time before it begins. Nobody has to wait for that here: the screen is black, or the bar full.
static Routine fade(float alpha) {
    auto fader = ServiceLocator<::Fx::Fader>::Instance();
    const float before = fader->Alpha();
    fader->play(alpha, 0.5f, false);
    engine::Pace::Work hurry = engine::Pace::hurry();
    while (fader->IsRunning() && fader->Alpha() == before) co_await nextFrame();
    hurry = nullptr;
    co_await fader->fading();
}

Routine Install::prepare() {
    installScreen_->setupFileCounter(0, 0);
    co_await fade(0);

    const engine::Pace::Work hurry = engine::Pace::hurry(); // each step takes a frame
    Common::LoadingMark loading(Common::LoadingEffect::Type::Loading);
    co_await SceneResources::login(false).run();
    IO::Loader::LoadingPriority(Priority::High);
    Singleton<AssetInstaller>::clear();
    if (auto database = Singleton<AssetDataBase>::Instance(); !database->IsValid()) {
        auto lists = database->setupDefaultAsync().bindTo(this).run();
        co_await engine::seconds(0.125);
        co_await lists;
    }
    co_await installScreen_->loadResume().run();
}

Routine Install::installFlow(InstallType type) {
    IO::Loader::LoadingPriority(Priority::High);
    SleeplessScreen awake;
    switch (type) {
    case InstallType::First: co_await firstInstall(); break;
    case InstallType::Diff: co_await deffInstall(false); break;
    case InstallType::Internal: co_await loadInternalFiles(); break;
    case InstallType::Update: co_await deffInstall(true); break;
    }
}

Routine Install::firstInstall() {
    for (;;) {
        if (!co_await installScreen_->openDialogAsync()) {
            co_await loadInternalFiles();
            break;
        }
        co_await engine::seconds(0.25);
        if (installSize_.empty())
            for (int type = 1; type <= ALL_TYPES; type++)
                installSize_.push_back(Singleton<AssetDataBase>::Instance()->getAssetBytes(type));
        const int choice = co_await installScreen_->openSelectDialogAsync(installSize_);
        if (choice >= 0) {
            co_await installFiles(choice + 1, false);
            break;
        }
        co_await engine::seconds(0.25);
    }
    Preferences::setInt(keyOf(FULL_INSTALL_SKIP_FALG_KEY), Configs::InternalAssetVersion());
    Preferences::save();
    co_await installScreen_->openWaitTapDialogAsync("").run();
}

Routine Install::deffInstall(bool isUpdateOnly) {
    auto message = [](const char* key) { return ResourcesSimpleDialog::getMessageStr(key); };
    const std::string question = isUpdateOnly ? message("INSTALL_DIALOG_TITLE_DIFF") : "";
    if (!co_await installScreen_->openYesNoDialogAsync(question)) co_return co_await loadInternalFiles();

    if (!Singleton<AssetInstaller>::Instance()->HasUncachedAssets()) co_await setupInstaller(ALL_TYPES, false, false);
    auto installer = Singleton<AssetInstaller>::Instance();
    if (!installer->HasUncachedAssets()) {
        Singleton<AssetInstaller>::clear();
        co_await installScreen_->openWaitTapDialogAsync(message("INSTALL_DIALOG_DIFF_SKIP")).run();
        co_return co_await loadInternalFiles();
    }
    const float megabytes = std::max(float(installer->UncachedAssetsSize >> 20), 1.f);
    if (!co_await installScreen_->openYesNoDialogAsync(base::format(message("INSTALL_DIALOG_DIFF"), megabytes))) {
        Singleton<AssetInstaller>::clear();
        co_return co_await loadInternalFiles();
    }
    co_await installFiles(ALL_TYPES, isUpdateOnly);
    co_await installScreen_->openWaitTapDialogAsync("").run();
}

// --- files

Routine Install::loadInternalFiles() { return installFiles(1, false, true); }

Routine Install::setupInstaller(int downloadType, bool isUpdateOnly, bool isInternalOnly) {
    Common::LoadingMark loading(Common::LoadingEffect::Type::Loading);
    std::vector<AssetDataBase::ParameterType> types;
    if (isInternalOnly) types.push_back(AssetDataBase::ParameterType::Internal);
    co_await Singleton<AssetInstaller>::Instance()->setupAsync(*Singleton<AssetDataBase>::Instance(), types,
                                                               downloadType, isUpdateOnly);
}

Routine Install::installFiles(int downloadType, bool isUpdateOnly, bool isInternalOnly) {
    engine::Pace::Work hurry = engine::Pace::hurry();
    auto database = Singleton<AssetDataBase>::share();
    auto installer = Singleton<AssetInstaller>::share();
    IO::Loader::LoadingPriority(Priority::High);
    int64_t bytes = 0;
    if (!installer->HasUncachedAssets()) {
        co_await setupInstaller(downloadType, isUpdateOnly, isInternalOnly);
        if (installer->HasUncachedAssets()) bytes = installer->UncachedAssetsSize;
    }

    // Files that are no bundles.
    co_await database->deleteUpdateExternalExt();
    IO::AsyncAssetLoader::Files files =
        co_await IO::AsyncAssetLoader::createUncachedList(database->getExternalExtParams(downloadType), false, false);
    for (auto& [name, param] : files) {
        if (param) bytes += param->FileSize;
        name = Configs::AssetPathConverter()->convertPath(name, "", true);
    }
    if (!files.empty() || installer->HasUncachedAssets()) hurry = nullptr; // the player has something to look at
    if (bytes > 0) co_await checkLackOfDiskSpace(installer->UncachedAssetsSize);

    const double fileCount = double(files.size()), count = fileCount + installer->UncachedAssetsCount();
    installScreen_->setupFileCounter(int(count), 0);
    installScreen_->forceStart();
    const double limit = count + (TableResources::IsLoaded() ? 2 : 3);
    auto progress = std::make_shared<Timer::ProgressValue>(limit, std::numeric_limits<double>::max());
    auto shown = progress->start()
                     .doOnValue([this](double rate) { installScreen_->Percentage(float(rate * 100)); })
                     .bindTo(this)
                     .run();
    auto show = [this, progress](double done) {
        progress->updateNext(done);
        installScreen_->FileCount(int(done));
    };

    IO::Loader::LoadingPriority(Priority::High);
    if (!files.empty()) co_await IO::AsyncAssetLoader::installAssetsAsync(files, true).doOnValue(show).bindTo(this);
    IO::Loader::LoadingPriority(Priority::High);
    if (installer->HasUncachedAssets())
        co_await installer->installAsync()
            .doOnValue([show, fileCount](double done) { show(fileCount + done); })
            .bindTo(this);

    hurry = engine::Pace::hurry();
    co_await loadResidentAssets(progress, count);
    hurry = nullptr; // the bar takes its time
    show(count);
    progress->updateNext(limit);
    co_await shown;
    while (installScreen_->ShowValue() <= 99.9995f) co_await nextFrame();

    if (downloadType >= 2) Preferences::setInt(keyOf(INSTALL_TYPE_KEY), downloadType);
    Preferences::setInt(keyOf(COMMON_ASSET_INSTALL_VERSION_KEY), Configs::ExternalAssetVersion());
    Preferences::save();
}

// Bundles that stay open, and tables. Who needs what can't be opened tells it.
Routine Install::loadResidentAssets(std::shared_ptr<Timer::ProgressValue> progress, double done) {
    co_await RegularGarbageCollector::unloadResources();
    IO::Loader::LoadingPriority(Priority::Midlle);

    auto* converter = Configs::AssetPathConverter();
    std::vector<std::string> names{Config::SoundConfigsParametersAdx::AcfFilePath(),
                                   Config::SoundConfigsParametersAdx::AcbFilePath(),
                                   Common::Avatar::AvatarAssetsCache::AllStatesAnimationControllerPath()};
    for (const char* name : {"pageAssets", "battleAssets", "gameSceneAssets"})
        names.push_back(converter->convertUrl(std::string(name) + IO::AssetPathConverterBase::EXTENSION_NAME));

    auto showFrom = [progress](double done) {
        return [progress, done](float rate) { progress->updateNext(done + rate); };
    };
    co_await Singleton<Core::DefaultAssetBundleCache>::Instance()
        ->load(true, true, true, names, true)
        .doOnValue(showFrom(done))
        .run();
    if (!TableResources::IsLoaded()) co_await TableResources::setupAsync().doOnValue(showFrom(done + 1)).run();
    co_await Singleton<GameTableStartup>::Instance()->setupAsync().doOnValue(showFrom(done + 2)).run();
}

// The player has to make room; there is no other way on.
Routine Install::checkLackOfDiskSpace(int64_t bytes) {
    for (;;) {
        const std::string lack = co_await ReasonablenessTester::lackOfDiskSpace(bytes);
        if (lack.empty()) co_return;
        co_await GameRestarterDialog::create(lack, nullptr).run();
        co_await engine::seconds(1);
    }
}

Routine Install::transitionSceneProcess() {
    ResourcesSound::stopBgm("install");
    Title::ResourcesSimpleWindow::clear();
    co_await fade(1);
    co_await nextFrame();
    IO::Loader::LoadingPriority(Priority::Low);
    SceneChanger::process(NEXT_SCENE_NAME, 0);
    ResourcesSound::clear();
}
