#pragma once
#include "app/Configs.h"

namespace Config {

// What this game answers to the configuration.
class ConfigsParameters : public Configs::IParameters {
public:
    using LoadTarget = Configs::LoadTarget;
    using LanguageType = Configs::LanguageType;

    int SleepTimeOut() const override;
    std::string ReleaseApiServerURL() const override;
    std::string ReleaseAssetServerURL() const override;
    std::string RelativeJsonFilePath() const override { return "/../../../sheet/json/"; }
    std::string RelativeMsgpackFilePath() const override { return "/../../../sheet/msgpack/"; }
    std::string RelativeVersionFilePath() const override { return "/../../../shares/env/"; }
    std::string BundleIdentifier() const override;
    LoadTarget AssetLoadTarget() const override { return assetLoadTarget_; }
    LoadTarget TableLoadTarget() const override { return tableLoadTarget_; }
    LoadTarget ScriptLoadTarget() const override { return scriptLoadTarget_; }
    std::string Language() const override { return language_; }
    void Language(const std::string& language) override { language_ = language; }
    LanguageType LanguageId() const override { return languageId_; }
    void LanguageId(LanguageType language) override { languageId_ = language; }
    LanguageType DefaultLanguageId() const override { return LanguageType::JP; }
    std::string UniqueDeviceId() const override;
    std::string DefaultUserAgent() const override;
    int BaseScreenWidth() const override { return 1136; }
    int BaseScreenHeight() const override { return 640; }
    std::string DevReceptionServerHost() const override { return ""; }
    std::string PubReceptionServerHost() const override { return ""; }
    engine::Ref<SessionKeeperBase> SessionKeeper() const override;
    WebApi::DestinationReceptorBase* DestinationReceptor() const override;
    IO::AssetDataBaseUpdaterBase* AssetDataBaseUpdater() const override;
    engine::Ref<Sound::CorePlayer> SoundCorePlayer() const override;
    IO::AssetPathConverterBase* AssetPathConverter() const override;
    SocialService::SocialServiceUtility* SocialServiceUtility() const override;
    base::OrderedMap<int, std::string> ButtonParticles() const override;
    void resetSessionKeeper() override;
    void setLoadTargets(LoadTarget asset, LoadTarget table, LoadTarget script) override;
    void setLanguage(LanguageType languageType) override;
    std::string getMessageStr(std::string_view id) const override;
    std::string getErrorMessageStr(std::string_view id) const override;
    bool IsLocalHostDownload() const override { return false; }
    void tellHost(const std::string& host) const override;
    void tellPlayerToken(const std::string& token) const override;

    class AssetDataBaseUpdaterImpl;

private:
    std::string language_;
    LanguageType languageId_ = LanguageType::JP;
    LoadTarget assetLoadTarget_ = LoadTarget::Server;
    LoadTarget tableLoadTarget_ = LoadTarget::Server;
    LoadTarget scriptLoadTarget_ = LoadTarget::Server;
};

}
