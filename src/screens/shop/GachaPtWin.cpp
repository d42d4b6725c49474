/*
 * Keeps a ledger of gacha point gains and settles it on demand. record() books gains against the
 * baseline lastGachaPt_, and tryOpenWindow() empties the ledger and shows it in a window or as
 * toasts, after trading points for tickets if the balance covers the price. init() has to set the
 * baseline before the first record(), or the points the player already had would count as a gain.
 */
#include "screens/shop/GachaPtWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "net/webapi/caller/Shop.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/Shop.h"
#include "screens/shop/GachaPtWindow.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/gacha/Gacha_Pt_FactorTableAccessor.h"
#include "ui/covers/LoadingMark.h"
#include "ui/windows/Toast.h"
#include "user/UserStatus.h"

namespace Common::GachaPtWin {

static int currentPoints() { return UserStatus::Instance()->resource.GachaPt(); }

void Manager::init() { lastGachaPt_ = currentPoints(); }

void Manager::record(const std::string& factorStr) {
    int points = currentPoints();
    // With a baseline of 120 and a balance of 150, 30 points are booked under this factor. An
    // unchanged balance books nothing, and a lower one is reported and becomes the new baseline.
    if (points > lastGachaPt_) return record(factorStr, points - lastGachaPt_);
    if (points == lastGachaPt_) return;
    Diagnostics::Error::warn("invalid gacha pt: " + std::to_string(lastGachaPt_) + " -> " + std::to_string(points));
    lastGachaPt_ = points;
}

void Manager::record(const std::string& factorStr, int amount) {
    records_.push_back({factorStr, amount});
    // Moving the baseline keeps the other record() from counting these points again: from 100,
    // booking 20 here leaves 120, so a balance of 150 later yields 30.
    lastGachaPt_ += amount;
}

// --- showing it

static void showToasts(const std::vector<Manager::Stroke>& strokes, int total, int price) {
    for (const Manager::Stroke& stroke : strokes) {
        // Each toast shows the running sum: starting from 80, gains of 10 and 15 show 90 and then
        // 105.
        total += stroke.amount;
        Toast::Root::show(Toast::Mode::Normal,
                          base::format(Configs::getMessageStr("SYSTEM_MSG_GPTWIN_SMPL_TST"), total, price,
                                       stroke.amount, stroke.factorStr),
                          true);
    }
}

void Manager::tryOpenWindow(OnComplete onComplete) {
    const int price = Singleton<DefinesTableAccessor>::Instance()->gachaTicketPrice, last = currentPoints();
    // A price of zero or less turns the exchange off, whatever the balance.
    const bool isEnough = price > 0 && last >= price;
    // Points can suffice without a new gain. A stroke of amount 0 then gives the window a line to
    // show.
    if (records_.empty() && isEnough)
        records_.push_back(
            {Configs::getMessageStr(Singleton<Gacha_Pt_FactorTableAccessor>::Instance()->getName(base::hashName("0"))),
             0});
    if (records_.empty()) {
        if (onComplete) onComplete(false);
        return;
    }
    const std::vector<Stroke> strokes(records_.begin(), records_.end());
    // Emptied before anything opens, so gains that come in while the window is up wait for the
    // next call.
    records_.clear();
    int first = last;
    // Works back to the balance before the gains: 130 now with gains of 10 and 20 makes first 100.
    for (const Stroke& stroke : strokes) first -= stroke.amount;
    auto done = [onComplete] {
        if (onComplete) onComplete(true);
    };
    // An exchange opens the window whatever IsShowGPWin says; that option decides between window
    // and toasts only when there is no ticket to get.
    if (isEnough) return exchange(strokes, first, last, onComplete);
    if (Singleton<Config::OptionParameters>::Instance()->IsShowGPWin)
        return Body::create(Game::TexManager(), strokes, {first, last, {}}, done);
    showToasts(strokes, first, price);
    done();
}

void Manager::exchange(const std::vector<Stroke>& strokes, int first, int last, const OnComplete& onComplete) {
    WebApi::Caller::api_item_gacha_point_exchange(
        {}, connecting([=](const WebApi::Decoder::Api::Item::GachaPointExchange& answer) {
            const auto result = answer.Result();
            // The new balance and tickets are stored before the window opens, while first and last
            // still hold the points from before the trade, so the gauge can run up to the old
            // balance.
            UserStatus::Instance()->updateUserParams(result.Inventory(), result.Resource(),
                                                     WebApi::Decoder::CommonMaxResourceType());
            std::optional<base::DateTime> expireAt;
            if (const auto tickets = result.Inventory().ExpirationItems(); tickets && !tickets.empty())
                expireAt = Timer::Statics::uts2JPTime(tickets[0].ExpireAt());
            Body::create(Game::TexManager(), strokes, {first, last, expireAt}, [onComplete] {
                if (onComplete) onComplete(true);
            });
        }));
}

}
