#pragma once
#include "ui/pages/PageBase.h"
#include "ui/pages/SubPageRoot.h"

namespace Common::MiniAlertMark {
class Handler;
}
namespace UI {
class UIButtonEx;
}

// Where the player puts her parties together.
namespace Pages::Frame::PartyTop {

class PartyEditModule;

class SubPageRoot : public Common::PageLayout::SubPageRootBase {
public:
    void setup(PageBase& parentPage, TexManager* texManager);
    void showTop();

    std::function<void()> BackFirstPageProcess() override;
    BackProcesses BackSubPageProcesses() override;
};

class BootupPage : public PageBase {
public:
    struct BootupPageOpenParam : OpenParamBase {};
    void setup() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<SubPageRoot> subPageRoot_;
};

namespace SubPages::Top {

class Main : public Common::PageLayout::SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "PartySubPageTop"; }
        std::string BgmName() const override { return "bgm_armament_page"; }
        std::string Title() const override { return nmlTitle("PARTY"); }
    };
    void setup(TexManager* texManager);
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    bool update(float dt) override;

private:
    void setupLabButton();
    void guide(); // PartyGuide.cpp

    engine::Ref<PartyEditModule> partyEditModulePrefab_;
    engine::Ref<::UI::UIButtonEx> toCharaLstBtn_, toLabBtn_;
    engine::Ref<Common::MiniAlertMark::Handler> charaLstAM_;
};

}

}
