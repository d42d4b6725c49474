/*
 * Declares the page for an actress's episodes, with its widgets, its state and the steps of
 * playing an episode. A tap goes from onTapped() through playScenario() to beginRun(), which
 * starts a routine detached from the page. That routine merges the server's answers into
 * episodes_, from which refreshList() builds the rows and marks anew. The panel has a state of its
 * own, a pending and a confirmed entry, and reaches the page when closeSelecter() confirms.
 */
#pragma once
#include "screens/catalog/CatalogSortList.h"
#include "screens/party/characters/Episodes.h"
#include "ui/pages/SubPageRoot.h"

namespace Common {
namespace CatalogHolder {
class ScrollHolder_Old;
}
namespace MiniAlertMark {
class Handler;
}
}
namespace engine {
class Animator;
class CanvasGroup;
}
namespace UI {
class UIButtonEx;
class UIImageEx;
namespace NumericText {
class Root;
}
}
namespace WebApi {
template <class X>
class Records;
}

namespace Pages::Frame::ArmamentTop::SubPages::ScenarioList {

// The episodes of an actress, and a panel that leads to those of the others.
class Main : public Common::PageLayout::SubPageBaseT<Main, std::shared_ptr<UserData::Chara>, Episodes> {
public:
    using CharaPtr = std::shared_ptr<UserData::Chara>;
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ArmamentSubPageScenarioList"; }
        std::string BgPrefabName() const override { return "SubPageBgScenario"; }
        std::string BgmName() const override { return "bgm_episode_page"; }
        std::string Title() const override { return nmlTitle("SCENALST"); }
        engine::Stream<Episodes> preLoadingProcess(const CharaPtr& chara) override;
    };
    static constexpr const char *SORT_SAVE_NAME = "ScenarioList", *SORT_ID = "SORT_SCENARIO_CHARA";

    void setup(TexManager* texManager, const CharaPtr& charaSetting, const Episodes& episodes);
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    bool update(float dt) override;
    bool onTappedBackBtnCore() override;

private:
    using Info = std::shared_ptr<Holder::ElemInfo>;
    using Selecter = std::shared_ptr<CharaSelect::ElemInfo>;
    using Text = engine::Ref<::UI::UITextEx>;
    using Modified = WebApi::Records<WebApi::Decoder::CommonScenarioType>;

    // A plain part of the page: Main::fields() passes it on as one member, and its own fields()
    // names what is inside.
    struct NamePlate {
        Text label_;
        std::vector<engine::Ref<engine::Object>> stars_;
        void show(base::Hash chrId) const;
        void fields(engine::Fields& f);
    };

    // --- the lists
    void refreshList(); // where they stand
    void showNewOnes();
    void onTapped(const Info& info);
    void showCandidate(const Info& info); // who would open a locked one
    void changeTab(int index);

    // --- whose they are
    void showCharacter(const CharaPtr& chara);
    void showActress();
    std::vector<Selecter> makeSelecters();
    void fillSelecter();
    void openSelecter();
    void closeSelecter(bool isChosen);
    Common::SortFilterWin::SaveData getSortSaveData() const; // as it was saved: who turns back has chosen nothing
    void openSort();
    void setSortLabel();

    // --- playing one: ScenarioPlay.cpp
    struct Run {
        // Copied before the routine starts, so the run keeps the character and episode it began
        // with, even if the page changes or goes meanwhile.
        base::Hash chara, scenario;
        std::string script;
        // isClear is true if the episode had status RewardDone at the start; the story gets it.
        bool isActress, isClear;
    };
    void playScenario(const Info& info);
    void beginRun(const Info& info);
    // Static, with the page as a Ref to be tested: the routine can outlive the page, so it must
    // not lean on `this`.
    static engine::Routine play(engine::Observer<engine::Unit> observer, engine::CancelFlag isCancelled,
                                engine::Ref<Main> page, Run run);
    static engine::Routine playSteps(engine::CancelFlag isCancelled, engine::Ref<Main> page, Run run);
    void merge(const Modified& modified);
    void clearMarks();
    // Unlike play(), a routine of the page itself, begun with start() in setup().
    engine::Routine guide();

    engine::Ref<TexClusterForImage::ImageWithTexCluster> charaImage_;
    engine::Ref<::UI::UIButtonEx> resumeBtn_;
    Text lvView_;
    engine::Ref<engine::CanvasGroup> scenarioCanvasGroup_;
    engine::Ref<ScenarioHolder> mainScenarioHolder_, subScenarioHolder_;
    engine::Ref<Tab> scenarioTab_;
    engine::Ref<Common::MiniAlertMark::Handler> mainScenarioNew_, subScenarioNew_;
    Text noMainScenario_, noSubScenario_;
    NamePlate namePlate_;
    engine::Ref<::UI::NumericText::Root> apView_, lpView_;
    engine::Ref<::UI::UIButtonEx> charaChangeBtn_;
    engine::Ref<engine::Animator> charaSelecterAnim_;
    engine::Ref<engine::Object> charaSelecter_;
    engine::Ref<Common::CatalogHolder::ScrollHolder_Old> charaHolder_;
    engine::Ref<::UI::UIButtonEx> charaSubmitBtn_, charaCancelBtn_, charaSortBtn_;
    Text sortType_, sortAscDsc_;
    engine::Ref<::UI::UIImageEx> charImageColor_;

    // The page's own copy. A change here becomes visible with the next refreshList().
    Episodes episodes_;
    // Occupied while an episode is being played; beginRun() looks at it first.
    engine::Serial playScenarioHandle_;
    Selecter newCharaInfo_, selectCharaInfo_; // chosen in the open panel, and confirmed
    bool isSelecterOpen_ = false;
    // The actress listed and the character shown. charaId_ needn't be the one the panel has for
    // her, since showCandidate() can change it alone.
    base::Hash actId_, charaId_;
    Common::SortFilterWin::SortList sortList_;
};

}
