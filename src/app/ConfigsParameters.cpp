/*
 * Answers for the game what `Configs` asks through its parameters. Addresses and the package name
 * come from the deployment, device facts from `NetworkNative`, and texts from the message tables.
 * Services are fetched from their locator or singleton at each call, so this class holds no
 * pointers to them. Load targets and the language are kept in the object itself.
 */
#include "app/ConfigsParameters.h"
#include "app/AssetPathConverter.h"
#include "app/DestinationReceptor.h"
#include "app/OptionParameters.h"
#include "app/SessionKeeper.h"
#include "assets/AssetDataBaseUpdaterBase.h"
#include "assets/Loader.h"
#include "base/Deployment.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "platform/NetworkNative.h"
#include "platform/SocialServiceUtilityAndroidTrevok.h"
#include "sound/CorePlayerAdx.h"
#include "tables/ErrorMessageTableAccessor.h"
#include "tables/MessageTableAccessor.h"

namespace Config {

int ConfigsParameters::SleepTimeOut() const {
    // The option is read at each call, so a change counts from the next time someone asks.
    return Singleton<OptionParameters>::Instance()->IsNeverSleep.value() ? -1 : -2;
}

std::string ConfigsParameters::ReleaseApiServerURL() const { return base::Deployment::get().api; }
std::string ConfigsParameters::ReleaseAssetServerURL() const { return base::Deployment::get().assets; }
std::string ConfigsParameters::BundleIdentifier() const { return base::Deployment::get().package; }
std::string ConfigsParameters::UniqueDeviceId() const { return NetworkNative::getUniqueDeviceId(); }
std::string ConfigsParameters::DefaultUserAgent() const { return NetworkNative::getDefaultUserAgent(); }
void ConfigsParameters::tellHost(const std::string& host) const { NetworkNative::setHost(host); }
void ConfigsParameters::tellPlayerToken(const std::string& token) const { NetworkNative::setCookieToken(token); }

// The locator hands out the session keeper and `resetSessionKeeper` clears it there. A `Ref` taken
// earlier isn't replaced by that, so ask again after a reset.
engine::Ref<SessionKeeperBase> ConfigsParameters::SessionKeeper() const {
    return ServiceLocator<Config::SessionKeeper>::Instance();
}
engine::Ref<Sound::CorePlayer> ConfigsParameters::SoundCorePlayer() const {
    return ServiceLocator<Sound::CorePlayerAdx>::Instance();
}
void ConfigsParameters::resetSessionKeeper() { ServiceLocator<Config::SessionKeeper>::clear(); }

// `&*` turns the singleton's handle into a plain pointer; the singleton keeps the ownership. The
// other pointer getters do the same.
WebApi::DestinationReceptorBase* ConfigsParameters::DestinationReceptor() const {
    return &*Singleton<Config::DestinationReceptor>::Instance();
}
// Tables, scripts and the battle's bundle may be newer than the list of all files: each has a list of its own revision.
class ConfigsParameters::AssetDataBaseUpdaterImpl : public IO::AssetDataBaseUpdaterBase {
    std::vector<UpdateParam> getUpdateParameterList() override {
        // The versions are read when the list is asked for, so they must be set in `Configs`
        // before. Both table bundles follow the table version.
        const std::pair<int, const char*> files[] = {{Configs::TableVersion(), "tableAssets"},
                                                     {Configs::TableVersion(), "binaryTableAssets"},
                                                     {Configs::ScriptVersion(), "scriptAssets"},
                                                     {Configs::InGameAssetVersion(), "battleAssets"}};
        std::vector<UpdateParam> list;
        // Each entry joins the manifest path for its version, the version, and the bundle's name
        // made from a hash. Files of equal version, such as the two table bundles, name the same
        // manifest. The "jp" folder is fixed and doesn't follow the chosen language.
        for (auto& [version, name] : files)
            list.emplace_back(Configs::AssetPathConverter()->convertManifestPath(INTERNAL_NAME, version, true), version,
                              "jp/assets/scene/" + IO::Loader::getHashFileName(name) +
                                  AssetPathConverter::EXTENSION_NAME);
        return list;
    }
};

IO::AssetDataBaseUpdaterBase* ConfigsParameters::AssetDataBaseUpdater() const {
    return &*Singleton<AssetDataBaseUpdaterImpl>::Instance();
}
IO::AssetPathConverterBase* ConfigsParameters::AssetPathConverter() const {
    return &*Singleton<Config::AssetPathConverter>::Instance();
}

SocialService::SocialServiceUtility* ConfigsParameters::SocialServiceUtility() const {
    return &*Singleton<Common::SocialServiceUtilityAndroidTrevok>::Instance();
}

// Builds a new map at each call, so a caller may change its own copy.
base::OrderedMap<int, std::string> ConfigsParameters::ButtonParticles() const {
    return {{0, "Button_touch"}, {1, "Back_button_touch"}};
}

void ConfigsParameters::setLoadTargets(LoadTarget asset, LoadTarget table, LoadTarget script) {
    assetLoadTarget_ = asset;
    tableLoadTarget_ = table;
    scriptLoadTarget_ = script;
}

// Keeps id and name in step: FR sets the id 5 and the name "fr". An id without a row would leave
// the former name, but `Configs::setLanguage` throws for such an id before it gets here.
void ConfigsParameters::setLanguage(LanguageType languageType) {
    LanguageId(languageType);
    for (auto& language : Configs::languages_g)
        if (language.id == languageType) Language(language.name);
}

std::string ConfigsParameters::getMessageStr(std::string_view id) const {
    return Singleton<MessageTableAccessor>::Instance()->getMessage(id);
}
// Error texts have a table of their own, so an id from `getMessageStr` isn't looked up here.
std::string ConfigsParameters::getErrorMessageStr(std::string_view id) const {
    return Singleton<ErrorMessageTableAccessor>::Instance()->getMessage(id);
}

}
