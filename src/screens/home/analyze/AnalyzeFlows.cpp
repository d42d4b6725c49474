// What the player does with cubes and dealers in the window of the analysis.
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/animation/Animator.h"
#include "net/webapi/caller/Analyze.h"
#include "net/webapi/records/Analyze.h"
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonReward.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/home/analyze/AnalyzeWindow.h"
#include "screens/home/analyze/CubeList.h"
#include "screens/home/analyze/ResultWindow.h"
#include "screens/shop/GemShopWin.h"
#include "screens/tutorial/TutorialMask.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::AnalyzeWin {

using base::Hash;
using Loading = Common::LoadingEffect::Type;
using Sub::UI::SimpleWindow::SimpleDialog;
using namespace WebApi::Decoder::Api;

// --- what was found

namespace Effect {

COMPONENT(Reward)
COMPONENT(FadeBase)

void Reward::fields(engine::Fields& f) {
    f("anime_", anime_);
    f("icon_", icon_);
    f("name_", name_);
}

void Reward::setup(TexClusterForImage::ManagerRoot* texMngr) { icon_->setup(texMngr); }

void Reward::load(Hash id, int64_t amount) {
    icon_->load(id);
    name_->setText(base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_ITEM_AMOUNT"),
                                CatalogTableAccessor::nameOf(id), amount));
    ::Sound::Player::playSE(CatalogTableAccessor::rarityOf(id) > 2 ? "p_get_equipment_rarity" : "p_get_equipment");
}

void Reward::fadeOut() { anime_->setTrigger("Out"); }

void FadeBase::fields(engine::Fields& f) { f("baseColorAnime_", baseColorAnime_); }
void FadeBase::fadeOut() { baseColorAnime_->setTrigger("Out"); }

}

void AnalyzeWindow::tell(const std::string& title, const std::string& words, std::function<void()> then) {
    SimpleDialog::tell({words, title, rectTransform()}, std::move(then));
}

// --- finishing early

void AnalyzeWindow::timeShortCutCB(int cost, bool isGem, const std::function<void()>& next) {
    if (isGem && UserStatus::Instance()->resource.Gem() < cost) {
        SimpleDialog::onYes(*this,
                            {Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_SHORT_CARAT"),
                             Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_SHORT_CARAT_LBL")},
                            [this] { Common::GemShopWin::Body::create(texManager_, nullptr); });
    } else if (!isGem && batteryAmountCache_ < cost) {
        Diagnostics::Error::warn("チケット足りない");
        SimpleDialog::tell({Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_SHORT_TICKET")});
    } else {
        next();
    }
}

void AnalyzeWindow::updateUserParams(const Analyze::ForceReady& answer, int cost, bool isGem) {
    const auto result = answer.Result();
    const auto user = UserStatus::Instance();
    user->updateUserParams(result.Inventory(), result.Resource(), {});
    if (const auto orders = result.Orders()) user->analyzeSlots.refresh(orders);
    if (isGem) return;
    batteryAmountCache_ -= cost;
    batteryAmount_->setValue(double(batteryAmountCache_));
}

// The dealer of that index, or all of them for -1.
void AnalyzeWindow::doForceReady(int index, int cost, bool isGem) {
    const auto call =
        WebApi::Caller::api_analyze_force_ready({{"order_index", index}, {"cost_case", isGem ? "gem" : "ticket"}})
            .finally([mark = Common::showLoading(Loading::Connecting)] { mark->end(); });
    engine::track<Analyze::ForceReady>(apiHandle_, call.bindTo(*this), [=, this](const Analyze::ForceReady& answer) {
        updateUserParams(answer, cost, isGem);
        if (const auto orders = answer.Result().Orders(); orders && index >= 0)
            for (const auto order : orders) dealer_[size_t(index)]->reset(order);
        const auto read = [self = engine::Ref<AnalyzeWindow>(this), index] {
            if (!self) return;
            if (index >= 0) return self->dealer_[size_t(index)]->endCharge();
            for (const auto& dealer : self->dealer_)
                if (dealer->Status() == DealerInfo::State::Waiting) dealer->reset();
        };
        tell("",
             base::format(Configs::getMessageStr(isGem ? "P_RECYCLE_MSG_ANALYZE_TIME_SHORTCUT_DONE"
                                                       : "P_RECYCLE_MSG_ANALYZE_TIME_SHORTCUT_TICKET_DONE"),
                          int64_t(cost)),
             read);
    });
}

// --- the analysis

void AnalyzeWindow::onSubmit() {
    if (searchDealer() < 0) return tell("", Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_ORDER_FULL"));
    std::vector<base::Value> orders;
    for (const auto& dealer : dealer_)
        if (dealer->CubeUid().value)
            orders.push_back(base::Value::map(
                {{"order_index", dealer->Index()},
                 {"catalog_id", Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(dealer->CubeUid())}}));
    submit_->setInteractable(false);
    const auto call = WebApi::Caller::api_analyze_request_order({{"orders", orders}})
                          .finally([mark = Common::showLoading(Loading::Connecting)] { mark->end(); });
    engine::track<Analyze::RequestOrder>(apiHandle_, call.bindTo(*this),
                                         [this](const Analyze::RequestOrder& answer) { take(answer); });
}

void AnalyzeWindow::take(const Analyze::RequestOrder& answer) {
    const auto result = answer.Result();
    const auto user = UserStatus::Instance();
    Rewards rewards;
    for (const auto reward : result.Rewards()) rewards.push_back(reward);
    for (size_t i = 0; i < std::min(rewards.size(), bufImage_.size()); ++i)
        bufImage_[i]->load(StrId::cnv(rewards[i].CatalogId()));
    if (const auto orders = result.Orders()) {
        user->analyzeSlots.refresh(orders);
        analyzeOrderList_g.clear(); // what the dealers get when all has been seen
        for (const auto order : orders) analyzeOrderList_g.push_back(std::make_shared<DealerOrderModel>(order));
    }
    if (const auto items = result.After().Items())
        for (const auto item : items) user->itemList.setAmount(StrId::cnv(item.ItemId()), item.Amount());
    user->updateUserParams(result.Inventory(), result.After().Resource(), {});
    ::Sound::Player::playSE("relic_auth_opening");
    start(play(std::move(rewards)));
}

engine::Routine AnalyzeWindow::play(Rewards rewards) {
    // Nothing can be pressed from here on until the player sees what she has got.
    const auto block = Common::showLoading(Loading::Clear);
    auto* backdrop = engine::instantiate(fadeBaseTemplate_.get(), fadeBaseTransform_.get());
    backdrop->object()->setActive(true);
    std::vector<float> waits;
    int position = 0;
    for (size_t i = 0; i < dealer_.size(); ++i) {
        const bool isBusy = dealer_[i]->CubeUid().value != 0;
        waits.push_back(isBusy && i < WAIT_REWARD_FADE_OUT.size() ? waitTimeScale_ * WAIT_REWARD_FADE_OUT[i] : 0);
        if (isBusy) dealer_[i]->halfAlphaCube();
        if (waits.back() > 0.01f) dealer_[i]->startAnalyze(position++);
    }
    co_await engine::seconds(rewardSec_ * waitTimeScale_);
    std::vector<engine::Ref<Effect::Reward>> shown;
    size_t next = 0;
    for (const float wait : waits) {
        if (wait <= 0.01f || next >= rewards.size()) continue;
        const auto& reward = rewards[next++];
        const Hash id = StrId::cnv(reward.CatalogId());
        auto* effect = engine::instantiate(
            (CatalogTableAccessor::rarityOf(id) >= RARE_HIGH ? rewardRareTemplate_ : rewardNormalTemplate_).get(),
            rectTransform());
        effect->object()->setActive(true);
        effect->setup(texManager_);
        effect->load(id, reward.Amount());
        shown.emplace_back(effect);
        co_await engine::seconds(wait);
        effect->fadeOut();
        co_await engine::seconds(REWARD_OUT * waitTimeScale_);
    }
    backdrop->fadeOut();
    co_await engine::seconds(0.2f * waitTimeScale_);
    for (const auto& effect : shown) engine::destroy(effect->object());
    engine::destroy(backdrop->object());
    block->end();
    endAnalysis(rewards);
}

void AnalyzeWindow::endAnalysis(const Rewards& rewards) {
    sameTimeAnim_->setFlag("Visible", false);
    if (isTutorial_) close_->setInteractable(false);
    for (size_t i = 0; i < elemInfo_.size(); ++i) takeBack(int(i));
    select(nullptr);
    resetItemHolder();
    for (const auto& order : analyzeOrderList_g)
        for (const auto& dealer : dealer_)
            if (dealer->Index() == order->OrderIndex) dealer->setup(dealer->Index(), order, texManager_);
    showCubeLine();
    checkSubmit();
    showWarning();
    ResultWindow::MultiBody::create(
        texManager_, rectTransform(), rewards, engine::whileAlive(*this, [this] {
            if (!std::exchange(isTutorial_, false)) return;
            close_->setInteractable(true);
            auto& lessons = UserStatus::Instance()->tutorialData; // she may have come before the page's own hint
            if (!lessons.isFinishedFlag("analyze_welcome")) lessons.finishFlag("analyze_welcome");
            if (auto* mask = Common::TutorialMask::Root::Instance())
                mask->showHitokoe_OLD("cbase_006_01",
                                      Common::TutorialMask::Root::Texts{"ANALYZE_KOE_30_1", "ANALYZE_KOE_30_2"})
                    .bindTo(*this)
                    .subscribe();
        }));
}

// --- the sale

void AnalyzeWindow::sellAll() {
    btnListener_->setForceDisabled(false);
    const auto user = UserStatus::Instance();
    const int64_t gold = user->resource.Gold(), count = int64_t(itemHolder_->Elements().size());
    const auto call = WebApi::Caller::api_analyze_sell_all().finally(
        [mark = Common::showLoading(Loading::Connecting)] { mark->end(); });
    const auto sold = [=, this](const Analyze::SellAll& answer) {
        const auto result = answer.Result();
        for (size_t i = 0; i < elemInfo_.size(); ++i) takeBack(int(i));
        select(nullptr);
        user->updateUserParams(result.Inventory(), result.Resource(), {});
        sellReady_ = result.SellReadyAt();
        resetItemHolder();
        showCubeLine();
        showWarning();
        sameTimeAnim_->setFlag("Visible", false);
        start(showSale(count, user->resource.Gold() - gold));
    };
    engine::track<Analyze::SellAll>(apiHandle_, call.bindTo(*this), sold,
                                    [this](std::exception_ptr) { btnListener_->setForceDisabled(true); });
}

engine::Routine AnalyzeWindow::showSale(int64_t count, int64_t gold) {
    sellAllRelic_->setActive(false);
    sellAllRelic_->setActive(true);
    co_await engine::nextFrame();
    while (sellAnim_->current().time < 1) co_await engine::nextFrame();
    sellAllRelic_->setActive(false);
    submit_->setInteractable(false);
    btnListener_->setForceDisabled(true);
    tell(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_BULK_RESULT_TITLE"),
         base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_BULK_RESULT_MESSAGE"), int(count), gold));
}

}
