#pragma once
#include "net/webapi/records/Festa.h"
#include "scenario/ScenarioPlayerFesta.h"
#include "screens/quest/SubPageBase.h"

namespace UI {
class UITextEx;
}
namespace engine {
class Animator;
}

// A festa: what the player won in its battles brings rewards, episodes, or a street.
namespace Pages::Frame::QuestTop::SubPages::FestaTop {

namespace Bodies {
class Base;
}
class Footer;

// What is known of a festa. It outlives the page.
struct BackableData {
    base::Hash fesId;
    WebApi::Decoder::CommonFestaType fesData;
    WebApi::Decoder::CommonUserFestaType userFesData;
    WebApi::Records<WebApi::Decoder::CommonFestaScenarioType> fesScenarios;
    int unreadSenaCnt = 0;
    bool isFirst = false; // the player has never been here
    std::vector<base::Hash> gachaIds;
    WebApi::Records<WebApi::Decoder::CommonFestaFacilityType> facilities; // of a street, one for each plot
    WebApi::Decoder::CommonFestaProductType product;                      // and how far it has come as a whole

    int64_t battlesEndAt() const { return fesData.DistributionEndAt().value_or(fesData.EndAt()); }
    bool IsOpen() const; // for battles
    bool IsEnd() const;
    std::string id() const { return fesData.FestaId().value_or(""); }
};
using DataPtr = std::shared_ptr<BackableData>;

struct PreLoadingPrm {
    base::Hash fesId; // 0: the festa that was shown last
};

class Main : public SubPageBaseT<Main, PreLoadingPrm> {
public:
    using EventId = Scenario::ScenarioPlayerFesta::EventId;
    using OnWay = std::function<void(base::Hash fesId)>;

    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageFestaTop"; }
        std::string BgmName() const override { return bgmName_; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const PreLoadingPrm& wanted) override;

    private:
        std::string bgmName_;
    };

    void setup(OnWay onBattle, OnWay onScena);
    bool VisStoryBG() const override { return false; }
    void hide(bool isImmediate, bool fadeDirSign) override;
    void fields(engine::Fields& f) override;

    // For its body.
    const DataPtr& data() const { return data_; }
    void tellScenario(EventId event) { scenarioPlayer_->requestEvent(event); }
    void tellFacility(const std::string& risen) { scenarioPlayer_->fesParam_.lvUpFacilityId = risen; }
    void tellProduct(const std::string& risen) { scenarioPlayer_->fesParam_.lvUpProductId = risen; }
    engine::Stream<engine::Unit> playUnread(base::Hash scenaId); // and those that it opens
    void setFooterVis(bool visible);                             // of the page, and of the strip with the buttons
    void takeButtons(engine::RectTransform& buttons);            // of the body, into that strip
    static void showEnded();                                     // nothing leads on but the way home

protected:
    bool update(float dt) override;

private:
    static engine::Routine enter(engine::Ref<Main> self, OnWay onBattle, OnWay onScena);
    static engine::Routine playAll(engine::Ref<Main> self, base::Hash scenaId, engine::Observer<engine::Unit> observer);
    static engine::Routine readAll(DataPtr data, base::Hash scenaId);
    void begin();
    void informScenario();

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<engine::RectTransform> bodyRoot_;
    engine::Ref<::UI::UITextEx> periodLbl_;
    engine::Ref<Scenario::ScenarioPlayerFesta> scenarioPlayer_;
    engine::Ref<Footer> footer_;
    engine::Ref<Bodies::Base> body_; // null until it has come
    DataPtr data_;
    engine::Serial uncovering_;
    static inline DataPtr backableData_g;
};

}
