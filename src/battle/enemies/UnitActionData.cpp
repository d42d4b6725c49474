/*
 * Keeps an action and its orders in their stored form and works out the sequence in which they
 * play. The fields functions tie members to stored names, from the action down to the parameters
 * of its orders. An order's invoke and type stay texts that are parsed at each call, which may
 * rewrite them. The sorted list points into the action's own orders, so it holds only until that
 * vector changes.
 */
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionOrderParamKey.h"
#include "core/EnumHelper.h"
#include <cmath>

DATA_ASSET(UnitActionData)

void UnitActionOrderParamPair::fields(engine::Fields& f) {
    f("key", key);
    f("value", value);
}

UnitActionOrder::UnitActionOrder(const UnitActionOrder& source, std::optional<float> invokeTime)
    : content_(source.content_) {
    if (invokeTime) content_.invokeTime = *invokeTime;
}

UnitActionOrder UnitActionOrder::create(Content content) {
    UnitActionOrder order;
    order.content_ = std::move(content);
    return order;
}

// An empty text is filled in as "Time" in the order itself, so the call can't be const. A text
// that names nothing also counts as Time but stays as written.
UnitActionInvokeType UnitActionOrder::Invoke() {
    if (content_.invoke.empty()) content_.invoke = "Time";
    return EnumHelper<UnitActionInvokeType>::parseOrElse(content_.invoke, UnitActionInvokeType::Time);
}

UnitActionType UnitActionOrder::Type() {
    UnitActionType type;
    if (!EnumHelper<UnitActionType>::tryParse(content_.type, type)) content_.type = "Undef";
    return type;
}

// Takes the first match, so a second parameter with the same key is ignored.
int UnitActionOrder::getOrderParamIndex(UnitActionOrderParamKey key) const {
    for (size_t i = 0; i < content_.orderParams.size(); ++i)
        if (content_.orderParams[i].key == key) return int(i);
    return -1;
}

const std::string* UnitActionOrder::getOrderParamValue(UnitActionOrderParamKey key) const {
    const int index = getOrderParamIndex(key);
    return index < 0 ? nullptr : &content_.orderParams[size_t(index)].value;
}

void UnitActionOrder::fields(engine::Fields& f) {
    f("enabled", content_.enabled);
    f("checkRepeat_", content_.checkRepeat);
    f("invoke", content_.invoke);
    f("invokeCheckDuration_", content_.invokeCheckDuration);
    f("invokeTime_", content_.invokeTime);
    f("invokeParams_", content_.invokeParams);
    f("actionTime", content_.actionTime);
    f("type", content_.type);
    f("isImportant", content_.isImportant);
    f("orderParams_", content_.orderParams);
}

engine::Ref<UnitActionData> UnitActionData::create(float finishTime, float repeatTime, bool motionKeep,
                                                   bool useAbsoluteTime, std::string comment,
                                                   std::vector<UnitActionOrder> orders) {
    auto* data = new UnitActionData();
    data->finishTime = finishTime;
    data->repeatTime = repeatTime;
    data->motionKeep_ = motionKeep;
    data->useAbsoluteTime_ = useAbsoluteTime;
    data->comment = std::move(comment);
    data->orders = std::move(orders);
    return data;
}

namespace {

// A round begins behind its own order, which stays where people wrote it, whatever its time says.
struct SortItem {
    bool hasRound;
    int roundIndex;
    float time;
    UnitActionOrder* order; // in the action's list, so the address tells the place there

    bool operator<(const SortItem& b) const {
        // An order that begins a round compares with all others by place alone, so nothing crosses
        // it. Round numbers rise with the place, so this agrees with the next rule.
        if (hasRound || b.hasRound) return order < b.order;
        if (roundIndex != b.roundIndex) return roundIndex < b.roundIndex;
        // NaN is neither less nor greater than any time, which would break the ordering that
        // std::sort needs. Such orders come first in their round, by place among themselves.
        if (std::isnan(time) || std::isnan(b.time)) {
            if (std::isnan(time) != std::isnan(b.time)) return std::isnan(time);
        } else if (time != b.time) {
            return time < b.time;
        }
        return order < b.order;
    }
};

}

void UnitActionData::getSortedOrders(std::vector<UnitActionOrder*>& list) {
    std::vector<SortItem> items;
    int round = 0;
    for (UnitActionOrder& order : orders) {
        const bool hasRound = order.Type() == UnitActionType::RoundIsolation;
        items.push_back({hasRound, round, order.invokeTime(), &order});
        // Raised after the push, so the order that begins a round still carries the earlier
        // number. Times 3, 1, RoundIsolation, 2, 0 get the rounds 0, 0, 0, 1, 1 and play as 1, 3,
        // RoundIsolation, 0, 2.
        round += hasRound;
    }
    std::sort(items.begin(), items.end());
    list.clear();
    for (const SortItem& item : items) list.push_back(item.order);
}

void UnitActionData::fields(engine::Fields& f) {
    f("finishTime", finishTime);
    f("repeatTime", repeatTime);
    f("motionKeep_", motionKeep_);
    f("useAbsoluteTime_", useAbsoluteTime_);
    f("comment", comment);
    f("orders", orders);
}
