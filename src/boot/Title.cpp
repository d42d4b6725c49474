/*
 * Runs the title scene from its covered start to the change to the next scene. setupImple readies
 * sound and background behind a cover, lifts it and starts the UI. From there control passes by
 * callbacks through checkTerms, transitionScene, the login, loggedIn and toInstallation.
 * Background and title call come from a table of periods where the server's assets are usable,
 * else from packaged defaults. The agreement to the terms is recorded here only at the very end,
 * after a successful login.
 */
#include "boot/Title.h"
#include "app/AccountHolder.h"
#include "app/Configs.h"
#include "app/LoginHostSelector.h"
#include "app/ResolutionAdjuster.h"
#include "app/SceneChanger.h"
#include "app/SessionKeeper.h"
#include "assets/AssetDataBase.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "boot/Install.h"
#include "boot/Login.h"
#include "boot/ResourcesSimpleWindow.h"
#include "boot/ResourcesSound.h"
#include "boot/TitleUI.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"
#include "engine/files/Bundle.h"
#include "engine/files/Preferences.h"
#include "platform/Native.h"
#include "platform/NetworkNative.h"
#include "platform/SafeAreaPlugin.h"
#include "tables/PreGame_Title_BaseTableAccessor.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/covers/Fader.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/UniversalFader.h"

namespace Title {

using engine::nextFrame;
using engine::Ref;
using engine::Routine;
using Effect = Common::LoadingEffect::Type;

COMPONENT(Title)

static constexpr const char* nextSceneName_g = "install";
// Only names that begin with this are loaded from asset bundles; loadBgTemplate takes the packaged
// default for others.
static constexpr const char* bgPrefix_g = "gtl"; // of backgrounds that come from the server

static bool isOptionOn(const char* name) { return engine::Preferences::getInt("OPTION_" + std::string(name)) == 1; }

void Title::fields(engine::Fields& f) { f("ui_", ui_); }

void Title::created() {
    // Covers the scene at once. setupImple lifts this fader when its own cover is up.
    ServiceLocator<Fx::Fader>::Instance()->play(1, 0, false);
    ResolutionAdjuster::DefaultResolution::initialize();
    SafeAreaPlugin::reset();
}

void Title::started() { start(setupImple()); }
void Title::destroyed() { Singleton<PreGame_Title_BaseTableAccessor>::clear(); }

Routine Title::setupImple() {
    ui_->setup([this] { checkTerms(); });
    auto* cover = Foreground::Instance()->UniversalFader();
    cover->play(1, 0, nullptr, true, true);
    auto loading = Common::showLoading(Effect::Loading);
    co_await nextFrame();

    // Comes after the other cover has been up for a frame; lifting the fader earlier would show
    // the unfinished screen.
    ServiceLocator<Fx::Fader>::Instance()->play(0, 0, false);
    ResourcesSound::setup();
    // Must follow setup, which creates the core: without one the call does nothing. It also
    // replaces the unmuted volumes that the core's own set-up chose.
    ResourcesSound::setVolume(isOptionOn("IsTitleSoundMute"));
    Core::SafeArea::AutoSafeAreaRectTransform::setForceSet9x16(isOptionOn("IsForce9x16Mode"));
    std::string background = DEFAULT_BG_TEMPLATE_NAME, call = DEFAULT_TITLECALL_ID;
    using DataBase = Singleton<IO::AssetDataBase>;
    // Valid() is asked before Instance(), so that the check itself doesn't reach for a database
    // that isn't there.
    if (Configs::ExternalAssetVersion() != 0 && DataBase::Valid() && DataBase::Instance()->IsValid())
        getTitleResourceName(background, call);
    // Runs alongside the sound set-up and is awaited below, so the music can start before the
    // background is ready.
    engine::Run loadingBackground = start(loadBgTemplate(background));

    co_await engine::until([] { return ResourcesSound::isReadyBgm("title"); });
    ResourcesSound::playBgm("title");
    co_await loadingBackground;
    cover->play(0, 0.5f, nullptr, true, true);
    co_await cover->fading();
    co_await engine::until([&] { return ResourcesSound::isReadyVoice(call); });
    loading->end();
    ResourcesSound::playVoice(call);
    ui_->start();
}

// --- what today's title looks and sounds like

static std::string anyOf(const ParameterTable::IArray<std::string>& list) {
    // The upper bound is exclusive: three entries give the indexes 0 to 2. The empty list is
    // handled first, as it has no entry to pick.
    return list.Count() == 0 ? "" : list[engine::Random::range(0, list.Count())];
}

// The first row in the table's key order whose period holds the current time decides; later rows
// aren't looked at, even where they overlap. With no such row the defaults stay.
void Title::getTitleResourceName(std::string& bgTemplateName, std::string& titlecallId) {
    bgTemplateName = DEFAULT_BG_TEMPLATE_NAME;
    titlecallId = DEFAULT_TITLECALL_ID;
    const base::DateTime now = Timer::ServerClock::CurrentJP();
    auto table = Singleton<PreGame_Title_BaseTableAccessor>::Instance();
    for (const std::string& key : table->Keys()) {
        try {
            const auto start = Timer::Statics::getJPTimeFromTableStr(table->getStartAt(key));
            const auto end = Timer::Statics::getJPTimeFromTableStr(table->getEndAt(key));
            // The start belongs to the period and the end doesn't: of two rows that meet at 12:00,
            // only the later one counts at 12:00.
            if (now < start || end <= now) continue;
        } catch (const base::DateFormatError&) {
            // A date that can't be read drops its own row, not the search.
            continue;
        }
        const std::string model = anyOf(table->getModelNames(key)), call = anyOf(table->getSeIds(key));
        // The two fall back separately: a model without the prefix leaves the default background,
        // while the call of the same row still counts.
        if (model.starts_with(bgPrefix_g)) bgTemplateName = model;
        if (!call.empty()) titlecallId = call;
        return;
    }
}

Routine Title::loadBgTemplate(std::string name) {
    IO::Loader::LoadingPriority(IO::Loader::LoadingPriorityType::Midlle);
    if (name.starts_with(bgPrefix_g)) {
        const std::string path = Configs::AssetPathConverter()->convertAssetBundlePath(name);
        auto load = IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Object>(path, name).timeout(10).run();
        co_await load;
        // A load that ends in an error falls through to the packaged background. One that ends
        // without a result hands null to setBG.
        if (!load.error()) {
            ui_->setBG(load.result() ? load.result()->get() : nullptr);
            co_return;
        }
    }
    auto packaged = engine::Resources::loadAsync(DEFAULT_BG_TEMPLATE_NAME, typeid(engine::Object));
    co_await packaged;
    ui_->setBG(dynamic_cast<engine::Object*>(packaged->result().get()));
}

// --- after the tap

void Title::checkTerms() {
    // A refused account comes before the terms. Once it is set aside the check starts over, so the
    // terms are considered again for what follows.
    if (Config::AccountHolder::IsRefused())
        return ui_->askNewAccount([this] {
            Singleton<Config::AccountHolder>::Instance()->setAside();
            checkTerms();
        });
    if (ServiceLocator<Config::SessionKeeper>::Instance()->IsAgreeTerms ||
        Singleton<Boot::LoginHostSelector>::Instance()->IsDebugLogin())
        return transitionScene();
    ui_->processTerms([this] { transitionScene(); }, nullptr);
}

void Title::transitionScene() {
    ui_->end();
    ResourcesSound::playSe("confirm");
    ResourcesSimpleWindow::clear();
    ServiceLocator<Fx::Fader>::Instance()->setColor(0, 0, 0);
    auto connecting = Common::showLoading(Effect::Connecting);
    // Bound to this object, since the callback uses it.
    Singleton<Boot::LoginHostSelector>::Instance()->login().bindTo(this).subscribe([=, this](bool isSucceeded) {
        // Ended before the result is looked at, so the mark goes away after a failure too.
        connecting->end();
        loggedIn(isSucceeded);
    });
}

void Title::loggedIn(bool isSucceeded) {
    // Nothing below runs after a failed login: the account isn't saved and the terms aren't
    // recorded.
    if (!isSucceeded) return Login::restart();
    const bool wantsPush = isOptionOn("IsPushNotification");
    NetworkNative::createRegistrationId();
    // Captures only the flag, not this object, because the scene may be gone when the timer fires.
    // The token is registered in either case, and then unsubscribed where the player doesn't want
    // push messages.
    engine::timer(3).subscribe([wantsPush](int64_t) {
        NetworkNative::registerNotificationToken();
        if (!wantsPush) NetworkNative::unsubscribeNotification();
    });
    Native::initPurchase(Configs::WebApiHostName(), Configs::PlayerToken());
    // One wanted kind is enough: with push off, analysis on and no permission, the warning
    // appears. Its callback goes on to the installation, so it only delays the way there.
    const bool wantsAny = wantsPush || isOptionOn("IsAnalyzeNotification");
    if (wantsAny && !Native::CheckPermissionOfNotification())
        ui_->createNotificationWarning([this] { toInstallation(); });
    else
        toInstallation();
}

void Title::toInstallation() {
    Singleton<Config::AccountHolder>::Instance()->save();
    ResourcesSound::stopBgm("title");
    // The scene changes in the callback of the fade, when the screen is covered. That callback
    // captures nothing, so it doesn't depend on this object.
    ServiceLocator<Fx::Fader>::Instance()->play(1, 0.3f, false, [] {
        NextInstall::setInstallType(NextInstall::InstallType::Internal);
        SceneChanger::process(nextSceneName_g, 0);
        auto keeper = ServiceLocator<Config::SessionKeeper>::Instance();
        // Also reached by a debug login that skipped the terms, which is then recorded as agreed.
        // The check leaves an earlier agreement as it is.
        if (!keeper->IsAgreeTerms) keeper->agreeTerms();
        if (keeper->IsMigratable) keeper->finishMigratable();
    });
}

}
