#pragma once
#include "net/webapi/records/Home.h"
#include "ui/pages/OpenParams.h"

namespace InputSystem {
class SystemButtonListener;
}
namespace Scenario::Home {
class HomeStageManager;
}

namespace Pages::Frame::HomeTop {

class CamAutoFocusSim;
class Curtain;
namespace CameraHUD {
class Root;
}
namespace LoadingIcon {
class Handler;
}
namespace Menu {
class Root;
struct Counts;
}

// Where the player comes home to: three characters in their lounge, and the way to everything else. What is on the
// stage belongs to the stage manager, which outlives the page.
class MainPage : public PageBase {
public:
    using MainPageOpenParam = HomeTop::MainPageOpenParam;
    using Info = WebApi::Decoder::Api::Home::Top::ResultType;
    using Done = std::function<void()>;
    using Step = engine::Stream<engine::Unit>;

    // Around a change of the view: she leaves the picture, the curtain closes, it opens, she comes back.
    struct IntervalParam {
        float hiddenAfterDelay = 0.5f, hiddenBeforeDelay = 0.5f, showBeforeDelay = 0.2f, showAfterDelay = 0.3f;
        void fields(engine::Fields& f);
    };

    void setup() override;
    const Info& HomeInfo() const { return homeInfo_; } // empty during the tutorial
    engine::RectTransform* ComuRoot() const { return comuRoot_; }
    engine::RectTransform* HomegameRoot() const { return homegameRoot_; }
    Menu::Root* MenuRoot() const { return menuRoot_; }
    std::optional<std::vector<base::Hash>> UnreadScenarioActress() const;
    bool IsWindowStrm() const { return bool(windowStrm_); } // what greets the player is still open

    void curtainCtrl(bool open);
    void loadingIcon(bool show);
    Step forcusMenuBtn4Tuto(const std::string& btnName, const std::string& msgId, bool isBlock);

    // The menu's.
    void onOpenDressView(Done onChanged);
    void onCloseDressView(Done onChanged);
    void onChangeCosBegin();
    void onChangeCosEnd();

    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void dressFirstCostume() const;
    void playStage(bool isDressView);
    Menu::Counts countNews(const Info& info) const;
    void setupMenu(const Info& info, const Menu::Counts& counts);
    void showHome(const Info& info, bool isDressView);
    Step frameIOStrm(bool isIn);

    // What greets the player (MainPageWindows.cpp).
    engine::Routine windowStream();

    // The first steps in the game (MainPageTutorial.cpp).
    enum class Lesson { None, Main, LaboratoryWelcome, GachaWelcome };
    static Lesson dueLesson();
    static Lesson dueWelcome();
    void beginLesson(Lesson lesson, bool isDressView);
    Step lessonOf(Lesson lesson);
    Step mainLesson();
    Step dressLesson();
    Step presentLesson();
    Step scenarioLesson();
    Step untilOperable() const;
    Step untilStageIsSeen() const;
    Step untilDressMenu() const;
    Step watchLoads(const Step& arrow) const;

    std::string mainScriptName_ = "homemain_main";
    engine::Ref<engine::RectTransform> layouterRoot_, comuRoot_, homegameRoot_;
    engine::Ref<Menu::Root> menuRoot_;
    engine::Ref<CameraHUD::Root> camHud_;
    engine::Ref<CamAutoFocusSim> camAutoFocus_;
    engine::Ref<Curtain> curtain_;
    engine::Ref<LoadingIcon::Handler> loadingIcon_;
    IntervalParam iPrm_;
    engine::Ref<InputSystem::SystemButtonListener> sysBtnLstnr_;
    engine::Ref<engine::Object> collider_; // keeps taps away while the windows are open
    bool bgActive_ = false;
    Info homeInfo_;
    engine::Ref<Scenario::Home::HomeStageManager> homeStageManager_;
    engine::Serial dViewChangeHandle_, windowStrm_, tutorialWin_, loadIconDispose_;
};

}
