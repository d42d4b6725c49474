/*
 * Declares the page that shows one entry of the gacha manager and passes the player's draw on to
 * its owner. What must outlast a single page, the manager and the reserved rank-up, is static and
 * shared by its instances. The order is fixed: preLoadingProcess fills the static part, then setup
 * stores the callbacks and reads the current entry.
 */
#pragma once
#include "screens/gacha/SubPageBase.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView {

class ResBarRoot;
namespace CategoryRoot {
class Handler;
}

struct LoadParam {
    std::shared_ptr<GachaManager> gachaMngr;
    base::Hash gachaId; // 0: the one that was shown before the lists were loaded anew
};

// One gacha or exchange: who can be won, on a stage, and the buttons that draw.
class Main : public SubPageBaseT<Main, LoadParam, LoadParam> {
public:
    using CostType = GachaManager::CostType;
    using OnPlay = std::function<void(CostType costType, bool isBulk, const std::string& msgFmtId)>;

    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "GachaSubPageGachaView"; }
        std::string Title() const override { return ""; }
        engine::Stream<LoadParam> preLoadingProcess(const LoadParam& prm) override;
    };

    bool IsNeed2ShowLawBtn = false;
    void setup(OnPlay onPlayBtn, std::function<void()> backOnePage);
    // Valid once setup has stored the callback; calling an empty std::function throws.
    void onPlayNormal(CostType costType, bool isBulk, const std::string& msgFmtId) {
        onPlayBtn_(costType, isBulk, msgFmtId);
    }
    // Static, so the screen that draws can reserve it while no page exists. The flag waits in the
    // shared data until showRankUp takes it.
    static void reserveShowRankUp() { backableData_g.showRankup = true; } // the next time that it is shown
    void checkAndSetGachaOlder();
    // Holds null until preLoadingProcess has run for the first time.
    static const std::shared_ptr<GachaManager>& GachaMngr() { return backableData_g.gachaMngr; }

    GachaManager::EntryPtr HeaderElemInfo() const override;
    void hide(bool isImmediate, bool fadeDirSign) override;
    void fields(engine::Fields& f) override;

protected:
    bool update(float dt) override;

private:
    engine::Stream<engine::Unit> showRankUp();
    engine::Stream<engine::Unit> guide();

    engine::Ref<ResBarRoot> resBar_;
    engine::Ref<CategoryRoot::Handler> catRtHdl_;
    OnPlay onPlayBtn_;
    struct BackableData {
        std::shared_ptr<GachaManager> gachaMngr;
        bool showRankup = false;
    };
    static BackableData backableData_g;
};

}
