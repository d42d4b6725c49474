/*
 * Keeps the configuration of the process in one file-local `state` and the lasting parts of it in
 * the preferences too. `initialize` comes first: it takes the game's parameters and calls `setup`,
 * which installs an environment and has `loadPerfs` read the account stored for it. The keys of
 * the account contain the host name, so each host has an account of its own, while language and
 * quality are shared by all. What only the game can answer is asked through `param()`, which
 * throws as long as there are no parameters.
 */
#include "app/Configs.h"
#include "app/AppInfo.h"
#include "app/Revision.h"
#include "base/Format.h"
#include "base/Hash.h"
#include "base/NullReference.h"
#include "base/Text.h"
#include "core/Debug.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "platform/CacheAuthorizer.h"

namespace {

// These names are parts of stored keys. After a change to one, whatever was stored under the old
// key is no longer found.
constexpr std::string_view USER_ID_KEY_NAME = "userId:1";
constexpr std::string_view PLAYER_TOKEN_ID_KEY_NAME = "playerToken:1";
constexpr std::string_view USER_HASHCODE_KEY_NAME = "userHashCode:1";
constexpr std::string_view DEBUG_LOGIN_ID_KEY_NAME = "debugLoginId:1";
constexpr std::string_view ASSETS_JSON_KEY_NAME = "assets.json:1";
constexpr std::string_view EXTERNAL_ASSETS_JSON_KEY_NAME = "externalAssets.json:1";
constexpr std::string_view INTERNAL_ASSETS_JSON_KEY_NAME = "localAssets.json:1";
constexpr std::string_view LANGUAGE_ID_KEY_NAME = "lang:1";
constexpr std::string_view QUALITY_RATE_KEY_NAME = "QualityRate";

struct {
    // Owned here. It is null until `initialize`, and later whatever `exchange` puts in.
    std::unique_ptr<Configs::IParameters> param;

    bool isCmpressedWebApiResponse = false, isUseMessagePack = false, isLocalHostDownload = false;
    bool isAssetBundleTableLoad = false, isCacheDownLoad = false, isFirstTime = false;
    bool isEnableDebugMenu = false, isSSLPinning = false;
    float rawTargetFrameRate = 60;
    // Empty until the rate is first read or set; from then on the storage isn't asked again.
    std::optional<float> qualityRate;

    int userId = 0;
    std::string playerToken, userHashCode, debugLoginId;

    std::string webApiHostName, assetHostName, appURL, dbVersion;
    // Without a value until `setup` has run, which `IsDebugMode` tells apart from every named
    // mode.
    std::optional<std::string> bootMode;

    int tableVersion = 0, scriptVersion = 0, inGameAssetVersion = 0;
    int internalAssetVersion = 0, externalAssetVersion = 0;
    std::string internalAssetPath, externalAssetPath;
} state;

// For example "assets.json:1" becomes "Android:assets.json:1".
std::string platformKey(std::string_view name) { return Configs::Platform() + ":" + std::string(name); }

std::string loadPlatformText(std::string_view name) { return AppInfo::loadString(platformKey(name)); }
// An empty text is dropped, so it can't wipe a list or an id that is already stored.
void savePlatformText(std::string_view name, const std::string& text) {
    if (!text.empty()) AppInfo::saveString(platformKey(name), text);
}

std::string relativePath(const std::string& path) { return "file://" + Configs::ApplicationDataPath() + "/.." + path; }

// The reference points into the constant table and stays valid. A number without a row, such as 2
// cast to the enum, throws.
const Configs::Language_& languageOf(Configs::LanguageType id) {
    for (auto& language : Configs::languages_g)
        if (language.id == id) return language;
    throw std::invalid_argument("no such language");
}

// Only the given name is lowered, so the names in the table must be in lower case: "FR" finds
// "fr". For an unknown name the callers differ: `loadPerfs` falls back to the default,
// `setLanguage` throws.
const Configs::Language_* findLanguage(std::string_view name) {
    const std::string lower = base::toLower(name);
    for (auto& language : Configs::languages_g)
        if (lower == language.name) return &language;
    return nullptr;
}

}

// The forwarding methods of the header go through here, so a call that comes too early ends in an
// exception and not in a null dereference.
Configs::IParameters& Configs::param() {
    if (!state.param) [[unlikely]]
        throw base::NullReference("the configuration isn't initialized");
    return *state.param;
}

// --- set-up

void Configs::initialize(std::unique_ptr<IParameters> param) {
    // A second call changes nothing, and the parameters it brought are destroyed with the
    // argument.
    if (state.param) return;
    // Has to come before `setup`: the addresses of the release servers and `loadPerfs` are both
    // reached through `param()`.
    state.param = std::move(param);
    state.isCmpressedWebApiResponse = true;
    state.isUseMessagePack = true;
    state.isLocalHostDownload = state.param->IsLocalHostDownload();
    state.isAssetBundleTableLoad = true;
    state.isCacheDownLoad = true;
    // "pub" makes `IsDebugMode` false, whatever the kind of build.
    setup(ReleaseApiServerURL(), ReleaseAssetServerURL(), "pub", "", "", std::nullopt);
    // Follows `setup`, which is what fills in the host name.
    state.param->tellHost(state.webApiHostName);
    state.isEnableDebugMenu = false;
    state.isSSLPinning = false; // only the developer panel shows it; requests pin by themselves
}

// Swaps the parameters alone; environment, account and switches stay as they are. Once null is put
// in, `param()` throws and `initialize` would work again.
std::unique_ptr<Configs::IParameters> Configs::exchange(std::unique_ptr<IParameters> param) {
    return std::exchange(state.param, std::move(param));
}

bool Configs::IsInitialized() { return state.param != nullptr; }

void Configs::setup(const std::string& webApiHostName, const std::string& assetHostName, const std::string& bootMode,
                    const std::string&, const std::string& apkURL, std::optional<bool> isSSLPinning) {
    state.webApiHostName = webApiHostName;
    state.assetHostName = assetHostName;
    state.bootMode = bootMode;
    state.dbVersion = "0";
    if (isSSLPinning) state.isSSLPinning = *isSSLPinning;
    state.appURL = apkURL;
    setupCache();
    // Comes last, because the host name set above is part of the keys that it reads.
    loadPerfs();
}

void Configs::setupCache() { WebPlayer::CacheAuthorizer().setup(); }

void Configs::loadPerfs() {
    // The three values count as one set: a failure at any of them also discards those read before
    // it.
    try {
        state.playerToken =
            AppInfo::decryptString(AppInfo::loadString(getConnectionSettingSaveKeyName(PLAYER_TOKEN_ID_KEY_NAME)));
        state.userHashCode =
            AppInfo::decryptString(AppInfo::loadString(getConnectionSettingSaveKeyName(USER_HASHCODE_KEY_NAME)));
        state.userId = AppInfo::loadInteger(getConnectionSettingSaveKeyName(USER_ID_KEY_NAME), 0);
    } catch (const std::runtime_error&) {
        // One of them is damaged. Without any the login scene takes the account from its file; with the user id alone
        // it would make a new account.
        state.userId = 0;
        state.playerToken.clear();
        state.userHashCode.clear();
    }
    // Told after a failed read as well, so that the layer below doesn't go on with the token of
    // the former environment.
    param().tellPlayerToken(state.playerToken);
    const std::string stored = AppInfo::loadString(LANGUAGE_ID_KEY_NAME);
    const Language_* language = findLanguage(stored);
    // `setLanguage` also stores the name, so a default that was used once is found next time as if
    // it had been chosen.
    setLanguage(language ? language->id : param().DefaultLanguageId());
}

// --- account

int Configs::UserId() { return state.userId; }
const std::string& Configs::PlayerToken() { return state.playerToken; }
const std::string& Configs::UserHashCode() { return state.userHashCode; }

void Configs::setUserId(int userId, bool isDebug) {
    if (!isDebug) {
        // An unchanged value costs no write.
        if (userId == state.userId) return;
        AppInfo::saveInteger(getConnectionSettingSaveKeyName(USER_ID_KEY_NAME), userId);
    }
    state.userId = userId;
}

void Configs::setPlayerToken(const std::string& token, bool isDebug) {
    if (!isDebug) {
        if (token == state.playerToken) return;
        // Token and hash code are stored encrypted and the user id as a plain integer. `loadPerfs`
        // reads them in the same way, so the two sides must change together.
        AppInfo::saveString(getConnectionSettingSaveKeyName(PLAYER_TOKEN_ID_KEY_NAME), AppInfo::encryptString(token));
    }
    state.playerToken = token;
    // Told in debug mode too, since this is now the token in use.
    param().tellPlayerToken(token);
}

void Configs::setUserHashCode(const std::string& hashCode, bool isDebug) {
    if (!isDebug) {
        if (hashCode == state.userHashCode) return;
        AppInfo::saveString(getConnectionSettingSaveKeyName(USER_HASHCODE_KEY_NAME), AppInfo::encryptString(hashCode));
    }
    state.userHashCode = hashCode;
}

bool Configs::HasAccount() {
    // Asks the storage and not memory, so an account set in debug mode doesn't count. One missing
    // key is enough for false.
    for (auto name : {PLAYER_TOKEN_ID_KEY_NAME, USER_ID_KEY_NAME, USER_HASHCODE_KEY_NAME})
        if (!AppInfo::hasKey(getConnectionSettingSaveKeyName(name))) return false;
    return true;
}

void Configs::resetPlayerToken() {
    // The keys are those of the current environment; accounts stored for other hosts stay.
    for (auto name : {PLAYER_TOKEN_ID_KEY_NAME, USER_ID_KEY_NAME, USER_HASHCODE_KEY_NAME})
        engine::Preferences::erase(getConnectionSettingSaveKeyName(name));
    state.playerToken.clear();
    state.userId = 0;
    state.userHashCode.clear();
}

std::string Configs::DebugLoginId() {
    // Three sources in order: memory, the storage, and an id made from a hash of the device id.
    // The made one goes through the setter and is stored, so later processes find it instead of
    // making another.
    if (state.debugLoginId.empty()) state.debugLoginId = loadPlatformText(DEBUG_LOGIN_ID_KEY_NAME);
    if (state.debugLoginId.empty())
        DebugLoginId("i" + base::FormatArg(base::hashName(UniqueDeviceId()).value).text("X"));
    return state.debugLoginId;
}
void Configs::DebugLoginId(const std::string& id) {
    if (id.empty()) return;
    savePlatformText(DEBUG_LOGIN_ID_KEY_NAME, id);
    state.debugLoginId = id;
}

std::string Configs::getConnectionSettingSaveKeyName(std::string_view name) {
    // With the host "h", the user id has the key "h:Android:userId:1#" in a release build. In
    // other builds the version follows without a separator: "0" gives "h:Android:userId:10".
    return state.webApiHostName + ":" + platformKey(name) + (AppInfo::IsRelease() ? "#" : state.dbVersion);
}

// --- environment and versions

const std::string& Configs::WebApiHostName() { return state.webApiHostName; }
const std::string& Configs::AssetHostName() { return state.assetHostName; }
// The boot mode decides once there is one; before that the kind of build does.
bool Configs::IsDebugMode() { return state.bootMode ? *state.bootMode == "dev" : !AppInfo::IsRelease(); }
const std::string& Configs::AppURL() { return state.appURL; }
void Configs::AppURL(const std::string& url) { state.appURL = url; }

int Configs::TableVersion() { return state.tableVersion; }
void Configs::TableVersion(int version) { state.tableVersion = version; }
int Configs::ScriptVersion() { return state.scriptVersion; }
void Configs::ScriptVersion(int version) { state.scriptVersion = version; }
int Configs::InGameAssetVersion() { return state.inGameAssetVersion; }
void Configs::InGameAssetVersion(int version) { state.inGameAssetVersion = version; }
int Configs::InternalAssetVersion() { return state.internalAssetVersion; }
void Configs::InternalAssetVersion(int version) {
    // Path and version are set together here, so the path is still empty while no version has been
    // set.
    state.internalAssetPath = "rev/";
    state.internalAssetVersion = version;
}
int Configs::ExternalAssetVersion() { return state.externalAssetVersion; }
void Configs::ExternalAssetVersion(int version) {
    // The path follows from the version: any version but 0, say 7, gets the common folder.
    state.externalAssetPath = version == 0 ? "" : "common/";
    state.externalAssetVersion = version;
}
const std::string& Configs::InternalAssetPath() { return state.internalAssetPath; }
const std::string& Configs::ExternalAssetPath() { return state.externalAssetPath; }
int Configs::RevisionNo() { return Revision::NUMBER; }

std::string Configs::FileListJSON() { return loadPlatformText(ASSETS_JSON_KEY_NAME); }
void Configs::FileListJSON(const std::string& json) { savePlatformText(ASSETS_JSON_KEY_NAME, json); }
std::string Configs::ExternalFileListJSON() { return loadPlatformText(EXTERNAL_ASSETS_JSON_KEY_NAME); }
void Configs::ExternalFileListJSON(const std::string& json) { savePlatformText(EXTERNAL_ASSETS_JSON_KEY_NAME, json); }
std::string Configs::InternalFileListJSON() { return loadPlatformText(INTERNAL_ASSETS_JSON_KEY_NAME); }
void Configs::InternalFileListJSON(const std::string& json) { savePlatformText(INTERNAL_ASSETS_JSON_KEY_NAME, json); }

// --- paths

std::string Configs::ApplicationDataPath() { return engine::Files::packagedPath(); }
std::string Configs::PersistentDataPath() { return engine::Files::persistentPath(); }
std::string Configs::ApplicationTemporaryCachePath() { return engine::Files::temporaryPath(); }
std::string Configs::ApplicationStreamingAssetsPath() { return LocalHostDownloadBase(); }
std::string Configs::JsonFilePath() { return relativePath(param().RelativeJsonFilePath()); }
std::string Configs::MsgpackFilePath() { return relativePath(param().RelativeMsgpackFilePath()); }
std::string Configs::VersionFilePath() { return relativePath(param().RelativeVersionFilePath()); }
// In a jar address "!/" parts the archive from the path inside it, so this only works where the
// packaged path is an archive.
std::string Configs::LocalHostDownloadBase() { return "jar:file://" + ApplicationDataPath() + "!/assets"; }

// --- switches

bool Configs::IsCmpressedWebApiResponse() { return state.isCmpressedWebApiResponse; }
void Configs::IsCmpressedWebApiResponse(bool on) { state.isCmpressedWebApiResponse = on; }
bool Configs::IsUseMessagePack() { return state.isUseMessagePack; }
void Configs::IsUseMessagePack(bool on) { state.isUseMessagePack = on; }
bool Configs::IsLocalHostDownload() { return state.isLocalHostDownload; }
void Configs::IsLocalHostDownload(bool on) { state.isLocalHostDownload = on; }
bool Configs::IsAssetBundleTableLoad() { return state.isAssetBundleTableLoad; }
void Configs::IsAssetBundleTableLoad(bool on) { state.isAssetBundleTableLoad = on; }
bool Configs::IsCacheDownLoad() { return state.isCacheDownLoad; }
void Configs::IsCacheDownLoad(bool on) { state.isCacheDownLoad = on; }
bool Configs::IsFirstTime() { return state.isFirstTime; }
void Configs::IsFirstTime(bool on) { state.isFirstTime = on; }
bool Configs::IsEnableDebugMenu() { return state.isEnableDebugMenu; }
void Configs::IsEnableDebugMenu(bool on) { state.isEnableDebugMenu = on; }
bool Configs::IsSSLPinning() { return state.isSSLPinning; }
void Configs::IsSSLPinning(bool on) { state.isSSLPinning = on; }
// Not a part of `state`: the flag lives in `Debug`, and with no copy here the two can't disagree.
bool Configs::IsEnableDebugLog() { return Debug::isDebugBuild(); }
void Configs::IsEnableDebugLog(bool on) { Debug::isDebugBuild(on); }

// --- display

float Configs::TargetFrameRate() {
    // Zero or a negative rate means that none is asked for. `RawTargetFrameRate` still gives that
    // number as it was set.
    return state.rawTargetFrameRate > 0 ? state.rawTargetFrameRate : AppInfo::DisplayRefreshRate();
}
float Configs::RawTargetFrameRate() { return state.rawTargetFrameRate; }
void Configs::RawTargetFrameRate(float rate) { state.rawTargetFrameRate = rate; }

// Stored as 1 to 1000, so that 0 means that nothing was chosen.
float Configs::CurrentQualityRate() {
    if (!state.qualityRate) {
        const int stored = AppInfo::loadInteger(QUALITY_RATE_KEY_NAME, 0);
        // 1 gives 0, 1000 gives 1, and 500 gives 499/999, about 0.4995. With nothing chosen the
        // rate is the full 1. The clamp keeps a stored number outside 1 to 1000 within range.
        state.qualityRate = stored == 0 ? 1.0f : std::clamp(float(stored - 1) / 999, 0.0f, 1.0f);
    }
    return *state.qualityRate;
}
void Configs::setQualityRate(float value) {
    // An empty optional equals no number, so the first call in a process saves even if the rate
    // was never read.
    if (state.qualityRate == value) return;
    state.qualityRate = std::clamp(value, 0.0f, 1.0f);
    // The reverse of the reading: 0 is stored as 1 and 1 as 1000, so a chosen rate never looks
    // like the 0 for nothing chosen.
    AppInfo::saveInteger(QUALITY_RATE_KEY_NAME, base::toInteger<int>(*state.qualityRate * 999 + 1));
}

// --- language

void Configs::setLanguage(LanguageType languageType) {
    // Looked up first, so that an unknown id throws before the parameters or the storage have
    // changed.
    const Language_& language = languageOf(languageType);
    param().setLanguage(languageType);
    // The name is stored and not the number, since `loadPerfs` looks it up with `findLanguage`.
    AppInfo::saveString(LANGUAGE_ID_KEY_NAME, language.name);
}

void Configs::setLanguage(std::string_view name) {
    const Language_* language = findLanguage(name);
    if (!language) throw std::invalid_argument("no language has this name");
    setLanguage(language->id);
}
