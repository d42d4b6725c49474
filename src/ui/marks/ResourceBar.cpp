/*
 * Keeps a bar with the player's gold, energy, gems and tickets up to date. On each update Root
 * reads the user's wallet and hands the amounts to the blocks, whose labels get a target value and
 * whose gauges glide towards their share of the maximum. The mark for a seasonal offer is not part
 * of that: it is worked out at creation and again when the shop is opened. The ticket button opens
 * a web page together with lines, made here, on how many tickets end when.
 */
#include "ui/marks/ResourceBar.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "math/Statics.h"
#include "screens/shop/GemShopWin.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/items/Payment_ElementTableAccessor.h"
#include "ui/GaugeBar.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/CountUpFx.h"
#include "ui/windows/WebViewManager.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"
#include <map>

namespace Common::ResourceBar {

COMPONENT(ParamBlock)
COMPONENT(Root)

constexpr float GAUGE_EASING_HL = 0.2f;

void ParamBlock::fields(engine::Fields& f) {
    f("label_", label_);
    f("gauge_", gauge_);
    f("gaugeMaxCol_", gaugeMaxCol_);
    f("gaugeNormalCol_", gaugeNormalCol_);
}

void ParamBlock::created() {
    if (gauge_) gauge_->setValue(0); // it fills with the number
}

void ParamBlock::update(float dt, int64_t value, std::optional<int64_t> maximum) {
    label_->setTargetValue(value);
    // The label is served before this, so a block without a maximum or a gauge, such as the gems,
    // still shows its number.
    if (!maximum || !gauge_) return;
    // A maximum of 0 counts as full, which also avoids the division, and an amount above the
    // maximum fills the gauge no further than 1.
    const double ratio = *maximum > 0 ? std::min(double(value) / double(*maximum), 1.0) : 1;
    // The target comes first, so the rate is the share of the old distance that remains: at a rate
    // of 0.25, a gauge at 0.2 bound for 0.8 moves to 0.65.
    gauge_->setValue(
        engine::lerp(float(ratio), gauge_->Value(), PMath::Statics::calcRateByHalfLife(GAUGE_EASING_HL, dt)));
    gauge_->setBarColor(value == *maximum ? gaugeMaxCol_ : gaugeNormalCol_);
}

void Root::fields(engine::Fields& f) {
    f("goldPB_", goldPB_);
    f("energyPB_", energyPB_);
    f("gemPB_", gemPB_);
    f("addGemBtn_", addGemBtn_);
    f("gemSeasonalIcon_", gemSeasonalIcon_);
    f("gTktNum_", gTktNum_);
    f("gPtGauge_", gPtGauge_);
    f("gTktBtn_", gTktBtn_);
    f("mainAnim_", mainAnim_, "Panel");
    f("Visible", Visible);
}

// A line for each minute in which some end. Those that outlast the game itself need none.
static std::string expiryLines(base::Hash ticket) {
    constexpr int64_t MinuteLen = 60, LongestLen = int64_t(10 * 365) * 24 * 60 * MinuteLen;
    const int64_t now = Timer::ServerClock::CurrentUTS();
    // The key is the end rounded down to the minute, so pieces that end at second 125 and second
    // 179 share the key 120 and are counted in one line. The map keeps its keys in order, which
    // puts the soonest end first.
    std::map<int64_t, int> amounts;
    for (const auto& pieces : UserStatus::Instance()->expItemList)
        for (const auto& piece : pieces)
            if (piece.cid == ticket && piece.expireAt > now && piece.expireAt < now + LongestLen)
                ++amounts[piece.expireAt / MinuteLen * MinuteLen];
    std::string lines;
    for (auto [expireAt, amount] : amounts) {
        const base::DateTime end = Timer::Statics::uts2JPTime(expireAt);
        const std::string until = base::format(Configs::getMessageStr("SYSTEM_MSG_GPTWIN_EXPIRE"), end.year(),
                                               end.month(), end.day(), end.hour(), end.minute());
        lines +=
            (lines.empty() ? "" : "\n") + base::format(Configs::getMessageStr("SYSTEM_MSG_IE_LINE"), amount, until);
    }
    return lines;
}

void openExpiry(base::Hash ticket) {
    const std::string name = CatalogTableAccessor::nameOf(ticket);
    WebView::Manager::create("/web/expiration-item/detail?catalog_hash=" + std::to_string(ticket.value),
                             base::format(Configs::getMessageStr("SYSTEM_MSG_IE_TITLE"), name), nullptr,
                             expiryLines(ticket));
}

void Root::created() {
    // Read once: nothing here sets the buttons again, so they keep this state after a lesson ends.
    const bool isLearning = Lessons::isLearning();
    addGemBtn_->setInteractable(!isLearning);
    gTktBtn_->setInteractable(!isLearning);
    addGemBtn_->onClick.add([this] {
        // An offer may have begun or ended since the bar was made.
        refreshSeason();
        GemShopWin::Body::create(Game::TexManager());
    });
    gTktBtn_->onClick.add([] { openExpiry(GachaTicket); });
    refreshSeason();
}

void Root::refreshSeason() {
    if (!gemSeasonalIcon_) return;
    const auto& products = *Singleton<Payment_ElementTableAccessor>::Instance();
    const base::DateTime now = Timer::ServerClock::CurrentJP();
    const auto& keys = products.HashKeys();
    // One product with a bonus is enough. The start belongs to the offer and the end does not:
    // from 10:00 to 12:00 it counts at 10:00 sharp but no longer at 12:00. The times of a product
    // without a bonus are not even parsed, as the test for the bonus comes first.
    const bool isSeason = std::any_of(keys.begin(), keys.end(), [&](base::Hash key) {
        auto time = [](std::string_view text) { return Timer::Statics::getJPTimeFromTableStr(text); };
        return products.getBonusId(key) != base::Hash() && time(products.getStartAt(key)) <= now &&
               now < time(products.getEndAt(key));
    });
    gemSeasonalIcon_->setActive(isSeason);
}

void Root::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    const auto status = UserStatus::Instance();
    const auto& wallet = status->resource;
    goldPB_->update(dt, wallet.Gold(), wallet.GoldMax());
    energyPB_->update(dt, wallet.Energy(), wallet.EnergyMax());
    gemPB_->update(dt, wallet.Gem(), {});
    const int price = Singleton<DefinesTableAccessor>::Instance()->gachaTicketPrice;
    // 30 points at a price of 120 give 0.25. More points than the price stay at 1, and a price of
    // 0 shows a full gauge instead of dividing by it.
    gPtGauge_->setValue(price > 0 ? std::min(float(wallet.GachaPt()) / float(price), 1.f) : 1);
    gTktNum_->setTargetValue(status->expItemList.getAmount(GachaTicket));
    // show() and hide() merely set the field; the animator hears of it here, at the next update.
    mainAnim_->setFlag("Visible", Visible);
}

}
