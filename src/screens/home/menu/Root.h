#pragma once
#include "screens/home/menu/TopHeader.h"

namespace Common::HideUIButton {
class Body;
}
namespace Common::UI::BtmCatHolder {
class Handler;
class Root;
}
namespace Pages::Frame::HomeTop {
class MainPage;
}
namespace Scenario {
class ScenarioPlayerHome;
}
namespace Scenario::Home {
class HomeStageManager;
}
namespace UserData {
class Chara;
}

namespace Pages::Frame::HomeTop::Menu {

class Button;
class DressMenu;
class TopMenu;
namespace DressHeader {
class Root;
}

// How much is new behind each button.
struct Counts {
    int story = 0, multi = 0, party = 0, gacha = 0, item = 0, inbox = 0, friends = 0, mission = 0, config = 0,
        analyze = 0, help = 0, invite = 0, bingo = 0;
};

// All that the player taps at home. There are two views: the top, with ways to everywhere, and the dress view, with one
// character close up.
class Root : public ComponentEx {
public:
    using Step = engine::Stream<engine::Unit>;
    using CharaPtr = std::shared_ptr<UserData::Chara>;

    struct SetupInfo {
        MainPage* parent = nullptr;
        TopHeader::TexMngr* texMngr = nullptr;
        Scenario::Home::HomeStageManager* homeManager = nullptr;
        BannerList::Records bannerList = {};
        bool isRejoinRobby = false; // a room waits for the player
        Counts counts = {};
        TopHeader::Festa fesData = {};
    };

    void setup(const SetupInfo& info);
    void begin(bool isTopView);
    void update(float dt);
    bool TopMenuVis() const;
    bool DressMenuVis() const;
    bool IsHideMode() const; // the player wants to see nothing but her
    void setScenaAlertInfo(TopHeader::Root::ScenaAlertInfo info) { topHeader_->setScenaAlertInfo(info); }
    void setBingoVisible(bool b) { topHeader_->setBingoVisible(b); }
    void showDressMenu() { wantDressMenu(true); }
    void hideDressMenu() { wantDressMenu(false); }
    bool isAwaited = false; // a lesson shows no menu before it can be used

    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    Scenario::ScenarioPlayerHome* player() const; // null without a stage
    CharaPtr focused() const;
    bool isAllowed() const; // nobody changes her just now; else it says no
    void wantTopMenu(bool isWanted);
    void wantDressMenu(bool isWanted);
    void stopScenes();

    // --- the top
    void setupTopMenu();
    void setupTopHeader();
    void onTappedMulti();
    void onTappedAnalyze();
    void onTappedMenu();
    void setAnalyzeAlert();
    void rejoinRobby();
    void openDressView();

    // --- the dress view (DressFlows.cpp)
    void endDressView();
    void present();
    void givePresent(CharaPtr chara, base::Hash itemId, int amount);
    void costume();
    void scenario();
    void character();
    void changeCharacter(CharaPtr next);
    Common::UI::BtmCatHolder::Root& strip() const;
    void closeList(); // of the strip
    void avoidEntrance();
    Step waitCharaWalking(bool isIn, bool isChange);
    Step reloadChara(CharaPtr chara, Step endProcess = Step::value({}));

    engine::Ref<Button> btnPrefab_;
    engine::Ref<TopMenu> topMenu_;
    engine::Ref<DressMenu> dressMenu_;
    engine::Ref<Common::UI::BtmCatHolder::Handler> catSelecter_; // presents, costumes, characters
    engine::Ref<TopHeader::Root> topHeader_;
    engine::Ref<DressHeader::Root> dressHeader_;
    engine::Ref<Common::HideUIButton::Body> hideBtn_; // gone during the first steps
    SetupInfo info_;
    engine::Ref<MainPage> Parent;
    engine::Ref<Scenario::Home::HomeStageManager> homeManager_;
    engine::Serial cosChangeHandle_;
};

}
