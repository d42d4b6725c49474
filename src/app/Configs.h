/*
 * Offers the configuration as static calls, so that code can ask for it without holding an object.
 * Behind them stand two kinds of answers: values kept in the source file, and forwards to the
 * `IParameters` that the game implements. The forwards go through `param()` and so throw until
 * `initialize` has received an implementation. Getter and setter of a value mostly share one name:
 * without an argument it reads, with one it writes.
 */
#pragma once
#include "base/OrderedMap.h"
#include "engine/Math.h"
#include "engine/Ref.h"
#include <optional>
#include <string>
#include <string_view>

// Declared only, because the header passes these classes on by pointer or `Ref`. Code that uses
// their members includes their own headers.
class SessionKeeperBase;
namespace IO {
class AssetDataBaseUpdaterBase;
class AssetPathConverterBase;
}
namespace SocialService {
class SocialServiceUtility;
}
namespace Sound {
class CorePlayer;
}
namespace WebApi {
class DestinationReceptorBase;
}

// The configuration of the process: the server environment in use with its account, the data versions that the server
// names, and what the game itself answers through `IParameters`. It survives every restart.
class Configs {
public:
    enum class LoadTarget { Local, Embedded, Server };
    // The numbers are ids with gaps: 2 and 3 name no language, so an id can't serve as an index
    // into `languages_g`.
    enum class LanguageType { JP = 0, EN = 1, CH = 4, FR = 5, IT = 6, DE = 7, ES = 8 };

    // One row ties the id to the name that is stored and to the name that the boot panel shows.
    struct Language_ {
        LanguageType id;
        const char* name;      // "jp"
        const char* upperName; // "JP"
    };
    // The boot panel lists the rows in this order and takes the chosen index as a row number. A
    // new `LanguageType` needs a row here, or `setLanguage` throws for it.
    static constexpr Language_ languages_g[] = {
        {LanguageType::JP, "jp", "JP"}, {LanguageType::EN, "en", "EN"}, {LanguageType::CH, "ch", "CH"},
        {LanguageType::FR, "fr", "FR"}, {LanguageType::IT, "it", "IT"}, {LanguageType::DE, "de", "DE"},
        {LanguageType::ES, "es", "ES"},
    };

    // What differs from game to game.
    class IParameters {
    public:
        // Virtual because `Configs` owns the parameters through a pointer to this base and deletes
        // them through it.
        virtual ~IParameters() = default;
        // A game overrides these values only where it wants others; the pure functions below it
        // has to answer itself.
        virtual float WebApiTimeOut() const { return 30; }
        virtual float FileDownloadTimeOut() const { return 60; }
        virtual float RtcConnectTimeOut() const { return 15; }
        virtual int SleepTimeOut() const { return -2; } // as the system likes; -1 = never
        virtual bool IsForceDisconnectWeb() const { return false; }
        // `initialize` asks for both release addresses, so they must be ready when the object is
        // handed over.
        virtual std::string ReleaseApiServerURL() const = 0;
        virtual std::string ReleaseAssetServerURL() const = 0;
        virtual std::string RelativeJsonFilePath() const = 0;
        virtual std::string RelativeMsgpackFilePath() const = 0;
        virtual std::string RelativeVersionFilePath() const = 0;
        virtual std::string BundleIdentifier() const = 0;
        virtual LoadTarget AssetLoadTarget() const = 0;
        virtual LoadTarget TableLoadTarget() const = 0;
        virtual LoadTarget ScriptLoadTarget() const = 0;
        // Name and id stand for the same language, and the implementation has to keep them in
        // step. `Configs` changes them through `setLanguage` below.
        virtual std::string Language() const = 0;
        virtual void Language(const std::string& language) = 0;
        virtual LanguageType LanguageId() const = 0;
        virtual void LanguageId(LanguageType language) = 0;
        // Used when the stored name fits no language. It needs a row in `languages_g`, otherwise
        // `loadPerfs` throws.
        virtual LanguageType DefaultLanguageId() const = 0;
        virtual std::string UniqueDeviceId() const = 0;
        virtual std::string DefaultUserAgent() const = 0;
        virtual int BaseScreenWidth() const = 0;
        virtual int BaseScreenHeight() const = 0;
        virtual std::string DevReceptionServerHost() const = 0;
        virtual std::string PubReceptionServerHost() const = 0;
        virtual engine::Ref<SessionKeeperBase> SessionKeeper() const = 0;
        // A plain pointer leaves the ownership with the implementation, so the object must outlive
        // its use by the callers.
        virtual WebApi::DestinationReceptorBase* DestinationReceptor() const = 0;
        virtual IO::AssetDataBaseUpdaterBase* AssetDataBaseUpdater() const = 0;
        virtual engine::Ref<Sound::CorePlayer> SoundCorePlayer() const = 0;
        virtual IO::AssetPathConverterBase* AssetPathConverter() const = 0;
        virtual SocialService::SocialServiceUtility* SocialServiceUtility() const = 0;
        virtual base::OrderedMap<int, std::string> ButtonParticles() const = 0; // by Fx::ButtonParticleManager's types
        virtual void resetSessionKeeper() = 0;
        virtual void setLoadTargets(LoadTarget asset, LoadTarget table, LoadTarget script) = 0;
        virtual void setLanguage(LanguageType language) = 0;
        virtual std::string getMessageStr(std::string_view id) const = 0;
        virtual std::string getErrorMessageStr(std::string_view id) const = 0;
        // Read once, by `initialize`. From then on the switch of the same name in `Configs`
        // decides.
        virtual bool IsLocalHostDownload() const = 0;
        // The system below the game makes calls of its own: these are for them.
        virtual void tellHost(const std::string&) const {}
        // Called whenever an account is loaded or another token is set, in debug mode too. The
        // empty body lets a game do without it.
        virtual void tellPlayerToken(const std::string&) const {}
    };

    // Set-up. `initialize` counts once and installs the release environment.
    static void initialize(std::unique_ptr<IParameters> param);
    // The caller owns what it gets back. Null is accepted and leaves the configuration
    // uninitialized.
    static std::unique_ptr<IParameters> exchange(std::unique_ptr<IParameters> param); // gives the former ones
    static bool IsInitialized();
    static void checkInit() {}
    // Ends by loading the account stored for the new environment, so values that were set in debug
    // mode are lost. `isSSLPinning` without a value keeps the present switch.
    static void setup(const std::string& webApiHostName, const std::string& assetHostName, const std::string& bootMode,
                      const std::string& dbVersion, const std::string& apkURL, std::optional<bool> isSSLPinning);
    static void setupCache();
    static void loadPerfs(); // the account that is stored for this environment, and the language

    // Account. In debug mode only the memory changes; what is stored stays.
    static int UserId();
    // A reference to the live value, which changes with the next setter or `loadPerfs`. Copy it to
    // keep the former token.
    static const std::string& PlayerToken();
    static const std::string& UserHashCode();
    static void setUserId(int userId, bool isDebug);
    static void setPlayerToken(const std::string& token, bool isDebug);
    static void setUserHashCode(const std::string& hashCode, bool isDebug);
    // True only if token, user id and hash code each have a stored key for this environment.
    static bool HasAccount();
    // Removes user id and hash code along with the token, from memory and from the storage.
    static void resetPlayerToken();
    // Reading can write: where no id exists yet, one is made from the device id and stored.
    static std::string DebugLoginId();
    static void DebugLoginId(const std::string& id);
    // Host and platform stand before the name and a mark of the build after it, so the same name
    // leads to another entry on another host.
    static std::string getConnectionSettingSaveKeyName(std::string_view name);

    // Environment
    static const std::string& WebApiHostName();
    static const std::string& AssetHostName();
    static bool IsDebugMode();
    static const std::string& AppURL();
    static void AppURL(const std::string& url);
    // The release address as the game names it, whatever environment is in use; `WebApiHostName`
    // gives the one in use.
    static std::string ReleaseApiServerURL() { return param().ReleaseApiServerURL(); }
    static std::string ReleaseAssetServerURL() { return param().ReleaseAssetServerURL(); }
    static std::string DevReceptionServerHost() { return param().DevReceptionServerHost(); }
    static std::string PubReceptionServerHost() { return param().PubReceptionServerHost(); }

    // Versions
    static int TableVersion();
    // The versions are held in memory only: a new process starts at 0 until they are set again.
    static void TableVersion(int version);
    static int ScriptVersion();
    static void ScriptVersion(int version);
    static int InGameAssetVersion();
    static void InGameAssetVersion(int version);
    static int InternalAssetVersion();
    // Also sets `InternalAssetPath`.
    static void InternalAssetVersion(int version);
    static int ExternalAssetVersion();
    // Also sets `ExternalAssetPath`, which depends on whether the version is 0.
    static void ExternalAssetVersion(int version);
    static const std::string& InternalAssetPath();
    static const std::string& ExternalAssetPath();
    static int RevisionNo();
    // Three names for the one number built into the program, so they can't differ.
    static int TableRevisionNo() { return RevisionNo(); }
    static int ClientRevisionNo() { return RevisionNo(); }
    static int ServerRevisionNo() { return RevisionNo(); }

    // Lists of installed files. An empty text never replaces one.
    static std::string FileListJSON();
    static void FileListJSON(const std::string& json);
    static std::string ExternalFileListJSON();
    static void ExternalFileListJSON(const std::string& json);
    static std::string InternalFileListJSON();
    static void InternalFileListJSON(const std::string& json);

    // Paths
    static std::string Platform() { return "Android"; } // stored keys and server folders are named with it
    static std::string ApplicationDataPath();
    static std::string PersistentDataPath();
    static std::string ApplicationTemporaryCachePath();
    static std::string ApplicationStreamingAssetsPath();
    // This and the next two are file addresses, made from the packaged path and the relative path
    // that the game gives.
    static std::string JsonFilePath();
    static std::string MsgpackFilePath();
    static std::string VersionFilePath();
    static std::string LocalHostDownloadBase();

    // Switches
    static bool IsCmpressedWebApiResponse();
    // The switches aren't stored: a change lasts until the process ends or something sets it
    // again.
    static void IsCmpressedWebApiResponse(bool on);
    static bool IsUseMessagePack();
    static void IsUseMessagePack(bool on);
    static bool IsLocalHostDownload();
    static void IsLocalHostDownload(bool on);
    static bool IsAssetBundleTableLoad();
    static void IsAssetBundleTableLoad(bool on);
    static bool IsCacheDownLoad();
    static void IsCacheDownLoad(bool on);
    static bool IsFirstTime();
    static void IsFirstTime(bool on);
    static bool IsEnableDebugMenu();
    static void IsEnableDebugMenu(bool on);
    static bool IsSSLPinning();
    static void IsSSLPinning(bool on);
    static bool IsEnableDebugLog();
    // Sets the flag in `Debug` itself, so it acts on everything that asks there.
    static void IsEnableDebugLog(bool on);

    // Display
    static float TargetFrameRate(); // the display's own where none is asked for
    static float RawTargetFrameRate();
    static void RawTargetFrameRate(float rate);
    // Zero or less leaves the rate to the display.
    static void setTargetFrameRate(float value) { RawTargetFrameRate(value); }
    static int BaseScreenWidth() { return param().BaseScreenWidth(); }
    static int BaseScreenHeight() { return param().BaseScreenHeight(); }
    // The casts come before the division: 1920 by 1080 gives about 1.78, where whole numbers would
    // give 1. The height must not be 0.
    static float BaseAspect() { return float(BaseScreenWidth()) / float(BaseScreenHeight()); }
    static engine::Vector2 BaseScreenSize() { return {float(BaseScreenWidth()), float(BaseScreenHeight())}; }
    static float CurrentQualityRate();
    // Values outside 0 to 1 are clamped, and the result is stored for later processes.
    static void setQualityRate(float value);

    // What the game's parameters answer
    static float WebApiTimeOut() { return param().WebApiTimeOut(); }
    static float FileDownloadTimeOut() { return param().FileDownloadTimeOut(); }
    static float RtcConnectTimeOut() { return param().RtcConnectTimeOut(); }
    static int SleepTimeOut() { return param().SleepTimeOut(); }
    static bool IsForceDisconnectWeb() { return param().IsForceDisconnectWeb(); }
    static std::string BundleIdentifier() { return param().BundleIdentifier(); }
    static LoadTarget AssetLoadTarget() { return param().AssetLoadTarget(); }
    static LoadTarget TableLoadTarget() { return param().TableLoadTarget(); }
    static LoadTarget ScriptLoadTarget() { return param().ScriptLoadTarget(); }
    static void setLoadTargets(LoadTarget asset, LoadTarget table, LoadTarget script) {
        param().setLoadTargets(asset, table, script);
    }
    static std::string UniqueDeviceId() { return param().UniqueDeviceId(); }
    static std::string DefaultUserAgent() { return param().DefaultUserAgent(); }
    static engine::Ref<SessionKeeperBase> SessionKeeper() { return param().SessionKeeper(); }
    static void resetSessionKeeper() { param().resetSessionKeeper(); }
    // This pointer and the others below are borrowed: callers must not delete them.
    static WebApi::DestinationReceptorBase* DestinationReceptor() { return param().DestinationReceptor(); }
    static IO::AssetDataBaseUpdaterBase* AssetDataBaseUpdater() { return param().AssetDataBaseUpdater(); }
    static engine::Ref<Sound::CorePlayer> SoundCorePlayer() { return param().SoundCorePlayer(); }
    static IO::AssetPathConverterBase* AssetPathConverter() { return param().AssetPathConverter(); }
    static SocialService::SocialServiceUtility* SocialServiceUtility() { return param().SocialServiceUtility(); }
    static base::OrderedMap<int, std::string> ButtonParticles() { return param().ButtonParticles(); }

    // Language and texts. Every text that a player reads passes through `getMessageStr`.
    static std::string Language() { return param().Language(); }
    static LanguageType LanguageId() { return param().LanguageId(); }
    // Also stores the choice, so that `loadPerfs` finds it in the next process.
    static void setLanguage(LanguageType languageType);
    // Upper and lower case are alike: "EN" serves as well as "en".
    static void setLanguage(std::string_view name); // throws for a name of no language
    static std::string getMessageStr(std::string_view id) { return param().getMessageStr(id); }
    static std::string getErrorMessageStr(std::string_view id) { return param().getErrorMessageStr(id); }

private:
    static IParameters& param(); // throws before `initialize`
};
