#pragma once
#include "ui/pages/OpenParams.h"
#include "ui/pages/SubPageRoot.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {
class CountUpButton;
}
namespace UI {
class UIButtonEx;
class UIFlipButton;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class Graphic;
}

namespace PageCommon {
class TheaterStage;
}
namespace Scenario {
class ScenarioPlayerLaboratory;
}

// Where gear becomes better, becomes other gear, or goes.
namespace Pages::Frame::Laboratory {

class SubPageRoot : public Common::PageLayout::SubPageRootBase {
public:
    void setup(PageBase& parentPage, FirstPageType firstSubPageType, TexManager* texManager);
    void showTop();
    void showStrengthenTop();
    void showRemodelTop();
    void showInheritance();
    void showMemoca();
    void showSale();

    std::function<void()> BackFirstPageProcess() override;
    BackProcesses BackSubPageProcesses() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

    void playScript(const std::string& scriptName); // on a stage of its own, behind all pages
    void destroyStage();
    PageCommon::TheaterStage* Stage() const { return stage_; }
    engine::Object* Bg() const { return bg_; }

private:
    void showWork(bool isRemodel);
    void replaceBy(void (SubPageRoot::*show)()); // in the place of the present page, also on the way back

    engine::Ref<engine::Graphic> blur_;
    std::string mainScriptName_ = "laboratory_main"; // none: there is no stage
    engine::Ref<Scenario::ScenarioPlayerLaboratory> player_;
    engine::Ref<engine::RectTransform> layouterRoot_;
    engine::Ref<PageCommon::TheaterStage> stageTemplate_, stage_;
    engine::Ref<engine::Object> bgTemplate_, bg_;
    bool isRemodel_ = false; // which of the two pages on one place of the way back it was
};

class MainPage : public PageBase {
public:
    using MainPageOpenParam = Laboratory::MainPageOpenParam;
    void setup() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<SubPageRoot> subPageRoot_;
};

}

namespace Pages::Frame::Laboratory::SubPages::Top {

// The ways to all that one can do here, and Mio at her bench.
class Main : public Common::PageLayout::SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "LaboratorySubPageTop"; }
        std::string BgmName() const override { return "bgm_armament_page"; }
        std::string Title() const override { return nmlTitle("LABORATORY"); }
    };
    using Ways = std::array<std::function<void()>, 5>; // as the buttons below
    void setup(const Ways& ways);
    void refreshGearValue();
    void fields(engine::Fields& f) override;

private:
    void extend();

    engine::Ref<::UI::UIFlipButton> strengthenBtn_, remodelBtn_, inheritanceBtn_, memocaBtn_, saleBtn_, exCapaBtn_;
    engine::Ref<::UI::UITextEx> gearValue_, gearMax_, line_;
};

}

namespace Pages::Frame::ArmamentTop::SubPages::ArmamentList::OverCapacity {

// Sells room for more armaments.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Callback = std::function<void(int steps)>; // after they are paid for
    static void create(Callback callback);
    using BodyBase::setup;
    void setup(const Callback& callback);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

    static int stepsTo(int64_t limit, int64_t now, int stepSize);

private:
    void ask(const Callback& callback);
    void extend(const Callback& callback);
    void refreshGems();

    engine::Ref<::UI::UITextEx> desc_, possible_;
    engine::Ref<Common::UI::CountUpButton> capaUBtn_, capaDBtn_;
    engine::Ref<::UI::NumericText::Root> capaNum_, needNum_, haveNum_;
    engine::Ref<::UI::UIButtonEx> addGemBtn_, cancelBtn_, submitBtn_;
    int step_ = 0, maxStep_ = 0, stepSize_ = 0, price_ = 0;
};

}
