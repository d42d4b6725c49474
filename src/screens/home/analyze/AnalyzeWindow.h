/*
 * Lays out the analysis window and the two effects that show what was found. Opening goes through
 * the static create(), which leads to the private setup(). The cubes are shared objects held in
 * three ways, as the whole list, by dealer and as the selected one, so a mark set through one is
 * seen through the others. The orders sit in a static list, apart from the window that shows them.
 */
#pragma once
#include "engine/Routine.h"
#include "screens/catalog/CatalogSortList.h"
#include "screens/home/analyze/Dealer.h"
#include "ui/windows/SimpleWindow.h"

namespace UI::NumericText {
class Root;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace WebApi::Decoder {
// Declared only: Rewards below names a vector of it in signatures, which an incomplete type
// allows. Code in this header that builds or walks such a vector would need the full type.
class CommonRewardType;
namespace Api::Analyze {
class ForceReady;
class RequestOrder;
class SellAll;
}
}

namespace Pages::Frame::HomeTop::AnalyzeWin {

namespace ScrollHolder {
// A shared_ptr does with the declaration; code that calls Num() or reads isSelected has to include
// CubeList.h.
struct ElemInfo;
class ScrollHolder;
}

namespace Effect {

// One thing that was found.
class Reward : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void load(base::Hash id, int64_t amount);
    void fadeOut();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anime_;
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> name_;
};

class FadeBase : public ComponentEx { // behind them
public:
    void fadeOut();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> baseColorAnime_;
};

}

// Four dealers analyse the player's cubes, all that she hands in at once. The server says at once what was in them;
// then they are busy for a while.
class AnalyzeWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using OnClose = std::function<void(AnalyzeWindow*)>;
    using Cube = std::shared_ptr<ScrollHolder::ElemInfo>;
    using Orders = std::vector<DealerInfo::Model>;
    static constexpr int RARE_HIGH = 3;
    // Goes into the save data of the chosen order, so a new name would part players from the order
    // they saved.
    static constexpr const char* SORT_SAVE_NAME = "CubeList";

    static void create(TexMngr* texMngr, OnClose onClose, bool isTutorial);
    // How many the player knows of: where `place` is among the rewards of a battle, those don't count yet.
    static int64_t knownAmount(base::Hash id, engine::Transform* place);
    // Works without a window, as the list is static. What is put here lasts until the answer in
    // setup() replaces it or destroyed() clears it.
    static void setAnalyzeList(Orders orders) { analyzeOrderList_g = std::move(orders); }
    void onTapped(const Cube& cube);

    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Rewards = std::vector<WebApi::Decoder::CommonRewardType>;
    using BodyBase::setup;
    void setup(TexMngr* texMngr, const OnClose& onClose, bool isTutorial);
    void reset(const OnClose& onClose);
    void resetDealer();
    void guide();

    // --- the cubes
    Common::SortFilterWin::SaveData getSortSaveData() const;
    void resetItemHolder();
    void fillHolder();
    void resetItemCount();
    void setSortLabel();
    void openSort();
    void showCubeLine();
    void showWarning();
    int filledSlots() const;
    int searchDealer() const;
    void takeBack(int slot);
    void select(const Cube& cube);
    // `before` is filledSlots() from before the change, so callers must take it first.
    void showBonus(int before);
    void checkSubmit();

    // --- finishing early (AnalyzeFlows.cpp)
    void timeShortCutCB(int cost, bool isGem, const std::function<void()>& next);
    // `index` is a dealer's, or -1 from the button that charges the lot.
    void doForceReady(int index, int cost, bool isGem);
    void updateUserParams(const WebApi::Decoder::Api::Analyze::ForceReady& answer, int cost, bool isGem);

    // --- the analysis and the sale
    void onSubmit();
    void take(const WebApi::Decoder::Api::Analyze::RequestOrder& answer);
    engine::Routine play(Rewards rewards);
    void endAnalysis(const Rewards& rewards);
    void sellAll();
    engine::Routine showSale(int64_t count, int64_t gold);
    void tell(const std::string& title, const std::string& text, std::function<void()> then = nullptr);

    std::vector<engine::Ref<DealerInfo>> dealer_;
    engine::Ref<::UI::UITextEx> cubeLineDesc_, sortType_, sortAscDsc_, amount_, sellAllReqTime_;
    engine::Ref<::UI::UIButtonEx> cubeDetailBtn_, sort_, submit_, close_, sellButton_, fullChargeBtn_;
    engine::Ref<ScrollHolder::ScrollHolder> itemHolder_;
    engine::Ref<engine::Object> noCube_, warning_, sellAllRelic_, sellAllCoolTime_;
    engine::Ref<Effect::FadeBase> fadeBaseTemplate_;
    engine::Ref<engine::RectTransform> fadeBaseTransform_;
    engine::Ref<Effect::Reward> rewardNormalTemplate_, rewardRareTemplate_;
    std::vector<engine::Ref<Common::CatalogIcon::AutoHandler>> bufImage_; // the rewards' icons load there
    engine::Ref<engine::Animator> sellAnim_, sameTimeAnim_;
    engine::Ref<::UI::NumericText::Root> sellInfo_, sameTimeBounus_, batteryAmount_;
    engine::Ref<InputSystem::SystemButtonListener> btnListener_; // takes the back key while a sale is shown
    std::vector<float> WAIT_REWARD_FADE_OUT{1.6f, 1.6f, 1.6f, 1.6f};
    float REWARD_OUT = 0.5f, rewardSec_ = 1, waitTimeScale_ = 0.65f;

    TexMngr* texManager_ = nullptr;
    // Null when no line is shown. It may lie at a dealer or not; its Num() tells which.
    Cube selectedElemInfo_;
    // elemInfo_ holds null where no cube is laid, and reset() gives it as many places as dealer_.
    std::vector<Cube> elemInfo_, elemInfos_; // by dealer; all
    bool isTutorial_ = false;
    // sellReady_ is in seconds on the server's clock; a time in the past, such as the initial 0,
    // means no wait. resetItemHolder() takes the battery count anew.
    int64_t sellReady_ = 0, batteryAmountCache_ = 0;
    Common::SortFilterWin::SortList sortList_;
    engine::Serial apiHandle_;
    static inline Orders analyzeOrderList_g;
};

}
