#pragma once
#include "net/webapi/records/CommonUnit.h"
#include "screens/quest/BattleReadyCheck.h"
#include "screens/quest/SubPageBase.h"
#include "screens/quest/briefing/OpenParam.h"
#include "screens/quest/briefing/PresetData.h"
#include "screens/quest/briefing/Supporter.h"
#include "screens/quest/lists/SectionList.h"

namespace Common {
namespace AnalyzeButton {
class Handler;
}
namespace UI {
class TwoStateBtn;
}
}

// Before a battle: what comes, who goes, and who helps.
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

namespace AdvWin {
class Body;
}
namespace AreaHolder {
class ScrollHolder;
}
namespace PartyHolder {
class ScrollHolder;
}
namespace SubmitFx {
class Handler;
}

// It outlives the page, so that the player comes back to it from a battle.
struct BackableData {
    std::shared_ptr<const OpenParam> openPrm;
    WebApi::Records<WebApi::Decoder::CommonAdvantageUnitType> advUnits;
    std::optional<std::vector<Supporter::SupportPtr>> supporters; // none: the server wasn't asked yet
    PresetData presetData;
    int perfectSuccesses = 0, perfectGoal = 0; // of a frontier; 0: there is nothing for them
};

class Main : public SubPageBaseT<Main> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageStoryBriefing"; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const engine::Unit&) override;
    };
    using OpenParamPtr = std::shared_ptr<const OpenParam>;

    static void preSetup(const OpenParamPtr& openPrm); // null: what it was about last
    void setup(std::function<void()> backToPartList);
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    bool update(float dt) override;

private:
    static void take(const WebApi::Records<WebApi::Decoder::CommonAdvantageUnitType>& advantage,
                     const WebApi::Records<WebApi::Decoder::CommonSupporterType>& supporters,
                     const PresetData::Preset& preset, bool isNpcForced);

    void showStage();
    void showBanner();
    void showAreas();
    void setupParty();
    void updatePartyList();
    void onPartyChanged();
    void checkPageChangeBtn(int current, int max);
    void checkBattleReady(int partyIdx);
    void updateAdvList(int partyIdx);
    UserData::Party::Slots partyUnits() const; // of the party that is shown, or of the stage's own
    static bool takesHelper();
    bool isOffered(const Supporter::SupportPtr& supporter) const;
    void openHelpers(bool isAtOnce);
    void choose(const Supporter::SupportPtr& supporter);
    void editParty();
    static engine::Routine guide(engine::Ref<Main> self);

    // --- the way into the battle (BattleStart.cpp)
    void submit();
    void goAhead();
    static engine::Routine transBattle(engine::Ref<Main> self);
    std::shared_ptr<BattleStartSetting> makeSetting() const;

    std::vector<SectionList::ToggleVisObj> onlyDfcObj_, onlyStoryObj_; // the former by difficulty
    engine::Ref<::UI::UITextEx> title_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> banner_; // may be missing
    engine::Ref<::UI::NumericText::CountUpFx> scoreLbl_;
    engine::Ref<engine::Object> scoreRoot_;
    engine::Ref<StgMsnView> stgMsnView_;
    engine::Ref<AreaHolder::ScrollHolder> areaHolder_;
    float areaHldImgDelay_ = 0.15f;
    engine::Ref<engine::Object> perfectObj_;
    engine::Ref<::UI::NumericText::Root> perfectValue_;
    SidePanel plan_; // missions, party and buttons: it is there while the list of helpers isn't
    engine::Ref<PartyHolder::ScrollHolder> partyHolder_;
    engine::Ref<::UI::UIButtonEx> partyEditBtn_, partyPrevBtn_, partyNextBtn_;
    engine::Ref<Common::UI::TwoStateBtn> fesAdvButton_;
    engine::Ref<AdvWin::Body> fesAdv_;
    engine::Ref<Supporter::Body> supporter_;
    engine::Ref<::UI::UIButtonEx> submitButton_;
    engine::Ref<Common::AnalyzeButton::Handler> analyzeBtn_;
    engine::Ref<SubmitFx::Handler> submitFx_;

    std::function<void()> backToPartList_;
    BattleReadyCheck::Result readyCheck_;
    Supporter::SupportPtr supporterData_;
    bool isEditing_ = false, isStarting_ = false; // the latter for good: the battle comes
    static inline BackableData backableData_g;
};

}
