#include "tests/tools/TestParameters.h"
#include "app/AssetPathConverter.h"
#include "app/Configs.h"
#include "app/ConfigsParameters.h"
#include "engine/Ref.h"
#include "tests/tools/OwnParameters.h"

float testWebApiTimeOut = 30;
WebApi::DestinationReceptorBase* testDestinationReceptor = nullptr;
float testFileDownloadTimeOut = 60;
engine::Ref<Sound::CorePlayer> testSoundCorePlayer;

namespace {

std::map<std::string, std::string, std::less<>> messages;

class TestParameters : public Configs::IParameters {
    using LoadTarget = Configs::LoadTarget;
    using LanguageType = Configs::LanguageType;

    float WebApiTimeOut() const override { return testWebApiTimeOut; }
    float FileDownloadTimeOut() const override { return testFileDownloadTimeOut; }
    std::string ReleaseApiServerURL() const override { return ""; }
    std::string ReleaseAssetServerURL() const override { return ""; }
    std::string RelativeJsonFilePath() const override { return ""; }
    std::string RelativeMsgpackFilePath() const override { return ""; }
    std::string RelativeVersionFilePath() const override { return ""; }
    std::string BundleIdentifier() const override { return ""; }
    LoadTarget AssetLoadTarget() const override { return assets_; }
    LoadTarget TableLoadTarget() const override { return tables_; }
    LoadTarget ScriptLoadTarget() const override { return scripts_; }
    std::string Language() const override { return language_; }
    void Language(const std::string& language) override { language_ = language; }
    LanguageType LanguageId() const override { return languageId_; }
    void LanguageId(LanguageType language) override { languageId_ = language; }
    LanguageType DefaultLanguageId() const override { return LanguageType::JP; }
    std::string UniqueDeviceId() const override { return "test"; }
    std::string DefaultUserAgent() const override { return "test"; }
    int BaseScreenWidth() const override { return 720; }
    int BaseScreenHeight() const override { return 1280; }
    std::string DevReceptionServerHost() const override { return ""; }
    std::string PubReceptionServerHost() const override { return ""; }
    engine::Ref<SessionKeeperBase> SessionKeeper() const override { return {}; }
    WebApi::DestinationReceptorBase* DestinationReceptor() const override { return testDestinationReceptor; }
    IO::AssetDataBaseUpdaterBase* AssetDataBaseUpdater() const override {
        return Config::ConfigsParameters().AssetDataBaseUpdater(); // the game's own
    }
    engine::Ref<Sound::CorePlayer> SoundCorePlayer() const override { return testSoundCorePlayer; }
    IO::AssetPathConverterBase* AssetPathConverter() const override { return &converter_; }
    SocialService::SocialServiceUtility* SocialServiceUtility() const override { return nullptr; }
    base::OrderedMap<int, std::string> ButtonParticles() const override { return {}; }
    void resetSessionKeeper() override {}
    void setLoadTargets(LoadTarget assets, LoadTarget tables, LoadTarget scripts) override {
        assets_ = assets;
        tables_ = tables;
        scripts_ = scripts;
    }
    void setLanguage(LanguageType language) override {
        languageId_ = language;
        for (auto& each : Configs::languages_g)
            if (each.id == language) language_ = each.name;
    }
    std::string getMessageStr(std::string_view id) const override {
        auto found = messages.find(id);
        return found == messages.end() ? std::string(id) : found->second;
    }
    std::string getErrorMessageStr(std::string_view id) const override { return std::string(id); }
    bool IsLocalHostDownload() const override { return false; }

    std::string language_ = "jp";
    LanguageType languageId_ = LanguageType::JP;
    LoadTarget assets_ = LoadTarget::Local, tables_ = LoadTarget::Local, scripts_ = LoadTarget::Local;
    mutable Config::AssetPathConverter converter_;
};

}

void useTestParameters() {
    if (!Configs::IsInitialized()) Configs::initialize(std::make_unique<TestParameters>());
}

std::shared_ptr<void> onlyTestParameters() {
    useTestParameters();
    return std::make_shared<OwnParameters<Configs>>(std::make_unique<TestParameters>());
}

void setTestMessage(const std::string& id, const std::string& text) { messages[id] = text; }
