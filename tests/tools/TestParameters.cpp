#include "tests/tools/TestParameters.h"
#include "app/Configs.h"
#include "engine/Ref.h"

float testWebApiTimeOut = 30;

namespace {

std::map<std::string, std::string, std::less<>> messages;

class TestParameters : public Configs::IParameters {
    using LoadTarget = Configs::LoadTarget;
    using LanguageType = Configs::LanguageType;

    float WebApiTimeOut() const override { return testWebApiTimeOut; }
    std::string ReleaseApiServerURL() const override { return ""; }
    std::string ReleaseAssetServerURL() const override { return ""; }
    std::string RelativeJsonFilePath() const override { return ""; }
    std::string RelativeMsgpackFilePath() const override { return ""; }
    std::string RelativeVersionFilePath() const override { return ""; }
    std::string BundleIdentifier() const override { return ""; }
    LoadTarget AssetLoadTarget() const override { return LoadTarget::Local; }
    LoadTarget TableLoadTarget() const override { return LoadTarget::Local; }
    LoadTarget ScriptLoadTarget() const override { return LoadTarget::Local; }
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
    WebApi::DestinationReceptorBase* DestinationReceptor() const override { return nullptr; }
    IO::AssetDataBaseUpdaterBase* AssetDataBaseUpdater() const override { return nullptr; }
    engine::Ref<Sound::CorePlayer> SoundCorePlayer() const override { return {}; }
    IO::AssetPathConverterBase* AssetPathConverter() const override { return nullptr; }
    SocialService::SocialServiceUtility* SocialServiceUtility() const override { return nullptr; }
    base::OrderedMap<int, std::string> ButtonParticles() const override { return {}; }
    void resetSessionKeeper() override {}
    void setLoadTargets(LoadTarget, LoadTarget, LoadTarget) override {}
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
};

}

void useTestParameters() {
    if (!Configs::IsInitialized()) Configs::initialize(std::make_unique<TestParameters>());
}

void setTestMessage(const std::string& id, const std::string& text) { messages[id] = text; }
